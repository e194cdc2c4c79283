/*
 * Sets the speed of the killstreak tablet each time it is enabled, so a changed configuration
 * counts from the next showing, and puts a character's tablet into its pose.
 */
#include "battle/presentation/item_views/TabletViewControllers.h"

#include "data/config/Configuration.h"
#include "engine/animation/Animator.h"

REGISTER(RadarKillStreakViewController)
REGISTER(ThirdLookTabletViewController)

void RadarKillStreakViewController::OnEnabled() {
  BaseItemViewController::OnEnabled();
  if (Animator()) {
    Animator()->SetFloat("TabletSpeed", Configuration::KillStreakSpeed());
  }
}

void ThirdLookTabletViewController::Adjust() {
  Owner().SetLocalPosition(_additionalTabletTransform.position);
  Owner().SetLocalRotation(_additionalTabletTransform.rotation);
}
