// A component with only one instance, found as T::instance. A second one is removed together with its object. With ownObject
// = false, only the component is removed, as its object has other purposes, too.
#pragma once
#include "component.h"

template <class T, class Base = Component, bool ownObject = std::same_as<Base, Component>>
class Single : public Base {
 public:
  inline static Ref<T> instance;

  void awake() override {
    if (!instance) instance = static_cast<T*>(this);
    else if (ownObject) destroy(this->node());
    else this->remove();
  }
  void onDestroy() override {
    if (instance.get() == this) instance = {};
  }
};
