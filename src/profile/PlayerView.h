#pragma once

#include <array>
#include <memory>
#include <vector>

#include "data/catalogue/Wear.h"
#include "data/json/UserInfo.h"

// What a character has on: one wear of each type. A place knows an id at first, and the player's wear once the
// inventory is there.
class PlayerView {
 public:
  explicit PlayerView(const GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserKits::JSON_Wear& json = {});

  // None for an empty place, and for a type without one.
  std::shared_ptr<Wear> operator[](JexWearType type) const;
  // A wear with the same id.
  bool IsDressed(const Wear& wear) const;
  void SyncWithInventory(const std::vector<std::shared_ptr<Wear>>& wears);

 private:
  struct Place {
    int WearID = 0;
    std::shared_ptr<::Wear> Wear;
  };
  std::array<Place, std::size(WEAR_TYPES)> _places;  // by the number of the type, from 1
};
