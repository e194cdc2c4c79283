/*
 * Puts the outcome of a battle into labels and panels, one component for each step of the popup.
 * The score tab picks one table by game mode. The result tab stores what Fill gives it and draws
 * in Refill, which runs again after a premium purchase or an inventory load, so that plain amounts
 * can give way to boosted ones in place. The two double reward tabs are filled from bare numbers,
 * the second building on the first. Amounts stay floats through all multiplication and are rounded
 * down only when written.
 */
#include "ui/progression/battle_results/BattleResultsTabs.h"

#include "battle/core/modes/BaseGameMode.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/scores/TabScorePanelView.h"
#include "economy/BankManager.h"
#include "economy/BankPacks.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/Utils.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "ui/framework/widgets/FillInOrder.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/progression/battle_results/MedalRewardViews.h"

using engine::Localisation;

namespace GameUI::Popups {

REGISTER(BattleResultsScoresTab)
REGISTER(BattleResultsResultsTab)
REGISTER(BattleResultRewardX2Tab)
REGISTER(BattleResultRewardX2Tab_Total)
REGISTER(PremiumStateController)

namespace {

// Rounds down, so 12.9 is written as 12 and a label never promises more than was earned.
int Whole(float amount) {
  return engine::ToInt(std::floor(amount));
}

// The bank's hit, else its first.
std::shared_ptr<Bank::BankPremium> PreferredPremium() {
  // The result is null when the bank has no premium offers, and callers have to allow for that.
  const auto& offers = BankManager::Premiums();
  const auto hit = std::ranges::find(offers, PopularityType::Hit, &Bank::BankPremium::BankPackPopularity);
  return hit != offers.end() ? *hit : offers.empty() ? nullptr : offers.front();
}

}  // namespace

void BattleResultsScoresTab::Fill(const std::shared_ptr<GameScore>& gameScore,
                                  const std::shared_ptr<BaseGameMode>& gameMode,
                                  const std::shared_ptr<RoomSettingsResponse>& roomSettings,
                                  BattleTeam localPlayerTeam) {
  // Clears the dead state of the players in all teams before the chosen table is filled from the
  // same score.
  for (const auto& team : gameScore->Teams()) {
    for (const auto& player : team->Players()) {
      player->ResetDeadState();
    }
  }
  using View = engine::Ref<TabScorePanelView>;
  // GUN_GAME is tested first, so it gets its own panel whatever IsAllAgainstAllMode says about it.
  // The three panel types are brought to one View type so they can be compared and looped over.
  const View chosen = gameMode->GameModeType() == GameModeType::GUN_GAME ? View(_ggPanel)
                      : gameMode->IsAllAgainstAllMode()                  ? View(_dmPanel)
                                                                         : View(_tmPanel);
  for (const View& view : {View(_tmPanel), View(_dmPanel), View(_ggPanel)}) {
    view->Owner().SetActive(view == chosen);
  }
  chosen->Init(gameScore, gameMode, roomSettings, localPlayerTeam);
  chosen->FillBattleResultView();
  chosen->Fill();
}

// ---- the rewards

BattleResultsResultsTab::Amounts BattleResultsResultsTab::Amounts::Times(const Factors& factors) const {
  // The result is built by position, so the order must follow the fields of Amounts: keys come
  // before gold there. The factors use other names for two of them, PVPCur for PCur and Trophie
  // for Cups.
  return {Exp * factors.Exp,   VCur * factors.VCur, PCur * factors.PVPCur,
          RCur * factors.RCur, SCur * factors.SCur, Cups * factors.Trophie};
}

void BattleResultsResultsTab::TopPanel::Fill(const std::vector<MedalRewardData>& medals) const {
  FillInOrder<BattleResultsMedalItem>(_grid->Owner(), medals, [](auto& item, const auto& medal) { item.Fill(medal); });
  // Laid out after the filling, when the number of items is settled.
  _grid->Reposition();
}

void BattleResultsResultsTab::AmountsPanel::FillAmounts(float premiumPercent, const Amounts& amounts) const {
  // Turns the percentage back into a factor, rounded up: 200 reads x2, and 150 reads x2 as well.
  _premuimPercentLabel->SetText(Format("x{0}", engine::ToInt(std::ceil(premiumPercent / 100))));
  _expLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(Whole(amounts.Exp)));
  _vcurLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(Whole(amounts.VCur)));
  // Experience and credits above stay visible even at zero; these three are switched off through
  // the parent of the label when there is nothing to show.
  for (const auto& [label, amount] :
       {std::pair(_pcurLabel, amounts.PCur), {_rcurLabel, amounts.RCur}, {_scurLabel, amounts.SCur}}) {
    label->Owner().Parent()->SetActive(amount > 0);
    label->SetText(Vexil::Utils::GetMoneyFormattedStr(Whole(amount)));
  }
}

void BattleResultsResultsTab::MiddlePanel::Fill(bool premium, float premiumPercent, const Amounts& amounts) const {
  for (const auto& object : _premiumGOs) {
    object->SetActive(premium);
  }
  FillAmounts(premiumPercent, amounts);
  // Cups are a change that can go either way, hence the sign, and they are not hidden at zero.
  _cupsDeltaLabel->SetText(UIUtils::AddSign(amounts.Cups));
}

void BattleResultsResultsTab::RightPanel::Fill(bool premium, float premiumPercent, const Amounts& amounts,
                                               const std::string& shortNameTerm, const std::string& realPrice) const {
  _premiumActivatedState->SetActive(premium);
  _premiumInactivatedState->SetActive(!premium);
  FillAmounts(premiumPercent, amounts);
  _premiumPackNameLocLabel->SetTerm(shortNameTerm);
  _premiumPriceLabel->SetText(realPrice);
}

void BattleResultsResultsTab::Fill(std::shared_ptr<GameScore> gameScore, GameModeType gameModeType,
                                   std::vector<MedalRewardData> collectedMedalRewards,
                                   const TotalRewardsValues& totalRewardsValues, const Factors* premiumKoefs) {
  // The arguments are kept because Refill has to draw again later without the caller. The factors
  // are copied out of the pointer, so it need not stay valid after this call; null is remembered
  // as an empty optional.
  _gameScore = std::move(gameScore);
  _gameModeType = gameModeType;
  _collectedMedalRewards = std::move(collectedMedalRewards);
  _totalRewardsValues = totalRewardsValues;
  _premiumKoefs = premiumKoefs != nullptr ? std::optional(*premiumKoefs) : std::nullopt;
  Refill();
}

void BattleResultsResultsTab::Refill() {
  // Needs a Fill before it, since _gameScore is dereferenced from here on without a test.
  // HavePremium is read afresh each time, which is what makes a repeated call show a new state.
  _topPanel.Fill(_collectedMedalRewards);
  _resultLabel->SetText(ResultLine());
  const bool premium = LocalUser::HavePremium();
  const PlayerBattleResultsData* results = _gameScore->GetBattleResultsData(LocalUser::UserID());
  // Without factors, or without results for the local player, the amounts can't be worked out. The
  // panels then get zeros, while the top row of medals and the result line are still filled.
  if (!_premiumKoefs || results == nullptr) {
    _leftPanel._medalRewardsPanel->Fill({});
    _middlePanel.Fill(premium, 0, {});
    FillRightPanel(0, {});
    return;
  }
  _leftPanel._medalRewardsPanel->Fill(_collectedMedalRewards);
  // The label has room for one factor, so the largest stands for them all: factors of 1.5 and 2
  // give 200.
  const float largest = _premiumKoefs->GetMaxValue();
  const float percent = (largest < 1 ? largest - 1 : largest) * 100;
  const TotalRewardsValues& totals = _totalRewardsValues;
  // Cups come from the results of the player, not from the medal rows, and season points are
  // already zero here for a player outside the season.
  const Amounts plain{totals.TotalExp,  totals.TotalVCur,    totals.TotalPCur,
                      totals.TotalRCur, totals.EarnedSCur(), results->Trophies};
  // With 100 experience and a factor of 1.5, the right panel shows 150 in either case. The middle
  // one shows 150 with premium and 100 without.
  const Amounts boosted = plain.Times(*_premiumKoefs);
  _middlePanel.Fill(premium, percent, premium ? boosted : plain);
  FillRightPanel(percent, boosted);
}

std::string BattleResultsResultsTab::ResultLine() const {
  const GameScore::Entry player = _gameScore->GetPlayer(LocalUser::UserID());
  // A missing player is logged but doesn't stop the tab: the all-against-all modes get an error
  // text, and team modes go on with the team None.
  if (player == nullptr) {
    engine::Log::Error("ERROR! [BattleResultsResultsTab.Fill] localPlayerScore is null!");
  }
  if (GameModeTypeUtils::IsAllAgainstAllMode(_gameModeType)) {
    return player == nullptr ? "Error!"
                             : engine::ReplaceAll(Localisation::Translate("Battlescreens/txtBattleResultPlace"),
                                                  "{[PLACE]}", std::to_string(player->Position()));
  }
  const BattleTeam own = player != nullptr ? player->Team() : BattleTeam::None;
  const BattleTeam winner = _gameScore->GetTeamModeWinnerTeam();
  const BattleTeam enemy = ScoreTeam::GetOpositeTeamColor(static_cast<int>(own));
  // The check for no winner has to come first. If it came later, a player whose team is None would
  // equal the winner None and a draw would read as a victory.
  return Localisation::Translate(winner == BattleTeam::None ? "Battlescreens/txtDraw"
                                 : winner == own            ? "Battlescreens/txtVictory"
                                 : winner == enemy          ? "Battlescreens/txtDefeat"
                                                            : "Battlescreens/txtDraw");
}

void BattleResultsResultsTab::FillRightPanel(float premiumPercent, const Amounts& boosted) {
  const bool premium = LocalUser::HavePremium();
  // Chosen anew on each refill. It becomes null as soon as premium is active, so a later click on
  // the button buys nothing.
  _premiumToBuy = premium ? nullptr : PreferredPremium();
  _rightPanel.Fill(premium, premiumPercent, boosted, _premiumToBuy ? _premiumToBuy->ShortNameTerm() : "",
                   _premiumToBuy ? Localisation::Translate("Gui/txtFindOutPrice") : "");
}

void BattleResultsResultsTab::OnBuyPremiumBtnClicked() {
  if (_premiumToBuy != nullptr && !_premiumToBuy->IAP()) {
    ShopManager::Instance().BuyPremium(_premiumToBuy);
  }
}

void BattleResultsResultsTab::OnStarted() {
  // Both events can change the premium state while the tab is open, and both end in Refill.
  ShopManager::Instance().OnBuyPremiumRequestDone.Add(this, &BattleResultsResultsTab::OnBuyPremiumRequestDone);
  Inventory::OnLoad.Add(this, &BattleResultsResultsTab::Refill);  // after a lost answer
}

void BattleResultsResultsTab::OnBuyPremiumRequestDone(std::shared_ptr<Bank::BankPremium>, bool success) {
  // The pack itself is ignored: whichever one was bought, Refill asks LocalUser for the state that
  // counts.
  if (success) {
    Refill();
  }
}

// ---- the double reward

void BattleResultRewardX2Tab::Fill(float exp, float money, float gold, float keys, float scur) {
  // An amount of zero hides its whole object; the label is written anyway, which does no harm
  // while hidden.
  const auto show = [](engine::Object& object, engine::Label& label, float amount) {
    object.SetActive(amount > 0);
    label.SetText(Format("+{0}", Vexil::Utils::GetMoneyFormattedStr(Whole(amount))));
  };
  show(*_xpObj, *_xpLabel, exp);
  show(*_vcurObj, *_vcurLabel, money);
  show(*_rcurObj, *_rcurLabel, gold);
  show(*_pcurObj, *_pcurLabel, keys);
  show(*_scurObj, *_scurLabel, scur);
}

void BattleResultRewardX2Tab_Total::Fill(float exp, float money, float gold, float keys, float scur, float koef) {
  // Multiplied before rounding, so the new value can be more than twice the old one as written:
  // 10.6 gives +21 beside 10. The call names the base class because this Fill hides the one there.
  BattleResultRewardX2Tab::Fill(exp * koef, money * koef, gold * koef, keys * koef, scur * koef);
  FillOldValue(*_xpLabelOld, exp);
  FillOldValue(*_vcurLabelOld, money);
  FillOldValue(*_rcurLabelOld, gold);
  FillOldValue(*_pcurLabelOld, keys);
  FillOldValue(*_scurLabelOld, scur);
}

void BattleResultRewardX2Tab_Total::FillOldValue(engine::Label& label, float value) {
  // The tags are markup for the strike-through, so the label has to interpret them instead of
  // printing them.
  label.SetText(Format("[s]{0}[/s]", Vexil::Utils::GetMoneyFormattedStr(Whole(value))));
}

// ---- with and without premium

void PremiumStateController::ChangePremiumState(bool state) {
  // The column that applies gets full opacity and the other inactiveAlpha; the two state objects
  // switch in step, so exactly one of them is active.
  _premiumWidget->SetAlpha(state ? 1 : inactiveAlpha);
  _nonPremiumWidget->SetAlpha(state ? inactiveAlpha : 1);
  _premiumState->SetActive(state);
  _nonPremiumState->SetActive(!state);
}

// Money comes before experience, and in each pair the amount without premium comes first. All four
// are ints, so swapped arguments would compile unnoticed. Every label in a list gets the same
// number.
void PremiumStateController::SetData(int noPremMoney, int premMoney, int noPremExp, int premExp) {
  const auto write = [](const Labels& labels, int amount) {
    for (const auto& label : labels) {
      label->SetText(std::to_string(amount));
    }
  };
  write(_noPremiumMoneyLabels, noPremMoney);
  write(_premMoneyLabels, premMoney);
  write(_noPremExpLabels, noPremExp);
  write(_premExpLabels, premExp);
}

}  // namespace GameUI::Popups
