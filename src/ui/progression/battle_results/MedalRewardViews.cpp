/*
 * Fills the medal widgets of the battle results from lists of MedalRewardData. The bill is built
 * in passes: sort, hide the old lines, show and fill one line per reward, then align the money
 * columns, since a column's width is known only once its figures are in place. Lines are reused
 * between fills and cloned when they run out. A second, simpler panel lists medals without counts,
 * and its hover reads the reward type that the tile stored when it was filled.
 */
#include "ui/progression/battle_results/MedalRewardViews.h"

#include "data/config/BattleServerConfigsController.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UI.h"
#include "foundation/Utils.h"
#include "ui/framework/widgets/FillInOrder.h"
#include "ui/framework/widgets/GUIHelper.h"

using GameLogic::Config::BattleServerConfigsController;
using GameLogic::Reward::RewardHelper;
using GameLogic::Reward::RewardType;

namespace GameUI::Popups {

REGISTER(BattleResultsMedalItem)
REGISTER(BattleResultsMedalRewardItemView)
REGISTER(BattleResultsTakenPlaceMedalRewardItemView)
REGISTER(BattleResultsMedalsRewardsPanel)
REGISTER(BattleResultsPopupMedalItem)
REGISTER(BattleResultsMedalPanel)
REGISTER(MedalUIHoverController)

namespace {

void ShowMedal(RewardType type, engine::SpriteWidget& icon, engine::LocalisedLabel& name) {
  icon.SetSpriteName(BattleServerConfigsController::RewardsConfig().GetSpriteName(type));
  name.SetTerm(RewardHelper::GetNameLocalizationTerm(type));
}

// "Headshot", but "Headshots: 3". Most deeds are called the same however often they were done.
std::string TermOf(const MedalRewardData& mrd) {
  // The term for several is optional: with a count of 3 it is taken if the localisation has it,
  // and otherwise the usual name stands. A count of 1 doesn't get as far as the lookup.
  const std::string several = Format("Results/several_{0}", mrd.Type);
  return mrd.Count > 1 && engine::Localisation::HasTerm(several) ? several
                                                                 : RewardHelper::GetNameLocalizationTerm(mrd.Type);
}

}  // namespace

void BattleResultsMedalItem::Fill(const MedalRewardData& mrd) {
  ShowMedal(mrd.Type, *_icon, *_rewardNameLocLabel);
  // A medal earned once goes without a number: 1 hides the label, 2 shows "x2".
  _countLabel->Owner().SetActive(mrd.Count >= 2);
  _countLabel->SetText(Format("x{0}", mrd.Count));
}

// ---- the bill

void BattleResultsMedalRewardItemView::RewardView::SetValue(float value) const {
  _valueLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(engine::ToInt(value)));
  SetPanelActiveState(value != 0);
}

void BattleResultsMedalRewardItemView::RewardView::SetPanelActiveState(bool active) const {
  _panelGO->SetActive(active);
}

void BattleResultsMedalRewardItemView::RewardView::ChangeValueLabelOverflow(engine::LabelOverflow overflow) const {
  _valueLabel->SetOverflow(overflow);
}

void BattleResultsMedalRewardItemView::Fill(const MedalRewardData& mrd) {
  _rewardNameLocLabel->SetTerm(TermOf(mrd));
  // The label is optional, so a look may leave the count out. For a single deed the text is
  // emptied, which also clears what an earlier fill left in a reused line.
  if (_countLabel) {
    _countLabel->SetText(mrd.Count > 1 ? Format(": {0}", mrd.Count) : "");
  }
  // Each as wide as its figure, also in a line that was aligned before.
  ChangeValueLabelOverflow(engine::LabelOverflow::Free);
  _vCurRewardView.SetValue(mrd.TotalVCur);
  _rCurRewardView.SetValue(mrd.TotalRCur);
  _pCurRewardView.SetValue(mrd.TotalPCur);
}

void BattleResultsMedalRewardItemView::ChangeValueLabelOverflow(engine::LabelOverflow overflow) {
  for (const RewardView* view : {&_vCurRewardView, &_rCurRewardView, &_pCurRewardView}) {
    view->ChangeValueLabelOverflow(overflow);
  }
}

void BattleResultsMedalRewardItemView::Reposition() {
  _table->Reposition();
}

void BattleResultsMedalsRewardsPanel::Fill(std::vector<MedalRewardData> medalRewards) {
  // Stable, so rewards that CompareTo holds equal stay in the order they came in. The vector is
  // the method's own, and sorting it leaves the caller's list alone.
  std::ranges::stable_sort(medalRewards, [](const auto& a, const auto& b) { return a.CompareTo(b) < 0; });
  // ShowLine takes hidden lines for free ones, so those of the last fill must be hidden before its
  // first call.
  GUIHelper::HideItems<BattleResultsMedalRewardItemView>(_grid->Owner());
  std::vector<Line> lines;
  for (const MedalRewardData& reward : medalRewards) {
    lines.push_back(ShowLine(reward.IsTakenPlaceReward()));
    lines.back()->Fill(reward);
  }
  AlignColumns(lines);
  _grid->Reposition();
  _scrollView->UpdateScrollBars();
}

// At the end of the list.
BattleResultsMedalsRewardsPanel::Line BattleResultsMedalsRewardsPanel::ShowLine(bool forPlace) {
  // Hidden lines have to be among them, for they are the ones to reuse.
  std::vector<Line> lines = _grid->Owner().GetAllInDescendants<BattleResultsMedalRewardItemView>(true);
  // Keeps only the lines of the wanted look: the place's line has the derived component, an
  // ordinary one lacks it.
  std::erase_if(lines, [forPlace](const Line& line) {
    return (line->Owner().Get<BattleResultsTakenPlaceMedalRewardItemView>() != nullptr) != forPlace;
  });
  const auto hidden = std::ranges::find_if(lines, [](const Line& line) { return !line->Owner().ActiveSelf(); });
  // With no hidden line left, the first of that look is cloned. That one may already be filled,
  // but the caller's Fill overwrites the texts. at(0) throws if the grid has no line of the look
  // at all.
  const Line line =
      hidden != lines.end()
          ? *hidden
          : engine::UI::AddChild(_grid->Owner(), lines.at(0)->Owner())->Get<BattleResultsMedalRewardItemView>();
  line->Owner().SetActive(true);
  // Reused lines may sit anywhere in the grid. Moved to the end one after another, they take on
  // the sorted order.
  line->Owner().MoveToLast();
  return line;
}

// Gives each currency one width over all lines, that of its widest figure: widths of 40, 65 and 50
// make the column 65. The labels must come in as Fill leaves them, free to take their figure's
// width, or the last column width would be measured again.
void BattleResultsMedalsRewardsPanel::AlignColumns(const std::vector<Line>& lines) {
  int credits = 0;
  int gold = 0;
  int keys = 0;
  for (const Line& line : lines) {
    credits = std::max(credits, line->VCurWidth());
    gold = std::max(gold, line->RCurWidth());
    keys = std::max(keys, line->PCurWidth());
  }
  for (const Line& line : lines) {
    // Only after measuring: from here on the label has to keep to the width it is given.
    line->ChangeValueLabelOverflow(engine::LabelOverflow::Shrink);
    line->SetVCurWidth(credits);
    line->SetRCurWidth(gold);
    line->SetPCurWidth(keys);
    line->Reposition();
  }
}

// ---- medals that tell what they are for

void BattleResultsPopupMedalItem::Fill(RewardType rt) {
  RType = rt;
  ShowMedal(rt, *_icon, *_nameLocLabel);
}

void BattleResultsMedalPanel::Fill(const std::vector<MedalRewardData>& medalRewards) {
  Owner().SetActive(!medalRewards.empty());
  if (medalRewards.empty()) {
    return;
  }
  FillInOrder<BattleResultsPopupMedalItem>(_grid->Owner(), medalRewards,
                                           [](auto& item, const auto& medal) { item.Fill(medal.Type); });
  _grid->Reposition();
  GUIHelper::CustomResetScrollViewPosition(_scrollView, _scrollViewPanel);
  _scrollView->UpdateScrollBars();
}

void MedalUIHoverController::ShowHover(const engine::Ref<engine::Object>& clickedGo) {
  UIHoverController::ShowHover(clickedGo);
  engine::Object& hover = Hover()->Owner();
  // Only x follows the medal. Height and depth stay as the hover has them, so it slides along a
  // level line from medal to medal.
  hover.SetPosition({Owner().Position().x, hover.Position().y, hover.Position().z});
  // Needs the tile on this same object, already filled; until then RType holds its default value.
  const RewardType type = Owner().Get<BattleResultsPopupMedalItem>()->RType;
  hover.Get<UIHoverWithOneLabel>()->SetText(
      engine::Localisation::Translate(RewardHelper::GetDescLocalizationTerm(type)));
}

}  // namespace GameUI::Popups
