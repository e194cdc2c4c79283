#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Object.h"

namespace test {

// What objects and all that is active below them are like: every value that a template could set. For moments that
// should be alike.
class Snapshot {
 public:
  void Add(const engine::Object& root);

  // A line for each value that is another one there, and for each object that only one of them has; but none that holds
  // a text of the list.
  std::string DifferencesTo(const Snapshot& other, const std::vector<std::string>& ignored = {}) const;

 private:
  using Values = std::map<std::string, std::string>;
  void Add(const engine::Object& object, const std::string& path);

  std::map<std::string, Values> _objects;  // by their paths
};

}  // namespace test
