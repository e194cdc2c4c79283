/*
 * Lists the rooms that RoomListManager holds, filtered by ID and sorted, and joins the selected
 * one. Showing the tab, a changed room list, a filter, a sorting and a tap on a room all lead to
 * Fill. It gathers a new vector of rooms, feeds counters, list and statistics from it, and lets
 * UpdateInBattleBtnState judge the join button last. The selection is a pointer that outlives a
 * fill, with a flag that tells whether the last fill listed it. Events are heard only between
 * OnEnabled and OnDisabled.
 */
#include "ui/menu/admin/RoomsTab.h"

#include <algorithm>

#include "data/config/AccessLimiter.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "foundation/Listening.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/rooms/RoomListManager.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/framework/widgets/GUIHelper.h"
#include "ui/menu/admin/BattleModesDevWindow.h"

namespace GameUI::BattleModes::Dev {

REGISTER(RoomsTab)
REGISTER(RoomsTabFilter)
REGISTER(RoomsTabItem)

using engine::Ref;
using RoomRef = std::shared_ptr<ResponseRoom>;

void RoomsTab::OnCreated() {
  TabView::OnCreated();
  _maxRoomsToShowInListLabe->SetText(Format("Max ROOMS to show in list: {0}", MAX_ROOMS_COUNT_TO_SHOW));
}

void RoomsTab::OnEnabled() {
  constexpr float LONGEST_WAIT_SEC = 300;
  TabView::OnEnabled();
  // A failure left from an earlier showing would end the wait below at once.
  _isFailed = false;
  Listen(true);
  Fill();
  // Both callbacks below can run when the tab is gone, so they hold this reference and test it
  // first.
  const Ref<RoomsTab> tab(this);
  // Nothing resets _isFilled, so once a fill has succeeded, later showings go without the popup.
  if (!_isFilled) {
    Popups::WaitingPopup::ShowPopupWhile([tab] { return tab && !tab->_isFilled && !tab->_isFailed; }, LONGEST_WAIT_SEC);
  }
  ConnectionManager::BattleServersManager().UpdateServerRooms(true, [tab](BaseBattleServersUpdater&, bool) {
    if (tab) {
      tab->Fill();
    }
  });
}

void RoomsTab::OnDisabled() {
  TabView::OnDisabled();
  // Both calls reach into ConnectionManager, which may have no instance any more when the tab is
  // disabled.
  if (ConnectionManager::HasInstance()) {
    ConnectionManager::BattleServersManager().DisposeRoomsUpdaterIfNeeded();
    Listen(false);
  }
  GUIHelper::HideItems<RoomsTabItem>(_grid->Owner());
  // The next showing starts without a selection; its Fill lowers _isSelectedRoomListed before the
  // button is judged.
  _selectedRoomModel = nullptr;
}

void RoomsTab::Listen(bool on) {
  GMNetworkManager& gm = ConnectionManager::GMNetworkManager();
  SetListening(on, gm.OnChangeConnectionState, this, &RoomsTab::UpdateInBattleBtnState);
  SetListening(on, gm.OnConnectionFailed, this, &RoomsTab::GMNetworkManager_OnConnectionFailed);
  SetListening(on, RoomListManager::Instance().OnRoomsListChanged, this, &RoomsTab::Fill);
}

void RoomsTab::GMNetworkManager_OnConnectionFailed() {
  // Ends the waiting popup, whose condition reads this flag.
  _isFailed = true;
  UpdateInBattleBtnState();
}

// ---- the list

void RoomsTab::Fill() {
  // Lowered first; FillList raises it if the selected room gets a line. Without a connection it
  // stays down, and so does the join button.
  _isSelectedRoomListed = false;
  if (ConnectionManager::GMNetworkManager().Connected()) {
    ResponseRooms rooms = GatherRooms();
    SortRoomsList(rooms);
    _listGO->SetActive(_showList);
    _statsGO->SetActive(!_showList);
    FillCounters(rooms);
    FillList(rooms);
    FillStatistics(rooms);
    _isFilled = true;
  } else {
    // Only the counters go to zero without a connection; the lines keep what the last fill gave
    // them.
    FillCounters({});
  }
  UpdateInBattleBtnState();
}

ResponseRooms RoomsTab::GatherRooms() const {
  // Input that is no number means no filter. A number has to match the whole ID: 12 finds room 12,
  // not room 123.
  const std::optional<int> wanted = engine::Parse<int>(_filterInput->Value());
  ResponseRooms rooms;
  for (const RoomListManager::ServerRooms& server : RoomListManager::Instance().Rooms()) {
    std::ranges::copy_if(server.Rooms, std::back_inserter(rooms),
                         [&](const RoomRef& room) { return !wanted || room->RoomID() == *wanted; });
  }
  return rooms;
}

void RoomsTab::SortRoomsList(ResponseRooms& rooms) const {
  // Stable, so rooms with equal keys keep the order in which they were gathered, server by server.
  const auto sortBy = [&rooms](auto key) { std::ranges::stable_sort(rooms, {}, key); };
  switch (_currentSortingType) {
    case SortingType::Map:
      return sortBy(&ResponseRoom::MapSystemName);
    case SortingType::RoomID:
      return sortBy(&ResponseRoom::RoomID);
    case SortingType::GameMode:
      return sortBy(&ResponseRoom::GameMode);
    case SortingType::Server:
      return sortBy([](const RoomRef& room) { return room->Server() ? room->Server()->Host() : ""; });
    case SortingType::None:
      return;
  }
}

// Counts the rooms that pass the filter, not the lines: with 35 of them it says 35 while the list
// shows 20.
void RoomsTab::FillCounters(const ResponseRooms& rooms) {
  int players = 0;
  for (const RoomRef& room : rooms) {
    players += room->UserOnline();
  }
  _roomsCountLabel->SetText(Format("Rooms: {0}", rooms.size()));
  _totalUsersInRoomsCountLabel->SetText(Format("Players: {0}", players));
}

void RoomsTab::FillList(const ResponseRooms& rooms) {
  // The limit cuts after sorting, so another sorting can bring other rooms into the list.
  GUIHelper::FillComplicatedGUIList<RoomsTabItem>(
      _grid->Owner(), std::min(static_cast<int>(rooms.size()), MAX_ROOMS_COUNT_TO_SHOW), true,
      [&](int index, const Ref<RoomsTabItem>& line) {
        const RoomRef& room = rooms[index];
        // Compares pointers: the selection lasts only while RoomListManager holds the same object,
        // not merely a room with the same ID.
        _isSelectedRoomListed |= room == _selectedRoomModel;
        // The handler copies the pointer, since the vector of rooms is gone after this fill.
        line->Fill(*room, room == _selectedRoomModel, [this, room] { OnRoomItemClicked(room); });
        line->Owner().MoveToLast();
      });
  _grid->Reposition();
}

void RoomsTab::FillStatistics(const ResponseRooms& rooms) {
  using enum GameModeType;
  std::vector<std::string> lines;
  for (const GameModeType mode : {BOMB, CONTROL_POINTS, DEATHMATCH, DEATHMATCH_KNIVES, TEAM_DEATHMATCH, GUN_GAME}) {
    lines.push_back(Format("[{0}] RoomsCount={1}", mode, std::ranges::count(rooms, mode, &ResponseRoom::GameMode)));
  }
  DevListItem::FillList(_gameModeList, lines);
}

void RoomsTab::OnFilterClicked(SortingType type) {
  _currentSortingType = type;
  for (const Ref<RoomsTabFilter>& filter : _filters) {
    filter->Show(type);
  }
  Fill();
}

void RoomsTab::ToggleStates() {
  _showList = !_showList;
  Fill();
}

// ---- joining

void RoomsTab::OnRoomItemClicked(const RoomRef& room) {
  _selectedRoomModel = room;
  Fill();
}

void RoomsTab::UpdateInBattleBtnState() {
  const RoomRef& room = _selectedRoomModel;
  // The flag must be tested first: it is raised only for a selected room, so the tests behind it
  // never see a null one.
  _inBattleBtn->SetIsEnabled(_isSelectedRoomListed && ConnectionManager::GMNetworkManager().Connected() &&
                             !BattleServerConnectionController::IsRoomFull(*room, false) &&
                             AccessLimiter::IsGameModeAccessible(room->GameMode(), LocalUser::Level()) &&
                             room->IsRoomMapAvailByLevel());
}

void RoomsTab::OnInBattleBtnClicked() {
  // Judged anew at the tap, as the room may have filled up since the last event.
  UpdateInBattleBtnState();
  if (_inBattleBtn->IsEnabled() && RoomConnectorsFactory::JoinRoom(_selectedRoomModel)) {
    _inBattleBtn->SetIsEnabled(false);
  }
}

// ---- its parts

void RoomsTabFilter::Show(RoomsTab::SortingType current) {
  _label->SetColour(current == _type ? engine::Colour(1, 0, 0, 1) : engine::Colour::White());
}

void RoomsTabItem::Fill(const ResponseRoom& room, bool isSelected, std::function<void()> onItemClicked) {
  Owner().SetName(std::to_string(room.RoomID()));
  _onItemClicked = std::move(onItemClicked);
  _nameLocLabel->SetTerm(room.MapName());
  _gameModeLocLabel->SetTerm(GameModeTypeUtils::GameModeLocaliaztionTerm(room.GameMode()));
  _roomIDLabel->SetText(Format("{0} : {1}", room.RoomID(), room.RoomState()));
  _playersCountLabel->SetText(Format("[F9BE33BF]{0}[-]/{1}\nlvl {2} - {3}", room.UserOnline(), room.UserMax(),
                                     room.UserLvlMin(), room.UserLvlMax()));
  _serverLabel->SetText(room.Server() ? "Srv " + Describe(*room.Server()) : room.ServerIP());
  _backgroundSprite->SetSpriteName(isSelected ? "BtnBlueMoodModes" : "BtnGreyMoodModesInactive");
}

void RoomsTabItem::OnItemClicked() {
  // Runs a copy, since the new fill replaces _onItemClicked while the handler is still at work.
  if (const std::function<void()> handler = _onItemClicked) {
    handler();  // it fills this anew
  }
}

}  // namespace GameUI::BattleModes::Dev
