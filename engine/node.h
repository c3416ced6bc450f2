// The screen is a tree of nodes with components. A Node is a handle to an object, and cheap to copy. When the object is
// destroyed, all its handles read as none. Calls on none do nothing.
#pragma once
#include "geometry.h"

class Component;
struct NodeData;
template <class T>
class Ref;

// An object's slot in memory. Slots are reused: each object in a slot has its own generation, so old handles don't match.
struct NodeSlot {
  uint32_t index = 0, generation = 1;
};

class Node {
 public:
  Node() = default;
  explicit Node(const NodeData& data);
  explicit operator bool() const { return slot_ && slot_->generation == generation_; }
  bool operator==(const Node&) const = default;  // the same object

  // The tree. Names must match exactly, including blanks and brackets. Of children with the same name, the first is found.
  // Hidden objects are found, too.
  Node find(std::string_view path) const;          // such as "Grid/slot (1)"; a missing one is logged once
  Node findOptional(std::string_view path) const;  // for objects that may be missing
  Node parent() const;
  Node child(int index) const;  // none if there are fewer
  int childCount() const;
  std::vector<Node> children() const;  // a copy, so children may be moved or destroyed in a loop
  const std::string& name() const;
  void rename(std::string_view name) const;
  enum class Keep { place, pose };
  void moveTo(Node parent, Keep keep = Keep::place) const;  // keeps the local position, or the pose on the screen
  void toFront() const;                                     // last among its siblings: drawn above them, and touched first
  void toBack() const;
  void requeueUpdates() const;  // for an object from a pool: its updates run last, as for a new one

  // shown() is the object's own flag. visible() also needs all its parents to be shown.
  void show(bool on = true) const;
  void hide() const { show(false); }
  bool shown() const;
  bool visible() const;
  void show(std::string_view path, bool on = true) const;
  void show(const char* path) const { show(std::string_view(path)); }  // otherwise a literal would convert to bool
  bool shown(std::string_view path) const;

  // Position in the parent, in units; degrees turn counter-clockwise. In world positions, 1 is 640 units, and the middle of
  // the screen is (0, 0).
  Vec2 position() const;
  void place(Vec2 position) const;
  Vec2 scale() const;
  void scaleTo(Vec2 scale) const;
  void scaleTo(float both) const { scaleTo({both, both}); }
  float rotation() const;
  void rotate(float degrees) const;
  Vec2 world() const;
  void placeWorld(Vec2 position) const;
  Transform transform() const;  // from its own units to screen units
  void shift(Vec2 by) const;    // draws it at an offset, but leaves its position unchanged
  // Shows the object and everything below it rotated by 180 degrees around a point, in screen units; none ends this. Touches
  // follow, but positions stay unchanged. Objects with keepUpright() are still shown the right way up.
  void showUpsideDown(std::optional<Vec2> middle) const;
  void keepUpright(bool on = true) const;
  Vec2 displayPosition() const;  // world position where it is shown
  void setDisplayPosition(Vec2 world) const;
  float alpha() const;  // also applies to everything below it
  void setAlpha(float alpha) const;

  // Drawing order: by default, the order in the tree. An object with a layer is drawn above all lower layers, wherever it is
  // in the tree, and no other object is drawn between its parts. A raised part is drawn above the other parts of that
  // object.
  int layer() const;  // 0: the parent's layer
  void setLayer(int layer) const;
  void raise(int by) const;  // relative to the parent; negative: behind it

  // Components. If the object has more than one of a type, the first is found.
  template <class T>
  Ref<T> get() const;  // none if missing
  template <class T>
  Ref<T> getBelow(bool includeHidden = false) const;  // itself, then its children, depth first
  template <class T>
  Ref<T> getAbove() const;  // itself, then its parents
  template <class T>
  std::vector<Ref<T>> all(bool includeHidden = false) const;  // on the object and everything below it
  template <class T>
  Ref<T> add() const;
  Ref<Component> add(std::string_view type) const;  // by its registered name
  const std::vector<Component*>& components() const;

  // Shortcuts to widgets: on the object itself, or on the one at a path.
  void text(std::string_view path, std::string_view text) const;
  void text(std::string_view text) const;
  std::string textOf(std::string_view path = "") const;
  void sprite(std::string_view path, std::string_view name) const;
  void sprite(std::string_view name) const;
  std::string spriteOf(std::string_view path = "") const;
  void fill(std::string_view path, float share) const;  // of a bar or a filled sprite, 0 to 1
  void color(std::string_view path, Color color) const;

  NodeData* data() const;  // for the engine; null if there is no object
  uint32_t index() const { return slot_ ? slot_->index : 0; }

 private:
  const NodeSlot* slot_ = nullptr;
  uint32_t generation_ = 0;
};

template <>
struct std::hash<Node> {
  size_t operator()(const Node& node) const noexcept { return node.index(); }
};

// A handle to a component. It reads as none when the object is destroyed. `->` on none throws, which ends the current step.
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

Node root();                                                            // the whole tree: 720 x 1280 units around (0, 0)
Node create(std::string_view name, Node parent = root());               // an empty object
Node instantiate(std::string_view templateName, Node parent = root());  // "Folder/Name" -> "Name(Clone)"
Node instantiate(Node original, Node parent);                           // a copy, with "(Clone)" after its name
void destroy(Node node);                    // removes it at once, and frees it at the end of the tick
void destroy(Node node, float seconds);     // after this much game time
void clear(Node node);                      // destroys all children
Node templateNamed(std::string_view name);  // the original, only for reading; ignores letter case
