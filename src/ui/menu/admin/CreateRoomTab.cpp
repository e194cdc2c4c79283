/*
 * Lets a mode and a map be chosen, keeps both in one settings object and asks for a room with it.
 * Control runs downwards: FillModes sets the locks and picks a mode, SelectMode stores it and
 * rebuilds the maps, and FillMaps selects the first of them. A tap on an item climbs to the tab
 * through its parents, and the tab then repaints the items. The two tabs differ in the request
 * that their button sends.
 */
#include "ui/menu/admin/CreateRoomTab.h"

#include <algorithm>

#include "data/catalogue/Map.h"
#include "data/config/AccessLimiter.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "profile/LocalUser.h"
#include "ui/framework/widgets/FillInOrder.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/menu/admin/BattleSettingsWindow.h"

namespace GameUI::BattleModes::Dev {

REGISTER(CreateRoomTabModeItem)
REGISTER(CreateRoomTabItem)
REGISTER(CreateRoomTab)
REGISTER(FastConnectTab)

using engine::Ref;

void CreateRoomTab::OnStarted() {
  TabView::OnStarted();
  FillModes();
}

void CreateRoomTab::FillModes() {
  std::optional<GameModeType> first;
  for (const Ref<CreateRoomTabModeItem>& item : _modesItems) {
    const GameModeType mode = item->Mode();
    const bool hasMaps = MapList::HaveAnySuitableMap(mode);
    if (!hasMaps) {
      engine::Log::Info(Format("[BattleModes] {0} is locked because there is no any map for this mode!", mode));
    }
    // The lock has to be set here, since SelectMode later repaints the items with the lock that
    // they already have.
    item->Fill(false, !hasMaps || !AccessLimiter::IsGameModeAccessible(mode, LocalUser::Level()));
    // The first unlocked mode is taken, and the default one replaces it if it is unlocked. With
    // DEATHMATCH, TEAM_DEATHMATCH and BOMB open and TEAM_DEATHMATCH as default, the result goes
    // from the first to the second and stays there.
    if (!item->IsLocked() && (!first || mode == _defaultMode)) {
      first = mode;
    }
  }
  // With all modes locked nothing is selected and the maps are not filled.
  if (first) {
    SelectMode(*first);
  }
}

void CreateRoomTab::SelectMode(GameModeType mode) {
  _roomSettings->SetGameMode(mode);
  for (const Ref<CreateRoomTabModeItem>& item : _modesItems) {
    item->Fill(item->Mode() == mode, item->IsLocked());
  }
  // A map chosen under the former mode is dropped, as filling selects the front one again.
  FillMaps();
}

void CreateRoomTab::FillMaps() {
  MapList::List maps = MapList::GetAllowedMaps(_roomSettings->GameMode());
  std::ranges::stable_sort(maps, [](const auto& a, const auto& b) { return *a < *b; });
  // Put in after the sort, so that it stays in front and becomes the selection below.
  maps.insert(maps.begin(), Map::GetDefaultMap());
  FillInOrder<CreateRoomTabItem>(_mapsGrid->Owner(), maps, [](auto& item, const auto& map) { item.Fill(map); });
  // Comes after the filling, because the highlight is found by comparing the map that each item
  // holds.
  SelectMap(maps.front());
  _mapsGrid->Reposition();
}

void CreateRoomTab::SelectMap(const std::shared_ptr<Map>& map) {
  _roomSettings->SetMap(map);
  for (const Ref<CreateRoomTabItem>& item : _mapsGrid->GetAllInDescendants<CreateRoomTabItem>()) {
    item->SetSelection(item->Map() == map);
  }
}

void CreateRoomTab::OnOpenRoomSettingsBtnClicked() {
  WindowsManager::Instance()->Show(WindowType::BattleSettings_DEV).Cast<BattleSettingsWindow>()->Init(_roomSettings);
}

void CreateRoomTab::OnCreateRoomBtnClicked() {
  if (RoomConnectorsFactory::CreateRoom(RoomSettingsRequest(*_roomSettings))) {
    _createBattleBtn->SetEnabled(false);
  }
}

void FastConnectTab::OnCreateRoomBtnClicked() {
  if (RoomConnectorsFactory::FastJoinRoom(RoomSettingsRequest(*_roomSettings))) {
    _createBattleBtn->SetIsEnabled(false);
  }
}

// ---- a mode

void CreateRoomTabModeItem::Fill(bool isSelected, bool isLocked) {
  _isLocked = isLocked;
  _nameLocLabel->SetTerm(GameModeTypeUtils::GameModeLocaliaztionTerm(_mapMode));
  _lockSprite->SetEnabled(isLocked);
  _backgroundSprite->SetSpriteName(isLocked     ? "BtnGreyMoodModesLocked"
                                   : isSelected ? "BtnBlueMoodModes"
                                                : "BtnGreyMoodModesInactive");
}

void CreateRoomTabModeItem::OnItemClicked() {
  if (!_isLocked) {
    GetInParents<CreateRoomTab>()->SelectMode(_mapMode);
  }
}

// ---- a map

bool CreateRoomTabItem::IsOpen() const {
  return AccessLimiter::IsMapAccessible(*_map, LocalUser::Level(), LocalUser::Permission().Admin);
}

void CreateRoomTabItem::Fill(const std::shared_ptr<::Map>& map) {
  // Has to be set before the rest: IsOpen reads it for the alpha and the lock.
  _map = map;
  _nameLocLabel->SetTerm(map->NameLocTerm());
  _backgroundSprite->SetSpriteName(map->SystemName());
  _backgroundSprite->SetAlpha(IsOpen() ? 1 : LOCK_ALPHA);
  _picture->SetTexture(map->Ico());
  _lockStateGO->SetActive(!IsOpen());
}

void CreateRoomTabItem::SetSelection(bool isSelected) {
  _selectedStateObj->SetActive(isSelected);
  _unselectedStateObj->SetActive(!isSelected);
  _nameLabel->SetColour(isSelected ? engine::Colour(0, 0, 0, 1) : engine::Colour::White());
}

void CreateRoomTabItem::OnItemClicked() {
  // The null test comes first, since IsOpen dereferences the map.
  if (_map != nullptr && IsOpen()) {
    GetInParents<CreateRoomTab>()->SelectMap(_map);
  }
}

}  // namespace GameUI::BattleModes::Dev
