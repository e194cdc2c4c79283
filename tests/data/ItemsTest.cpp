/*
 * Builds catalogue items from JSON texts and checks what they make of them: prices, names, states,
 * rents, and the links between weapons, parts, sets, blueprints and upgrades. An item made with
 * Make stands alone, while the Add functions of the fixture also put it into the lists of the one
 * ShopManager, where links by id are looked up. So the order within a test counts: a weapon or
 * wear has to be in the shop before a part, set or blueprint names it. Errors that the code
 * reports instead of throwing are collected, and TakeErrors hands them over for comparison.
 */
#include "data/catalogue/Assemblage.h"
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/ItemLocalization.h"
#include "data/catalogue/MaxItemsCharacteristics.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/json/Catalogue.h"
#include "data/json/JSONHelper.h"
#include "economy/BaseUpgrade.h"
#include "economy/ShopManager.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"
#include "foundation/UnixTime.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/WeaponPartSlot.h"
#include "tests/support/Support.h"

namespace {

using namespace GameLogic::JSON;
using engine::Json;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Parses the text as a Record and builds the Item from it. Neither type can be deduced from a
// string, so callers name both. The result is a shared pointer because the shop and the links
// between items hold items that way.
template <class Item, class Record>
std::shared_ptr<Item> Make(const std::string& json) {
  return std::make_shared<Item>(*Json::Read<Record>(json));
}

class ItemsTest : public test::EngineTest {
 protected:
  // The pointer returned is the one stored in the shop, so a later SetBuyed or SetUpgrade in a
  // test also shows to code that finds the weapon through the shop.
  static std::shared_ptr<Weapon> AddWeapon(const std::string& json) {
    return ShopManager::Instance().Weapons().emplace_back(Make<Weapon, JSON_Weapon>(json));
  }
  static std::shared_ptr<Wear> AddWear(const std::string& json) {
    return ShopManager::Instance().Wears().emplace_back(Make<Wear, JSON_Wear>(json));
  }
  // As the shop does it.
  static std::shared_ptr<WeaponPart> AddPart(const std::string& json) {
    // The weapons in wids must be in the shop by now: the loop below runs once, so a weapon added
    // later gets no link back to this part.
    auto part = ShopManager::Instance().WeaponParts().emplace_back(Make<WeaponPart, JSON_WeaponPart>(json));
    // The link has two sides. The part knows its weapons by their ids, but a weapon learns of its
    // possible parts only through this call.
    for (const std::shared_ptr<Weapon>& weapon : part->AllowedWeapons()) {
      weapon->AddPossibleWeaponPart(part);
    }
    return part;
  }
};

// A chain with one step.
class OneStep : public BaseUpgrade {
 public:
  using BaseUpgrade::BaseUpgrade;
  // With a single step, the questions about this level and about those above it have the same
  // answer: whether the reward is owned.
  bool IsAnyLevelAlreadyBought() const override { return RewardShopItem()->IsBuyed(); }
  bool IsAnyUpLevelAlreadyBought() const override { return RewardShopItem()->IsBuyed(); }
  // Null means that nothing of the chain is owned yet, so callers have to check before they use
  // the level.
  const BaseUpgrade* GetLastBuyedLevel() const override { return RewardShopItem()->IsBuyed() ? this : nullptr; }
  const BaseUpgrade* GetLastLevel() const override { return this; }
};

// A cost can hold prices for several durations at once. The shortest one with a price is selected,
// and credits and gold are then those of that duration alone: t7r 50 beside tPv 900 selects the
// week with 0 credits and 50 gold, though the item can still be bought for good. With no price at
// all the selection falls to PERMANENT, which is then not on offer.
TEST_F(ItemsTest, APriceIsThatOfItsShortestDuration) {
  const struct {
    const char* Json;
    DurationType Selected;
    std::uint32_t Credits, Gold;
    bool IsForGood;
  } cases[] = {
      {R"({"t7r":50,"tPv":900})", DurationType::WEEK, 0, 50, true},
      {R"({"t1v":5,"t7r":50})", DurationType::DAY, 5, 0, false},
      {R"({"t30b":3,"t30v":4})", DurationType::MONTH, 4, 0, false},
      {R"({"tPv":4294967295})", DurationType::PERMANENT, 4294967295, 0, true},
      {"{}", DurationType::PERMANENT, 0, 0, false},
  };
  for (const auto& expected : cases) {
    // A cost can come from a parsed record or straight from a JSON node. Both ways must give the
    // same result, so each case runs through both.
    for (const ShopCost& cost :
         {ShopCost(*Json::Read<JSON_ShopCost>(expected.Json)), ShopCost(engine::JsonNode::Parse(expected.Json))}) {
      EXPECT_EQ(cost.SelectedDuration(), expected.Selected) << expected.Json;
      EXPECT_EQ(cost.SelectedVCost(), expected.Credits) << expected.Json;
      EXPECT_EQ(cost.SelectedRCost(), expected.Gold) << expected.Json;
      EXPECT_EQ(cost.IsOffered(DurationType::PERMANENT), expected.IsForGood) << expected.Json;
    }
  }
  // Prices are unsigned. 4294967295 above is the largest that 32 bits hold, and -1 has to throw
  // instead of wrapping round to that same number.
  EXPECT_THROW(ShopCost(engine::JsonNode::Parse(R"({"t1v":-1})")), engine::Overflow);

  const ShopCost cost(1, 2, 3, 4, 5);
  EXPECT_EQ(cost.ToStringPermanentCost(), "[ShopCost P] VCost=1, RCost=2, PVPCost=3, SCost=4, BCost=5");
  // The cost holds 1 credit and 2 gold, but the text names the credits alone. Gold, called thorium
  // in the text, appears when the credits are 0, as in the next check.
  EXPECT_EQ(cost.ToText(DurationType::PERMANENT), "1 credit");
  EXPECT_EQ(ShopCost(0, 7).ToText(DurationType::PERMANENT), "7 thorium");
  EXPECT_THAT(cost.ToText(), HasSubstr("isTimeP=True, TimePVCost=1, TimePRCost=2, TimePPVPCost=3"));
}

TEST_F(ItemsTest, AnItemIsOnOfferByItsState) {
  // State keeps the number as it came, even -1 and 7. IsEnabled therefore can't just test for
  // nonzero: 1, 3, 4, 5 and 6 are on, while 2 is off.
  for (const auto& [state, isEnabled] : {std::pair(-1, false),
                                         {0, false},
                                         {1, true},
                                         {2, false},
                                         {3, true},
                                         {4, true},
                                         {5, true},
                                         {6, true},
                                         {7, false}}) {
    // Doubled braces stand for literal ones in Format, so state 2 gives {"ena":2}.
    const auto wear = Make<Wear, JSON_Wear>(Format(R"({{"ena":{0}}})", state));
    EXPECT_EQ(wear->IsEnabled(), isEnabled) << state;
    EXPECT_EQ(static_cast<int>(wear->State()), state);
  }
}

TEST_F(ItemsTest, AnItemTakesItsRecord) {
  // Where both names are given, sname is used for the text keys, so they contain Cap and not Old.
  // The field val is a JSON list packed into a string, hence the escaped quotes, and needs a
  // second parse of its own.
  const auto wear = Make<Wear, JSON_Wear>(
      R"({"w_id":5,"wt":1,"sn":"Old","sname":"Cap","nlvl":7,"ord":3,"sc":{"tPv":10},"d":25,"p":true,
          "val":"[{\"t\":50,\"it\":1,\"v\":3,\"vt\":2}]","stPD17":1.5})");
  EXPECT_EQ(wear->Name(), "Wears/wear_Hats_Cap_name");
  EXPECT_EQ(wear->SubTypeDesc(), "Wears/wear_Hats_Cap_subType");
  EXPECT_EQ(wear->ResourceMenuModelPath(), "");
  EXPECT_EQ(wear->ShopCost()->SelectedVCost(), 10u);
  EXPECT_FALSE(wear->PrevShopCost());
  EXPECT_EQ(wear->RarityType(), ItemRarityType::Common);
  EXPECT_EQ(wear->Additional_SubMachineGunProtection(), 1.5f);
  // The one entry in val reads as ImpactTime for t 50, Fire for it 1, 3 for v and Percent for vt
  // 2. An impact type without an entry, such as Blood, is simply absent.
  EXPECT_TRUE(wear->AdditionalValues().HasImpactType(ImpactType::Fire));
  EXPECT_FALSE(wear->AdditionalValues().HasImpactType(ImpactType::Blood));
  EXPECT_EQ(wear->AdditionalValues().ToText(),
            "[AdditionalValues] Values:\n[Value] Type=ImpactTime, ImpactType=Fire, Val=3, ValueType=Percent");
  // The record has no ena, and an item without it is disabled.
  EXPECT_EQ(wear->ToText(),
            "[JexItem] SystemName=Cap, ItemID=5, Enabled=False, IsBuyed=False, IsNewAdded=False, NeedLvl=7, "
            "ItemType=WEAR, State=Disable, RarityType=Common, IsContainedInAnyBankSet=False");

  // An item is locked while the player's level is below nlvl: 6 is too low for 7, and 7 itself is
  // enough.
  LocalUser::SetLevel(6);
  EXPECT_TRUE(wear->IsLocked());
  LocalUser::SetLevel(7);
  EXPECT_FALSE(wear->IsLocked());
  // The level must be compared as an unsigned number. Taken as a signed int, 4294967295 would be
  // -1, and the item would be open to everyone.
  EXPECT_TRUE((Make<Wear, JSON_Wear>(R"({"nlvl":4294967295})"))->IsLocked());

  // With an empty sname the path is built from sn. The cap above, of type 1, has no model path,
  // whereas this wear of type 8 has one.
  EXPECT_EQ((Make<Wear, JSON_Wear>(R"({"sn":"Old","sname":"","wt":8})"))->ResourceMenuModelPath(), "Wears/Old");
  // A broken list inside val makes the construction fail; no item with partly read values comes
  // out.
  EXPECT_THROW((Make<Wear, JSON_Wear>(R"({"val":"[{"})")), engine::ParseError);
}

TEST_F(ItemsTest, AMissingIconIsTheErrorIconAndABigOneNone) {
  const auto wear = Make<Wear, JSON_Wear>(R"({"sn":"../Nothing","wt":1})");
  // Ico still yields a picture that can be drawn, but IcoBig yields none, so whoever shows the big
  // icon has to check it first.
  EXPECT_EQ(wear->Ico(), engine::Assets::Load<engine::Texture>("Gui/Icons/errorIcon"));
  EXPECT_FALSE(wear->IcoBig());
}

// Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4, whereas std::round would turn
// 2.5 into 3 and -2.5 into -3. Weapons and their parts must follow the same rule. The halves used
// here are exact in a float, so they are true ties.
TEST_F(ItemsTest, FireRatesAreRoundedToTheEvenNeighbour) {
  for (const auto& [given, rate] :
       {std::pair(2.5f, 2.0f), {3.5f, 4.0f}, {-2.5f, -2.0f}, {12.5f, 12.0f}, {13.5f, 14.0f}, {13.4f, 13.0f}}) {
    JSON_Weapon weapon;
    weapon.stRa = given;
    EXPECT_EQ(Weapon(weapon).Firerate(), rate) << given;
    JSON_WeaponPart part;
    part.stRa = given;
    EXPECT_EQ(WeaponPart(part).FireratePercent(), rate) << given;
  }
}

TEST_F(ItemsTest, AWeaponTakesItsRecord) {
  // 266 is 256 + 10, so its low byte is 10, the sniper rifle. The bits above it must not disturb
  // the type.
  const auto weapon = AddWeapon(R"({"w_id":12,"wt":266,"ws":2,"sn":"SR_Condor_Sup","ammo":30,"ammo_tot":120})");
  EXPECT_EQ(weapon->WeaponType(), WeaponType::SNIPER_RIFLE);  // the low byte
  // The ending _Sup is cut from the model name only. The name key and the menu path keep it, and
  // the description goes by the id instead.
  EXPECT_EQ(weapon->ModelName(), "SR_Condor");
  EXPECT_EQ(weapon->Name(), "Weapons/w_SR_Condor_Sup_name");
  EXPECT_EQ(weapon->Desc(), "Weapons/w_12_desc");
  EXPECT_EQ(weapon->ResourceMenuModelPath(), "Weapons/Prefabs/SR_Condor_Sup");
  // The reserve is what remains of the total beside one magazine: 120 - 30 = 90.
  EXPECT_EQ(weapon->AmmoReserve(), 90);
  EXPECT_FALSE(weapon->RentDurationLeft());
  EXPECT_FLOAT_EQ(Weapon::GetTotalPointsValue(600, 15), 690);
  // 175 raised by 20 percent is exactly 210. A result a hair above that, as floating point easily
  // gives, would be lifted to 211 by the ceil, so a change to the formula's arithmetic can show
  // here.
  EXPECT_EQ(std::ceil(Weapon::GetTotalPointsValue(175, 20)), 210) << "No more rounds than there are";
}

TEST_F(ItemsTest, AWeaponThatThisClientLacksLooksLikeASimilarOne) {
  using enum WeaponType;
  for (const WeaponType type : {ONE_HANDED_COLD_ARMS, TWO_HANDED_COLD_ARMS, HAND_GUN, MACHINE_GUN, GATLING_GUN,
                                SHOT_GUN, SNIPER_RIFLE, SUB_MACHINE_GUN}) {
    // No model has this name, so the type decides which one replaces it. The chosen name is used
    // in both folders below and must exist in each of them.
    const std::string model = Weapon::GetKnownModelName("XX_Newer_Sup", type);
    for (const char* folder : {"Weapons/Prefabs/", "Weapons/FirstLookPrefabs/"}) {
      EXPECT_TRUE(engine::Assets::Has(folder + model)) << NameOf(type);
    }
    // A known model is kept whatever type is passed, only without its ending.
    EXPECT_EQ(Weapon::GetKnownModelName("MG_Otter_Sup", type), "MG_Otter");
  }
}

TEST_F(ItemsTest, ARentEndsOnTheWebServersClock) {
  // Moves the server's time far away from that of the device, so that a comparison with the wrong
  // clock would miss by much more than a second.
  UnixTime::SetTimeDifferenceWithPHP(2'000'000'000);
  const std::int64_t now = UnixTime::CurrentPHPTime();
  const auto rented = AddWeapon(Format(R"({{"eD":{0}}})", now));
  // One second is added to the time left: an end at this very moment still leaves 1, while an end
  // five seconds ago leaves a rent that is no longer active.
  EXPECT_EQ(rented->RentDurationLeft()->TotalSecLeft(), 1);
  const auto expired = AddWeapon(Format(R"({{"eD":{0}}})", now - 5));
  EXPECT_FALSE(expired->IsRentActive());

  // An expired rent is extended from now and not from its old end: 60 and the added second give
  // 61, where the old end would give 56.
  expired->ExtendRentDuration(60);
  EXPECT_EQ(expired->RentDurationLeft()->TotalSecLeft(), 61);
  // A running rent keeps what is left of it: 100 + 60 and the added second give 161.
  expired->UpdateRentDuration(Duration(100));
  expired->ExtendRentDuration(60);
  EXPECT_EQ(expired->RentDurationLeft()->TotalSecLeft(), 161);
  expired->SetBuyed(true);
  // The end of a rent also takes away the ownership that was set just before.
  expired->RentIsOver();
  EXPECT_FALSE(expired->IsBuyed() || expired->IsRentActive());

  JSON_InventoryItemWithDuration json;
  // Without an end date there is no duration at all, so callers must check the result before they
  // ask for the seconds.
  EXPECT_FALSE(JSONHelper::ParseDuration(json));
  json.eD = static_cast<int>(now);
  EXPECT_EQ(JSONHelper::ParseDuration(json)->TotalSecLeft(), 1);
}

TEST_F(ItemsTest, PartsFitTheWeaponsThatTheyName) {
  const auto rifle = AddWeapon(R"({"w_id":1,"sn":"AR"})");
  const auto pistol = AddWeapon(R"({"w_id":2,"sn":"HG"})");
  // Ids come as texts. One that is no number (x) and one that the shop lacks (9) are each reported
  // and passed over, and the ids after them are still linked.
  const auto skin = AddPart(R"({"id":3,"wpt":6,"sn":"Red","wids":["x","1","9","2"]})");
  Run(3);  // one report in each frame
  const std::vector<std::string> errors = TakeErrors();
  // An ASSERT, because the next lines index into the list.
  ASSERT_EQ(errors.size(), 2u);
  EXPECT_THAT(errors[0], HasSubstr("Can`t parse weapon id. id str=x partId=3"));
  EXPECT_THAT(errors[1], HasSubstr("Can`t find weapon in shop. wpnID=9 partId=3"));
  EXPECT_THAT(skin->AllowedWeapons(), ElementsAre(rifle, pistol));
  EXPECT_TRUE(rifle->IsWeaponPartSuitable(skin));

  // A part becomes usable as soon as one of its weapons is owned; it need not be all of them.
  EXPECT_FALSE(skin->CanBeUsed());
  pistol->SetBuyed(true);
  EXPECT_TRUE(skin->CanBeUsed());
  skin->ChangeNewAddedStatus(true);  // marks what the player owns
  EXPECT_TRUE(pistol->IsNewlyAdded());
  EXPECT_FALSE(rifle->IsNewlyAdded());
  EXPECT_THAT(NewlyAddedItemsManager::GetNewItemsOfType(JexItemType::WEAPON), ElementsAre(pistol));
  // The mark travels one way: setting it on the skin marked the owned pistol, but clearing it on
  // the skin leaves the pistol marked.
  skin->ChangeNewAddedStatus(false);
  EXPECT_TRUE(pistol->IsNewlyAdded());

  // The arguments are the part's id and its slot; 6 is the kind that the skin has as wpt.
  pistol->PartSlot().FindInShopAndSet(3, 6);
  EXPECT_TRUE(skin->IsEquippedWithAnyWeapon());
  EXPECT_THAT(pistol->ToText(), HasSubstr("PartSlot=[LocalWeaponPartSlot]"));
}

TEST_F(ItemsTest, AFullSetOfPartsAddsTheBestOfEachKind) {
  // bS1 to bS3 hold the ids of built-in parts by slot. No part has the id 99, which leads to the
  // report checked below.
  const auto rifle = AddWeapon(R"({"w_id":1,"stPo":50,"bS1":10,"bS2":12,"bS3":99})");
  const auto weak = AddPart(R"({"id":10,"wpt":1,"stPo":5,"wids":["1"]})");
  AddPart(R"({"id":11,"wpt":1,"stPo":8,"wids":["1"]})");
  AddPart(R"({"id":12,"wpt":2,"stPo":3,"stAm":20,"wids":["1"]})");
  // AddPart has linked this part already, so the second call must not make a fourth entry.
  rifle->AddPossibleWeaponPart(weak);
  EXPECT_EQ(rifle->PossibleParts().size(), 3u);
  // Only one part of a kind fits, so the best of each kind is added up: the larger of 5 and 8,
  // plus 3, gives 11. The ammo comes from the second kind alone.
  EXPECT_EQ(rifle->MaxGivenPowerPercentByWeaponPart(), 11);
  EXPECT_EQ(rifle->MaxGivenTotalAmmoPercentByWeaponPart(), 20);

  rifle->InitIncludedWeaponParts();
  // The built-in parts 10 and 12 give 5 + 3 = 8. They are counted apart and leave TotalPower at
  // 50.
  EXPECT_EQ(rifle->IncludedPartsSlot().TotalPowerPoints(), 8);
  EXPECT_EQ(rifle->TotalPower(), 50);
  Run(2);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("FindInShopAndSet(partID=99, slot=3)")));
  rifle->PartSlot().Parse(std::array{0, 10, 0, 0, 0, 0, 0});  // a part goes to the place of its kind
  // A part in the player's own slot does count, and as points: 50 + 5 = 55. Taken as a percentage,
  // it would give 52.5.
  EXPECT_EQ(rifle->TotalPower(), 55);
  EXPECT_TRUE(rifle->PartSlot().IsSet(WeaponPart::Type::OPTIC));
}

TEST_F(ItemsTest, ASetIsLinkedAnewWithoutDoublingItsPrice) {
  const auto cap = AddWear(R"({"w_id":1,"nlvl":5,"sc":{"tPv":100}})");
  const auto boots = AddWear(R"({"w_id":2,"nlvl":12})");
  const auto rifle = AddWeapon(R"({"w_id":1,"nlvl":30,"sc":{"tPv":200,"tPr":5}})");
  cap->SetBuyed(true);
  // Type and id may be numbers or texts, and the id may stand under w_id or id. The first two
  // entries find the cap and the boots, and the fourth finds the rifle. The null, the entry of
  // type 7 and the one without a type add no item.
  const auto set = std::make_shared<Assemblage>(engine::JsonNode::Parse(
      R"({"id":7,"ord":4,"items":"[{\"it\":3,\"w_id\":1},{\"it\":\"3\",\"id\":\"2\"},null,{\"it\":1,\"id\":1},{\"it\":7,\"id\":1},{\"id\":1}]"})"));
  // Linking can happen repeatedly, so items and sums must start from nothing each time; otherwise
  // the price would be 600 after the second call instead of 300.
  set->SyncWithShop();
  set->SyncWithShop();
  // The level needed is the highest among the wears, 12. The rifle's 30 does not count towards it.
  EXPECT_EQ(set->ToText(),
            "[Assemblage] ID=7, Name=Assemblages/assemblage_7_name, NeedLvl=12, WearsCount=2, "
            "WeaponsCount=1");
  EXPECT_THAT(set->Items(), ElementsAre(cap, boots, rifle));
  EXPECT_EQ(set->TotalVCost(), 300u);
  EXPECT_EQ(set->TotalRCost(), 5u);
  // What is left to pay leaves out owned items: 300 - 100 for the cap.
  EXPECT_EQ(set->LeftVCost(), 200u);
  EXPECT_EQ(set->LeftRCost(), 5u);
  EXPECT_FALSE(set->IsBuyed());
  EXPECT_EQ(rifle->AssemblageRel(), set);
  EXPECT_TRUE(set->Contain(std::shared_ptr<JexItem>(boots)));
  EXPECT_FALSE(set->Contain(AddWeapon(R"({"w_id":2})")));

  const auto empty = std::make_shared<Assemblage>(engine::JsonNode::Parse(R"({"id":8,"items":"{}"})"));
  EXPECT_THAT(TakeErrors(), ElementsAre("[Assemblage] items in json is incorrect"));
  // An object in place of the list is reported and leaves the set empty. An empty set counts as
  // bought and dressed, since no item in it says otherwise.
  EXPECT_TRUE(empty->IsBuyed() && empty->IsDressed());
  // 65536 needs a seventeenth bit. An id that doesn't fit into 16 must throw and not be cut to 0.
  EXPECT_THROW(Assemblage(engine::JsonNode::Parse(R"({"id":65536,"items":"[]"})")), engine::Overflow);
}

TEST_F(ItemsTest, IdsAreReadFromEitherKey) {
  const auto read = [](const char* json) { return JSONHelper::ParseWeaponID(engine::JsonNode::Parse(json)); };
  // With both keys present, w_id goes first: the result is 5 and not 6.
  EXPECT_EQ(read(R"({"id":6,"w_id":5})"), 5);
  EXPECT_EQ(read(R"({"id":"12"})"), 12);
  EXPECT_THROW(read("{}"), engine::KeyMissing);
}

TEST_F(ItemsTest, GrenadesTakeTheirTypeFromTheirName) {
  // 258 is 256 + 2, and the low byte 2 is the tactical slot. lt is in milliseconds, and the delay
  // is cut to whole seconds, so 3500 gives 3.
  const auto grenade = Make<Grenade, JSON_Grenade>(R"({"id":4,"sn":"M18Toxic","ws":258,"lt":3500})");
  EXPECT_EQ(grenade->GrenadeType(), GrenadeType::Toxic);
  EXPECT_EQ(grenade->Slot(), GrenadeSlotNumber::Tactical);
  EXPECT_EQ(grenade->Delay(), 3);
  EXPECT_EQ(grenade->ToText(), "[Grenade] ItemID=4, Count=0, Slot=Tactical(2)");
  // A name that fits no type is reported and treated as explosive, so the caller still gets a type
  // it can use.
  EXPECT_EQ(Grenade::DetermineGrenadeTypeByItsSystemName("m84"), GrenadeType::Explosive);
  EXPECT_EQ(TakeErrors().size(), 1u);

  // Grenades are owned by number: a count above 0 means bought, and using up the last one ends
  // that.
  grenade->ChangeCount(1, false);
  EXPECT_TRUE(grenade->IsBuyed());
  grenade->ChangeCount(-1, true);
  EXPECT_FALSE(grenade->IsBuyed());
}

TEST_F(ItemsTest, OtherSuppliesAndTheirPaths) {
  const auto flamer = Make<KillStreak, JSON_KillStreak>(R"({"i":1,"t":9})");
  EXPECT_TRUE(flamer->IsWeaponKillstreak());
  EXPECT_EQ(flamer->BattleSpriteName(), "ks_Flamer");
  EXPECT_EQ(flamer->ResourceMenuModelPath(), "Gui/Prefabs/Menu3DModels/KillStreaks/KillstreakTablet_Flamer");
  EXPECT_FALSE((Make<KillStreak, JSON_KillStreak>(R"({"t":10})"))->IsWeaponKillstreak());
  // A type without a model of its own gives an empty path, not one that leads nowhere.
  EXPECT_EQ(KillStreak::GetKillstreakModelnameByType(KillStreakType::RocketLauncher), "");
  // None and ACID_THROWER give the same fixed word instead of a key built from the type's name.
  EXPECT_EQ(ItemLocalization::GetName(JexWearType::None), "unkown");
  EXPECT_EQ(ItemLocalization::GetName(JexWearType::Heads), "Wear/Heads");
  EXPECT_EQ(ItemLocalization::GetName(WeaponType::ACID_THROWER), "unkown");
  EXPECT_EQ(ItemLocalization::GetName(WeaponType::SUB_MACHINE_GUN), "Weapon/SUB_MACHINE_GUN");
}

TEST_F(ItemsTest, BlueprintsMakeItemsAndPayForUpgrades) {
  const auto rifle = AddWeapon(R"({"w_id":1})");
  const auto better = AddWeapon(R"({"w_id":2,"stPo":80})");
  // The blueprint looks up its item while it is created and also enters itself at the weapon, so
  // the rifle has to be in the shop first. Crafting takes cnt, here 5, at a time.
  const auto blueprint = Blueprint::Create(*Json::Read<JSON_Blueprint>(R"({"i":6,"it":1,"iid":1,"cnt":5})"));
  EXPECT_EQ(rifle->BlueprintRel(), blueprint);
  EXPECT_EQ(blueprint->SellCost().SelectedVCost(), 0u);
  int changes = 0;
  const engine::EventTarget owner;
  blueprint->OnCurrentCountUpdatedEvent.Add(&owner, "count", [&changes] { ++changes; });

  // 4 are fewer than the 5 needed, so Craft takes none and raises no event.
  blueprint->SetCurrentCount(4);
  blueprint->Craft();
  EXPECT_EQ(blueprint->CurrentCount(), 4);
  EXPECT_EQ(blueprint->BlueprintsNeededCountToNextNotBuyedUpgrade(), 5);
  blueprint->SetCurrentCount(8);
  blueprint->Craft();
  EXPECT_EQ(blueprint->CurrentCount(), 3);
  // Two calls of SetCurrentCount and the one successful Craft, 8 - 5 = 3, make three events.
  EXPECT_EQ(changes, 3);

  JSON_Upgrades::JSON_BaseUpgrade step;
  step.ena = true;
  // bid must match the blueprint's own id, and bcn is the number of blueprints that the step
  // costs.
  step.bid = 6;
  step.bcn = 3;
  rifle->SetUpgrade(std::make_shared<OneStep>(step, rifle, better));
  EXPECT_TRUE(rifle->CanBeUpgradedToNextLevel());
  EXPECT_FALSE(blueprint->IsCrafted());
  // The first call spends the 3 that are left, so the second has nothing to pay with and is
  // refused.
  EXPECT_TRUE(blueprint->CraftUpgrade(*rifle->Upgrade()));
  EXPECT_FALSE(blueprint->CraftUpgrade(*rifle->Upgrade()));
  // A step that belongs to another blueprint is refused even at a cost of 0, so the id is checked
  // and not just the count.
  step.bid = 7;
  step.bcn = 0;
  EXPECT_FALSE(blueprint->CraftUpgrade(OneStep(step, rifle, better)));
  better->SetBuyed(true);
  // With an upgrade behind the item, the blueprint counts as crafted once the upgrade's reward is
  // owned too.
  EXPECT_TRUE(blueprint->IsCrafted());
  // The rifle has no power of its own; the 80 comes from the weapon at the end of its chain.
  EXPECT_EQ(rifle->MaxPower(), 80);

  // The blueprint is still created when its item can't be found, but the error is reported and it
  // doesn't count as crafted.
  const auto lost = Blueprint::Create(*Json::Read<JSON_Blueprint>(R"({"i":7,"it":7,"iid":1})"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Cannot found item ItemType=GRENADE")));
  EXPECT_FALSE(lost->IsCrafted());
}

TEST_F(ItemsTest, BarsEndAtTheBestOfAllUpgrades) {
  MaxItemsCharacteristics maxima;
  const auto pistol = AddWeapon(R"({"w_id":1,"wt":3,"stDa":30,"stPo":50,"stRt":9})");
  const auto better = AddWeapon(R"({"w_id":2,"wt":3,"stDa":45,"stPo":80})");
  pistol->SetUpgrade(std::make_shared<OneStep>(JSON_Upgrades::JSON_BaseUpgrade{}, pistol, better));
  // Only the pistol is passed in. The 45 and 80 below come from the better weapon, which is
  // reached through the upgrade.
  maxima.ProcessWeapon(*pistol);
  maxima.ProcessWeapon(*AddWeapon(R"({"wt":4,"stDa":60})"));
  EXPECT_EQ(maxima.GetWeaponsValues(WeaponType::HAND_GUN).MaxDamagePoints, 45);
  EXPECT_EQ(maxima.GetWeaponsValues(WeaponType::HAND_GUN).MaxPowerPoints, 80);
  EXPECT_EQ(maxima.GetWeaponsValues(WeaponType::HAND_GUN).MaxReloadSpeedPoints, 0);
  EXPECT_EQ(maxima.MaxWeaponDamagePoints(), 60);
  // No record here gives a movement speed, yet this bar ends at 100 until Clean sets it to 0.
  EXPECT_EQ(maxima.MaxWeaponMovementSpeedPercent(), 100);

  maxima.ProcessBooster(*Make<Booster, JSON_Booster>(R"({"bt":1,"bv":40})"));
  // A booster of another type must not raise the healing maximum, although its 70 is larger than
  // 40.
  maxima.ProcessBooster(*Make<Booster, JSON_Booster>(R"({"bt":2,"bv":70})"));
  EXPECT_EQ(maxima.HealBoosterValue(), 40);
  maxima.Clean();
  EXPECT_EQ(maxima.MaxWeaponDamagePoints() + maxima.MaxWeaponMovementSpeedPercent(), 0);
  // Clean resets the overall maxima but leaves those of the weapon types, so the machine gun keeps
  // its 60.
  EXPECT_EQ(maxima.GetWeaponsValues(WeaponType::MACHINE_GUN).MaxDamagePoints, 60);
  // Takes the errors so far, so that the one counted below must come from asking for a type that
  // was never processed.
  EXPECT_THAT(TakeErrors(), IsEmpty());
  EXPECT_EQ(maxima.GetWeaponsValues(WeaponType::FLAMER).MaxDamagePoints, 0);
  EXPECT_EQ(TakeErrors().size(), 1u);

  const auto wear = AddWear("{}");
  better->SetUpgrade(std::make_shared<OneStep>(JSON_Upgrades::JSON_BaseUpgrade{}, better, wear));
  // A weapon's chain has to lead to weapons. Here a wear ends it, and the cast to a weapon throws.
  EXPECT_THROW(maxima.ProcessWeapon(*better), engine::BadCast);
}

}  // namespace
