/*
 * Fills the catalogue lists from short JSON texts, as a server would send them, and checks the
 * order, links and fallbacks that come out. The JSON is parsed into a shop base, whose parts are
 * handed to the singleton lists for cards, flags, medals, achievements and maps. Those lists refer
 * to shared state such as the languages, the user's level and the settings, which the tests
 * prepare first. The last test reads radar files from the assets instead.
 */
#include "data/catalogue/Cards.h"
#include "data/catalogue/Map.h"
#include "data/json/BaseLists.h"
#include "engine/json/Json.h"
#include "engine/localisation/Localisation.h"
#include "engine/settings/Settings.h"
#include "profile/LocalUser.h"
#include "progression/AchievementManager.h"
#include "tests/support/Support.h"

namespace {

using engine::Settings;
using testing::ElementsAre;
using testing::IsEmpty;

class BaseListsTest : public test::EngineTest {
 protected:
  // Dereferences the result unchecked, so the text has to be readable JSON.
  static GameLogic::JSON::JSON_ShopBase Read(const std::string& json) {
    return *engine::Json::Read<GameLogic::JSON::JSON_ShopBase>(json);
  }
  template <class List>
  static std::vector<int> IdsOf(const List& items) {
    std::vector<int> ids;
    for (const auto& item : items) {
      // Chosen at compile time, so one helper serves items that have ItemID() and items that have
      // just ID().
      if constexpr (requires { item->ItemID(); }) {
        ids.push_back(item->ItemID());
      } else {
        ids.push_back(item->ID());
      }
    }
    return ids;
  }
  static void FillMaps(const std::string& json) { MapList::Instance().InitBaseList(*Read(json).maps); }
  static std::vector<std::string> NamesOf(const MapList::List& maps) {
    std::vector<std::string> names;
    for (const auto& map : maps) {
      names.push_back(map->SystemName());
    }
    return names;
  }
};

TEST_F(BaseListsTest, TheFirstCardIsTheDefault) {
  CardList& cards = CardList::Instance();
  cards.Init(*Read(R"({"cd":[{"i":1,"ord":5,"rar":2},{"i":2,"ord":1,"rar":2},{"i":3,"ord":3}]})").cd);
  // Sorted by ord, not by id or arrival: 1, 3 and 5 belong to cards 2, 3 and 1.
  EXPECT_THAT(IdsOf(cards.Cards()), ElementsAre(2, 3, 1));
  EXPECT_EQ(cards.DefaultCard()->ItemID(), 2);
  EXPECT_EQ(cards.GetCard(1)->Name(), "Card/2_name");
  // An empty list removes card 1, yet the default card stays available.
  cards.Init({});
  EXPECT_EQ(cards.DefaultCard()->ItemID(), 2);
  EXPECT_EQ(cards.GetCard(1), nullptr);
}

TEST_F(BaseListsTest, LanguagesHaveTheirFirstFlag) {
  WriteAsset("Localisation/Test.json", R"({"languages":[{"code":"en","name":"English"},{"code":"de","name":"German"},
      {"code":"xx","name":"None"}],"terms":{}})");
  // The roots must point to the test's own folder before Reload, or its three languages wouldn't
  // be found.
  engine::Assets::SetRoots({Folder() + "content"});
  engine::Localisation::Reload();
  FlagList& flags = FlagList::Instance();
  flags.Init(*Read(R"({"fl":[{"i":1,"ord":9,"c":"en"},{"i":2,"ord":1,"c":"fr"},{"i":3,"ord":2,"c":"de"},
                             {"i":4,"ord":10,"c":"en"}]})")
                  .fl);
  EXPECT_THAT(IdsOf(flags.AllFlags()), ElementsAre(2, 3, 1, 4));
  // In order of ord, one flag per language: 3 for de, then 1 for en. Flag 4 is a second en, fr
  // isn't among the languages, and xx has no flag.
  EXPECT_THAT(IdsOf(flags.LanguageFlags()), ElementsAre(3, 1));
}

TEST_F(BaseListsTest, MedalsKnowTheirAchievements) {
  const GameLogic::JSON::JSON_ShopBase lists =
      Read(R"({"ach":[{"id":10,"i":"50000060003","rT":4,"r":7},{"id":11,"i":"1","rT":1,"r":8},
                      {"id":12,"i":"2","rT":4,"r":7},{"id":13,"i":"3","rT":4,"r":8}],
               "md":[{"i":7,"ord":2},{"i":0,"ord":3},{"i":8,"ord":1}]})");
  AchievementManager::Instance().InitBaseList(*lists.ach);
  const auto& achievement = AchievementManager::Instance().BaseAchievementsList().at(10);
  EXPECT_EQ(achievement->Type(), Achievement::AchievementType::Medal);
  // The code 50000060003 splits into 500000600 and the grade 03.
  EXPECT_EQ(achievement->CodeSubID(), 500000600);
  EXPECT_EQ(achievement->Grade(), 3);

  MedalsList& medals = MedalsList::Instance();
  medals.Init(*lists.md);
  EXPECT_THAT(IdsOf(medals.Medals()), ElementsAre(8, 7, 0));
  // Achievements 10 and 12 both have rT 4 and r 7; the first one is connected.
  EXPECT_EQ(medals.GetMedal(7, MedalSlotNumber::First)->ConnectedAchievement()->ID(), 10);
  // Achievement 11 also names medal 8 and comes earlier, but its rT is 1, not 4.
  EXPECT_EQ(medals.GetMedal(8, MedalSlotNumber::First)->ConnectedAchievement()->ID(), 13);
  EXPECT_EQ(medals.GetMedal(-1, MedalSlotNumber::First), nullptr);  // the server gave none
  EXPECT_EQ(medals.GetMedal(0, MedalSlotNumber::None), nullptr);
  EXPECT_EQ(MedalsList::DefaultSlotOf(medals.GetMedal(-1, MedalSlotNumber::Second)), MedalSlotNumber::Second);
  EXPECT_FALSE(MedalsList::IsDefault(medals.GetMedal(7, MedalSlotNumber::First)));
}

TEST_F(BaseListsTest, MapsOfferModes) {
  EXPECT_THROW(FillMaps(R"({"maps":[]})"), engine::InvalidOperation);
  FillMaps(R"({"maps":[{"i":1,"n":"Mill","m":17,"p":"4,6,8","ena":true,"nlvl":9},{"i":2,"n":"Port","m":1},
                       {"i":3,"n":"Yard","m":2,"p":"","ena":true}]})");
  const std::shared_ptr<Map> mill = MapList::GetMap("Mill");
  EXPECT_THAT(mill->AvailPlayers(), ElementsAre("4", "6", "8"));
  EXPECT_EQ(MapList::GetMap("Yard")->AvailPlayers().size(), 1u);
  // Mill's m is a mask: 17 = 16 + 1, so it has two modes. NONE is accepted too.
  EXPECT_TRUE(mill->HaveMode(GameModeType::DEATHMATCH_KNIVES_NEW) && mill->HaveMode(GameModeType::NONE));
  EXPECT_FALSE(mill->HaveMode(GameModeType::TEAM_DEATHMATCH));
  // Port has bit 1 as well but isn't enabled; Yard is enabled but has only bit 2.
  EXPECT_THAT(NamesOf(MapList::GetAllowedMaps(GameModeType::DEATHMATCH)), ElementsAre("Mill"));
  EXPECT_EQ(MapList::GetMapName("Mill"), "Maps/map_Mill_name");
  EXPECT_EQ(MapList::GetMapName("mill"), "");
  // Each call makes a new default map, so it can't be recognised by its pointer; IsDefault() tells
  // it.
  EXPECT_NE(MapList::GetMap("Default"), MapList::GetMap("Default"));

  LocalUser::SetLevel(5);
  std::vector<Map> maps{*mill, *MapList::GetMap("Yard"), *Map::GetDefaultMap()};
  // The default map comes first. At level 5 Mill, which needs 9, falls behind Yard, although it
  // precedes Yard by name and in the list.
  std::ranges::sort(maps, [](const Map& a, const Map& b) { return a < b; });
  EXPECT_TRUE(maps[0].IsDefault());
  EXPECT_EQ(maps[1].SystemName(), "Yard");
}

TEST_F(BaseListsTest, EveryMapIsPlayedOnceBeforeAnyComesAgain) {
  LocalUser::SetLevel(5);
  // At level 5 only A, B and C can be drawn: Default is passed over, High needs level 6 and Off
  // isn't enabled.
  FillMaps(R"({"maps":[{"n":"A","m":3,"ena":true},{"n":"B","m":3,"ena":true},{"n":"C","m":3,"ena":true},
                       {"n":"Default","m":3,"ena":true},{"n":"High","m":3,"ena":true,"nlvl":6},{"n":"Off","m":3}]})");
  // A mask of 3 holds bits 1 and 2, so no map offers BOMB.
  EXPECT_EQ(MapList::GetRandomAllowedMap(GameModeType::BOMB), nullptr);
  // Plain random picks would give three different maps in 6 of 27 rounds, and in five rounds
  // running about once in 1,845 runs.
  for (int round = 0; round < 5; ++round) {
    std::vector<std::string> played;
    for (int i = 0; i < 3; ++i) {
      played.push_back(MapList::GetRandomAllowedMap(GameModeType::DEATHMATCH)->SystemName());
    }
    EXPECT_THAT(played, testing::UnorderedElementsAre("A", "B", "C"));
  }
  // The last full round is still stored after 15 picks; a new round starts with the next pick.
  EXPECT_EQ(Settings::GetText("PlayedMaps").size(), 6u);
}

TEST_F(BaseListsTest, TheRadarIsCalibratedByMap) {
  using GameLogic::JSON::Radar::JSON_RadarItem;
  WriteAsset("Config/Radar/Mill.json", R"({"rmlbP":{"x":1,"y":2,"z":-3}})");
  WriteAsset("Config/Radar/Broken.json", R"({"sc":)");
  const std::optional<JSON_RadarItem> item = JSON_RadarItem::ReadFromFile("Mill");
  EXPECT_EQ(item->rmlbP, engine::Vec3(1, 2, -3));
  // The file gives no sc, so the default holds.
  EXPECT_EQ(item->sc, 1024);
  // An empty name or a missing file gives no item and no error, whereas the broken file below is
  // reported once.
  EXPECT_FALSE(JSON_RadarItem::ReadFromFile("") || JSON_RadarItem::ReadFromFile("Nowhere"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
  EXPECT_FALSE(JSON_RadarItem::ReadFromFile("Broken"));
  Run();
  EXPECT_EQ(TakeErrors().size(), 1u);
}

}  // namespace
