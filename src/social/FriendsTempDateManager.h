#pragma once

#include <string>
#include <vector>

#include "engine/reflect/Fields.h"
#include "foundation/CustomJsonUtils.h"
#include "foundation/Singleton.h"

// Two lists that outlive the run in the settings: whom the player met in the last battle, and whom he asked to be his
// friend.
class FriendsTempDateManager : public Singleton<FriendsTempDateManager> {
 public:
  struct Player {
    int ID = 0;
    int Level = 0;
    std::string Name;
    int Trophies = 0;
    FIELDS(ID, Level, Name, Trophies)
  };

  class LastBattleFriendsManager {
   public:
    const std::vector<Player>& LastBattlePlayers() const { return _players; }
    // A new battle begins.
    void Clear() { _players.clear(); }
    // Once for each player.
    void Add(int id, int level, const std::string& name);
    void Store() const;
    // What can't be read is forgotten.
    void Restore();

   private:
    std::vector<Player> _players;
  };

  class SentFriendsRequestsManager {
   public:
    // Asked now.
    void Add(int userID);
    bool Remove(int userID) { return _expirationTicks.erase(userID) > 0; }
    void Store() const;
    void Restore();

   private:
    CustomJsonUtils::Map _expirationTicks;  // in local time, by user
  };

  LastBattleFriendsManager LastBattle;
  SentFriendsRequestsManager SentRequests;

  void Store() const;
  void RestoreData();
};
