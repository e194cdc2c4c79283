#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/catalogue/Icon.h"

class UserRating;
namespace GameLogic::JSON {
struct JSON_UserRating;
}

// Players with about as many trophies, and the table of the best of them.
class League {
 public:
  // The range holds the lowest number of trophies, and the first one above the league; without one both are 0.
  League(int index, const std::vector<int>& range);

  // 1 is the lowest.
  int Index() const { return _index; }
  int MinTrophies() const { return _minTrophies; }
  // 0 = no limit.
  int MaxTrophies() const { return _maxTrophies; }
  std::string NameTerm() const;
  engine::Ref<engine::Texture> Ico() const;

  // By place.
  const std::vector<std::shared_ptr<UserRating>>& Users() const { return _users; }
  // Also those that the table doesn't list.
  int TotalUsersCount() const { return _totalUsersCount; }

  // The server's table, with the best first.
  void SetUsersInfo(const std::vector<GameLogic::JSON::JSON_UserRating>& players, int totalUsersCount);
  // In place of the player's former row, if there is one.
  void SetUser(const std::shared_ptr<UserRating>& user);
  // False when the player isn't there.
  bool RemoveUser(int userID);
  // By trophies, which then decide the places; or by the places that the players have.
  void Sort(bool setPlace);

 private:
  int _index;
  int _minTrophies;
  int _maxTrophies;
  Icon _ico;
  std::vector<std::shared_ptr<UserRating>> _users;
  int _totalUsersCount = 0;
};
