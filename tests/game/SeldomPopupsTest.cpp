/*
 * Puts popups on screen by asking PopupManager for them directly and checks their texts and
 * pictures in both languages, then plays a first start through its two consent questions. In the
 * popup test every show is followed by a Look, which reads the current popup of low priority and
 * destroys it. That order matters, because the next Look expects its own popup to be the current
 * one.
 */
#include "client/Setup.h"
#include "economy/ShopManager.h"
#include "engine/scenes/Scenes.h"
#include "tests/support/GameTest.h"
#include "ui/framework/popups/InfoPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/shop/BuyConsumableJexItemPopup.h"

namespace {

using namespace GameUI;

class SeldomPopupsTest : public test::GameTest {
 protected:
  // Whatever is missing in either language is a complaint, which fails the test.
  void Look(PopupType type) {
    // The null check comes before the type is read. A failed ASSERT leaves this method but not the
    // test, so the popup then stays undestroyed.
    const engine::Ref<PopupInfo> popup = Manager().GetCurrentPopup(PopupPriority::Low);
    ASSERT_TRUE(popup && popup->CurrentType() == type) << NameOf(type);
    LookInBothLanguages(NameOf(type));
    popup->Destroy();
  }
  static PopupManager& Manager() { return *PopupManager::Instance(); }
};

TEST_F(SeldomPopupsTest, ThoseThatNoOtherPlayedTestMeetsHaveAllTheirTextsAndPictures) {
  Launch();
  Manager().ShowConnectSwitchAccountPopup("Ann", 7, nullptr, {});
  Look(PopupType::ConnectSwitchAccountPopup);
  Manager().ShowDisconnectAccountPopup(nullptr);
  Look(PopupType::DisconnectAccountPopup);
  Manager()
      .ShowPopup<Popups::BuyConsumableJexItemPopup>(PopupType::BuyConsumableJexItemPopup)
      ->Fill(*ShopManager::Instance().Grenades().front());
  Look(PopupType::BuyConsumableJexItemPopup);
  Manager()
      .ShowPopup<Popups::InfoPopup>(PopupType::InfoPopup)
      ->FillWithLocalization("Popups/titleAttention", "Profile/txtNotLoaded");
  Look(PopupType::InfoPopup);
  Popups::WaitingPopup::ShowPopupWhile([] { return true; }, 300);
  Look(PopupType::WaitingPopup);
  for (const PopupType type : {PopupType::UpdateGamePopup, PopupType::LogInIOSPopup, PopupType::LeaveBattlePopup}) {
    Manager().ShowPopup(type);
    Look(type);
  }
}

TEST_F(SeldomPopupsTest, TheFirstStartAsksForBothConsents) {
  engine::Scenes::Load(client::FIRST_SCENE);
  Player.WaitFor("Terms/Agree");
  LookInBothLanguages("Terms");
  // The second tap of somebody in a hurry falls on the next question's "Yes".
  const engine::Vec2 agree = client::Sight::Locate("Terms/Agree").value() + engine::Vec2(50, 0);
  // Both taps use the place worked out beforehand, as the button may be gone after the first.
  // Waiting for "Adverts/No" afterwards shows that the second tap did not answer the advert
  // question.
  for (int tap = 0; tap < 2; ++tap) {
    Player.Tap(Format("{0},{1}", agree.x, agree.y));
  }
  Player.WaitFor("Adverts/No");
  LookInBothLanguages("Adverts");
  Player.Tap("Adverts/No");
  Player.WaitForScene("Menu");
}

}  // namespace
