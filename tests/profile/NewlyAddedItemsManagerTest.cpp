/*
 * Checks the marks on items that the player has received but not yet looked at, and the counts
 * drawn from them. Adding an item marks it, inspecting it removes the mark, and the weapon helper
 * groups marked weapons and parts by slot and type. A part counts through the weapons that it
 * fits, so weapons are entered in the shop before parts are added.
 */
#include "profile/NewlyAddedItemsManager.h"

#include "data/catalogue/Cards.h"
#include "data/json/BaseLists.h"
#include "data/json/Catalogue.h"
#include "economy/ShopManager.h"
#include "tests/support/Support.h"

namespace {

using Manager = NewlyAddedItemsManager;
using testing::ElementsAre;
using testing::HasSubstr;

class NewlyAddedItemsManagerTest : public test::EngineTest {
 protected:
  static std::shared_ptr<Weapon> AddWeapon(int id, int slot, int type) {
    GameLogic::JSON::JSON_Weapon json;
    json.w_id = id;
    json.ws = slot;
    json.wt = type;
    // Parts name their weapons by ID, so the weapon has to be in the shop to be found.
    return ShopManager::Instance().Weapons().emplace_back(std::make_shared<Weapon>(json));
  }
  static std::shared_ptr<WeaponPart> MakePart(int id, WeaponPart::Type type, std::vector<std::string> weapons) {
    GameLogic::JSON::JSON_WeaponPart json;
    json.id = id;
    json.wpt = static_cast<decltype(json.wpt)>(type);
    json.wids = std::move(weapons);
    return std::make_shared<WeaponPart>(json);
  }
};

TEST_F(NewlyAddedItemsManagerTest, AnItemIsMarkedOnceUntilThePlayerLooksAtIt) {
  const auto card = std::make_shared<Card>(GameLogic::JSON::JSON_Card());
  // Inspecting an item that was never marked must do no harm; neither must adding it twice or
  // adding null below.
  Manager::OnNewItemInspected(card);
  Manager::OnNewItemAdded(card);
  Manager::OnNewItemAdded(card);
  Manager::OnNewItemAdded(nullptr);
  EXPECT_TRUE(card->IsNewlyAdded());
  EXPECT_EQ(Manager::GetNewItemsCount({JexItemType::CARD, JexItemType::WEAR}), 1);
  Manager::OnNewItemInspected(Manager::GetNewItemsOfType(JexItemType::CARD).front());
  EXPECT_FALSE(card->IsNewlyAdded());
  EXPECT_EQ(Manager::GetNewItemsCount(JexItemType::CARD), 0);
}

TEST_F(NewlyAddedItemsManagerTest, PartsCountForTheWeaponsThatTheyFit) {
  const auto rifle = AddWeapon(1, 1, 4);
  const auto carbine = AddWeapon(2, 1, 4);
  const auto knife = AddWeapon(3, 3, 1);
  const auto optic = MakePart(10, WeaponPart::Type::OPTIC, {"1", "2"});
  Manager::OnNewItemAdded(optic);  // the player owns no weapon for it
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ID=10")));
  EXPECT_FALSE(optic->IsNewlyAdded());

  rifle->SetBuyed(true);
  Manager::OnNewItemAdded(optic);  // marks the rifle too
  Manager::OnNewItemAdded(carbine);
  Manager::OnNewItemAdded(knife);
  int main = 0;
  int sidearm = 0;
  int third = 0;
  using Helper = Manager::WeaponHelper;
  Helper::GetNewWeaponsCountByItsSlots(main, sidearm, third);
  // The rifle, marked through its optic, and the carbine make 2 in the first slot; the knife is
  // the 1 in the third.
  EXPECT_THAT((std::vector{main, sidearm, third}), ElementsAre(2, 0, 1));
  Helper::GetNewWeaponsPartsCountByItsSlots(main, sidearm);
  // One optic gives 2, once for each weapon it fits. The variables are overwritten, not added to,
  // or main would be 4.
  EXPECT_THAT((std::vector{main, sidearm}), ElementsAre(2, 0));
  EXPECT_EQ(Helper::GetCountWeaponsAndWeaponParts(rifle->WeaponType()), 3);
  EXPECT_THAT(Helper::GetNewWeaponPartsForWeapon(WeaponPart::Type::OPTIC, 1), ElementsAre(optic));
  EXPECT_EQ(Helper::GetNewWeaponPartsCountForWeapon(WeaponPart::Type::MUZZLE, 1), 0);
  EXPECT_EQ(Helper::GetNewWeaponPartsCountForWeapon(3), 0);

  const Helper::ByType weapons = Helper::GetNewWeaponsAndWeaponPartsItems(1);
  // Each weapon appears twice, once for its own mark and once for the optic.
  EXPECT_THAT(weapons.at(rifle->WeaponType()), ElementsAre(rifle, carbine, rifle, carbine));
  Manager::OnNewItemInspected(carbine);
  // The map is older than the inspection but shares the items, so both carbine entries drop out: 4
  // - 2 = 2. A type that the map lacks counts as 0.
  EXPECT_EQ(Helper::GetCountOfNewlyAddedWeapons(weapons, rifle->WeaponType()), 2);
  EXPECT_EQ(Helper::GetCountOfNewlyAddedWeapons(weapons, WeaponType::FLAMER), 0);
}

}  // namespace
