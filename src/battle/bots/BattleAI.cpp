/*
 * Runs the bots that this client controls, with one controller for each, kept by actor ID in
 * _players. Battle events arrive with any player; Find tells whether he is one of these bots, and
 * for others the event mostly passes without effect. Each frame first gathers the targets of the
 * bots, calculates vision for them together and then lets the bots act. Kills also adjust skill: a
 * bot that kills gets weaker, a bot that is killed gets stronger, with gentler rules for a
 * beginner.
 */
#include "battle/bots/BattleAI.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleManagerAI.h"
#include "battle/bots/controllers/BattlePlayerAIController.h"
#include "battle/core/movement/NetworkPlayerInterpolator.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/BattleUnitBase.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/combat/PlayerBodyParts.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/BattleWeapon.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "network/realtime/battle/Keys.h"

namespace BattlePlayerAI {

using engine::Log;
using Controller = BattlePlayerAIController;

BattleAI::BattleAI(BattleManagerAI& battleMngr, BattleNetworkManagerAI& battleNetMngr, const AIData& aiData)
    : _battleMngr(battleMngr), _battleNetMngr(battleNetMngr) {
  // Without data the default settings stay in force and no points are added.
  if (!aiData) {
    Log::Error(Format("[BattleAI.ctor] gameStateData does not caontain key TarskParameterKeys.AIData({0})",
                      static_cast<int>(TarskParameterKeys::AIData)));
    return;
  }
  _aiSettings = BattlePlayerAI::AISettings(*aiData);
  if (aiData->AIPoints) {
    for (const auto& point : *aiData->AIPoints) {
      AddPoint(BattlePlayerAIPoint(point));
    }
  }
}

// Defined here, where the controller is a complete type, as destroying the owned ones requires.
BattleAI::~BattleAI() = default;

// Destroys the controllers. Later events find no bot and do nothing.
void BattleAI::Dispose() {
  _players.clear();
}

int BattleAI::RequestLayerID() const {
  return GameLayers::AI_RESERVE_1;
}

// ---- who is one of them

Controller* BattleAI::Find(int actorID) const {
  // The pointer is borrowed: _players owns the controller, and removing the bot or disposing makes
  // it invalid.
  const auto found = _players.find(actorID);
  return found == _players.end() ? nullptr : found->second.get();
}

Controller* BattleAI::Find(const BattlePlayerRef& player) const {
  return player ? Find(player->ActorID()) : nullptr;
}

bool BattleAI::IsMyBot(int botPlayerID) const {
  // Being in the list isn't enough; the controller has the last word.
  const Controller* bot = Find(botPlayerID);
  return bot != nullptr && bot->IsMyBot();
}

// Returns null for an ID that is taken, and keeps the controller that is already there. Otherwise
// the result is borrowed from _players.
Controller* BattleAI::AddBotPlayer(int playerID, int ownerID, const BotRef& botPlayer) {
  if (IsBotPlayer(playerID)) {
    Log::Error(Format("BattlePlayer Already Exists: {0}", playerID));
    return nullptr;
  }
  // Built before the map gets its entry: if the constructor throws, no empty entry is left for the
  // loops below to trip over.
  auto bot = std::make_unique<Controller>(ownerID, botPlayer, *this, _battleMngr, _battleNetMngr);
  return (_players[playerID] = std::move(bot)).get();
}

// Takes over a bot whose body already exists here. Both checks come before any change, so a
// refusal leaves the body and the list as they were.
bool BattleAI::PassBot(int newOwnerID, int botActorID, const BotRef& botBattlePlayer,
                       const BotMotionParameters& motionParams) {
  if (IsBotPlayer(botActorID)) {
    Log::Error(Format("[BattleAI.PassBot] Bot is already owned by local player. botActorID={0}", botActorID));
    return false;
  }
  if (botBattlePlayer->ActorID() != botActorID) {
    Log::Error(Format("[BattleAI.PassBot] Bot actorID doesn't match. botActorID={0}, botBattlePlayer.ActorID={1}",
                      botActorID, botBattlePlayer->ActorID()));
    return false;
  }
  // From now on this client moves the bot, so positions from the network must stop pulling at the
  // same body, unless the configuration sends even local bots through the network.
  if (!Configuration::LocalBotTransformViaNet()) {
    botBattlePlayer->Interpolator()->StopReceiving();
    botBattlePlayer->Interpolator()->Reset();
  }
  // Can't be null, since a taken ID was refused above.
  Controller& bot = *AddBotPlayer(botActorID, newOwnerID, botBattlePlayer);
  // The motion is handed over before the controller takes charge, and targets are sought last,
  // when the bot is in the list and running.
  bot.UpdateMotionParameters(motionParams);
  bot.Pass();
  bot.BotCalculator().UpdateTargets();
  return true;
}

void BattleAI::RemoveBotPlayer(int playerID) {
  // An unknown ID is ignored. Don't call this from inside a loop over _players: erasing the entry
  // in hand invalidates the iterator.
  _players.erase(playerID);
}

// ---- a frame

void BattleAI::Update() {
  // Two passes are needed: the vision of this frame must be calculated from the targets of all
  // bots before the first of them acts on it. Clearing first drops those of the last frame.
  _visionManager.Clear();
  for (const auto& [actorID, bot] : _players) {
    // The guard wraps one bot at a time and not the loop.
    engine::Guarded([&] { _visionManager.Add(bot->BotCalculator().GetNextTargets()); });
  }
  _visionManager.Calculate();
  for (const auto& [actorID, bot] : _players) {
    engine::Guarded([&] { bot->Update(); });
  }
}

void BattleAI::UpdateTargets() {
  for (const auto& [actorID, bot] : _players) {
    bot->BotCalculator().UpdateTargets();
  }
}

// ---- lives and skill

void BattleAI::SpawnBot(const BotRef& botPlayer) {
  if (Controller* bot = Find(botPlayer)) {
    // Start position and angles are read from the body, so it must already stand at its spawn
    // place.
    bot->Spawn(botPlayer->Owner().Position(), botPlayer->Owner().LocalAngles());
  }
}

void BattleAI::KillEnemy(const BattlePlayerRef& killed, const BattlePlayerRef& killer) {
  Controller* killedBot = Find(killed);
  Controller* killerBot = Find(killer);
  // The bot's death is handled even when no skill changes, so this comes before the early return.
  if (killedBot != nullptr) {
    killedBot->Kill(killer);
  }
  const bool isAmongBots = killedBot != nullptr && killerBot != nullptr;
  // No skill changes without a killer, when a bot kills itself, or between two bots unless
  // BotToBotSkill is set. If it is set and bot A kills bot B, A gets weaker and B stronger. If a
  // person kills B, only B changes.
  if (!killer || (isAmongBots && (killedBot == killerBot || !_aiSettings.BotToBotSkill))) {
    return;
  }
  if (killerBot != nullptr) {
    DegradeBots(*killerBot);
  }
  if (killedBot != nullptr) {
    UpgradeBots(*killedBot);
  }
}

void BattleAI::KillMe(const BattlePlayerRef& killer) {
  if (Controller* bot = Find(killer)) {
    DegradeBots(*bot);
  }
  // A death without a killer leaves the shield as it is.
  if (killer) {
    SetShieldLocalPlayer(false);
  }
}

bool BattleAI::IsLocalPlayerABeginner() const {
  // The limit itself still counts: with a limit of 5, a player of level 5 is a beginner and one of
  // level 6 isn't.
  return _battleMngr.LocalPlayer()->Level() <= Configuration::AIEnableUserLevel();
}

void BattleAI::DegradeBots(Controller& killer) {
  for (const auto& [actorID, bot] : _players) {
    // For a beginner one kill weakens all bots in the list, otherwise just the killer.
    if (bot.get() == &killer || IsLocalPlayerABeginner()) {
      bot->BotCalculator().DegradeSettings();
    }
  }
}

void BattleAI::UpgradeBots(Controller& killed) {
  // While the local player is a beginner, killed bots don't get stronger, so kills can only make
  // them easier.
  if (!IsLocalPlayerABeginner()) {
    killed.BotCalculator().UpgradeSettings();
  }
}

// ---- hits and shots

void BattleAI::HitBot(int playerID, const engine::Ref<Battle::BaseCombatUnit>& fromUnit, float damage) {
  // Hits without damage, and those that a bot deals to itself, must not make it react.
  if (Controller* bot = Find(playerID); bot != nullptr && damage > 0 && fromUnit.Get() != &bot->BotPlayer()) {
    bot->Hit(fromUnit);
  }
}

void BattleAI::BattleUnitHitBot(std::uint8_t targetActorID, const BattleUnitBase& fromUnit, float damage) {
  // Of the battle units, just turrets and copters count as opponents to react to. A bot's own unit
  // is left out by its owner's ID.
  const bool canBeFought = fromUnit.Type() == BattleUnitType::Turret || fromUnit.Type() == BattleUnitType::Copter;
  if (canBeFought && fromUnit.OwnerActorID() != targetActorID) {
    HitBot(targetActorID, fromUnit.BattleUnitView(), damage);
  }
}

void BattleAI::PlayerShot(int playerID, WeaponType weaponType) {
  if (Controller* bot = Find(playerID)) {
    bot->BotShotController().OnShot(weaponType);
  }
}

void BattleAI::PlayerLaunchGrenade(const std::shared_ptr<BattleGrenade>& grenade, const BattlePlayerRef& player) {
  if (Controller* bot = Find(player)) {
    bot->BotGrenadeController().OnLaunchGrenadeResponseReceived(grenade);
  }
}

// ---- killstreaks

void BattleAI::ActivateKillstreak(std::uint8_t slot, const BotRef& bot) {
  // The cast yields null for a killstreak that isn't based on a weapon; then there is nothing to
  // change to.
  const auto killstreak = std::dynamic_pointer_cast<Battle::Killstreaks::BattleKillstreakWeaponBase>(
      bot->BattleKillstreakCtrl()->GetKillstreak(slot));
  if (Controller* controller = Find(bot); controller != nullptr && killstreak) {
    // ChangeWeapon gets the slot index plus one: a weapon in slot 3 is asked for as 4.
    controller->BotShotController().ChangeWeapon(killstreak->KillstreakWeapon()->SlotIndex() + 1, true);
  }
}

void BattleAI::FinishKillstreak(KillStreakType type, const BotRef& bot) {
  const auto killstreak = bot->BattleKillstreakCtrl()->GetWeaponKillstreak(type, false);
  if (Controller* controller = Find(bot); controller != nullptr && killstreak) {
    const BattleWeapon& weapon = *killstreak->KillstreakWeapon();
    controller->BotShotController().ChangeWeapon(weapon.SlotIndex() + 1, true);
    // The view may be missing; the weapon change above goes through regardless.
    if (weapon.WeaponView()) {
      weapon.WeaponView()->SetVisualState(false);
    }
  }
}

void BattleAI::SetShieldLocalPlayer(bool on) {
  // The shield is searched for on first use and then kept. If none is found the call does nothing,
  // and the next one searches again.
  if (!_localPlayerShield) {
    const auto parts = _battleMngr.LocalPlayer()->GetAllInDescendants<WeaponCalculation::FirstLookPlayerBodyPart>(true);
    const auto shield = std::ranges::find_if(parts, [](const auto& part) { return part->Owner().Name() == "Shield"; });
    if (shield == parts.end()) {
      return;
    }
    _localPlayerShield = (*shield)->Owner();
  }
  _localPlayerShield->SetActive(on);
}

}  // namespace BattlePlayerAI
