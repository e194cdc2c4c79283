#pragma once

#include <vector>

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

// An arrow around the middle of the screen that points to where a shot came from, for a while.
class TargetPointer : public engine::Component {
 public:
  void Init(const engine::Ref<engine::Object>& localPlayer, const engine::Ref<engine::Object>& shotTransform,
            const engine::Ref<::Battle::IBattlePlayer>& shotEnemy);
  float DisableTime() const { return _disableTime; }
  // The shooter's user id; -1 without one.
  int EnemyID() const;

 protected:
  void OnAfterFrame() override;

 private:
  float _disableTime = 3;
  engine::Ref<engine::Object> _pointer;  // narrower for far shots; may be none

  engine::Ref<engine::Object> _localPlayer;
  engine::Ref<engine::Object> _shotTr;
  engine::Ref<::Battle::IBattlePlayer> _shotEnemy;
  engine::Vec3 _shotTransformPosition;
  float _endTime = 0;  // it comes even while the HUD is hidden

  COMPONENT(TargetPointer, engine::Component)
  FIELDS(_disableTime, _pointer)
};

// The arrows of the last hits that the player took.
class HUDHitsPointers : public BaseHUDObject {
 public:
  void Show(const engine::Ref<FirstLookBattlePlayer>& localPlayer, const engine::Ref<engine::Object>& shotTransform,
            const engine::Ref<::Battle::IBattlePlayer>& shotEnemy);
  void HideAll();

 protected:
  void OnDisabled() override { HideAll(); }

 private:
  engine::Ref<TargetPointer> _enemyHitPointerTemplate;
  int _numberOfShots = 5;

  std::vector<engine::Ref<TargetPointer>> _targetsOfShot;  // oldest first

  COMPONENT(HUDHitsPointers, BaseHUDObject)
  FIELDS(_enemyHitPointerTemplate, _numberOfShots)
};

}  // namespace GameUI::Battle::HUD
