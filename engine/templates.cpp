#include "templates.h"

#include "format.h"
#include "tree.h"
#include "widget.h"

#include <pugixml.hpp>

namespace {

struct Document {
  std::string name, text;
  pugi::xml_document xml;

  std::string place(ptrdiff_t offset) const {
    return name + ".xml:" + std::to_string(1 + std::count(text.begin(), text.begin() + offset, '\n')) + ": ";
  }
};

struct State {
  TemplateSource source;
  std::unordered_map<std::string, Node> read;                      // by name in lower case
  std::unordered_map<std::string, std::unique_ptr<Document>> kit;  // by element; null if there is no kit file
  std::set<std::string> open;                                      // being read now
};

State& state() {
  static State state;
  return state;
}

std::unique_ptr<Document> load(const std::string& name) {
  auto file = state().source ? state().source(name) : std::nullopt;
  if (!file) return nullptr;
  auto document = std::make_unique<Document>();
  document->name = std::move(file->name);
  document->text = std::move(file->text);
  const auto result = document->xml.load_buffer(document->text.data(), document->text.size());
  if (result) return document;
  logs::error(document->place(result.offset) + result.description());
  return nullptr;
}

const Document* kitFile(const std::string& element) {
  auto& kit = state().kit;
  if (!kit.contains(element)) kit[element] = load("kit/" + element);
  return kit[element].get();
}

// Fills the {blanks} in a kit file's text with the attributes given to a piece of the kit. {text} becomes the attribute
// "text"; {text|Yes} becomes "Yes" if that is missing. None if an attribute without such a default is missing.
std::optional<std::string> filled(std::string text, const Attributes* given) {
  bool complete = true;
  for (size_t from = 0; given && (from = text.find('{', from)) != std::string::npos;) {
    const size_t end = text.find('}', from), bar = std::min(text.find('|', from), end);
    if (end == std::string::npos) break;
    if (std::isdigit(text[from + 1])) {  // the game's code fills "{0} of {1}" later
      from = end;
      continue;
    }
    const std::string name = text.substr(from + 1, bar - from - 1);
    complete &= given->has(name) || bar < end;
    const std::string fallback = bar < end ? text.substr(bar + 1, end - bar - 1) : "";
    const std::string value(given->text(name, fallback));
    text.replace(from, end + 1 - from, value);
    from += value.size();
  }
  return complete ? std::optional(text) : std::nullopt;
}

bool isComponent(std::string_view name) { return name[0] >= 'A' && name[0] <= 'Z'; }

// Reads a list such as "from: 0.7; duration: 0.2".
Attributes parseList(std::string_view text) {
  const auto trimmed = [](std::string_view part) {
    while (part.starts_with(' ')) part.remove_prefix(1);
    while (part.ends_with(' ')) part.remove_suffix(1);
    return part;
  };
  Attributes attributes;
  while (!trimmed(text).empty()) {
    const std::string_view entry = text.substr(0, text.find(';'));
    const size_t colon = entry.find(':');
    if (colon == std::string_view::npos) throw std::runtime_error("\"" + std::string(entry) + "\" has no colon");
    attributes.add(trimmed(entry.substr(0, colon)), trimmed(entry.substr(colon + 1)));
    text.remove_prefix(std::min(entry.size() + 1, text.size()));
  }
  return attributes;
}

void addComponent(Node node, const std::string& name, const Attributes& attributes) {
  if (!component_detail::findType(name)) throw std::runtime_error("asks for the unknown component " + name);
  const auto component = node.add(name);
  component->read(attributes);
  if (!attributes.flag("enabled", true)) component->enable(false);
}

// The children of an element, or of the kit piece that it is based on.
struct Parts {
  const Document* file;
  pugi::xml_node around;
  const Attributes* given;  // their values fill the blanks
};

// Where children are placed: their parent object, and the edges that they align to.
struct Place {
  Node node;
  Vec2 middle;     // of the surrounding group, in the object's units
  Rect edges;      // relative to that middle
  int number = 0;  // of the copy that they belong to
  int depth = 0;
};

// Turns an XML element into an object, several copies of one, or a component.
class Element {
 public:
  Element(const Parts& from, pugi::xml_node xml) : file_(*from.file), xml_(xml), kind_(xml.name()) {
    takeAll(xml, from.given);
    look_ = given_.take("look");
    complete_ &= given_.take("if") != "no";
    ownCount_ = given_.count();
    given_.add("name", "");  // the kit can't name objects
    parts_.push_back({from.file, xml, from.given});
  }

  Node build(const Place& where) {
    Node node;
    if (!complete_) return node;  // an attribute that it needs wasn't given, or `if` is "no"
    try {
      if (where.depth > 30) throw std::runtime_error("is part of itself");
      if (isComponent(kind_)) {
        addComponent(where.node, kind_, given_);
      } else {
        expand();
        node = buildCopies(where);
      }
      for (const auto name : given_.unread(ownCount_)) error("has no use for \"" + std::string(name) + "\"");
    } catch (const std::runtime_error& problem) {
      error(problem.what());
    }
    return node;
  }

 private:
  void error(std::string_view what) const {
    logs::error(file_.place(xml_.offset_debug()) + "<" + xml_.name() + "> " + std::string(what));
  }

  // Reads an element's attributes. In previews, sample-text="3 / 5" replaces `text`.
  void takeAll(pugi::xml_node xml, const Attributes* filling) {
    const std::string_view sample = "sample-";
    const auto isSample = [&](const pugi::xml_attribute& a) { return std::string_view(a.name()).starts_with(sample); };
    for (const auto& attribute : xml.attributes())
      if (isSample(attribute) && templateSamples) take(attribute.name() + sample.size(), attribute, filling);
    for (const auto& attribute : xml.attributes())
      if (!isSample(attribute)) take(attribute.name(), attribute, filling);
  }

  void take(std::string_view name, pugi::xml_attribute attribute, const Attributes* filling) {
    const auto value = filled(attribute.value(), filling);
    if (!value) complete_ = false;
    else if (isComponent(name)) components_.emplace(name, *value);
    else given_.add(name, *value);
  }

  // Replaces a piece of the kit by what it is based on, such as <title> by <label>.
  void expand() {
    while (const Document* kit = kitFile(lowerCase(kind_))) {
      const pugi::xml_node piece = kit->xml.document_element();
      if (!look_.empty()) use(*kit, lookOf(piece));
      use(*kit, piece);
      look_ = given_.take("look");
      if (std::exchange(kind_, piece.name()) == piece.name()) break;
    }
    if (!look_.empty()) throw std::runtime_error("has no looks, so not \"" + look_ + "\" either");
    std::ranges::reverse(parts_);  // parts of the base element lie below
  }

  pugi::xml_node lookOf(pugi::xml_node piece) const {
    for (const auto look : piece.children("look"))
      if (look.attribute("name").value() == look_) return look;
    throw std::runtime_error("has no look \"" + look_ + "\"");
  }

  void use(const Document& kit, pugi::xml_node piece) {
    const bool complete = complete_;
    takeAll(piece, &given_);
    complete_ = complete;
    parts_.push_back({&kit, piece, &given_});
  }

  Node buildCopies(const Place& where) {
    const float copies = given_.number("count", 1);
    if (!(copies <= 1000)) throw std::runtime_error("has too many copies");
    const bool down = given_.has("rows");  // fills column by column
    const int perLine = std::max(1, int(given_.number(down ? "rows" : "columns", copies)));
    const Vec2 step = given_.pair("step");
    Node node;
    for (int i = 0; i < int(copies); ++i) {
      Place copy = where;
      const int along = i % perLine, across = i / perLine;
      copy.middle += {step.x * float(down ? across : along), step.y * float(down ? along : across)};
      if (given_.has("count")) copy.number = i + 1;
      node = buildObject(copy);
    }
    return node;
  }

  Node buildObject(const Place& where) {
    stretch(where.edges);
    const bool group = kind_ == "group" && where.depth > 0;  // a group has a place and a size, but no object of its own
    const Node node = group ? where.node : make(where);
    if (!group) applyAttributes(node);
    const Ref<Widget> widget = group ? nullptr : node.get<Widget>();
    const bool sized = widget || given_.has("size") || given_.has("width") || given_.has("height");
    Rect box = widget ? widget->box() : Rect::around({}, given_.size({where.edges.w, where.edges.h}));
    const Vec2 scale = group ? Vec2{1, 1} : node.scale();
    const Vec2 spot = positionOf({box.x * scale.x, box.y * scale.y, box.w * scale.x, box.h * scale.y}, where.edges);
    if (!sized) box = {where.edges.x - spot.x, where.edges.y - spot.y, where.edges.w, where.edges.h};
    if (!group) node.place(where.middle + spot);
    const Place inside{node, group ? where.middle + spot : Vec2(), box, where.number, where.depth + 1};
    for (const Parts& parts : parts_)
      for (const auto part : parts.around.children())
        if (part.name() != std::string_view("look")) Element(parts, part).build(inside);
    return node;
  }

  // Two opposite edges define the size. A label aligned to one edge grows away from it.
  void stretch(const Rect& edges) {
    if (kind_ == "label" && !given_.has("pivot")) {
      const auto from = [&](const char* low, const char* high) {
        return given_.has(low) == given_.has(high) ? "0.5" : given_.has(low) ? "0" : "1";
      };
      given_.add("pivot", std::string(from("left", "right")) + " " + from("bottom", "top"));
    }
    if (given_.has("left") && given_.has("right"))
      given_.add("width", std::to_string(edges.w - given_.number("left") - given_.number("right")));
    if (given_.has("top") && given_.has("bottom"))
      given_.add("height", std::to_string(edges.h - given_.number("top") - given_.number("bottom")));
  }

  Vec2 positionOf(const Rect& box, const Rect& edges) const {
    Vec2 spot{given_.number("x"), given_.number("y")};
    if (given_.has("left")) spot.x = edges.x + given_.number("left") - box.x;
    else if (given_.has("right")) spot.x = edges.x + edges.w - given_.number("right") - box.x - box.w;
    if (given_.has("top")) spot.y = edges.y + edges.h - given_.number("top") - box.y - box.h;
    else if (given_.has("bottom")) spot.y = edges.y + given_.number("bottom") - box.y;
    return spot;
  }

  Node make(const Place& where) const {
    if (kind_ != "template") return create(nameIn(where), where.node);
    const std::string from(given_.text("from"));
    const Node original = templateNamed(from);
    if (!original) throw std::runtime_error("needs the missing template \"" + from + "\"");
    const Node node = instantiate(original, where.node);
    node.rename(nameIn(where, original.name()));
    return node;
  }

  // Copies are called "slot", "slot (1)" ... If the name has a #, they are called "slot1", "slot2" ...
  std::string nameIn(const Place& where, const std::string& fallback = "") const {
    std::string name(given_.text("name"));
    if (name.empty()) name = fallback;
    if (const size_t at = name.find('#'); at != std::string::npos) name.replace(at, 1, std::to_string(where.number));
    else if (given_.has("count") && where.number > 1) name += " (" + std::to_string(where.number - 1) + ")";
    return name;
  }

  void applyAttributes(Node node) {
    if (given_.has("scale")) node.scaleTo(given_.both("scale"));
    if (given_.has("rotation")) node.rotate(given_.number("rotation"));
    if (given_.has("alpha")) node.setAlpha(given_.number("alpha"));
    if (given_.has("hidden")) node.show(!given_.flag("hidden"));
    if (given_.has("upright")) node.keepUpright(given_.flag("upright"));
    if (given_.has("layer")) applyLayer(node, given_.text("layer"));
    if (kind_ != "node" && kind_ != "group" && kind_ != "template")
      addComponent(node, char(kind_[0] - 'a' + 'A') + kind_.substr(1), given_);
    const std::string with(given_.text("with"));
    for (size_t from = 0, end; from < with.size(); from = end + 1) {
      end = std::min(with.find(' ', from), with.size());
      addComponent(node, with.substr(from, end - from), given_);
    }
    for (const auto& [name, values] : components_) addComponent(node, name, parseList(values));
  }

  // Applies layer="console", or layer="+1", which raises the object above its parent.
  static void applyLayer(Node node, std::string_view layer) {
    if (layer.starts_with('+') || layer.starts_with('-')) return node.raise(parseInt(layer.substr(layer[0] == '+')));
    const auto named = std::ranges::find(layerNames, layer);
    if (named == layerNames.end()) throw std::runtime_error("there is no layer \"" + std::string(layer) + "\"");
    node.setLayer(int(named - layerNames.begin()) + 1);
  }

  const Document& file_;
  pugi::xml_node xml_;
  std::string kind_, look_;
  Attributes given_;
  std::map<std::string, std::string> components_;  // TweenScale="from: 0.7"
  size_t ownCount_ = 0;
  bool complete_ = true;
  std::vector<Parts> parts_;
};

}  // namespace

void setTemplateSource(TemplateSource source) {
  for (const auto& [name, node] : state().read) destroy(node);
  state() = {std::move(source)};
}

Node templateNamed(std::string_view name) {
  State& s = state();
  const std::string key = lowerCase(name);
  if (const Node known = s.read[key]) return known;
  if (!s.open.insert(key).second) throw std::runtime_error("is part of itself");
  Node node;
  if (const auto file = load(key)) {
    node = Element({file.get(), file->xml, nullptr}, file->xml.document_element())
               .build({Tree::prototypes(), {}, Rect::around({}, {720, 1280})});
    node.rename(file->name.substr(file->name.rfind('/') + 1));
  } else {
    logs::errorOnce("there is no template \"" + std::string(name) + "\"");
  }
  s.open.erase(key);
  return s.read[key] = node;
}

namespace {

template <class F>
void forEachFile(const files::Path& content, F&& call) {
  for (const auto& [folder, prefix] : {std::pair("templates", ""), std::pair("effects", "effect/")}) {
    if (!std::filesystem::exists(content / folder)) continue;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content / folder))
      if (entry.path().extension() == ".xml")
        call(prefix + entry.path().lexically_relative(content / folder).replace_extension().generic_string(), entry.path());
  }
}

}  // namespace

TemplateSource templatesIn(const files::Path& content) {
  std::unordered_map<std::string, TemplateFile> found;  // `text` is the path here
  forEachFile(content,
              [&](const std::string& name, const files::Path& path) { found[lowerCase(name)] = {name, path.string()}; });
  return [found](const std::string& name) -> std::optional<TemplateFile> {
    const auto file = found.find(name);
    if (file == found.end()) return std::nullopt;
    return TemplateFile{file->second.name, files::read(file->second.text)};
  };
}

std::vector<std::string> templateNamesIn(const files::Path& content) {
  std::vector<std::string> names;
  forEachFile(content, [&](const std::string& name, const files::Path&) {
    if (!name.starts_with("Kit/")) names.push_back(name);
  });
  std::ranges::sort(names);
  return names;
}
