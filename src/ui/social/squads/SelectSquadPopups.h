/*
 * Declares three popups that ask for a squad's lobby type, mode or map. Whoever opens one calls
 * its Fill, if it has one, and listens for its end. A choice is reported as a constant together
 * with a value, and closing without a choice gives neither.
 */
#pragma once

#include "social/squads/Squad.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/shop/CellList.h"

namespace GameUI {
class GameModesGrid;
}

// The owner's three choices. Each closes with its constant and what was chosen; none looks at the squad.
namespace GameUI::Popups {

class SelectSquadLobbyTypePopup : public PopupInfo {
 public:
  // The listener compares the result with this text to tell a choice from a plain closing.
  static constexpr const char* LOBBY_TYPE_CHANGED = "LOBBY_TYPE_CHANGED";

  // The listener casts the value back to its exact type, so what is passed here must stay of the
  // type that the squad's setter takes.
  void OnOpenLobbyTypeSelected() { Destroy(LOBBY_TYPE_CHANGED, Squad::LobbyType::Open); }
  void OnPrivateLobbyTypeSelected() { Destroy(LOBBY_TYPE_CHANGED, Squad::LobbyType::Private); }
  void OnCloseBtnClicked() override { Destroy(); }

  COMPONENT(SelectSquadLobbyTypePopup, PopupInfo)
  FIELDS()
  METHODS(OnOpenLobbyTypeSelected, OnPrivateLobbyTypeSelected, OnCloseBtnClicked)
};

class SelectSquadGameModePopup : public PopupInfo {
 public:
  static constexpr const char* GAME_TYPE_CHOOSED = "GAME_TYPE_CHOOSED";

  void Fill(GameModeType m);
  void OnSelectGameModeBtnClicked();
  void OnCloseBtnClicked() override { Destroy(); }

 protected:
  // The scroll position is reset here, once the popup has its parent panel, apart from Fill.
  void OnParentPanelSet(const engine::Ref<engine::Panel>& panel) override;

 private:
  engine::Ref<GameModesGrid> _gameModesGrid;

  COMPONENT(SelectSquadGameModePopup, PopupInfo)
  FIELDS(_gameModesGrid)
  METHODS(OnSelectGameModeBtnClicked, OnCloseBtnClicked)
};

class SelectSquadMapPopup : public PopupInfo {
 public:
  static constexpr const char* MAP_CHANGED = "MAP_CHANGED";

  void Fill(const std::vector<std::shared_ptr<Map>>& maps, const std::shared_ptr<Map>& selectedMap);
  void OnMapItemClicked(const std::shared_ptr<Map>& map);
  void OnCloseBtnClicked() override { Destroy(); }

 protected:
  // Fill lays the list out as well; this repeats it when the parent panel is set.
  void OnParentPanelSet(const engine::Ref<engine::Panel>&) override { _list.Reposition(); }

 private:
  CellList _list;

  COMPONENT(SelectSquadMapPopup, PopupInfo)
  FIELDS(_list)
  METHODS(OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
