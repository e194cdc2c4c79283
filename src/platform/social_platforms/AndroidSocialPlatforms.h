#pragma once

#include <vector>

#include "engine/services/GamePlatform.h"
#include "foundation/Singleton.h"
#include "network/web/Deployment.h"
#include "platform/social_platforms/BaseSocialPlatform.h"

namespace SocialPlatforms {

// The services of Android's two stores, which differ in their boards and their words. Records are PlatformAchievement.
class AndroidSocialPlatform : public BaseSocialPlatform {
 public:
  const char* Name() const override { return _store.Name; }
  bool IsReady() const override;

  void LoadAchievements() override;
  std::any GetAchievement(const std::string& socialID) const override;
  void UnlockAchievement(const std::string& achievementID) override;

  std::string KillsLeaderboardID() const override { return Boards().Kills; }
  std::string CupsLeaderboardID() const override { return Boards().Cups; }
  std::string ExpLeaderboardID() const override { return Boards().Exp; }
  void LoadLeaderboards() override;
  void SubmitScore(const std::string& leaderboardID, std::int64_t score) override;

 protected:
  struct Store {
    const char* Name;
    LeaderboardIds Deployment::* Boards;
    // How its log lines begin: most, with a method's name; a refused load; a score.
    const char* MethodTag;
    const char* LoadTag;
    const char* ScoreTag;
  };
  explicit AndroidSocialPlatform(const Store& store) : _store(store) {}

 private:
  const LeaderboardIds& Boards() const { return Deployment::Current().*_store.Boards; }
  std::string Tag(const char* method) const;
  const engine::PlatformAchievement* Find(const std::string& id, const char* method) const;
  // The last one first.
  void LoadScores(std::vector<std::string> boards);

  Store _store;
  std::vector<engine::PlatformAchievement> _loadedAchievements;
};

class GooglePlayManagerSocialPlatform : public AndroidSocialPlatform,
                                        public Singleton<GooglePlayManagerSocialPlatform> {
 public:
  GooglePlayManagerSocialPlatform();
};

// The game itself doesn't use it: GooglePlayManagerSocialPlatform does the job.
class HuaweiSocialPlatform : public AndroidSocialPlatform, public Singleton<HuaweiSocialPlatform> {
 public:
  HuaweiSocialPlatform();
  void SignOut() {}
};

}  // namespace SocialPlatforms
