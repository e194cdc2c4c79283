/*
 * Fills the score table and keeps it current while it is open. Init ties the panel to a score,
 * whose events then refill the rows and scroll to the player's own. The variants list one team or
 * two with the shared FillPlayersList and leave the heading to the base Fill; the gun game adds
 * each player's weapon afterwards. Init has to come before Fill, which reads the score and the
 * room's settings.
 */
#include "battle/hud/scores/TabScorePanelView.h"

#include "battle/core/modes/GunGameMode.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/scores/PlayerPictures.h"
#include "data/catalogue/Map.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/ScrollView.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/battle/RecordReader.h"
#include "profile/LocalUser.h"
#include "social/links/SocialNetworkManager.h"
#include "ui/framework/widgets/GUIHelper.h"

using engine::Localisation;

namespace GameUI {

REGISTER(TabScorePanelView)
REGISTER(DMTabScorePanelView)
REGISTER(GGTabScorePanelView)
REGISTER(TMTabScorePanelView)

void TabScorePanelView::Init(std::shared_ptr<GameScore> gameScore, std::shared_ptr<BaseGameMode> gameMode,
                             std::shared_ptr<RoomSettingsResponse> roomSettings, BattleTeam localPlayerTeam) {
  // Has to come before the pointer is replaced, or the old score would keep its handlers. On the
  // first Init there is no score and this does nothing; with the same score again it prevents
  // double handlers.
  FollowScore(false);
  _gameScore = std::move(gameScore);
  _gameMode = std::move(gameMode);
  _roomSettings = std::move(roomSettings);
  _localPlayerTeam = localPlayerTeam;
  FollowScore(true);
}

void TabScorePanelView::OnCreated() {
  engine::Component::OnCreated();
  for (const engine::Ref<engine::ScrollView>& list : GetAllInDescendants<engine::ScrollView>(true)) {
    list->OnDragStart.Add(this, "hand", [this] { _isScrolledByHand = true; });
  }
}

void TabScorePanelView::OnEnabled() {
  // A drag by hand stops the automatic scrolling only until the panel is next enabled.
  _isScrolledByHand = false;
  StartRoutine(ShowOwnRow());
}

engine::Routine TabScorePanelView::ShowOwnRow() {
  co_await engine::EndOfFrame();  // then the lists have their places
  // Asked after the wait, so a drag that began in the meantime still wins.
  if (_isScrolledByHand) {
    co_return;
  }
  for (const engine::Ref<TabScorePopupScrollItem>& row : GetAllInDescendants<TabScorePopupScrollItem>()) {
    const engine::Ref<engine::ScrollView> list = row->GetInParents<engine::ScrollView>();
    if (list && row->IsOwnRow()) {
      list->Reveal(row->Owner());
    }
  }
}

void TabScorePanelView::FollowScore(bool follow) {
  if (!_gameScore) {
    return;
  }
  // Adding and removing share this one list of events and the tag "table", so an event added below
  // is also released.
  const auto redrawAt = [&](auto& event) {
    if (!follow) {
      return event.Remove(this, "table");
    }
    event.Add(this, "table", [this](const auto&...) {
      // A hidden table skips the work, and the skipped changes are not replayed: OnEnabled only
      // scrolls, so the rows need a Fill when the panel opens.
      if (ActiveAndEnabled()) {
        Fill();
        StartRoutine(ShowOwnRow());
      }
    });
  };
  redrawAt(_gameScore->OnPlayerGameScoreUpdatedEvent);
  redrawAt(_gameScore->OnPlayersScoresHasBeenResetedEvent);
  redrawAt(_gameScore->OnAddPlayerEvent);
  redrawAt(_gameScore->OnRemovePlayerEvent);
  redrawAt(_gameScore->OnPlayerLeftTheBattleEvent);
  redrawAt(_gameScore->OnPlayerDeathStateUpdatedEvent);
  redrawAt(_gameScore->OnUpdateTeamScoreEvent);
}

void TabScorePanelView::Fill() {
  // The label is optional; without it only the heading is left out.
  if (!_gameMode_MapName_Label) {
    return;
  }
  const std::shared_ptr<Map>& map = _roomSettings->Map();
  std::string text = Format(
      "{0} - {1}", Localisation::Translate(GameModeTypeUtils::GameModeLocaliaztionTerm(_roomSettings->GameMode())),
      map ? Localisation::Translate(map->NameLocTerm()) : "");
  // Only an admin sees the room's ID and the host, with "null" for the host when there is no
  // connection or no server information.
  if (LocalUser::Permission().Admin) {
    const auto connection = BattleServerConnectionController::Instance();
    const auto server = connection ? connection->CurrentServerInfo() : nullptr;
    text += Format(". ROOM ID={0}, Server={1}", _roomSettings->RoomID(), server ? server->Host() : "null");
  }
  _gameMode_MapName_Label->SetText(text);
}

TabScorePanelView::Rows TabScorePanelView::FillPlayersList(engine::Grid& grid, BattleTeam team) {
  // A missing team is logged and gives no rows, so a caller can loop over the result without a
  // check.
  if (!_gameScore->HasTeam(team)) {
    engine::Log::Error(Format("[UITeamScoreFiller] FillPlayersList(). Team {0} does not exists.", team));
    return {};
  }
  const std::vector<GameScore::Entry>& players = _gameScore->GetTeam(team).Players();
  Rows rows;
  // The callback refers to local variables, so it has to run before this method returns; the rows
  // it collects are the result.
  GUIHelper::FillComplicatedGUIList<TabScorePopupScrollItem>(
      grid.Owner(), static_cast<int>(players.size()), true,
      [&](int index, const engine::Ref<TabScorePopupScrollItem>& row) {
        row->Init([this](TabScorePopupScrollItem& item) { OnAddToFriendBtnClicked(item); });
        row->Fill(players[static_cast<std::size_t>(index)]);
        row->Owner().MoveToLast();
        rows.push_back(row);
      });
  grid.Reposition();
  return rows;
}

void TabScorePanelView::OnAddToFriendBtnClicked(TabScorePopupScrollItem& item) {
  // A row without player data, or with an ID of 0 or less, sends no request.
  if (item.PlayerData() && item.PlayerData()->UserID() > 0) {
    ConnectionManager::SocialNetworkManager().SendOpAddFriendRequest(item.PlayerData()->UserID());
  }
}

// ---- all against all

void DMTabScorePanelView::Fill() {
  // The first team stands for the whole field here. Its rows are kept, because the gun game goes
  // through them again.
  _items = FillPlayersList(*_grid, _gameScore->Teams().front()->Team());
  TabScorePanelView::Fill();
}

void DMTabScorePanelView::FillBattleResultView() {
  ShowOwnPlace(*_gameScore, *_resultLabel, *_resultLabelBackgroundSprite);
}

void GGTabScorePanelView::Fill() {
  // Comes first, as it creates the rows in _items that the loop below completes.
  DMTabScorePanelView::Fill();
  const auto mode = std::dynamic_pointer_cast<GunGameMode>(_gameMode);
  if (!mode) {
    const BaseGameMode* other = _gameMode.get();
    // The null check matters: typeid of a dereferenced null pointer to a polymorphic class throws
    // std::bad_typeid.
    engine::Log::Error("[GGTabScorePanelView.Fill] Can't cast game mode to GunGameMode. Current game mode type is '" +
                       (other != nullptr ? Vexil::Network::Nexar::Battle::NameOfRecord(typeid(*other)) : "") + "'");
    return;
  }
  const auto& rungs = mode->PlayersWpnIndices();
  for (const engine::Ref<TabScorePopupScrollItem>& row : _items) {
    const auto rung = rungs.find(row->PlayerData()->ActorID());
    // A player without a rung yet gets weapon ID 0.
    row.Cast<GGTabScorePopupScrollItem>()->FillStage(rung == rungs.end() ? 0 : rung->second.WeaponID);
  }
}

// ---- two teams

void TMTabScorePanelView::Fill() {
  // Read from the score at each Fill, so the own team stays on the blue side even after he has
  // changed teams.
  const BattleTeam myTeam = LocalUserTeam(*_gameScore);
  _blueTeamNameLoc->SetTerm(Format("Gui/txt_{0}", myTeam));
  _redTeamNameLoc->SetTerm(Format("Gui/txt_{0}", EnemyOf(myTeam)));
  FillPlayersList(*_blueTeamListGrid, myTeam);
  FillPlayersList(*_redTeamListGrid, EnemyOf(myTeam));
  TeamViewPanel::FillBoth(*_myView, *_enemyView, myTeam, *_gameScore);
  TabScorePanelView::Fill();
}

void TMTabScorePanelView::FillBattleResultView() {
  const BattleTeam winner = _gameScore->GetTeamModeWinnerTeam();
  const BattleTeam myTeam = LocalUserTeam(*_gameScore);
  _resultLabelBackgroundSprite->SetSpriteName(winner == myTeam ? "BgBattleResVictory" : "BgBattleResDefeat");
  _resultLabel->SetText(Localisation::Translate(TeamResultTerm(winner, myTeam)));
}

}  // namespace GameUI
