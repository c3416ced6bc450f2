// A component of which there is one only, found as T::instance. A second one goes again: with its object, or alone where
// the object is more than its place (ownObject false).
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
