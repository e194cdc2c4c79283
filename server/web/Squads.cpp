// The lists of members with which squads come to the battle server.
#include "network/realtime/battle/Codes.h"
#include "server/web/Web.h"

namespace server {
namespace {

using Vexil::Network::Nexar::Battle::OperationCode;

// The list only says who may come; each member comes by himself.
Endpoint SignSquad(OperationCode operation, const char* firstTeam, const char* secondTeam) {
  return [=](Call& call) {
    const Json teams = Json::array({call.Numbers(firstTeam), call.Numbers(secondTeam)});
    for (const Json& team : teams) {
      for (const int id : team) {
        if (call.World.Find(id) == nullptr) {
          throw Refused{};
        }
      }
    }
    const Json list = {{"squad", call.Number("sid")}, {"teams", teams}};
    return Json{{"req", call.World.Sign(call.Me(), static_cast<int>(operation), list)}};
  };
}

const Endpoints SQUADS({{"squad/make/", SignSquad(OperationCode::MakeSquad, "ids", "")},
                        {"squad/cbattle/", SignSquad(OperationCode::MakeCustomBattleSquad, "t1", "t2")}});

}  // namespace
}  // namespace server
