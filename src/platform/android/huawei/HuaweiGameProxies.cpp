/*
 * Connects the Huawei game services to the plugin. For achievements, the account and leaderboards,
 * SetListeners wraps the caller's handlers in one listener object, later calls are refused until
 * that is done, and results come back through the handlers by the queue that runs one job in a
 * frame. Analytics has no listener: it checks the plugin and the value itself and returns the
 * plugin's answer.
 */
#include "platform/android/huawei/HuaweiGameProxies.h"

#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"

using engine::Json;
using engine::Log;

namespace AndroidNativePlugins::Huawei {

// ---- achievements

void HuaweiAchievementsManagerProxy::SetListeners(const Listeners& on) {
  // The strings are the method names that the plugin calls, so they must match its interface
  // exactly. The argument types come from the handlers' own types in Listeners. The handlers are
  // copied, so the caller's struct needn't outlive this call.
  SetListener("setListener", PluginListener("com.sorvikgames.huawei.game.achievements.IHuaweiAchievementsListener")
                                 .Queue("onAchievementsListReceived", on.AchievementsListReceived)
                                 .Queue("onAchievementsListReceivingFailed", on.AchievementsListReceivingFailed)
                                 .Queue("onAchievementVisualized", on.AchievementVisualized)
                                 .Queue("onAchievementVisualizingFailed", on.AchievementVisualizingFailed)
                                 .Queue("onAchievementGrown", on.AchievementGrown)
                                 .Queue("onAchievementGrowingFailed", on.AchievementGrowingFailed)
                                 .Queue("onAchievementMadeSteps", on.AchievementMadeSteps)
                                 .Queue("onAchievementMakingStepsFailed", on.AchievementMakingStepsFailed)
                                 .Queue("onAchievementReached", on.AchievementReached)
                                 .Queue("onAchievementReachingFailed", on.AchievementReachingFailed));
}

bool HuaweiAchievementsManagerProxy::Init() {
  // It doesn't go through Run, because it returns the plugin's answer. The listener is tested
  // before the plugin, and the log line between them shows an attempt, not a success.
  if (!HasListener("Init")) {
    return false;
  }
  Log::Info(Tag("Init"));
  return HasPlugin("Init") && Ask("init");
}

void HuaweiAchievementsManagerProxy::VisualizeAchievement(Id achievementID) {
  // The last argument goes to the log only. The plugin gets the id from the argument list.
  Run("VisualizeAchievement", "visualizeAchievement", {Text(achievementID)}, "achievementID=" + achievementID);
}

void HuaweiAchievementsManagerProxy::GrowAchievement(Id achievementID, int stepsNum) {
  // With the id "a1" and 3 steps the log reads "[HuaweiAchievementsManagerProxy.GrowAchievement]
  // achievementID=a1, stepsNum=3".
  Run("GrowAchievement", "growAchievement", {Text(achievementID), stepsNum},
      Format("achievementID={0}, stepsNum={1}", achievementID, stepsNum));
}

void HuaweiAchievementsManagerProxy::MakeAchievementSteps(Id achievementID, int stepsNum) {
  // It takes the same arguments as GrowAchievement, but is another method of the plugin and
  // answers through its own pair of callbacks.
  Run("MakeAchievementSteps", "makeAchievementSteps", {Text(achievementID), stepsNum},
      Format("achievementID={0}, stepsNum={1}", achievementID, stepsNum));
}

void HuaweiAchievementsManagerProxy::ReachAchievement(Id achievementID) {
  Run("ReachAchievement", "reachAchievement", {Text(achievementID)}, "achievementID=" + achievementID);
}

// ---- the account

void HuaweiAuthManagerProxy::SetListeners(AuthSuccessful onAuthSuccessful, AuthFailed onAuthFailed,
                                          SignedOut onSignedOut) {
  // The plugin's method is "setListeners" here, but "setListener" for achievements and
  // leaderboards; the names can't be made alike on this side alone. The token goes to the handler
  // and isn't logged here.
  SetListener("setListeners", PluginListener("com.sorvikgames.huawei.auth.IHuaweiAuthListener")
                                  .Queue("onAuthSuccessful", std::move(onAuthSuccessful))
                                  .Queue("onAuthFailed", std::move(onAuthFailed))
                                  .Queue("onSignedOut", std::move(onSignedOut)));
}

// ---- leaderboards

void HuaweiLeaderboardsManagerProxy::SetListeners(ScoreSubmittingSuccess onScoreSubmittingSuccess,
                                                  ScoreSubmittingFailed onScoreSubmittingFailed) {
  SetListener("setListener", PluginListener("com.sorvikgames.huawei.game.leaderboards.IHuaweiLeaderboardsListener")
                                 .Queue("onScoreSubmittingSuccess", std::move(onScoreSubmittingSuccess))
                                 .Queue("onScoreSubmittingFailed", std::move(onScoreSubmittingFailed)));
}

void HuaweiLeaderboardsManagerProxy::SubmitScoreWithResult(const std::string& leaderboardID, std::int64_t scores) {
  // The score stays 64 bits wide on the way out and in the callbacks. PluginListener reads the
  // exact type, so a handler with a 32-bit score would throw.
  Run("SubmitScoreWithResult", "submitScoreWithResult", {Text(leaderboardID), scores},
      Format("leaderboardID={0}, scores={1}", leaderboardID, scores));
}

// ---- analytics

bool HuaweiAnalyticsProxy::CanSend(const char* operation, const char* name, const std::string& value) {
  // The plugin is tested first, so one call logs one reason at most. The operation and the value's
  // name serve only the message.
  if (Plugin() == nullptr) {
    Log::Error(Format("[HuaweiAnalyticsProxy.{0}] The plugin's manager is missing!", operation));
    return false;
  }
  if (value.empty()) {
    Log::Error(Format("[HuaweiAnalyticsProxy.{0}] {1} is null or empty!", operation, name));
  }
  return !value.empty();
}

bool HuaweiAnalyticsProxy::SetUserID(const std::string& userID) {
  if (!CanSend("SetUserID", "userID", userID)) {
    return false;
  }
  Log::Info("[HuaweiAnalyticsProxy.SetUserID] userID=" + userID);
  return Ask("setUserID", {Text(userID)});
}

bool HuaweiAnalyticsProxy::OnEvent(const std::string& evName, const std::optional<engine::AnalyticsValues>& data) {
  if (!CanSend("OnEvent", "evName", evName)) {
    return false;
  }
  std::string members;
  // Builds the JSON object by hand, with a comma before each member but the first: a key "level"
  // with the number 3 gives {"level":3}. Keys are quoted by Json, so special characters in them
  // don't break the text.
  for (const auto& [key, value] : data.value_or(engine::AnalyticsValues())) {
    members += (members.empty() ? "" : ",") + Json::Quote(key) + ":" +
               std::visit([](const auto& plain) { return Json::Write(plain); }, value);
  }
  // Absent data is sent as an empty text, while data that is present but has no members is sent as
  // "{}".
  return Ask("onEvent", {Text(evName), Text(data ? "{" + members + "}" : "")});
}

}  // namespace AndroidNativePlugins::Huawei
