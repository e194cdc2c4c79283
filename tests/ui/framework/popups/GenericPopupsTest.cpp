/*
 * Drives the ready-made popups through the popup manager as a player would: tapping buttons,
 * reading texts, letting time run out. A listener attached right after opening reports the closing
 * as "name:result", and taking those reports empties the list, so a check sees just what came
 * since the last one. Timeouts are checked from both sides, silent shortly before and closed
 * shortly after.
 */
#include "engine/assets/Template.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Touch.h"
#include "tests/support/Templates.h"
#include "tests/ui/framework/popups/PopupTest.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/InfoPopup.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/popups/WaitingPopup.h"

namespace GameUI::Popups {

using engine::Ref;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class GenericPopupsTest : public PopupTest {
 protected:
  static void Tap(const Ref<engine::Object>& object) {
    test::Click(*object);
    Run();
  }
  // Reads what the label prints, not the text it was given.
  static std::string TextOf(const PopupInfo& popup, std::string_view path) {
    return test::Below(popup.Owner(), path)->Get<engine::Label>()->PrintedText();
  }
};

TEST_F(GenericPopupsTest, EveryButtonGivesItsResult) {
  const struct {
    PopupType Type;
    const char* Button;
    const char* Result;
  } cases[] = {
      {PopupType::GameErrorPopup, "Ok", "IS_CLOSED_BY_USER_OR_TIMOUT"},
      {PopupType::GameErrorPopup, "Close", "IS_CLOSED_BY_USER_OR_TIMOUT"},
      {PopupType::InfoPopup, "Yes", "YES_BTN_CLICKED"},
      {PopupType::InfoPopup, "Close", "CLOE_BTN_CLICKED"},
      {PopupType::PromptPopup, "Yes", "YES_BTN_CLICKED"},
      {PopupType::PromptPopup, "No", "NO_BTN_CLICKED"},
      {PopupType::PromptPopup, "Close", "CLOE_BTN_CLICKED"},
      {PopupType::PurchaseConfirmationPopup, "Buy", "ON_BUY_BTN_CLICKED"},
      {PopupType::PurchaseConfirmationPopup, "Cancel", "None"},
  };
  // The button's name doubles as the listener's name, so the first case has to report
  // "Ok:IS_CLOSED_BY_USER_OR_TIMOUT". Results are compared letter for letter.
  for (const auto& [type, button, result] : cases) {
    const Ref<PopupInfo> popup = Manager().ShowPopup(type);
    ASSERT_TRUE(popup) << NameOf(type);
    Listen(popup, button);
    RunSeconds(0.4f);  // one that comes unasked hears no tap before he can have read it
    Tap(test::Below(popup->Owner(), button));
    EXPECT_THAT(TakeHeard(), ElementsAre(std::string(button) + ":" + result)) << NameOf(type);
  }
  ExpectFree();
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(GenericPopupsTest, AButtonKeepsItsPlateAndLettersWhileItIsHeld) {
  const Ref<PromptPopup> prompt = Manager().ShowPopup<PromptPopup>(PopupType::PromptPopup);
  const Ref<engine::Object> yes = test::Below(prompt->Owner(), "Yes");
  // Looks the colour up anew at each call, so it can be compared before and after a change.
  const auto letters = [&yes] { return yes->GetInDescendants<engine::Label>()->Colour(); };
  const engine::Colour dark = letters();
  EXPECT_LT(dark.g, 0.1f) << "nobody has chosen a plate";
  prompt->SetMainBtn(false);
  // Pressed first, then released. The 0.3 seconds give a button's own colour change time to show,
  // which would spoil the plate's white letters.
  for (const bool isHeld : {true, false}) {
    yes->Get<engine::Button>()->OnPressed(isHeld);
    RunSeconds(0.3f);
    EXPECT_EQ(yes->Get<engine::SpriteWidget>()->SpriteName(), "BtnGreyWhiteFrameContracts") << isHeld;
    EXPECT_EQ(letters(), engine::Colour::White()) << isHeld;
  }
  prompt->SetMainBtn(true);
  EXPECT_EQ(letters(), dark);
}

TEST_F(GenericPopupsTest, TextsStandForThemselvesAndTermsFollowTheLanguage) {
  const Ref<PromptPopup> prompt = Manager().ShowPopup<PromptPopup>(PopupType::PromptPopup);
  prompt->FillWithLocalization("Popups/titleAttention", "Popups/txtNotEnoughVCur");
  prompt->FillButtonsWithText("Yes!", "No!");
  engine::Localisation::SetLanguage("Russian");
  // No frame has run since the language changed, so the term has to be translated again at once.
  EXPECT_EQ(TextOf(*prompt, "Title"), "ВНИМАНИЕ");
  EXPECT_EQ(TextOf(*prompt, "Yes/Caption"), "Yes!");

  const Ref<GameErrorPopup> error = Manager().ShowErrorPopup();
  error->FilltWithText("Title", "Text", false);
  // Plain text set before wins over the terms for title and text. The button had no text of its
  // own, so it takes its term and reads "Cancel" in English.
  error->FillWithLocalization("Popups/titleAttention", "Popups/btnBuy", "Gui/btnCancel", false);
  error->DisableForceUpperCaseModifying();
  engine::Localisation::SetLanguage("English");
  Run();
  EXPECT_EQ(TextOf(*error, "Title"), "Title");
  EXPECT_EQ(TextOf(*error, "Text"), "Text");
  EXPECT_EQ(TextOf(*error, "Ok/Caption"), "Cancel");
}

TEST_F(GenericPopupsTest, AnErrorCountsItsTimeOnlyWhileItIsShown) {
  const Ref<GameErrorPopup> first = Manager().ShowErrorPopup();
  first->FilltWithText("1", "", true);
  Listen(first, "first");
  RunSeconds(4);
  const Ref<GameErrorPopup> second = Manager().ShowErrorPopup();
  second->FilltWithText("2", "", true);
  Listen(second, "second");
  // The second closes after about 5 seconds, and the first comes back to the top with its count
  // started afresh. It had been shown for 4 seconds already, yet it stays open for the next 4.8
  // and goes within the 0.4 after that. Had the count gone on from 4, it would have closed after
  // one more second.
  RunSeconds(5.1f);
  EXPECT_THAT(TakeHeard(), ElementsAre("second:IS_CLOSED_BY_USER_OR_TIMOUT"));
  RunSeconds(4.8f);
  EXPECT_THAT(TakeHeard(), IsEmpty());
  RunSeconds(0.4f);
  EXPECT_THAT(TakeHeard(), ElementsAre("first:IS_CLOSED_BY_USER_OR_TIMOUT"));
}

TEST_F(GenericPopupsTest, AWaitEndsWithItsConditionItsTimeOrTheNextWait) {
  bool isBusy = true;
  int asked = 0;
  const auto busy = [&] {
    ++asked;
    return isBusy;
  };
  const Ref<WaitingPopup> first = WaitingPopup::ShowPopupWhile(busy, 300);
  // The result is set beforehand, so the report shows that the first wait was closed by the
  // second, before any frame has run.
  first->SetCloseResultInfo("replaced");
  Listen(first, "first");
  const Ref<WaitingPopup> second = WaitingPopup::ShowPopupWhile(busy, 300);
  EXPECT_THAT(TakeHeard(), ElementsAre("first:replaced"));
  Listen(second, "second");
  isBusy = false;
  Run();
  EXPECT_THAT(TakeHeard(), ElementsAre("second:None"));
  EXPECT_FALSE(WaitingPopup::ShowPopupWhile(busy, 300));  // closed before it is returned
  ExpectFree();

  // Covered, it neither asks nor counts.
  isBusy = true;
  const Ref<WaitingPopup> third = WaitingPopup::ShowPopupWhile(busy, 1);
  Listen(third, "third");
  RunSeconds(0.5f);
  const Ref<PopupInfo> cover = Manager().ShowErrorPopup();
  // Counting starts again here, so one question asked under the cover would show.
  asked = 0;
  RunSeconds(5);
  EXPECT_EQ(asked, 0);
  cover->Destroy();
  // Unlike the error's, this count goes on where it stopped: 0.5 seconds before the cover and 0.4
  // now make 0.9 of the 1 allowed. The next 0.2 take it past the limit, although the condition
  // still holds.
  RunSeconds(0.4f);
  EXPECT_THAT(TakeHeard(), IsEmpty());
  RunSeconds(0.2f);
  EXPECT_THAT(TakeHeard(), ElementsAre("third:None"));

  // A scene change ends it for good.
  WaitingPopup::ShowPopupWhile(busy, 300);
  engine::Scenes::Load("Battle");
  Run(2);
  asked = 0;
  // Opened without a condition. Had the old one survived the scene change, these frames would ask
  // it again.
  Manager().ShowPopup(PopupType::WaitingPopup);
  Run(3);
  EXPECT_EQ(asked, 0);
  EXPECT_TRUE(Manager().IsAnyPopupOpen());
}

}  // namespace

}  // namespace GameUI::Popups
