#pragma once

#include <optional>
#include <string>
#include <vector>

#include "network/web/AjaxRequest.h"
#include "social/friends/FriendsTempDateManager.h"

// Finding players by a part of their name, on the web server.
namespace GameUI::PlayerSearch {

using Players = std::vector<FriendsTempDateManager::Player>;

// Not sent yet. None for a text that leaves nothing to search for.
AjaxRequestPtr MakeRequest(const std::string& name);
// None when the server says no. Throws engine::Error for an answer that can't be read.
std::optional<Players> ReadAnswer(const std::string& answer);

}  // namespace GameUI::PlayerSearch
