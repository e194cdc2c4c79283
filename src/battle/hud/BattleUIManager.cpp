/*
 * Puts the interface of a battle together in two steps: Create clones the manager and its UI root,
 * then Init takes the battle's objects, picks a HUD builder by the game mode and starts the popup
 * sequence. Init works on the root that Create made, so the order is fixed. Clean ends the
 * sequence before the HUD, then destroys the manager's object. In between, the queries ask the
 * sequence and the HUD what blocks the player's input.
 */
#include "battle/hud/BattleUIManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/hud/flow/BaseUISequence.h"
#include "battle/hud/modes/ModeHUD.h"
#include "battle/hud/popups/TabScorePopup.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventCamera.h"
#include "engine/ui/UIRoot.h"
#include "foundation/ExceptionAnalytic.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI::Battle {

using engine::EventCamera;
using engine::Ref;
using namespace HUD::Builders;

REGISTER(BattleUIManager)

void BattleUIManager::Create() {
  _instance = engine::Clone(engine::Assets::Load<BattleUIManager>("Gui/Prefabs/Other/BattleUIManager"));
  _instance->Owner().KeepAcrossScenes();
  _instance->_uiRoot = engine::Clone(_instance->_inGameUIRootTemplate)->Get<engine::UIRoot>();
  _instance->_enterBattlePopup = PopupManager::Instance()->ShowPopup(PopupType::EnterBattlePopup);
}

void BattleUIManager::Init(BattleManager& battleMngr, std::shared_ptr<BaseGameMode> gameMode,
                           std::shared_ptr<GameScore> gameScore, std::shared_ptr<RoomSettingsResponse> roomSettings,
                           IBattleEventsManager& battleEventsMngr, const Ref<FirstLookBattlePlayer>& localPlayer) {
  // The covering popup goes first, even when the mode turns out to have no HUD.
  if (_enterBattlePopup) {
    _enterBattlePopup->Destroy();
  }
  _gameMode = std::move(gameMode);
  _gameScore = std::move(gameScore);
  _roomSettings = std::move(roomSettings);
  _battleEventsMngr = &battleEventsMngr;
  _localPlayer = localPlayer;
  std::unique_ptr<HUDBuilderBase> builder = GetHUDBuilder(_gameMode->GameModeType());
  // Without a builder there is neither a HUD nor a sequence, and IsReady stays false.
  if (!builder) {
    return;
  }
  EventCamera::SetCurrent(_uiRoot->GetInDescendants<EventCamera>(true));

  _hud = std::make_shared<HUDManager>(_uiRoot);
  _hud->Load(std::move(builder));
  // The hiding works on what Load has built, and comes before Initialize connects the HUD to the
  // battle.
  _hud->HideHUD();
  _hud->HideHUDTopLeftPanel();
  _hud->HideMessageTable();
  _hud->Initialize(battleMngr);

  // The sequence is handed the HUD, so it is made after the HUD is initialized.
  _uiSequence = HUD::ModeHUD::Of(_gameMode->GameModeType()).MakePopups(battleMngr, Ref<Component>(this), _hud);
  _uiSequence->Init();
  _isReady = true;
}

void BattleUIManager::Clean() {
  // Lowered first, so that whoever asks during the teardown already finds the manager not ready.
  // The two tests below cover an Init that stopped early.
  _isReady = false;
  if (_uiSequence) {
    _uiSequence->Clean();
  }
  if (_hud) {
    _hud->Clean();
  }
  engine::Destroy(ObjectRef(Owner()));
}

Ref<engine::Camera> BattleUIManager::CurrentUICamera() const {
  if (_uiRoot) {
    return _uiRoot->GetInDescendants<engine::Camera>(true);
  }
  // Without a UI root the current event camera serves instead; when there is none either, the
  // result is empty.
  return EventCamera::Current() ? EventCamera::Current()->Camera() : nullptr;
}

bool BattleUIManager::IsControlBlocked() const {
  // One open window or popup is enough. The HUD is read without a test of its own, because Init
  // sets it before the sequence: where there is a sequence, there is a HUD.
  return _uiSequence &&
         (_uiSequence->OpenedWindowsCount() + _uiSequence->OpenedPopupsCount() > 0 || _hud->IsChatOpened());
}

bool BattleUIManager::IsMovementBlocked() const {
  return _hud && _hud->IsPlantingDifusingBtnPressed();
}

Ref<PopupInfo> BattleUIManager::ShowTabScorePopup() {
  // The mode's ModeHUD entry names the popup. Init must have run before, since the game mode and
  // the events manager are dereferenced without a test.
  const std::optional<PopupType> type = HUD::ModeHUD::Of(_gameMode->GameModeType()).ScoreTable;
  if (!type) {
    engine::Log::Error(
        Format("[BattleUIManager.ShowTabScorePopup) Unknown game mode '{0}'", _gameMode->GameModeType()));
    return nullptr;
  }
  const auto table = PopupManager::Instance()->ShowPopup<Popups::TabScorePopup>(*type, PopupPriority::Normal);
  if (table) {
    table->Init(*_battleEventsMngr, _gameScore, _roomSettings, _gameMode, _localPlayer);
  }
  return table;
}

std::unique_ptr<HUDBuilderBase> BattleUIManager::GetHUDBuilder(GameModeType gm) const {
  using Panels = HUD::ModeHUD::Panels;
  // Modes that share a kind of panels share a builder. What differs is the scores panel and, for
  // some kinds, extra templates for messages and pointers.
  switch (HUD::ModeHUD::Of(gm).Parts) {
    case Panels::Alone:
      return std::make_unique<HUDBuilderBase>(TemplatesWith(_dmHUDItems._hudScoresPanel));
    case Panels::Teams:
      return std::make_unique<HUDBuilderBase>(TemplatesWith(_hudScoresPanelTemplate));
    case Panels::ControlPoints:
      return std::make_unique<ControlPointHUDBuilder>(_controlPointHUDItems._pointPointer,
                                                      TemplatesWith(_controlPointHUDItems._hudScoresPanel));
    case Panels::Bomb:
      return std::make_unique<BombHUDBuilder>(_bombHUDItems._warmupMsgPanel, _bombHUDItems._winnerTeamMsgPanel,
                                              _bombHUDItems._droppedBombPointer,
                                              TemplatesWith(_bombHUDItems._hudScoresPanel));
    case Panels::GunGame:
      return std::make_unique<GunGameHUDBuilder>(_gunGameHudItems._gunGameMsgPanel, _gunGameHudItems._gunGameInfoPanel,
                                                 _gunGameHudItems._gunGameBecomeLeaderMsg,
                                                 TemplatesWith(_gunGameHudItems._hudScoresPanel));
    case Panels::PickWeapon:
      return std::make_unique<PickWeaponModeHUDBuilder>(_pickWpnHudItems._warmupMsgPanel,
                                                        _pickWpnHudItems._winnerTeamMsgPanel,
                                                        TemplatesWith(_pickWpnHudItems._hudScoresPanel));
    case Panels::Tutorial:
      return std::make_unique<TutorialHUDBuilder>(TemplatesWith(_hudScoresPanelTemplate));
    // Reported, then falls through to the empty result, on which Init stops.
    case Panels::None:
      ExceptionAnalytic::Instance().AddException("[BattleUIManager.GetHUDBuilder(...)] Unknown MapMode.MODE={0}", gm);
  }
  return nullptr;
}

HUDTemplates BattleUIManager::TemplatesWith(const ObjectRef& scoresPanel) const {
  // The values go by position, so their order must fit HUDTemplates; the fifth, the scores panel,
  // is the one that changes between modes.
  return {_hudTemplate, _messagesTableTemplate, _battleEndingTemplate, _hudLeftTopPanelTemplate,
          scoresPanel,  _blindOverlayTemplate};
}

}  // namespace GameUI::Battle
