// Components give objects their behaviour. Derive a class from Component and override the steps it needs. If templates use
// it, register its name:
//
//   const Registered<DiceQuest> registered("DiceQuest");
#pragma once
#include "node.h"
#include "routine.h"

class Attributes;  // an object's attributes in its template

// Updates run in this order, and components of the same order run in order of creation. Animation (tweens, particles) runs
// after routines and timers.
enum class Order { managers, controller, boards, dice, monsters, projectiles, groundObjects, rest, animation };

// A member that isn't copied with its component: the copy's member starts empty. So callbacks set on the original don't run
// for its copies.
template <class T>
class NotCopied {
 public:
  NotCopied() = default;
  NotCopied(const NotCopied&) {}
  NotCopied& operator=(const NotCopied&) = default;
  NotCopied& operator=(T value) {
    value_ = std::move(value);
    return *this;
  }
  T& operator*() { return value_; }
  const T& operator*() const { return value_; }
  T* operator->() { return &value_; }

 private:
  T value_{};
};

struct ComponentType {
  static constexpr size_t maxTypes = 1000;
  static inline size_t count = 0;

  size_t number = count++;
  std::string name;
  Component* (*make)();
  Component* (*copy)(const Component&);
  Order order = Order::rest;
  bool hasUpdate = false, hasLateUpdate = false, hasReady = false,
       hasOnShowOrHide = false;  // which steps the class overrides
};

class Component {
 public:
  Component() = default;
  Component(const Component& other) : enabled_(other.enabled_) {}  // a copy has no object yet
  Component& operator=(const Component&) = delete;
  virtual ~Component() = default;

  Node node() const { return node_; }
  bool enabled() const { return enabled_; }
  void enable(bool on = true);  // off: no updates, but routines and timers continue
  void remove();                // from its object
  bool removed() const { return removed_; }

  virtual void read(const Attributes&) {}  // reads the template's attributes, before any copy is made
  virtual void awake() {}                  // during creation, when the whole tree exists: find child objects here
  virtual void ready() {}                  // once before the first update, after the creator's set-up
  virtual void onShow() {}                 // each time the object becomes visible
  virtual void onHide() {}
  virtual void update() {}  // each tick while visible and enabled
  virtual void lateUpdate() {}
  virtual void onDestroy() {}
  virtual void onBackground(bool) {}  // the player left the game (true) or came back

  // Starts a timed routine. It runs at once up to its first wait, and ends when the object is hidden or destroyed. On a
  // hidden object it doesn't start, which logs an error.
  RoutineRef start(Routine routine);
  void stopRoutines();

  // Timers by name, at most one of each. Times are in seconds of game time. Timers also run while the object is hidden.
  // Starting a running timer again replaces its callback, but keeps its due time.
  void repeat(std::string_view name, float delay, float period, std::function<void()> call);
  void after(std::string_view name, float delay, std::function<void()> call);
  void cancel(std::string_view name);
  void cancelTimers();

  const ComponentType& type() const { return *type_; }

 private:
  friend class Tree;
  friend class Routines;
  friend class Timers;
  Node node_;
  const ComponentType* type_ = nullptr;
  bool enabled_ = true, removed_ = false, awake_ = false, ready_ = false, wasShown_ = false;
  bool running_ = false;                          // visible and enabled; cached for the updates
  bool hasRoutines_ = false, hasTimers_ = false;  // true once it has had any
  size_t queueIndex_ = 0;                         // its index in the update queue
};

namespace component_detail {

const ComponentType& registerName(ComponentType& type, std::string_view name);
const ComponentType* findType(std::string_view name);  // null if unknown
Ref<Component> attach(Node node, const ComponentType& type);

template <class T>
std::string typeName() {  // "Monster", as the compiler writes it
  const std::string_view text = __PRETTY_FUNCTION__;
  const size_t from = text.rfind("T = ") + 4;
  return std::string(text.substr(from, text.rfind(']') - from));
}

template <class T>
ComponentType& typeOf() {
  static ComponentType type = [] {
    ComponentType t;
    t.name = typeName<T>();
    t.make = []() -> Component* { return new T; };
    t.copy = [](const Component& c) -> Component* { return new T(static_cast<const T&>(c)); };
    if constexpr (requires {
                    { T::order } -> std::convertible_to<Order>;
                  })
      t.order = T::order;
    t.hasUpdate = !std::is_same_v<decltype(&T::update), void (Component::*)()>;
    t.hasLateUpdate = !std::is_same_v<decltype(&T::lateUpdate), void (Component::*)()>;
    t.hasReady = !std::is_same_v<decltype(&T::ready), void (Component::*)()>;
    t.hasOnShowOrHide = !std::is_same_v<decltype(&T::onShow), void (Component::*)()> ||
                        !std::is_same_v<decltype(&T::onHide), void (Component::*)()>;
    return t;
  }();
  return type;
}

template <class T>
T* as(Component* component) {
  if constexpr (std::is_same_v<T, Component>) return component;
  enum : char { unknown, yes, no };
  static char answers[ComponentType::maxTypes];  // a cache: each type needs only one dynamic_cast
  char& answer = answers[component->type().number];
  if (answer == unknown) answer = dynamic_cast<T*>(component) ? yes : no;
  return answer == yes ? static_cast<T*>(component) : nullptr;
}

}  // namespace component_detail

template <class T>
struct Registered {
  explicit Registered(std::string_view name) { component_detail::registerName(component_detail::typeOf<T>(), name); }
};

template <class T>
Ref<T> Node::get() const {
  for (Component* component : components())
    if (T* found = component_detail::as<T>(component)) return found;
  return {};
}

template <class T>
Ref<T> Node::getBelow(bool includeHidden) const {
  if (!includeHidden && !visible()) return {};
  if (auto found = get<T>()) return found;
  const int count = childCount();
  for (int i = 0; i < count; ++i)
    if (auto found = child(i).getBelow<T>(includeHidden)) return found;
  return {};
}

template <class T>
Ref<T> Node::getAbove() const {
  for (Node node = *this; node; node = node.parent())
    if (auto found = node.get<T>()) return found;
  return {};
}

template <class T>
std::vector<Ref<T>> Node::all(bool includeHidden) const {
  std::vector<Ref<T>> found;
  const auto walk = [&](auto& self, Node node) -> void {
    if (!includeHidden && !node.shown()) return;
    for (Component* component : node.components())
      if (T* t = component_detail::as<T>(component)) found.push_back(t);
    const int count = node.childCount();
    for (int i = 0; i < count; ++i) self(self, node.child(i));
  };
  if (includeHidden || visible()) walk(walk, *this);
  return found;
}

template <class T>
Ref<T> Node::add() const {
  return static_cast<T*>(component_detail::attach(*this, component_detail::typeOf<T>()).get());
}

// An object's attributes in its template file, shared by all its components.
class Attributes {
 public:
  Attributes() = default;
  Attributes(std::initializer_list<std::pair<std::string_view, std::string_view>> values) {
    for (const auto& [name, value] : values) add(name, value);
  }

  bool has(std::string_view name) const;
  std::string_view text(std::string_view name, std::string_view fallback = "") const;
  float number(std::string_view name, float fallback = 0) const;  // throws if it isn't a number
  bool flag(std::string_view name, bool fallback = false) const;  // "yes" or "no"
  Vec2 pair(std::string_view name, Vec2 fallback = {}) const;     // "3 4"
  Vec2 both(std::string_view name, Vec2 fallback = {}) const;     // "3 4", or "3" for both
  Vec2 size(Vec2 fallback) const;                                 // size="3 4"; width and height override it
  Color color(std::string_view name, Color fallback = {}) const;
  template <class T>
  T oneOf(std::string_view name, std::initializer_list<std::string_view> names, T fallback) const {
    return has(name) ? T(position(name, names)) : fallback;  // `names` are in the order of T's values
  }

  void add(std::string_view name, std::string_view value);   // does nothing if the name already exists
  std::string take(std::string_view name);                   // removes the attribute and returns its value
  std::vector<std::string_view> unread(size_t first) const;  // those among the first ones that were never read
  size_t count() const { return values_.size(); }

 private:
  struct Value {
    std::string name, text;
    mutable bool read = false;
  };
  const Value* find(std::string_view name) const;
  int position(std::string_view name, std::initializer_list<std::string_view> names) const;

  std::vector<Value> values_;
};
