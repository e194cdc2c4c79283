#pragma once

#include <memory>
#include <vector>

#include "data/config/MyRoomSettings.h"
#include "ui/framework/windows/TabView.h"

namespace engine {
class Button;
class Grid;
class LocalisedLabel;
}  // namespace engine

namespace GameUI::BattleModes::Dev {

// A mode of the tab above it.
class CreateRoomTabModeItem : public engine::Component {
 public:
  GameModeType Mode() const { return _mapMode; }
  bool IsLocked() const { return _isLocked; }
  void Fill(bool isSelected, bool isLocked);
  void OnItemClicked();

 private:
  GameModeType _mapMode = GameModeType::NONE;
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::SpriteWidget> _backgroundSprite;
  engine::Ref<engine::SpriteWidget> _lockSprite;

  bool _isLocked = false;

  COMPONENT(CreateRoomTabModeItem, engine::Component)
  FIELDS(_mapMode, _nameLocLabel, _backgroundSprite, _lockSprite)
  METHODS(OnItemClicked)
};

// A map of the tab above it, or any map.
class CreateRoomTabItem : public engine::Component {
 public:
  const std::shared_ptr<::Map>& Map() const { return _map; }
  void Fill(const std::shared_ptr<::Map>& map);
  void SetSelection(bool isSelected);
  void OnItemClicked();

 private:
  static constexpr float LOCK_ALPHA = 0.5f;
  bool IsOpen() const;

  engine::Ref<engine::Object> _selectedStateObj;
  engine::Ref<engine::Object> _unselectedStateObj;
  engine::Ref<engine::Object> _lockStateGO;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::SpriteWidget> _backgroundSprite;
  engine::Ref<engine::TextureWidget> _picture;

  std::shared_ptr<::Map> _map;

  COMPONENT(CreateRoomTabItem, engine::Component)
  FIELDS(_selectedStateObj, _unselectedStateObj, _lockStateGO, _nameLabel, _nameLocLabel, _backgroundSprite, _picture)
  METHODS(OnItemClicked)
};

// Makes a room of a mode and a map that are chosen by hand. The levels that they ask for hold for administrators too.
class CreateRoomTab : public TabView {
 public:
  void SelectMode(GameModeType mode);
  void SelectMap(const std::shared_ptr<Map>& map);
  virtual void OnCreateRoomBtnClicked();
  void OnOpenRoomSettingsBtnClicked();

 protected:
  void OnStarted() override;

  engine::Ref<engine::Button> _createBattleBtn;
  // The window of the room's settings edits it too.
  std::shared_ptr<MyRoomSettings> _roomSettings = std::make_shared<MyRoomSettings>(RoomConnectionMode::Create);

 private:
  void FillModes();
  void FillMaps();

  engine::Ref<engine::Grid> _mapsGrid;
  std::vector<engine::Ref<CreateRoomTabModeItem>> _modesItems;
  GameModeType _defaultMode = GameModeType::TEAM_DEATHMATCH;

  COMPONENT(CreateRoomTab, TabView)
  FIELDS(_createBattleBtn, _mapsGrid, _modesItems, _defaultMode)
  METHODS(OnCreateRoomBtnClicked, OnOpenRoomSettingsBtnClicked)
};

// Looks for such a room first.
class FastConnectTab : public CreateRoomTab {
 public:
  void OnCreateRoomBtnClicked() override;

  COMPONENT(FastConnectTab, CreateRoomTab)
  FIELDS()
};

}  // namespace GameUI::BattleModes::Dev
