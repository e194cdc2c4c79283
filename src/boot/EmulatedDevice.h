#pragma once

#include <string>
#include <utility>
#include <vector>

// The device that a developer's client claims to be. It keeps its own log-in, so that the real one stays.
// The game itself doesn't use it.
struct EmulatedDevice {
  // Each with the end of its key in the settings.
  using Texts = std::vector<std::pair<const char*, std::string*>>;

  bool ENABLE_EMULATE = false;
  std::string EMULATE_DID;
  std::string EMULATE_DUI;

  // The keys begin with the prefix. With the other texts that belong to the log-in.
  void Read(const std::string& prefix, const Texts& others);
  void Save(const std::string& prefix, const Texts& others);
};
