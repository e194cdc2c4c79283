/*
 * Times the repeats of a taunt from one timestamp, its last start: both the permission for a new
 * start and the progress are worked out from it.
 */
#include "battle/units/boosters/BattleTaunt.h"

#include "battle/core/BattleServerTimeManager.h"
#include "engine/math/Scalars.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

BattleTaunt BattleTaunt::FromHashtable(const engine::Table& data) {
  BattleTaunt taunt;
  const Vexil::Network::Nexar::Battle::RecordReader from(&taunt, data);
  from.Required(TarskTauntKeys::TauntID, taunt._id);
  from.Optional(TarskTauntKeys::TauntValue, taunt._value);
  from.Optional(TarskTauntKeys::TauntType, taunt._type);
  from.Optional(TarskTauntKeys::TauntDuration, taunt._duration);
  from.Optional(TarskTauntKeys::TauntActiveDuration, taunt._activeDuration);
  // Set after the duration is read, as it depends on it. At time 50000 with 10000 ms it becomes
  // 40000, so a start at 50000 passes.
  taunt._lastTauntTime = BattleServerTimeManager::NetworkTime() - taunt._duration;
  return taunt;
}

bool BattleTaunt::StartTaunt(std::int64_t time) {
  if (time < _lastTauntTime + _duration) {
    return false;
  }
  _lastTauntTime = time;
  return true;
}

float BattleTaunt::GetTauntProgress(std::int64_t time) const {
  const std::int64_t left = _lastTauntTime + _duration - time;
  return left <= 0 ? 1 : 1 - engine::Div<float>(left, _duration);
}
