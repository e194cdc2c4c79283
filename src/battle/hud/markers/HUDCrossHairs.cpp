/*
 * Runs the crosshair: which of three views is shown, how wide its lines stand, and which zoom
 * overlay lies over the screen. SetType picks the current view, and the calls for colour, state
 * and marks do nothing before it exists. SetRectSize only stores a goal and AddShotKickStep only
 * widens a rect; OnFrame then moves both rects, the spread first and the kick after it.
 */
#include "battle/hud/markers/HUDCrossHairs.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/hud/markers/CrosshairViews.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/catalogue/WeaponType.h"
#include "data/config/Configuration.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/ui/Widget.h"
#include "foundation/Utils.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(HUDCrossHairs)

namespace {

// By one unit in each frame at least, else it would stop before it is there.
void Approach(engine::Widget& rect, int width, float speed) {
  // Rounding goes towards the target: from 100 to 110 with a share of 0.12, 101.2 becomes 102. At
  // the target the floor leaves the width alone.
  const float next = engine::Lerp(rect.LocalSize().x, static_cast<float>(width), engine::Time::Frame() * speed);
  rect.SetWidth(rect.Width() < width ? engine::CeilToInt(next) : engine::FloorToInt(next));
}

}  // namespace

void HUDCrossHairs::SetType(WeaponType wt) {
  const Ref<CrosshairViewBase>& view = GetViewByWeaponType(wt);
  // Weapons that share a view, such as FLAMER and SNOW_GUN, end here, so the view keeps whatever
  // state it has.
  if (view == _curView) {
    return;
  }
  if (_curView) {
    _curView->SetTotalState(false);
    _curView->ForceHideHitIndicators();
  }
  _curView = view;
  _curView->SetTotalState(true);
  _curView->ForceHideHitIndicators();
}

const Ref<CrosshairViewBase>& HUDCrossHairs::GetViewByWeaponType(WeaponType wt) const {
  switch (wt) {
    case WeaponType::ONE_HANDED_COLD_ARMS:
    case WeaponType::TWO_HANDED_COLD_ARMS:
      return _pointView;
    case WeaponType::FLAMER:
    case WeaponType::ROCKET_LAUNCHER:
    case WeaponType::SNOW_GUN:
      return _rocketLauncherView;
    default:
      return _machineGunView;
  }
}

void HUDCrossHairs::SetRectSize(float size) {
  _crossHairTargetSize = engine::ToInt(_rectData._targetSizeMulFactor * size);
}

void HUDCrossHairs::AddShotKickStep() {
  // Kicks add up at once, 10 units each by default; OnFrame draws the rect back to the spread.
  _shotKickRectData._rect->SetWidth(_shotKickRectData._rect->Width() + _shotKickRectData._kickStepLength);
}

void HUDCrossHairs::SetHasShootTarget(bool hasShootTarget) {
  if (_curView && Configuration::HasTargetRedCrosshair()) {
    _curView->SetColor(hasShootTarget ? engine::Colour(1, 0, 0) : engine::Colour::White(), false);
  }
}

void HUDCrossHairs::SetContainerState(bool active) {
  if (_curView) {
    _curView->SetContainerState(active);
  }
}

void HUDCrossHairs::SetTotalState(bool active) {
  if (_curView) {
    _curView->SetTotalState(active);
  }
}

void HUDCrossHairs::SetZoomOverlayState(bool state, WeaponType type) {
  const Ref<engine::Object>& overlay = type == WeaponType::MACHINE_GUN ? _mgZoomObj : _zoomObj;
  if (overlay != _curOverlayView) {
    // The former overlay goes off even when state is false, so a change of weapon type doesn't
    // leave both optics on.
    Vexil::Utils::ChangeGameObjectActiveState(_curOverlayView, false);
    _curOverlayView = overlay;
  }
  overlay->SetActive(state);
}

void HUDCrossHairs::ShowHitIndicators() {
  if (_curView) {
    _curView->ShowHitIndicators();
  }
}

void HUDCrossHairs::ShowKillIndicators() {
  if (_curView) {
    _curView->ShowKillIndicators();
  }
}

void HUDCrossHairs::ForceResetAllCrosshairs() {
  // Goes through the views that are not current too: SetType clears only hit marks, so one can
  // still hold others from its last use.
  for (const Ref<CrosshairViewBase>& view : {_machineGunView, _pointView, _rocketLauncherView}) {
    if (view) {
      view->ForceHideHitIndicators();
      view->ForceHideKillIndicators();
      view->SetCantShootByDistanceIndicatorActiveState(false);
    }
  }
}

void HUDCrossHairs::OnFrame() {
  Approach(*_rectData._rect, _crossHairTargetSize, _rectData._returnLerpSpeed);
  // Chases the width just set above, not the final spread, so it follows the lines while they
  // still glide.
  Approach(*_shotKickRectData._rect, _rectData._rect->Width(), _shotKickRectData._returnLerpSpeed);
  UpdateInvalidShootTarget();
}

void HUDCrossHairs::UpdateInvalidShootTarget() {
  if (_curView && _localPlayer) {
    const std::shared_ptr<BattleWeapon> weapon = _localPlayer->WeaponController()->CurrentWeapon();
    // No weapon in hand counts as no invalid target, which turns the mark off.
    _curView->SetCantShootByDistanceIndicatorActiveState(weapon && weapon->HasInvalidTarget());
  }
}

}  // namespace GameUI::Battle::HUD
