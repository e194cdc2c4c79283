#pragma once

#include "battle/presentation/item_views/BaseItemViewController.h"
#include "foundation/TransformVersion.h"

// The booster with which the local player heals himself.
class BoosterViewController : public BaseItemViewController {
 public:
  void Launch(Callback onComplete) override;

 protected:
  std::string_view StateHandleName() const override { return "Heal"; }

  COMPONENT(BoosterViewController, BaseItemViewController)
  FIELDS()
};

// The booster in the hand of a character.
class ThirdLookViewBoosterController : public BaseItemViewController {
 public:
  // Its pose in the hand.
  void Adjust();

 protected:
  std::string_view StateHandleName() const override { return "Heal"; }
  bool IsThirdLook() const override { return true; }

 private:
  TransformVersion _additionalBoosterTransform;

  COMPONENT(ThirdLookViewBoosterController, BaseItemViewController)
  FIELDS(FIELD_AS(_additionalBoosterTransform, "additionalBoosterTransform"))
};
