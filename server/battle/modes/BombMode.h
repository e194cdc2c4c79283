#pragma once

#include "server/battle/modes/RoundsMode.h"

enum class BombEventType : std::uint8_t;

namespace server {

// Rounds in which Terror brings a bomb to one of its places and guards it, and Swat keeps them from it or defuses it.
class BombMode : public RoundsMode {
 public:
  explicit BombMode(Match& match);

  Table Describe() const override;
  void Greet(const Fighter& player) override;
  bool MaySpawn(const Fighter& fighter) const override;
  void OnGone(Fighter& fighter) override;
  void OnWish(Fighter& fighter, const Table& wish) override;

 protected:
  void Announce() override;
  std::optional<BattleTeam> Judge() override;
  BattleTeam WinnerByTime() const override { return BattleTeam::Swat; }

 private:
  using News = BombEventType;
  enum class Bomb { Away, Carried, Lying, Planting, Planted, Defusing };

  Table DescribePhase() const;
  Table Describe(News news, int actor) const;
  void Tell(News news, int actor) const { TellUpdate(Describe(news, actor)); }
  bool IsArmed() const { return _bomb == Bomb::Planted || _bomb == Bomb::Defusing; }
  // He carries it to one of its places, or can reach it where it is armed.
  bool CanWork(const Fighter& fighter) const;
  void WatchZones();
  void FindBearer();
  void Give(const Fighter& bearer);
  void LetGo(const Fighter& bearer, const Table& transform);
  void BeginWork(const Fighter& worker, News news);
  void StopWork();
  void Plant(Fighter& planter);
  void Defuse(Fighter& defuser);
  void Explode();

  const std::vector<Place> _sites;
  Bomb _bomb = Bomb::Away;
  // Who carries it, works at it, or was the last to do so.
  int _bearer = 0;
  Vec3 _position;  // while nobody carries it
  // When the work is done; while it lies, when its last bearer may take it again.
  std::int64_t _due = 0;
  std::set<int> _inZone;
};

}  // namespace server
