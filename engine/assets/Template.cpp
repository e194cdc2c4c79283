#include "engine/assets/Template.h"

#include <algorithm>
#include <deque>

#include "engine/assets/Assets.h"
#include "engine/core/Layers.h"
#include "engine/core/Log.h"
#include "engine/json/Filler.h"
#include "engine/json/Json.h"
#include "engine/math/Colour.h"
#include "engine/reflect/CallList.h"

namespace engine {

namespace {

TemplateReader::Filler filler = nullptr;

// One file. Paths with "/" in front start at its root, or at the roots of the scene.
struct Source {
  std::string File;
  const Object* Root = nullptr;
  const std::vector<std::unique_ptr<Object>>* SceneRoots = nullptr;

  const Object* Top(std::string_view name) const {
    const auto found = std::find_if(SceneRoots->begin(), SceneRoots->end(),
                                    [name](const std::unique_ptr<Object>& root) { return root->Name() == name; });
    return found == SceneRoots->end() ? nullptr : found->get();
  }

  // None when there is no such object.
  const Object* Find(const Object* from, std::string_view path) const {
    if (path.starts_with('/')) {
      from = Root;
    }
    // In a scene, none stands for the place above its roots.
    bool above = from == nullptr;
    while (!path.empty()) {
      const std::string_view part = path.substr(0, path.find('/'));
      path.remove_prefix(std::min(path.size(), part.size() + 1));
      if (part.empty() || part == ".") {
        continue;
      }
      if (above) {
        from = SceneRoots == nullptr ? nullptr : Top(part);
        above = false;
      } else if (part == "..") {
        from = from->Parent().Get();
        above = from == nullptr && SceneRoots != nullptr;
      } else {
        from = from->Child(part).Get();
      }
      if (from == nullptr && !above) {
        return nullptr;
      }
    }
    return from;
  }
};

// Fills the registered fields of one component or data asset.
class FieldReader : public JsonFiller {
 public:
  FieldReader(const Source& source, const Object* holder, std::string owner)
      : _source(source), _holder(holder), _owner(std::move(owner)) {}

  void ReadFields(const JsonNode& fields, Managed& target) {
    const ClassInfo& info = target.Class();
    void* memory = info.Memory(target);
    const std::vector<FieldInfo>& known = info.Fields(target);
    for (const auto& [name, node] : fields.Members()) {
      const auto field =
          std::find_if(known.begin(), known.end(), [&name = name](const FieldInfo& f) { return f.Name == name; });
      _field = name;
      if (field == known.end()) {
        Report({}, "is no field of this class");
      } else if (!node.IsNull() && !Fill(node, *field->Type, field->Of(memory))) {
        Report({}, "has a value of the wrong type");
      }
    }
  }

  void Report(const std::string& place, const std::string& fault) override {
    const char* dot = _field.empty() || place.empty() || place[0] == '[' ? "" : ".";
    Log::Error(_source.File + ": " + _owner + (_field.empty() && place.empty() ? "" : ".") + _field + dot + place +
               " " + fault);
  }

 protected:
  void OnUnknown(std::string_view key) override {
    const std::string place = Place();
    Report(place + (place.empty() ? "" : ".") + std::string(key), "is no field of this record");
  }

  bool FillOther(const JsonNode& node, const TypeInfo& type, void* value) override {
    if (type.Is == TypeInfo::Kind::Reference) {
      return ReadReference(node, type, value);
    }
    if (type.Is == TypeInfo::Kind::CallList) {
      return node.IsArray() && ReadCalls(node, *static_cast<CallList*>(value));
    }
    return type.Is == TypeInfo::Kind::Record && ReadShortForm(node, type, value);
  }

 private:
  // What the node points to: an object, a component or an asset. Reports a missing one.
  Ref<Managed> Target(const JsonNode& node, const std::type_info& wanted) {
    if (node.Has("asset")) {
      const std::string& path = node["asset"].ToText();
      const Ref<Managed> asset = Assets::LoadFor(path, wanted);
      if (!asset) {
        Report(Place(), "needs an asset that can't be loaded: " + path);
      }
      return asset;
    }
    const std::string& path = node["ref"].ToText();
    const Object* object = _source.Find(_holder, path);
    if (object == nullptr) {
      Report(Place(), "refers to an object that isn't there: " + path);
      return {};
    }
    if (node.Has("component")) {
      const ClassInfo* info = ClassInfo::Find(node["component"].ToText());
      const Ref<Component> component = info == nullptr ? Ref<Component>() : object->Get(*info);
      if (!component) {
        Report(Place(), "refers to a component that isn't there: " + path + " " + node["component"].ToText());
      }
      return component;
    }
    return Ref<Managed>(const_cast<Object*>(object));
  }

  static bool IsReference(const JsonNode& node) { return node["ref"].IsText() || node["asset"].IsText(); }

  bool ReadReference(const JsonNode& node, const TypeInfo& type, void* value) {
    if (!IsReference(node)) {
      return false;
    }
    const Ref<Managed> target = Target(node, *type.Target);
    if (target && !type.SetTarget(value, target.Get())) {
      Report(Place(), "refers to something of another class: " + node.Write());
    }
    return true;
  }

  Argument ReadArgument(const JsonNode& node) {
    switch (node.GetKind()) {
      case JsonNode::Kind::Null:
        return {};
      case JsonNode::Kind::Bool:
        return node.ToBool();
      case JsonNode::Kind::Text:
        return node.ToText();
      case JsonNode::Kind::Number: {
        const double number = node.ToDouble();
        return number == std::nearbyint(number) && std::abs(number) < 0x1p53 ? Argument(node.ToInt64())
                                                                             : Argument(number);
      }
      default:
        break;
    }
    if (IsReference(node)) {
      return Target(node, typeid(DataAsset));
    }
    Vec2 pair;
    if (!Fill(node, TypeOf<Vec2>(), &pair)) {
      Report(Place(), "has an argument that no method takes");
    }
    return pair;
  }

  bool ReadCalls(const JsonNode& node, CallList& calls) {
    calls.Clear();
    for (const JsonNode& call : node.Items()) {
      if (!IsReference(call) || !call["method"].IsText()) {
        return false;
      }
      const Ref<Managed> target = Target(call, typeid(Object));
      const std::string& method = call["method"].ToText();
      if (!target) {
        continue;
      }
      if (HasMethod(*target, method)) {
        calls.Add(target, method, ReadArgument(call["value"]));
      } else {
        Report(Place(), "calls a method that isn't there: " + call["ref"].ToText() + " " + method);
      }
    }
    return true;
  }

  static bool HasMethod(const Managed& target, const std::string& method) {
    const auto* object = dynamic_cast<const Object*>(&target);
    if (object == nullptr) {
      return target.Class().FindMethod(method) != nullptr;
    }
    const auto& components = object->Components();
    return std::any_of(components.begin(), components.end(),
                       [&](const auto& component) { return component->Class().FindMethod(method) != nullptr; });
  }

  // Records that are pleasant to write without their keys.
  bool ReadShortForm(const JsonNode& node, const TypeInfo& type, void* value) {
    if (*type.Type == typeid(LayerMask)) {
      return ReadMask(node, *static_cast<LayerMask*>(value));
    }
    if (*type.Type == typeid(Colour) && node.IsText()) {
      const std::optional<Colour> colour = Colour::FromHex(node.ToText());
      *static_cast<Colour*>(value) = colour.value_or(*static_cast<Colour*>(value));
      return colour.has_value();
    }
    if (*type.Type == typeid(Quat) && node.Count() == 3) {
      Vec3 angles;
      const bool fits = Fill(node, TypeOf<Vec3>(), &angles);
      *static_cast<Quat*>(value) = Quat::FromAngles(angles);
      return fits;
    }
    const std::vector<FieldInfo>& fields = type.Fields(value);
    if (!node.IsArray() || node.Count() == 0 || node.Count() > fields.size()) {
      return false;
    }
    bool fits = true;
    for (std::size_t i = 0; i < node.Count(); ++i) {
      fits = Fill(node[i], *fields[i].Type, fields[i].Of(value)) && fits;
    }
    return fits;
  }

  bool ReadMask(const JsonNode& node, LayerMask& mask) {
    if (node.IsNumber()) {
      mask.Bits = static_cast<std::uint32_t>(node.ToInt64());  // also the negative way to write it
      return true;
    }
    std::uint32_t bits = 0;
    for (const JsonNode& name : node.IsText() ? std::vector<JsonNode>{node} : node.Items()) {
      const std::optional<int> layer = name.IsText() ? Layers::Find(name.ToText()) : std::nullopt;
      if (!layer) {
        return false;
      }
      bits |= 1u << *layer;
    }
    mask.Bits = bits;
    return true;
  }

  const Source& _source;
  const Object* _holder;
  std::string _owner;
  std::string _field;
};

// Builds the whole tree first, so that references find their targets in any order, then fills the fields.
class TreeReader {
 public:
  void Build(const JsonNode& node, Object& object, const Source& source, bool override) {
    if (node.Has("template")) {
      Try(source, object, "template", [&] { Include(node["template"], object, source); });
      override = true;
    }
    for (const auto& [key, value] : node.Members()) {
      Try(source, object, key, [&, &key = key, &value = value] { Set(key, value, object, source, override); });
    }
  }

  void FillFields() {
    for (const Pending& pending : _pending) {
      Component& component = *pending.Target;
      const Object& object = component.Owner();
      const std::string& name = component.Class().Name();
      Try(*pending.From, object, name, [&] {
        FieldReader(*pending.From, &object, object.ScenePath() + " " + name)
            .ReadFields(pending.Node["fields"], component);
        if (auto* extra = dynamic_cast<TemplateReader::Extra*>(&component)) {
          extra->ReadExtra(pending.Node);
        }
      });
    }
    for (const Pending& pending : _pending) {
      if (filler != nullptr && pending.Node["fill"].IsBool() && pending.Node["fill"].ToBool()) {
        filler(*pending.Target);
      }
    }
  }

 private:
  struct Pending {
    Component* Target;
    JsonNode Node;
    const Source* From;
  };

  // One fault doesn't cost the rest of the file.
  template <class F>
  static void Try(const Source& source, const Object& object, const std::string& what, const F& read) {
    try {
      read();
    } catch (const std::exception& error) {
      Log::Error(source.File + ": " + object.ScenePath() + ": " + what + ": " + error.what());
    }
  }

  void Set(const std::string& key, const JsonNode& value, Object& object, const Source& source, bool override) {
    const auto vector = [&] {
      Vec3 result;
      if (!FieldReader(source, &object, object.ScenePath()).Fill(value, TypeOf<Vec3>(), &result)) {
        throw BadCast("this is no vector");
      }
      return result;
    };
    if (key == "name") {
      object.SetName(value.ToText());
    } else if (key == "active") {
      ObjectFactory::SetActiveSelf(object, value.ToBool());
    } else if (key == "tag") {
      object.SetTag(value.ToText());
    } else if (key == "layer") {
      SetLayer(object, ReadLayer(value));
    } else if (key == "position") {
      object.SetLocalPosition(vector());
    } else if (key == "rotation") {
      object.SetLocalAngles(vector());
    } else if (key == "scale") {
      object.SetLocalScale(vector());
    } else if (key == "components") {
      for (const JsonNode& component : value.Items()) {
        Try(source, object, key, [&] { AddComponent(component, object, source, override); });
      }
    } else if (key == "children") {
      for (const JsonNode& child : value.Items()) {
        Try(source, object, key, [&] { AddChild(child, object, source, override); });
      }
    } else if (key != "template") {
      throw KeyMissing("there is no such thing");
    }
  }

  static int ReadLayer(const JsonNode& value) {
    const std::optional<int> layer = value.IsText() ? Layers::Find(value.ToText()) : value.ToInt();
    if (!layer || *layer < 0 || *layer > 31) {
      throw KeyMissing("there is no layer " + value.Write());
    }
    return *layer;
  }
  // Children have the layer of their parent until they say otherwise, whichever stands first in the file.
  static void SetLayer(Object& object, int layer) {
    const int old = object.Layer();
    object.SetLayer(layer);
    for (const std::unique_ptr<Object>& child : object.Children()) {
      if (child->Layer() == old) {
        SetLayer(*child, layer);
      }
    }
  }

  void AddComponent(const JsonNode& node, Object& object, const Source& source, bool override) {
    const std::string name = node["type"].IsText() ? node["type"].ToText() : std::string();
    const ClassInfo* info = ClassInfo::Find(name);
    if (info == nullptr) {
      throw KeyMissing("there is no component class " + Json::Quote(name));
    }
    Component* component = override ? object.Get(*info).Get() : nullptr;
    if (component == nullptr) {
      component = &ObjectFactory::AddComponent(object, *info);
    }
    if (node.Has("enabled")) {
      ObjectFactory::SetEnabled(*component, node["enabled"].ToBool());
    }
    _pending.push_back({component, node, &source});
  }

  void AddChild(const JsonNode& node, Object& object, const Source& source, bool override) {
    if (!node.IsObject()) {
      throw BadCast("a child must be an object in braces");
    }
    const std::string name = node["name"].IsText() ? node["name"].ToText() : std::string();
    if (override && !name.empty()) {
      if (const Ref<Object> known = object.Child(name)) {
        Build(node, *known, source, true);
        return;
      }
    }
    Object& child = ObjectFactory::NewChild(object, name);
    child.SetLayer(object.Layer());
    Build(node, child, source, false);
  }

  void Include(const JsonNode& path, Object& object, const Source& source) {
    const std::unique_ptr<AssetFile> file = Assets::Read(path.ToText(), ".template");
    if (file == nullptr) {
      throw KeyMissing("there is no template " + path.Write());
    }
    if (source.File == file->FullPath || std::count(_including.begin(), _including.end(), file->FullPath) != 0) {
      throw InvalidOperation("the template contains itself: " + path.Write());
    }
    object.SetName(file->Path.substr(file->Path.rfind('/') + 1));
    const Source& inner = _sources.emplace_back(Source{file->FullPath, &object});
    _including.push_back(file->FullPath);
    try {
      Build(JsonNode::Parse(file->Bytes), object, inner, false);
    } catch (const Error& error) {
      Log::Error(file->FullPath + ": " + error.Message());
    }
    _including.pop_back();
  }

  std::vector<Pending> _pending;
  std::deque<Source> _sources;  // of the templates inside; they stay in place
  std::vector<std::string> _including;
};

void CollectEmpty(const Object& object, const std::string& path, std::vector<std::string>& result) {
  for (const std::unique_ptr<Component>& component : object.Components()) {
    const ClassInfo& info = component->Class();
    for (const FieldInfo& field : info.Fields(*component)) {
      if (field.Type->Is == TypeInfo::Kind::Reference &&
          field.Type->GetTarget(field.Of(info.Memory(*component))) == nullptr) {
        result.push_back(path + " " + info.Name() + "." + field.Name);
      }
    }
  }
  for (const std::unique_ptr<Object>& child : object.Children()) {
    CollectEmpty(*child, path + "/" + child->Name(), result);
  }
}

const AssetLoader<Object> templates(".template", [](const AssetFile& file) -> std::unique_ptr<Managed> {
  return TemplateReader::ReadTemplate(file.Bytes, file.FullPath);
});
const AssetLoader<DataAsset> data(".data", [](const AssetFile& file) -> std::unique_ptr<Managed> {
  return TemplateReader::ReadData(file.Bytes, file.FullPath);
});

}  // namespace

std::unique_ptr<Object> TemplateReader::ReadTemplate(std::string_view json, const std::string& file) {
  const JsonNode node = JsonNode::Parse(json);
  if (!node.IsObject()) {
    throw ParseError("a template must be an object in braces");
  }
  std::unique_ptr<Object> root = ObjectFactory::NewRoot("Template", true);
  const Source source{file, root.get()};
  TreeReader reader;
  reader.Build(node, *root, source, false);
  reader.FillFields();
  ObjectFactory::Finish(*root);
  return root;
}

std::vector<std::unique_ptr<Object>> TemplateReader::ReadScene(std::string_view json, const std::string& file) {
  const JsonNode node = JsonNode::Parse(json);
  if (!node["roots"].IsArray()) {
    throw ParseError("a scene needs \"roots\"");
  }
  std::vector<std::unique_ptr<Object>> roots;
  const Source source{file, nullptr, &roots};
  TreeReader reader;
  for (const JsonNode& root : node["roots"].Items()) {
    roots.push_back(ObjectFactory::NewRoot("New Object", false));
    reader.Build(root, *roots.back(), source, false);
  }
  reader.FillFields();
  for (const std::unique_ptr<Object>& root : roots) {
    ObjectFactory::Finish(*root);
  }
  return roots;
}

std::unique_ptr<DataAsset> TemplateReader::ReadData(std::string_view json, const std::string& file) {
  const JsonNode node = JsonNode::Parse(json);
  const std::string name = node["type"].IsText() ? node["type"].ToText() : std::string();
  const ClassInfo* info = ClassInfo::Find(name);
  std::unique_ptr<Managed> made(info == nullptr || !info->IsA(DataAsset::StaticClass()) ? nullptr : info->New());
  if (made == nullptr) {
    throw KeyMissing("there is no class of data assets " + Json::Quote(name));
  }
  const Source source{file};
  FieldReader(source, nullptr, name).ReadFields(node["fields"], *made);
  return std::unique_ptr<DataAsset>(static_cast<DataAsset*>(made.release()));
}

std::vector<std::string> TemplateReader::EmptyReferences(const Object& root) {
  std::vector<std::string> result;
  CollectEmpty(root, root.Name(), result);
  return result;
}

void TemplateReader::SetFiller(Filler value) {
  filler = value;
}

}  // namespace engine
