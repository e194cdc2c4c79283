/*
 * Holds the HUD's parts and state and offers them in three ways: accessors for the parts, flags to
 * poll for buttons, and events for touches on the two zones. The parts and touch handlers are
 * listed for the component system at the end of the class, while the battle, the player and the
 * scores come with Init. Init must therefore run before the HUD is filled by OnShown or emptied by
 * ResetView.
 */
#pragma once

#include <any>
#include <optional>

#include "battle/hud/BaseHUDObject.h"
#include "battle/hud/layout/HUDLayout.h"
#include "ui/framework/popups/ComposedPopupsController.h"

namespace GameUI::Battle::HUD {

// Only named here; the parts' full headers are needed just where their methods are called.
class BaseHUDScores;
class HUDBloodOverlay;
class HUDBoosterBtn;
class HUDCentralRadialProgressBarPanel;
class HUDCrossHairs;
class HUDCrouchBtn;
class HUDGrenadeBtn;
class HUDGrenadePointerController;
class HUDHitsPointers;
class HUDKillReward;
class HUDKillStreakActivationPanel;
class HUDLeftJoystick;
class HUDPickUpPanel;
class HUDPlaceKillStreakBtn;
class HUDPlantingDifusingButton;
class HUDPlantingDifusingProgressMarker;
class HUDToastMessagePanel;
class HUDWeaponPanel;

// The root of the HUD: it knows all parts, and turns the presses of its buttons into what the player does.
class HUDView : public BaseHUDObject {
  template <class T>
  using Ref = engine::Ref<T>;

 public:
  // The two halves of the screen, below all buttons. A drag is in pixels.
  engine::Event<engine::Vec2> OnLeftZoneDrag;
  // True when a finger comes down on the zone, false when it leaves.
  engine::Event<bool> OnLeftZonePressState;
  engine::Event<engine::Vec2> OnRightZoneDrag;
  engine::Event<bool> OnRightZonePressState;

  // Needs a battle whose local player exists already, and a scores panel, which it sets up and
  // gives a click handler.
  void Init(BattleManager& battleMngr, const Ref<engine::UIRoot>& uiRoot, const Ref<BaseHUDScores>& hudScores);
  // Needs Init, since it reads the battle and the player kept there.
  void OnShown();
  // At the player's death, and at the battle's end.
  void ResetView();
  // Applies the player's layout, as soon as the HUD is shown.
  void UpdateLayout();
  // The fire buttons are hidden while the weapon fires by itself.
  void UpdateFireBtnState();

  // Whether a finger on it touches no button: only the stick, or the ground below all. It may be none.
  bool IsFree(const Ref<engine::Object>& touched) const;

  // Null until Init, unlike the parts below, which are listed in FIELDS.
  const Ref<BaseHUDScores>& Scores() const { return _scores; }
  const Ref<HUDWeaponPanel>& WeaponPanel() const { return _weaponPanel; }
  const Ref<HUDLeftJoystick>& MovementJoystick() const { return _leftjoystick; }
  const Ref<HUDBloodOverlay>& BloodOverlay() const { return _bloodOverlay; }
  const Ref<HUDCrossHairs>& Crosshairs() const { return _crossHairs; }
  const Ref<HUDHitsPointers>& HitPointers() const { return _hitsPointers; }
  const Ref<HUDGrenadeBtn>& ExplosiveGrenadeBtn() const { return _explosiveGrenadeView; }
  const Ref<HUDGrenadeBtn>& TacticalGrenadeBtn() const { return _tacticalGrenadeView; }
  const Ref<HUDBoosterBtn>& BoosterBtn() const { return _healView; }
  const Ref<HUDPlaceKillStreakBtn>& PlaceKillStreakBtn() const { return _placeKillStreakBtn; }
  const Ref<HUDPickUpPanel>& WeaponPickPanel() const { return _pickWpnPanel; }
  const Ref<HUDKillStreakActivationPanel>& KillStreakActivationPanel() const { return _killStreakActivationPanel; }
  const Ref<HUDGrenadePointerController>& GrenadePointerCtrl() const { return _grenadePointerCtrl; }
  const Ref<HUDToastMessagePanel>& ToastMessagePanel() const { return _toastMsgPanelView; }

  void SetKillReward(GameLogic::Reward::RewardType type);
  void SetJuggernautOverlayVisibility(bool visible) { _juggernautOverlay->SetActive(visible); }
  void ShowPlantingDifusingBtn(bool planting);
  void HidePlantingDifusingBtn();
  void ShowPlantingDifusingProgressBar(bool planting, float progress);
  void SetPlantingDifusingProgress(float progress);
  void HidePlantingDifusingProgressBar();
  void SetDropBombBtnVisibility(bool visible) { _dropBombBtn->SetActive(visible); }

  // Set by the press and cleared by the release or by ResetView, so a button held at the player's
  // death doesn't stay pressed.
  bool IsJumpBtnPressed() const { return _isJumpBtnPressed; }
  bool IsSecondFireBtnPressed() const { return _isSecondFireBtnPressed; }
  // Cleared by hiding the button as well, even with the finger still on it.
  bool IsPlantingDifusingBtnPressed() const { return _isPlantingDifusingBtnPressed; }
  bool IsCrouchBtnPressed() const { return _isCrouchBtnPressed; }
  void SetIsCrouchBtnPressed(bool pressed);

  // ---- bound by the template
  void OnShootButtonPress() { SetShooting(true); }
  void OnShootButtonRealese() { SetShooting(false); }
  // The assignment is also the argument: the flag becomes true and SetShooting gets true. The
  // first fire button leaves the flag alone.
  void OnShootButton_2_Press() { SetShooting(_isSecondFireBtnPressed = true); }
  void OnShootButton_2_Realese() { SetShooting(_isSecondFireBtnPressed = false); }
  void OnJumpBtnPressed() { _isJumpBtnPressed = true; }
  void OnJumpBtnReleased() { _isJumpBtnPressed = false; }
  // Toggles rather than holds, so there is no release handler: from false, one press gives true
  // and the next gives false.
  void OnCrouchBtnPressed() { SetIsCrouchBtnPressed(!_isCrouchBtnPressed); }
  void OnThrowExplosiveGrenadeBtnClicked();
  void OnThrowTacticalGrenadeBtnClicked();
  void OnHealBtnClicked();
  void OnPlaceKillStreakBtnClicked();
  void OnPlantDifuseBombBtnPressed();
  void OnPlantDifuseBombBtnReleased();
  void OnDropBompBtnClicked();
  // The zone handlers keep no state: they raise the events, and the subscribers decide what a
  // touch means.
  void OnLeftZoneTouched() { OnLeftZonePressState(true); }
  void OnLeftZoneUntouched() { OnLeftZonePressState(false); }
  void OnLeftZoneDragUpdate(engine::Vec2 delta) { OnLeftZoneDrag(delta); }
  void OnRightZoneTouched() { OnRightZonePressState(true); }
  void OnRightZoneUntouched() { OnRightZonePressState(false); }
  void OnRightZoneDragUpdate(engine::Vec2 delta) { OnRightZoneDrag(delta); }

 protected:
  // Catches up on a layout change asked for while the HUD was inactive.
  void OnEnabled() override;
  void OnPhysicsStep() override;

 private:
  void ClearWhatPasses();
  // Both fire buttons come through here; without a player it does nothing.
  void SetShooting(bool shooting);
  void OnScoreButtonClick();
  void OnScoreTableClosed(const std::string& result, const std::any& data);

  // The areas that IsFree accepts besides the stick.
  std::vector<Ref<engine::Object>> _zones;
  Ref<HUDWeaponPanel> _weaponPanel;
  Ref<HUDLeftJoystick> _leftjoystick;
  Ref<HUDBloodOverlay> _bloodOverlay;
  Ref<HUDCrossHairs> _crossHairs;
  Ref<HUDHitsPointers> _hitsPointers;
  // This and the next are shown or hidden together by UpdateFireBtnState.
  Ref<engine::Object> _fireBtnObj;
  Ref<engine::Object> _fireBtnObj_2;
  Ref<HUDGrenadeBtn> _explosiveGrenadeView;
  Ref<HUDGrenadeBtn> _tacticalGrenadeView;
  Ref<HUDBoosterBtn> _healView;
  Ref<HUDPlaceKillStreakBtn> _placeKillStreakBtn;
  Ref<HUDCrouchBtn> _crouchBtnView;
  Ref<engine::Object> _jumpBtnGO;
  // Shows the current weapon's target time, and 0 for the dead or unarmed.
  Ref<HUDCentralRadialProgressBarPanel> _centerRadialProgressBar;
  Ref<HUDPickUpPanel> _pickWpnPanel;
  Ref<HUDKillStreakActivationPanel> _killStreakActivationPanel;
  Ref<HUDKillReward> _killReward;
  Ref<HUDGrenadePointerController> _grenadePointerCtrl;
  Ref<HUDPlantingDifusingButton> _plantingDifusingBtn;
  Ref<HUDPlantingDifusingProgressMarker> _plantingDifusingProgressBar;
  Ref<engine::Object> _dropBombBtn;
  Ref<HUDToastMessagePanel> _toastMsgPanelView;
  Ref<engine::Object> _juggernautOverlay;

  // From here on nothing is in FIELDS: Init or the running HUD sets these.
  Ref<BattleManager> _battleMngr;
  Ref<FirstLookBattlePlayer> _localPlayer;
  Ref<BaseHUDScores> _scores;
  // Gets the open score table; disposed in ResetView.
  Additional::ComposedPopupsController _composedPopupCtrl;
  // Empty until Init, because it is built from the owner object. UpdateLayout logs an error and
  // stops if the HUD is active and this is still empty.
  std::optional<GameHUDLayoutConstruction::HUDLayout> _hudLayout;
  // True while a layout change is waiting for OnEnabled.
  bool _updateLayoutOnEnable = false;
  bool _isCrouchBtnPressed = false;
  bool _isJumpBtnPressed = false;
  bool _isSecondFireBtnPressed = false;
  bool _isPlantingDifusingBtnPressed = false;

  // Members are listed by name, so renaming or removing a field or handler means changing these
  // lists as well.
  COMPONENT(HUDView, BaseHUDObject)
  FIELDS(_zones, _weaponPanel, _leftjoystick, _bloodOverlay, _crossHairs, _hitsPointers, _fireBtnObj, _fireBtnObj_2,
         _explosiveGrenadeView, _tacticalGrenadeView, _healView, _placeKillStreakBtn, _crouchBtnView, _jumpBtnGO,
         _centerRadialProgressBar, _pickWpnPanel, _killStreakActivationPanel, _killReward, _grenadePointerCtrl,
         _plantingDifusingBtn, _plantingDifusingProgressBar, _dropBombBtn, _toastMsgPanelView, _juggernautOverlay)
  METHODS(OnShootButtonPress, OnShootButtonRealese, OnShootButton_2_Press, OnShootButton_2_Realese, OnJumpBtnPressed,
          OnJumpBtnReleased, OnCrouchBtnPressed, OnThrowExplosiveGrenadeBtnClicked, OnThrowTacticalGrenadeBtnClicked,
          OnHealBtnClicked, OnPlaceKillStreakBtnClicked, OnPlantDifuseBombBtnPressed, OnPlantDifuseBombBtnReleased,
          OnDropBompBtnClicked, OnLeftZoneTouched, OnLeftZoneUntouched, OnLeftZoneDragUpdate, OnRightZoneTouched,
          OnRightZoneUntouched, OnRightZoneDragUpdate)
};

}  // namespace GameUI::Battle::HUD
