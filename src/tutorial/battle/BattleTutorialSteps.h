#pragma once

#include <array>

#include "tutorial/BaseTutorialStep.h"
#include "tutorial/battle/TutorialBattleManager.h"
#include "tutorial/battle/TutorialEnemyTarget.h"
#include "tutorial/battle/TutorialInGameUI.h"

// The steps of the training battle, in their order. Each takes a weapon away, until only the grenade is left.
namespace Tutorial::Battle {

class BaseGameTutorialStep : public BaseTutorialStep {
 public:
  // The battle outlives the asking.
  BaseGameTutorialStep(const engine::Ref<TutorialInGameUI>& tutorUI, TutorialBattleManager& battle)
      : _tutorUI(tutorUI), _battle(battle) {}

  // Such a one asks nothing of the player, and doesn't count in his progress.
  virtual bool IsAutomaticStep() const { return false; }

 protected:
  using Enemy = engine::Ref<TutorialEnemyTarget>;

  FirstLookBattlePlayer& Player() const { return *_battle.LocalPlayer(); }
  const std::shared_ptr<BattleWeapon>& WeaponInHand() const;
  void EmptyWeaponInHand() const;
  void ShowMessage() const { _tutorUI->ShowMessage(TitleTerm(), DescTerm()); }
  // There is no server to say that he is dead: this kills an enemy without health, and tells whether it did.
  bool KillIfShotDown(const TutorialEnemyTarget& enemy) const;

  engine::Ref<TutorialInGameUI> _tutorUI;
  TutorialBattleManager& _battle;
};

// Turn to either side.
class OverlookTutorialStep : public BaseGameTutorialStep {
 public:
  OverlookTutorialStep(const engine::Ref<TutorialInGameUI>& tutorUI, TutorialBattleManager& battle,
                       const engine::Vec3& startLookDirection, float minAngle)
      : BaseGameTutorialStep(tutorUI, battle), _startLookDirection(startLookDirection), _minAngle(minAngle) {}

 private:
  std::string StepLocKey() const override { return "Overlook"; }
  void OnStartHandler() override;
  bool ConditionalUpdate() override;
  void OnCompleteHandler() override;

  engine::Vec3 _startLookDirection;
  float _minAngle;
};

// Walk to the mark.
class PlayerMoveTutorialStep : public BaseGameTutorialStep {
 public:
  PlayerMoveTutorialStep(const engine::Ref<TutorialInGameUI>& tutorUI, TutorialBattleManager& battle,
                         const engine::Ref<TutorialMoveTarget>& target, float sqrDistance)
      : BaseGameTutorialStep(tutorUI, battle), _target(target), _sqrDistance(sqrDistance) {}

 private:
  std::string StepLocKey() const override { return "PlayerMove"; }
  void OnStartHandler() override;
  bool ConditionalUpdate() override;
  void OnCompleteHandler() override;

  engine::Ref<TutorialMoveTarget> _target;
  float _sqrDistance;
};

// The rifle takes the place of the knife, which he never sees.
class SwitchToMainWeaponTutorialStep : public BaseGameTutorialStep {
 public:
  using BaseGameTutorialStep::BaseGameTutorialStep;

  bool IsAutomaticStep() const override { return true; }

 private:
  std::string StepLocKey() const override { return ""; }
  void OnStartHandler() override;
  bool ConditionalUpdate() override;
  void OnCompleteHandler() override;

  int _framesToWaitBeforeFinished = 3;
};

// Shoot the first target.
class ShotWithMainWeaponTutorialStep : public BaseGameTutorialStep {
 public:
  ShotWithMainWeaponTutorialStep(const engine::Ref<TutorialInGameUI>& tutorUI, TutorialBattleManager& battle,
                                 const Enemy& enemy)
      : BaseGameTutorialStep(tutorUI, battle), _enemy(enemy) {}

 private:
  std::string StepLocKey() const override { return "ShotWithMainWeapon"; }
  void OnStartHandler() override;
  bool ConditionalUpdate() override { return !KillIfShotDown(*_enemy); }
  void OnCompleteHandler() override;

  Enemy _enemy;
  TutorialInGameUI::Pointer _enemyPointer;
};

// Take the hand gun, and shoot the second target.
class ChangeWeaponTutorialStep : public BaseGameTutorialStep {
 public:
  ChangeWeaponTutorialStep(const engine::Ref<TutorialInGameUI>& tutorUI, TutorialBattleManager& battle,
                           const Enemy& enemy)
      : BaseGameTutorialStep(tutorUI, battle), _enemy(enemy) {}

 private:
  std::string StepLocKey() const override { return "ChangeWeaponAndShot"; }
  void OnStartHandler() override;
  void OnWeaponSwitched(const std::shared_ptr<BattleWeapon>& weapon);
  bool ConditionalUpdate() override { return !KillIfShotDown(*_enemy); }
  void OnCompleteHandler() override;

  Enemy _enemy;
  TutorialInGameUI::Pointer _enemyPointer;
};

// Throw a grenade. It fells both targets, wherever it goes off.
class GrenadeTutorialStep : public BaseGameTutorialStep {
 public:
  GrenadeTutorialStep(const engine::Ref<TutorialInGameUI>& tutorUI, TutorialBattleManager& battle,
                      const Enemy& firstEnemy, const Enemy& secondEnemy)
      : BaseGameTutorialStep(tutorUI, battle), _targets{{{firstEnemy, nullptr}, {secondEnemy, nullptr}}} {}

 private:
  std::string StepLocKey() const override { return "ThrowGrenade"; }
  void OnStartHandler() override;
  void OnBattleUnitDestroyed(const std::shared_ptr<BattleUnitBase>& unit);
  bool ConditionalUpdate() override { return _isActive; }
  void OnCompleteHandler() override;

  std::array<std::pair<Enemy, TutorialInGameUI::Pointer>, 2> _targets;
  bool _isActive = true;
};

}  // namespace Tutorial::Battle
