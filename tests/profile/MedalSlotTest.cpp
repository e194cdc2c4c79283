/*
 * Checks a pair of medal slots that remembers the IDs it is given and shows the medals once the
 * inventory has loaded. A change goes out as a web request and then as an operation that the log
 * shows. The fixture makes the player own every medal, so a test about ownership has to take one
 * away.
 */
#include "profile/MedalSlot.h"

#include "data/catalogue/Cards.h"
#include "data/json/BaseLists.h"
#include "profile/Inventory.h"
#include "tests/network/web/WebTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class MedalSlotTest : public test::WebTest {
 protected:
  using Slot = MedalSlot::Slot;
  MedalSlotTest() {
    std::vector<GameLogic::JSON::JSON_Medal> records(4);
    for (int i = 0; i < 4; ++i) {
      // Gives the IDs -1, 0, 2 and 3. The first two are the default medals of the first and the
      // second place.
      records[static_cast<std::size_t>(i)].i = i == 0 ? -1 : i == 1 ? 0 : i;
    }
    MedalsList::Instance().Init(records);
    Inventory::Instance().Medals() = {Medal(2), Medal(3)};
    for (const std::shared_ptr<::Medal>& medal : MedalsList::Instance().Medals()) {
      medal->SetBuyed(true);
    }
  }
  static std::shared_ptr<::Medal> Medal(int id) { return Inventory::FindItemByID(MedalsList::Instance().Medals(), id); }
  std::vector<int> Shown() const { return {_slot[Slot::First]->ItemID(), _slot[Slot::Second]->ItemID()}; }

  LocalMedalSlot _slot;
};

TEST_F(MedalSlotTest, ChangesGoToTheServer) {
  _slot.Init(2, 0);
  EXPECT_THAT(Shown(), ElementsAre(-1, 0));  // the inventory hasn't loaded
  Inventory::OnLoad();
  EXPECT_THAT(Shown(), ElementsAre(2, 0));

  EXPECT_FALSE(_slot.SetMedals(Medal(2), nullptr));
  EXPECT_TRUE(Ajax::Complete());
  Answer("pr/smed/", R"({"result":true,"gmreq":"signed"})");
  EXPECT_TRUE(_slot.SetMedals(Medal(-1), Medal(3)));
  EXPECT_THAT(Shown(), ElementsAre(-1, 3));
  ASSERT_TRUE(Await(&Ajax::Complete));
  // The default medal -1 of the first place is sent as 0.
  EXPECT_EQ(Asked("pr/smed/&mid1=0&mid2=3"), 1u);
  EXPECT_TRUE(Contains(TakeLog(), "OperationRequest 118"));

  // Nobody wears what he doesn't own.
  Medal(2)->SetBuyed(false);
  EXPECT_FALSE(_slot.SetMedals(Medal(2), Medal(3)));
}

TEST_F(MedalSlotTest, ADefaultMedalIsSetWhileItsPlaceIsEmpty) {
  _slot.Init(0, 3);
  Inventory::OnLoad();
  EXPECT_TRUE(_slot.IsSetToAnySlot(*Medal(-1)));
  EXPECT_TRUE(_slot.IsSetToAnySlot(*Medal(3)));
  // The second place holds 3, so its default 0 isn't set, while the empty first place counts as
  // wearing -1.
  EXPECT_FALSE(_slot.IsSetToAnySlot(*Medal(0)));
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  EXPECT_EQ(_slot[Slot::None], Medal(0));
  EXPECT_THAT(TakeErrors(), ElementsAre("[BaseSlot<Medal>.this_get] Have no slot '0'!"));
}

TEST_F(MedalSlotTest, CanBeFilledAgain) {
  _slot.Init(2, 3);
  _slot.Init(3, 0);
  Inventory::OnLoad();
  // The second Init replaces the first one, even before the inventory loads, and adds no slots.
  EXPECT_EQ(_slot.SlotsCount(), 2);
  EXPECT_THAT(Shown(), ElementsAre(3, 0));
}

}  // namespace
