/*
 * Changes kits, weapon parts, the card and medals, buys further kits, and compares what the client
 * shows with the requests it sent and with what the servers hold. Server.Break spoils the answers
 * for one path, and a test then waits until Ajax::Complete before it compares, because repeated
 * requests count as open until they are settled. Taken waits for a total number of changes since
 * the start, which the game-logic server takes on a thread of its own. Changes to a kit go out by
 * themselves, while parts wait for SendChangesToAjax. A refused kit change stays on the client,
 * but refused parts are taken back.
 */
#include "data/catalogue/Assemblage.h"
#include "profile/MedalSlot.h"
#include "profile/WeaponPartSlot.h"
#include "tests/profile/EquipmentTest.h"

namespace {

using server::Fault;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// What the player equips reaches both servers.
class KitChangesTest : public test::EquipmentTest {
 protected:
  // The spare items must be given before Load, or the client would not own them and could not
  // equip them.
  KitChangesTest() {
    for (const int id : {42, 43}) {
      Give("we", {{"id", id}, {"eD", 0}});
    }
    Give("wr", {{"id", 12}});
    Give("gr", {{"id", 2}, {"cnt", 5}});
    Give("bo", {{"id", 2}, {"cnt", 5}});
    Give("ks", {{"id", 2}});
    for (const int id : {1, 61, 71}) {
      Give("wep", {{"id", id}});
    }
    Load();
  }
  static std::shared_ptr<::Booster> Booster(int id) { return Find(ShopManager::Instance().Boosters(), id); }
  static std::shared_ptr<WeaponPart> Part(int id) { return Find(ShopManager::Instance().WeaponParts(), id); }
  // The price is told to both sides, the server's settings and the client's Configuration, so that
  // they agree on what a kit costs.
  void SellKitsForCredits() {
    constexpr const char* PRICE = R"({"vcur":3000,"rcur":0})";
    Server.Set(Format("settings/price of the second kit={0}", PRICE));
    Server.Set(Format("settings/price of the third kit={0}", PRICE));
    Configuration::Update({{60, PRICE}, {61, PRICE}});
  }
  // The ids in all places of a kit, as the player sees it and as it is saved.
  static std::vector<int> Shown(int kit) {
    std::vector<int> ids;
    const auto add = [&ids](const auto& places, int count) {
      // Places are counted from 1, as in the s1, s2 of the requests.
      for (int place = 1; place <= count; ++place) {
        ids.push_back(places.GetSlotID(place));
      }
    };
    add(Kit(kit).WeaponSlot(), 3);
    add(Kit(kit).GrenadeSlot(), 2);
    add(Kit(kit).BoosterSlot(), 1);
    add(Kit(kit).KillStreakSlot(), 2);
    // The order hats, gloves, shirts has to match ha, gl, sh in Saved, since the two lists are
    // compared element by element.
    for (const JexWearType type : {JexWearType::Hats, JexWearType::Gloves, JexWearType::Shirts}) {
      const auto wear = Kit(kit).View()[type];
      // A type with nothing on becomes 0, which is how the server stores an empty place.
      ids.push_back(wear == nullptr ? 0 : wear->ItemID());
    }
    return ids;
  }
  // Gives eleven ids in the same order as Shown. A kit that the server doesn't have yields -1 in
  // all of them, so it can't be mistaken for an empty one.
  std::vector<int> Saved(int kit) {
    std::vector<int> ids;
    // The first element names its type and the others follow it; with braces alone the loop could
    // not deduce one.
    for (const auto& [part, place] : {std::pair("we", "s1"),
                                      {"we", "s2"},
                                      {"we", "s3"},
                                      {"gr", "s1"},
                                      {"gr", "s2"},
                                      {"bo", "s1"},
                                      {"ks", "s1"},
                                      {"ks", "s2"},
                                      {"wr", "ha"},
                                      {"wr", "gl"},
                                      {"wr", "sh"}}) {
      ids.push_back(InKit(part, place, kit));
    }
    return ids;
  }
  // The id of the part at a place of a weapon, as the server has it. The player must own the
  // weapon there, since the result of Owned is used unchecked.
  int OnWeapon(int weapon, const char* place) {
    const auto held = Server.Hold();
    return (*Me().Owned("we", weapon))[place];
  }
};

TEST_F(KitChangesTest, EachSendsTheWholeSet) {
  Weapon(42)->EquipToLocalUser();
  Wear(12)->EquipToLocalUser();
  Grenade(2)->EquipToLocalUser();
  Booster(2)->EquipToLocalUser();
  Kit().KillStreakSlot().Set(KillStreak(2), KillStreakSlot::Slot::Second);
  // The order is left open, as the five requests are independent of each other.
  EXPECT_THAT(Taken(5),
              testing::UnorderedElementsAre(server::Change::UserKitSetWeapon, server::Change::UserKitSetWear,
                                            server::Change::UserKitSetGrenade, server::Change::UserKitSetBooster,
                                            server::Change::UserKitSetKillstrike));
  // Each request names all places of its kind, also the unchanged ones: the new weapon 42 travels
  // with 31 and 11, and empty places go as 0.
  EXPECT_THAT(Requests("ukit/"),
              testing::UnorderedElementsAre("ukit/swe/&sid=1&s1=42&s2=31&s3=11&s4=0&s5=0&s6=0&s7=0",
                                            "ukit/swr/&sid=1&ha=12&ma=0&gl=31&sh=41&pa=51&bo=61&ba=0&ot=0&he=91",
                                            "ukit/sgr/&sid=1&s1=2&s2=3&s3=0", "ukit/sbo/&sid=1&s1=2&s2=0",
                                            "ukit/sks/&sid=1&s1=1&s2=2"));
  // What is there already is no change.
  Weapon(42)->EquipToLocalUser();
  Wear(12)->EquipToLocalUser();
  Grenade(2)->EquipToLocalUser();
  Booster(2)->EquipToLocalUser();
  // Asked at once, without waiting: had one of the four calls made a request, it would still be
  // open.
  EXPECT_TRUE(Ajax::Complete());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// However the answers come, the last choice counts at both servers.
TEST_F(KitChangesTest, TheServersEndWithWhatThePlayerSees) {
  // The ways in which an answer can fail to come, come late or be of no use. Each of them meets a
  // request for the weapons.
  const Fault faults[] = {{.What = Fault::Kind::Lose},
                          {.What = Fault::Kind::Ignore},
                          {.What = Fault::Kind::Delay, .Milliseconds = 200},
                          {.What = Fault::Kind::Refuse},
                          {.What = Fault::Kind::Answer, .Text = "no JSON"}};
  // Carries the total from round to round, since Taken counts from the start and a round may add
  // more than one change.
  std::size_t taken = 0;
  for (const Fault& fault : faults) {
    // With 41 the last choice is a change of its own, in the first round even back to the start.
    // With 43 it repeats the choice before it and adds nothing.
    for (const int last : {41, 43}) {
      // Set before the first choice, so that the fault strikes while the later choices are being
      // made.
      Server.Break("ukit/swe/", fault);
      Weapon(42)->EquipToLocalUser();
      Weapon(43)->EquipToLocalUser();
      Weapon(last)->EquipToLocalUser();
      ASSERT_TRUE(Await(&Ajax::Complete));
      EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(last));
      EXPECT_EQ(InKit("we", "s1"), last) << static_cast<int>(fault.What);
      taken = Taken(taken + 1).size();
    }
  }
}

TEST_F(KitChangesTest, SoDoesTheLastCardAndTheLastMedals) {
  const std::vector<std::shared_ptr<Medal>>& medals = MedalsList::Instance().Medals();
  // Marked as bought on the client, so that they can be worn.
  for (const std::shared_ptr<Medal>& medal : medals) {
    medal->SetBuyed(true);
  }
  const auto inProfile = [this](const char* key) {
    const auto held = Server.Hold();
    return Me()["pr"][key].get<int>();
  };
  // Sets both places in one call, and the second stays empty.
  const auto wear = [](const std::shared_ptr<Medal>& medal) { LocalUser::MedalSlot().SetMedals(medal, nullptr); };
  // The first requests have to be repeated.
  Server.Break("pr/scid/", {.What = Fault::Kind::Ignore});
  Server.Break("pr/smed/", {.What = Fault::Kind::Ignore});
  LocalUser::SetCardId(7);
  wear(medals[medals.size() - 2]);
  // Both first requests must have reached the server before the new choice is made, so that it
  // comes while they are still unsettled.
  ASSERT_TRUE(Await([this] { return Requests("pr/").size() == 2; }));
  LocalUser::SetCardId(8);
  wear(medals.back());
  // Two cards and two sets of medals: the first choices arrive by being repeated, and the later
  // ones after them.
  Taken(4);
  EXPECT_EQ(LocalUser::CardID(), 8);
  EXPECT_EQ(inProfile("cid"), 8);
  EXPECT_EQ(inProfile("mid1"), medals.back()->ItemID());
}

TEST_F(KitChangesTest, ARefusedOneStaysAndGoesWithTheNext) {
  Server.Break("ukit/swe/", {.What = Fault::Kind::Refuse});
  Weapon(42)->EquipToLocalUser();
  ASSERT_TRUE(Await(&Ajax::Complete));
  // A refusal doesn't undo the choice: the client shows 42 while the server still has 41.
  EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(42));
  EXPECT_EQ(InKit("we", "s1"), 41);
  // Taking out another weapon sends the whole set, and so brings 42 to the server as well.
  Kit().WeaponSlot().Unset(Weapon(11), false);
  // The refused request is not among the changes taken, so there is just this one.
  EXPECT_THAT(Taken(1), ElementsAre(server::Change::UserKitSetWeapon));
  EXPECT_EQ(InKit("we", "s1"), 42);
  EXPECT_EQ(InKit("we", "s3"), 0);
}

TEST_F(KitChangesTest, WeaponsThatAreNotOwnedLeaveTheirPlaceEmpty) {
  // The place doesn't keep the weapon it had: 41 goes, nothing comes in, and the empty place is
  // saved too.
  Kit().WeaponSlot().Set(Weapon(44), true);
  EXPECT_EQ(Kit().WeaponSlot()[1], nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("You cant equip not buyed weapon")));
  Taken(1);
  EXPECT_EQ(InKit("we", "s1"), 0);
}

TEST_F(KitChangesTest, AKitHoldsOneKillstreakOfEachType) {
  using enum KillStreakSlot::Slot;
  LocalKillStreakSlot& places = Kit().KillStreakSlot();
  KillStreak(12)->SetBuyed(true);
  places.Set(KillStreak(12), Second);  // a radar like the first
  EXPECT_THAT(TakeErrors(),
              ElementsAre("[LocalKillStreakSlot.Set] You already have Radar (Radar) in slot First(1). You "
                          "can`t use killstreaks with the same types in the same user kit! Killstreak "
                          "tried to equip Radar (Radar_Sup)"));
  // Neither a place that is no real one nor null in both places changes anything, so no request
  // may be open after these two calls.
  places.Set(KillStreak(1), Last);
  places.Set(nullptr, First, nullptr, Second);
  EXPECT_TRUE(Ajax::Complete());
  // The rule looks at the other place only. Here the new radar replaces the one of its own type,
  // which is allowed.
  places.Set(KillStreak(12), First);
  EXPECT_EQ(places[First], KillStreak(12));
  places.Unset(KillStreak(12), First);
  EXPECT_FALSE(places.IsSet(First));
  Taken(1);
  EXPECT_EQ(InKit("ks", "s1"), 0);
}

TEST_F(KitChangesTest, WearsGoByTypeAndSetsAtOnce) {
  LocalPlayerView& view = Kit().View();
  std::vector<std::size_t> olds;
  view.OnWearsDressed.Add(
      &view, "test", [&](const PlayerView::WearList&, const PlayerView::WearList& old) { olds.push_back(old.size()); });
  view.Undress(Wear(12));  // another hat is on
  EXPECT_TRUE(Ajax::Complete());
  // The hat and the wear for the head go on in one step, so the event comes once, with both former
  // wears in its list.
  view.Dress({Wear(12), Wear(91)});
  EXPECT_THAT(olds, ElementsAre(2));
  view.Undress(JexWearType::Hats);
  EXPECT_FALSE(view.IsTypeDressed(JexWearType::Hats));
  // One change for dressing and one for undressing. The attempt with the wrong hat sent nothing.
  Taken(2);
  EXPECT_EQ(InKit("wr", "ha"), 0);

  // The items are a JSON text inside the JSON, hence the escaped quotes.
  const auto set =
      std::make_shared<Assemblage>(engine::JsonNode::Parse(R"({"id":1,"items":"[{\"it\":3,\"id\":12}]"})"));
  // The record names its items by id only, so they are looked up in the shop before the set can be
  // put on.
  set->SyncWithShop();
  view.DressAssemblage(set);
  Taken(3);
  EXPECT_EQ(InKit("wr", "ha"), 12);
}

// ---- parts

TEST_F(KitChangesTest, PartsAreSentWhenAskedFor) {
  LocalWeaponPartSlot& parts = Weapon(41)->PartSlot();
  Inventory& inventory = Inventory::Instance();
  // The part before and the part after the last change.
  std::vector<std::shared_ptr<WeaponPart>> heard;
  inventory.OnWeaponPartHasBeenSetEvent.Add(&inventory, "test",
                                            [&](const ::Weapon&, const std::shared_ptr<WeaponPart>& previous,
                                                const std::shared_ptr<WeaponPart>& part) { heard = {previous, part}; });
  // Nothing differs from what the server knows, so there is nothing to send.
  EXPECT_FALSE(parts.SendChangesToAjax());
  inventory.SetWeaponPart(Weapon(41), Part(1));
  EXPECT_THAT(heard, ElementsAre(nullptr, Part(1)));
  inventory.SetWeaponPart(Weapon(41), Part(61));
  // Part 42 came with the weapon and has the same type as 61, so it is the one replaced.
  EXPECT_THAT(heard, ElementsAre(Part(42), Part(61)));
  inventory.SetWeaponPart(Weapon(41), Part(71));
  EXPECT_TRUE(Ajax::Complete());
  // The three changes go out as one request: parts 1, 61 and 71 at places 1, 6 and 7.
  EXPECT_TRUE(parts.SendChangesToAjax());
  EXPECT_THAT(Taken(1), ElementsAre(server::Change::SetWeaponPart));
  EXPECT_THAT(Requests("ukit/"), ElementsAre("ukit/swep/&wid=41&s1=1&s2=0&s3=0&s4=0&s5=0&s6=61&s7=71"));
  LoadInventory();
  EXPECT_TRUE(parts.IsSet(Part(1)) && parts.IsSet(Part(61)) && parts.IsSet(Part(71))) << "they are there again";
  // Parts that were just read from the server must not be taken for changes of the player.
  EXPECT_FALSE(parts.SendChangesToAjax());
  inventory.UnsetWeaponPart(Weapon(41), Part(1));
  EXPECT_FALSE(parts.IsSet(WeaponPart::Type::OPTIC));
}

TEST_F(KitChangesTest, PartsEndAsTheServerKnowsThem) {
  LocalWeaponPartSlot& parts = Weapon(41)->PartSlot();
  int responses = 0;
  parts.OnResponse.Add(&parts, "test", [&] { ++responses; });
  // Kept to see that a refusal also takes back the power that the part added.
  const float power = parts.TotalPowerPoints();

  Server.Break("ukit/swep/", {.What = Fault::Kind::Refuse});
  parts.Set(Part(1), true);
  ASSERT_TRUE(parts.SendChangesToAjax());
  ASSERT_TRUE(Await(&Ajax::Complete));
  // Unlike a refused kit, refused parts return to what the server has.
  EXPECT_FALSE(parts.IsSet(WeaponPart::Type::OPTIC));
  EXPECT_EQ(parts.TotalPowerPoints(), power);
  EXPECT_EQ(responses, 1);

  // The first is agreed to, and the second, made meanwhile, is refused.
  Server.Break("ukit/swep/", {.What = Fault::Kind::Delay, .Milliseconds = 100});
  parts.Set(Part(1), true);
  parts.SendChangesToAjax();
  // The refused request before was the first, so two mean that the delayed one has arrived. Only
  // then may the next fault be set, or it could strike the wrong request.
  ASSERT_TRUE(Await([this] { return Requests("ukit/swep/").size() == 2; }));
  Server.Break("ukit/swep/", {.What = Fault::Kind::Refuse});
  parts.Set(Part(61), true);
  parts.SendChangesToAjax();
  ASSERT_TRUE(Await(&Ajax::Complete));
  // Three requests, but two responses: the delayed one and the one made meanwhile are reported
  // together.
  EXPECT_EQ(responses, 2);
  // Going back means going to what was last agreed: part 1 stays, and 61 gives way to 42.
  EXPECT_TRUE(parts.IsSet(Part(1)) && parts.IsSet(Part(42)));
  EXPECT_EQ(OnWeapon(41, "s1"), 1);
  EXPECT_EQ(OnWeapon(41, "s6"), 42);
}

TEST_F(KitChangesTest, AnUpgradeTakesOverPartsAndPlaces) {
  Weapon(41)->PartSlot().Set(Part(1), false);
  // The parts pass along the chain 41, 1041, 2041, one level at a time. Weapon 42 is no upgrade of
  // 41, so it gets nothing.
  Weapon(1041)->PartSlot().CopyValuesFromPrevUpgradeLevel(&Weapon(41)->PartSlot());
  Weapon(2041)->PartSlot().CopyValuesFromPrevUpgradeLevel(&Weapon(1041)->PartSlot());
  Weapon(42)->PartSlot().CopyValuesFromPrevUpgradeLevel(&Weapon(41)->PartSlot());
  EXPECT_TRUE(Weapon(2041)->PartSlot().IsSet(Part(1)));
  EXPECT_FALSE(Weapon(42)->PartSlot().IsSet(Part(1)));

  UserKitsController& kits = *LocalUser::KitsCtrl();
  // An upgrade has to be owned before it goes into the kit, since a weapon that isn't bought would
  // leave the place empty.
  Weapon(1041)->SetBuyed(true);
  KillStreak(12)->SetBuyed(true);
  // Without a former weapon, or with one that the kit doesn't hold, the kit stays as it is. Had
  // either call put 43 in, the upgrade of 41 would no longer find its place.
  kits.ProcessWeaponUpgradePurchasing(nullptr, Weapon(43));
  kits.ProcessWeaponUpgradePurchasing(Weapon(42), Weapon(43));
  kits.ProcessWeaponUpgradePurchasing(Weapon(41), Weapon(1041));
  EXPECT_EQ(Kit().WeaponSlot()[1], Weapon(1041));
  EXPECT_EQ(kits.GetKillStreakUpgradeEquippedSlot(KillStreak(1)->UpgradeID()), KillStreakSlot::Slot::First);
  kits.ProcessKillStreakUpgradePurchasing(KillStreak(1), KillStreak(12), KillStreakSlot::Slot::First);
  EXPECT_EQ(Kit().KillStreakSlot()[1], KillStreak(12));
  EXPECT_EQ(kits.GetKillStreakUpgradeEquippedSlot(99), KillStreakSlot::Slot::None);
}

// ---- one more kit, for credits, since no popup can ask here whether he really wants to pay gold

TEST_F(KitChangesTest, ANewKitBeginsWithWhatTheLastOneHolds) {
  SellKitsForCredits();
  LocalUser::SetVCur(3000);
  {
    const auto held = Server.Hold();
    Me()["info"]["vcur"] = 3000;
  }
  std::vector<std::shared_ptr<UserKit>> bought;
  // Returns only when the purchase is settled, so the checks after it see the final state. The
  // list is cleared first, so that it tells of this purchase alone.
  const auto buy = [&](int slot) {
    bought.clear();
    LocalUser::KitsCtrl()->BuyNewSlot(slot, [&](const std::shared_ptr<UserKit>& kit) { bought.push_back(kit); });
    ASSERT_TRUE(Await(&Ajax::Complete));
  };
  // A refusal and an unreadable answer end alike: the callback gets null, the kit stays unbought
  // and no credits are lost.
  for (const char* refusal : {R"({"result":false,"code":101})", "no JSON"}) {
    Answer("ukit/bkit/", refusal);
    buy(2);
    EXPECT_THAT(bought, ElementsAre(nullptr));
    EXPECT_TRUE(Kit(2).IsEmpty());
    EXPECT_EQ(LocalUser::VCur(), 3000);
  }
  // Makes the first kit differ from its initial state, so that a real copy can be told from a
  // default.
  Weapon(42)->EquipToLocalUser();
  Server.Break("ukit/bkit/", {.What = Fault::Kind::Lose});
  buy(2);
  ASSERT_EQ(bought.size(), 1u);
  EXPECT_EQ(bought[0], LocalUser::SelectedKit());
  EXPECT_EQ(LocalUser::VCur(), 0);
  // One change for weapon 42, one for the purchase and five for the contents of the new kit make
  // 7. The purchase must be there once, though its answer was lost and it had to be asked for
  // again.
  EXPECT_THAT(Taken(7), testing::Contains(server::Change::BuyUserKit).Times(1));
  for (const auto& [part, place, id] : std::vector<std::tuple<const char*, const char*, int>>{
           {"we", "s1", 42}, {"we", "s3", 11}, {"wr", "he", 91}, {"gr", "s2", 3}, {"bo", "s1", 1}, {"ks", "s1", 1}}) {
    EXPECT_EQ(InKit(part, place, 2), id) << part << place;
  }
  EXPECT_EQ(Kit(2).WeaponSlot()[1], Weapon(42));
  EXPECT_EQ(Kit(2).GrenadeSlot()[2], Grenade(3));

  // There is no seventh kit, so the callback isn't called at all, not even with null.
  buy(7);
  EXPECT_THAT(bought, IsEmpty());
}

TEST_F(KitChangesTest, AThirdKitIsLikeTheSecondForBothSidesWhateverAnswersGetLost) {
  SellKitsForCredits();
  {
    const auto held = Server.Hold();
    server::Json& kits = Me()["ukit"];
    for (server::Json& part : kits) {
      server::Json second = part[0];
      second["sid"] = 2;
      part.push_back(second);
    }
    // The second kit gets other items than the first, and some empty places, so that a third kit
    // copied from the first would be noticed.
    kits["we"][1]["s1"] = 43;
    kits["gr"][1]["s1"] = 2;
    kits["bo"][1]["s1"] = 0;
    kits["ks"][1]["s1"] = 2;
    kits["wr"][1]["ha"] = 0;
  }
  // No lost answer, one, and several in a row.
  for (const int lost : {0, 1, 6}) {
    {
      const auto held = Server.Hold();
      Me()["info"]["vcur"] = 3000;
      for (server::Json& part : Me()["ukit"]) {
        // Removes the third kit of the round before, so that each round buys it anew.
        part.erase(part.begin() + 2, part.end());
      }
    }
    Load();
    if (lost > 0) {
      Server.Break("ukit/bkit/", {.What = Fault::Kind::Lose, .Times = lost});
    }
    LocalUser::KitsCtrl()->BuyNewSlot(3, {});
    ASSERT_TRUE(Await(&Ajax::Complete));
    ASSERT_FALSE(Kit(3).IsEmpty()) << lost;
    EXPECT_EQ(Shown(3), Shown(2)) << lost;
    EXPECT_EQ(Saved(3), Shown(3)) << lost;
  }
}

TEST_F(KitChangesTest, ANewKitIsFoundWhenNoAnswerCame) {
  SellKitsForCredits();
  // The client and the server keep the balance separately, so both have to be set.
  const auto setBalance = [this](int amount) {
    const auto held = Server.Hold();
    Me()["info"]["vcur"] = amount;
    LocalUser::SetVCur(amount);
  };
  std::vector<std::shared_ptr<UserKit>> bought;
  const auto buy = [&] {
    LocalUser::KitsCtrl()->BuyNewSlot(2, [&](const std::shared_ptr<UserKit>& kit) { bought.push_back(kit); });
  };
  setBalance(3000);
  // Times of -1 keeps the fault up for each further try, so the purchase never happens and the
  // callback gets null.
  Server.Break("ukit/bkit/", {.What = Fault::Kind::Ignore, .Times = -1});
  buy();
  ASSERT_TRUE(Await(&Ajax::Complete));
  EXPECT_THAT(bought, ElementsAre(nullptr));
  EXPECT_EQ(LocalUser::VCur(), 3000);

  bought.clear();
  Server.Break("ukit/bkit/", {.What = Fault::Kind::Lose});
  // Requests of the purchase before are still in the list, so only a higher number shows a new
  // one.
  const std::size_t before = Requests("ukit/bkit/").size();
  buy();
  // The server has to sell the kit on this request before all later ones are ignored. Otherwise
  // nothing would be bought.
  ASSERT_TRUE(Await([&] { return Requests("ukit/bkit/").size() > before; }));
  Server.Break("ukit/bkit/", {.What = Fault::Kind::Ignore, .Times = -1});
  ASSERT_TRUE(Await(&Ajax::Complete));
  // No answer ever told of the sale, yet the kit must be found, selected and paid for once.
  ASSERT_EQ(bought.size(), 1u);
  ASSERT_NE(bought[0], nullptr);
  EXPECT_EQ(bought[0], LocalUser::SelectedKit());
  EXPECT_EQ(Kit(2).WeaponSlot()[1], Weapon(41));
  EXPECT_EQ(LocalUser::VCur(), 0);
}

}  // namespace
