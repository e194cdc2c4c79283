#include "engine/assets/Template.h"

#include "engine/assets/Assets.h"
#include "engine/assets/FieldReader.h"
#include "engine/assets/TreeReader.h"
#include "engine/json/Json.h"

namespace engine {

namespace {

TemplateReader::Filler filler = nullptr;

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
  return TemplateReader::ReadTemplate(file.Bytes, file.FullPath, file.Path);
});
const AssetLoader<DataAsset> data(".data", [](const AssetFile& file) -> std::unique_ptr<Managed> {
  return TemplateReader::ReadData(file.Bytes, file.FullPath);
});

}  // namespace

std::unique_ptr<Object> TemplateReader::ReadTemplate(std::string_view json, const std::string& file,
                                                     const std::string& path) {
  const JsonNode node = JsonNode::Parse(json);
  if (!node.IsObject()) {
    throw ParseError("a template must be an object in braces");
  }
  std::unique_ptr<Object> root = ObjectFactory::NewRoot("Template", true);
  TemplateSource source{file, path, root.get()};
  TreeReader reader(filler);
  reader.Build(node, *root, source);
  reader.Complete();
  ObjectFactory::Finish(*root);
  return root;
}

std::vector<std::unique_ptr<Object>> TemplateReader::ReadScene(std::string_view json, const std::string& file) {
  const JsonNode node = JsonNode::Parse(json);
  if (!node["roots"].IsArray()) {
    throw ParseError("a scene needs \"roots\"");
  }
  std::vector<std::unique_ptr<Object>> roots;
  TemplateSource source{file, "Scenes/", nullptr, &roots};
  TreeReader reader(filler);
  for (const JsonNode& root : node["roots"].Items()) {
    roots.push_back(ObjectFactory::NewRoot("New Object", false));
    reader.Build(root, *roots.back(), source);
  }
  reader.Complete();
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
  const TemplateSource source{file};
  FieldReader(source, nullptr).ReadFields(*made, node["fields"]);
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
