/*
 * Opens the two rankings, and guards the one of the clans by the player's level. The lock is drawn
 * when the window is enabled, and the access is asked again on the click.
 */
#include "ui/social/leaderboards/RatingSelection.h"

#include "data/config/AccessLimiter.h"
#include "profile/LocalUser.h"
#include "progression/RecentlyUnlockedFunctionalityManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI {

REGISTER(RatingSelection)

void RatingSelection::OnEnabled() {
  WindowBase::OnEnabled();
  int level = 0;
  // The check writes to level, so it has to run before FillAccessMinLevel reads it.
  _openTopClansBtn->SetLockState(
      !AccessLimiter::IsWindowAccessible(WindowType::ClanTopList, LocalUser::Level(), level));
  _openTopClansBtn->FillAccessMinLevel(level);
  RecentlyUnlockedFunctionalityManager::OnRatingsInspected();
}

void RatingSelection::OnTopPlayersBtnClicked() {
  WindowsManager::Instance()->Show(WindowType::Leadersboard);
}

void RatingSelection::OnTopClansBtnClicked() {
  // Asked anew, so the click does not depend on how the button was drawn.
  if (int level = 0; AccessLimiter::IsWindowAccessible(WindowType::ClanTopList, LocalUser::Level(), level)) {
    WindowsManager::Instance()->Show(WindowType::ClanTopList);
  }
}

}  // namespace GameUI
