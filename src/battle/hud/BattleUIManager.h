#pragma once

#include <memory>

#include "battle/hud/BattleTypes.h"
#include "battle/hud/HUDBuilders.h"
#include "battle/hud/HUDManager.h"
#include "data/config/GameModeType.h"
#include "engine/core/Object.h"

namespace GameUI {
class PopupInfo;
}

namespace GameUI::Battle {

namespace UISequences {
class BaseUISequence;
}

// The entry to the interface of one battle: it builds the HUD of the mode, and starts the sequence of its popups.
class BattleUIManager : public engine::Component {
 public:
  // None outside of a battle.
  static engine::Ref<BattleUIManager> Instance() { return _instance; }
  // While the battle's scene is prepared: makes the manager and the UI root, and covers the scene with a popup.
  static void Create();

  // When the battle is ready to play. The HUD is built hidden; the sequence shows it.
  void Init(BattleManager& battleMngr, std::shared_ptr<BaseGameMode> gameMode, std::shared_ptr<GameScore> gameScore,
            std::shared_ptr<RoomSettingsResponse> roomSettings, IBattleEventsManager& battleEventsMngr,
            const engine::Ref<FirstLookBattlePlayer>& localPlayer);
  // Before the battle manager goes. Destroys the manager.
  void Clean();
  // From the end of Init to the beginning of Clean.
  bool IsReady() const { return _isReady; }

  // None before Init.
  const std::shared_ptr<HUDManager>& HUD() const { return _hud; }
  const std::shared_ptr<UISequences::BaseUISequence>& UISequence() const { return _uiSequence; }
  const engine::Ref<engine::UIRoot>& UIRoot() const { return _uiRoot; }
  engine::Ref<engine::Camera> CurrentUICamera() const;

  // A window, a popup or the chat is open.
  bool IsControlBlocked() const;
  // The player plants or defuses.
  bool IsMovementBlocked() const;

  // None for a mode without a score table.
  engine::Ref<PopupInfo> ShowTabScorePopup();

 private:
  using ObjectRef = engine::Ref<engine::Object>;

  struct DeathmatchHUDItems {
    ObjectRef _hudScoresPanel;
    FIELDS(_hudScoresPanel)
  };
  struct ControlPointHUDItems {
    ObjectRef _hudScoresPanel;
    ObjectRef _pointPointer;
    FIELDS(_hudScoresPanel, _pointPointer)
  };
  struct BombHUDItems {
    ObjectRef _hudScoresPanel;
    ObjectRef _warmupMsgPanel;
    ObjectRef _winnerTeamMsgPanel;
    ObjectRef _droppedBombPointer;
    FIELDS(_hudScoresPanel, _warmupMsgPanel, _winnerTeamMsgPanel, _droppedBombPointer)
  };
  struct GunGameHUDItems {
    ObjectRef _hudScoresPanel;
    ObjectRef _gunGameMsgPanel;
    ObjectRef _gunGameInfoPanel;
    ObjectRef _gunGameBecomeLeaderMsg;
    FIELDS(_hudScoresPanel, _gunGameMsgPanel, _gunGameInfoPanel, _gunGameBecomeLeaderMsg)
  };
  struct PickWeaponHUDItems {
    ObjectRef _hudScoresPanel;
    ObjectRef _warmupMsgPanel;
    ObjectRef _winnerTeamMsgPanel;
    FIELDS(_hudScoresPanel, _warmupMsgPanel, _winnerTeamMsgPanel)
  };

  std::unique_ptr<HUD::Builders::HUDBuilderBase> GetHUDBuilder(GameModeType gm) const;
  HUD::Builders::HUDTemplates TemplatesWith(const ObjectRef& scoresPanel) const;

  inline static engine::Ref<BattleUIManager> _instance;

  ObjectRef _inGameUIRootTemplate;
  ObjectRef _hudTemplate;
  ObjectRef _messagesTableTemplate;
  ObjectRef _battleEndingTemplate;
  ObjectRef _hudLeftTopPanelTemplate;
  ObjectRef _hudScoresPanelTemplate;
  ObjectRef _blindOverlayTemplate;
  ControlPointHUDItems _controlPointHUDItems;
  DeathmatchHUDItems _dmHUDItems;
  BombHUDItems _bombHUDItems;
  GunGameHUDItems _gunGameHudItems;
  PickWeaponHUDItems _pickWpnHudItems;

  std::shared_ptr<HUDManager> _hud;
  std::shared_ptr<UISequences::BaseUISequence> _uiSequence;
  engine::Ref<engine::UIRoot> _uiRoot;
  bool _isReady = false;
  IBattleEventsManager* _battleEventsMngr = nullptr;
  std::shared_ptr<BaseGameMode> _gameMode;
  std::shared_ptr<GameScore> _gameScore;
  std::shared_ptr<RoomSettingsResponse> _roomSettings;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  engine::Ref<PopupInfo> _enterBattlePopup;

  COMPONENT(BattleUIManager, engine::Component)
  FIELDS(_inGameUIRootTemplate, _hudTemplate, _messagesTableTemplate, _battleEndingTemplate, _hudLeftTopPanelTemplate,
         _hudScoresPanelTemplate, _blindOverlayTemplate, _controlPointHUDItems, _dmHUDItems, _bombHUDItems,
         _gunGameHudItems, _pickWpnHudItems)
};

}  // namespace GameUI::Battle
