// The screen is a tree of nodes with components. A Node is a handle: it reads as none from the moment its
// object is destroyed, everywhere, and costs nothing to copy. On a missing object every call does nothing.
#pragma once
#include "geometry.h"

class Component;
struct NodeData;
template <class T>
class Ref;

// Where an object lives. Its place in memory stays and serves others after it, each a generation of its own.
struct NodeSlot {
  uint32_t index = 0, generation = 1;
};

class Node {
 public:
  Node() = default;
  explicit Node(const NodeData& data);
  explicit operator bool() const { return slot_ && slot_->generation == generation_; }
  bool operator==(const Node&) const = default;  // the same object

  // The tree. Names count exactly, with blanks and brackets; the first of equal names wins; hidden ones are
  // found.
  Node find(std::string_view path) const;          // a missing one is logged once: "Grid/slot (1)"
  Node findOptional(std::string_view path) const;  // where it may rightly be absent
  Node parent() const;
  Node child(int index) const;  // none beyond the last
  int childCount() const;
  std::vector<Node> children() const;  // a copy: destroy and move them freely
  const std::string& name() const;
  void rename(std::string_view name) const;
  enum class Keep { place, pose };
  void moveTo(Node parent, Keep keep = Keep::place) const;  // its local place, or where it is seen
  void toFront() const;                                     // last among its siblings: drawn and touched first
  void toBack() const;
  void renew() const;  // taken from a pool it counts as newly created: it is updated after its equals

  // Shown is the object's own flag; it is visible when its parents are shown too.
  void show(bool on = true) const;
  void hide() const { show(false); }
  bool shown() const;
  bool visible() const;
  void show(std::string_view path, bool on = true) const;
  void show(const char* path) const { show(std::string_view(path)); }  // which would pass as a bool
  bool shown(std::string_view path) const;

  // Place in the parent, in units; degrees turn against the clock. World: 1 is 640 units, the middle of the
  // screen 0.
  Vec2 position() const;
  void place(Vec2 position) const;
  Vec2 scale() const;
  void scaleTo(Vec2 scale) const;
  void scaleTo(float both) const { scaleTo({both, both}); }
  float rotation() const;
  void rotate(float degrees) const;
  Vec2 world() const;
  void placeWorld(Vec2 position) const;
  Transform transform() const;  // from its own units to the screen's
  void shift(Vec2 by) const;    // it is drawn beside its place: nobody but the eye notices
  // Seen half a turn around a point of the screen, with all below it: eye and finger notice, nobody else. What is kept
  // upright is seen there the right way up.
  void seeAround(std::optional<Vec2> middle) const;
  void keepUpright(bool on = true) const;
  Vec2 seen() const;  // world(), as it is seen
  void placeSeen(Vec2 world) const;
  float alpha() const;  // counts for all below it
  void fade(float alpha) const;

  // What lies above what: at first the order in the tree. An object on a layer lies above all of lower layers, wherever
  // it stands, and no other comes between its parts. A raised part lies above the others of that object.
  int layer() const;  // 0: that of the parent
  void setLayer(int layer) const;
  void raise(int by) const;  // counts from the parent; below 0 it lies behind

  // Components: the object's first of that type.
  template <class T>
  Ref<T> get() const;  // missing: none
  template <class T>
  Ref<T> getBelow(bool hiddenToo = false) const;  // itself, then its children, depth first
  template <class T>
  Ref<T> getAbove() const;  // itself, then its parents
  template <class T>
  std::vector<Ref<T>> all(bool hiddenToo = false) const;  // on it and below it
  template <class T>
  Ref<T> add() const;                               // added now
  Ref<Component> add(std::string_view type) const;  // by the name that its class registered
  const std::vector<Component*>& components() const;

  // Shortcuts to its widgets, by path or on the object itself.
  void text(std::string_view path, std::string_view text) const;
  void text(std::string_view text) const;
  std::string textOf(std::string_view path = "") const;
  void sprite(std::string_view path, std::string_view name) const;
  void sprite(std::string_view name) const;
  std::string spriteOf(std::string_view path = "") const;
  void fill(std::string_view path, float share) const;  // of a bar or a filled sprite, 0 to 1
  void color(std::string_view path, Color color) const;

  NodeData* data() const;  // for the engine: null when none
  uint32_t index() const { return slot_ ? slot_->index : 0; }

 private:
  const NodeSlot* slot_ = nullptr;
  uint32_t generation_ = 0;
};

template <>
struct std::hash<Node> {
  size_t operator()(const Node& node) const noexcept { return node.index(); }
};

// A component that may be gone: reads as none when its object is destroyed. `->` on none throws and ends that
// step.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* component) : node_(component ? component->node() : Node()), component_(component) {}
  template <class U>
    requires std::derived_from<U, T>
  Ref(const Ref<U>& other) : Ref(other.get()) {}

  explicit operator bool() const { return get() != nullptr; }
  T* get() const { return component_ && node_ && !component_->removed() ? component_ : nullptr; }
  T* operator->() const {
    if (T* component = get()) return component;
    throw std::runtime_error("a component is used that does not exist");
  }
  T& operator*() const { return *operator->(); }
  bool operator==(const Ref& other) const { return get() == other.get(); }
  Node node() const { return get() ? node_ : Node(); }

 private:
  Node node_;
  T* component_ = nullptr;
};

Node root();                                                            // of the whole tree: 720 x 1280 units around (0, 0)
Node create(std::string_view name, Node parent = root());               // an empty object
Node instantiate(std::string_view templateName, Node parent = root());  // "Folder/Name" -> "Name(Clone)"
Node instantiate(Node original, Node parent);                           // a copy: its name and "(Clone)"
void destroy(Node node);                    // at once out of everything, freed at the end of the tick
void destroy(Node node, float seconds);     // after so much game time
void clear(Node node);                      // destroys all children
Node templateNamed(std::string_view name);  // the original, to read from; letter case is ignored
