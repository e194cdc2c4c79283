/*
 * Declares a window that shows one league at a time: the picked league's icon, labels and large
 * texture, the grid of leagues, the rows of players with an object for the empty case, and a
 * separate item for the local player. SelectLeague is public, so the choice can also come from
 * outside the window.
 */
#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/social/RowList.h"

class League;

namespace GameUI {

class LeaguesTabPlayerItem;

// The table of each league, above the player's own row.
class LeadersboardWindow : public WindowBase {
 public:
  void SelectLeague(const std::shared_ptr<League>& league);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void FillLeagues();

  engine::Ref<engine::SpriteWidget> _selectedLeagueSpanIcon;
  engine::Ref<engine::Label> _selectedLeagueSpanLabel;
  engine::Ref<engine::LocalisedLabel> _selectedLeagueLocName;
  engine::Ref<engine::TextureWidget> _selectedLeagueBigTex;
  engine::Ref<engine::Arranger> _leaguesGrid;
  RowList _players;
  engine::Ref<engine::Object> _emptyState;
  engine::Ref<LeaguesTabPlayerItem> _localPlayerItem;
  // This and the loading flag stay out of FIELDS, unlike the widgets and the row list above.
  int _selectedIndex = 0;  // none yet
  bool _isLoading = false;

  COMPONENT(LeadersboardWindow, WindowBase)
  FIELDS(_selectedLeagueSpanIcon, _selectedLeagueSpanLabel, _selectedLeagueLocName, _selectedLeagueBigTex, _leaguesGrid,
         _players, _emptyState, _localPlayerItem)
};

}  // namespace GameUI
