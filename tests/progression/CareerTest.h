#pragma once

#include "data/json/BaseLists.h"
#include "foundation/UnixTime.h"
#include "foundation/Utils.h"
#include "progression/DailyQuestsManager.h"
#include "progression/GameEventsManager.h"
#include "progression/SeasonsManager.h"
#include "tests/profile/EquipmentTest.h"
#include "ui/framework/popups/PopupManager.h"

namespace test {

// What may happen to a request for a reward.
struct Trouble {
  const char* Name;
  std::optional<server::Fault> Fault;
  // What happens to the attempts after the first one.
  std::optional<server::Fault> Then;
  // Whether the player gets the reward in the end.
  bool IsGiven;
};
inline void PrintTo(const Trouble& trouble, std::ostream* out) {
  *out << trouble.Name;
}

inline const server::Fault NO_ANSWERS{.What = server::Fault::Kind::Ignore, .Times = -1};
inline const Trouble TROUBLES[] = {
    {"None", {}, {}, true},
    {"Refused", server::Fault{.What = server::Fault::Kind::Refuse}, {}, false},
    {"QuestionLost", server::Fault{.What = server::Fault::Kind::Ignore}, {}, true},
    {"AnswerLost", server::Fault{.What = server::Fault::Kind::Lose}, {}, true},
    // The server did it, and says no to the next attempt.
    {"RefusedAfterwards", server::Fault{.What = server::Fault::Kind::Lose}, server::Fault{}, true},
    {"CutOffAfterwards", server::Fault{.What = server::Fault::Kind::Lose}, NO_ANSWERS, true},
    {"CutOff", NO_ANSWERS, {}, false},
    {"Nonsense", server::Fault{.What = server::Fault::Kind::Answer, .Text = "[1]"}, {}, false},
    {"Late", server::Fault{.What = server::Fault::Kind::Delay, .Milliseconds = 300}, {}, true}};

// A player who is logged in, with the quests, seasons and rewards that the servers offer.
class CareerTest : public EquipmentTest, public testing::WithParamInterface<Trouble> {
 protected:
  CareerTest() {
    using namespace GameLogic::JSON;
    auto lists = JSONHelper::ReadAnswer<JSON_ShopBase>(Fetch(WebUrls::BASE_LISTS_URL()));
    Seasons::SeasonsManager::Instance().Init(*lists.sea);
    for (JSON_NewLvlReward& level : *lists.nlvlr) {
      level.rewardsData = engine::Json::Read<JSON_NewLvlEventRewardsData>(Vexil::Utils::WrapJsonArray(level.i));
    }
    GameEventsManager::Instance().NewLevelRewards().Init(*lists.nlvlr);
  }

  // The next request for this path gets into trouble.
  void Break(const std::string& path) {
    if (GetParam().Fault) {
      Server.Break(path, *GetParam().Fault);
    }
    _broken = path;
    _askedBefore = Requests(path).size();
  }
  // Once the request is on its way.
  void GoOn() {
    if (GetParam().Then) {
      EXPECT_TRUE(Await([this] { return Requests(_broken).size() > _askedBefore; }));
      Server.Break(_broken, *GetParam().Then);
    }
  }

  // Once nothing is on its way any more.
  void ExpectThatTheServersAgree() {
    int quietFrames = 0;
    EXPECT_TRUE(Await([&quietFrames] {
      quietFrames = Ajax::Complete() ? quietFrames + 1 : 0;
      return quietFrames >= 5;
    }));
    AwaitSave();
    const auto popups = GameUI::PopupManager::Instance();
    for (const auto layer :
         {GameUI::PopupPriority::Low, GameUI::PopupPriority::Normal, GameUI::PopupPriority::Critical}) {
      for (const auto& popup : popups->GetQueue(layer)) {
        EXPECT_NE(popup->CurrentType(), GameUI::PopupType::WaitingPopup);
      }
    }
    const auto held = Server.Hold();
    const server::Json& info = Me()["info"];
    EXPECT_EQ(LocalUser::VCur(), info["vcur"]);
    EXPECT_EQ(LocalUser::RCur(), info["rcur"]);
    EXPECT_EQ(LocalUser::PVPCur(), info["pcur"]);
    EXPECT_EQ(LocalUser::Level(), info["lvl"]);
    EXPECT_EQ(
        Counts(Inventory::Instance().Chests(),
               [](auto& chest) { return std::pair(int(chest->Type()), int(chest->Count())); }),
        Counts(Me()["inventory"]["ch"], [](auto& chest) { return std::pair(int(chest["cT"]), int(chest["cnt"])); }));
    EXPECT_EQ(Counts(Inventory::Instance().Boosters(),
                     [](auto& item) { return std::pair(item->ItemID(), int(item->Count())); }),
              Counts(Me()["inventory"]["bo"], [](auto& item) { return std::pair(int(item["id"]), int(item["cnt"])); }));
  }

 private:
  std::string _broken;
  std::size_t _askedBefore = 0;

  // How many of each the player has.
  template <class List, class Read>
  static std::map<int, int> Counts(const List& list, Read read) {
    std::map<int, int> counts;
    for (const auto& each : list) {
      counts.insert(read(each));
    }
    return counts;
  }
};

inline std::string NameOfTrouble(const testing::TestParamInfo<Trouble>& info) {
  return info.param.Name;
}

}  // namespace test
