#pragma once

#include "battle/presentation/first_look/WeaponViewController.h"

// A rifle whose receiver stays empty between the shot and the bolt, unless it loads itself.
class SniperRifleViewController : public WeaponViewController {
 public:
  using WeaponViewController::Shot;
  void Shot() override;

 protected:
  void InitEvents(const std::string& stateName, BaseStateHandler& handler) override;
  void OnBoltStateEvents(StateEventType type) override;

 private:
  void OnShotAnimationEvents(StateEventType type);
  void EmptyReceiver();

  bool _isAutomatic = false;

  COMPONENT(SniperRifleViewController, WeaponViewController)
  FIELDS(FIELD_AS(_isAutomatic, "IsAutomatic"))
};
