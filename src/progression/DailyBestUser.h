/*
 * Holds the four leaders of yesterday behind shared pointers, filled together from one web answer.
 * Init starts the request, and until the answer is there the getters return what was there before.
 */
#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/reflect/Enum.h"
#include "foundation/Singleton.h"

class AjaxRequest;
namespace GameLogic::JSON {
struct JSON_DailyBestUser;
}

namespace Ratings {

NAMED_ENUM(BestUserType, None, Killer, Headshoter, Dominator, Assistant)

struct BestUser {
  int Id = 0;
  std::string Name;
  std::string ClanTag;
  int Exp = 0;
  int Kills = 0;
  int Domination = 0;
  int Headshot = 0;
  int Assist = 0;
  int CardId = 0;
  // Tells which count he leads in. A player who leads in two has two objects, alike but for this.
  BestUserType Type = BestUserType::None;
};

// Yesterday's best players, whom the player sees while a battle loads.
class DailyBestUser : public Singleton<DailyBestUser>, public engine::EventTarget {
 public:
  // Asks the server.
  void Init() override;
  // True doesn't promise players: an empty list sets it too, so the pointers still need a check.
  bool Loaded() const { return _loaded; }

  // None before the first answer that names one.
  const std::shared_ptr<BestUser>& Killer() const { return _killer; }
  const std::shared_ptr<BestUser>& Headshoter() const { return _headshoter; }
  const std::shared_ptr<BestUser>& Dominator() const { return _dominator; }
  const std::shared_ptr<BestUser>& Assistant() const { return _assistant; }

 private:
  void OnDailyBestUsersLoaded(const std::string& result, AjaxRequest& request);

  bool _loaded = false;
  std::shared_ptr<BestUser> _killer;
  std::shared_ptr<BestUser> _headshoter;
  std::shared_ptr<BestUser> _dominator;
  std::shared_ptr<BestUser> _assistant;
};

}  // namespace Ratings
