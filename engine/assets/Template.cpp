/*
 * Turns JSON text into objects: a template into one tree, a scene into several, a data asset into
 * one instance of a class. Trees are read in steps that must keep their order: Build makes the
 * objects and notes the field values, Complete fills them in, and Finish follows for each root.
 * The loaders at the top bring the same code to the asset system. EmptyReferences walks a tree for
 * references that still point at nothing.
 */
#include "engine/assets/Template.h"

#include "engine/assets/Assets.h"
#include "engine/assets/FieldReader.h"
#include "engine/assets/KnownKeys.h"
#include "engine/assets/TreeReader.h"
#include "engine/json/Json.h"

namespace engine {

namespace {

// Goes down through records and lists until it meets references. A record adds its field's name,
// so "icon" in "_rows" is told as "_rows.icon"; a list adds no index, so two empty rows give the
// same entry twice.
void CollectEmpty(const TemplateReader::EmptyReference& at, const TypeInfo& type, void* value,
                  std::vector<TemplateReader::EmptyReference>& result) {
  if (type.Is == TypeInfo::Kind::Reference && type.GetTarget(value) == nullptr) {
    result.push_back(at);
  } else if (type.Is == TypeInfo::Kind::Record) {
    for (const FieldInfo& field : type.Fields(value)) {
      CollectEmpty({at.Holder, at.Field + "." + field.Name}, *field.Type, field.Of(value), result);
    }
  } else if (type.At != nullptr) {
    for (std::size_t i = 0; i < type.Count(value); ++i) {
      CollectEmpty(at, *type.Element(), type.At(value, i), result);
    }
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
  // Must outlive Complete: the tasks that Build leaves behind refer to it.
  TemplateSource source{file, path, root.get()};
  TreeReader reader;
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
  TreeReader reader;
  for (const JsonNode& root : node["roots"].Items()) {
    // The root joins the list before it is read, since source looks for paths in that list.
    // Build's reference stays good as the list grows: only the pointers move.
    roots.push_back(ObjectFactory::NewRoot("New Object", false));
    reader.Build(root, *roots.back(), source);
  }
  // Only now, with all roots built, can a field of the first refer to something in the last.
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
  ExpectOnly({"type", "fields"}, node);
  const TemplateSource source{file};
  FieldReader(source, nullptr).ReadFields(*made, node["fields"]);
  // The IsA check before New is what this cast rests on.
  return std::unique_ptr<DataAsset>(static_cast<DataAsset*>(made.release()));
}

std::vector<TemplateReader::EmptyReference> TemplateReader::EmptyReferences(const Object& root) {
  std::vector<EmptyReference> result;
  for (const Ref<Component>& component : root.GetAllInDescendants<Component>(true)) {
    const ClassInfo& info = component->Class();
    for (const FieldInfo& field : info.Fields(*component)) {
      CollectEmpty({component.Get(), field.Name}, *field.Type, field.Of(info.Memory(*component)), result);
    }
  }
  return result;
}

}  // namespace engine
