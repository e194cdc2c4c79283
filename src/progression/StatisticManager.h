#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "foundation/Singleton.h"
#include "progression/UserRatingAdvanced.h"

class AjaxRequest;

// The statistics of the local player and of those whose profile was opened since the start.
class StatisticManager : public Singleton<StatisticManager>, public engine::EventTarget {
 public:
  using Rating = std::shared_ptr<const Ratings::UserRatingAdvanced>;
  enum class ClearType { Weapons = 1, General = 2 };

  // A record was loaded, or asked for again.
  inline static engine::Event<const Rating&> OnUserHasBeenUpdatedEvent;

  // Forgets all, and loads those of the local player.
  void Init() override;
  void Refresh();
  // Whether the record is there at once; else the handler gets it later, empty when the server doesn't give it. The
  // handler may be empty; it isn't called for an id that nobody has.
  bool View(int userID, std::function<void(const Rating&)> onResponseHandler);
  // None before Init; empty until the server's first answer.
  Rating LocalUserAdvanced() const;

  // What the game-logic server counted in a battle.
  void UpdateWeaponLocal(const std::vector<engine::Value>& data);
  void UpdatePlayerLocal(const Ratings::BattleCounts& data);

  // Lets the server forget them, for gold. Nothing happens when there is nothing to forget.
  void ClearStatistic(ClearType type);

 private:
  using Record = std::shared_ptr<Ratings::UserRatingAdvanced>;

  Record Find(int userID) const;
  bool CanClear(ClearType type) const;
  std::shared_ptr<AjaxRequest> MakeRequest(int userID);
  void OnLoad(const std::string& result, AjaxRequest& request);
  void OnMissed(const std::string& reason, AjaxRequest& request);
  void OnClearStatistic(const std::string& result, AjaxRequest& request);
  void OnClearingInDoubt(const std::string&, AjaxRequest& request);

  // By user id.
  std::map<int, Record> _userList;
};
