/*
 * Asks the web server about clans and turns its JSON answers into handler calls. For a change of
 * clan, the web server's answer carries a request that is passed on to the game-logic connection.
 */
#include "social/ClansAjaxManager.h"

#include "data/json/JSONHelper.h"
#include "engine/text/Format.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "social/Clan.h"

REGISTER(ClansAjaxManager)

void ClansAjaxManager::SendSetClanToGM(const std::shared_ptr<ClansLogic::ClanExtended>& clan,
                                       std::function<void(bool)> onDone) {
  // ID 0 stands for no clan.
  const int id = clan == nullptr ? 0 : clan->ClanID();
  const auto onAnswer = [onDone](const std::string& text, AjaxRequest&) {
    const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_SendToGMRequest>(text);
    if (answer.result) {
      // Comes before the handler, so the request has been handed over when the handler runs.
      ConnectionManager::GMNetworkManager().SetClanRequest(answer.gmreq);
    }
    if (onDone) {
      onDone(answer.result);
    }
  };
  Ajax::Request(Format("{0}&cid={1}", WebUrls::CLAN_SEND_CHANGES_TO_GM_URL(), id), this, onAnswer);
}

void ClansAjaxManager::GetClanInfo(int clanID,
                                   std::function<void(const std::shared_ptr<ClansLogic::ClanExtended>&)> handler) {
  const AjaxRequestPtr request = Ajax::GetRequest(Format("{0}&cid={1}", WebUrls::CLAN_GET_CLAN_INFO_URL(), clanID));
  // Both handlers are attached before the request is sent. They call the given one unchecked, so
  // it must not be empty.
  request->OnComplete.Add(this, "answer", [handler](const std::string& text, AjaxRequest&) {
    const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_ClanExtended>(text);
    // An answer without the clan's summary counts as no clan.
    handler(answer.i ? std::make_shared<ClansLogic::ClanExtended>(answer) : nullptr);
  });
  request->OnFail.Add(this, "fail", [handler](const std::string&, AjaxRequest&) { handler(nullptr); });
  Ajax::Request(request);
}
