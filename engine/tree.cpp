#include "tree.h"

#include "panel.h"
#include "widget.h"

namespace {

constexpr uint32_t chunkSize = 1024;

// The components of one update order, with a bit for each that runs. Hidden ones, such as the many in pools, cost no time.
class Queue {
 public:
  std::vector<Component*> components;  // null: removed

  size_t add(Component* component, bool runs) {
    const size_t index = components.size();
    components.push_back(component);
    if (index % 64 == 0) running_.push_back(0);
    mark(index, runs);
    return index;
  }
  void mark(size_t index, bool runs) {
    const uint64_t bit = uint64_t(1) << index % 64;
    runs ? running_[index / 64] |= bit : running_[index / 64] &= ~bit;
  }
  size_t next(size_t index) const {  // the first running one from `index` on, or the end
    if (index >= components.size()) return components.size();
    uint64_t bits = running_[index / 64] >> index % 64 << index % 64;
    for (index /= 64; !bits; bits = running_[index])
      if (++index == running_.size()) return components.size();
    return index * 64 + size_t(std::countr_zero(bits));
  }

 private:
  std::vector<uint64_t> running_;  // a bit for each component
};

struct State {
  std::vector<std::unique_ptr<NodeData[]>> chunks;  // all objects, at fixed addresses
  std::vector<NodeData*> unusedNodes, destroyedNodes;
  std::array<Queue, size_t(Order::animation) + 1> updating;
  size_t gaps = 0;  // number of removed components in `updating`
  std::vector<Component*> late, notReady, removed;
  NodeData* root = nullptr;
  NodeData* prototypes = nullptr;
};

State& state() {
  static State& state = *new State;  // never destroyed: handles may be used until the program's end
  return state;
}

NodeData& rootData() {
  State& s = state();
  if (!s.root) {
    s.root = &Tree::make("", nullptr);
    s.root->visible = s.root->inScene = true;
  }
  return *s.root;
}

}  // namespace

uint32_t Tree::hashOf(std::string_view name) {
  uint32_t hash = 2166136261u;
  for (const char c : name) hash = (hash ^ uint8_t(c)) * 16777619u;
  return hash;
}

Node::Node(const NodeData& data) : slot_(&data), generation_(data.generation) {}

Node root() { return Node(rootData()); }

Node Tree::prototypes() {
  State& s = state();
  if (!s.prototypes) s.prototypes = &make("templates", nullptr);
  return Node(*s.prototypes);
}

void Tree::unlink(NodeData& node) {
  if (!node.parent) return;
  auto& siblings = node.parent->children;
  siblings.erase(std::ranges::find(siblings, &node, &NodeData::Child::node));
  node.parent = nullptr;
}

NodeData& Tree::make(std::string_view name, NodeData* parent) {
  State& s = state();
  if (s.unusedNodes.empty()) {
    const uint32_t first = uint32_t(s.chunks.size()) * chunkSize;
    s.chunks.push_back(std::make_unique<NodeData[]>(chunkSize));
    for (uint32_t i = chunkSize; i-- > 0;) {
      s.chunks.back()[i].index = first + i;
      s.unusedNodes.push_back(&s.chunks.back()[i]);
    }
  }
  NodeData& node = *s.unusedNodes.back();
  s.unusedNodes.pop_back();
  node.name = name;
  node.hash = hashOf(name);
  if (parent) link(node, parent);
  return node;
}

void Tree::link(NodeData& node, NodeData* parent) {
  node.parent = parent;
  parent->children.push_back({node.hash, &node});
  node.inScene = parent->inScene;
  needsRedraw = true;
}

Component* Tree::attach(NodeData& node, const ComponentType& type) {
  Component* component = type.make();
  component->node_ = Node(node);
  component->type_ = &type;
  node.components.push_back(component);
  if (const auto widget = dynamic_cast<Widget*>(component)) node.widget = widget;
  if (const auto panel = dynamic_cast<Panel*>(component)) node.panel = panel;
  return component;
}

NodeData& Tree::copy(const NodeData& original, NodeData& parent) {
  NodeData& node = make("", nullptr);
  node.name = original.name;
  node.hash = original.hash;
  node.layer = original.layer;
  node.raised = original.raised;
  node.upright = original.upright;
  node.shown = original.shown;
  node.position = original.position;
  node.scale = original.scale;
  node.rotation = original.rotation;
  node.alpha = original.alpha;
  link(node, &parent);
  node.visible = parent.visible && node.shown;
  node.components.reserve(original.components.size());
  for (const Component* from : original.components) {
    Component* component = from->type_->copy(*from);
    component->node_ = Node(node);
    component->type_ = from->type_;
    node.components.push_back(component);
    if (from == original.widget) node.widget = static_cast<Widget*>(component);
    if (from == original.panel) node.panel = static_cast<Panel*>(component);
  }
  node.children.reserve(original.children.size());
  for (size_t i = 0; i < original.children.size(); ++i) copy(*original.children[i].node, node);
  return node;
}

// Calls awake() for a new tree, parents first, and then onShow() for its visible components.
void Tree::wake(NodeData& top) {
  std::vector<Component*> asleep;
  const auto collect = [&](auto& self, NodeData& node) -> void {
    for (Component* component : node.components)
      if (!component->awake_) asleep.push_back(component);
    for (const auto& child : node.children) self(self, *child.node);
  };
  collect(collect, top);
  State& s = state();
  for (Component* component : asleep) {
    component->awake_ = true;
    enqueue(*component);
    if (component->type_->hasLateUpdate) s.late.push_back(component);
  }
  for (Component* component : asleep)
    if (!component->removed_) guarded("creating", component->type_->name, [&] { component->awake(); });
  for (Component* component : asleep)
    if (!component->removed_) {
      refresh(*component);
      if (component->node_.visible()) notifyShown(*component, true);
    }
}

void Tree::enqueue(Component& component) {
  if (!component.type_->hasUpdate) return;
  auto& queue = state().updating[size_t(component.type_->order)];
  component.queueIndex_ = queue.add(&component, component.running_);
}

void Tree::dequeue(Component& component) {
  if (!component.type_->hasUpdate || !component.awake_) return;
  auto& queue = state().updating[size_t(component.type_->order)];
  queue.components[component.queueIndex_] = nullptr;
  queue.mark(component.queueIndex_, false);
  ++state().gaps;
}

void Tree::compactQueues() {
  State& s = state();
  if (s.gaps < 10000) return;  // a gap costs only a pointer and a bit
  s.gaps = 0;
  for (auto& queue : s.updating)
    for (Component* component : std::exchange(queue, {}).components)
      if (component) component->queueIndex_ = queue.add(component, component->running_);
}

void Tree::refresh(Component& component) {
  const NodeData* node = component.node_.data();
  const bool runs = component.enabled_ && !component.removed_ && node && node->visible;
  if (component.running_ != runs && component.type_->hasUpdate)
    state().updating[size_t(component.type_->order)].mark(component.queueIndex_, runs);
  component.running_ = runs;
  if (!component.running_ || component.ready_) return;
  if (component.type_->hasReady) state().notReady.push_back(&component);
  else component.ready_ = true;
}

void Tree::notifyShown(Component& component, bool on) {
  if (!component.type_->hasOnShowOrHide || !component.awake_ || component.removed_ || component.wasShown_ == on) return;
  component.wasShown_ = on;
  guarded(on ? "showing" : "hiding", component.type_->name, [&] { on ? component.onShow() : component.onHide(); });
}

void Tree::setVisible(NodeData& node, bool on, std::vector<Component*>& changed) {
  if (node.visible == on) return;
  node.visible = on;
  for (Component* component : node.components) {
    if (component->awake_) refresh(*component);
    if (component->type_->hasOnShowOrHide || (!on && component->hasRoutines_)) changed.push_back(component);
  }
  for (const auto& child : node.children)
    if (child.node->shown) setVisible(*child.node, on, changed);
}

void Tree::setShown(NodeData& node, bool on) {
  if (node.shown == on) return;
  node.shown = on;
  needsRedraw = true;
  updateVisibility(node);
}

// Updates an object's visibility from its own flag and its parent's visibility.
void Tree::updateVisibility(NodeData& node) {
  const bool on = node.shown && node.parent && node.parent->visible;
  if (node.visible == on) return;
  std::vector<Component*> changed;
  setVisible(node, on, changed);
  for (Component* component : changed) {
    if (!on && component->hasRoutines_) component->stopRoutines();
    notifyShown(*component, on);
  }
}

void Tree::enable(Component& component, bool on) {
  if (component.enabled_ == on) return;
  component.enabled_ = on;
  needsRedraw = true;
  if (component.awake_) refresh(component);
}

void Tree::remove(Component& component) {
  if (component.removed_) return;
  guarded("destroying", component.type_->name, [&] { component.onDestroy(); });
  component.removed_ = true;
  component.running_ = false;
  if (component.hasRoutines_) component.stopRoutines();
  if (component.hasTimers_) component.cancelTimers();
  if (NodeData* node = component.node_.data()) {
    std::erase(node->components, &component);
    if (static_cast<Component*>(node->widget) == &component) node->widget = nullptr;
    if (static_cast<Component*>(node->panel) == &component) node->panel = nullptr;
  }
  dequeue(component);
  state().removed.push_back(&component);
  needsRedraw = true;
}

void Tree::destroy(NodeData& top) {
  if (top.dying) return;
  State& s = state();
  std::vector<NodeData*> nodes{&top};
  for (size_t i = 0; i < nodes.size(); ++i) {
    nodes[i]->dying = true;
    for (const auto& child : nodes[i]->children) nodes.push_back(child.node);
  }
  for (NodeData* node : nodes)
    for (size_t i = 0; i < node->components.size(); ++i) {
      Component* component = node->components[i];
      if (component->awake_) guarded("destroying", component->type_->name, [&] { component->onDestroy(); });
    }
  for (NodeData* node : nodes)
    for (size_t i = 0; i < node->children.size();)  // also destroys objects created meanwhile
      if (node->children[i].node->dying) ++i;
      else destroy(*node->children[i].node);
  unlink(top);
  for (NodeData* node : nodes) {
    for (Component* component : node->components) {
      component->removed_ = true;
      component->running_ = false;
      if (component->hasRoutines_) component->stopRoutines();
      if (component->hasTimers_) component->cancelTimers();
      dequeue(*component);
      s.removed.push_back(component);
    }
    ++node->generation;
    s.destroyedNodes.push_back(node);
  }
  needsRedraw = true;
}

void Tree::requeueUpdates(NodeData& node) {
  for (Component* component : node.components) {
    if (!component->awake_) continue;
    dequeue(*component);
    enqueue(*component);
  }
  for (const auto& child : node.children) requeueUpdates(*child.node);
}

void Tree::ready() {
  auto& notReady = state().notReady;
  for (size_t i = 0; i < notReady.size(); ++i) {
    Component* component = notReady[i];
    if (!component->running_ || component->ready_) continue;  // hidden again: ready() runs when it is shown
    component->ready_ = true;
    guarded("readying", component->type_->name, [&] { component->ready(); });
  }
  notReady.clear();
}

void Tree::update(Order order) {
  const auto& queue = state().updating[size_t(order)];
  const size_t count = queue.components.size();  // components created meanwhile wait for the next tick
  for (size_t i = queue.next(0); i < count; i = queue.next(i + 1)) {
    Component* component = queue.components[i];
    if (!component->ready_) continue;
    guarded("updating", component->type_->name, [&] { component->update(); });
  }
}

void Tree::lateUpdate() {
  auto& list = state().late;
  const size_t count = list.size();
  for (size_t i = 0; i < count; ++i)
    if (list[i]->running_ && list[i]->ready_) guarded("updating", list[i]->type_->name, [&] { list[i]->lateUpdate(); });
}

void Tree::free() {
  State& s = state();
  if (!s.removed.empty()) {
    const auto gone = [](const Component* component) { return component->removed_; };
    std::erase_if(s.late, gone);
    std::erase_if(s.notReady, gone);
    const auto removed = std::exchange(s.removed, {});
    for (const Component* component : removed) delete component;
  }
  compactQueues();
  for (NodeData* node : std::exchange(s.destroyedNodes, {})) {
    node->components.clear();
    node->children.clear();
    node->parent = nullptr;
    node->widget = nullptr;
    node->panel = nullptr;
    node->position = node->shift = {};
    node->scale = {1, 1};
    node->rotation = 0;
    node->alpha = 1;
    node->layer = node->raised = 0;
    node->upright = false;
    node->upsideDownAround.reset();
    node->shown = true;
    node->visible = node->inScene = node->dying = false;
    s.unusedNodes.push_back(node);
  }
}

void Tree::setInBackground(bool on) {
  for (const auto& component : root().all<Component>(true))
    if (component) guarded("pausing", component->type_->name, [&] { component->onBackground(on); });
}

void Tree::reset() {
  State& s = state();
  if (s.root) destroy(*s.root);
  if (s.prototypes) destroy(*s.prototypes);
  s.root = s.prototypes = nullptr;
  free();
}

// Component

void Component::enable(bool on) { Tree::enable(*this, on); }
void Component::remove() { Tree::remove(*this); }

namespace component_detail {
namespace {

std::unordered_map<std::string, const ComponentType*>& names() {
  static std::unordered_map<std::string, const ComponentType*> names;
  return names;
}

}  // namespace

const ComponentType& registerName(ComponentType& type, std::string_view name) {
  type.name = name;
  if (!names().emplace(name, &type).second) throw std::logic_error("component registered twice: " + type.name);
  return type;
}

const ComponentType* findType(std::string_view name) {
  const auto found = names().find(std::string(name));
  return found == names().end() ? nullptr : found->second;
}

Ref<Component> attach(Node node, const ComponentType& type) {
  NodeData* d = node.data();
  if (!d) throw std::runtime_error("a component needs an object");
  Component* component = Tree::attach(*d, type);
  if (d->inScene) Tree::wake(*d);
  return component;
}

}  // namespace component_detail
