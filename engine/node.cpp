#include "tree.h"

namespace {

NodeData* childNamed(const NodeData& node, std::string_view name) {
  const uint32_t hash = Tree::hashOf(name);
  for (const auto& child : node.children)
    if (child.hash == hash && child.node->name == name) return child.node;
  return nullptr;
}

const std::string noName;
const std::vector<Component*> noComponents;

NodeData* findPath(NodeData* node, std::string_view path) {
  while (node && !path.empty()) {
    const size_t slash = path.find('/');
    node = childNamed(*node, path.substr(0, slash));
    if (slash == std::string_view::npos) break;
    path.remove_prefix(slash + 1);
  }
  return node;
}

}  // namespace

NodeData* Node::data() const { return *this ? const_cast<NodeData*>(static_cast<const NodeData*>(slot_)) : nullptr; }

Node Node::findOptional(std::string_view path) const {
  const NodeData* found = findPath(data(), path);
  return found ? Node(*found) : Node();
}

Node Node::find(std::string_view path) const {
  const Node found = findOptional(path);
  if (!found && *this) logs::errorOnce("\"" + name() + "\" has no \"" + std::string(path) + "\"");
  return found;
}

Node Node::parent() const {
  const NodeData* d = data();
  return d && d->parent ? Node(*d->parent) : Node();
}

Node Node::child(int index) const {
  const NodeData* d = data();
  return d && index >= 0 && size_t(index) < d->children.size() ? Node(*d->children[size_t(index)].node) : Node();
}

int Node::childCount() const {
  const NodeData* d = data();
  return d ? int(d->children.size()) : 0;
}

std::vector<Node> Node::children() const {
  std::vector<Node> result;
  if (const NodeData* d = data())
    for (const auto& child : d->children) result.push_back(Node(*child.node));
  return result;
}

const std::string& Node::name() const {
  const NodeData* d = data();
  return d ? d->name : noName;
}

void Node::rename(std::string_view name) const {
  NodeData* d = data();
  if (!d) return;
  d->name = name;
  d->hash = Tree::hashOf(name);
  if (!d->parent) return;
  for (auto& child : d->parent->children)
    if (child.node == d) child.hash = d->hash;
}

void Node::moveTo(Node parent, Keep keep) const {
  NodeData *d = data(), *to = parent.data();
  if (!d || !to || d->parent == to) return;
  for (const NodeData* above = to; above; above = above->parent)
    if (above == d) throw std::runtime_error("\"" + d->name + "\" can't move below itself");
  if (keep == Keep::pose) {
    const Transform local = parent.transform().inverse() * transform();
    d->position = {local.tx, local.ty};
    d->scale.x = Vec2{local.a, local.b}.length();
    d->scale.y = d->scale.x ? (local.a * local.d - local.b * local.c) / d->scale.x : 0;
    d->rotation = std::atan2(local.b, local.a) * float(180 / M_PI);
  }
  Tree::unlink(*d);
  Tree::link(*d, to);
  Tree::updateVisibility(*d);
}

void Node::toFront() const {
  NodeData* d = data();
  if (!d || !d->parent || d->parent->children.back().node == d) return;
  auto& siblings = d->parent->children;
  const auto at = std::ranges::find(siblings, d, &NodeData::Child::node);
  std::rotate(at, at + 1, siblings.end());
  needsRedraw = true;
}

void Node::toBack() const {
  NodeData* d = data();
  if (!d || !d->parent || d->parent->children.front().node == d) return;
  auto& siblings = d->parent->children;
  const auto at = std::ranges::find(siblings, d, &NodeData::Child::node);
  std::rotate(siblings.begin(), at, at + 1);
  needsRedraw = true;
}

void Node::requeueUpdates() const {
  if (NodeData* d = data()) Tree::requeueUpdates(*d);
}

void Node::show(bool on) const {
  if (NodeData* d = data()) Tree::setShown(*d, on);
}

bool Node::shown() const {
  const NodeData* d = data();
  return d && d->shown;
}

bool Node::visible() const {
  const NodeData* d = data();
  return d && d->visible;
}

void Node::show(std::string_view path, bool on) const { find(path).show(on); }
bool Node::shown(std::string_view path) const { return find(path).shown(); }

Vec2 Node::position() const {
  const NodeData* d = data();
  return d ? d->position : Vec2();
}

Vec2 Node::scale() const {
  const NodeData* d = data();
  return d ? d->scale : Vec2{1, 1};
}

float Node::rotation() const {
  const NodeData* d = data();
  return d ? d->rotation : 0;
}

float Node::alpha() const {
  const NodeData* d = data();
  return d ? d->alpha : 1;
}

int Node::layer() const {
  const NodeData* d = data();
  return d ? d->layer : 0;
}

namespace {

template <class T>
void change(NodeData* node, T NodeData::* member, T value) {
  if (!node || node->*member == value) return;
  node->*member = value;
  needsRedraw = true;
}

}  // namespace

void Node::place(Vec2 position) const { change(data(), &NodeData::position, position); }
void Node::shift(Vec2 by) const { change(data(), &NodeData::shift, by); }
void Node::showUpsideDown(std::optional<Vec2> middle) const { change(data(), &NodeData::upsideDownAround, middle); }
void Node::keepUpright(bool on) const { change(data(), &NodeData::upright, on); }
void Node::scaleTo(Vec2 scale) const { change(data(), &NodeData::scale, scale); }
void Node::rotate(float degrees) const { change(data(), &NodeData::rotation, degrees); }
void Node::setAlpha(float alpha) const { change(data(), &NodeData::alpha, alpha); }
void Node::setLayer(int layer) const { change(data(), &NodeData::layer, layer); }
void Node::raise(int by) const { change(data(), &NodeData::raised, by); }

Transform Node::transform() const {
  const NodeData* d = data();
  if (!d) return {};
  Transform result = d->local();
  for (d = d->parent; d; d = d->parent) result = d->local() * result;
  return result;
}

Vec2 Node::world() const {
  const NodeData* d = data();
  if (!d) return {};
  Vec2 place = d->position;
  for (d = d->parent; d; d = d->parent) place = d->local()(place);
  return place / unitsPerWorld;
}

void Node::placeWorld(Vec2 position) const { place(parent().transform().inverse()(position * unitsPerWorld)); }

ViewTransform ViewTransform::of(Node node) {
  const NodeData* d = node.data();
  return d ? of(node.parent()).of(*d) : ViewTransform{};
}

Vec2 Node::displayPosition() const { return ViewTransform::of(*this).own({}) / unitsPerWorld; }
void Node::setDisplayPosition(Vec2 world) const { place(ViewTransform::of(parent()).own.inverse()(world * unitsPerWorld)); }

Ref<Component> Node::add(std::string_view type) const {
  const ComponentType* found = component_detail::findType(type);
  if (!found) {
    logs::errorOnce("there is no component \"" + std::string(type) + "\"");
    return {};
  }
  return component_detail::attach(*this, *found);
}

const std::vector<Component*>& Node::components() const {
  const NodeData* d = data();
  return d ? d->components : noComponents;
}

Node create(std::string_view name, Node parent) {
  NodeData* to = parent.data();
  if (!to) return {};
  NodeData& node = Tree::make(name, to);
  node.visible = to->visible;
  return Node(node);
}

Node instantiate(Node original, Node parent) {
  const NodeData* from = original.data();
  NodeData* to = parent.data();
  if (!from || !to) return {};
  NodeData& node = Tree::copy(*from, *to);
  const Node result(node);
  result.rename(from->name + "(Clone)");
  result.place({});
  result.scaleTo(1);
  if (node.inScene) Tree::wake(node);
  return result;
}

Node instantiate(std::string_view templateName, Node parent) { return instantiate(templateNamed(templateName), parent); }

void destroy(Node node) {
  if (NodeData* d = node.data()) Tree::destroy(*d);
}

namespace {
struct DelayedDestroy : Component {};  // holds the timer of a delayed destroy()
}  // namespace

void destroy(Node node, float seconds) {
  if (node) node.add<DelayedDestroy>()->after("", seconds, [node] { destroy(node); });
}

void clear(Node node) {
  for (const Node child : node.children()) destroy(child);
}
