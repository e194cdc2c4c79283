/*
 * The door through which the game reaches a battle's HUD. It owns the builder, the battle events
 * and the mode extension, shares the chat manager with the chat panels, and keeps references to
 * the player and some scene objects. The order is to construct it, Load a builder, Initialize it
 * with the battle and then show it; Clean ends the work. Short methods pass straight through the
 * builder, and the rest are defined where the parts' full types are known.
 */
#pragma once

#include <memory>

#include "battle/hud/BattleTypes.h"
#include "battle/hud/HUDBuilders.h"
#include "engine/core/Object.h"

namespace GameUI::Battle {

// Declared only, which keeps the parts' headers out of the files that use the manager.
class BattleChatManager;
class HUDBattleEvents;

namespace HUD {
class HUDBaseGameModeExtension;
class HUDCrossHairs;
class HUDGrenadeBtn;
class HUDGrenadePointerController;
class HUDPartsVisibilityControllerForGameMode;
class HUDToastMessagePanel;
class HUDWeaponPanel;
}  // namespace HUD

// What the rest of the game sees of a battle's HUD.
class HUDManager {
 public:
  using ObjectRef = engine::Ref<engine::Object>;

  explicit HUDManager(const engine::Ref<engine::UIRoot>& uiRoot);
  ~HUDManager();

  // Takes over the builder. It must come before anything that reaches the view or the panels, as
  // they are all found through the builder.
  void Load(std::unique_ptr<HUD::Builders::HUDBuilderBase> builder);
  // Wires it to the battle, once.
  void Initialize(BattleManager& battleMngr);
  // Still true after Clean.
  bool IsInited() const { return _isInited; }
  // From then on nothing of the HUD touches the battle.
  void Clean();

  // Null until Initialize.
  const engine::Ref<FirstLookBattlePlayer>& LocalPlayer() const { return _localPlayer; }

  // ---- parts
  ObjectRef ParentForGameUIObjects() const;
  const ObjectRef& HudGO() const { return _builder->HUD_GO(); }
  const engine::Ref<HUD::HUDView>& View() const { return _builder->HudViewComp(); }
  const engine::Ref<HUD::HUDLeftTopPanel>& LeftTopPanel() const { return _builder->LeftTopPanelComp(); }
  const engine::Ref<HUD::HUDCrossHairs>& Crosshairs() const;
  const engine::Ref<HUD::HUDGrenadeBtn>& ExplosiveGrenadeBtn() const;
  const engine::Ref<HUD::HUDGrenadeBtn>& TacticalGrenadeBtn() const;
  const engine::Ref<HUD::HUDWeaponPanel>& WeaponPanel() const;
  const engine::Ref<HUD::HUDGrenadePointerController>& GrenadePointerCtrl() const;
  const engine::Ref<HUD::HUDToastMessagePanel>& ToastMessagePanel() const;
  // None before Initialize.
  const std::shared_ptr<BattleChatManager>& ChatManager() const { return _chatManager; }
  // Null before Initialize, and also after it if the HUD has no such controller.
  const engine::Ref<HUD::HUDPartsVisibilityControllerForGameMode>& PartsVisibilityManagerForGameMode() const {
    return _partsVisibility;
  }
  // For a popup, which owns it.
  engine::Ref<HUD::BaseHUDScores> InstantiateHUDScoresPanelCopy(const ObjectRef& parent, bool removeColliders) const;

  // ---- showing and hiding
  void ShowHUD();
  void HideHUD() { _builder->HideHUD(); }
  void ShowHUDTopLeftPanel() { _builder->ShowHUDTopLeftPanel(); }
  void HideHUDTopLeftPanel() { _builder->HideHUDTopLeftPanel(); }
  void ShowMessagesTable() { _builder->ShowMessagesTable(); }
  void HideMessageTable() { _builder->HideMessageTable(); }
  void ShowInGameMessagesPanel() { _builder->ShowInGameMessagesPanel(); }
  void HideInGameMessagesPanel() { _builder->HideInGameMessagesPanel(); }
  // In units from the top left corner of the screen.
  void SetSmallMessagesTablePosition(const engine::Vec3& pos) { _builder->SetSmallMessagesTablePosition(pos); }
  void ResetSmallMessagesTablePositionToDefault() { _builder->ResetSmallMessagesTablePositionToDefault(); }
  void SetMenuBtnGOState(bool active);
  void SetUsePopupsLayerForHUDTopLeftPanel(bool use);
  void SetKillReward(GameLogic::Reward::RewardType type);

  // ---- the bomb; nothing is shown to the dead
  void ShowPlantingDifusingBtn(bool planting);
  void HidePlantingDifusingBtn();
  void ShowPlantingDifusingProgressBar(bool planting, float progress);
  void SetPlantingDifusingProgress(float progress);
  void HidePlantingDifusingProgressBar();
  void SetDropBombBtnVisibility(bool visible);

  // ---- what the player does
  bool IsChatOpened() const;
  bool IsJumpBtnPressed() const;
  bool IsSecondFireBtnPressed() const;
  bool IsPlantingDifusingBtnPressed() const;
  // Each press flips it.
  bool IsCrouchBtnPressed() const;
  // Lets the game change the state without a press; the button's sprite follows.
  void SetIsCrouchBtnPressed(bool pressed);
  engine::Event<bool>& OnLeftZonePressState() const;
  engine::Event<engine::Vec2>& OnLeftZoneDrag() const;
  engine::Event<bool>& OnRightZonePressState() const;
  engine::Event<engine::Vec2>& OnRightZoneDrag() const;

  // The stick's centre in pixels, and the SQUARE of its radius.
  engine::Vec2 GetMovementJoystickScreenPos() const;
  float GetMovementJoystickScreenRadius() const;
  void SetMovementJoystickInsideMarkerPos(const engine::Vec2& normalizedPos);
  void SetMovementJoystickActiveState(bool active);

 private:
  // This step and the next belong to Initialize; the next also needs _localPlayer to be set.
  void InitPartsVisibility(BattleManager& battle);
  std::unique_ptr<HUD::HUDBaseGameModeExtension> MakeGameModeExtension(BattleManager& battle);
  bool IsLocalPlayerAlive() const;

  engine::Ref<engine::UIRoot> _uiRoot;
  // Null when the safe area has no widget; the root's object then serves as the parent for new
  // objects.
  engine::Ref<engine::Widget> _safeAreaWidget;
  // Declared before the events and the extension, which were given it or its parts: members are
  // destroyed in reverse order, so the builder outlasts them.
  std::unique_ptr<HUD::Builders::HUDBuilderBase> _builder;
  engine::Ref<HUD::HUDPartsVisibilityControllerForGameMode> _partsVisibility;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  std::unique_ptr<HUDBattleEvents> _battleEvents;
  std::unique_ptr<HUD::HUDBaseGameModeExtension> _gameModeExtension;
  // Shared, because both chat panels are given it as well.
  std::shared_ptr<BattleChatManager> _chatManager;
  bool _isInited = false;
  // Turned true by the first ShowHUD that has battle events, and never back, so running
  // killstreaks are replayed once.
  bool _hasBeenProcessedActiveOnGameStateKillstreaks = false;
};

}  // namespace GameUI::Battle
