#pragma once

#include "engine/core/Object.h"
#include "engine/math/Box.h"

namespace BattlePlayerAI {

// One look of a bot, from its eye at one point of a unit.
struct BattleAIVisionItem {
  BattleAIVisionItem(std::uint8_t ownerActorID, const engine::Vec3& source, const engine::Vec3& target,
                     const engine::Ref<engine::Object>& mainContainer, const engine::Ref<engine::Object>& point)
      : OwnerActorID(ownerActorID),
        Ray{source, (target - source).Normalised()},
        MainContainer(mainContainer),
        Point(point) {}

  std::uint8_t OwnerActorID;
  engine::Ray Ray;
  engine::Ref<engine::Object> MainContainer;  // the unit's object
  engine::Ref<engine::Object> Point;

  std::string ToText() const;
};

// Casts the looks of all bots in one batch in each frame, and keeps those that nothing blocks.
class BattleAIVisionManager {
 public:
  static constexpr float MAX_DISTANCE_VIEW = 500;

  void Clear();
  void Add(const std::vector<BattleAIVisionItem>& items) { _list.insert(_list.end(), items.begin(), items.end()); }
  void Calculate();

  // The first of this bot's looks that reached its point, or none. It lasts until Clear.
  const BattleAIVisionItem* HaveTarget(std::uint8_t actorID) const;

 private:
  std::vector<BattleAIVisionItem> _list;
  std::vector<BattleAIVisionItem> _hits;
};

}  // namespace BattlePlayerAI
