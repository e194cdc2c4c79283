#pragma once

#include "battle/bots/controllers/BattlePlayerAIPoint.h"
#include "foundation/ItemMapXML.h"

namespace BattlePlayerAI {

// A further place and yaw that belongs to a destination.
class BattlePlayerAIDestinationHelper : public engine::Component {
  COMPONENT(BattlePlayerAIDestinationHelper, engine::Component)
  FIELDS()
};

// The mark with which the author of a map places a point for bots.
// The game itself doesn't use it: the server sends the points.
class BattlePlayerAIDestination : public ItemMapXML {
 public:
  std::uint8_t Team = 0;
  BattlePlayerAIDestinationType Type = BattlePlayerAIDestinationType::Simple;
  std::vector<engine::Ref<BattlePlayerAIDestinationHelper>> HelperPoints;

  // 0 to 2.55.
  float Weight() const { return _weight; }
  void SetWeight(float weight) { _weight = weight; }

  // Its element "aipoint" in the map's description.
  std::string ToXMLString() const;

 private:
  float _weight = 0.1f;

  COMPONENT(BattlePlayerAIDestination, ItemMapXML)
  FIELDS(FIELD_AS(HelperPoints, "helperPoints"), _weight, Team, Type)
};

}  // namespace BattlePlayerAI
