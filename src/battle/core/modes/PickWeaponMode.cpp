/*
 * Runs the phases of a mode that is played in rounds. Each Start method is one phase: it records
 * state and end through Enter and raises the phase's event last, so listeners already read the new
 * values. No phase ends by itself and their order isn't checked; the caller drives them. Dropped
 * weapons are cleared for the choosing of equipment and laid out from the server's data for warmup
 * and round.
 */
#include "battle/core/modes/PickWeaponMode.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "data/config/BattleServerConfigsController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

using GameLogic::Config::BattleServerConfigsController;
using GameLogic::Config::GameModeConfigs;

PickWeaponMode::PickWeaponMode(const engine::Ref<BattleManager>& battleMngr,
                               const engine::Ref<BattleNetworkManager>& battleNetMngr)
    : TeamDeathmatchMode(battleMngr, battleNetMngr) {
  const auto& config =
      BattleServerConfigsController::GameModeConfigs().GetConfig<GameModeConfigs::PickWeaponModeConfig>();
  _roundsForOneTeam = config ? config->PlayRoundsForOneTeam : 0;
  engine::Log::Info(Format("[PickWeaponMode.ctor] _config={0}", config));
}

void PickWeaponMode::Enter(ModeState state, int whenStateWillFinish, const std::string& logHead) {
  // Held in 64 bits, so the logged difference is computed in 64 bits too.
  const std::int64_t now = BattleServerTimeManager::ServerTimestamp();
  engine::Log::Info(Format("{0} diff={1}, whenStateWillFinish={2}, currentTime={3}", logHead, whenStateWillFinish - now,
                           whenStateWillFinish, now));
  // A moment on the server's clock, not a span, despite the field's name;
  // LeftSecToCurrentStateFinishing works out what is left.
  _msecToFinishCurState = whenStateWillFinish;
  _currentState = state;
}

void PickWeaponMode::StartEquipmentChoosing(int whenStateWillFinish) {
  _battleMngr->DroppedWpnCtrl()->Clean();
  Enter(ModeState::EquipmentChoosing, whenStateWillFinish, "[PickWeaponMode.StartEquipmentChoosing]");
  OnEquipmentChoosingStartedEvent();
}

void PickWeaponMode::StartWarmup(int whenStateWillFinish, const engine::Parameters& placedWeaponsData) {
  Enter(ModeState::Warmup, whenStateWillFinish, "[PickWeaponMode.StartWarmup]");
  _battleMngr->DroppedWpnCtrl()->InitDroppedWeaponsFromServerData(placedWeaponsData);
  OnWarmupStartedEvent();
}

void PickWeaponMode::StartRound(int whenStateWillFinish, const engine::Parameters& placedWeaponsData) {
  // Raised before Enter and the event, so the log and the listeners see the number of the round
  // that begins. The first is 1.
  ++_currentRound;
  Enter(ModeState::Round, whenStateWillFinish, Format("[PickWeaponMode.StartRound] CurrentRound={0},", _currentRound));
  _battleMngr->DroppedWpnCtrl()->InitDroppedWeaponsFromServerData(placedWeaponsData);
  OnRoundStartedEvent();
}

void PickWeaponMode::StartEndRound(int whenStateWillFinish, BattleTeam roundWinnerTeam) {
  Enter(ModeState::EndRound, whenStateWillFinish,
        Format("[PickWeaponMode.StartEndRound] roundWinnerTeam={0},", roundWinnerTeam));
  // With 5 rounds for a team the flag is true after round 5 and false after round 10, when both
  // halves are played. The check for more than 0 keeps it false when no number is known and no
  // round has begun.
  OnEndRoundStartedEvent(roundWinnerTeam, _roundsForOneTeam > 0 && _currentRound == _roundsForOneTeam);
}

void PickWeaponMode::StartTeamSwapping(int whenStateWillFinish) {
  Enter(ModeState::TeamSwapping, whenStateWillFinish, "[PickWeaponMode.StartTeamSwapping]");
  const engine::Ref<FirstLookBattlePlayer>& player = _battleMngr->LocalPlayer();
  // The player's team is read as the one he is leaving, so the view is set up for the side he goes
  // to, and only if that is Terror. Without a local player the event is still raised.
  if (player && ScoreTeam::GetOpositeTeamColor(player->Team()) == BattleTeam::Terror) {
    player->InitModeView(BattleTeam::Terror);
  }
  OnTeamSwappinStartedEvent();
}
