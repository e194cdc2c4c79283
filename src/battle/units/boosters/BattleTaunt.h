#pragma once

#include <cstdint>

#include "engine/core/Life.h"
#include "engine/realtime/Values.h"
#include "engine/reflect/Enum.h"

class BoosterViewController;

NAMED_ENUM_OF(TauntType, std::uint8_t, None = 0, Healing = 1)

// A gesture with an effect, which a player can repeat after a while. Times are milliseconds of the battle server.
// The game itself doesn't use it: it has no taunts.
class BattleTaunt {
 public:
  engine::Ref<BoosterViewController> View;

  // It can be started at once. Throws without an id, and for a value of another type.
  static BattleTaunt FromHashtable(const engine::Table& data);

  std::int16_t ID() const { return _id; }
  std::int16_t Value() const { return _value; }
  TauntType Type() const { return _type; }
  int Duration() const { return _duration; }
  int ActiveDuration() const { return _activeDuration; }

  // False while the last one lasts.
  bool StartTaunt(std::int64_t time);
  // 1 when the next can start.
  float GetTauntProgress(std::int64_t time) const;

 private:
  std::int16_t _id = 0;
  std::int16_t _value = 10;
  TauntType _type = TauntType::Healing;
  int _duration = 10000;
  int _activeDuration = 5000;
  std::int64_t _lastTauntTime = 0;
};
