/*
 * Walks a JSON node in the order of its keys and turns it into objects, components and tasks.
 * Names, layers, positions, children and components are made at once; field values, module keys
 * and wires wait as tasks until Complete runs them on the finished tree, so they may refer to what
 * stands further down. A key passes from Change through Take, which may forward it as an argument
 * of a part, to Set, which can lead back to Change for children and styles. Places carry object,
 * source and style along, and Try logs a fault with them.
 */
#include "engine/assets/TreeReader.h"

#include "engine/assets/Assets.h"
#include "engine/assets/FieldReader.h"
#include "engine/assets/KnownKeys.h"
#include "engine/assets/Styles.h"
#include "engine/assets/TemplateKey.h"
#include "engine/core/Layers.h"
#include "engine/json/Json.h"

namespace engine {

namespace {

// Counts nested calls of Take. Children inside of children add to it as well, so it limits the
// depth of a tree besides ending circles of styles or arguments.
constexpr int DEEPEST = 200;

std::map<std::string, TemplateKey>& Keys() {
  static std::map<std::string, TemplateKey> keys;
  return keys;
}

// Of one text with blanks between them, or of a list of such texts.
std::vector<std::string> Words(const JsonNode& node) {
  std::vector<std::string> words;
  for (const JsonNode& item : node.IsArray() ? node.Items() : std::vector{node}) {
    std::istringstream text(item.ToText());
    for (std::string word; text >> word;) {
      words.push_back(word);
    }
  }
  return words;
}

int ReadLayer(const JsonNode& value) {
  const std::optional<int> layer = value.IsText() ? Layers::Find(value.ToText()) : value.ToInt();
  if (!layer || *layer < 0 || *layer > 31) {
    throw KeyMissing("there is no layer " + value.Write());
  }
  return *layer;
}

// Children have the layer of their parent until they say otherwise, whichever stands first in the file.
void SetLayer(Object& object, int layer) {
  // The old layer tells who merely followed. With a parent on 0 and children on 0 and 5, a change
  // to 8 takes the first along and leaves the second with all below it.
  const int old = object.Layer();
  object.SetLayer(layer);
  for (const std::unique_ptr<Object>& child : object.Children()) {
    if (child->Layer() == old) {
      SetLayer(*child, layer);
    }
  }
}

Object& Descendant(Object& top, std::string_view path) {
  Object* found = path.empty() ? &top : TemplateSource::SearchBelow(top, path);
  if (found == nullptr) {
    throw KeyMissing("there is no " + std::string(path) + " below it");
  }
  return *found;
}

// Each field goes to the first component that has it.
void FillAny(Object& object, const JsonNode& fields, FieldReader reader) {
  for (const auto& [name, value] : fields.Members()) {
    const auto owner = std::ranges::find_if(object.Components(), [&name = name](const auto& component) {
      return FieldReader::FindField(*component, name) != nullptr;
    });
    if (owner == object.Components().end()) {
      throw KeyMissing("no component here has " + name);
    }
    reader.ReadField(**owner, name, value);
  }
}

// The folders "Parts" beside the file and above it, then those that all share.
std::vector<std::string> PartFolders(std::string path) {
  std::vector<std::string> folders;
  // "Gui/Shop/Window" gives "Gui/Shop/Parts", then "Gui/Parts". FileOf takes the first folder that
  // has the part, so the nearest wins and the shared ones come last.
  for (std::size_t slash = path.rfind('/'); slash != std::string::npos; slash = path.rfind('/')) {
    path.resize(slash);
    folders.push_back(path + "/Parts");
  }
  for (std::string& shared : Styles::PartFolders()) {
    folders.push_back(std::move(shared));
  }
  return folders;
}

}  // namespace

void TemplateKey::Add(std::string name, TemplateKey key) {
  // The first key of a name stays; emplace drops a second one.
  Keys().emplace(std::move(name), std::move(key));
}

const TemplateKey* TemplateKey::Find(const std::string& name) {
  const auto found = Keys().find(name);
  // The pointer stays good while keys are added, as a map doesn't move its entries; tasks hold on
  // to it.
  return found == Keys().end() ? nullptr : &found->second;
}

// One fault doesn't cost the rest of the file.
void TreeReader::Try(const Place& at, const std::function<void()>& read) {
  try {
    read();
  } catch (const std::exception& error) {
    at.Source.Tell(at.Style, at.Target.ScenePath() + ": ", at.Key + ": " + error.what());
  }
}

FieldReader TreeReader::ReaderAt(const Place& at) {
  return FieldReader(at.Source, &at.Target, at.Style);
}

void TreeReader::Later(int order, const Place& at, std::function<void()> run) {
  // The task has its own copy of the place, but the object and source behind it must live until
  // Complete.
  _tasks.push_back({order, at, std::move(run)});
}

void TreeReader::Complete() {
  std::vector<const Task*> tasks;
  for (const Task& task : _tasks) {
    tasks.push_back(&task);
  }
  // Stable, so tasks of one order run as they were queued, and of two values for one field the
  // later wins. Nothing here empties _tasks, so a second Complete would run them all again.
  std::ranges::stable_sort(tasks, {}, &Task::Order);
  for (const Task* task : tasks) {
    Try(task->At, task->Run);
  }
}

// ---- nodes

void TreeReader::Build(const JsonNode& node, Object& object, TemplateSource& source) {
  Change(node, object, source, false);
}

// With inherits, the object may already have components from a part or style, and those listed are
// changed instead of added a second time.
void TreeReader::Change(const JsonNode& node, Object& object, TemplateSource& source, bool inherits) {
  if (!node.IsObject()) {
    throw BadCast("an object stands in braces");
  }
  if (node.Has("template") || node.Has("part")) {
    // Comes before the node's own keys, wherever it stands, so that these can override what the
    // part brings.
    Try({object, source, node.Has("part") ? "part" : "template", _style}, [&] { Include(node, object, source); });
    inherits = true;
  }
  for (const auto& [key, value] : node.Members()) {
    const Place at{object, source, key, _style};
    Try(at, [&, &value = value] {
      if (at.Key == "fields" && node.Has("class")) {
        FillLater(at, ComponentOf(at, Words(node["class"]).at(0)), value);
      } else if (at.Key == "fields") {
        Later(FILL, at, [at, value] { FillAny(at.Target, value, ReaderAt(at)); });
      } else if (at.Key != "template" && at.Key != "part" && at.Key != "folder" && at.Key != "args") {
        Take(at, value, inherits);
      }
    });
  }
  // Noted last, so these arguments don't touch the keys beside them, only those that a user of the
  // part writes. With "args": {"caption": "Title:text"}, a "caption" beside "part" becomes the
  // "text" of Title.
  for (const auto& [name, targets] : node["args"].Members()) {
    _arguments[{&object, name}] = targets;
  }
}

std::unique_ptr<AssetFile> TreeReader::FileOf(const JsonNode& node, const std::string& fromPath) {
  std::vector<std::string> paths;
  if (node.Has("template")) {
    paths.push_back(node["template"].ToText());
  } else if (node.Has("part")) {
    for (const std::string& folder : PartFolders(fromPath)) {
      paths.push_back(folder + "/" + node["part"].ToText());
    }
    std::erase(paths, fromPath);  // a part may refine a shared one of the same name
  } else {
    return nullptr;
  }
  for (const std::string& path : paths) {
    if (std::unique_ptr<AssetFile> file = Assets::Read(path, ".template")) {
      return file;
    }
  }
  throw KeyMissing(node.Has("template") ? "there is no template " + node["template"].Write()
                                        : "there is no part " + node["part"].Write());
}

void TreeReader::Include(const JsonNode& node, Object& object, const TemplateSource& source) {
  // Repeated uses share the text and its parsed form. The path of the including file belongs to
  // the key, since the same part name can mean another file from another folder.
  auto& [file, content] = _included[node["template"].Write() + node["part"].Write() + source.Path];
  if (file == nullptr) {
    file = FileOf(node, source.Path);
  }
  // _including holds the parts being read just now. The outermost file isn't in it, so source.File
  // tells when that one includes itself.
  if (source.File == file->FullPath || std::ranges::count(_including, file->FullPath) != 0) {
    throw InvalidOperation("the template contains itself: " + file->Path);
  }
  // Kept in _sources, since tasks refer to it after Include returns. Root is this object, so "/"
  // inside the part means the part's own top.
  TemplateSource& inner = _sources.emplace_back(TemplateSource{file->FullPath, file->Path, &object});
  const std::string name = file->Path.substr(file->Path.rfind('/') + 1);
  object.SetName(name);
  _including.push_back(file->FullPath);
  const std::string outer = std::exchange(_style, {});
  try {
    if (!content) {
      content = JsonNode::Parse(file->Bytes);
    }
    Build(*content, object, inner);
    if (!content->Has("name")) {
      // A part that itself begins with a part got that one's name in Build, so its own is set
      // again.
      object.SetName(name);
    }
  } catch (const Error& error) {
    Log::Error(file->FullPath + ": " + error.Message());
  }
  _style = outer;
  _including.pop_back();
}

// ---- keys

void TreeReader::Take(const Place& at, const JsonNode& value, bool inherits) {
  if (_depth > DEEPEST) {
    throw InvalidOperation("it leads in a circle");
  }
  ++_depth;
  const auto argument = _arguments.find({&at.Target, at.Key});
  Try(at, [&] { argument != _arguments.end() ? Forward(at, argument->second, value) : Set(at, value, inherits); });
  --_depth;
}

// Each target is "Path:key". Without a path it is the part itself, without a key the argument's name.
void TreeReader::Forward(const Place& at, const JsonNode& targets, const JsonNode& value) {
  for (const std::string& target : Words(targets)) {
    const std::size_t colon = target.find(':');
    const Place next{Descendant(at.Target, target.substr(0, colon)), at.Source,
                     colon == std::string::npos ? at.Key : target.substr(colon + 1), at.Style};
    // Taking it again would find the same argument and go in a circle, so it is set at once. That
    // lets a part use its key "size" and pass it on too, with ":size Frame".
    if (&next.Target == &at.Target && next.Key == at.Key) {
      Set(next, value, true);
    } else {
      Take(next, value);
    }
  }
}

void TreeReader::Set(const Place& at, const JsonNode& value, bool inherits) {
  // The order decides who gets a key: the object's own properties, then the words of the notation,
  // then the keys of modules, then classes. A module can't take over a word that comes before it.
  if (SetOfObject(at, value)) {
    return;
  }
  if (at.Key.starts_with('@')) {
    Change(value, Descendant(at.Target, at.Key.substr(1)), at.Source, true);
  } else if (at.Key == "children") {
    for (const JsonNode& child : value.Items()) {
      Try(at, [&] { AddChild(at, child); });
    }
  } else if (at.Key == "components") {
    for (const JsonNode& component : value.Items()) {
      Try(at, [&] { AddComponent(at, component, inherits); });
    }
  } else if (at.Key == "class") {
    std::ranges::for_each(Words(value), [&](const std::string& type) { ComponentOf(at, type); });
  } else if (at.Key == "style") {
    std::ranges::for_each(Words(value), [&](const std::string& name) { ApplyStyle(at, name); });
  } else if (at.Key == "field") {
    std::ranges::for_each(Words(value), [&](const std::string& field) { Wire(at, field); });
  } else if (const TemplateKey* key = TemplateKey::Find(at.Key)) {
    if (key->Prepare) {
      Later(PREPARE + key->Order, at, [at, key] { key->Prepare(at.Target); });
    }
    Later(FILL, at, [at, key, value] {
      FieldReader fields = ReaderAt(at);
      key->Read(at.Target, value, fields);
    });
  } else {
    SetOfComponent(at, value);
  }
}

bool TreeReader::SetOfObject(const Place& at, const JsonNode& value) {
  Object& object = at.Target;
  const auto vector = [&] {
    Vec3 result;
    // A lone number is refused, whatever Fill would make of it; only scale knows one, where 2
    // stands for 2, 2, 2.
    if (value.IsNumber() || !ReaderAt(at).Fill(value, TypeOf<Vec3>(), &result)) {
      throw BadCast("these are no three numbers: " + value.Write());
    }
    return result;
  };
  if (at.Key == "name") {
    if (value.ToText().find('/') != std::string::npos) {
      throw BadCast("a name has no slash; \"@" + value.ToText() + "\" changes that object");
    }
    object.SetName(value.ToText());
  } else if (at.Key == "active") {
    ObjectFactory::SetActiveSelf(object, value.ToBool());
  } else if (at.Key == "tag") {
    object.SetTag(value.ToText());
  } else if (at.Key == "layer") {
    SetLayer(object, ReadLayer(value));
  } else if (at.Key == "position") {
    object.SetLocalPosition(vector());
  } else if (at.Key == "rotation") {
    object.SetLocalAngles(vector());
  } else if (at.Key == "scale") {
    object.SetLocalScale(value.IsNumber() ? Vec3::One() * value.ToFloat() : vector());
  } else {
    return false;
  }
  return true;
}

// "Class": {fields}, or "Class.field": value.
void TreeReader::SetOfComponent(const Place& at, const JsonNode& value) {
  // The last dot, so the class name may have dots itself. "Label.FontSize": 30 becomes
  // {"FontSize": 30} for Label.
  const std::size_t dot = at.Key.rfind('.');
  if (ClassInfo::Find(at.Key) != nullptr && value.IsObject()) {
    FillLater(at, ComponentOf(at, at.Key), value);
  } else if (dot != std::string::npos && ClassInfo::Find(at.Key.substr(0, dot)) != nullptr) {
    FillLater(at, ComponentOf(at, at.Key.substr(0, dot)),
              JsonNode::Parse("{" + Json::Quote(at.Key.substr(dot + 1)) + ":" + value.Write() + "}"));
  } else {
    throw KeyMissing("this is no key, no argument of the part, and no class with its fields in braces");
  }
}

void TreeReader::ApplyStyle(const Place& at, const std::string& name) {
  const JsonNode style = Styles::FindStyle(name);
  if (style.IsNull()) {
    throw KeyMissing("there is no style " + name);
  }
  // Places made in Change carry the style's name, so faults of its tasks are still told as the
  // style's once _style is back.
  const std::string outer = std::exchange(_style, name);
  Try({at.Target, at.Source, at.Key, name}, [&] { Change(style, at.Target, at.Source, true); });
  _style = outer;
}

void TreeReader::Wire(const Place& at, const std::string& field) {
  Later(WIRE, at, [at, field] { ReaderAt(at).Wire(field); });
}

// ---- components and children

Component& TreeReader::ComponentOf(const Place& at, const std::string& type, bool reuse) {
  const ClassInfo* info = ClassInfo::Find(type);
  if (info == nullptr) {
    throw KeyMissing("there is no component class " + Json::Quote(type) + ", or several have this short name");
  }
  Component* component = reuse ? at.Target.Get(*info).Get() : nullptr;
  if (component == nullptr) {
    component = &ObjectFactory::AddComponent(at.Target, *info);
  }
  // OwnerOf prefers these over components that a part brought along.
  at.Source.Named.insert(component);
  return *component;
}

void TreeReader::FillLater(const Place& at, Component& component, const JsonNode& fields) {
  Later(FILL, at, [at, &component, fields] {
    FieldReader reader = ReaderAt(at);
    for (const auto& [name, value] : fields.Members()) {
      // A registered field named "enabled" comes first; otherwise the word switches the component
      // itself.
      if (name == "enabled" && FieldReader::FindField(component, name) == nullptr) {
        ObjectFactory::SetEnabled(component, value.ToBool());
      } else {
        reader.ReadField(component, name, value);
      }
    }
  });
}

void TreeReader::AddComponent(const Place& at, const JsonNode& node, bool reuse) {
  Component& component = ComponentOf(at, node["type"].IsText() ? node["type"].ToText() : std::string(), reuse);
  auto* extra = dynamic_cast<TemplateReader::Extra*>(&component);
  if (node.Has("enabled")) {
    ObjectFactory::SetEnabled(component, node["enabled"].ToBool());
  }
  FillLater(at, component, node["fields"]);
  if (extra != nullptr) {
    // Has the same order as the fill above and is queued after it, so ReadExtra finds the fields
    // set.
    Later(FILL, at, [extra, node] { extra->ReadExtra(node); });
  } else {
    // Comes after the fill was queued, so the fields still count when a strange key throws. An
    // Extra may have keys of its own, so its node isn't checked here.
    ExpectOnly({"type", "enabled", "fields"}, node);
  }
}

Object& TreeReader::NewChild(const Place& at) {
  Object& child = ObjectFactory::NewChild(at.Target, {});
  child.SetLayer(at.Target.Layer());
  _makers[&child] = &at.Source;
  return child;
}

void TreeReader::AddChild(const Place& at, const JsonNode& node) {
  if (!node.IsObject()) {
    throw BadCast("a child must be an object in braces");
  }
  if (node.Has("folder")) {
    for (const std::string& path : Assets::PathsIn(node["folder"].ToText())) {
      Object& child = NewChild(at);
      Include(JsonNode::Parse("{\"template\":" + Json::Quote(path) + "}"), child, at.Source);
      // The other keys of the node apply to each child of the folder, over what its file says.
      Change(node, child, at.Source, true);
    }
    return;
  }
  const std::string name = node["name"].IsText() ? node["name"].ToText() : std::string();
  const Ref<Object> known = name.empty() ? nullptr : at.Target.Child(name);
  // A name that a part already gave to a child changes that child. The same name twice in one file
  // makes two children, as both have the same maker.
  if (known && _makers[known.Get()] != &at.Source) {
    Log::Warning(at.Source.File + ": " + known->ScenePath() + " is there already: write \"@" + name + "\": {...}");
    Change(node, *known, at.Source, true);
    return;
  }
  Object& child = NewChild(at);
  child.SetName(name);
  Build(node, child, at.Source);
}

}  // namespace engine
