#pragma once

#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Log.h"

namespace client {

// Collects what a sound game never does: errors, caught exceptions, answers of the wrong type, and asking for a term,
// sprite, sound, asset or animator name that isn't there ("Missing term Gui/btnOk"). Each counts once.
class Complaints : public engine::EventTarget {
 public:
  Complaints();
  ~Complaints();

  // Those that hold this text don't count.
  void Allow(std::string part);
  // The new ones.
  std::vector<std::string> Take();
  // Whether one that holds this text came, allowed or not.
  bool Heard(const std::string& part) const;

 private:
  void OnLine(const std::string& text, const std::string& stack, engine::LogType type);
  void OnMissing(const std::string& what);
  void Add(const std::string& text, const std::string& stack);

  mutable std::mutex _mutex;  // any thread logs
  std::vector<std::string> _allowed;
  std::set<std::string> _heard;
  std::vector<std::string> _new;
};

}  // namespace client
