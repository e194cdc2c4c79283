/*
 * Turns a tree of objects into text, one map of named values to each object path, so that two
 * moments can be compared as strings. Add walks down from a root and fills the maps; DifferencesTo
 * reads two filled snapshots and changes neither.
 */
#include "tests/support/Snapshot.h"

#include "engine/audio/AudioSource.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"

namespace test {

void Snapshot::Add(const engine::Object& root) {
  Add(root, root.Name());
}

void Snapshot::Add(const engine::Object& object, const std::string& path) {
  // A path that is already known keeps its entry, and the new values are written over those of the
  // same name.
  Values& values = _objects[path];
  values["Place"] = Format("{0} {1} {2}", object.LocalPosition(), object.LocalAngles(), object.LocalScale());
  for (const auto& component : object.Components()) {
    const engine::ClassInfo& type = component->Class();
    values[type.Name()] = component->Enabled() ? "enabled" : "disabled";
    if (const auto* sound = dynamic_cast<const engine::AudioSource*>(component.get())) {
      values["Sound"] = sound->IsPlaying() ? "plays" : "silent";
    }
    for (const engine::FieldInfo& field : type.Fields(*component)) {
      values[type.Name() + "." + field.Name] = engine::Json::WriteValue(*field.Type, field.Of(type.Memory(*component)));
    }
  }
  std::map<std::string, int> namesakes;
  for (const auto& child : object.Children()) {
    if (child->ActiveSelf()) {
      // Numbers keep the paths of namesakes apart: three active children called "Row" become
      // "Row", "Row2" and "Row3". Inactive ones are not counted, so switching the first off
      // renames the others.
      const int number = ++namesakes[child->Name()];
      Add(*child, path + "/" + child->Name() + (number == 1 ? "" : std::to_string(number)));
    }
  }
}

std::string Snapshot::DifferencesTo(const Snapshot& other, const std::vector<std::string>& ignored) const {
  std::string differences;
  const auto note = [&](const std::string& line) {
    const auto isIn = [&line](const std::string& text) { return line.find(text) != std::string::npos; };
    // The texts are sought in the whole line, so they can match a path, a field's name or a value.
    differences += std::ranges::any_of(ignored, isIn) ? "" : line + "\n";
  };
  for (const auto& [path, values] : other._objects) {
    if (!_objects.contains(path)) {
      note(path + " is new");
    }
  }
  for (const auto& [path, values] : _objects) {
    const auto there = other._objects.find(path);
    if (there == other._objects.end()) {
      note(path + " is gone");
      continue;
    }
    for (const auto& [name, value] : values) {
      const auto now = there->second.find(name);
      if (now == there->second.end() || now->second != value) {
        note(Format("{0} {1}: {2} -> {3}", path, name, value, now == there->second.end() ? "" : now->second));
      }
    }
  }
  return differences;
}

}  // namespace test
