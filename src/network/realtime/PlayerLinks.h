#pragma once

#include <string>
#include <vector>

#include "network/realtime/ServerConfig.h"

// What the links that last for the whole session share: those to the game-logic, the clan and the social server.
namespace Vexil::Network::Nexar {

class Listener;

// Begins a connection with the player's id and key: by TCP, else by UDP. False when neither can begin.
bool ConnectAsPlayer(Listener& listener, const Config::ServerConfig& server, const std::string& application);

// The first one after the last, and for a server that isn't in the list. The list must not be empty.
const Config::ServerConfigPtr& ServerAfter(const Config::ServerConfigPtr& current,
                                           const std::vector<Config::ServerConfigPtr>& servers);

}  // namespace Vexil::Network::Nexar
