#pragma once

#include "engine/services/GamePlatform.h"
#include "foundation/Singleton.h"
#include "platform/social_platforms/BaseSocialPlatform.h"

namespace SocialPlatforms {

enum class AchievementType { TYPE_STANDARD, TYPE_INCREMENTAL };
enum class AchievementState { STATE_UNLOCKED, STATE_REVEALED, STATE_HIDDEN };

struct AchievementTemplateWrapper {
  explicit AchievementTemplateWrapper(const engine::PlatformAchievement& from)
      : ID(from.Id), Name(from.Title), Description(from.Description), CurrentSteps(static_cast<float>(from.Percent)) {}

  std::string ID;
  std::string Name;
  std::string Description;
  float CurrentSteps;
  int TotalSteps = 0;
  AchievementType Type = AchievementType::TYPE_STANDARD;
  AchievementState State = AchievementState::STATE_REVEALED;
};

// The services of iOS. Records are AchievementTemplateWrapper.
// The game itself doesn't use it: GooglePlayManagerSocialPlatform does the job.
class GameCenterSocialPlatform : public BaseSocialPlatform, public Singleton<GameCenterSocialPlatform> {
 public:
  const char* Name() const override { return "GameCenterSocialPlatform"; }
  // Only once the achievements are loaded.
  bool IsReady() const override;
  void Dispose() override { ++_disposals; }

  void LoadAchievements() override;
  std::any GetAchievement(const std::string& socialID) const override;
  void UnlockAchievement(const std::string& achievementID) override;

  std::string KillsLeaderboardID() const override;
  std::string CupsLeaderboardID() const override;
  std::string ExpLeaderboardID() const override;
  // Its event comes twice: at once, and after the last board.
  void LoadLeaderboards() override;
  void SubmitScore(const std::string& leaderboardID, std::int64_t score) override;

 private:
  // The handler, unless Dispose comes before its answer.
  template <class Handler>
  auto Heard(Handler handler);

  std::optional<std::vector<engine::PlatformAchievement>> _templates;
  int _loadedLeaderboardsCount = 0;
  int _disposals = 0;
};

}  // namespace SocialPlatforms
