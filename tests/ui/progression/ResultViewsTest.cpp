/*
 * Checks views of battle results by building them from JSON templates, filling them and reading
 * back their labels. Make stores a template as an asset, loads and clones it, and returns the view
 * found inside the clone. TextsOf then lists the texts of the labels that are shown, in tree
 * order, which the tests compare with the expected ones.
 */
#include "client/Setup.h"
#include "engine/assets/Assets.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/Grid.h"
#include "tests/support/Support.h"
#include "ui/progression/battle_results/BattleResultsTabs.h"
#include "ui/progression/battle_results/MedalRewardViews.h"

namespace {

using namespace GameUI::Popups;
using engine::Ref;
using testing::ElementsAre;
using enum GameLogic::Reward::RewardType;

class ResultViewsTest : public test::EngineTest {
 protected:
  ResultViewsTest() {
    client::SetUp("content");
    engine::App::SetLanguage("English", "en_US");
    // The reload comes after the language is chosen, as the names expected below, such as "Place
    // 1", are English.
    engine::Localisation::Reload();
  }

  template <class View>
  Ref<View> Make(const std::string& text) {
    WriteAsset("Gui/View.template", text);
    return engine::Clone(engine::Assets::Load<engine::Object>("Gui/View"))->GetInDescendants<View>(true);
  }
  static std::vector<std::string> TextsOf(const engine::Component& view) {
    std::vector<std::string> texts;
    for (const Ref<engine::Label>& label : view.GetAllInDescendants<engine::Label>()) {
      texts.push_back(label->Text());
    }
    return texts;
  }
};

TEST_F(ResultViewsTest, TheBillHasPlacesFirstThenWhatBroughtMostAndNoEmptyAmounts) {
  const auto bill = Make<BattleResultsMedalsRewardsPanel>(R"({"template": "Gui/Prefabs/Popups/BattleResultsPopup",
    "@Rewards": {"active": true}})");
  const auto lines = [&bill] {
    std::vector<std::vector<std::string>> texts;
    for (const auto& line : bill->GetAllInDescendants<BattleResultsMedalRewardItemView>()) {
      texts.push_back(TextsOf(*line));
    }
    return texts;
  };
  // The last number is how often the medal was earned: 10 twice gives "20" and ": 2". The place
  // leads with only 5, then 30 goes before 20. Zero amounts get no label, and 12.7 is cut to "12",
  // not rounded.
  bill->Fill({{KillX2, 10, 0, 0, 0, 0, 2}, {End1stDM, 5, 0, 0, 0, 0, 1}, {KillFirstBlood, 30, 12.7f, 0, 0, 0, 1}});
  using testing::_;
  using testing::UnorderedElementsAre;
  EXPECT_THAT(lines(),
              ElementsAre(UnorderedElementsAre("Place 1", "5"), UnorderedElementsAre("First blood", "", "30", "12"),
                          UnorderedElementsAre(_, ": 2", "20")));
  bill->Fill({});
  EXPECT_THAT(lines(), ElementsAre());
}

TEST_F(ResultViewsTest, APanelOfMedalsIsHiddenWithoutAny) {
  const auto panel = Make<BattleResultsMedalPanel>(R"({"size": [600, 100],
    "class": "GameUI.Popups.BattleResultsMedalPanel", "children": [
    {"part": "RowList", "cellWidth": 100, "field": "_grid _scrollView _scrollViewPanel", "children": [
      {"part": "Card", "class": "GameUI.Popups.BattleResultsPopupMedalItem", "size": "fill", "children": [
        {"part": "Icon", "field": "_icon"}, {"part": "Label", "field": "_nameLocLabel"}]}]}]})");
  // Here the medals keep the order given, with no place moved to the front, and the count of 3
  // isn't shown.
  panel->Fill({{KillFirstBlood, 1, 0, 0, 0, 0, 1}, {End1stDM, 1, 0, 0, 0, 0, 3}});
  EXPECT_THAT(TextsOf(*panel), ElementsAre("First blood", "Place 1"));
  panel->Fill({});
  EXPECT_FALSE(panel->Owner().ActiveSelf());
}

TEST_F(ResultViewsTest, TheColumnThatDoesNotHoldIsDimmed) {
  const auto view = Make<PremiumStateController>(R"({"class": "GameUI.Popups.PremiumStateController", "children": [
    {"part": "Label", "field": "_nonPremiumWidget _noPremiumMoneyLabels"}, {"part": "Label", "field": "_noPremExpLabels"},
    {"part": "Label", "field": "_premiumWidget _premMoneyLabels"}, {"part": "Label", "field": "_premExpLabels"},
    {"part": "Label", "text": "without", "field": "_nonPremiumState"},
    {"part": "Label", "text": "with", "field": "_premiumState"}]})");
  // The arguments are money without and with premium, then experience likewise, while the labels
  // go column by column: 10, 3, 20, 6.
  view->SetData(10, 20, 3, 6);
  view->ChangePremiumState(true);
  EXPECT_THAT(TextsOf(*view), ElementsAre("10", "3", "20", "6", "with"));
  // The indices follow the template: 0 is the money without premium and 2 the money with it.
  const auto labels = view->GetAllInDescendants<engine::Label>();
  EXPECT_LT(labels[0]->Alpha(), labels[2]->Alpha());
}

}  // namespace
