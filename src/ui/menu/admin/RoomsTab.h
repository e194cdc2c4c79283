/*
 * Declares the tab of rooms together with its sort button and its line. The tab owns the state:
 * sorting, selection and which of two views is shown. Sort buttons reach it through their parents,
 * while lines know nothing of it and call the function that they were filled with.
 */
#pragma once

#include <functional>

#include "matchmaking/rooms/ResponseRoom.h"
#include "ui/framework/windows/TabView.h"
#include "ui/menu/admin/DevListItem.h"

namespace engine {
class Button;
class Grid;
class LocalisedLabel;
class TextInput;
}  // namespace engine

namespace GameUI::BattleModes::Dev {

// Declared ahead because the tab refers to its filters, while a filter needs the tab's SortingType
// and must be defined after it.
class RoomsTabFilter;

// The rooms of all battle servers, kept fresh while it is shown, and the way into one of them.
class RoomsTab : public TabView {
 public:
  // Bounds the lines only; counters and statistics take in the rooms beyond it.
  static constexpr int MAX_ROOMS_COUNT_TO_SHOW = 20;
  NAMED_ENUM_IN_CLASS(SortingType, None, Map, RoomID, GameMode, Server)

  void OnInBattleBtnClicked();
  void OnFilterChanged() { Fill(); }
  void OnFilterClicked(SortingType type);
  // Between the list and the count for each mode.
  void ToggleStates();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Needs a living ConnectionManager, also for turning off.
  void Listen(bool on);
  void GMNetworkManager_OnConnectionFailed();
  void Fill();
  ResponseRooms GatherRooms() const;
  void SortRoomsList(ResponseRooms& rooms) const;
  void FillCounters(const ResponseRooms& rooms);
  void FillList(const ResponseRooms& rooms);
  void FillStatistics(const ResponseRooms& rooms);
  void OnRoomItemClicked(const std::shared_ptr<ResponseRoom>& room);
  void UpdateInBattleBtnState();

  engine::Ref<engine::Object> _listGO;
  engine::Ref<engine::Object> _statsGO;
  engine::Ref<engine::Grid> _grid;
  DevListItem::ListRef _gameModeList;
  engine::Ref<engine::Button> _inBattleBtn;
  engine::Ref<engine::Label> _roomsCountLabel;
  engine::Ref<engine::Label> _totalUsersInRoomsCountLabel;
  engine::Ref<engine::Label> _maxRoomsToShowInListLabe;
  engine::Ref<engine::TextInput> _filterInput;
  std::vector<engine::Ref<RoomsTabFilter>> _filters;

  SortingType _currentSortingType = SortingType::None;
  // Chooses which of _listGO and _statsGO is active; a fill with a connection updates both.
  bool _showList = true;
  // Either ends the first wait.
  bool _isFilled = false;
  // Cleared at each showing, unlike _isFilled.
  bool _isFailed = false;
  // Null when nothing is selected. It keeps the room alive even after the room has left the list.
  std::shared_ptr<ResponseRoom> _selectedRoomModel;
  // Speaks of the last fill. A room that is filtered out or beyond the limit stays selected but
  // can't be joined.
  bool _isSelectedRoomListed = false;

  COMPONENT(RoomsTab, TabView)
  FIELDS(_listGO, _statsGO, _grid, _gameModeList, _inBattleBtn, _roomsCountLabel, _totalUsersInRoomsCountLabel,
         _maxRoomsToShowInListLabe, _filterInput, _filters)
  METHODS(OnInBattleBtnClicked, OnFilterChanged, ToggleStates)
};

// A button that sorts the rooms.
class RoomsTabFilter : public engine::Component {
 public:
  // Red while the list is sorted by it.
  void Show(RoomsTab::SortingType current);
  void OnFilterClicked() { GetInParents<RoomsTab>()->OnFilterClicked(_type); }

 private:
  RoomsTab::SortingType _type = RoomsTab::SortingType::None;
  engine::Ref<engine::Label> _label;

  COMPONENT(RoomsTabFilter, engine::Component)
  FIELDS(_type, _label)
  METHODS(OnFilterClicked)
};

// A line for one room. It keeps no room, only the texts and the handler from its last Fill.
class RoomsTabItem : public engine::Component {
 public:
  void Fill(const ResponseRoom& room, bool isSelected, std::function<void()> onItemClicked);
  void OnItemClicked();

 private:
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::LocalisedLabel> _gameModeLocLabel;
  engine::Ref<engine::Label> _serverLabel;
  engine::Ref<engine::Label> _roomIDLabel;
  engine::Ref<engine::Label> _playersCountLabel;
  engine::Ref<engine::SpriteWidget> _backgroundSprite;

  std::function<void()> _onItemClicked;

  COMPONENT(RoomsTabItem, engine::Component)
  FIELDS(_nameLocLabel, _gameModeLocLabel, _serverLabel, _roomIDLabel, _playersCountLabel, _backgroundSprite)
  METHODS(OnItemClicked)
};

}  // namespace GameUI::BattleModes::Dev
