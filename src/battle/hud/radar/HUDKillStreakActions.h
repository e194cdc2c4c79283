#pragma once

#include <vector>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"

namespace GameUI::Battle::HUD {

class HUDKillStreakActivationPanel;
class HUDRadarPanel;

// What a radar or an anti-radar of one side does to the player's HUD. The server times it. A player of the wrong side
// is logged and changes nothing.
class HUDKillStreakAction {
 public:
  using UnitRef = engine::Ref<::Battle::BaseThirdLookCombatUnit>;

  // The battle lives longer.
  struct Context {
    engine::Ref<HUDRadarPanel> Radar;
    engine::Ref<HUDKillStreakActivationPanel> KillStreakPanel;
    ::Battle::IPlayersRelationshipsController& Relationships;
    IBattlePlayersList& Players;
    IBattleUnitsList& Units;
  };

  virtual ~HUDKillStreakAction() = default;

  bool IsKillStreakActive() const { return !_owners.empty(); }
  void Activate(const BattlePlayerRef& playerActivatedKillStreak);
  // It goes on while another's of this side still runs. Without a player all of them end.
  void Deactivate(const BattlePlayerRef& playerActivatedKillStreak = nullptr);

 protected:
  HUDKillStreakAction(const Context& context, const char* name, bool isOfEnemy)
      : _context(context), _name(name), _isOfEnemy(isOfEnemy) {}

  virtual void Begin() = 0;
  virtual void End() = 0;
  // Not for the player's own.
  virtual void Announce() = 0;
  // Players and units, dead ones too.
  std::vector<UnitRef> Enemies() const;

  Context _context;

 private:
  bool IsOfThisSide(const BattlePlayerRef& player, const char* operation) const;

  const char* _name;
  bool _isOfEnemy;
  std::vector<BattlePlayerRef> _owners;
};

// Every enemy is on the radar, and stays there.
class TeammateUsedRadarAction : public HUDKillStreakAction {
 public:
  explicit TeammateUsedRadarAction(const Context& context)
      : HUDKillStreakAction(context, "TeammateUsedRadarAction", false) {}

  // Only a living enemy.
  void ShowEnemyPoint(const UnitRef& cu);

 protected:
  void Begin() override;
  void End() override;
  void Announce() override;
};

// A warning on the radar.
class EnemyUsedRadarAction : public HUDKillStreakAction {
 public:
  explicit EnemyUsedRadarAction(const Context& context) : HUDKillStreakAction(context, "EnemyUsedRadarAction", true) {}

 protected:
  void Begin() override;
  void End() override;
  void Announce() override;
};

// A sign on the radar that the side is hidden.
class TeammateUsedAntiRadarAction : public HUDKillStreakAction {
 public:
  explicit TeammateUsedAntiRadarAction(const Context& context)
      : HUDKillStreakAction(context, "TeammateUsedAntiRadarAction", false) {}

 protected:
  void Begin() override;
  void End() override;
  void Announce() override;
};

// The radar shows noise, and no enemy.
class EnemyUsedAntiRadarAction : public HUDKillStreakAction {
 public:
  explicit EnemyUsedAntiRadarAction(const Context& context)
      : HUDKillStreakAction(context, "EnemyUsedAntiRadarAction", true) {}

 protected:
  void Begin() override;
  void End() override;
  void Announce() override;
};

}  // namespace GameUI::Battle::HUD
