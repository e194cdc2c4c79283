#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/assets/TemplateSource.h"

namespace engine {

class FieldReader;

// Builds the objects of a template or scene. The whole tree stands before any field is filled, so that references find
// their targets in any order.
class TreeReader {
 public:
  void Build(const JsonNode& node, Object& object, TemplateSource& source);
  void Complete();

  // The file that a node is made from by "template" or "part"; none when it names none. Throws when it is missing.
  static std::unique_ptr<AssetFile> FileOf(const JsonNode& node, const std::string& fromPath);

 private:
  // Who says what about which object.
  struct Place {
    Object& Target;
    TemplateSource& Source;
    std::string Key;
    std::string Style;  // the one that says it, if any does
  };
  // What waits for the whole tree.
  enum Phase { PREPARE = 0, FILL = 1000, WIRE };
  struct Task {
    int Order;
    Place At;
    std::function<void()> Run;
  };

  // A file is read once for a tree, however often it stands in it.
  struct Included {
    std::unique_ptr<AssetFile> File;
    std::optional<JsonNode> Content;
  };

  static void Try(const Place& at, const std::function<void()>& read);
  static FieldReader ReaderAt(const Place& at);
  void Later(int order, const Place& at, std::function<void()> run);

  void Change(const JsonNode& node, Object& object, TemplateSource& source, bool inherits);
  void Include(const JsonNode& node, Object& object, const TemplateSource& source);
  void Take(const Place& at, const JsonNode& value, bool inherits = true);
  void Forward(const Place& at, const JsonNode& targets, const JsonNode& value);
  void Set(const Place& at, const JsonNode& value, bool inherits);
  bool SetOfObject(const Place& at, const JsonNode& value);
  void SetOfComponent(const Place& at, const JsonNode& value);
  void ApplyStyle(const Place& at, const std::string& name);
  void Wire(const Place& at, const std::string& field);

  Component& ComponentOf(const Place& at, const std::string& type, bool reuse = true);
  void FillLater(const Place& at, Component& component, const JsonNode& fields);
  void AddComponent(const Place& at, const JsonNode& node, bool reuse);
  void AddChild(const Place& at, const JsonNode& node);
  Object& NewChild(const Place& at);

  std::deque<Task> _tasks;
  std::map<std::string, Included> _included;  // by the words that name it, and the file in which they stand
  std::deque<TemplateSource> _sources;        // of the templates inside; they stay in place
  std::vector<std::string> _including;
  std::map<const Object*, const TemplateSource*> _makers;
  // Where the keys that a part takes lead.
  std::map<std::pair<const Object*, std::string>, JsonNode> _arguments;
  std::string _style;  // the one that is being read
  int _depth = 0;      // of arguments and styles that lead to others
};

}  // namespace engine
