#pragma once

#include "battle/hud/flow/BaseUISequence.h"
#include "battle/hud/flow/BattleTimersManager.h"

namespace GameUI::Battle::UISequences {

// A battle in rounds. In the warm-up he spawns as often as he likes; a round spawns everybody at its start, and who
// dies watches until its end. The modes tell it their phases.
class RoundsUISequence : public BaseUISequence {
 public:
  RoundsUISequence(BattleManager& battleMngr, const engine::Ref<engine::Component>& owner,
                   std::shared_ptr<HUDManager> hudManager);

  int GetSecondsTillCanSpawn() const override { return GetSecondsTillAutoSpawn(); }
  int GetSecondsTillAutoSpawn() const override { return IsWarmup() ? 0 : LeftSecToCurrentStateFinishing(); }
  bool CanSpawn() const override { return IsWarmup() || IsRoundOpen(); }

 protected:
  // All three answer no or 0 before the play has begun.
  virtual bool IsWarmup() const = 0;
  virtual bool IsRoundOpen() const = 0;
  virtual int LeftSecToCurrentStateFinishing() const = 0;
  // Marks its reports.
  virtual const char* ReportTag() const = 0;

  // The warm-up, or the choice of the kit before a round.
  void OnPreparationStarted();
  void OnRoundStarted() { SendSpawnRequest(); }
  void OnRoundEnded(BattleTeam winnerTeam, bool swapRound);
  void ShowSwapTeamPopup(PopupType type);
  // For who comes into the middle of one.
  void WatchRound();

  BaseBattleTimersManager& Timers() override { return _timersManager; }
  void OnLocalPlayerKilled(const engine::Ref<engine::Object>& killer, KillerType killerType) override;
  void ShowRespawnPopup(RespawnState state) override;
  void SendSpawnRequest() override;

 private:
  void OnTimersStateChanged();
  void ClearScreen();
  void ShowWaitingForEndOfRoundPopup();

  RoundTimersManager _timersManager;
};

}  // namespace GameUI::Battle::UISequences
