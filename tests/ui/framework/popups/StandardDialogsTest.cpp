/*
 * Tests the ready-made questions and warnings that the popup manager puts together: lack of money,
 * purchases, upgrades, account switches and clan exclusion. Answers to the purchase questions are
 * collected as true or false in a list that is emptied when read, so a test sees both the answer
 * and how often it was given. The tests also cover questions that are answered without a popup,
 * and the wording, in all languages.
 */
#include "boot/SwitchAccountPopups.h"
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/JexItem.h"
#include "data/json/Catalogue.h"
#include "economy/BaseUpgrade.h"
#include "economy/ShopManager.h"
#include "engine/ui/Label.h"
#include "social/clans/Clan.h"
#include "tests/support/Templates.h"
#include "tests/ui/framework/popups/PopupTest.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/bank/ShopWindow.h"

namespace GameUI {

using engine::Ref;
using Popups::PromptPopup;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Rifle : JexItem {
  Rifle() { SetTerms("Rifle", "", ""); }
};

// Reports nothing as bought and no other level, so in the tests the outcome depends on the
// blueprints and the item alone.
struct Upgrade : BaseUpgrade {
  using BaseUpgrade::BaseUpgrade;
  bool IsAnyLevelAlreadyBought() const override { return false; }
  bool IsAnyUpLevelAlreadyBought() const override { return false; }
  const BaseUpgrade* GetLastBuyedLevel() const override { return nullptr; }
  const BaseUpgrade* GetLastLevel() const override { return nullptr; }
};

class StandardDialogsTest : public PopupTest {
 protected:
  std::function<void(bool)> Answer() {
    return [this](bool isAgreed) { _answers.push_back(isAgreed); };
  }
  std::vector<bool> TakeAnswers() { return std::exchange(_answers, {}); }
  // The questions open in the lowest layer. Warnings such as MISSING_MONEY are looked for in the
  // critical one.
  static Ref<PopupInfo> Top(PopupPriority layer = PopupPriority::Low) { return Manager().GetCurrentPopup(layer); }
  static std::string TextOf(const Ref<PopupInfo>& popup, std::string_view path) {
    return test::Below(popup->Owner(), path)->Get<engine::Label>()->Text();
  }

 private:
  std::vector<bool> _answers;
};

TEST_F(StandardDialogsTest, ShortOfMoneyAsksInTheWordsOfTheCurrency) {
  const struct {
    ShopCost::Currency Currency;
    const char* Text;
  } cases[] = {{ShopCost::Currency::VCur, "You don't have enough credits."},
               {ShopCost::Currency::PVPCur, "You don't have enough keys."},
               {ShopCost::Currency::BCur, "Error! Unknown currency!"}};
  for (const auto& [currency, text] : cases) {
    const Ref<PromptPopup> popup = Manager().ShowNoMoneyPopup(currency, false, Answer());
    EXPECT_EQ(TextOf(popup, "Text"), text);
    popup->OnYesBtnClicked();
    Manager().ShowNoMoneyPopup(currency, false, Answer())->OnCloseBtnClicked();
    EXPECT_THAT(TakeAnswers(), ElementsAre(true, false));
  }
}

TEST_F(StandardDialogsTest, WhoWantsMoneyIsLedToTheShop) {
  engine::Scenes::Load("Menu");
  RunSeconds(2);
  // Declined first, to show that the popup alone doesn't lead to the shop.
  Manager().ShowNoMoneyPopup(ShopCost::Currency::RCur, false)->OnNoBtnClicked();
  RunSeconds(2);
  EXPECT_NE(WindowsManager::Instance()->ActiveWindow()->Type(), WindowType::Shop);
  // Without a handler the popup itself opens the shop: RCur leads to the gold tab, VCur to the
  // credits tab. The second round starts with the shop already open, so the tab has to change
  // there.
  for (int i = 0; i < 2; ++i) {
    Manager().ShowNoMoneyPopup(i == 0 ? ShopCost::Currency::RCur : ShopCost::Currency::VCur, false)->OnYesBtnClicked();
    RunSeconds(2);
    const Ref<ShopWindow> shop = WindowsManager::Instance()->ActiveWindow().Cast<ShopWindow>();
    EXPECT_EQ(static_cast<bool>(shop->ActiveTab().As<Shop::GoldTab>()), i == 0);
    EXPECT_EQ(static_cast<bool>(shop->ActiveTab().As<Shop::CreditsTab>()), i == 1);
  }
}

TEST_F(StandardDialogsTest, OnlyGoldIsAskedAbout) {
  // The cost names 5 credits and 7 gold. The credits decide, so the answer is yes at once and no
  // popup opens.
  Manager().ShowPurchaseConfirmationPopup("Item", ShopCost(5, 7), Answer());  // credits count first
  EXPECT_THAT(TakeAnswers(), ElementsAre(true));
  EXPECT_FALSE(Manager().IsAnyPopupOpen());

  Manager().ShowPurchaseConfirmationPopup("Hawk", ShopCost(0, 1250), ItemRarityType::Rare, true, Answer());
  // The rarity gives the name its colour tag, and the flag after it chooses the wording for an
  // upgrade.
  EXPECT_EQ(TextOf(Top(), "Text"), "Do you want to upgrade to [CF57FFFF]Hawk[-]?");
  EXPECT_EQ(TextOf(Top(), "Buy/Price"), "1 250");
  // Closes with the result of the Buy button, which stands for a tap on it.
  Top()->Destroy("ON_BUY_BTN_CLICKED");
  Manager().ShowPurchaseConfirmationPopup("Hawk", ShopCost(0, 1250), Answer());
  // The scene change closes the open question, and that counts as a no.
  engine::Scenes::Load("Battle");
  Run(2);
  EXPECT_THAT(TakeAnswers(), ElementsAre(true, false));

  // Without a cost there is nothing to ask. A critical warning opens and the handler isn't called.
  Manager().ShowPurchaseConfirmationPopup("Item", std::nullopt, Answer());
  EXPECT_EQ(TextOf(Top(PopupPriority::Critical), "Text"), "MISSING_MONEY");
  EXPECT_THAT(TakeAnswers(), IsEmpty());
}

TEST_F(StandardDialogsTest, AnUpgradeNeedsItsBlueprintsAndAnItem) {
  GameLogic::JSON::JSON_Blueprint json;
  // The same number as step.bid below, which is how the upgrade finds this blueprint in the shop.
  json.i = 3;
  const std::shared_ptr<Blueprint> blueprint = Blueprint::Create(json);
  ShopManager::Instance().Blueprint().emplace(blueprint->ID(), blueprint);

  GameLogic::JSON::JSON_Upgrades::JSON_BaseUpgrade step;
  step.bid = 3;
  step.bcn = 2;
  step.sc = GameLogic::JSON::JSON_ShopCost();
  step.sc->tPr = 10;
  const Upgrade upgrade(step, nullptr, std::make_shared<Rifle>());
  // The step needs 2 blueprints and no count has been set yet, so the answer is no right away.
  // With the count at 2 the question opens.
  Manager().ShowUpgradePurchaseConfirmationPopup(upgrade, Answer());
  EXPECT_THAT(TakeAnswers(), ElementsAre(false));
  blueprint->SetCurrentCount(2);
  Manager().ShowUpgradePurchaseConfirmationPopup(upgrade, Answer());
  EXPECT_THAT(TextOf(Top(), "Text"), testing::HasSubstr("Rifle"));
  Top()->Destroy();
  // The blueprints suffice now, but there is no item to name. This gives the second no; the first
  // came from destroying the popup above.
  Manager().ShowUpgradePurchaseConfirmationPopup(Upgrade(step, nullptr, nullptr), Answer());
  EXPECT_THAT(TakeAnswers(), ElementsAre(false, false));
}

TEST_F(StandardDialogsTest, WithoutTemplatesTheAnswerIsNo) {
  // The manager was created by the fixture while its own templates could still be found. From here
  // on popups can't be opened, and waiting callers have to get their no at once.
  engine::Assets::SetRoots({Folder() + "content"});
  EXPECT_FALSE(Manager().ShowNoMoneyPopup(ShopCost::Currency::VCur, false, Answer()));
  Manager().ShowPurchaseConfirmationPopup("Hawk", ShopCost(0, 1250), Answer());
  EXPECT_THAT(TakeAnswers(), ElementsAre(false, false));
  EXPECT_FALSE(Manager().ShowErrorPopup());
  bool isCalled = false;
  // An empty parameter is the no of this dialog.
  Manager().ShowConnectSwitchAccountPopup("A", 1, [&](const std::any& param) { isCalled = !param.has_value(); }, 5);
  EXPECT_TRUE(isCalled);
  ExpectFree();
}

TEST_F(StandardDialogsTest, AccountsAreSwitchedOnceAtTheEndOfTheFrame) {
  std::vector<int> answers;
  const auto hear = [&answers](const std::any& param) { answers.push_back(param.has_value() ? 1 : 0); };
  for (const bool isAgreed : {true, false}) {
    Manager().ShowConnectSwitchAccountPopup("Maverick", 27, hear, 5);
    EXPECT_THAT(TextOf(Top(), "Text"), testing::StartsWith("Maverick, level 27, "));
    const auto popup = Top().As<Popups::ConnectSwitchAccountPopup>();
    isAgreed ? popup->OnConnectClicked() : popup->OnCloseClicked();
    // A second click, after either button, mustn't add another answer or change the first one.
    popup->OnConnectClicked();
    // In both rounds nothing new has arrived yet. The 1 in the second round is the answer left
    // from the first.
    EXPECT_TRUE(answers.size() == (isAgreed ? 0u : 1u));
    Run(2);
  }
  EXPECT_THAT(answers, ElementsAre(1, 0));
  ExpectFree();

  for (const bool isAgreed : {true, false}) {
    Manager().ShowDisconnectAccountPopup([&answers] { answers.push_back(2); });
    const auto popup = Top().As<Popups::DisconnectSwitchAccountPopup>();
    isAgreed ? popup->OnConnectClicked() : popup->OnCloseClicked();
    Run(2);
  }
  // Of the two disconnect dialogs only the accepted one calls back, which adds a single 2.
  EXPECT_THAT(answers, ElementsAre(1, 0, 2));
  ExpectFree();
}

TEST_F(StandardDialogsTest, EveryTextFitsInEveryLanguage) {
  for (const std::string& language : engine::Localisation::Languages()) {
    engine::Localisation::SetLanguage(language);
    GameLogic::JSON::JSON_Clan json;
    json.n = "Northern Wolves";
    const ClansLogic::Clan clan(json);
    // The handlers are null here and the popups are destroyed further down, so closing has to cope
    // without a handler.
    Manager().ShowNoMoneyPopup(ShopCost::Currency::RCur, false, nullptr);
    Manager().ShowPurchaseConfirmationPopup("Night Hawk", ShopCost(0, 12500), ItemRarityType::Rare, true, nullptr);
    Manager().ShowConnectSwitchAccountPopup("AVeryLongPlayerName", 100, nullptr, {});
    Manager().ShowDisconnectAccountPopup(nullptr);
    Manager().ShowExcludedFromClanWarningPopup(&clan);
    Run(2);
    // The critical layer is emptied first because it hides the low one. After that each low popup
    // is the shown one when its labels are checked.
    for (const PopupPriority layer : {PopupPriority::Critical, PopupPriority::Low}) {
      while (const Ref<PopupInfo> popup = Top(layer)) {
        for (const Ref<engine::Label>& label : popup->GetAllInDescendants<engine::Label>(true)) {
          // A smaller printed size would mean that the text had to be shrunk to fit.
          EXPECT_EQ(label->PrintedFontSize(), label->FontSize()) << label->Text();
          // A label whose text is itself a term would be showing an untranslated key.
          EXPECT_FALSE(label->Text().empty() || engine::Localisation::HasTerm(label->Text())) << popup->ToText();
        }
        popup->Destroy();
      }
    }
  }
}

TEST_F(StandardDialogsTest, AClanTellsWhomItExcluded) {
  GameLogic::JSON::JSON_Clan json;
  json.n = "[FF0000]Wolves";
  const ClansLogic::Clan clan(json);
  Manager().ShowExcludedFromClanWarningPopup(&clan);
  const Ref<PopupInfo> popup = Top(PopupPriority::Critical);
  // The tag in the clan's name stays in the printed text, which is in capitals throughout.
  EXPECT_EQ(test::Below(popup->Owner(), "Text")->Get<engine::Label>()->PrintedText(),
            "YOU ARE NO LONGER A MEMBER OF [FF0000]WOLVES.");
  // Without a clan the warning still opens and carries an error text instead of a name.
  Manager().ShowExcludedFromClanWarningPopup(nullptr);
  EXPECT_THAT(TextOf(Top(PopupPriority::Critical), "Text"), testing::HasSubstr("CLAN_IS_NULL_ERROR"));
}

}  // namespace

}  // namespace GameUI
