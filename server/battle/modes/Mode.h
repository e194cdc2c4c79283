#pragma once

#include <memory>

#include "server/battle/Combat.h"

namespace server {

// What makes one game mode differ from the others. As it stands it is a deathmatch, alone or in teams.
class Mode {
 public:
  // The one that the room asks for.
  static std::unique_ptr<Mode> Make(Match& match);
  explicit Mode(Match& match) : _match(match) {}
  virtual ~Mode() = default;

  // Everybody against everybody.
  bool IsForAll() const;
  // The clients have minds for the bots of this mode.
  virtual bool HasBots() const { return true; }
  virtual bool DropsWeapons() const { return true; }

  // ---- for a player who comes: before the state of the battle, in it, and after it
  virtual void Prepare(const Fighter& /*player*/) {}
  virtual Table Describe() const { return {}; }
  virtual void Greet(const Fighter& /*player*/) {}

  // ---- who comes to life, and with what of his kit
  virtual bool MaySpawn(const Fighter& /*fighter*/) const { return true; }
  virtual void Restrict(Fighter& /*fighter*/) const {}
  // A killstreak would still be of use.
  virtual bool MayLaunch() const { return true; }
  // Not while the clients have taken the controls away.
  virtual bool MayHurt() const { return true; }

  // ---- what happens. Time passes through the timers of the match.
  virtual void Begin() {}
  virtual void OnSpawn(Fighter& /*fighter*/) {}
  // Of an enemy, after the clients have heard of it.
  virtual void OnKill(Fighter& /*killer*/, Fighter& /*victim*/, const Cause& /*cause*/) {}
  // He has died in whatever way, or leaves.
  virtual void OnGone(Fighter& /*fighter*/) {}
  // What a client asks of the mode.
  virtual void OnWish(Fighter& fighter, const Table& wish);

  // The room's limit is reached, by a fighter's kills or a team's points.
  virtual bool IsDecided() const;

 protected:
  static constexpr int KNIFE_SLOT = 2;

  // He keeps only his blade; who has none gets a plain one.
  void LeaveOnlyKnife(Loadout& loadout) const;
  // No explosive grenades and no killstreaks.
  static void TakeHeavyThings(Loadout& loadout);
  void TellUpdate(const Table& update) const;

  Match& _match;
};

}  // namespace server
