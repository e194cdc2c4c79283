/*
 * Fills the popups for the squad's mode and map and closes them with the choice. The mode popup
 * leaves selection to its grid and reads it when the button is pressed, whereas in the map popup a
 * tap on a row is itself the choice. The result goes out through Destroy, so these methods never
 * change the squad.
 */
#include "ui/social/squads/SelectSquadPopups.h"

#include "data/catalogue/Map.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "ui/menu/modes/GameModesGrid.h"

using engine::Ref;

namespace GameUI::Popups {

class SelectSquadMapPopupScrollItem : public engine::Component {
 public:
  void InitCallbacks(std::function<void()> action) { _onItemClicked = std::move(action); }
  void Fill(const Map& m, bool isSelected) {
    _tex->SetTexture(m.Ico());
    _mapNameLabel->SetTerm(m.NameLocTerm());
    _selectedState->SetActive(isSelected);
    // The parameter is set for unlocked maps too, so a row that is filled again carries no level
    // from another map.
    _needLevelLocParams->Set("VALUE", std::to_string(m.NeedLvl()));
    _lockedState->SetActive(m.IsLocked());
  }
  void OnItemClicked() { _onItemClicked(); }

 private:
  Ref<engine::TextureWidget> _tex;
  Ref<engine::LocalisedLabel> _mapNameLabel;
  Ref<engine::Object> _selectedState;
  Ref<engine::LocalisedParams> _needLevelLocParams;
  Ref<engine::Object> _lockedState;
  std::function<void()> _onItemClicked;

  COMPONENT(SelectSquadMapPopupScrollItem, engine::Component)
  FIELDS(_tex, _mapNameLabel, _selectedState, _needLevelLocParams, _lockedState)
  METHODS(OnItemClicked)
};

REGISTER(SelectSquadMapPopupScrollItem)
REGISTER(SelectSquadLobbyTypePopup)
REGISTER(SelectSquadGameModePopup)
REGISTER(SelectSquadMapPopup)

void SelectSquadGameModePopup::Fill(GameModeType m) {
  // The random mode is taken out before the selection, so it is not on offer when the current mode
  // is marked.
  _gameModesGrid->RemoveRandomModeViewItem();
  _gameModesGrid->SelectMode(m);
}

void SelectSquadGameModePopup::OnSelectGameModeBtnClicked() {
  Destroy(GAME_TYPE_CHOOSED, _gameModesGrid->SelectedMode());
}

void SelectSquadGameModePopup::OnParentPanelSet(const Ref<engine::Panel>&) {
  _gameModesGrid->ResetScrollPosition();
}

void SelectSquadMapPopup::Fill(const std::vector<std::shared_ptr<Map>>& maps, const std::shared_ptr<Map>& selectedMap) {
  _list.Fill<SelectSquadMapPopupScrollItem>(maps, [&](SelectSquadMapPopupScrollItem& row, const auto& map) {
    // The map is captured by value: the shared pointer keeps it alive for a tap after Fill has
    // returned.
    row.InitCallbacks([this, map] { OnMapItemClicked(map); });
    // Maps are compared by system name, so the mark does not depend on both pointers leading to
    // the same object. With no selected map, no row is marked.
    row.Fill(*map, selectedMap != nullptr && selectedMap->SystemName() == map->SystemName());
  });
  _list.Reposition();
}

void SelectSquadMapPopup::OnMapItemClicked(const std::shared_ptr<Map>& map) {
  // A tap on a locked map does nothing, and the popup stays open for another choice.
  if (!map->IsLocked()) {
    Destroy(MAP_CHANGED, map);
  }
}

}  // namespace GameUI::Popups
