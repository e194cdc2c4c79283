/*
 * Turns a typed name into a web request, and the JSON answer into players. Sending the request is
 * left to the caller.
 */
#include "ui/social/friends/PlayerSearch.h"

#include "data/json/Clans.h"
#include "engine/json/Json.h"
#include "engine/text/Texts.h"
#include "foundation/Utils.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"

namespace GameUI::PlayerSearch {

AjaxRequestPtr MakeRequest(const std::string& name) {
  constexpr int MAX_LENGTH = 30;
  // Cut last, so the 30 characters are counted after outer blanks and BBCode are gone. A name made
  // of nothing else becomes empty and gives no request.
  const std::string text = Vexil::Utils::Truncate(Vexil::Utils::StripBBCode(engine::Trim(name)), MAX_LENGTH);
  return text.empty() ? nullptr : Ajax::GetRequest(WebUrls::SEARCH_PLAYER_URL(), text, {{"v", text}});
}

std::optional<Players> ReadAnswer(const std::string& answer) {
  using GameLogic::JSON::JSON_FindUsers;
  // An answer that yields no object is treated like a default one.
  const auto json = engine::Json::Read<JSON_FindUsers>(answer).value_or(JSON_FindUsers());
  if (!json.result || !json.names) {
    return std::nullopt;
  }
  Players players;
  // An empty list of names gives an empty vector, which differs from none: the server agreed but
  // found nobody.
  std::ranges::transform(*json.names, std::back_inserter(players), &FriendsTempDateManager::Player::From);
  return players;
}

}  // namespace GameUI::PlayerSearch
