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

// The player who is logged in. Setters raise their event every time, except that of the trophies: only when they
// change.
class LocalUser {
 public:
  inline static engine::Event<> OnLevelChangedEvent;
  inline static engine::Event<> OnExpChangedEvent;
  inline static engine::Event<> OnTrophiesChangedEvent;
  inline static engine::Event<> OnVCurAmountChangedEvent;
  inline static engine::Event<> OnRCurAmountChangedEvent;
  inline static engine::Event<> OnPVPCurAmountChangedEvent;
  inline static engine::Event<> OnSeasonPointsAmountChangedEvent;

  // 0 before the first log-in.
  static int UserID() { return _userID; }
  static void SetUserID(int id) { _userID = id; }
  static std::int16_t Level() { return _level; }
  static void SetLevel(std::int16_t level);
  static int Exp() { return _exp; }
  static void SetExp(int exp);
  // Never below 0.
  static int Trophies() { return _trophies; }
  static void SetTrophies(int trophies);
  // Soft, hard and PvP currency.
  static int VCur() { return _vCur; }
  static void SetVCur(int amount);
  static int RCur() { return _rCur; }
  static void SetRCur(int amount);
  static int PVPCur() { return _pvpCur; }
  static void SetPVPCur(int amount);
  static int SeasonPoints() { return _seasonPoints; }
  static void SetSeasonPoints(int amount);

  static ::Permission& Permission() { return _permission; }

  // None until the player's data is there.
  static const std::shared_ptr<UserKitsController>& KitsCtrl() { return _kitsCtrl; }
  static void SetKitsCtrl(std::shared_ptr<UserKitsController> kits) { _kitsCtrl = std::move(kits); }
  // None without kits.
  static std::shared_ptr<UserKit> SelectedKit();
  static ::MedalSlot& MedalSlot();

 private:
  inline static int _userID = 0;
  inline static std::int16_t _level = 0;
  inline static int _exp = 0;
  inline static int _trophies = 0;
  inline static int _vCur = 0;
  inline static int _rCur = 0;
  inline static int _pvpCur = 0;
  inline static int _seasonPoints = 0;
  inline static ::Permission _permission;
  inline static std::shared_ptr<UserKitsController> _kitsCtrl;
};
