/*
 * Shows the squad's type, mode and map, and lets its owner change them. Each button handler opens
 * a popup through Ask, which waits for its closing and passes the choice to a setter of
 * SquadController. The labels are not touched then; they follow when Fill is called again.
 * Handlers and Fill alike start with SquadFor and stop if there is no squad.
 */
#include "ui/social/squads/SquadWindowHead.h"

#include "data/catalogue/Map.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "social/squads/SquadController.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/social/squads/SelectSquadPopups.h"

namespace GameUI::Squads {

REGISTER(SquadWindowHead)

namespace {

std::shared_ptr<Squad> SquadFor(const char* method) {
  const std::shared_ptr<Squad>& squad = SquadController::Instance().CurrentSquad();
  if (squad == nullptr) {
    engine::Log::Error(Format("[SquadWindowHead.{0}] CurrentSquad is null!", method));
  }
  // Returned as a shared pointer of its own, so the squad stays alive for the caller even if the
  // controller lets go of it meanwhile.
  return squad;
}

// Opens a popup, and hands what is chosen in it to the controller.
template <class Popup, class Choice>
engine::Ref<Popup> Ask(PopupType type, const char* chosen, void (SquadController::*set)(Choice)) {
  const engine::Ref<Popup> popup = PopupManager::Instance()->ShowPopup<Popup>(type);
  popup->AddDestroyEventListener([chosen, set](const std::string& result, const std::any& data) {
    // Closing without a choice gives another result and is passed over. On a match the value must
    // hold the type the setter takes, or the cast throws std::bad_any_cast.
    if (result == chosen) {
      (SquadController::Instance().*set)(std::any_cast<Choice>(data));
    }
  });
  return popup;
}

}  // namespace

void SquadWindowHead::Fill() {
  const std::shared_ptr<Squad> squad = SquadFor("Fill");
  if (squad == nullptr) {
    return;
  }
  for (const engine::Ref<engine::Object>& background : _squadAdminBackgrounds) {
    background->SetActive(squad->IsLocalUserSquadOwner());
  }
  for (const engine::Ref<engine::Button>& button : _buttons) {
    // Other members see the same values, but cannot press the buttons.
    button->SetIsEnabled(squad->IsLocalUserSquadOwner());
  }
  // Any type other than Open is labelled and coloured as private.
  const bool isOpen = squad->Type() == Squad::LobbyType::Open;
  _lobbyTypeLocLabel->SetTerm(isOpen ? "Gui/txtSquadLobbyType_Opened" : "Gui/txtSquadLobbyType_Private");
  _lobbyTypeLabel->SetColour(isOpen ? _openedLobbyColor : _privateLobbyColor);
  // Its leader may have chosen what only newer clients have.
  const auto show = [](engine::LocalisedLabel& label, const std::string& term, const std::string& otherwise) {
    // A term missing from the localisation gives way to the fallback: "?" for a mode, the system
    // name for a map.
    label.SetTerm(engine::Localisation::HasTerm(term) ? term : otherwise);
  };
  const MyRoomSettings& room = squad->MyRoomSettings();
  show(*_gameModeLocLabel, GameModeTypeUtils::GameModeLocaliaztionTerm(room.GameMode()), "?");
  show(*_mapNameLocLabel, room.Map()->NameLocTerm(), room.Map()->SystemName());
}

void SquadWindowHead::OnLobbyTypeBtnClicked() {
  using Popup = Popups::SelectSquadLobbyTypePopup;
  if (SquadFor("OnLobbyTypeBtnClicked") != nullptr) {
    Ask<Popup>(PopupType::SelectSquadLobbyTypePopup, Popup::LOBBY_TYPE_CHANGED, &SquadController::SetSquadType);
  }
}

void SquadWindowHead::OnGameModeBtnClicked() {
  using Popup = Popups::SelectSquadGameModePopup;
  if (const std::shared_ptr<Squad> squad = SquadFor("OnGameModeBtnClicked")) {
    // The popup is opened first and then filled with the squad's present mode, so that the grid
    // starts from it.
    Ask<Popup>(PopupType::SelectSquadGameModePopup, Popup::GAME_TYPE_CHOOSED, &SquadController::SetGameMode)
        ->Fill(squad->MyRoomSettings().GameMode());
  }
}

void SquadWindowHead::OnMapBtnClicked() {
  using Popup = Popups::SelectSquadMapPopup;
  if (const std::shared_ptr<Squad> squad = SquadFor("OnMapBtnClicked")) {
    MapList::List maps = MapList::GetAllowedMaps(squad->MyRoomSettings().GameMode());
    // The default map is added to those allowed for the mode, so it must come before the sort,
    // which gives it its place by the order of maps instead of leaving it last. Being stable, the
    // sort keeps maps that rank equal in their former order.
    maps.push_back(Map::GetDefaultMap());
    std::ranges::stable_sort(maps, [](const auto& a, const auto& b) { return *a < *b; });
    Ask<Popup>(PopupType::SelectSquadMapPopup, Popup::MAP_CHANGED, &SquadController::SetMap)
        ->Fill(maps, squad->MyRoomSettings().Map());
  }
}

}  // namespace GameUI::Squads
