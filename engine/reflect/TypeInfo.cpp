/*
 * Turns the stringized argument list of the FIELDS, METHODS and enumeration macros into plain
 * names, in one pass over its characters. Callers pair the result with members by position.
 */
#include "engine/reflect/TypeInfo.h"

#include "engine/core/Managed.h"

namespace engine {

std::vector<std::string> SplitNames(std::string_view members) {
  std::vector<std::string> names;
  std::string name;
  std::string renamed;
  int depth = 0;
  bool quoted = false;
  bool valueBegan = false;  // behind "=" stands what an enumeration's member is worth
  const auto finish = [&] {
    const std::string& found = renamed.empty() ? name : renamed;
    // Skips empty pieces, so an empty list or a trailing comma adds no name.
    if (!found.empty()) {
      names.push_back(found);
    }
    name.clear();
    renamed.clear();
    valueBegan = false;
  };
  for (const char c : members) {
    if (quoted) {
      if (c == '"') {
        quoted = false;
      } else {
        renamed += c;
      }
    } else if (c == '"') {
      quoted = true;
    } else if (c == '(') {
      ++depth;
    } else if (c == ')') {
      // Commas inside parentheses don't split: FIELD_AS(_speed, "speed"), _size gives "speed" and
      // "_size", and B = Max(1, 2), C gives "B" and "C".
      --depth;
    } else if (c == ',' && depth == 0) {
      finish();
    } else if (c == '=') {
      valueBegan = true;
    } else if (c != ' ' && c != '\n' && c != '\t' && depth == 0 && !valueBegan) {
      name += c;
    }
  }
  finish();
  return names;
}

namespace detail {
Managed* ToManaged(EventTarget* target) {
  // Null for a null target, or for one that isn't a Managed.
  return dynamic_cast<Managed*>(target);
}
}  // namespace detail

}  // namespace engine
