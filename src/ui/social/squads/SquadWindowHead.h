/*
 * Declares a component that keeps references to labels, buttons and background objects, two lobby
 * colours and a handler for each of three buttons. The macros at its end name the fields and
 * handlers a second time, so a rename has to be made there too.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"

namespace GameUI::Squads {

// The squad's lobby type, mode and map. They are the owner's buttons, and change when the server says so.
class SquadWindowHead : public engine::Component {
 public:
  void Fill();

  void OnLobbyTypeBtnClicked();
  void OnGameModeBtnClicked();
  void OnMapBtnClicked();

 private:
  engine::Ref<engine::LocalisedLabel> _lobbyTypeLocLabel;
  engine::Ref<engine::LocalisedLabel> _gameModeLocLabel;
  engine::Ref<engine::LocalisedLabel> _mapNameLocLabel;
  engine::Ref<engine::Label> _lobbyTypeLabel;
  std::vector<engine::Ref<engine::Object>> _squadAdminBackgrounds;
  std::vector<engine::Ref<engine::Button>> _buttons;
  // Both defaults have full alpha: the first is pure green, the second pure red.
  engine::Colour _openedLobbyColor{0, 1, 0, 1};
  engine::Colour _privateLobbyColor{1, 0, 0, 1};

  COMPONENT(SquadWindowHead, engine::Component)
  FIELDS(_lobbyTypeLocLabel, _gameModeLocLabel, _mapNameLocLabel, _lobbyTypeLabel, _squadAdminBackgrounds, _buttons,
         _openedLobbyColor, _privateLobbyColor)
  METHODS(OnLobbyTypeBtnClicked, OnGameModeBtnClicked, OnMapBtnClicked)
};

}  // namespace GameUI::Squads
