#pragma once

#include "battle/presentation/first_look/WeaponViewController.h"

// A blade: one of two strikes by chance, and a quick strike after which it hides itself.
class KnifeWeaponViewController : public WeaponViewController {
 public:
  using WeaponViewController::Shot;
  void Shot() override;
  void QuickShot(Callback onComplete);
  void InitView(const BattleWeapon&) override {}
  void OnSendToPool() override;

 protected:
  void CreateContext() override {}
  void InitEvents(const std::string& stateName, BaseStateHandler& handler) override;
  void OnInitAnimatorParams() override {}

 private:
  void OnQuickShot(StateEventType type);

  Callback _onQuick;

  COMPONENT(KnifeWeaponViewController, WeaponViewController)
  FIELDS()
};
