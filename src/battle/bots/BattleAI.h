#pragma once

#include "battle/bots/AISettings.h"
#include "battle/bots/BattleAIPoints.h"
#include "battle/bots/BattleAIVisionManager.h"
#include "battle/bots/IBattleBotController.h"
#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/WeaponType.h"
#include "engine/core/OrderedMap.h"
#include "network/realtime/AIDataContract.h"

class BattleNetworkManagerAI;

namespace BattlePlayerAI {

class BattleManagerAI;
class BattlePlayerAIController;

// The bots that this client runs in a battle, and what they share: settings, places and sight. It adapts their skill to
// the local player. What concerns an actor who isn't among them is ignored.
class BattleAI : public IBattleBotController, public BattleAIPoints {
 public:
  using AIData = std::optional<Vexil::Network::Nexar::Battle::DataContract::AI::AIDataContract>;
  using BotRef = engine::Ref<ThirdLookBattlePlayer>;
  using Controllers = engine::OrderedMap<int, std::unique_ptr<BattlePlayerAIController>>;

  // The managers live longer. Without data the bots have plain settings, and nowhere to go.
  BattleAI(BattleManagerAI& battleMngr, BattleNetworkManagerAI& battleNetMngr, const AIData& aiData);
  ~BattleAI() override;
  // Lets go of all bots.
  void Dispose();

  // These never change: each bot adapts a copy.
  const BattlePlayerAI::AISettings& AISettings() const { return _aiSettings; }
  const BattleAIVisionManager& VisionManager() const { return _visionManager; }
  // Of the parts of a bot that shots hit.
  int RequestLayerID() const;

  // ---- who is one of them
  const Controllers& Players() const { return _players; }
  // None for anybody else.
  BattlePlayerAIController* Find(int actorID) const;
  bool IsBotPlayer(const BattlePlayerRef& player) const override { return Find(player) != nullptr; }
  bool IsBotPlayer(int playerID) const override { return _players.contains(playerID); }
  bool IsMyBot(int botPlayerID) const override;

  // None, and logged, when it is there already.
  BattlePlayerAIController* AddBotPlayer(int playerID, int ownerID, const BotRef& botPlayer);
  // Takes over one that another client has run. False, and logged, when it can't.
  bool PassBot(int newOwnerID, int botActorID, const BotRef& botBattlePlayer, const BotMotionParameters& motionParams);
  // It has left, to make room for a person.
  void RemoveBotPlayer(int playerID);

  // Each frame: all look, then each acts.
  void Update();
  void UpdateTargets();

  // ---- what happens in the battle; killers and attackers may be none
  void SpawnBot(const BotRef& botPlayer);
  void KillEnemy(const BattlePlayerRef& killed, const BattlePlayerRef& killer);
  void KillMe(const BattlePlayerRef& killer);
  void HitBot(int playerID, const engine::Ref<Battle::BaseCombatUnit>& fromUnit, float damage);
  void BattleUnitHitBot(std::uint8_t targetActorID, const BattleUnitBase& fromUnit, float damage);
  // The server has confirmed it.
  void PlayerShot(int playerID, WeaponType weaponType);
  void PlayerSpecialShot(int playerID, WeaponType weaponType) { PlayerShot(playerID, weaponType); }
  void PlayerLaunchGrenade(const std::shared_ptr<BattleGrenade>& grenade, const BattlePlayerRef& player);
  // These two change the weapon for a killstreak that is one.
  void ActivateKillstreak(std::uint8_t slot, const BotRef& bot);
  void FinishKillstreak(KillStreakType type, const BotRef& bot);
  // Whether a shield is among what bots can hit of the local player.
  void SetShieldLocalPlayer(bool on);

 private:
  BattlePlayerAIController* Find(const BattlePlayerRef& player) const;
  // Up to this level all bots get weaker with each kill, and none gets stronger.
  bool IsLocalPlayerABeginner() const;
  void DegradeBots(BattlePlayerAIController& killer);
  void UpgradeBots(BattlePlayerAIController& killed);

  BattleManagerAI& _battleMngr;
  BattleNetworkManagerAI& _battleNetMngr;
  BattlePlayerAI::AISettings _aiSettings;
  BattleAIVisionManager _visionManager;
  Controllers _players;
  engine::Ref<engine::Object> _localPlayerShield;
};

}  // namespace BattlePlayerAI
