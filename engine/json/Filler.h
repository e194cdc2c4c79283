#pragma once

#include <string>
#include <string_view>

#include "engine/json/Node.h"
#include "engine/reflect/TypeInfo.h"

namespace engine {

// Reads parsed JSON into values of registered types. Who knows forms that JSON itself has none for derives from it.
class JsonFiller {
 public:
  virtual ~JsonFiller() = default;
  // False when the node has another type; the value keeps what it had. Inner faults are reported and left out.
  bool Fill(const JsonNode& node, const TypeInfo& type, void* value);

 protected:
  // References, call lists, and records that are written as something else than an object. False: the wrong type.
  virtual bool FillOther(const JsonNode&, const TypeInfo&, void*) { return false; }
  // A member that the record has no field for.
  virtual void OnUnknown(std::string_view) {}
  // The place is a path such as "items[3].cost".
  virtual void Report(const std::string& place, const std::string& fault);
  // How a report speaks of a wrong value. It isn't quoted, since a server's answer may hold secrets.
  virtual std::string Describe(const JsonNode& value) const;
  // Where the reader is, from the value that Fill began with.
  std::string Place() const;

 private:
  struct Step;
  bool Read(const JsonValue& from, const TypeInfo& type, void* value);
  bool ReadRecord(const JsonValue& from, const TypeInfo& type, void* value);
  bool ReadList(const JsonValue& from, const TypeInfo& type, void* value);
  bool ReadMap(const JsonValue& from, const TypeInfo& type, void* value);
  void ReadMember(const Step& step, const JsonValue& from, const TypeInfo& type, void* value);

  std::shared_ptr<const JsonValue> _document;
  const Step* _at = nullptr;
  int _faults = 0;
};

}  // namespace engine
