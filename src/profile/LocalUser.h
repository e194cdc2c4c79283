#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/Duration.h"
#include "engine/core/Event.h"

class LocalMedalSlot;
class ProfileChoice;
class ShopCost;
class UserKit;
class UserKitsController;
namespace ClansLogic {
class ClanExtended;
class ClanMember;
}  // namespace ClansLogic
namespace GameLogic::JSON {
struct JSON_ActivateSeasonData;
struct JSON_LocalUserTotalInfo;
}  // namespace GameLogic::JSON
namespace Seasons {
class GroupedSeasonPass;
class UserSeason;
class UserSeasonPass;
}  // namespace Seasons

// What the server allows this player.
struct Permission {
  bool Admin = false;
  bool Password = false;
  bool Kick = false;
  bool Guest = false;
  bool Tester = false;
  std::string ToText() const;
};

// The time for which the player paid for more rewards.
class LocalUserPremiumData : public IItemWithDuration {
 public:
  void ExtendPremiumRent(int sec) { Extend(sec); }
  void UpdateRentDuration(const ::Duration& duration) { SetDuration(duration); }
  bool IsRentActive() const { return IsRunning(); }
  float RentTotalSecLeft() const { return Duration() ? Duration()->TotalSecLeft() : 0; }
  int HashForDurationManager() const override { return 0; }
};

// The player who is logged in. Setters raise their event after each call, also when nothing changed; only that of the
// trophies is raised by changes alone. Loading sets the balances, name, card and flag without events.
class LocalUser {
  template <class T>
  using List = std::vector<std::shared_ptr<T>>;

 public:
  inline static engine::Event<> OnVCurAmountChangedEvent;
  inline static engine::Event<> OnRCurAmountChangedEvent;
  inline static engine::Event<> OnPVPCurAmountChangedEvent;
  inline static engine::Event<> OnBCurAmountChangedEvent;
  inline static engine::Event<> OnSeasonPointsAmountChangedEvent;
  inline static engine::Event<> OnExpChangedEvent;
  inline static engine::Event<> OnLevelChangedEvent;
  inline static engine::Event<> OnTrophiesChangedEvent;
  inline static engine::Event<> OnNameChangedEvent;
  // Another clan than before; and none any more.
  inline static engine::Event<> OnClanHasBeenSetEvent;
  inline static engine::Event<> OnClanHasBeenRemovedEvent;

  // ---- loading
  // From the extended user info. Throws InvalidOperation when the server refused it or the kits are missing.
  static void Init(std::string_view jsonDataStr);
  // What a later answer tells anew: all but kits, card, flag, medals and clan.
  static void ParseRefreshResponse(const GameLogic::JSON::JSON_LocalUserTotalInfo& json);
  // The same with the kits and the profile, and all events tell of it.
  static void Reload(const GameLogic::JSON::JSON_LocalUserTotalInfo& json);
  // Asks the server for such an answer.
  static void RequestRefreshLite();
  // For a restart of the game.
  static void Clean();

  // ---- identity and progress
  // 0 before the first log-in, -1 after Clean.
  static int UserID() { return _userID; }
  static void SetUserID(int id) { _userID = id; }
  static const std::string& Name() { return _name; }
  // A change by the player, which uses up a free one.
  static void SetName(const std::string& name);
  // How often the name can be changed for nothing.
  static int FreeChangeName() { return _freeChangeName; }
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
  static ::Permission& Permission() { return _permission; }

  // ---- balances: soft, hard and PvP currency, that of blueprints, and season points
  static int VCur() { return _vCur; }
  static void SetVCur(int amount);
  static int RCur() { return _rCur; }
  static void SetRCur(int amount);
  static int PVPCur() { return _pvpCur; }
  static void SetPVPCur(int amount);
  static int BCur() { return _bCur; }
  static void SetBCur(int amount);
  static int SeasonPoints() { return _seasonPoints; }
  static void SetSeasonPoints(int amount);
  // The permanent price, without PvP currency and season points. These throw Overflow for an amount that no balance can
  // hold.
  static void SubShopCost(const ShopCost& cost);
  static void SubShopCost(std::uint32_t money, std::uint32_t gem);
  static void SubShopCost(std::uint32_t money, std::uint32_t gem, std::uint32_t keys);
  // The permanent price in soft and hard currency.
  static void GaveShopCost(const ShopCost& cost);

  // ---- premium
  static const std::shared_ptr<LocalUserPremiumData>& PremiumData() { return _premiumData; }
  static bool HavePremium() { return _premiumData->IsRentActive(); }
  static void ExtendPremium(int durationSec);

  // ---- equipment
  // None before the first load.
  static const std::shared_ptr<UserKitsController>& KitsCtrl() { return _kits; }
  static void SetKitsCtrl(std::shared_ptr<UserKitsController> kits) { _kits = std::move(kits); }
  // None before the first load, and while the selected kit isn't bought.
  static std::shared_ptr<UserKit> SelectedKit();

  // ---- what others see of the profile
  static LocalMedalSlot& MedalSlot();
  static int CardID();
  static int FlagID();
  // At once; it changes back when the server refuses.
  static void SetCardId(int card_id);
  static void SetFlagId(int flag_id);

  // ---- seasons
  // One for each that the player takes part in.
  static const List<Seasons::UserSeason>& Seasons() { return _seasons; }
  // The pairs of seasons that make a season pass.
  static const List<Seasons::GroupedSeasonPass>& GroupedSeasonPasses() { return _groupedSeasonPasses; }
  // The first of them, or none.
  static std::shared_ptr<Seasons::GroupedSeasonPass> CurrentSeasonPass();
  static void ProcessBoughtUserSeasonPass(const std::shared_ptr<Seasons::UserSeasonPass>& pass);
  static void UpdateSeasonsPointAfterSeasonActivation(const GameLogic::JSON::JSON_ActivateSeasonData& json);
  static void GroupSeasonsPassesByGroupID();

  // ---- clan
  // None without one.
  static const std::shared_ptr<ClansLogic::ClanExtended>& Clan() { return _clan; }
  // The player in it, or none.
  static std::shared_ptr<ClansLogic::ClanMember> ClanMember();
  // News of the clan that the player is in are added to what is known of it.
  static void SetClan(const std::shared_ptr<ClansLogic::ClanExtended>& clan, bool sendToGM);
  static void RemoveClan(bool sendToGM);
  // When the player last lost a clan, by the clan server's clock; 0 for never.
  static std::int64_t LastClanChangingTime() { return _lastClanChangingTime; }
  static void SetLastClanChangingTime(std::int64_t time) { _lastClanChangingTime = time; }
  // A player can found one clan. Remembered on this device.
  static bool HaveUserCreatedClan();
  static void SetHaveUserCreatedClan(bool value);

 private:
  // The steps of loading.
  struct Loader;
  static ProfileChoice& Card();
  static ProfileChoice& Flag();

  inline static int _userID = 0;
  inline static std::string _name;
  inline static int _freeChangeName = 0;
  inline static std::int16_t _level = 0;
  inline static int _exp = 0;
  inline static int _minExp = 0;
  inline static int _maxExp = 0;
  inline static int _trophies = 0;
  inline static ::Permission _permission;
  inline static int _vCur = 0;
  inline static int _rCur = 0;
  inline static int _pvpCur = 0;
  inline static int _bCur = 0;
  inline static int _seasonPoints = 0;
  inline static std::shared_ptr<LocalUserPremiumData> _premiumData = std::make_shared<LocalUserPremiumData>();
  inline static std::shared_ptr<UserKitsController> _kits;
  inline static List<Seasons::UserSeason> _seasons;
  inline static List<Seasons::GroupedSeasonPass> _groupedSeasonPasses;
  inline static std::shared_ptr<ClansLogic::ClanExtended> _clan;
  inline static std::int64_t _lastClanChangingTime = 0;
};
