#pragma once

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

class CrosshairViewBase;

// The middle of the screen: the crosshair that suits the weapon, and what is seen through an optic.
class HUDCrossHairs : public BaseHUDObject {
 public:
  void Init(const engine::Ref<FirstLookBattlePlayer>& localPlayer) { _localPlayer = localPlayer; }

  // No view is shown before the first call.
  void SetType(WeaponType wt);
  const engine::Ref<CrosshairViewBase>& GetViewByWeaponType(WeaponType wt) const;
  // The lines glide to this spread.
  void SetRectSize(float size);
  void AddShotKickStep();
  // Red over a target, where the configuration allows it.
  void SetHasShootTarget(bool hasShootTarget);
  // The lines only, or the view with its marks.
  void SetContainerState(bool active);
  void SetTotalState(bool active);

  void SetZoomOverlayState(bool state, WeaponType type);

  void ShowHitIndicators();
  void ShowKillIndicators();
  void ForceResetAllCrosshairs();

 protected:
  void OnFrame() override;

 private:
  struct CrosshairRectData {
    engine::Ref<engine::Widget> _rect;
    float _returnLerpSpeed = 6;
    float _targetSizeMulFactor = 2;
    FIELDS(_rect, _returnLerpSpeed, _targetSizeMulFactor)
  };
  struct CrosshairShotKickRectData {
    engine::Ref<engine::Widget> _rect;
    float _returnLerpSpeed = 6;
    int _kickStepLength = 10;
    FIELDS(_rect, _returnLerpSpeed, _kickStepLength)
  };

  void UpdateInvalidShootTarget();

  engine::Ref<CrosshairViewBase> _machineGunView;
  engine::Ref<CrosshairViewBase> _pointView;
  engine::Ref<CrosshairViewBase> _rocketLauncherView;
  engine::Ref<engine::Object> _zoomObj;
  engine::Ref<engine::Object> _mgZoomObj;
  CrosshairRectData _rectData;
  CrosshairShotKickRectData _shotKickRectData;

  engine::Ref<CrosshairViewBase> _curView;
  engine::Ref<engine::Object> _curOverlayView;
  int _crossHairTargetSize = 100;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;

  COMPONENT(HUDCrossHairs, BaseHUDObject)
  FIELDS(_machineGunView, _pointView, _rocketLauncherView, _zoomObj, _mgZoomObj, _rectData, _shotKickRectData)
};

}  // namespace GameUI::Battle::HUD
