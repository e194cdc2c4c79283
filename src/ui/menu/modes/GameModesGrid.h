/*
 * Declares a grid for choosing a mode and the two kinds of views it fills. The choice lives in the
 * grid's _selectedMode; a card only remembers the state and handler of its last Fill and reports
 * taps through that handler. The description lines take no part in choosing and work out their
 * content from the user's level.
 */
#pragma once

#include <functional>
#include <vector>

#include "data/config/GameModeType.h"
#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace engine {
class Arranger;
class Label;
class LocalisedLabel;
class LocalisedParams;
}  // namespace engine

namespace GameUI {

class BaseBattleModeItemView;
class RandomModeAccessDescriptionPanel;

// The modes to choose from, in the window of the modes and for a squad. It stands in a scroll view.
class GameModesGrid : public engine::Component {
 public:
  // The order matters: a card's Fill accepts the range from Unlocked to UnderDevelopment, so new
  // states belong between these two and None before them. GetModeState never gives Unselected,
  // which cards treat like Unlocked.
  NAMED_ENUM_IN_CLASS(BattleModeState, None, Unlocked, Unselected, Selected, Locked, UnderDevelopment)

  // Of a mode that isn't selected.
  static BattleModeState GetModeState(GameModeType mode);
  // NONE is any mode.
  GameModeType SelectedMode() const { return _selectedMode; }
  // Also one that is locked.
  void SelectMode(GameModeType mode);
  // Lasts as long as the grid, for nothing here puts the card back.
  void RemoveRandomModeViewItem();
  // Needs a ScrollView among the parents.
  void ResetScrollPosition();

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  engine::Routine ResetWhenLaidOut();
  void OnBattleModeItemClicked(const BaseBattleModeItemView& item);

  // Its mode is selected on creation, so it must be set by then.
  engine::Ref<BaseBattleModeItemView> _defaultBattleMode;
  std::vector<engine::Ref<BaseBattleModeItemView>> _battleModesViews;
  std::vector<engine::Ref<RandomModeAccessDescriptionPanel>> _modeAcceessDesc;
  engine::Ref<engine::Arranger> _modeDescGrid;

  // NONE is both the value before creation and the choice of the random mode.
  GameModeType _selectedMode = GameModeType::NONE;
  // True until the first OnEnabled; later openings leave the scroll position alone.
  bool _firstOpening = true;

  COMPONENT(GameModesGrid, engine::Component)
  FIELDS(_defaultBattleMode, _battleModesViews, _modeAcceessDesc, _modeDescGrid)
};

// One mode of the grid.
class BaseBattleModeItemView : public engine::Component {
 public:
  using State = GameModesGrid::BattleModeState;
  using Handler = std::function<void(const BaseBattleModeItemView&)>;

  GameModeType BattleMode() const { return _battleMode; }
  State BattleModeState() const { return _state; }
  void Fill(State state, Handler onItemClickedHandler);
  void OnItemClicked();

 private:
  // NONE marks the random mode's card, and RemoveRandomModeViewItem finds it by that.
  GameModeType _battleMode = GameModeType::NONE;
  // These may be missing.
  engine::Ref<engine::Object> _selectionStateGO;
  // Serves both Unlocked and Unselected.
  engine::Ref<engine::Object> _inactiveStateGO;
  engine::Ref<engine::Object> _lockedStateGO;
  engine::Ref<engine::Object> _underDevelopmentStatGO;
  engine::Ref<engine::LocalisedParams> _needLvlToUnlockParam;

  // Stays None until the first Fill; a tap before that finds no handler and does nothing.
  State _state = State::None;
  Handler _onItemClickedHandler;

  COMPONENT(BaseBattleModeItemView, engine::Component)
  FIELDS(_battleMode, _selectionStateGO, _inactiveStateGO, _lockedStateGO, _underDevelopmentStatGO,
         _needLvlToUnlockParam)
  METHODS(OnItemClicked)
};

// Tells from which level "any mode" may bring a mode.
class RandomModeAccessDescriptionPanel : public engine::Component {
 public:
  void Fill();

 private:
  GameModeType _mode = GameModeType::NONE;
  engine::Ref<engine::LocalisedParams> _modeAccessLvlParams;
  // Sets the words of the name, while _modeNameLabel sets its colour.
  engine::Ref<engine::LocalisedLabel> _modeNameLocLabel;
  engine::Ref<engine::Label> _modeNameLabel;
  // Its object must also carry a LocalisedLabel, through which Fill sets the term.
  engine::Ref<engine::Label> _modeAccessLvlLabel;
  engine::Colour _activeColor = engine::Colour::FromBytes(0xBE, 0xBE, 0xBE);
  engine::Colour _inactiveColor = engine::Colour::FromBytes(0x57, 0x58, 0x5C);

  COMPONENT(RandomModeAccessDescriptionPanel, engine::Component)
  FIELDS(_mode, _modeAccessLvlParams, _modeNameLocLabel, _modeNameLabel, _modeAccessLvlLabel, _activeColor,
         _inactiveColor)
};

}  // namespace GameUI
