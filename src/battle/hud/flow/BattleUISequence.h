/*
 * Answers the countdown questions of the base class from one timers manager, for battles without
 * rounds. The mode classes at the end change nothing but the type of the respawn popup, so the
 * flow itself is shared.
 */
#pragma once

#include "battle/hud/flow/BaseUISequence.h"
#include "battle/hud/flow/BattleTimersManager.h"

namespace GameUI::Battle::UISequences {

// A battle without rounds: the dead see their killer, choose a kit, and come back when they want or at last must.
class BattleUISequence : public BaseUISequence {
 public:
  BattleUISequence(BattleManager& battleMngr, const engine::Ref<engine::Component>& owner,
                   std::shared_ptr<HUDManager> hudManager);

  int GetSecondsTillCanSpawn() const override { return _timersManager.GetSecondsTillCanSpawn(); }
  int GetSecondsTillAutoSpawn() const override { return _timersManager.GetSecondsTillAutoSpawn(); }
  bool CanSpawn() const override { return _timersManager.CanSpawn(); }

 protected:
  // The base class works with the timers through their base type; this class keeps the concrete
  // one for its states.
  BaseBattleTimersManager& Timers() override { return _timersManager; }
  // Opens no popup itself: that happens when the timers report FirstSpawn to OnTimersStateChanged.
  void ProcessPlayState() override { _timersManager.OnFirstSpawn(); }
  void OnLocalPlayerKilled(const engine::Ref<engine::Object>& killer, KillerType killerType) override;
  void SendSpawnRequest() override;

 private:
  void OnTimersStateChanged();

  BattleTimersManager _timersManager;
};

class UISequence_DEATHMATCH_KNIVES : public BattleUISequence {
 public:
  using BattleUISequence::BattleUISequence;

 protected:
  PopupType RespawnPopupType() const override { return PopupType::RespawnPopup_DEATHMATCH_KNIVES; }
};

class UISequence_GUN_GAME : public BattleUISequence {
 public:
  using BattleUISequence::BattleUISequence;

 protected:
  PopupType RespawnPopupType() const override { return PopupType::RespawnPopup_GUN_GAME; }
};

}  // namespace GameUI::Battle::UISequences
