#pragma once

#include <cstdint>
#include <memory>

#include "engine/core/Event.h"

class MedalSlot;
class UserKit;
class UserKitsController;

// What the server allows this player.
struct Permission {
  bool Admin = false;
  bool Password = false;
  bool Kick = false;
  bool Guest = false;
  bool Tester = false;
};

// The player who is logged in.
class LocalUser {
 public:
  static std::int16_t Level() { return _level; }
  static void SetLevel(std::int16_t level);
  inline static engine::Event<> OnLevelChangedEvent;

  static ::Permission& Permission() { return _permission; }

  // None until the player's data is there.
  static const std::shared_ptr<UserKitsController>& KitsCtrl() { return _kitsCtrl; }
  static void SetKitsCtrl(std::shared_ptr<UserKitsController> kits) { _kitsCtrl = std::move(kits); }
  // None without kits.
  static std::shared_ptr<UserKit> SelectedKit();
  static ::MedalSlot& MedalSlot();

 private:
  inline static std::int16_t _level = 0;
  inline static ::Permission _permission;
  inline static std::shared_ptr<UserKitsController> _kitsCtrl;
};
