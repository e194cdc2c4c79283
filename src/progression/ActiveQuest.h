#pragma once

#include <cstdint>

namespace Quests {

// One of the player's daily quests.
class ActiveQuest {
 public:
  explicit ActiveQuest(std::uint8_t index) : _index(index) {}
  // Its place among them, from 0.
  std::uint8_t Index() const { return _index; }

 private:
  std::uint8_t _index;
};

}  // namespace Quests
