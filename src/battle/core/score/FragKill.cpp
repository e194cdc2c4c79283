/*
 * Holds one kill for the feed and works out when its line has to go. The lifetime is fixed at
 * construction, on the server's clock, and is longer for the local player's own kills.
 */
#include "battle/core/score/FragKill.h"

#include "battle/core/BattleServerTimeManager.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/BattleUnitType.h"

namespace {
// Seconds in the feed.
constexpr int SELF_KILL_TIME = 12;
constexpr int OTHER_KILL_TIME = 10;
}  // namespace

// IsKillerALocalPlayer reads _killer and _localPlayerUserID, so both must stay declared before
// _timeToDelete. Whole seconds are kept: at 61500 ms another's kill gets 61 + 10 = 71.
FragKill::FragKill(PlayerIdentity killer, PlayerIdentity victim, const Blow& blow, FragType fragType,
                   int localPlayerUserID)
    : _killer(std::move(killer)),
      _victim(std::move(victim)),
      _blow(blow),
      _fragType(fragType),
      _localPlayerUserID(localPlayerUserID),
      _timeKill(engine::Time::Now()),
      _timeToDelete(BattleServerTimeManager::ServerTimestamp() / 1000 +
                    (IsKillerALocalPlayer() ? SELF_KILL_TIME : OTHER_KILL_TIME)) {}

// Nobody, with the id -1, leaves the type as it was; a real assistant replaces even Domination or
// Revenge.
void FragKill::SetAssistant(PlayerIdentity assistant) {
  if (assistant.UserID != -1) {
    _assistant = std::move(assistant);
    _fragType = FragType::Assist;
  }
}

// Both must match, because SourceType may also hold a weapon type with the same number. An empty
// SourceType never matches.
bool FragKill::IsByBomb(::KillerType as) const {
  return _blow.KillerType == as && _blow.SourceType == static_cast<std::uint8_t>(BattleUnitType::BombInBombGameMode);
}

// Widened before the multiplication, so that the milliseconds can't overflow an int. A value of 71
// is due from 71000 ms on.
bool FragKill::CanBeDeleted() const {
  return BattleServerTimeManager::Since(std::int64_t{_timeToDelete} * 1000, BattleServerTimeManager::NetworkTime()) >=
         0;
}

std::string FragKill::ToText() const {
  return Format(
      "[FragKill] FType={0}, KillerAuthID={1}, KillerShowedName={2}, VictimUserID={3}, timeToDelete={4}, TimeKill={5}, "
      "AssistantID={6}, AssistantShowedName={7}, IsSuicide={8}",
      _fragType, KillerUserID(), KillerShowedName(), VictimUserID(), _timeToDelete, _timeKill, AssistantID(),
      AssistantShowedName(), IsSuicide());
}
