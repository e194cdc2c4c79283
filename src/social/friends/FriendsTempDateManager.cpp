/*
 * Keeps the players of the last battle and the expiry times of sent friend requests, and writes
 * both to the settings as JSON. Changes stay in memory until Store is called. Restore leaves the
 * memory as it is when nothing is stored, and deletes text that it can't read, so that the next
 * start doesn't stumble over it again.
 */
#include "social/friends/FriendsTempDateManager.h"

#include <algorithm>

#include "engine/json/Json.h"
#include "engine/settings/Settings.h"

using engine::Settings;

namespace {

constexpr const char* LAST_BATTLE_KEY = "LastBattleFriendsKey";
constexpr const char* SENT_REQUESTS_KEY = "SentFriendsRequestsKey";
// Both the expiry and the time of sending are reckoned with this, so after a change, entries
// already stored would give a shifted time of sending.
constexpr int EXPIRATION_TIME_IN_HOURS = 72;

}  // namespace

void FriendsTempDateManager::LastBattleFriendsManager::Add(int id, int level, const std::string& name) {
  // The first entry wins: adding the same id again changes neither level nor name.
  if (!Contain(id)) {
    _players.push_back({id, level, name});
  }
}

auto FriendsTempDateManager::LastBattleFriendsManager::GetPlayerByID(int id) const -> std::optional<Player> {
  const auto found = std::ranges::find(_players, id, &Player::ID);
  return found == _players.end() ? std::nullopt : std::optional(*found);
}

bool FriendsTempDateManager::LastBattleFriendsManager::Remove(int id) {
  return std::erase_if(_players, [id](const Player& player) { return player.ID == id; }) > 0;
}

void FriendsTempDateManager::LastBattleFriendsManager::Store() const {
  Settings::SetText(LAST_BATTLE_KEY, engine::Json::Write(_players));
}

void FriendsTempDateManager::LastBattleFriendsManager::Restore() {
  if (!Settings::Has(LAST_BATTLE_KEY)) {
    return;
  }
  try {
    _players = engine::Json::Read<std::vector<Player>>(engine::JsonNode::Parse(Settings::GetText(LAST_BATTLE_KEY)));
  } catch (const engine::Error&) {
    _players.clear();
    Settings::Delete(LAST_BATTLE_KEY);
  }
}

std::int64_t FriendsTempDateManager::SentFriendsRequestsManager::operator[](int userID) const {
  // Asking first keeps a mere look-up from adding an entry, which would then be stored too.
  return _expirationTicks.contains(userID) ? _expirationTicks.at(userID) : 0;
}

std::int64_t FriendsTempDateManager::SentFriendsRequestsManager::GetExpirationTimeTicks() {
  return (engine::DateTime::Now() + engine::TimeSpan::FromHours(EXPIRATION_TIME_IN_HOURS)).Ticks();
}

engine::DateTime FriendsTempDateManager::SentFriendsRequestsManager::GetAdditionTime(int userID) const {
  const std::int64_t lifeTime = engine::TimeSpan::FromHours(EXPIRATION_TIME_IN_HOURS).Ticks();
  // The time of sending is reckoned back from the expiry. In hours, an expiry at 100 gives 100 -
  // 72 = 28. Without an entry the 0 is raised to 72, which gives 0 and not a negative date.
  return engine::DateTime::FromTicks(std::max((*this)[userID], lifeTime) - lifeTime);
}

void FriendsTempDateManager::SentFriendsRequestsManager::Add(int userID) {
  // Asking the same user again overwrites his entry, so the 72 hours start anew.
  _expirationTicks[userID] = GetExpirationTimeTicks();
}

void FriendsTempDateManager::SentFriendsRequestsManager::Store() const {
  Settings::SetText(SENT_REQUESTS_KEY, CustomJsonUtils::ToJson(_expirationTicks));
}

void FriendsTempDateManager::SentFriendsRequestsManager::Restore() {
  const std::string stored = Settings::GetText(SENT_REQUESTS_KEY);
  if (stored.empty()) {
    return;
  }
  try {
    CustomJsonUtils::FromJson(_expirationTicks, stored);
  } catch (const engine::Error&) {
    _expirationTicks.clear();
    Settings::Delete(SENT_REQUESTS_KEY);
  }
}

void FriendsTempDateManager::Store() const {
  LastBattle.Store();
  SentRequests.Store();
}

void FriendsTempDateManager::RestoreData() {
  LastBattle.Restore();
  SentRequests.Restore();
}
