#pragma once

#include <string>

#include "battle/hud/BattleUIManager.h"
#include "battle/hud/markers/UIPointerToWorldObject.h"
#include "tutorial/battle/TutorialPanels.h"

namespace Tutorial::Battle {

// What the steps of the training battle show: their own layer above the HUD, and single parts of the HUD.
class TutorialInGameUI : public engine::Component {
 public:
  using Pointer = engine::Ref<GameUI::Battle::HUD::UIPointerToWorldObject>;

  void Init(const engine::Ref<engine::Camera>& playerMainCamera, engine::UIRoot& hudUIRoot,
            GameUI::Battle::BattleUIManager& battleUI);

  // ---- its own panels
  void ShowMessage(const std::string& titleTerm, const std::string& msgTerm);
  void HideMessage();
  void ShowTutorialProgressPanel(int lastDoneStep);
  void HideTutorialProgressPanel();
  void SetHandPanelActiveState(bool left, bool active);

  // ---- the HUD. Unseen as a whole, it still takes the finger that turns the view.
  void SetHUDTotalVisibility(bool visible);
  void SetCrosshairVisibility(bool visible);
  void SetLeftTopPanelVisibility(bool visible);
  void SetInGameMessagesPanelVisibility(bool visible);
  void SetJoystickActiveState(bool active);
  void SetWeaponBtnActiveState(bool active);
  void SetGrenadeBtnActiveState(bool active);

  // ---- pointers into the world
  Pointer CreateEnemyPointer(const engine::Object& enemy);
  // Harmless for one that is gone.
  static void DestroyEnemyPointer(const Pointer& enemyPointer);
  // It serves once.
  void InitMoveTargetPoint(const engine::Ref<engine::Object>& pointer);
  void DisableMoveTargetPointer();

  // ---- the frame around a button
  void HighlightChangeWpnButton();
  void HighlightGrenadeButton();
  void DisableHUDButtonPointer();

 private:
  GameUI::Battle::HUDManager& Hud() const { return *_battleUI->HUD(); }
  void PointAt(const Pointer& pointer, const engine::Ref<engine::Object>& target) const;
  void SetHUDButtonPointer(const engine::Widget& btnWidget, bool circle);

  Pointer _enemyPointerTemplate;
  Pointer _moveTargetPointer;
  engine::Ref<TutorialUIMessages> _uiMsgs;
  engine::Ref<TutorialProgressUIPanel> _progressPanel;
  engine::Ref<HUDButtonTutorialPointer> _hudBtnPointer;
  engine::Ref<engine::Object> _leftHandPanel;
  engine::Ref<engine::Object> _rightHandPanel;

  engine::Ref<engine::Camera> _playerMainCamera;
  engine::Ref<engine::UIRoot> _hudUIRoot;
  engine::Ref<GameUI::Battle::BattleUIManager> _battleUI;

  COMPONENT(TutorialInGameUI, engine::Component)
  FIELDS(_enemyPointerTemplate, _moveTargetPointer, _uiMsgs, _progressPanel, _hudBtnPointer, _leftHandPanel,
         _rightHandPanel)
};

}  // namespace Tutorial::Battle
