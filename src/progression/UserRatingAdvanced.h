#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/realtime/Values.h"
#include "social/Player.h"

class Weapon;
namespace GameLogic::JSON {
struct JSON_UserRatingAdvanced;
}

namespace Ratings {

// What the game-logic server counted in a battle, by the keys that the web server has too.
using BattleCounts = engine::Dictionary<std::string, engine::Value>;

// What a player did with one weapon.
struct UserRatingWeapon {
  int WeaponID = 0;
  std::shared_ptr<::Weapon> Weapon;  // none when the catalogue doesn't have it
  std::int64_t Kill = 0;
  std::int64_t Headshot = 0;
  std::int64_t NutsShot = 0;
  std::int64_t Shot = 0;
  std::int64_t Hit = 0;
  float Accuracy = 0;  // percent
};

// What a player did in all battles.
struct BattleStatistics {
  std::int64_t Kill = 0;
  std::int64_t KillAssist = 0;
  std::int64_t Death = 0;
  std::int64_t Suicide = 0;
  std::int64_t HeadShot = 0;
  std::int64_t NutsShot = 0;
  std::int64_t DeathHeadShot = 0;
  std::int64_t DeathNutsShot = 0;
  std::int64_t Domination = 0;
  std::int64_t Revenge = 0;
  std::int64_t Shot = 0;
  std::int64_t Hit = 0;
  std::int64_t Win = 0;
  std::int64_t Lose = 0;
  std::int64_t PlayedTime = 0;  // minutes
  // ---- the best of a single battle
  std::int64_t MaxDomination = 0;
  std::int64_t MaxRevenge = 0;
  std::int64_t MaxKillsInOneBattle = 0;
  std::int64_t BestScore = 0;
  // ---- as of the last answer of the web server
  float Accuracy = 0;  // percent
  float KD = 0;        // kills to deaths
};

// All that a player's profile shows.
class UserRatingAdvanced : public Player, public BattleStatistics {
 public:
  // Replaces everything. What the client itself knows of the local player counts more than the answer.
  void Update(const GameLogic::JSON::JSON_UserRatingAdvanced& json, bool isLocalUser);
  // Of one battle.
  void AddPlayerStat(const BattleCounts& data);
  void AddWeaponStat(const std::vector<engine::Value>& data);
  // The server forgot them.
  void ClearStatistics() { static_cast<BattleStatistics&>(*this) = {}; }
  void ClearWeapons() { _weaponStat.clear(); }

  int Exp() const { return _exp; }
  // Where the level begins and where the next one does.
  int MinExp() const { return _minExp; }
  int MaxExp() const { return _maxExp; }

  int FlagID() const { return _flagID; }
  int CardID() const { return _cardID; }
  int MedalID_1() const { return _medalID1; }
  int MedalID_2() const { return _medalID2; }

  // 0 without one.
  int ClanID() const { return _clanID; }
  int ClanFounderID() const { return _clanFounderID; }
  const std::string& ClanName() const { return _clanName; }
  const std::string& ClanTag() const { return _clanTag; }
  const std::string& ClanTagColor() const { return _clanTagColor; }
  std::string ClanNameWithTag() const;

  // "5 h 20 min", in the player's language.
  std::string PlayedTimeString() const;
  // The one with the most kills first.
  const std::vector<UserRatingWeapon>& WeaponStat() const { return _weaponStat; }
  // The one with the most kills in the last answer of the web server; none without any.
  const UserRatingWeapon* FavoriteWeapon() const;

 private:
  void TakeLocalUser();
  void ReadWeapons(const std::string& json);
  void ReadStatistics(const std::string& json);
  void SortWeapons();

  int _exp = 0;
  int _minExp = 0;
  int _maxExp = 0;
  int _flagID = 0;
  int _cardID = 0;
  int _medalID1 = 0;
  int _medalID2 = 0;
  int _clanID = 0;
  int _clanFounderID = 0;
  std::string _clanName;
  std::string _clanTag;
  std::string _clanTagColor;
  std::vector<UserRatingWeapon> _weaponStat;
  std::optional<int> _favoriteWeaponID;
};

}  // namespace Ratings
