#include "client/play/Complaints.h"

#include "engine/assets/Missing.h"

namespace client {

Complaints::Complaints() {
  Allow("[AuthLite] S1|S2| Authentication failed");  // a desktop has no platform to sign in to
  Allow("Achievement social id is null or empty");   // nor achievements there
  // The ordinary ways into and out of a battle are logged as errors, so that reports hold them.
  Allow("[Analytics.Map");
  Allow("All attempts are spent so we will create a new room");
  Allow("[BattleServerConnectionController.ProcessGameModeDataFromServerConfig] Unknown game mode!");
  Allow("[BattleServerConnectionController.LeaveRoomByTimeout]");
  Allow("[BattleServerConnectionController.LeaveRoomByUser]");
  Allow("[BattleServerConnectionController.LeaveRoomBySearchingOrCreatingTimeout]");
  Allow("[BattleKillstreaksManager.FinishByBot] UserID=");
  Allow("[PassBot] PassedBotActorID=");
  Allow("Disconnect... peer.state=Disconnected, statusCode=Disconnect");
  Allow("DebugMessage=The round is over");  // he has called a killstreak in that moment
  // So are the lobby's adverts.
  for (const char* line :
       {"[SetFreeGoldState]", "[SetIap_PromoState]", " return true", " show ads result:", "HaveAds("}) {
    Allow(line);
  }
  engine::Log::OnMessage().Add(this, &Complaints::OnLine);
  engine::Missing::OnMissing().Add(this, &Complaints::OnMissing);
}

Complaints::~Complaints() {
  engine::Log::OnMessage().Remove(this, &Complaints::OnLine);
  engine::Missing::OnMissing().Remove(this, &Complaints::OnMissing);
}

void Complaints::Allow(std::string part) {
  const std::lock_guard lock(_mutex);
  _allowed.push_back(std::move(part));
}

std::vector<std::string> Complaints::Take() {
  const std::lock_guard lock(_mutex);
  return std::exchange(_new, {});
}

bool Complaints::Heard(const std::string& part) const {
  const std::lock_guard lock(_mutex);
  return std::ranges::any_of(_heard, [&](const std::string& text) { return text.find(part) != text.npos; });
}

void Complaints::OnLine(const std::string& text, const std::string& stack, engine::LogType type) {
  // A value that the reader of an answer didn't take stays at its default, which nobody would notice.
  if ((type != engine::LogType::Log && type != engine::LogType::Warning) || text.starts_with("JSON: ")) {
    Add(text, stack);
  }
}

void Complaints::OnMissing(const std::string& what) {
  Add("Missing " + what, {});
}

void Complaints::Add(const std::string& text, const std::string& stack) {
  const std::lock_guard lock(_mutex);
  const auto allows = [&](const std::string& part) { return text.find(part) != text.npos; };
  if (_heard.insert(text).second && std::ranges::none_of(_allowed, allows)) {
    _new.push_back(stack.empty() ? text : text + "\n" + stack);
  }
}

}  // namespace client
