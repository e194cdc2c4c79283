#pragma once

#include "engine/reflect/ClassInfo.h"
#include "engine/services/GamePlatform.h"

namespace SocialPlatforms {

// An achievement as the plugin's list tells it.
// The game itself doesn't use it: engine::PlatformAchievement does the job.
class HuaweiSocialAchievement : public engine::PlatformAchievement,
                                public std::enable_shared_from_this<HuaweiSocialAchievement> {
 public:
  NAMED_ENUM_IN_CLASS(State, Displayed = 1, Hidden = 2, Unlocked = 3)
  struct JSON {
    int allSteps = 0;
    std::string id;
    int reachedSteps = 0;
    int state = 0;
    std::int64_t recentUpdateTime = 0;  // Unix milliseconds
    FIELDS(allSteps, id, reachedSteps, state, recentUpdateTime)
  };

  explicit HuaweiSocialAchievement(const JSON& json);

  State AchievementState() const { return _state; }
  // Unlocks it. The callback may be empty.
  void ReportProgress(std::function<void(bool)> callback);
  std::string ToText() const;

 private:
  State _state;
};

}  // namespace SocialPlatforms

namespace Huawei::Social {

// A player of that store. It tells of no friends, states or pictures. The game itself doesn't use it.
struct HuaweiUserProfile : engine::PlatformUser {
  HuaweiUserProfile(std::string id, std::string userName) : PlatformUser{std::move(id), std::move(userName)} {}
};

}  // namespace Huawei::Social
