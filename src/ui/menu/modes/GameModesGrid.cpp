/*
 * Runs the choice of a battle mode: cards to select from, and lines that tell at which level the
 * random mode may bring a mode. Every selection goes through SelectMode, which stores the mode and
 * refills all the cards, so the old selection is cleared in the same pass. A tapped card calls the
 * handler it got from that fill, and the grid judges by the card's state whether the tap counts.
 */
#include "ui/menu/modes/GameModesGrid.h"

#include <algorithm>

#include "data/catalogue/Map.h"
#include "data/config/AccessLimiter.h"
#include "data/config/GameModeTraits.h"
#include "engine/core/Log.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"

namespace GameUI {

REGISTER(GameModesGrid)
REGISTER(BaseBattleModeItemView)
REGISTER(RandomModeAccessDescriptionPanel)

using engine::Ref;
using Vexil::Utils;

void GameModesGrid::OnCreated() {
  engine::Component::OnCreated();
  SelectMode(_defaultBattleMode->BattleMode());
}

void GameModesGrid::OnEnabled() {
  engine::Component::OnEnabled();
  for (const Ref<RandomModeAccessDescriptionPanel>& line : _modeAcceessDesc) {
    line->Fill();
  }
  // The flag is cleared as it is read, so the scroll is reset at the first opening only. Later
  // openings refill the cards instead, since the user's level, and with it the locks, may have
  // changed.
  if (std::exchange(_firstOpening, false)) {
    ResetScrollPosition();
    StartRoutine(ResetWhenLaidOut());
  } else {
    SelectMode(_selectedMode);
  }
}

GameModesGrid::BattleModeState GameModesGrid::GetModeState(GameModeType mode) {
  // The order decides what is shown: a mode without a suitable map is under development even if
  // the level is too low as well.
  if (AccessLimiter::IsGameModeUnderDevelopment(mode) || !MapList::HaveAnySuitableMap(mode)) {
    return BattleModeState::UnderDevelopment;
  }
  if (!AccessLimiter::IsGameModeAccessible(mode, LocalUser::Level())) {
    return BattleModeState::Locked;
  }
  return GameModeTraits::Of(mode)->State == GameModeTraits::Stage::Offered ? BattleModeState::Unlocked
                                                                           : BattleModeState::UnderDevelopment;
}

void GameModesGrid::SelectMode(GameModeType mode) {
  _selectedMode = mode;
  for (const Ref<BaseBattleModeItemView>& item : _battleModesViews) {
    // Selected takes precedence over access, so a locked mode that was selected from code doesn't
    // look locked.
    item->Fill(item->BattleMode() == mode ? BattleModeState::Selected : GetModeState(item->BattleMode()),
               std::bind_front(&GameModesGrid::OnBattleModeItemClicked, this));
  }
}

void GameModesGrid::OnBattleModeItemClicked(const BaseBattleModeItemView& item) {
  using enum BattleModeState;
  // Taps on locked or undeveloped modes end here; a tap on the selected card just fills the cards
  // again.
  if (const BattleModeState state = item.BattleModeState();
      state == Unlocked || state == Unselected || state == Selected) {
    SelectMode(item.BattleMode());
  }
}

void GameModesGrid::RemoveRandomModeViewItem() {
  // The random mode's card is the one with NONE. It is hidden and also dropped from the list, so
  // later fills pass it by. The selected mode is left as it was.
  const auto random = std::ranges::find(_battleModesViews, GameModeType::NONE,
                                        [](const Ref<BaseBattleModeItemView>& item) { return item->BattleMode(); });
  if (random != _battleModesViews.end()) {
    (*random)->Owner().SetActive(false);
    _battleModesViews.erase(random);
    ResetScrollPosition();
  }
}

void GameModesGrid::ResetScrollPosition() {
  const Ref<engine::ScrollView> view = GetInParents<engine::ScrollView>();
  // Goes from the outside in: the panel's anchors, then the arrangement inside it, and last the
  // scroll position, which depends on both.
  view->Panel()->ResetAndUpdateAnchors();
  _modeDescGrid->Reposition();
  view->ResetPosition();
}

// What is docked in the cards has its size only after their first frame.
engine::Routine GameModesGrid::ResetWhenLaidOut() {
  co_await engine::Frames(2);
  ResetScrollPosition();
}

// ---- one mode

void BaseBattleModeItemView::Fill(State state, Handler onItemClickedHandler) {
  using enum State;
  _state = state;
  _onItemClickedHandler = std::move(onItemClickedHandler);
  if (_needLvlToUnlockParam) {
    _needLvlToUnlockParam->Set("VALUE", std::to_string(AccessLimiter::GetGameModeNeededLvl(_battleMode)));
  }
  Utils::ChangeGameObjectActiveState(_selectionStateGO, state == Selected);
  Utils::ChangeGameObjectActiveState(_inactiveStateGO, state == Unlocked || state == Unselected);
  Utils::ChangeGameObjectActiveState(_lockedStateGO, state == Locked);
  Utils::ChangeGameObjectActiveState(_underDevelopmentStatGO, state == UnderDevelopment);
  // Relies on the order of the enum. None falls outside the range and is reported, with all four
  // state objects switched off.
  if (state < Unlocked || state > UnderDevelopment) {
    engine::Log::Error(Format("[BaseBattleModeItemView.Fill(...)] Unknown state={0}", state));
  }
}

void BaseBattleModeItemView::OnItemClicked() {
  // The copy keeps the function alive while it runs: the grid's handler may call SelectMode, whose
  // Fill assigns this card's _onItemClickedHandler.
  if (const Handler handler = _onItemClickedHandler) {
    handler(*this);  // it fills this anew
  }
}

// ---- a line of "any mode"

void RandomModeAccessDescriptionPanel::Fill() {
  int neededLevel = 0;
  // The call also fills neededLevel, which is needed for the text below.
  const bool isAccessible = AccessLimiter::IsGameModeAccessible(_mode, LocalUser::Level(), neededLevel);
  _modeAccessLvlParams->Set("LVL", std::to_string(neededLevel));
  _modeAccessLvlLabel->Owner().Get<engine::LocalisedLabel>()->SetTerm(isAccessible ? "Modes/txtOpen"
                                                                                   : "Modes/txtLevelShort");
  _modeNameLocLabel->SetTerm(GameModeTypeUtils::GameModeLocaliaztionTerm(_mode));
  _modeNameLabel->SetColour(isAccessible ? _activeColor : _inactiveColor);
  _modeAccessLvlLabel->SetColour(isAccessible ? _activeColor : _inactiveColor);
  // The grid calls Fill, not the line itself, so a hidden line can come back at a later opening.
  Owner().SetActive(MapList::HaveAnySuitableMap(_mode));
}

}  // namespace GameUI
