#pragma once

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Component.h"

// Says on a model which kind of booster it is. The game itself doesn't use it: BattleBooster knows its type.
class BoosterInfo : public engine::Component {
 public:
  ::BoosterType BoosterType = ::BoosterType::None;

  COMPONENT(BoosterInfo, engine::Component)
  FIELDS(BoosterType)
};
