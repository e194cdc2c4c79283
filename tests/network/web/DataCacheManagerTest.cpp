/*
 * Checks that lists from the server are kept on the device and fetched again only when their
 * checksum differs. A request carries the crc of the stored list, or 0 if there is none to rely
 * on, and an answer with only a matching crc means that the stored list is handed out. The
 * handler's return value decides whether that list may be relied on next time.
 */
#include "network/web/DataCacheManager.h"

#include "engine/settings/Settings.h"
#include "tests/network/web/WebTest.h"

namespace {

using engine::Settings;
using testing::ElementsAre;

class DataCacheManagerTest : public test::WebTest {
 protected:
  // The list as the handler gets it.
  std::string Get(CacheType type, bool isUsable = true) {
    std::string list;
    DataCacheManager::Instance().Get(type, [&list, isUsable](const std::string& json) {
      list = json;
      return isUsable;
    });
    EXPECT_TRUE(Await([&list] { return !list.empty(); }));
    return list;
  }
};

TEST_F(DataCacheManagerTest, AListIsSentOnlyWhenItChanged) {
  const std::string old = R"({"result":true,"crc":"a","x":1})";
  const std::string fresh = R"({"result":true,"crc":"b","x":2})";
  Answer("shop/bank/", old);
  EXPECT_EQ(Get(CacheType::Bank), old);
  Answer("shop/base/", old);
  EXPECT_EQ(Get(CacheType::Base), old);
  // Each list is stored under its type's name, and the checksums of all lists share one entry.
  EXPECT_EQ(Settings::GetText("DataPrefsCacheIO_Bank"), old);
  EXPECT_EQ(Settings::GetText("DataPrefsCacheIO_CRC"), R"({"Bank":"a","Base":"a"})");

  // After a new start of the program.
  DataCacheManager::Instance().ClearCacheFully();
  DataCacheManager::Instance().Init();
  Answer("shop/bank/", R"({"result":true,"crc":"a"})");
  EXPECT_EQ(Get(CacheType::Bank), old);
  Answer("shop/bank/", fresh);
  EXPECT_EQ(Get(CacheType::Bank), fresh);
  Answer("shop/bank/", R"({"result":true,"crc":"b"})");
  // The handler gets the stored list but returns false, so the next request goes out with crc=0.
  EXPECT_EQ(Get(CacheType::Bank, false), fresh);

  // A list that can't be used is asked for in full.
  Answer("shop/bank/", fresh);
  EXPECT_EQ(Get(CacheType::Bank), fresh);
  EXPECT_THAT(Server.TheWeb().Requests(), ElementsAre("shop/bank/&crc=0", "shop/base/&crc=0", "shop/bank/&crc=a",
                                                      "shop/bank/&crc=a", "shop/bank/&crc=b", "shop/bank/&crc=0"));
}

TEST_F(DataCacheManagerTest, ItAsksOnWithPausesUntilTheServerGivesTheList) {
  Answer("shop/items/", "nonsense");
  std::string list;
  DataCacheManager::Instance().Get(CacheType::Shop, [&list](const std::string& json) {
    list = json;
    return true;
  });
  ASSERT_TRUE(Await([&] { return Asked("shop/items/&crc=0") == 2; }));
  Answer("shop/items/", R"({"result":true,"crc":"a"})");
  ASSERT_TRUE(Await([&list] { return !list.empty(); }));
  // The repeats are spaced by pauses, so game time has reached at least 4 seconds.
  EXPECT_GE(engine::Time::Now(), 4);
  EXPECT_THROW(DataCacheManager::Instance().Get(CacheType::None, nullptr), engine::InvalidOperation);
}

}  // namespace
