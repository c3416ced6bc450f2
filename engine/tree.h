// Inside the engine: how the tree is kept. Everybody else holds handles (node.h).
#pragma once
#include "component.h"

class Panel;
class Widget;
struct NodeData;

// How far in front something lies: first by its layer, then by what it belongs to, then by how far that raises it.
struct Depth {
  int layer = 0, whole = 0, raised = 0;
  auto operator<=>(const Depth&) const = default;
  Depth of(const NodeData& child, int& wholes) const;  // wholes: how many there are so far
};

struct alignas(64) NodeData : NodeSlot {
  struct Child {
    uint32_t hash;
    NodeData* node;
  };

  // Whoever asks where an object is reads this of all its parents: it comes first, in one line of the memory.
  NodeData* parent = nullptr;
  Vec2 position, scale{1, 1};
  float rotation = 0, alpha = 1;
  bool shown = true, visible = false, inScene = false, dying = false;
  bool upright = false;

  std::optional<Vec2> seenAround;
  Vec2 shift;
  int layer = 0, raised = 0;
  uint32_t hash = 0;
  Widget* widget = nullptr;  // what it draws
  Panel* panel = nullptr;    // clips what lies below
  std::vector<Child> children;
  std::vector<Component*> components;
  std::string name;

  Transform local() const { return Transform::of(position, rotation, scale); }
  Transform drawn() const { return Transform::of(position + shift, rotation, scale); }
};

inline Depth Depth::of(const NodeData& child, int& wholes) const {
  Depth depth = child.layer ? Depth{child.layer, ++wholes} : *this;
  depth.raised += child.raised;
  return depth;
}

// How an object is seen: by the eye, and by the finger that touches it.
struct Sight {
  Transform own, screen;  // from its own units and from those of the screen to the picture's
  bool upsideDown = false;

  Sight of(const NodeData& child) const {
    Sight sight = *this;
    if (child.seenAround) sight.halfTurn(screen(*child.seenAround));
    sight.own = sight.own * child.drawn();
    if (child.upright && sight.upsideDown) sight.stand();
    return sight;
  }
  static Sight of(Node node);  // in units of the screen

 private:
  void halfTurn(Vec2 middle) {
    for (Transform* t : {&own, &screen}) *t = {-t->a, -t->b, -t->c, -t->d, 2 * middle.x - t->tx, 2 * middle.y - t->ty};
    upsideDown = !upsideDown;
  }
  void stand() {
    own = {-own.a, -own.b, -own.c, -own.d, own.tx, own.ty};
    upsideDown = false;
  }
};

class Tree {
 public:
  static Node prototypes();  // templates hang here: nothing in it lives or is seen
  static NodeData& make(std::string_view name, NodeData* parent);
  static Component* attach(NodeData& node, const ComponentType& type);
  static NodeData& copy(const NodeData& original, NodeData& parent);
  static void wake(NodeData& node);
  static void destroy(NodeData& node);
  static void remove(Component& component);
  static void enable(Component& component, bool on);
  static void setShown(NodeData& node, bool on);
  static void follow(NodeData& node);
  static void link(NodeData& node, NodeData* parent);
  static void unlink(NodeData& node);
  static uint32_t hashOf(std::string_view name);
  static void renew(NodeData& node);  // counts as newly created: its updates run last among equals

  // Parts of a tick.
  static void ready();
  static void update(Order order);
  static void lateUpdate();
  static void free();
  static void away(bool on);

  static void reset();  // tests: everything is gone, also templates

 private:
  static void setVisible(NodeData& node, bool on, std::vector<Component*>& told);
  static void seen(Component& component, bool on);
  static void refresh(Component& component);
  static void enqueue(Component& component);  // its updates come after those of its equals
  static void dequeue(Component& component);
  static void closeGaps();
};

// The picture on the screen is out of date.
inline bool pictureChanged = true;

// Runs one step of something; an error ends only that step.
template <class F>
void guarded(const char* what, std::string_view whose, F&& step) {
  try {
    step();
  } catch (const std::exception& error) {
    logs::error(std::string(what) + " " + std::string(whose) + ": " + error.what());
  }
}
