#pragma once

#include <vector>

#include "battle/units/killstreaks/WeaponKillstreaks.h"
#include "engine/core/Event.h"
#include "engine/core/OrderedMap.h"

class Spline;
enum class GroupKey;
namespace GameLogic::Reward {
struct RewardData;
}
namespace Vexil::Network::Nexar::Battle::Event {
struct DebugEvent;
}

namespace Battle::Killstreaks {

// The killstreaks of one player and the score that pays for them. The battle's manager asks for each change; what
// can't be done is logged, and answers false or none.
class BattleKillstreaksController : public engine::EventTarget {
 public:
  // The new score, and the one before.
  engine::Event<std::int16_t, std::int16_t> OnKillstreakScoreHasBeenChangedEvent;

  // All three live longer.
  BattleKillstreaksController(IBattlePlayersList& playersCtrl,
                              IPlayersRelationshipsController& playersRelationshipsCtrl,
                              IBattlePlayersLayersManager& battlePlayerLayersMngr);

  // For each new kit. What runs goes on, and a type that was there before keeps its cooldown.
  void InitUserKillstreaksData(const std::optional<engine::Parameters>& data, const engine::Ref<IBattlePlayer>& owner);
  void InitHelicopterWaypoints(const engine::Ref<Spline>& copterWaypoints);
  // At each spawn.
  void InitKillstreakViews();
  // The player goes back to his pool.
  void ResetController();
  std::string ToText() const;

  // ---- the score
  std::int16_t KillstreakScores() const { return _killstreakScores; }
  // Keeps the lowest 16 bits.
  void SetKillstreakScores(int scores);
  void AddRewardKillstreakScore(const GameLogic::Reward::RewardData& reward);
  void IncreaseKillstreakScoreByTime(std::int16_t score) { SetKillstreakScores(_killstreakScores + score); }
  void ResetKillstreakScores() { SetKillstreakScores(0); }
  void DEBUG_AddKillstreakScore(const Vexil::Network::Nexar::Battle::Event::DebugEvent& event);
  // 1 or more when the player can afford it.
  float GetKillstreakScoreProgress(const KillstreakRef& killstreak) const;

  // ---- look-ups; none for what isn't there
  // By their slots, in the order of the kit.
  const engine::OrderedMap<int, KillstreakRef>& KitKillstreaks() const { return _curKitKillstreaks; }
  KillstreakRef GetKillstreak(int slot) const;
  KillstreakRef GetKillstreak(KillStreakType type) const;
  // -1, and logged, when the kit has none.
  int GetKillstreakSlot(KillStreakType type) const;
  // Among those that run, or else those of the kit.
  std::shared_ptr<BattleKillstreakWeaponBase> GetWeaponKillstreak(KillStreakType type, bool tryGetFromActivated) const;
  std::vector<KillstreakRef> GetActiveKillstreaks() const;
  const KillstreakRef& LastLaunchedKillstreak() const { return _lastLaunchedKillstreak; }
  // Launched, and not yet activated.
  const std::vector<KillstreakRef>& KillstreaksInLaunching() const { return _killstreaksInLaunching; }
  // The owner can't fire.
  bool IsBusyByKillstreak() const;
  // The last one launched is of a kind that puts a weapon into his hands.
  bool IsLastLaunchedAWeapon() const;

  // ---- the cycle
  static bool CanUseTogetherWith(KillStreakType running, KillStreakType next);
  bool CanLaunch(const KillstreakRef& killstreak) const;
  bool CanLaunch(std::uint8_t slot) const;
  bool CanLaunchAnyKillstreak() const;
  // Spends the cost without asking: the server has agreed.
  KillstreakRef Launch(std::uint8_t slot, KillstreakLaunching onLaunchedHandler);
  // False, without a log, when it isn't being launched.
  bool CancelLaunch(const KillstreakRef& killstreak);
  bool CanActivate(std::uint8_t slot) const;
  KillstreakRef Activate(std::uint8_t slot, std::optional<int> timeOfFinishingMSec);
  // One that already ran when this client joined.
  KillstreakRef SetupActivatedKillstreak(KillStreakType type, const engine::Parameters& data);
  bool CanFinish(std::uint8_t slot) const;
  bool CanFinish(KillStreakType type) const;
  KillstreakRef Finish(KillStreakType type);
  // Once a frame, for the players that this client runs.
  void Update();

  // ---- the tablets
  // "Tablet", or "" for the kinds that are weapons.
  static std::string GetModelName(KillStreakType type);
  // Gives the view; none when there is none.
  engine::Ref<BaseItemViewController> LaunchKillstreakView(const KillstreakRef& killstreak,
                                                           std::function<void()> onAnimationComplete) const;

  // All three give the tablets back to their pool. Hiding changes no killstreak.
  void ProcessOwnerDeath();
  void ProcessOwnerInstantDeath() { ProcessOwnerDeath(); }
  void ProcessOwnerHiding() { AddToPool(); }

 protected:
  virtual GroupKey PoolGroup() const = 0;
  // Hidden, in the owner's hand. None, and logged, when it can't be had.
  virtual engine::Ref<BaseItemViewController> LoadView(KillStreakType type) = 0;
  virtual bool SurvivesOwnerDeath(const BattleKillstreakBase&) const { return false; }

  engine::Ref<IBattlePlayer> _owner;

 private:
  KillstreakRef KillstreakInSlot(std::uint8_t slot, const char* operation) const;
  bool IsOwnerAlive(const char* operation) const;
  int SlotOf(KillStreakType type) const;
  KillstreakRef Create(const engine::Parameters& data);
  std::string KitTypesText(const char* separator) const;
  void AddToPool();

  WeaponServices _services;
  engine::Ref<Spline> _copterWaypoints;
  std::int16_t _killstreakScores = 0;
  engine::OrderedMap<int, KillstreakRef> _curKitKillstreaks;
  engine::OrderedMap<KillStreakType, KillstreakRef> _activeKillstreaks;
  engine::OrderedMap<KillStreakType, KillstreakRef> _cache;
  std::vector<KillstreakRef> _killstreaksInLaunching;
  KillstreakRef _lastLaunchedKillstreak;
};

}  // namespace Battle::Killstreaks
