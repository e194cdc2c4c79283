/*
 * Puts a battle's HUD together and passes calls on to its parts. Load takes a builder and lets it
 * make the objects under the safe area. Initialize then wires them to the battle in a fixed order,
 * since later steps use the player and the chat set up by earlier ones. Most other calls go
 * through the builder to the view or the top left panel, so they need Load first. Clean drops the
 * links to the battle and hides what is shown.
 */
#include "battle/hud/HUDManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/modes/GunGameMode.h"
#include "battle/hud/HUDBattleEvents.h"
#include "battle/hud/HUDView.h"
#include "battle/hud/chat/BattleChatManager.h"
#include "battle/hud/chat/HUDChatWindows.h"
#include "battle/hud/controls/HUDLeftJoystick.h"
#include "battle/hud/flow/BattleEndingCountdown.h"
#include "battle/hud/messages/InGameMessagesController.h"
#include "battle/hud/modes/HUDBombModeExtension.h"
#include "battle/hud/modes/HUDGunGamePanels.h"
#include "battle/hud/modes/HUDPartsVisibility.h"
#include "battle/hud/modes/ModeHUD.h"
#include "battle/hud/panels/HUDLeftTopPanel.h"
#include "battle/hud/scores/BaseHUDScores.h"
#include "engine/core/Log.h"
#include "engine/ui/TouchArea.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/Widget.h"
#include "foundation/Utils.h"
#include "matchmaking/RoomSettingsResponse.h"

namespace GameUI::Battle {

using engine::Ref;
using namespace HUD;

// The SafeArea child must exist, as it is used at once; its widget may be missing.
HUDManager::HUDManager(const Ref<engine::UIRoot>& uiRoot)
    : _uiRoot(uiRoot), _safeAreaWidget(uiRoot->Owner().Child("SafeArea")->Get<engine::Widget>()) {}

// Defined here, where HUDBattleEvents and the mode extension are complete types: a unique_ptr
// can't delete a type that is only declared.
HUDManager::~HUDManager() = default;

void HUDManager::Load(std::unique_ptr<Builders::HUDBuilderBase> builder) {
  _builder = std::move(builder);
  _builder->Load(ParentForGameUIObjects());
}

void HUDManager::Initialize(BattleManager& battleMngr) {
  // A second call changes nothing, even after Clean, which leaves the flag set.
  if (_isInited) {
    return;
  }
  // Before all else: the mode extension, the chat and the panels below are given this player.
  _localPlayer = battleMngr.LocalPlayer();
  _battleEvents = std::make_unique<HUDBattleEvents>(battleMngr, *_builder);
  InitPartsVisibility(battleMngr);
  _gameModeExtension = MakeGameModeExtension(battleMngr);
  LeftTopPanel()->Init(_localPlayer, battleMngr.RoomSettings(), battleMngr.GameMode());

  // The last argument is false when all play against all, and true in the other modes.
  _chatManager = std::make_shared<BattleChatManager>(
      battleMngr, _localPlayer, !GameModeTypeUtils::IsAllAgainstAllMode(battleMngr.RoomSettings()->GameMode()));
  _chatManager->Subscribe();
  LeftTopPanel()->ChatPanel()->Init(_chatManager);
  LeftTopPanel()->ChatSamplesPanel()->Init(_chatManager);

  View()->Init(battleMngr, _uiRoot, _builder->ScoresPanel());
  _builder->BattleEndingCountdownComp()->Init(battleMngr.GameMode(), battleMngr.RoomSettings());
  _builder->InGameMessagesCtrlComp()->Init(battleMngr.GameMode(), _localPlayer, *_chatManager);
  // Set last, so an Initialize that throws doesn't count as done.
  _isInited = true;
}

void HUDManager::InitPartsVisibility(BattleManager& battle) {
  // A child of that name narrows the search; without it the whole HUD is searched.
  const ObjectRef named = HudGO()->Child("BombBtnToDisable");
  _partsVisibility = (named ? named : HudGO())->GetInDescendants<HUDPartsVisibilityControllerForGameMode>(true);
  if (!_partsVisibility) {
    // Initialize goes on without the controller, and _partsVisibility stays null.
    engine::Log::Error("ERROR! [HUDManager] Can`t find HUDBtnToDisableManager!");
    return;
  }
  const GameModeType mode = battle.RoomSettings()->GameMode();
  const auto& configs = GameLogic::Config::BattleServerConfigsController::GameModeConfigs();
  // Only DEATHMATCH_KNIVES hands over a config; in other modes the controller gets nullopt.
  _partsVisibility->Init(
      mode, mode == GameModeType::DEATHMATCH_KNIVES ? configs.GetConfig<HUDModeConfig::value_type>() : std::nullopt);
  if (ModeHUD::Of(mode).HidesParts) {
    _partsVisibility->ChangeState(false);
  }
}

// Chooses by the Parts of the mode's ModeHUD entry. The builder given to Load must fit the mode:
// each cast to a builder reference throws std::bad_cast when it doesn't. A mode without panels of
// its own gets the plain base extension, so the result is never null.
std::unique_ptr<HUDBaseGameModeExtension> HUDManager::MakeGameModeExtension(BattleManager& battle) {
  switch (ModeHUD::Of(battle.RoomSettings()->GameMode()).Parts) {
    case ModeHUD::Panels::ControlPoints: {
      auto extension = std::make_unique<HUDControlPointModeExtension>();
      extension->Init(battle, _uiRoot, dynamic_cast<Builders::ControlPointHUDBuilder&>(*_builder).PointPointerCtrl());
      return extension;
    }
    case ModeHUD::Panels::Bomb: {
      auto extension = std::make_unique<HUDBombModeExtension>();
      extension->Init(*this, battle, _uiRoot, dynamic_cast<Builders::BombHUDBuilder&>(*_builder));
      return extension;
    }
    case ModeHUD::Panels::GunGame: {
      const auto& parts = dynamic_cast<Builders::GunGameHUDBuilder&>(*_builder);
      // The panel is set up before the extension that receives it.
      parts.GunGameInfoPanel()->Init(std::dynamic_pointer_cast<GunGameMode>(battle.GameMode()),
                                     _localPlayer->ActorID());
      auto extension = std::make_unique<HUDGunGameModeExtension>();
      extension->Init(*battle.GameMode(), battle.GameScore(), parts.GunGameMsg(), parts.GunGameInfoPanel(),
                      parts.GunGameBecomeLeaderMsg());
      return extension;
    }
    default:
      return std::make_unique<HUDBaseGameModeExtension>();
  }
}

// The objects stay until their scene goes, but get no more steps.
void HUDManager::Clean() {
  // These two go first, so that neither is still listening when the parts are hidden below.
  _battleEvents.reset();
  _gameModeExtension.reset();
  // Null if Initialize never got that far. The chat panels were handed this manager too, so it is
  // unsubscribed here and not just released.
  if (_chatManager) {
    _chatManager->Unsubscribe();
  }
  if (_builder) {
    HideHUD();
    HideHUDTopLeftPanel();
    HideMessageTable();
    _builder->HideBattleEndingCountdown();
  }
}

// ---- parts

HUDManager::ObjectRef HUDManager::ParentForGameUIObjects() const {
  return _safeAreaWidget ? _safeAreaWidget->Owner() : _uiRoot->Owner();
}

const Ref<HUDCrossHairs>& HUDManager::Crosshairs() const {
  return View()->Crosshairs();
}

const Ref<HUDGrenadeBtn>& HUDManager::ExplosiveGrenadeBtn() const {
  return View()->ExplosiveGrenadeBtn();
}

const Ref<HUDGrenadeBtn>& HUDManager::TacticalGrenadeBtn() const {
  return View()->TacticalGrenadeBtn();
}

const Ref<HUDWeaponPanel>& HUDManager::WeaponPanel() const {
  return View()->WeaponPanel();
}

const Ref<HUDGrenadePointerController>& HUDManager::GrenadePointerCtrl() const {
  return View()->GrenadePointerCtrl();
}

const Ref<HUDToastMessagePanel>& HUDManager::ToastMessagePanel() const {
  return View()->ToastMessagePanel();
}

// Gives null when the builder has no scores panel. The copy takes the layer of its new parent and
// is switched on, since the original may be hidden at that moment.
Ref<BaseHUDScores> HUDManager::InstantiateHUDScoresPanelCopy(const ObjectRef& parent, bool removeColliders) const {
  if (!_builder->ScoresPanel()) {
    return nullptr;
  }
  const Ref<BaseHUDScores> copy = engine::Clone(_builder->ScoresPanel(), parent);
  Vexil::Utils::SetLayerRecursively(copy->Owner(), parent->Layer());
  copy->Owner().SetActive(true);
  // Without touch areas the copy shows the scores but takes no presses.
  if (removeColliders) {
    for (const Ref<engine::TouchArea>& area : copy->GetAllInDescendants<engine::TouchArea>(true)) {
      engine::Destroy(area);
    }
  }
  return copy;
}

// ---- showing and hiding

void HUDManager::ShowHUD() {
  _builder->ShowHUD();
  // The battle events are tested first, so a ShowHUD before Initialize doesn't use up the one
  // replay. The first ShowHUD after it finds false, sets true and replays the running killstreaks;
  // the second finds true and skips them.
  if (_battleEvents && !std::exchange(_hasBeenProcessedActiveOnGameStateKillstreaks, true)) {
    _battleEvents->ReplayRunningKillstreaks();
  }
}

void HUDManager::SetMenuBtnGOState(bool active) {
  LeftTopPanel()->SetMenuBtnGOState(active);
}

void HUDManager::SetUsePopupsLayerForHUDTopLeftPanel(bool use) {
  LeftTopPanel()->SetUsePopupsLayer(use);
}

void HUDManager::SetKillReward(GameLogic::Reward::RewardType type) {
  View()->SetKillReward(type);
}

// ---- the bomb

bool HUDManager::IsLocalPlayerAlive() const {
  // False before Initialize too, when there is no player yet.
  return _localPlayer && !_localPlayer->IsDead();
}

void HUDManager::ShowPlantingDifusingBtn(bool planting) {
  if (IsLocalPlayerAlive()) {
    View()->ShowPlantingDifusingBtn(planting);
  }
}

// No check for life here: a player who has just died must still lose the button.
void HUDManager::HidePlantingDifusingBtn() {
  View()->HidePlantingDifusingBtn();
}

void HUDManager::ShowPlantingDifusingProgressBar(bool planting, float progress) {
  if (IsLocalPlayerAlive()) {
    View()->ShowPlantingDifusingProgressBar(planting, progress);
  }
}

void HUDManager::SetPlantingDifusingProgress(float progress) {
  if (IsLocalPlayerAlive()) {
    View()->SetPlantingDifusingProgress(progress);
  }
}

void HUDManager::HidePlantingDifusingProgressBar() {
  View()->HidePlantingDifusingProgressBar();
}

void HUDManager::SetDropBombBtnVisibility(bool visible) {
  View()->SetDropBombBtnVisibility(visible);
}

// ---- what the player does

bool HUDManager::IsChatOpened() const {
  return LeftTopPanel()->ChatPanel()->IsChatOpened();
}

bool HUDManager::IsJumpBtnPressed() const {
  return View()->IsJumpBtnPressed();
}

bool HUDManager::IsSecondFireBtnPressed() const {
  return View()->IsSecondFireBtnPressed();
}

bool HUDManager::IsPlantingDifusingBtnPressed() const {
  return View()->IsPlantingDifusingBtnPressed();
}

bool HUDManager::IsCrouchBtnPressed() const {
  return View()->IsCrouchBtnPressed();
}

void HUDManager::SetIsCrouchBtnPressed(bool pressed) {
  View()->SetIsCrouchBtnPressed(pressed);
}

// Callers get the view's own event and subscribe to it directly, so the reference is good only as
// long as the view.
engine::Event<bool>& HUDManager::OnLeftZonePressState() const {
  return View()->OnLeftZonePressState;
}

engine::Event<engine::Vec2>& HUDManager::OnLeftZoneDrag() const {
  return View()->OnLeftZoneDrag;
}

engine::Event<bool>& HUDManager::OnRightZonePressState() const {
  return View()->OnRightZonePressState;
}

engine::Event<engine::Vec2>& HUDManager::OnRightZoneDrag() const {
  return View()->OnRightZoneDrag;
}

engine::Vec2 HUDManager::GetMovementJoystickScreenPos() const {
  return View()->MovementJoystick()->GetScreenPos();
}

float HUDManager::GetMovementJoystickScreenRadius() const {
  return View()->MovementJoystick()->GetScreenRadius();
}

void HUDManager::SetMovementJoystickInsideMarkerPos(const engine::Vec2& normalizedPos) {
  View()->MovementJoystick()->SetInsideMarkerPos(normalizedPos);
}

void HUDManager::SetMovementJoystickActiveState(bool active) {
  View()->MovementJoystick()->Owner().SetActive(active);
}

}  // namespace GameUI::Battle
