/*
 * Keeps the table of one league as shared rows, so a change that others make to a row shows here
 * too. Filling the table numbers the rows by their order in the answer. Putting a player in or
 * taking him out leaves the order and the other places alone, so the caller sorts afterwards.
 */
#include "progression/League.h"

#include <algorithm>

#include "data/json/Progression.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "progression/UserRating.h"

League::League(int index, const std::vector<int>& range)
    : _index(index),
      _minTrophies(range.size() < 2 ? 0 : range[0]),
      _maxTrophies(range.size() < 2 ? 0 : range[1]),
      _ico(Format("Gui/Icons/Leagues/{0}", index)) {}

std::string League::NameTerm() const {
  return Format("Leagues/name_{0}", _index);
}

engine::Ref<engine::Texture> League::Ico() const {
  if (!_ico.Get()) {
    engine::Log::Error(Format("Error! Cant find texture for league with index = {0}", _index));
  }
  return _ico.GetOrErrorIcon();
}

void League::SetUsersInfo(const std::vector<GameLogic::JSON::JSON_UserRating>& players, int totalUsersCount) {
  _users.clear();
  for (const GameLogic::JSON::JSON_UserRating& player : players) {
    _users.push_back(std::make_shared<UserRating>(player));
    _users.back()->SetPlace(static_cast<int>(_users.size()));
  }
  _totalUsersCount = totalUsersCount;
}

void League::SetUser(const std::shared_ptr<UserRating>& user) {
  // Rows match by user ID. The pointer is replaced, not the content, so whoever holds the former
  // row keeps an object outside the table.
  const auto former = std::ranges::find(_users, user->UserID(), &UserRating::UserID);
  if (former == _users.end()) {
    _users.push_back(user);
  } else {
    *former = user;
  }
}

bool League::RemoveUser(int userID) {
  return std::erase_if(_users, [userID](const auto& user) { return user->UserID() == userID; }) != 0;
}

void League::Sort(bool setPlace) {
  // Needed without setPlace too: both sorts are stable, so players with equal places stay ordered
  // by trophies. With setPlace, rows of 50, 70 and 70 trophies get places 3, 1 and 2.
  std::ranges::stable_sort(_users, std::greater(), &UserRating::Trophies);
  if (setPlace) {
    for (int place = 0; const std::shared_ptr<UserRating>& user : _users) {
      user->SetPlace(++place);
    }
  }
  std::ranges::stable_sort(_users, std::less(), &UserRating::Place);
}
