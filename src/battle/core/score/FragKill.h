#pragma once

#include <cstdint>
#include <optional>

#include "battle/core/score/ScorePlayer.h"
#include "network/realtime/battle/KillerType.h"
#include "network/realtime/battle/ShotTarget.h"

NAMED_ENUM(FragType, None = 0, Domination = 1, Revenge = 2, Assist = 3)

// One line of the kill feed: who killed whom, with what, and who helped.
class FragKill {
 public:
  using FragType = ::FragType;

  // How it was done, and what was left of the killer.
  struct Blow {
    ::KillerType KillerType = ::KillerType::None;
    std::optional<std::uint8_t> SourceType;  // a WeaponType or a BattleUnitType
    std::optional<int> SourceID;             // of the weapon, grenade or unit in the catalogue
    ::PlayerHitZone HitZone = ::PlayerHitZone::BASE;
    int KillerHealth = 0;
    int KillerEnergy = 0;  // armour
    std::int16_t KillerLvl = 0;
  };

  // Its time in the feed begins now.
  FragKill(PlayerIdentity killer, PlayerIdentity victim, const Blow& blow, FragType fragType, int localPlayerUserID);
  // The same kill as another type, without its assistant.
  FragKill(const FragKill& frag, FragType fragType, int localPlayerUserID)
      : FragKill(frag._killer, frag._victim, frag._blow, fragType, localPlayerUserID) {}

  int KillerUserID() const { return _killer.UserID; }
  int KillerActorID() const { return _killer.ActorID; }
  const std::string& KillerName() const { return _killer.Name; }
  const std::string& KillerClanTag() const { return _killer.ClanTag; }
  std::string KillerShowedName() const { return _killer.ShownName(); }
  BattleTeam KillerTeamColor() const { return _killer.Team; }
  int KillerHealth() const { return _blow.KillerHealth; }
  int KillerEnergy() const { return _blow.KillerEnergy; }
  std::int16_t KillerLvl() const { return _blow.KillerLvl; }

  int VictimUserID() const { return _victim.UserID; }
  int VictimActorID() const { return _victim.ActorID; }
  const std::string& VictimName() const { return _victim.Name; }
  const std::string& VictimClanTag() const { return _victim.ClanTag; }
  std::string VictimShowedName() const { return _victim.ShownName(); }
  BattleTeam VictimTeamColor() const { return _victim.Team; }

  // His user id; -1 for nobody.
  int AssistantID() const { return _assistant.UserID; }
  const std::string& AssistantClanTag() const { return _assistant.ClanTag; }
  std::string AssistantShowedName() const { return _assistant.ShownName(); }
  BattleTeam AssistantTeamColor() const { return _assistant.Team; }
  // Makes it an Assist, unless that is nobody.
  void SetAssistant(PlayerIdentity assistant);

  bool IsKillerALocalPlayer() const { return KillerUserID() == _localPlayerUserID; }
  bool IsKilledALocalPlayer() const { return VictimUserID() == _localPlayerUserID; }
  bool IsAssistantALocalPlayer() const { return AssistantID() == _localPlayerUserID; }
  bool IsSuicide() const { return KillerUserID() == VictimUserID(); }

  FragType FType() const { return _fragType; }
  ::KillerType KillerType() const { return _blow.KillerType; }
  std::optional<std::uint8_t> KillerDamageSourceInnerType() const { return _blow.SourceType; }
  std::optional<int> KillerDamageSourceInnerID() const { return _blow.SourceID; }
  ::PlayerHitZone PlayerHitZone() const { return _blow.HitZone; }
  // The bomb of the bomb mode did it, as this kind of killer.
  bool IsByBomb(::KillerType as) const;

  // Seconds of the game's time.
  float TimeKill() const { return _timeKill; }
  // The second of the battle's clock from which it may leave the feed.
  int TimeToDelete() const { return _timeToDelete; }
  bool CanBeDeleted() const;
  std::string ToText() const;

 private:
  PlayerIdentity _killer;
  PlayerIdentity _victim;
  PlayerIdentity _assistant{.UserID = -1};
  Blow _blow;
  FragType _fragType;
  int _localPlayerUserID;
  float _timeKill;
  int _timeToDelete;
};
