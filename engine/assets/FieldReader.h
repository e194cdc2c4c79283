#pragma once

#include <string>
#include <string_view>

#include "engine/assets/TemplateSource.h"
#include "engine/json/Filler.h"
#include "engine/reflect/CallList.h"

namespace engine {

// Fills registered fields with what a template says. Faults are logged with file, object and field.
class FieldReader : public JsonFiller {
 public:
  // Paths start at the holder; a data asset has none. The style is the one that says so, if any does.
  FieldReader(const TemplateSource& source, const Object* holder, std::string style = {})
      : _source(source), _holder(holder), _style(std::move(style)) {}

  void ReadFields(Managed& target, const JsonNode& fields);
  void ReadField(Managed& target, std::string_view name, const JsonNode& node);
  // Puts the holder into a field of a component on or above it: "_icon", "_icons" (a list gets one more),
  // "_rows[2].label", "_views[Gold]", "Window:_icon". Throws when it can't.
  void Wire(std::string_view field);

  // None when the class has no such field.
  static const FieldInfo* FindField(const Managed& target, std::string_view name);

 protected:
  void Report(const std::string& place, const std::string& fault) override;
  void OnUnknown(std::string_view key) override;
  std::string Describe(const JsonNode& value) const override;
  bool FillOther(const JsonNode& node, const TypeInfo& type, void* value) override;

 private:
  Ref<Managed> Target(const JsonNode& node, const std::type_info& wanted);
  bool ReadReference(const JsonNode& node, const TypeInfo& type, void* value);
  void ReadShortReference(const std::string& path, const TypeInfo& type, void* value);
  bool ReadCalls(const JsonNode& node, CallList& calls);
  bool ReadCall(const JsonNode& call, CallList& calls);
  void ReadShortCall(std::string_view text, CallList& calls);
  Argument ReadArgument(const JsonNode& node);
  Argument ReadShortArgument(std::string_view text);
  bool ReadShortForm(const JsonNode& node, const TypeInfo& type, void* value);

  const TemplateSource& _source;
  const Object* _holder;
  const std::string _style;
  const Managed* _target = nullptr;
  std::string _field;
};

}  // namespace engine
