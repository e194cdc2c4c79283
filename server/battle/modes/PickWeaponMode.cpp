#include "server/battle/modes/PickWeaponMode.h"

#include "server/battle/Armoury.h"
#include "server/battle/Match.h"

namespace server {

using Key = Keys::GameModePhase;

std::pair<Event, Parameters> PickWeaponMode::PhaseEvent(const Parameters& weapons) const {
  const int end = _match.ServerTime(TimeLeft());
  switch (_phase) {
    case Phase::WarmUp:
      return {Event::GameMode_Warmup, {{Key::WhenStateWillFinish, end}, {Key::PlacedWeaponsData, weapons}}};
    case Phase::Round:
      return {Event::GameMode_Round, {{Key::WhenStateWillFinish, end}, {Key::PlacedWeaponsData, weapons}}};
    case Phase::RoundEnd:
      return {Event::GameMode_EndRound, {{Key::WhenStateWillFinish, end}, {Key::RoundWinnerTeam, Byte(_winner)}}};
    case Phase::SideChange:
      return {Event::GameMode_TeamSwapping, {{Key::WhenStateWillFinish, end}}};
    default:
      return {Event::GameMode_EquipmentChoosing, {{Key::WhenStateWillFinish, end}}};
  }
}

// The clients clear their maps while the equipment is chosen.
void PickWeaponMode::Announce() {
  Armoury& armoury = _match.Armoury();
  if (_phase == Phase::WarmUp || _phase == Phase::Round) {
    armoury.LayOut(TimeLeft());
  } else if (_phase == Phase::Choosing) {
    armoury.ClearGround();
  }
  const auto [event, parameters] = PhaseEvent(armoury.DescribeGround());
  _match.Tell(event, parameters);
}

// A client counts the rounds by their events, and acts on none of them before it has the state.
void PickWeaponMode::Prepare(const Fighter& player) {
  for (int round = 0; round < _finishedRounds; ++round) {
    _match.TellOwner(player, Event::GameMode_Round,
                     {{Key::WhenStateWillFinish, _match.ServerTime()}, {Key::PlacedWeaponsData, Parameters()}});
  }
}

// He has been told of the weapons with all else that lies around.
void PickWeaponMode::Greet(const Fighter& player) {
  const auto [event, parameters] = PhaseEvent({});
  _match.TellOwner(player, event, parameters);
}

void PickWeaponMode::Restrict(Fighter& fighter) const {
  LeaveOnlyKnife(fighter.Carried);
  fighter.Carried.Killstreaks.clear();
}

BattleTeam PickWeaponMode::WinnerByTime() const {
  const int lead = Living(BattleTeam::Swat) - Living(BattleTeam::Terror);
  return lead == 0 ? BattleTeam::None : lead > 0 ? BattleTeam::Swat : BattleTeam::Terror;
}

}  // namespace server
