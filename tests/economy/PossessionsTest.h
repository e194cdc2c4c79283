/*
 * Waits until all requests are answered and then compares what the client shows with the server's
 * record of the same player: the currencies first, then each shelf of the inventory by id and
 * count.
 */
#pragma once

#include "tests/profile/EquipmentTest.h"

namespace test {

// A player who gets and buys things, and a look at whether the client and the server agree on what he has.
class PossessionsTest : public EquipmentTest {
 protected:
  // Once everything is answered.
  void ExpectAgreement() {
    ASSERT_TRUE(Await(&Ajax::Complete));
    // Keeps the server's data from changing while it is read.
    const auto held = Server.Hold();
    const server::Json& info = Me()["info"];
    EXPECT_EQ(LocalUser::VCur(), info["vcur"]);
    EXPECT_EQ(LocalUser::RCur(), info["rcur"]);
    EXPECT_EQ(LocalUser::PVPCur(), info["pcur"]);
    Inventory& mine = Inventory::Instance();
    // For things that he has or hasn't, without a number. It matches the 1 that Compare takes
    // where the server's record has no cnt.
    const auto once = [](const auto&) { return 1; };
    Compare("we", mine.Weapons(), &JexItem::ItemID, once);
    Compare("wr", mine.Wears(), &JexItem::ItemID, once);
    Compare("wep", mine.WeaponParts(), &JexItem::ItemID, once);
    Compare("ks", mine.Killstreaks(), &JexItem::ItemID, once);
    Compare("cd", mine.Cards(), &JexItem::ItemID, once);
    Compare("en", mine.Enhancers(), &JexItem::ItemID, once);
    Compare("gr", mine.Grenades(), &JexItem::ItemID, &ConsumableJexItem::Count);
    Compare("bo", mine.Boosters(), &JexItem::ItemID, &ConsumableJexItem::Count);
    Compare("bp", mine.Blueprint(), &Blueprint::ID, &Blueprint::CurrentCount);
    Compare("ch", mine.Chests(), &InventoryChest::Type, &InventoryChest::Count);
  }

 private:
  // The getters are called through std::invoke, so member functions and the lambda above both fit.
  // Items with the same id are added up on the client's side.
  template <class List, class GetID, class GetCount>
  void Compare(const char* shelf, const List& items, GetID id, GetCount count) {
    std::map<int, int> client;
    for (const auto& item : items) {
      client[static_cast<int>(std::invoke(id, *item))] += static_cast<int>(std::invoke(count, *item));
    }
    std::map<int, int> server;
    for (const server::Json& item : Me()["inventory"][shelf]) {
      // A record without an id is known by its cT, as with chests.
      server[item.value("id", item.value("cT", 0))] = item.value("cnt", 1);
    }
    EXPECT_EQ(client, server) << shelf;
  }
};

}  // namespace test
