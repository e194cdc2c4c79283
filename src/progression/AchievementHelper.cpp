/*
 * Maps the server's achievement ids to the platform's and unlocks there what the player has
 * completed. The map is read once, on construction. LoadAchievements then waits for the platform's
 * own list, and its handler goes through the completed ones.
 */
#include "progression/AchievementHelper.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "foundation/Lookup.h"
#include "platform/social_platforms/BaseSocialPlatform.h"
#include "progression/AchievementManager.h"

using engine::Log;
using SocialPlatforms::BaseSocialPlatform;

AchievementHelper::AchievementHelper() {
  // Only a build for a store has it.
  constexpr const char* BINDINGS = "social_achievements_binding_file";
  const auto file = engine::Assets::Has(BINDINGS) ? engine::Assets::Load<engine::TextAsset>(BINDINGS) : nullptr;
  if (!file) {
    return;
  }
  // Each line: our id, a tab, theirs.
  for (const std::string& line : engine::Split(file->Text(), "\n")) {
    // Cut to the line's length, since substr would throw for a missing tab. For 12, a tab and abc,
    // the tab is at 2: the id is 12, and the rest is trimmed to abc.
    const std::size_t tab = std::min(line.find('\t'), line.size());
    // A line that doesn't start with a number is passed over; of two lines for one id the later
    // wins.
    if (const std::optional<int> id = engine::Parse<int>(line.substr(0, tab))) {
      _mobileReference[*id] = engine::Trim(line.substr(tab));
    }
  }
}

void AchievementHelper::LoadAchievements() {
  BaseSocialPlatform& platform = SocialPlatformFactory::Get();
  platform.Init();
  // Removed first, so that repeated calls leave a single handler. It is added before loading
  // starts, so an answer that comes at once isn't missed.
  platform.OnAchievementsLoaded.Remove(this, &AchievementHelper::OnAchievementsLoaded);
  platform.OnAchievementsLoaded.Add(this, &AchievementHelper::OnAchievementsLoaded);
  platform.LoadAchievements();
}

void AchievementHelper::OnAchievementsLoaded() {
  // Each load is handled once; the next LoadAchievements adds the handler again.
  SocialPlatformFactory::Get().OnAchievementsLoaded.Remove(this, &AchievementHelper::OnAchievementsLoaded);
  for (const auto& [id, achievement] : AchievementManager::Instance().BaseAchievementsList()) {
    if (achievement->IsCompleted()) {
      UnlockPlatformAchievement(id);
    }
  }
}

void AchievementHelper::UnlockPlatformAchievement(int serverAchievementID) {
  const std::string socialID = GetSocialIDByServerID(serverAchievementID);
  if (socialID.empty()) {
    Log::Error(
        Format("[AchievementHelper.UnlockPlatformAchievement] Achievement social id is null or empty! For server "
               "achievement id '{0}'",
               serverAchievementID));
    return;
  }
  BaseSocialPlatform& platform = SocialPlatformFactory::Get();
  // Nothing is kept for another try here: what fails now gets its next chance when
  // LoadAchievements goes through the completed ones again.
  if (!platform.IsReady()) {
    Log::Error(
        Format("[AchievementHelper.UnlockPlatformAchievement] Can't unlock achievement. "
               "SocialPlatformFactory.Get().IsReady() returned false! SocialPlatform={0}, socialID={1}, "
               "serverAchievementID={2}",
               platform.Name(), socialID, serverAchievementID));
  } else if (!platform.GetAchievement(socialID).has_value()) {
    Log::Warning(
        Format("[AchievementHelper.UnlockPlatformAchievement(serverAchievementID={0})] socialID={1}. Cant find "
               "platform achievement!",
               serverAchievementID, socialID));
  } else {
    platform.UnlockAchievement(socialID);
  }
}

std::string AchievementHelper::GetSocialIDByServerID(int id) const {
  return ValueOr(_mobileReference, id);
}
