#pragma once

#include "battle/presentation/item_views/BaseItemViewController.h"
#include "foundation/TransformVersion.h"

// The tablet with which the local player launches a killstreak.
class RadarKillStreakViewController : public BaseItemViewController {
 protected:
  void OnEnabled() override;
  std::string_view StateHandleName() const override { return "TabletEnd"; }

  COMPONENT(RadarKillStreakViewController, BaseItemViewController)
  FIELDS()
};

// The tablet in the hand of a character.
class ThirdLookTabletViewController : public BaseItemViewController {
 public:
  // Its pose in the hand.
  void Adjust();

 protected:
  std::string_view StateHandleName() const override { return "TabletEnd"; }
  bool IsThirdLook() const override { return true; }

 private:
  TransformVersion _additionalTabletTransform;

  COMPONENT(ThirdLookTabletViewController, BaseItemViewController)
  FIELDS(FIELD_AS(_additionalTabletTransform, "additionalTabletTransform"))
};
