/*
 * Turns an entry of the plugin's JSON into a platform achievement and can report it as unlocked.
 * The numeric state alone decides whether it counts as completed or hidden.
 */
#include "platform/social_platforms/HuaweiSocialAchievement.h"

#include "engine/core/Log.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"

namespace SocialPlatforms {

// State 3 gives Completed and 100 percent, state 2 gives Hidden and 0. The steps aren't used: 5 of
// 10 reached still means 0 percent.
HuaweiSocialAchievement::HuaweiSocialAchievement(const JSON& json) : _state(static_cast<State>(json.state)) {
  Id = json.id;
  Completed = _state == State::Unlocked;
  Hidden = _state == State::Hidden;
  Percent = Completed ? 100 : 0;
  // Kept as ticks, which ToText turns back into a date.
  LastReported = engine::DateTime::FromUnixMilliseconds(json.recentUpdateTime).Ticks();
}

void HuaweiSocialAchievement::ReportProgress(std::function<void(bool)> callback) {
  // The captured pointer keeps the achievement alive until the answer. It needs an object already
  // owned by a std::shared_ptr, otherwise shared_from_this throws.
  engine::GamePlatform::Instance().ReportProgress(Id, 100, [self = shared_from_this(), callback](bool isReported) {
    if (isReported) {
      self->Percent = 100;
    } else {
      engine::Log::Warning("[HuaweiSocialAchievement.ReportProgress] Error! id=" + self->Id);
    }
    if (callback) {
      callback(isReported);
    }
  });
}

std::string HuaweiSocialAchievement::ToText() const {
  return Format(
      "[HuaweiSocialAchievement] id={0}, percentCompleted={1}, completed={2}, hidden={3}, lastReportedDate={4}, "
      "AchievementState={5}",
      Id, Percent, Completed, Hidden, engine::DateTime::FromTicks(LastReported), _state);
}

}  // namespace SocialPlatforms
