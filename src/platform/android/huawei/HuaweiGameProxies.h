/*
 * Declares typed fronts for four parts of the plugin: achievements, the account, leaderboards and
 * analytics. The first three derive from HuaweiProxy, whose Run drops and logs any call made
 * before the listeners are set. Their results arrive later through the handlers, not as return
 * values. Analytics derives from the plain base instead and answers at once.
 */
#pragma once

#include "engine/services/Analytics.h"
#include "platform/android/huawei/HuaweiProxy.h"

// The game services of the plugin. Each wants SetListeners, then Init, then the rest. The game itself uses none.
namespace AndroidNativePlugins::Huawei {

class HuaweiAchievementsManagerProxy : public HuaweiProxy {
 public:
  using Id = const std::string&;
  // Arguments are read by position, so the order and types here must follow what the plugin
  // passes. A missing argument or one of another type throws; extra ones are ignored. A handler
  // may be left empty.
  struct Listeners {
    // The list comes as raw JSON text; reading it is left to the handler.
    std::function<void(const std::string& jsonData)> AchievementsListReceived;
    std::function<void(int statusCode, const std::string& errorMsg)> AchievementsListReceivingFailed;
    std::function<void(Id)> AchievementVisualized;
    std::function<void(Id, int statusCode, const std::string& errorMsg)> AchievementVisualizingFailed;
    std::function<void(Id, int stepsNum)> AchievementGrown;
    // The id and the steps come back before the error, so the handler can tell which request
    // failed without keeping it.
    std::function<void(Id, int stepsNum, int statusCode, const std::string& errorMsg)> AchievementGrowingFailed;
    std::function<void(Id, int stepsNum)> AchievementMadeSteps;
    std::function<void(Id, int stepsNum, int statusCode, const std::string& errorMsg)> AchievementMakingStepsFailed;
    std::function<void(Id)> AchievementReached;
    std::function<void(Id, int statusCode, const std::string& errorMsg)> AchievementReachingFailed;
  };

  // The name serves the log only, while the getter is the activity's method that gives the object.
  HuaweiAchievementsManagerProxy() : HuaweiProxy("HuaweiAchievementsManager", "getHuaweiAchievementsManager") {}

  void SetListeners(const Listeners& on);
  // False means that the listeners or the plugin are missing, or that the plugin itself refused.
  bool Init();
  void GetAchievementsList() { Run("GetAchievementsList", "getAchievementsList"); }
  void ShowAchievementsListPage() { Run("ShowAchievementsListPage", "showAchievementsListPage"); }
  void VisualizeAchievement(Id achievementID);
  void GrowAchievement(Id achievementID, int stepsNum);
  void MakeAchievementSteps(Id achievementID, int stepsNum);
  void ReachAchievement(Id achievementID);
};

// Its requests return nothing: a refusal shows only in the log, and an outcome only in the
// listeners.
class HuaweiAuthManagerProxy : public HuaweiProxy {
 public:
  // The token is a secret.
  using AuthSuccessful = std::function<void(const std::string& accessToken, const std::string& displayName,
                                            const std::string& unionID, int status)>;
  using AuthFailed = std::function<void(int statusCode, const std::string& errorDesc)>;
  using SignedOut = std::function<void()>;

  HuaweiAuthManagerProxy() : HuaweiProxy("HuaweiAuthManager", "getHuaweiAuthManager") {}

  void SetListeners(AuthSuccessful onAuthSuccessful, AuthFailed onAuthFailed, SignedOut onSignedOut);
  // Unlike the achievements' Init, it can't tell the caller that it was refused.
  void Init() { Run("Init", "init"); }
  void AuthForGameServices() { Run("AuthForGameServices", "authForGameServices"); }
  void RetrieveCurrentPlayerInfo() { Run("RetrieveCurrentPlayerInfo", "retrieveCurrentPlayerInfo"); }
  void SignOut() { Run("SignOut", "signOut"); }
};

// Both callbacks repeat the leaderboard and the score, so several submissions can be told apart.
class HuaweiLeaderboardsManagerProxy : public HuaweiProxy {
 public:
  using ScoreSubmittingSuccess = std::function<void(const std::string& rankingID, std::int64_t score)>;
  using ScoreSubmittingFailed = std::function<void(const std::string& rankingID, std::int64_t score, int statusCode,
                                                   const std::string& errorDesc)>;

  HuaweiLeaderboardsManagerProxy() : HuaweiProxy("HuaweiLeaderboardsManager", "getHuaweiLeaderboardsManager") {}

  void SetListeners(ScoreSubmittingSuccess onScoreSubmittingSuccess, ScoreSubmittingFailed onScoreSubmittingFailed);
  void Init() { Run("Init", "init"); }
  void ShowLeaderboardsListPage() { Run("ShowLeaderboardsListPage", "showLeaderboardsListPage"); }
  void SubmitScoreWithResult(const std::string& leaderboardID, std::int64_t scores);
};

// Needs no listener. False: not sent.
class HuaweiAnalyticsProxy : public BaseAndroidNativeClassProxy {
 public:
  HuaweiAnalyticsProxy() : BaseAndroidNativeClassProxy("getHuaweiAnalyticsManager") {}

  bool SetUserID(const std::string& userID);
  // The name must not be empty. Absent data and empty data are both allowed, but are sent
  // differently.
  bool OnEvent(const std::string& evName, const std::optional<engine::AnalyticsValues>& data);

 private:
  // Shared check of both senders: false when the plugin is missing or the value is empty, with the
  // reason logged.
  bool CanSend(const char* operation, const char* name, const std::string& value);
};

}  // namespace AndroidNativePlugins::Huawei
