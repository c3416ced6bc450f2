// Engine internals: how the tree is stored. All other code uses handles (node.h).
#pragma once
#include "component.h"

class Panel;
class Widget;
struct NodeData;

// Drawing order: first by layer, then by the object that has the layer, then by how far a part of it is raised.
struct Depth {
  int layer = 0, layerOwner = 0, raised = 0;
  auto operator<=>(const Depth&) const = default;
  Depth of(const NodeData& child, int& layerOwners) const;  // layerOwners: number of objects with a layer so far
};

struct alignas(64) NodeData : NodeSlot {
  struct Child {
    uint32_t hash;
    NodeData* node;
  };

  // These fields come first, to share a cache line: finding out where an object is reads them for all its parents.
  NodeData* parent = nullptr;
  Vec2 position, scale{1, 1};
  float rotation = 0, alpha = 1;
  bool shown = true, visible = false, inScene = false, dying = false;
  bool upright = false;

  std::optional<Vec2> upsideDownAround;
  Vec2 shift;
  int layer = 0, raised = 0;
  uint32_t hash = 0;
  Widget* widget = nullptr;  // draws the object
  Panel* panel = nullptr;    // clips the object and everything below it
  std::vector<Child> children;
  std::vector<Component*> components;
  std::string name;

  Transform local() const { return Transform::of(position, rotation, scale); }
  Transform drawn() const { return Transform::of(position + shift, rotation, scale); }
};

inline Depth Depth::of(const NodeData& child, int& layerOwners) const {
  Depth depth = child.layer ? Depth{child.layer, ++layerOwners} : *this;
  depth.raised += child.raised;
  return depth;
}

// Where an object appears, for drawing and for touches. Its position may be different: see Node::showUpsideDown.
struct ViewTransform {
  Transform own, screen;  // from the object's units, and from screen units, to the units of the drawing
  bool upsideDown = false;

  ViewTransform of(const NodeData& child) const {
    ViewTransform view = *this;
    if (child.upsideDownAround) view.turnUpsideDown(screen(*child.upsideDownAround));
    view.own = view.own * child.drawn();
    if (child.upright && view.upsideDown) view.turnUpright();
    return view;
  }
  static ViewTransform of(Node node);  // to screen units

 private:
  void turnUpsideDown(Vec2 middle) {
    for (Transform* t : {&own, &screen}) *t = {-t->a, -t->b, -t->c, -t->d, 2 * middle.x - t->tx, 2 * middle.y - t->ty};
    upsideDown = !upsideDown;
  }
  void turnUpright() {
    own = {-own.a, -own.b, -own.c, -own.d, own.tx, own.ty};
    upsideDown = false;
  }
};

class Tree {
 public:
  static Node prototypes();  // parent of all templates, which are neither updated nor drawn
  static NodeData& make(std::string_view name, NodeData* parent);
  static Component* attach(NodeData& node, const ComponentType& type);
  static NodeData& copy(const NodeData& original, NodeData& parent);
  static void wake(NodeData& node);
  static void destroy(NodeData& node);
  static void remove(Component& component);
  static void enable(Component& component, bool on);
  static void setShown(NodeData& node, bool on);
  static void updateVisibility(NodeData& node);
  static void link(NodeData& node, NodeData* parent);
  static void unlink(NodeData& node);
  static uint32_t hashOf(std::string_view name);
  static void requeueUpdates(NodeData& node);  // as if newly created: its updates run last in their order

  // Parts of a tick.
  static void ready();
  static void update(Order order);
  static void lateUpdate();
  static void free();
  static void setInBackground(bool on);

  static void reset();  // for tests: destroys everything, including templates

 private:
  static void setVisible(NodeData& node, bool on, std::vector<Component*>& changed);
  static void notifyShown(Component& component, bool on);
  static void refresh(Component& component);
  static void enqueue(Component& component);  // at the end of its update queue
  static void dequeue(Component& component);
  static void compactQueues();
};

// True if the screen must be drawn again.
inline bool needsRedraw = true;

// Runs one step. An exception is logged, and ends only this step.
template <class F>
void guarded(const char* what, std::string_view whose, F&& step) {
  try {
    step();
  } catch (const std::exception& error) {
    logs::error(std::string(what) + " " + std::string(whose) + ": " + error.what());
  }
}
