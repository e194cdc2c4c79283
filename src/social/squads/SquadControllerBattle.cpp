/*
 * Brings a squad into a battle together. On the owner's side SendMakeBattleSquadOnAjax has the web
 * server make the battle squad and hands the answer to its callback, and SendSquadReady then names
 * the battle server and that squad's ID over the social link. On the other members' side
 * Ev_OnBattleSquadReady takes the named server, looks it up among the servers this client already
 * knows, and joins the room. The two sides share only _currentSquad, and the owner skips the event
 * meant for the others.
 */
#include "data/json/Auth.h"
#include "data/json/Clans.h"
#include "data/json/JSONHelper.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

using namespace Vexil::Network::Config;
using engine::Log;

namespace {

// Of all members, or of those of one team.
std::string IDsOf(const Squad& squad, std::optional<int> team = std::nullopt) {
  std::vector<std::string> ids;
  for (const Squad::MemberPtr& member : squad.Members()) {
    // Without a team everyone passes. A team nobody is in gives an empty string, which leaves its
    // parameter in the URL without a value.
    if (!team || member->Team() == *team) {
      ids.push_back(std::to_string(member->UserID()));
    }
  }
  return engine::Join(ids, ",");
}

// The player's key goes to that server, so another player's word for it isn't enough. None when the log-in didn't name
// it.
ServerConfigPtr FindOwnBattleServer(const ServerConfig& named) {
  const ServerConfigManager& lists = ServerConfigManager::Instance();
  ServerConfigManager::Servers servers = lists.GetServers(ServerNetworkType::Battle);
  // The test server is matched like the listed ones. It may be null, hence the null check in the
  // search below.
  servers.push_back(lists.BattleServerForTest());
  const auto found =
      std::ranges::find_if(servers, [&](const ServerConfigPtr& own) { return own != nullptr && *own == named; });
  // The client's own entry goes back, not the one that was named, so the connection is made with
  // the client's own data.
  return found == servers.end() ? nullptr : *found;
}

}  // namespace

// ---- the owner

std::string SquadController::GetJoinedSquadMembersIDs() const {
  // The caller must have a current squad.
  const Squad& squad = *_currentSquad;
  if (squad.Type() == Squad::LobbyType::Open) {
    return IDsOf(squad);
  }
  // All against all puts everyone into t1, whatever teams they hold. With members 5, 6 and 7, of
  // whom 6 is in team 2, that gives "t1=5,6,7&t2=", and a team mode gives "t1=5,7&t2=6". In a team
  // mode a member of neither team 1 nor team 2 is in neither list.
  return GameModeTypeUtils::IsAllAgainstAllMode(squad.MyRoomSettings().GameMode())
             ? Format("t1={0}&t2=", IDsOf(squad))
             : Format("t1={0}&t2={1}", IDsOf(squad, 1), IDsOf(squad, 2));
}

// An empty string means that no request may be sent; SendMakeBattleSquadOnAjax relies on that.
std::string SquadController::BattleSquadUrl() const {
  if (_currentSquad == nullptr) {
    Log::Error("SquadController [SendMakeBattleSquadOnAjax] Squad is null!");
  }
  if (!IsOwned("SendMakeBattleSquadOnAjax")) {
    return {};
  }
  switch (_currentSquad->Type()) {
    case Squad::LobbyType::Open:
      return Format("{0}&sid={1}&ids={2}", WebUrls::MAKE_SQUAD_URL(), _currentSquad->ID(), GetJoinedSquadMembersIDs());
    case Squad::LobbyType::Private:
      // No "ids=" here: for this type the list brings its own parameter names, t1 and t2.
      return Format("{0}&sid={1}&{2}", WebUrls::MAKE_CUSTOM_BATTLE_SQUAD_URL(), _currentSquad->ID(),
                    GetJoinedSquadMembersIDs());
    default:
      Log::Error(Format("[SquadController.SendMakeBattleSquadOnAjax] Unknown squad type={0}", _currentSquad->Type()));
      return {};
  }
}

// The handler gets an empty string for each kind of failure: no URL, a failed request, or an
// answer without a result. With no URL it is called before this method returns, so the caller must
// be ready for that.
void SquadController::SendMakeBattleSquadOnAjax(std::function<void(const std::string&)> onRequestDoneHandler) {
  Log::Info("SquadController [SendMakeBattleSquadOnAjax]");
  const std::string url = BattleSquadUrl();
  if (url.empty()) {
    return onRequestDoneHandler({});
  }
  const AjaxRequestPtr request = Ajax::GetRequest(url);
  // The handler is captured by value, since the answer may come after this method has returned.
  // Both listeners are in place before the request is sent.
  request->OnComplete.Add(this, "answer", [onRequestDoneHandler](const std::string& text, AjaxRequest&) {
    const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::Squad::JSON_SquadMake>(text);
    onRequestDoneHandler(answer.result ? answer.req : "");
  });
  request->OnFail.Add(this, "fail",
                      [onRequestDoneHandler](const std::string&, AjaxRequest&) { onRequestDoneHandler({}); });
  Ajax::Request(request);
}

// True means only that the operation was sent. The outcome comes later, through
// Op_OnBattleSquadReady.
bool SquadController::SendSquadReady(const std::string& battleServerInfoJson, int battleSquadID,
                                     const std::optional<engine::Table>& data) {
  if (_currentSquad == nullptr) {
    Log::Error("[SquadController.SendSquadReady] Squad is not inited yet!");
  }
  return IsOwned(__func__) &&
         ConnectionManager::SocialNetworkManager().SendOpSquadReady(battleServerInfoJson, battleSquadID, data);
}

void SquadController::Op_OnBattleSquadReady(const Vexil::Network::Nexar::Social::Operations::OperationSquadResponse&,
                                            ReturnCode code) {
  // Failures are passed on too, so listeners must look at the code: SquadInvitationManager drops
  // its sent invitations on Ok alone.
  OnBattleSquadReadyOpDoneEvent(code);
}

// ---- the others

void SquadController::Ev_OnBattleSquadReady(const Vexil::Network::Nexar::Social::Event::BattleSquadReadyEvent& event) {
  if (!HasSquadFor(event, "Ev_OnBattleSquadReadyHandler(...)") || _currentSquad->IsLocalUserSquadOwner()) {
    return;
  }
  const auto record = ServerConfig::TryParseServerInfo(event.BattleServerInfoJson);
  if (!record) {
    return Log::Error("SquadController [Ev_OnBattleSquadReadyHandler(...)] srvItem is null!");
  }
  // The event's record doesn't bring the region the comparison needs, so the client's current one
  // is added.
  const ServerConfigPtr server = FindOwnBattleServer(ServerConfig(*record, WebUrls::CurrentRegion()));
  if (server == nullptr) {
    Log::Error(Format("SquadController [Ev_OnBattleSquadReadyHandler(...)] Unknown battle server! data={0}", event));
    return GameUI::PopupManager::Instance()->ShowErrorPopup()->FillWithLocalization(
        "Errors/defaultTitle", "Errors/Squad_UnknownBattleServer", "Gui/btnOk", false);
  }
  // Joining begins before the listeners hear of it, and both get the client's own entry for the
  // server.
  RoomConnectorsFactory::JoinSquadRoom(server, event.BattleSquadId);
  OnBattleSquadReadyEvent(event.SquadId, event.BattleSquadId, server);
}
