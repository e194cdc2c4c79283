#pragma once

#include "battle/presentation/first_look/WeaponViewController.h"

// A flamer: its stream is fed as long as the shot's state runs.
class FirstLookFlamerViewController : public WeaponViewController {
 protected:
  void InitEvents(const std::string& stateName, BaseStateHandler& handler) override;

 private:
  void OnWeaponShotEvents(StateEventType type);
  void TakeStream();

  engine::Ref<engine::ParticleSystem> _shotParticles;

  COMPONENT(FirstLookFlamerViewController, WeaponViewController)
  FIELDS()
};
