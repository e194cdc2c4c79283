/*
 * Holds a killstreak's terms as read from the server's data, and answers what its state allows.
 * CanLaunch, CanActivate and CanFinish test the steps of its life, while Update moves a used-up
 * one from Activated to Finishing. The cooldown is kept apart from the state, as a finishing time
 * on the server's clock, and a launch needs both to permit it.
 */
#include "battle/units/killstreaks/BattleKillstreakBase.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "data/catalogue/Supplies.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace Battle::Killstreaks {

BattleKillstreakBase::BattleKillstreakBase(const engine::Parameters& data, const PlayerRef& owner) : _owner(owner) {
  const Vexil::Network::Nexar::Battle::RecordReader from(this, data);
  from.Required(KillstrikeDataKey::Type, _type);
  from.Required(KillstrikeDataKey::CoolDown, _cooldownMSec);
  from.Required(KillstrikeDataKey::Cost, _cost);
  from.Required(KillstrikeDataKey::InterruptOnOwnersDeath, _interruptOnOwnerDeath);
  from.Required(KillstrikeDataKey::Limit, _limit);
  // A limit of 0 stands for no limit: it becomes 32767, so a plain comparison with a count still
  // works.
  if (_limit == 0) {
    _limit = INT16_MAX;
  }
}

int BattleKillstreakBase::CurrentTimeMSec() {
  return BattleServerTimeManager::ServerTimestamp();
}

std::string BattleKillstreakBase::BattleKillstreakSpriteName() const {
  return Format("ks_{0}", _type);
}

std::string BattleKillstreakBase::ModelName() const {
  return KillStreak::GetKillstreakModelnameByType(_type);
}

std::string BattleKillstreakBase::ToText() const {
  return Format("[BattleKillstreakBase] Type={0}, CooldownMSec={1}, Cost={2}, Limit={3}", _type, _cooldownMSec, _cost,
                _limit);
}

float BattleKillstreakBase::CooldownProgress() const {
  // Since is negative until the cooldown ends. With 4000 of 10000 ms left it gives 1 - 0.4 = 0.6.
  return 1 + engine::Div<float>(BattleServerTimeManager::Since(_timeToFinishCooldown), _cooldownMSec);
}

bool BattleKillstreakBase::IsInCooldown() const {
  return BattleServerTimeManager::Since(_timeToFinishCooldown) < 0;
}

bool BattleKillstreakBase::IsOwnerBusy() const {
  // Activated is not among these: the owner is free again while the killstreak runs.
  return _currentState == KillstreakState::Launching || _currentState == KillstreakState::Launched ||
         _currentState == KillstreakState::Activating;
}

bool BattleKillstreakBase::CanLaunch() const {
  // Finishing does not pass, so a used-up killstreak waits for Finish. Unlike the two checks
  // below, a refusal here is not logged.
  return (_currentState == KillstreakState::None || _currentState == KillstreakState::Finished) && !IsInCooldown();
}

bool BattleKillstreakBase::CanActivate() const {
  return IsInState(KillstreakState::Launched, "CanActivate");
}

bool BattleKillstreakBase::CanFinish() const {
  return IsInState(KillstreakState::Activated, "CanFinish");
}

bool BattleKillstreakBase::IsInState(KillstreakState state, const char* operation) const {
  if (_currentState != state) {
    engine::Log::Error(Format(
        "[BattleKillstreakBase.{0}] Wrong killstreak state! CurrentState={1}, KillstreakType={2}, OwnerUserID={3}!",
        operation, _currentState, _type, _owner->UserID()));
  }
  return _currentState == state;
}

bool BattleKillstreakBase::Update() {
  // IsUsedUp is asked only while activated. The call that finds it used up already returns false.
  if (_currentState == KillstreakState::Activated && IsUsedUp()) {
    _currentState = KillstreakState::Finishing;
  }
  return _currentState == KillstreakState::Activated;
}

}  // namespace Battle::Killstreaks
