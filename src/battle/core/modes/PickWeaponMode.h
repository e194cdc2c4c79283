#pragma once

#include "battle/core/modes/TeamDeathmatchMode.h"
#include "engine/core/Event.h"
#include "network/realtime/battle/BattleTeam.h"

// Rounds in which the players pick their weapons up from the map. The server says which phase begins, and when it will
// end on its clock.
class PickWeaponMode : public TeamDeathmatchMode {
 public:
  enum class ModeState { None, EquipmentChoosing, Warmup, Round, EndRound, TeamSwapping };

  engine::Event<> OnEquipmentChoosingStartedEvent;
  engine::Event<> OnWarmupStartedEvent;
  engine::Event<> OnRoundStartedEvent;
  // The winner, and whether the teams change sides now.
  engine::Event<BattleTeam, bool> OnEndRoundStartedEvent;
  engine::Event<> OnTeamSwappinStartedEvent;

  PickWeaponMode(const engine::Ref<BattleManager>& battleMngr, const engine::Ref<BattleNetworkManager>& battleNetMngr);

  ModeState CurrentState() const { return _currentState; }
  // How many have begun.
  int CurrentRound() const { return _currentRound; }
  int TotalRounds() const { return _roundsForOneTeam * 2; }
  int LeftSecToCurrentStateFinishing() const { return SecondsUntil(_msecToFinishCurState); }

  void StartEquipmentChoosing(int whenStateWillFinish);
  void StartWarmup(int whenStateWillFinish, const engine::Parameters& placedWeaponsData);
  void StartRound(int whenStateWillFinish, const engine::Parameters& placedWeaponsData);
  void StartEndRound(int whenStateWillFinish, BattleTeam roundWinnerTeam);
  void StartTeamSwapping(int whenStateWillFinish);

  std::uint8_t GetDefaultWeaponIndex() const override { return KNIFE_SLOT; }

 private:
  void Enter(ModeState state, int whenStateWillFinish, const std::string& logHead);

  int _roundsForOneTeam = 0;  // 0 when the server hasn't said
  ModeState _currentState = ModeState::None;
  int _currentRound = 0;
  int _msecToFinishCurState = 0;
};
