/*
 * Checks which analytics events the game sends and with what values, using two recorders: one for
 * the general service and one for the push cloud. The fixture sets level 3 and user 42, so those
 * numbers turn up in the expected lines. Take empties a recorder as it reads it, so an expectation
 * sees just what came since the last Take. Events for the cloud need frames to be run before they
 * show up; those of the service are there at once.
 */
#include "platform/analytics/Analytic.h"

#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/config/Configuration.h"
#include "data/json/Catalogue.h"
#include "engine/services/Push.h"
#include "engine/text/Format.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "tests/support/Support.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Vexil::Analytic::Analytic;

// An event as one line: "name a=1 b=text".
std::vector<std::string> Take(engine::AnalyticsRecorder& recorder) {
  std::vector<std::string> lines;
  for (const auto& [name, values] : std::exchange(recorder.Events, {})) {
    std::string line = name;
    for (const auto& [key, value] : values) {
      line += " " + key + "=" + std::visit([](const auto& each) { return Format("{0}", each); }, value);
    }
    lines.push_back(line);
  }
  return lines;
}

class AnalyticTest : public test::EngineTest {
 protected:
  AnalyticTest() {
    LocalUser::SetLevel(3);
    LocalUser::SetUserID(42);
    Configuration::SetEnableFirebaseAnalytic(true);
  }
  std::shared_ptr<engine::AnalyticsRecorder> _service = engine::Analytics::Use<engine::AnalyticsRecorder>();
  std::shared_ptr<engine::DesktopPush> _cloud = engine::Push::Use<engine::DesktopPush>();
};

TEST_F(AnalyticTest, EventsTellWhatThePlayerDid) {
  Analytic::CraftBlueprint(5, JexItemType::WEAPON, 6, "AK");
  EXPECT_EQ(_service->User, "42");
  Analytic::BuyGrenades(2, 10);
  // The event name is built from both arguments, which are also sent as values: L and EQUP give
  // KM_L_EQUP with p=L and c=EQUP.
  Analytic::ClickMap("L", "EQUP");
  Analytic::MapStarted("Port", GameModeType::BOMB);
  Analytic::CompleteAchievement(9);
  EXPECT_THAT(Take(*_service),
              ElementsAre("craftBlueprint uLvl=3 id=5 it=WEAPON iid=6 sn=AK", "buyGrenades id=2 cnt=10",
                          "KM_L_EQUP p=L c=EQUP", "mapStarted uLvl=3 name=Port mode=BOMB", "wearStarted uLvl=3 id=9"));
}

TEST_F(AnalyticTest, ABattleBeginsWithWhatTheSelectedKitHolds) {
  // This test has set no kits yet, so both calls must send nothing rather than an event full of
  // zeros.
  Analytic::WeaponStarted();
  Analytic::WearStarted();
  EXPECT_THAT(Take(*_service), IsEmpty());

  GameLogic::JSON::JSON_Weapon weaponRecord;
  weaponRecord.w_id = 5;
  GameLogic::JSON::JSON_Wear wearRecord;
  wearRecord.w_id = 6;
  wearRecord.wt = static_cast<int>(JexWearType::Heads);
  const auto weapon = std::make_shared<Weapon>(weaponRecord);
  const auto wear = std::make_shared<Wear>(wearRecord);
  weapon->SetBuyed(true);
  wear->SetBuyed(true);
  Inventory::Instance().Weapons() = {weapon};
  Inventory::Instance().Wears() = {wear};
  const auto kits = std::make_shared<UserKitsController>();
  // Weapon 5 is second in its list and comes out as w2=5; wear 6 is of the type Heads and comes
  // out as head=6. Empty places read 0.
  kits->SetKit(1, std::make_shared<UserKit>(1, UserKit::Items{.Weapons = {0, 5}, .Wears = {0, 6}}));
  Inventory::OnLoad();
  LocalUser::SetKitsCtrl(kits);
  Analytic::WeaponStarted();
  Analytic::WearStarted();
  EXPECT_THAT(
      Take(*_service),
      ElementsAre("weaponStarted uLvl=3 w1=0 w2=5 w3=0 w4=0 w5=0 w6=0 w7=0",
                  "wearStarted uLvl=3 hat=0 head=6 mask=0 gloves=0 shirt=0 pants=0 boots=0 backpack=0 other=0"));
}

TEST_F(AnalyticTest, TheFirstEntranceIsToldOnce) {
  using enum Analytic::FirstEntranceStep;
  // FirstLoading may repeat until Complete is told. The second Complete and the late FirstLoading
  // are dropped, so five calls give three events.
  for (const auto step : {FirstLoading, FirstLoading, Complete, Complete, FirstLoading}) {
    Analytic::AddFirstEntranceEvent(step, "x");
  }
  EXPECT_THAT(Take(*_service), ElementsAre("FE_FirstLoading vl=x", "FE_FirstLoading vl=x", "FE_Complete vl=x"));
}

TEST_F(AnalyticTest, TheCloudGetsOneEventInEachFrameOnceItIsReady) {
  // A change of 0 must not reach the cloud, so the first event to arrive is the spending of 50.
  Analytic::ChangeVCur(0);
  Analytic::ChangeVCur(-50);
  // Level 5 also gives an event with the level in its name, while level 11 gives level_up alone:
  // three events from two calls.
  Analytic::LevelUp(5);
  Analytic::LevelUp(11);
  Run();
  EXPECT_THAT(Take(_cloud->Events), ElementsAre("spend_virtual_currency value=-50 virtual_currency_name=vcur"));
  Run(5);
  EXPECT_THAT(Take(_cloud->Events), ElementsAre("level_up level=5", "levelUp_5 value=5", "level_up level=11"));
  // With the switch off the event still reaches the service but not the cloud. The service has not
  // been emptied before, so the currency and level events went to the cloud alone.
  Configuration::SetEnableFirebaseAnalytic(false);
  Analytic::BuyBattlePass();
  Run(5);
  EXPECT_THAT(Take(_cloud->Events), IsEmpty());
  EXPECT_THAT(Take(*_service), ElementsAre("BuyBattlePass"));
}

}  // namespace
