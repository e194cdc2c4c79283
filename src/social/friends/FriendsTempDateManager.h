#pragma once

#include <string>
#include <vector>

#include "data/json/Clans.h"
#include "engine/reflect/Fields.h"
#include "engine/text/DateTime.h"
#include "foundation/CustomJsonUtils.h"
#include "foundation/Singleton.h"

// Two lists that outlive the run in the settings: whom the player met in the last battle, and whom he asked to be his
// friend. The game itself writes only the first, and reads neither.
class FriendsTempDateManager : public Singleton<FriendsTempDateManager> {
 public:
  struct Player {
    int ID = 0;
    int Level = 0;
    std::string Name;
    int Trophies = 0;
    // Somebody whom a search by name has found.
    static Player From(const GameLogic::JSON::JSON_Friend& json) { return {json.i, json.l, json.n, json.t}; }
    FIELDS(ID, Level, Name, Trophies)
  };

  class LastBattleFriendsManager {
   public:
    const std::vector<Player>& LastBattlePlayers() const { return _players; }
    // A new battle begins.
    void Clear() { _players.clear(); }
    // Once for each player.
    void Add(int id, int level, const std::string& name);
    std::optional<Player> GetPlayerByID(int id) const;
    bool Contain(int id) const { return GetPlayerByID(id).has_value(); }
    bool Remove(int id);
    void Store() const;
    // What can't be read is forgotten.
    void Restore();

   private:
    std::vector<Player> _players;
  };

  class SentFriendsRequestsManager {
   public:
    // When the request to him lapses, in ticks of the local clock; 0 without one.
    std::int64_t operator[](int userID) const;
    // Of a request that is sent now.
    static std::int64_t GetExpirationTimeTicks();
    // When it was sent; the earliest date without one.
    engine::DateTime GetAdditionTime(int userID) const;
    // Asked now.
    void Add(int userID);
    bool Remove(int userID) { return _expirationTicks.erase(userID) > 0; }
    void Store() const;
    void Restore();

   private:
    CustomJsonUtils::Map _expirationTicks;  // in local time, by user
  };

  // Stored also by a game that is left before it has loaded.
  FriendsTempDateManager() { RestoreData(); }

  LastBattleFriendsManager LastBattle;
  SentFriendsRequestsManager SentRequests;

  void Store() const;
  void RestoreData();
};
