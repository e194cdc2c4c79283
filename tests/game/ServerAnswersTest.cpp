/*
 * Sends the client's requests over HTTP to a LocalServer and reads each answer into the record
 * type the client uses for it. A registration comes first, because its user id and key form the
 * session that the later requests carry. An answer passes if it parses, reports a true result and
 * logs nothing while being read.
 */
#include <thread>

#include "data/json/Auth.h"
#include "data/json/Bank.h"
#include "data/json/BaseLists.h"
#include "data/json/Catalogue.h"
#include "data/json/Chests.h"
#include "data/json/Inventory.h"
#include "data/json/Progression.h"
#include "data/json/Quests.h"
#include "data/json/UserInfo.h"
#include "engine/http/Http.h"
#include "engine/json/Json.h"
#include "server/LocalServer.h"
#include "tests/support/Support.h"

namespace {

using namespace GameLogic::JSON;

// The client's records and the local server were written apart: here they have to agree.
class ServerAnswersTest : public test::EngineTest {
 protected:
  template <class Record>
  Record Ask(const std::string& path, const engine::HttpForm& form = {}) {
    // The session goes in before the first '&': "pl/i/&v=1&w=1" is sent as "pl/i/", session,
    // "&v=1&w=1". Without an '&', find returns npos, min turns it into the length, and the session
    // ends up last.
    const std::size_t parameters = std::min(path.find('&'), path.size());
    const std::string url = _server.Url() + path.substr(0, parameters) + _session + path.substr(parameters);
    const auto request = form.empty() ? engine::Http::Get(url) : engine::Http::PostForm(url, form);
    request->Send();
    while (!request->IsDone()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      Run();
    }
    // Empties the log of what the request itself wrote, so that the check below sees just the
    // complaints of the parsing.
    TakeLog();
    const std::optional<Record> record = engine::Json::Read<Record>(request->Body());
    EXPECT_TRUE(record && record->result) << path;
    // A member of another type than the record's is logged.
    EXPECT_THAT(TakeLog(), testing::IsEmpty()) << path;
    return record.value_or(Record());
  }

  server::LocalServer _server;
  std::string _session;
};

TEST_F(ServerAnswersTest, FillTheClientsRecords) {
  _server.Equip({.Credits = 10'000});
  const auto logIn = Ask<JSON_Auth>("auth/reg/&v=1.0", {{"data[did]", "device"}});
  // Until here the session is empty, so the registration goes out without one.
  _session = "&jexid=" + std::to_string(logIn.user_id) + "&jexkey=" + logIn.key;
  Ask<JSON_ShopBase>("shop/base/");
  Ask<JSON_ShopItems>("shop/items/");
  Ask<JSON_BankItems>("shop/bank/");
  Ask<JSON_LocalUserTotalInfo>("pl/i/&v=1&w=1&t=1");
  Ask<JSON_UserRatingAdvanced>("pl/i/&v=1&w=1");
  Ask<JSON_Inventory>("pl/inv/");
  Ask<JSON_BaseData>("pl/bd/");
  Ask<JSON_SendToGMRequest>("buy/bweap/&id=42");
  Ask<JSON_ChestResult>("ch/op/&cT=2");
  Ask<JSON_ChestUnlockResult>("ch/un/&cT=11");
  Ask<JSON_ChestVideoOpeningResult>("ch/aop/&cT=14&ads=5");
  Ask<JSON_CompleteQuestResponse>("contract/cc/&ind=1");
  Ask<JSON_ChangeQuestResponse>("contract/chc/&ind=2&ads=3");
  Ask<JSON_Leagues>("stats/league/");
  Ask<JSON_DailyBestUsers>("stats/ybest/");
}

}  // namespace
