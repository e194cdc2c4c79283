/*
 * Shows boosters and grenades as buttons with a count, a cooldown shade and one of several view
 * states. Init must supply the local player before Fill, which looks up the item and hides the
 * button if there is none. From then on each physics step refreshes shade and state, while the
 * count changes only on a launch or a reset. ResetView lets go of the item, which makes further
 * steps do nothing.
 */
#include "battle/hud/controls/HUDConsumableButtons.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/units/boosters/BattleBooster.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/weapons/BattleGrenade.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "ui/framework/widgets/GUIHelper.h"
#include "ui/framework/windows/UIUtils.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDButtonWithRadialProgressBar)
REGISTER(HUDBoosterBtn)
REGISTER(HUDGrenadeBtn)

namespace {
constexpr int MOST_SHOWN = 99;  // only the training gives more, and means that they never run out
}

void HUDButtonWithRadialProgressBar::ResetView() {
  SetButtonGOState(false);
  SetButtonCompState(false);
  // None differs from every state that UpdateViewState can choose, so the next update after a
  // reset is sure to apply its state.
  _currentViewState = ViewState::None;
  SetCount(0);
  _cooldownSprite->SetFillAmount(0);
}

float HUDButtonWithRadialProgressBar::CooldownProgress() const {
  return _cooldownSprite->FillAmount();
}

void HUDButtonWithRadialProgressBar::SetCount(int count) {
  _countLabel->SetColour(count >= 1 ? _activeCountColor : _inactiveCountColor);
  // 99 is still written as a number, 100 as the sign.
  _countLabel->SetText(count > MOST_SHOWN ? "∞" : std::to_string(count));
}

void HUDButtonWithRadialProgressBar::UpdateViewState(int loadedAmmo, float cooldownProgress, bool usable) {
  // With 2 loaded, progress 0.25 gives a shade of 0.75 and Cooldown; progress 1 gives 0 and
  // Active. With none loaded the shade is full and the state Inactive, whatever the progress. The
  // maximum keeps progress above 1 from giving a negative fill.
  _cooldownSprite->SetFillAmount(loadedAmmo < 1 ? 1 : std::max(1 - cooldownProgress, 0.0f));
  const ViewState state = loadedAmmo < 1 || !usable ? ViewState::Inactive
                          : cooldownProgress >= 1   ? ViewState::Active
                                                    : ViewState::Cooldown;
  // This runs on each physics step, so objects and icon alpha are touched only when the state
  // changes.
  if (state != _currentViewState) {
    SetViewState(state);
  }
}

void HUDButtonWithRadialProgressBar::SetViewState(ViewState vs) {
  _currentViewState = vs;
  for (std::size_t i = 0; i < _viewStates.size(); ++i) {
    Vexil::Utils::ChangeGameObjectActiveState(_viewStates[i], static_cast<ViewState>(i) == vs);
  }
}

void HUDBoosterBtn::Fill() {
  _bb = _localPlayer->BoosterController()->CurrentBooster();
  SetButtonGOState(_bb != nullptr);
  if (_bb) {
    GUIHelper::SetAndFitSprite(_boosterSprite, "Btn_" + _bb->ModelName(), _boosterSpriteFitRect);
    GUIHelper::SetAndFitSprite(_boosterRedSprite, "Btn_" + _bb->ModelName() + "_red", _boosterSpriteFitRectRed);
    OnBoosterHasBeenLaunched(_bb);
  }
}

void HUDBoosterBtn::ResetView() {
  HUDButtonWithRadialProgressBar::ResetView();
  _bb = nullptr;
}

// Needs a real booster, since its ammo is read at the end. The step is run by hand so that the
// button is right at once.
void HUDBoosterBtn::OnBoosterHasBeenLaunched(const std::shared_ptr<BattleBooster>& booster) {
  _bb = booster;
  OnPhysicsStep();
  OnLocalUserHPChanged();
  SetCount(_bb->LoadedAmmo());
}

void HUDBoosterBtn::OnLocalUserHPChanged() {
  // The cooldown plays no part here, so a cooling button can still take touches.
  SetButtonCompState(_bb && _bb->LoadedAmmo() > 0 && _bb->CanShowBooster(_localPlayer));
}

void HUDBoosterBtn::SetAnimationState(bool active) {
  // Without a booster or ammo, a request to pulse stops the pulse instead.
  _pulseAnimCtrl->SetAnimationState(active && _bb && _bb->LoadedAmmo() > 0);
}

void HUDBoosterBtn::OnPhysicsStep() {
  if (_bb) {
    UpdateViewState(_bb->LoadedAmmo(), _bb->CurrentProgress(), _bb->CanShowBooster(_localPlayer));
  }
}

void HUDBoosterBtn::SetViewState(ViewState vs) {
  HUDButtonWithRadialProgressBar::SetViewState(vs);
  // Dimmed both while cooling down and while inactive.
  _boosterSprite->SetAlpha(vs == ViewState::Active ? 1 : _inactiveBoosterIconAlpha);
}

void HUDGrenadeBtn::Fill() {
  const auto& grenades = _localPlayer->GrenadesCtrl();
  // A player without a grenade controller is treated like an empty slot.
  _gr = grenades ? (*grenades)[_slot] : nullptr;
  SetButtonGOState(_gr != nullptr);
  if (_gr) {
    GUIHelper::SetAndFitSprite(_grenadeSprite, "Btn_" + UIUtils::GetGrenadeSystemNameForUI(_gr->SystemName()),
                               _grenadeSpriteFitRect);
    // Reuses the launch handler to draw the first state, count and touchability.
    OnGrenadeHasBeenLaunched(_gr);
  }
}

void HUDGrenadeBtn::ResetView() {
  HUDButtonWithRadialProgressBar::ResetView();
  _gr = nullptr;
}

void HUDGrenadeBtn::OnGrenadeHasBeenLaunched(const std::shared_ptr<BattleGrenade>& grenade) {
  _gr = grenade;
  OnPhysicsStep();
  SetButtonCompState(_gr->LoadedGrenadesCount() > 0);
  SetCount(_gr->LoadedGrenadesCount());
}

void HUDGrenadeBtn::OnPhysicsStep() {
  if (_gr) {
    // Grenades have no condition of use beyond their count, so they turn Inactive only at 0.
    UpdateViewState(_gr->LoadedGrenadesCount(), _gr->GetCooldownProgress(), true);
  }
}

void HUDGrenadeBtn::SetViewState(ViewState vs) {
  HUDButtonWithRadialProgressBar::SetViewState(vs);
  _grenadeSprite->SetAlpha(vs == ViewState::Active ? 1 : _inactiveGrenadeIconAlpha);
}

}  // namespace GameUI::Battle::HUD
