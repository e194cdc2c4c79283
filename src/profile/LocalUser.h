#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Event.h"

class MedalSlot;
class UserKit;
class UserKitsController;
namespace ClansLogic {
class ClanExtended;
}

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
  inline static engine::Event<> OnBCurAmountChangedEvent;
  inline static engine::Event<> OnSeasonPointsAmountChangedEvent;
  inline static engine::Event<> OnNameChangedEvent;

  // 0 before the first log-in.
  static int UserID() { return _userID; }
  static void SetUserID(int id) { _userID = id; }
  static const std::string& Name() { return _name; }
  static void SetName(const std::string& name);
  static std::int16_t Level() { return _level; }
  static void SetLevel(std::int16_t level);
  static int Exp() { return _exp; }
  static void SetExp(int exp);
  // Where the level begins and where the next one does.
  static int MinExp() { return _minExp; }
  static void SetMinExp(int exp) { _minExp = exp; }
  static int MaxExp() { return _maxExp; }
  static void SetMaxExp(int exp) { _maxExp = exp; }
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
  // That of blueprints.
  static int BCur() { return _bCur; }
  static void SetBCur(int amount);
  static int SeasonPoints() { return _seasonPoints; }
  static void SetSeasonPoints(int amount);

  static ::Permission& Permission() { return _permission; }

  // None until the player's data is there.
  static const std::shared_ptr<UserKitsController>& KitsCtrl() { return _kitsCtrl; }
  static void SetKitsCtrl(std::shared_ptr<UserKitsController> kits) { _kitsCtrl = std::move(kits); }
  // None without kits.
  static std::shared_ptr<UserKit> SelectedKit();
  static ::MedalSlot& MedalSlot();
  // None without one.
  static const std::shared_ptr<ClansLogic::ClanExtended>& Clan() { return _clan; }
  static void SetClan(const std::shared_ptr<ClansLogic::ClanExtended>& clan, bool sendToGM);

 private:
  inline static int _userID = 0;
  inline static std::string _name;
  inline static std::int16_t _level = 0;
  inline static int _exp = 0;
  inline static int _minExp = 0;
  inline static int _maxExp = 0;
  inline static int _trophies = 0;
  inline static int _vCur = 0;
  inline static int _rCur = 0;
  inline static int _pvpCur = 0;
  inline static int _bCur = 0;
  inline static int _seasonPoints = 0;
  inline static ::Permission _permission;
  inline static std::shared_ptr<UserKitsController> _kitsCtrl;
  inline static std::shared_ptr<ClansLogic::ClanExtended> _clan;
};
