/*
 * Keeps two lists in the settings as JSON: the players of the last battle, and the end times of
 * sent friend requests. Add changes memory only; Store writes and Restore reads back. Text that
 * can't be read is deleted from the settings, so the next start doesn't meet it again.
 */
#include "social/FriendsTempDateManager.h"

#include <algorithm>

#include "engine/json/Json.h"
#include "engine/settings/Settings.h"
#include "engine/text/DateTime.h"

using engine::Settings;

namespace {

constexpr const char* LAST_BATTLE_KEY = "LastBattleFriendsKey";
constexpr const char* SENT_REQUESTS_KEY = "SentFriendsRequestsKey";
constexpr int EXPIRATION_TIME_IN_HOURS = 72;

}  // namespace

void FriendsTempDateManager::LastBattleFriendsManager::Add(int id, int level, const std::string& name) {
  // A player added twice keeps the level and name of the first call.
  if (std::ranges::find(_players, id, &Player::ID) == _players.end()) {
    _players.push_back({id, level, name});
  }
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
    // A failed read never reaches the assignment, so the old players would still be here.
    _players.clear();
    Settings::Delete(LAST_BATTLE_KEY);
  }
}

void FriendsTempDateManager::SentFriendsRequestsManager::Add(int userID) {
  // Stores the end, not the start: asked on Monday at noon, it is Thursday at noon. Asking again
  // starts the 72 hours anew.
  _expirationTicks[userID] = (engine::DateTime::Now() + engine::TimeSpan::FromHours(EXPIRATION_TIME_IN_HOURS)).Ticks();
}

void FriendsTempDateManager::SentFriendsRequestsManager::Store() const {
  Settings::SetText(SENT_REQUESTS_KEY, CustomJsonUtils::ToJson(_expirationTicks));
}

void FriendsTempDateManager::SentFriendsRequestsManager::Restore() {
  const std::string stored = Settings::GetText(SENT_REQUESTS_KEY);
  // Nothing stored leaves the map as it is.
  if (stored.empty()) {
    return;
  }
  try {
    CustomJsonUtils::FromJson(_expirationTicks, stored);
  } catch (const engine::Error&) {
    // Reading fills the map directly, so a failure could leave part of it behind.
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
