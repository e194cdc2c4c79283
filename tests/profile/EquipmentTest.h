#pragma once

#include "boot/Auth.h"
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/config/Configuration.h"
#include "data/json/BaseLists.h"
#include "data/json/JSONHelper.h"
#include "economy/Chests.h"
#include "economy/ShopManager.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "progression/DailyQuestsManager.h"
#include "tests/network/web/WebTest.h"

namespace test {

// A player who is logged in at all the servers, with the goods that they offer. Who changes what the server knows loads
// afterwards.
class EquipmentTest : public WebTest {
 protected:
  EquipmentTest() {
    Auth::Check();
    EXPECT_TRUE(Await([] { return Auth::UserID() != 0; }));
    FillShop();
    ConnectionManager::Instance().Restart();
    EXPECT_TRUE(Await([] { return ConnectionManager::GMNetworkManager().Connected(); }));
  }
  ~EquipmentTest() override { ConnectionManager::Instance().Disponse(); }

  // As at the start of the game.
  void Load() {
    LocalUser::Init(Fetch(WebUrls::USER_INFO_EXTENDED_URL()));
    LoadInventory();
  }
  void LoadInventory() {
    Inventory::Instance().Init(
        JSONHelper::ReadAnswer<GameLogic::JSON::JSON_Inventory>(Fetch(WebUrls::USER_INVENTORY())));
  }
  static UserKit& Kit(int slot = 1) { return *(*LocalUser::KitsCtrl())[slot]; }

  template <class T>
  static std::shared_ptr<T> Find(const std::vector<std::shared_ptr<T>>& list, int id) {
    return ShopManager::Find(list, id);
  }
  static std::shared_ptr<::Weapon> Weapon(int id) { return Find(ShopManager::Instance().Weapons(), id); }
  static std::shared_ptr<::Wear> Wear(int id) { return Find(ShopManager::Instance().Wears(), id); }
  static std::shared_ptr<::Grenade> Grenade(int id) { return Find(ShopManager::Instance().Grenades(), id); }
  static std::shared_ptr<::KillStreak> KillStreak(int id) { return Find(ShopManager::Instance().KillStreaks(), id); }

  // ---- what the web server knows of the player
  void Give(const std::string& shelf, const server::Json& item) {
    const auto held = Server.Hold();
    Me()["inventory"][shelf].push_back(item);
  }
  int InKit(const std::string& part, const std::string& place, int kit = 1) {
    const auto held = Server.Hold();
    for (const server::Json& each : Me()["ukit"][part]) {
      if (each["sid"] == kit) {
        return each[place];
      }
    }
    return -1;
  }
  void PutInKit(const std::string& part, const std::string& place, int id) {
    const auto held = Server.Hold();
    Me()["ukit"][part][0][place] = id;
  }
  server::Player& Me() { return *Server.TheWorld().Find(static_cast<int>(Auth::UserID())); }

  // What the game-logic server saves comes from a thread of its own, on a busy machine long after the web server's
  // answer. The comparison that follows tells what never came.
  void AwaitSave() {
    Await([this] {
      const auto held = Server.Hold();
      const server::Json& info = Me()["info"];
      return Ajax::Complete() && info["vcur"] == LocalUser::VCur() && info["pcur"] == LocalUser::PVPCur() &&
             info["lvl"] == LocalUser::Level();
    });
  }

  // The changes that the game-logic server took, once all requests are answered.
  std::vector<server::Change> Taken(std::size_t count) {
    std::vector<server::Change> taken;
    EXPECT_TRUE(Await([&] {
      const auto held = Server.Hold();
      taken.clear();
      for (const server::World::TakenChange& change : Server.TheWorld().Taken) {
        EXPECT_TRUE(change.IsAccepted) << NameOf(change.Operation);
        taken.push_back(change.Operation);
      }
      return Ajax::Complete() && taken.size() >= count;
    }));
    return taken;
  }
  // Requests for a path, with their parameters.
  std::vector<std::string> Requests(const std::string& path) const {
    std::vector<std::string> all = Server.TheWeb().Requests();
    std::erase_if(all, [&path](const std::string& each) { return !each.starts_with(path); });
    return all;
  }

  static std::string Fetch(const std::string& url) {
    std::string text;
    const AjaxRequestPtr request = Ajax::GetRequest(url);
    request->OnComplete.Add(&Ajax::Instance(), "test",
                            [&text](const std::string& answer, AjaxRequest&) { text = answer; });
    Ajax::Request(request);
    EXPECT_TRUE(Await(&Ajax::Complete));
    return text;
  }

 private:
  template <class Record>
  std::vector<Record> Records(const std::string& list) const {
    std::vector<Record> records;
    for (const server::Json& row : Server.TheWorld().Goods.List(list)) {
      records.push_back(*engine::Json::Read<Record>(row.dump()));
    }
    return records;
  }

 protected:
  // Anew, as each start of the game does.
  void FillShop() const {
    using namespace GameLogic::JSON;
    ShopManager::Instance().Init(Fetch(WebUrls::SHOP_ITEMS_URL()));
    CardList::Instance().Init(Records<JSON_Card>("cards"));
    MedalsList::Instance().Init(Records<JSON_Medal>("medals"));
    Quests::DailyQuestsManager::Instance().InitBaseList(Records<JSON_QuestBase>("quests"));
    Configuration::Update(Records<JSON_FrontConfig>("settings"));
  }
};

}  // namespace test
