/*
 * Switches the tutorial's own panels, parts of the battle HUD and pointers to things in the world.
 * Init only stores the camera, the UI root and the battle UI, and must run before a HUD or pointer
 * method is used, while the message and progress panels work without it. Pointers to enemies are
 * cloned for each enemy and belong to the caller until he gives them back, whereas the move target
 * and the button frame have one pointer each.
 */
#include "tutorial/battle/TutorialInGameUI.h"

#include "battle/hud/controls/HUDConsumableButtons.h"
#include "battle/hud/controls/HUDWeaponPanel.h"
#include "battle/hud/markers/HUDCrossHairs.h"
#include "engine/render/Camera.h"
#include "engine/ui/Panel.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/Widget.h"
#include "tutorial/TutorialConfiguration.h"

namespace Tutorial::Battle {

REGISTER(TutorialInGameUI)

void TutorialInGameUI::Init(const engine::Ref<engine::Camera>& playerMainCamera, engine::UIRoot& hudUIRoot,
                            GameUI::Battle::BattleUIManager& battleUI) {
  _playerMainCamera = playerMainCamera;
  _battleUI = battleUI;
  _hudUIRoot = hudUIRoot;
}

// ---- its own panels

void TutorialInGameUI::ShowMessage(const std::string& titleTerm, const std::string& msgTerm) {
  _uiMsgs->Owner().SetActive(true);
  _uiMsgs->Fill(titleTerm, msgTerm);
}

void TutorialInGameUI::HideMessage() {
  _uiMsgs->Owner().SetActive(false);
}

void TutorialInGameUI::ShowTutorialProgressPanel(int lastDoneStep) {
  _progressPanel->Owner().SetActive(true);
  // Calling it again while the panel is open simply fills in the new step.
  _progressPanel->Fill(lastDoneStep);
}

void TutorialInGameUI::HideTutorialProgressPanel() {
  _progressPanel->Owner().SetActive(false);
}

void TutorialInGameUI::SetHandPanelActiveState(bool left, bool active) {
  (left ? _leftHandPanel : _rightHandPanel)->SetActive(active);
}

// ---- the HUD

void TutorialInGameUI::SetHUDTotalVisibility(bool visible) {
  // What is wholly clear takes no touches.
  constexpr float UNSEEN = 0.002f;
  // Needed for hiding too: unseen means an alpha of 0.002 on a HUD that is shown. Switching the
  // HUD off instead would also stop its touches.
  Hud().ShowHUD();
  Hud().HudGO()->Get<engine::Panel>()->SetAlpha(visible ? 1 : UNSEEN);
}

void TutorialInGameUI::SetCrosshairVisibility(bool visible) {
  Hud().Crosshairs()->Owner().SetActive(visible);
  Hud().Crosshairs()->SetTotalState(visible);
  Hud().Crosshairs()->SetContainerState(visible);
}

void TutorialInGameUI::SetLeftTopPanelVisibility(bool visible) {
  visible ? Hud().ShowHUDTopLeftPanel() : Hud().HideHUDTopLeftPanel();
}

void TutorialInGameUI::SetInGameMessagesPanelVisibility(bool visible) {
  visible ? Hud().ShowInGameMessagesPanel() : Hud().HideInGameMessagesPanel();
}

void TutorialInGameUI::SetJoystickActiveState(bool active) {
  Hud().SetMovementJoystickActiveState(active);
}

// The panel's own object is the whole HUD.
void TutorialInGameUI::SetWeaponBtnActiveState(bool active) {
  Hud().WeaponPanel()->MainWidget()->Owner().SetActive(active);
}

void TutorialInGameUI::SetGrenadeBtnActiveState(bool active) {
  Hud().ExplosiveGrenadeBtn()->Owner().SetActive(active);
}

// ---- pointers

void TutorialInGameUI::PointAt(const Pointer& pointer, const engine::Ref<engine::Object>& target) const {
  // The screen size is read at this moment and handed over as plain values. The pointer is enabled
  // last, when it already has its camera and its target.
  pointer->Init(_playerMainCamera, engine::ToInt(_hudUIRoot->ActiveWidth()), _hudUIRoot->ActiveHeight());
  pointer->SetTransformToPointAt(target);
  pointer->Enable();
}

TutorialInGameUI::Pointer TutorialInGameUI::CreateEnemyPointer(const engine::Object& enemy) {
  // The clone goes under the template's own parent, so it lies in the same layer. The template
  // itself is left as it is.
  const Pointer pointer = engine::Clone(_enemyPointerTemplate, _enemyPointerTemplate->Owner().Parent());
  // The pointer aims at a named child of the enemy, not at its origin, so the enemy's object needs
  // that child.
  PointAt(pointer, enemy.Child(TutorialConfiguration::ENEMY_WORLD_TARGET_CENTER_CHILD_NAME));
  return pointer;
}

void TutorialInGameUI::DestroyEnemyPointer(const Pointer& enemyPointer) {
  // A null reference is passed over. The pointer is disabled before its whole object is destroyed,
  // not just the component.
  if (enemyPointer) {
    enemyPointer->Disable();
    engine::Destroy(engine::Ref(enemyPointer->Owner()));
  }
}

void TutorialInGameUI::InitMoveTargetPoint(const engine::Ref<engine::Object>& pointer) {
  // Does nothing once the pointer has been given up in DisableMoveTargetPointer.
  if (_moveTargetPointer) {
    PointAt(_moveTargetPointer, pointer);
  }
}

void TutorialInGameUI::DisableMoveTargetPointer() {
  // The member is emptied before the pointer is disabled, so a second call finds nothing to do,
  // and the pointer can't be set to a new target later.
  if (const Pointer pointer = std::exchange(_moveTargetPointer, nullptr)) {
    pointer->Disable();
  }
}

void TutorialInGameUI::HighlightChangeWpnButton() {
  // Both highlights share one frame, so a new one takes the place of the last. The flag picks the
  // round form, used for the grenade button but not for this one.
  SetHUDButtonPointer(*Hud().WeaponPanel()->MainWidget(), false);
}

void TutorialInGameUI::HighlightGrenadeButton() {
  SetHUDButtonPointer(*Hud().ExplosiveGrenadeBtn()->MainWidget(), true);
}

void TutorialInGameUI::SetHUDButtonPointer(const engine::Widget& btnWidget, bool circle) {
  // The frame's object is switched on here each time, before it is told which button to surround.
  _hudBtnPointer->Owner().SetActive(true);
  _hudBtnPointer->SetPointer(btnWidget, circle);
}

void TutorialInGameUI::DisableHUDButtonPointer() {
  _hudBtnPointer->DisablePointer();
}

}  // namespace Tutorial::Battle
