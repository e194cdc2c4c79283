/*
 * Buys one thing of each kind and checks that client and server agree afterwards, whether the
 * server consents, refuses, loses its answer or stays silent. Kinds lists the purchases with their
 * path, the changes that follow and the word that Ear notes at the end, and EachPurchaseTest runs
 * its tests on each of them. Faults are set with Server.Break before the purchase, and Agree
 * confirms what the client asks the player. Further tests follow single purchases into kits, logs
 * and rents. The last ones apply set packs and season rewards directly, without a purchase.
 */
#include "data/json/Bank.h"
#include "economy/BankManager.h"
#include "engine/core/Error.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "profile/WeaponPartSlot.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"
#include "server/Gifts.h"
#include "tests/economy/ShopTest.h"

namespace {

using namespace GameLogic::JSON;
using server::Fault;
using testing::ElementsAre;
using testing::IsEmpty;

// Notes how purchases end: the kind and whether it succeeded.
class Ear : public engine::EventTarget {
 public:
  Ear() {
    ShopManager& shop = ShopManager::Instance();
    Listen(shop.OnBuyWeaponRequestDone, "weapon");
    Listen(shop.OnBuyWearRequestDone, "wear");
    Listen(shop.OnBuyWeaponPartRequestDone, "part");
    Listen(shop.OnBuyKillStreakRequestDone, "killstreak");
    Listen(shop.OnBuyEnhancerRequestDone, "enhancer");
    Listen(shop.OnBuyGrenadeRequestDone, "grenade");
    Listen(shop.OnBuyBoosterRequestDone, "booster");
    Listen(shop.OnBlueprintsPurchaseRequestDone, "blueprints");
    Listen(shop.OnBuyPackRequestDone, "pack");
    Listen(shop.OnBuyPremiumRequestDone, "premium");
    // These three events carry other arguments than Listen expects. The one for crafting has no
    // flag, so it is noted as a success whenever it comes.
    shop.OnBuyMoneyItemRequestDone.Add(this, "money", [this](const ShopCost&, bool isDone) { Note("money", isDone); });
    shop.OnBlueprintCraftRequestDone.Add(this, "craft", [this](const auto&) { Note("craft", true); });
    shop.OnSellBlueprintsRequestDone.Add(this, "sell", [this](const auto&, int, bool done) { Note("sell", done); });
  }
  // Empties the list, so each check sees only what has ended since the last one.
  std::vector<std::string> Take() { return std::exchange(_heard, {}); }

 private:
  template <class Item>
  void Listen(engine::Event<const std::shared_ptr<Item>&, bool>& event, const std::string& kind) {
    event.Add(this, kind, [this, kind](const std::shared_ptr<Item>&, bool isDone) { Note(kind, isDone); });
  }
  void Note(const std::string& kind, bool isDone) { _heard.push_back(kind + (isDone ? "" : " refused")); }

  std::vector<std::string> _heard;
};

// One of each kind that the player can buy.
struct Kind {
  // Also becomes the end of the generated test's name, so it has to be unique and made of letters,
  // digits or underscores.
  std::string Name;
  std::string Path;
  // What the game-logic server hears of, with the changes that follow by themselves.
  std::vector<server::Change> Changes;
  std::function<void()> Buy;
  // The word under which Ear notes this kind.
  std::string Event;

  // GoogleTest finds this by the type of its argument and shows the name when a test fails,
  // instead of the bytes of the struct.
  friend void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.Name; }
};

template <class T>
std::shared_ptr<T> Find(const std::vector<std::shared_ptr<T>>& list, int id) {
  return ShopManager::Find(list, id);
}
std::shared_ptr<Blueprint> FindBlueprint(int id) {
  return ShopManager::Instance().GetBlueprintByID(id);
}
// Reads an offer from the server's own goods, so that client and server speak of the same prices.
// The record goes through text once more because the client's reader makes its structs from text.
// The id has to be in the list.
template <class Record>
Record Offer(const std::string& list, int id) {
  static const server::Catalogue GOODS("content/Server");
  return *engine::Json::Read<Record>(GOODS.Find(list, "i", id)->dump());
}

const std::vector<Kind>& Kinds() {
  static ShopManager& shop = ShopManager::Instance();
  using server::Change;
  // The table is made before the tests run, so the functions look up their items only when called.
  // They can use shop without a capture because it is static.
  static const std::vector<Kind> KINDS = {
      {"Weapon",
       "buy/bweap/",
       {Change::BuyWeapon, Change::UserKitSetWeapon},
       [] { shop.BuyWeapon(Find(shop.Weapons(), 42)); },
       "weapon"},
      {"WeaponForGold",
       "buy/bweap/",
       {Change::BuyWeapon, Change::UserKitSetWeapon},
       [] { shop.BuyWeapon(Find(shop.Weapons(), 45)); },
       "weapon"},
      {"Wear",
       "buy/bwear/",
       {Change::BuyWear, Change::UserKitSetWear},
       [] { shop.BuyWear(Find(shop.Wears(), 22)); },
       "wear"},
      {"WeaponPart",
       "buy/bweapp/",
       {Change::BuyWeaponPart, Change::SetWeaponPart},
       [] { shop.BuyWeaponPart(Find(shop.WeaponParts(), 1), Find(shop.Weapons(), 41)); },
       "part"},
      {"KillStreak",
       "buy/bks/",
       {Change::BuyKillstrike, Change::UserKitSetKillstrike},
       [] { shop.BuyKillStreak(Find(shop.KillStreaks(), 2), KillStreakSlot::Slot::Second); },
       "killstreak"},
      {"Enhancer", "buy/benh/", {}, [] { shop.BuyEnhancer(Find(shop.Enhancers(), 1)); }, "enhancer"},
      {"Grenade",
       "buy/bgr/",
       {Change::BuyGrenade, Change::UserKitSetGrenade},
       [] { shop.BuyGrenade(Find(shop.Grenades(), 2), DurationType::WEEK); },
       "grenade"},
      {"Booster",
       "buy/bbo/",
       {Change::BuyBooster, Change::UserKitSetBooster},
       [] { shop.BuyBooster(Find(shop.Boosters(), 2), DurationType::DAY); },
       "booster"},
      {"Crafting",
       "buy/cbp/",
       {Change::CraftBlueprint, Change::UserKitSetWeapon},
       [] { shop.CraftBlueprint(FindBlueprint(3)); },
       "craft"},
      {"Selling", "pl/sebp/", {}, [] { shop.SellBlueprints(FindBlueprint(3), 20, nullptr); }, "sell"},
      {"Blueprints", "buy/bbp/", {}, [] { shop.BuyBlueprints(FindBlueprint(5), DurationType::WEEK); }, "blueprints"},
      {"SetPack",
       "buy/bpack/",
       {Change::BuyBankPackage, Change::UserKitSetWeapon, Change::UserKitSetWear, Change::SetWeaponPart},
       [] {
         // Made at the first purchase and kept, so that repeated tries buy one and the same pack.
         static const auto PACK = Bank::BankSetPack::Create(Offer<JSON_BankItemPackageBase>("item packs", 2));
         shop.BuyPack(PACK);
       },
       "pack"},
      {"Premium",
       "buy/bprem/",
       {},
       [] {
         static const auto OFFER = std::make_shared<Bank::BankPremium>(Offer<JSON_BankPremium>("premium", 1));
         shop.BuyPremium(OFFER);
       },
       "premium"},
      {"Credits",
       "buy/bmon/",
       {},
       [] {
         static const auto PACK =
             std::make_shared<Bank::BankVCurPack>(Offer<JSON_BankVCurPackageBase>("currency packs", 1));
         shop.BuyShopMoneyItem(PACK);
       },
       "money"},
  };
  return KINDS;
}

class PurchasesTest : public test::ShopTest {
 protected:
  // Gives money of both kinds and twenty copies of blueprint 3, which Selling hands over entirely.
  // Load then brings them to the client.
  PurchasesTest() {
    {
      const auto held = Server.Hold();
      Me()["info"]["vcur"] = 50'000;
      Me()["info"]["rcur"] = 5'000;
      Me()["inventory"]["bp"] = {{{"id", 3}, {"cnt", 20}}};
    }
    Load();
  }

  Ear _ear;
};

class EachPurchaseTest : public PurchasesTest, public testing::WithParamInterface<Kind> {
 protected:
  void Buy() {
    GetParam().Buy();
    Agree();
  }
  // However many requests were sent, the purchase has to end in one success and exactly the listed
  // changes, in any order. ExpectAgreement goes first because it waits for the answers. A pack may
  // note its contents as well, so only the event of its own kind is counted.
  void ExpectOnePurchase() {
    ExpectAgreement();
    EXPECT_THAT(_ear.Take(), testing::Contains(GetParam().Event).Times(1));
    EXPECT_THAT(Taken(GetParam().Changes.size()), testing::UnorderedElementsAreArray(GetParam().Changes));
    EXPECT_FALSE(Popups()->IsAnyPopupOpen());
  }
};
INSTANTIATE_TEST_SUITE_P(Kinds, EachPurchaseTest, testing::ValuesIn(Kinds()),
                         [](const auto& info) { return info.param.Name; });

// The first try is refused: nothing changes on either side, and the client doesn't ask again. The
// second is pressed twice before an answer comes, and must still be a single purchase.
TEST_P(EachPurchaseTest, ChangesNothingBeforeTheServerAgrees) {
  Server.Break(GetParam().Path, {.Code = 101});
  Buy();
  ExpectAgreement();
  EXPECT_EQ(Requests(GetParam().Path).size(), 1u);
  // Each also holds for an empty list. That is the case for crafting, whose event can't tell of a
  // refusal.
  EXPECT_THAT(_ear.Take(), testing::Each(GetParam().Event + " refused"));
  // The message about the refusal would otherwise count as an open popup in ExpectOnePurchase.
  Popups()->DestroyAllPopupsInAllLayers();

  {
    const auto noAnswerYet = Server.Hold();
    Buy();
    Buy();
  }
  ExpectOnePurchase();
}

TEST_P(EachPurchaseTest, SurvivesALostAnswer) {
  // The server has booked the purchase and only its answer is lost. The client asks a second time,
  // and that request must not be booked as another purchase.
  Server.Break(GetParam().Path, {.What = Fault::Kind::Lose});
  Buy();
  ExpectOnePurchase();
  EXPECT_EQ(Requests(GetParam().Path).size(), 2u);
}

TEST_P(EachPurchaseTest, IsSeenWhenNoAnswerCameAtAll) {
  const std::string& path = GetParam().Path;
  Server.Break(path, {.What = Fault::Kind::Lose});
  Buy();
  // The first request has to reach the server before the fault changes. Otherwise it might be
  // ignored as well, and nothing would have been booked.
  EXPECT_TRUE(Await([&] { return !Requests(path).empty(); }));
  Server.Break(path, {.What = Fault::Kind::Ignore, .Times = -1});
  ExpectAgreement();
  // The first request and ERROR_ATTEMPT repeats. None was answered, yet the agreement above holds,
  // so the client has learnt by another way what was booked.
  EXPECT_EQ(Requests(path).size(), 1u + Ajax::ERROR_ATTEMPT);
  EXPECT_TRUE(Popups()->IsAnyPopupOpen()) << "He is told that no answer came";
}

TEST_F(PurchasesTest, WhatWasBookedShowsAsSoonAsTheServerIsReachedAgain) {
  // The star stands for all paths and -1 for no end, so the server books but no answer of any kind
  // comes back.
  Server.Break("*", {.What = Fault::Kind::Lose, .Times = -1});
  Shop().BuyGrenade(Grenade(10), DurationType::DAY);
  EXPECT_TRUE(Await([] { return Popups()->IsAnyPopupOpen() && Ajax::Complete(); }));
  // The server has already taken the price of 40, but the client changes no money without an
  // answer. It shows 49'960 only when the faults are gone, and without a new purchase.
  EXPECT_EQ(LocalUser::VCur(), 50'000);
  {
    const auto held = Server.Hold();
    Server.TheWorld().Faults.Clear();
  }
  EXPECT_TRUE(Await([] { return LocalUser::VCur() == 49'960; }));
  ExpectAgreement();
}

TEST_F(PurchasesTest, AWeaponGoesIntoTheKit) {
  const auto weapon = Weapon(42);
  Shop().BuyWeapon(weapon);
  AwaitAnswers();
  EXPECT_EQ(LocalUser::VCur(), 50'000 - 1600);
  EXPECT_TRUE(Kit().WeaponSlot().IsSet(*weapon));
  EXPECT_THAT(Taken(2), ElementsAre(server::Change::BuyWeapon, server::Change::UserKitSetWeapon));
  // The weapon goes into the kit with a single request, not one for the purchase and another for
  // the slot.
  EXPECT_THAT(Requests("ukit/swe/"), testing::SizeIs(1));
}

TEST_F(PurchasesTest, TheGameLogicServerHearsBeforeTheMoneyFalls) {
  // So it hears even when everything after that fails.
  LocalUser::OnVCurAmountChangedEvent.Add(&_ear, "test", [] { throw engine::InvalidOperation("no money"); });
  Shop().BuyWeapon(Weapon(42));
  EXPECT_THAT(Taken(1), ElementsAre(server::Change::BuyWeapon));
  // The exception of the listener ended the purchase before the weapon became his on the client.
  EXPECT_FALSE(Weapon(42)->IsBuyed());
}

TEST_F(PurchasesTest, NothingIsAskedWithoutNeed) {
  // The player says no.
  Shop().BuyWeapon(Weapon(173));
  // The question whether he really wants to buy. Closing it without an answer counts as no.
  Top(GameUI::PopupPriority::Low)->Destroy();
  Run(2);
  // He owns it.
  Shop().BuyWeapon(Weapon(41));
  Shop().BuyWear(Wear(11));
  Shop().BuyKillStreak(KillStreak(1), KillStreakSlot::Slot::First);
  Shop().BuyWeaponPart(Find(Shop().WeaponParts(), 42), Weapon(41));
  // He can't pay.
  LocalUser::SetVCur(1599);
  // One credit less than the 1600 that the weapon costs, so the client itself has to stop here.
  Shop().BuyWeapon(Weapon(42));
  Agree();
  AwaitAnswers();
  EXPECT_THAT(Requests("buy/"), IsEmpty());
  EXPECT_THAT(_ear.Take(), IsEmpty());
}

TEST_F(PurchasesTest, ARefusalIsToldInWordsAndItsAnswerKeptInTheLog) {
  // The value of this field must not get into the log, although the rest of the answer is written
  // there. The last two checks of the test look for both.
  engine::Log::HideValuesOf({"gmreq"});
  const auto refuse = [this](const std::string& answer) {
    Answer("buy/bweap/", answer);
    Shop().BuyWeapon(Weapon(42));
    AwaitAnswers();
    EXPECT_THAT(_ear.Take(), ElementsAre("weapon refused"));
  };
  // A refusal with code 0 and an answer that can't be read end the purchase without a popup. Code
  // 101 has words for the player.
  refuse(R"({"result":false,"code":0})");
  refuse("no JSON");
  EXPECT_FALSE(Popups()->IsAnyPopupOpen());
  refuse(R"({"result":false,"code":101,"gmreq":"secret"})");
  const auto popup = Top(GameUI::PopupPriority::Critical);
  ASSERT_TRUE(popup);
  std::string shown;
  for (const auto& label : popup->GetAllInDescendants<engine::Label>(true)) {
    // The bar keeps the texts of neighbouring labels apart, so that no match can arise across two
    // of them.
    shown += label->Text() + "|";
  }
  EXPECT_THAT(shown, testing::HasSubstr("You don't have enough money."));
  // A brace would mean that raw JSON or a placeholder that was never filled has reached the
  // player.
  EXPECT_THAT(shown, testing::Not(testing::HasSubstr("{")));
  const std::vector<std::string> log = TakeLog();
  EXPECT_THAT(log, testing::Contains(testing::HasSubstr("\"code\":101")));
  EXPECT_THAT(log, testing::Not(testing::Contains(testing::HasSubstr("secret"))));
}

TEST_F(PurchasesTest, RentsBeginWithTheDurationThatWasPaid) {
  const auto enhancer = Find(Shop().Enhancers(), 1);
  const_cast<ShopCost&>(*enhancer->ShopCost()).SetSelectedDuration(DurationType::WEEK);
  Shop().BuyEnhancer(enhancer);
  // Another duration is chosen while the answer is still out. The price is shared with the window,
  // so the purchase has to remember the week that was paid.
  const_cast<ShopCost&>(*enhancer->ShopCost()).SetSelectedDuration(DurationType::DAY);
  AwaitAnswers();
  EXPECT_EQ(LocalUser::VCur(), 50'000 - 2200);
  // A rented day counts 86'460 seconds, one minute more than 86'400, so a week makes 605'220. The
  // tolerance is for the time that passes during the test.
  EXPECT_NEAR(enhancer->RentDurationLeft()->TotalSecLeft(), 7 * 86460, 2);
  EXPECT_THAT(Requests("buy/benh/"), ElementsAre("buy/benh/&id=1&dur=2"));

  // What chests give: the same, and 0 seconds mean the price's duration.
  Shop().PrepareItemWithDurationForUsing(enhancer, 100);
  EXPECT_NEAR(enhancer->RentDurationLeft()->TotalSecLeft(), 7 * 86460 + 100, 4);
  // The chosen duration is now a day, so 0 adds 86'460 seconds: seven days and 100 seconds become
  // eight days and 100 seconds.
  Shop().PrepareItemWithDurationForUsing(enhancer, 0);
  EXPECT_NEAR(enhancer->RentDurationLeft()->TotalSecLeft(), 8 * 86460 + 100, 6);
}

TEST_F(PurchasesTest, WhatIsBoughtGoesIntoTheKitThatWasSelectedThen) {
  {
    const auto held = Server.Hold();
    for (server::Json& part : Me()["ukit"]) {
      part.push_back(part[0]);
      part[1]["sid"] = 2;
    }
  }
  Load();
  server::Json before;
  {
    // All six purchases are sent while the first kit is selected, and the second is selected
    // before an answer can come. An answer that went by the present choice would fill the wrong
    // kit.
    const auto noAnswerYet = Server.Hold();
    before = Me()["ukit"];
    for (const char* kind : {"Weapon", "Wear", "KillStreak", "Grenade", "Booster", "Crafting"}) {
      std::ranges::find(Kinds(), kind, &Kind::Name)->Buy();
      Agree();
    }
    LocalUser::KitsCtrl()->SelectKit(2);
  }
  ExpectAgreement();
  const auto held = Server.Hold();
  // The kinds above touch each part of the equipment, so every part of the first kit must differ
  // from before, and the second must be as it was.
  for (const auto& [name, part] : Me()["ukit"].items()) {
    EXPECT_NE(part[0], before[name][0]) << name;
    EXPECT_EQ(part[1], before[name][1]) << name;
  }
}

// He is still in the window that sends them when he leaves it.
TEST_F(PurchasesTest, PartsOnAWeaponThatHeHasJustGotOutliveANewReading) {
  Give("wep", {{"id", 61}});
  Load();
  Shop().BuyWeapon(Weapon(42));
  AwaitQuiet();
  const auto part = Find(Shop().WeaponParts(), 61);
  // The part is set on the client only, and no changes are sent. The reading below brings the
  // server's state, which knows nothing of it, and must not take it off.
  Inventory::Instance().SetWeaponPart(Weapon(42), part);
  LoadInventory();
  EXPECT_TRUE(Weapon(42)->PartSlot().IsSet(part));
}

TEST_F(PurchasesTest, MissingPartsOfAWeaponAreAskedFor) {
  const auto weapon = Weapon(41);
  const auto skin = Find(Shop().WeaponParts(), 42);
  // No request for any of the three: the first weapon has its parts, the second isn't his, and the
  // third is none at all.
  Shop().CheckDefaultWeaponParts(weapon, true);
  Shop().CheckDefaultWeaponParts(Weapon(42), true);
  Shop().CheckDefaultWeaponParts(nullptr, true);
  AwaitAnswers();
  EXPECT_THAT(Requests("buy/dweapp/"), IsEmpty());

  {
    const auto held = Server.Hold();
    Me()["inventory"]["wep"] = server::Json::array();
  }
  skin->SetBuyed(false);
  LoadInventory();
  EXPECT_FALSE(skin->IsBuyed());
  // A refusal stays silent here, since the player didn't ask for anything. It must not stop the
  // next call from asking again, which then gets the part and puts it on the weapon.
  Answer("buy/dweapp/", R"({"result":false,"code":100,"gmreq":"secret"})");
  Shop().CheckDefaultWeaponParts(weapon, true);
  AwaitAnswers();
  EXPECT_FALSE(skin->IsBuyed());
  EXPECT_FALSE(Popups()->IsAnyPopupOpen());
  Shop().CheckDefaultWeaponParts(weapon, true);
  EXPECT_EQ(Taken(1).front(), server::Change::BuyWeaponPart);
  EXPECT_TRUE(skin->IsBuyed());
  EXPECT_TRUE(weapon->PartSlot().IsSet(skin));
  ExpectAgreement();
}

TEST_F(PurchasesTest, BlueprintsAreSoldForCurrenciesAndExperience) {
  const auto blueprint = FindBlueprint(3);
  const int exp = LocalUser::Exp();
  const int fragments = LocalUser::BCur();
  std::vector<std::string> heard;
  const auto hear = [&](const std::shared_ptr<Blueprint>& sold, int count, bool isDone) {
    EXPECT_EQ(sold, blueprint);
    heard.push_back(Format("{0} {1}", count, isDone));
  };
  Shop().SellBlueprints(blueprint, 3, hear);
  AwaitAnswers();
  // After the first sale 17 of the 20 are left, so 18 are refused and nothing more changes.
  Shop().SellBlueprints(blueprint, 18, hear);
  AwaitAnswers();
  EXPECT_THAT(heard, ElementsAre("3 True", "18 False"));
  // Each copy of this blueprint brings 6 fragments and 6 experience, so three bring 18 of both.
  EXPECT_EQ(LocalUser::BCur(), fragments + 18);
  EXPECT_EQ(LocalUser::Exp(), exp + 18);
  EXPECT_EQ(blueprint->CurrentCount(), 17);
}

TEST_F(PurchasesTest, ALevelReachedBySellingIsToldAtOnce) {
  {
    const auto held = Server.Hold();
    // Selling three copies adds 18, and 413 is enough for the second level. The client has to show
    // it from the answer to the sale, without reading the player's data again.
    Me()["experience"] = 395;
  }
  Load();
  Shop().SellBlueprints(FindBlueprint(3), 3, {});
  EXPECT_TRUE(Await([] { return LocalUser::Level() == 2; }));
  ExpectAgreement();
}

// ---- set packs

class SetPackTest : public PurchasesTest {
 protected:
  // The list of items is itself JSON, kept as text within the record. The 77 comes back in the
  // messages about items that can't be given.
  static std::shared_ptr<Bank::BankSetPack> Pack(const std::string& items) {
    JSON_BankItemPackageBase json;
    json.i = 77;
    json.il = items;
    return Bank::BankSetPack::Create(json);
  }
};

TEST_F(SetPackTest, PartsGoToTheFirstWeaponThatTheyFit) {
  // Two machine guns, two parts for them, and one that fits neither.
  const auto pack = Pack(R"([{"it":1,"id":42},{"it":1,"id":43},{"it":8,"id":1},{"it":8,"id":12},{"it":8,"id":13}])");
  // Applies the contents as if the pack had been paid for already.
  Shop().ApplyBankSetPack(pack);
  AwaitAnswers();
  // Both parts fit both guns, but the first in the list gets them. Part 13 fits neither and still
  // becomes his.
  EXPECT_EQ(Weapon(42)->PartSlot().Parts().size(), 2u);
  EXPECT_THAT(Weapon(43)->PartSlot().Parts(), IsEmpty());
  EXPECT_TRUE(Find(Shop().WeaponParts(), 13)->IsBuyed());
  EXPECT_THAT(_ear.Take(), ElementsAre("weapon", "weapon", "part", "part", "part", "pack"));

  EXPECT_TRUE(Shop().IsPackBuyied(*pack));

  Shop().ApplyBankSetPack(Pack(R"([{"it":1,"id":44},{"it":8,"id":1}])"));
  AwaitAnswers();
  EXPECT_THAT(Weapon(44)->PartSlot().Parts(), IsEmpty()) << "He has that part on another weapon";
}

// An entry of unknown type and a card that doesn't exist are reported, and the others are given
// all the same. Amounts are added to what he has: ten grenades and 5 make 15, twenty blueprints
// and 2 make 22.
TEST_F(SetPackTest, GivesAllThatItCan) {
  const int gold = LocalUser::RCur();
  const int keys = LocalUser::PVPCur();
  const auto pack = Pack(
      R"([{"it":12,"id":1},{"it":7,"id":4,"v":15},{"it":7,"id":10,"v":5},{"it":9,"id":99,"v":1},{"it":5,"id":3,"v":2},
    {"it":11,"id":7},{"it":11,"id":777},{"it":10,"id":2},{"it":20,"v":100},{"it":21,"v":10},{"it":22,"v":1}])");
  Shop().ApplyBankSetPack(pack);
  AwaitAnswers();
  EXPECT_EQ(Grenade(4)->Count(), 15);
  EXPECT_EQ(Grenade(10)->Count(), 15) << "he had ten";
  EXPECT_EQ(FindBlueprint(3)->CurrentCount(), 22);
  EXPECT_EQ(LocalUser::CardID(), 7);
  EXPECT_TRUE(Inventory::HaveItemWithID(Inventory::Instance().Cards(), 7));
  EXPECT_EQ(LocalUser::VCur(), 50'100);
  EXPECT_EQ(LocalUser::RCur(), gold + 10);
  EXPECT_EQ(LocalUser::PVPCur(), keys + 1);
  // Blueprints, cards and currencies come without an event of their own, so only these are heard,
  // with the pack at the end.
  EXPECT_THAT(_ear.Take(), ElementsAre("grenade", "grenade", "killstreak", "pack"));
  Run(10);
  EXPECT_THAT(TakeErrors(), testing::AllOf(testing::Contains(testing::HasSubstr("Unknown item type=NONE. pack=77")),
                                           testing::Contains(testing::HasSubstr("Cant find card with id=777"))));
}

// ---- rewards of seasons

using Type = Seasons::SeasonData::RewardItem::RewardItemType;

// Makes a season whose only step has this reward, and takes it. What value means depends on the
// type: an id, an amount, or hours for premium. This gives on the client only, so a test that
// compares both sides has to write the server's record itself.
void TakeStep(Type type, int value, int count = 0) {
  JSON_SeasonData json;
  json.il.emplace();
  json.il->push_back({.v = value, .vT = static_cast<int>(type), .vC = count});
  const auto data = std::make_shared<Seasons::SeasonData>(json);
  Seasons::UserSeasonPass season(data->ID());
  EXPECT_TRUE(season.InitSeasonData(data));
  ShopManager::Instance().ApplyUserSeasonReward(season);
}

TEST_F(PurchasesTest, ASeasonGivesAWeaponWithItsSkinAndNoKillstreakBelowHisOwn) {
  // Changes the goods on the server: weapon 43 now comes with part 61. The client learns of it
  // through FillShop, which therefore has to come later.
  Server.Set("weapons/43/skin=61");
  {
    const auto held = Server.Hold();
    Me()["inventory"]["ks"] = {{{"id", 12}}};
  }
  FillShop();
  Load();
  {
    const auto held = Server.Hold();
    // Books the weapon on the server, as the step below gives it on the client. Both must then
    // agree on the weapon and on its skin.
    server::Give(Server.TheWorld(), Me(), "we", 43, 0);
  }
  TakeStep(Type::WEAPON, 43);
  // He has killstreak 12 already, so the lower one must not be added. The server got no record of
  // it, and the comparison would show it.
  TakeStep(Type::KILLSTRIKE, 1);
  ExpectAgreement();
  ExpectTheSameWeapons();
}

TEST_F(PurchasesTest, SeasonsGiveWhatTheirStepSays) {
  TakeStep(Type::VCUR, 100);
  EXPECT_EQ(LocalUser::VCur(), 50'100);
  // The value counts hours: 24 of them make 86'400 seconds, without the extra minute of rented
  // items.
  TakeStep(Type::PREMIUM, 24);
  EXPECT_NEAR(LocalUser::PremiumData()->RentTotalSecLeft(), 86'400, 2);
  TakeStep(Type::WEAPON, 43);
  TakeStep(Type::WEAR, 13);
  TakeStep(Type::WEAPON_PART, 2);
  // The third argument is the number of pieces, here five boosters with the id 3.
  TakeStep(Type::BOOSTER, 3, 5);
  TakeStep(Type::KILLSTRIKE, 3);
  EXPECT_THAT(_ear.Take(), ElementsAre("weapon", "wear", "part", "booster", "killstreak"));
  EXPECT_TRUE(Inventory::Instance().HaveItemWithID(Weapon(43)));
  EXPECT_TRUE(Weapon(43)->IsNewlyAdded());
  EXPECT_EQ(Find(Shop().Boosters(), 3)->Count(), 5);
  TakeStep(Type::CARD, 7);
  EXPECT_EQ(LocalUser::CardID(), 7);
  const std::size_t chests = Inventory::Instance().Chests().size();
  TakeStep(Type::CHEST, 3);
  EXPECT_EQ(Inventory::Instance().Chests().size(), chests + 1);
  EXPECT_THAT(TakeErrors(), IsEmpty());
  // Rewards that can't be found, or have no known type, are reported with their value and don't
  // throw.
  TakeStep(Type::CHEST, 29);
  TakeStep(Type::MEDAL, 999);
  TakeStep(Type::NONE, 5);
  EXPECT_THAT(TakeErrors(),
              ElementsAre("ERROR! [ShopManager.ApplyUserSeasonReward] Can`t find chest with type 29",
                          "ERROR! [ShopManager.ApplyUserSeasonReward] Can`t find medal with id 999",
                          "ERROR! [ShopManager.ApplyUserSeasonReward] Unknown reward type NONE. RewardValue=5"));
}

}  // namespace
