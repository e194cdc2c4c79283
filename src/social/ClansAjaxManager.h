#pragma once

#include <functional>
#include <memory>

#include "foundation/ComponentSingleton.h"

namespace ClansLogic {
class ClanExtended;
}

// What the web server is asked about clans.
class ClansAjaxManager : public ComponentSingleton<ClansAjaxManager> {
 public:
  // Tells the game-logic server which clan the player is in; none for no clan. The handler may be empty.
  void SendSetClanToGM(const std::shared_ptr<ClansLogic::ClanExtended>& clan, std::function<void(bool)> onDone);

  // The handler gets none when the server doesn't tell.
  void GetClanInfo(int clanID, std::function<void(const std::shared_ptr<ClansLogic::ClanExtended>&)> handler);

  COMPONENT(ClansAjaxManager, engine::Component)
  FIELDS()
};
