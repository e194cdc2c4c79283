/*
 * Runs a battle in which this client also plays some of the bots. Most events go through the base
 * class first, as for any player, and then to BattleAI, which passes them to the bot concerned or
 * ignores them. Data for a bot can arrive under its owner's actor ID with the bot's own number in
 * BotActorNr, and is turned to that number before the base class sees it. The server's answers to
 * requests of bots carry a botActorID and end in the bot's controller, its player object or the
 * killstreaks manager. Nearly all of this needs the BattleAI that InitAI makes with the first game
 * state.
 */
#include "battle/bots/BattleManagerAI.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleAI.h"
#include "battle/bots/BattleKillstreaksManagerAI.h"
#include "battle/bots/BattleNetworkManagerAI.h"
#include "battle/bots/controllers/BattlePlayerAIController.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/BaseGrenadesBattleUnitController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/Shot.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "data/config/BattleServerConfigsController.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"

namespace BattlePlayerAI {

using Battle::Killstreaks::BattleKillstreaksManagerAI;
using engine::Log;

namespace {

// For shooters other than the local player: every layer but these three.
constexpr int SHOT_LAYERS =
    GameLayers::AllBut(GameLayers::IGNORE_RAYCAST, GameLayers::WEAPON_CAMERA, GameLayers::DROPPED_WEAPON);
// Just two layers: 1 << n sets the bit of layer n, and the shifts bind before the | that joins
// them.
constexpr int GRENADE_LAYERS = 1 << GameLayers::DEFAULT | 1 << GameLayers::SMOKE;

// The server numbers grenades in its own way, so its index has to be converted before it picks a
// slot here. The result can be none, and callers test it.
std::shared_ptr<BattleGrenade> GrenadeOf(const ThirdLookBattlePlayer& bot, std::uint8_t serverIndex) {
  return (
      *bot.GrenadesCtrl())[BaseGrenadesBattleUnitController::ConvertGrenadeIndexFromServerToClientSlot(serverIndex)];
}

}  // namespace

// ---- from the first state to the end

BattleManagerAI::BattleManagerAI(const engine::Ref<engine::Object>& gameRoot, BattleNetworkManagerAI& battleNetMngr,
                                 std::shared_ptr<RoomSettingsResponse> roomSettings,
                                 const engine::Ref<GameGlobalRoutineHost>& routineHost)
    : BattleManager(gameRoot, battleNetMngr, std::move(roomSettings), routineHost), _battleNetMngrAI(battleNetMngr) {
  // ForgetPlayer uses _battleAI without a check, so no player may be removed before InitAI has
  // run.
  OnPlayerRemoved.Add(this, &BattleManagerAI::ForgetPlayer);
}

// Defined here because destroying the BattleAI needs its full type, which is included above.
BattleManagerAI::~BattleManagerAI() = default;

void BattleManagerAI::CreateKillstreaksManager() {
  // KillstreakMngrAI relies on this exact type being stored.
  _killstreakMngr = std::make_shared<BattleKillstreaksManagerAI>();
}

BattleKillstreaksManagerAI& BattleManagerAI::KillstreakMngrAI() const {
  // The cast isn't checked at run time. It holds because CreateKillstreaksManager puts this type
  // there, and it needs that call to have been made.
  return static_cast<BattleKillstreaksManagerAI&>(*_killstreakMngr);
}

void BattleManagerAI::PreparePlayerModelsPools(int count) {
  // The bots' pool gets the same count as the models that the base class prepares.
  PoolWrapper::Instance().PreloadToPool(GroupKey::Characters, "FighterAI_calculator", count);
  BattleManager::PreparePlayerModelsPools(count);
}

void BattleManagerAI::CreateBattleUnitsManager() {
  // The factory takes the BattleAI by dereferencing it, so InitAI has to come before this.
  _battleUnitsManager =
      std::make_shared<BattleUnitsManagerAI>(std::make_shared<BattleUnitsFactoryAI>(UnitsCreationData(), *_battleAI),
                                             _gameMode, *this, GameRoot(), _localPlayer, *this);
}

void BattleManagerAI::InitAI(const GameStateData& gameStateData) {
  // A later game state keeps the BattleAI that is there, along with its bots, and its AIData isn't
  // read again.
  if (!_battleAI) {
    _battleAI = std::make_unique<BattleAI>(*this, _battleNetMngrAI, gameStateData.AIData);
  }
}

void BattleManagerAI::SetGameState(const GameStateData& gameStateData) {
  // The AI has to exist before the base class works through the state: InitEnemy and
  // CreateBattleUnitsManager use it without a check.
  InitAI(gameStateData);
  BattleManager::SetGameState(gameStateData);
}

void BattleManagerAI::CustomUpdate() {
  if (_battleAI && BotUpdateEnabled) {
    // The shield is set before the bots look, so that they see what the local player holds in this
    // frame. With BotUpdateEnabled off the bots stop, while the rest of the battle goes on.
    UpdateLocalPlayerShield();
    _battleAI->Update();
  }
  BattleManager::CustomUpdate();
}

// In each frame, since he changes his weapon without waiting for the server.
void BattleManagerAI::UpdateLocalPlayerShield() {
  // A player who is absent, dead or without a weapon gives none, and then the shield stays as it
  // was last set.
  if (const auto weapon =
          _localPlayer && !_localPlayer->IsDead() ? _localPlayer->WeaponController()->CurrentWeapon() : nullptr) {
    // Passes false for any other weapon, so that changing away from the shield takes it out again.
    _battleAI->SetShieldLocalPlayer(weapon->Type() == WeaponType::HAND_GUN_SHIELD);
  }
}

void BattleManagerAI::Clean() {
  BattleManager::Clean();
  if (_battleAI) {
    // Lets go of the bots but keeps the object, so handlers that come after this still have a
    // BattleAI to call.
    _battleAI->Dispose();
  }
}

// ---- players

bool BattleManagerAI::IsMyBot(int actorID) const {
  // Also false before InitAI. Moves, blows of units and kill rewards are sorted by this answer.
  return _battleAI && _battleAI->IsMyBot(actorID);
}

int BattleManagerAI::GetLayerMask(const BattlePlayerRef& player) const {
  // No player at all counts as a bot here and gets SHOT_LAYERS.
  return player && player->IsLocalPlayer() ? BattleManager::GetLayerMask(player) : SHOT_LAYERS;
}

int BattleManagerAI::GetGrenadeLayerMask(const BattlePlayerRef& player) const {
  return player && player->IsLocalPlayer() ? BattleManager::GetGrenadeLayerMask(player) : GRENADE_LAYERS;
}

void BattleManagerAI::UpdateTargets() {
  BattleManager::UpdateTargets();
  // Unlike CustomUpdate this doesn't test for the AI, so it has to exist by now.
  _battleAI->UpdateTargets();
}

BattleManager::ThirdLookRef BattleManagerAI::InitEnemy(int actorID, const PlayerData& playerData) {
  // For a bot, actorID is its owner. If actor 3 owns bot 12, the player is made as 12, and 3
  // serves only to tell who runs it.
  const ThirdLookRef player =
      BattleManager::InitEnemy(playerData.BotActorNr ? *playerData.BotActorNr : actorID, playerData);
  if (!player) {
    return nullptr;
  }
  // Only bots owned by the local player get a controller. Those of other clients stay plain remote
  // players until they are passed to this one.
  if (playerData.BotActorNr && IsLocalActor(actorID)) {
    _battleAI->AddBotPlayer(player->ActorID(), actorID, player);
  }
  const auto& motor = playerData.ActorInfo->MotorSettingDC;
  // Has to follow AddBotPlayer: a controller that exists takes the speeds at once, while for
  // anybody else they are saved. A missing sprint speed goes in as 0.
  OnMotionParametersUpdate(player->ActorID(),
                           {motor.Speed, motor.RunSpeed, motor.CrouchSpeed, motor.SprintSpeed.value_or(0)});
  return player;
}

void BattleManagerAI::OnMotionParametersUpdate(int actorID, const BotMotionParameters& parameters) {
  if (BattlePlayerAIController* bot = _battleAI->Find(actorID)) {
    bot->UpdateMotionParameters(parameters);
  } else {
    // Kept in case this client has to take the bot over later. People's speeds land here too,
    // since InitEnemy reports everyone that it makes; a newer set replaces the older one.
    _possibleBotMotionParameters[actorID] = parameters;
  }
}

void BattleManagerAI::ForgetPlayer(const BattlePlayerRef& player) {
  // Called for every player who leaves; BattleAI ignores one who isn't its bot. The saved speeds
  // go as well, or a later player with the same actor ID would inherit them.
  _battleAI->RemoveBotPlayer(player->ActorID());
  _possibleBotMotionParameters.erase(player->ActorID());
}

void BattleManagerAI::PassBot(std::uint8_t actorID, std::uint8_t passedBotActorID) {
  Log::Error(Format("[PassBot] PassedBotActorID={0}, NewOwnerActorID={1}, LocalPlayerActorID={2}", passedBotActorID,
                    actorID, _localPlayer->ActorID()));
  const auto complain = [&](const char* what) {
    Log::Error(
        Format("[BattleManagerAI.PassBot] {0} BotActorID={1}, NewOwnerActorID={2}", what, passedBotActorID, actorID));
  };
  // Goes on only when the local player is the new owner, since only then does the bot move to this
  // client.
  if (!IsLocalActor(actorID)) {
    return complain("LocalPlayer received pass bot event intended for other player!");
  }
  // The only complaint that doesn't end the takeover: the bot can still be run, just without known
  // speeds.
  if (!_possibleBotMotionParameters.contains(passedBotActorID)) {
    complain("Can't find saved bot motion parameters! Bot will move slow as hell.");
  }
  const ThirdLookRef player = FindThirdLookPlayer(passedBotActorID);
  if (!player) {
    return complain("Can't find bot to pass!");
  }
  // If no speeds were saved, the [] adds a default set for this bot, which is erased again below.
  if (_battleAI->PassBot(actorID, passedBotActorID, player, _possibleBotMotionParameters[passedBotActorID])) {
    // The bot's units and killstreaks follow only once BattleAI has accepted it, so they don't
    // change hands without their bot.
    static_cast<BattleUnitsManagerAI&>(*_battleUnitsManager).TakeBotUnitsUnderControl(passedBotActorID);
    KillstreakMngrAI().TakeOverBot(player);
  } else {
    complain("Can't pass the bot!");
  }
  // After a takeover, new speeds go straight to the controller, so the saved copy would only grow
  // stale.
  _possibleBotMotionParameters.erase(passedBotActorID);
}

// ---- spawns and moves

void BattleManagerAI::SpawnMe(int actorID, const std::optional<SpawnData>& spawnData, bool resurrect) {
  // The server reports the spawn of an own bot as one of the local player's, with BotActorNr set.
  // Without that number it really is the local player.
  if (!spawnData || !spawnData->BotActorNr) {
    return BattleManager::SpawnMe(actorID, spawnData, resurrect);
  }
  if (spawnData->ErrorData) {
    return Log::Error(Format("Spawn Data contains ErrorData: {0}", spawnData->ErrorData));
  }
  // Gets the owner's ID, which SpawnEnemy below swaps for the bot's number.
  const ThirdLookRef bot = SpawnEnemy(actorID, spawnData);
  if (!bot) {
    return;
  }
  // The speeds of the kit go in before SpawnBot, so the bot starts its life with them. A speed
  // that the kit lacks counts as 0.
  if (const auto& kit = spawnData->UserKits) {
    OnMotionParametersUpdate(bot->ActorID(), {kit->Speed.value_or(0), kit->RunSpeed.value_or(0),
                                              kit->CrouchSpeed.value_or(0), kit->SprintSpeed.value_or(0)});
  }
  _battleAI->SpawnBot(bot);
}

BattleManager::ThirdLookRef BattleManagerAI::SpawnEnemy(int actorID, const std::optional<SpawnData>& spawnData) {
  // With actorID 3 and BotActorNr 12 the base class spawns 12; without a bot number, or without
  // any spawn data, it gets 3.
  return BattleManager::SpawnEnemy(spawnData ? spawnData->BotActorNr.value_or(actorID) : actorID, spawnData);
}

void BattleManagerAI::MovePlayer(const MoveEvent& moveData) {
  // This client moves its own bots itself, so moves received for them are dropped unless the
  // configuration has them follow the network. Everybody else is moved as usual.
  if (Configuration::LocalBotTransformViaNet() || !IsMyBot(moveData.ActorNr)) {
    BattleManager::MovePlayer(moveData);
  }
}

// ---- shots, kills and rewards

void BattleManagerAI::PlayerShot(int actorID, const Shot& shot) {
  BattleManager::PlayerShot(actorID, shot);
  _battleAI->PlayerShot(actorID, shot.WeaponType);
}

void BattleManagerAI::MakeSpecialShotForThirdLook(std::uint8_t actorID, WeaponType weaponType) {
  BattleManager::MakeSpecialShotForThirdLook(actorID, weaponType);
  _battleAI->PlayerSpecialShot(actorID, weaponType);
}

void BattleManagerAI::ShotEnemy(const BattlePlayerRef& shooter, const IShotTarget& target, const engine::Vec3& hitPoint,
                                WeaponType weaponType) {
  BattleManager::ShotEnemy(shooter, target, hitPoint, weaponType);
  // Only tells the target's controller who hit it and how hard. The shooter is dereferenced, so it
  // must not be none, while the killer in the next two methods may be.
  _battleAI->HitBot(target.TargetID, shooter->CombatUnit(), static_cast<float>(target.TotalDamage()));
}

void BattleManagerAI::KillEnemy(bool endGame, const BattlePlayerRef& player, const BattlePlayerRef& killerPlayer,
                                KillerType killerType, const std::optional<engine::Vec3>& shotImpulse,
                                PlayerHitZone hitZone) {
  BattleManager::KillEnemy(endGame, player, killerPlayer, killerType, shotImpulse, hitZone);
  // Comes after the base class, so the death has been dealt with there before the bots react to
  // it.
  _battleAI->KillEnemy(player, killerPlayer);
}

void BattleManagerAI::KillMe(bool endGame, const BattlePlayerRef& killerPlayer, KillerType killerType,
                             const std::optional<engine::Vec3>& shotImpulse, PlayerHitZone hitZone) {
  BattleManager::KillMe(endGame, killerPlayer, killerType, shotImpulse, hitZone);
  _battleAI->KillMe(killerPlayer);
}

std::shared_ptr<FragKill> BattleManagerAI::KillFrag(const BattlePlayerRef& killer, const BattlePlayerRef& victim,
                                                    const KillPlayerEvent& kill) {
  const std::shared_ptr<FragKill> frag = BattleManager::KillFrag(killer, victim, kill);
  // Needs a killer, even though other handlers accept none. One KillType can hold several rewards,
  // and each adds its own score to the bot's killstreaks.
  if (IsMyBot(killer->ActorID())) {
    for (const GameLogic::Reward::RewardData& reward : ParseToRewards(kill.KillType)) {
      killer->BattleKillstreakCtrl()->AddRewardKillstreakScore(reward);
    }
  }
  return frag;
}

void BattleManagerAI::AddGotReward(const BattlePlayerRef& player, RewardType rewardType) {
  // For anybody but the local player a reward comes down to killstreak score. One that is disabled
  // or isn't in the configuration adds nothing.
  if (player->IsLocalPlayer()) {
    return BattleManager::AddGotReward(player, rewardType);
  }
  const auto* reward = GameLogic::Config::BattleServerConfigsController::RewardsConfig().GetReward(rewardType);
  if (reward != nullptr && reward->Enable()) {
    player->BattleKillstreakCtrl()->AddRewardKillstreakScore(*reward);
  }
}

void BattleManagerAI::ProcessIncreaseKillstreakScoresByTimeEvent(std::int16_t scoresToAdd) {
  BattleManager::ProcessIncreaseKillstreakScoresByTimeEvent(scoresToAdd);
  // Each bot gets the full amount, it isn't shared out: with 5 points and three bots, every one of
  // them gains 5.
  for (const auto& [actorID, bot] : _battleAI->Players()) {
    bot->BotPlayer().BattleKillstreakCtrl()->IncreaseKillstreakScoreByTime(scoresToAdd);
  }
}

// ---- battle units

void BattleManagerAI::OnBattleUnitMadeBlow(BattleUnitBase& unit, const engine::Vec3& blowPoint,
                                           const std::vector<BattleUnitShotTarget>& blowTargets) {
  // A blow by the unit of an own bot skips the base class and is sent under the bot's actor ID, so
  // that it counts as the bot's and not the local player's.
  if (!IsMyBot(unit.OwnerActorID())) {
    return BattleManager::OnBattleUnitMadeBlow(unit, blowPoint, blowTargets);
  }
  _battleNetMngrAI.SendBattleUnitBlow(unit.UnitID(), blowPoint, blowTargets, unit.OwnerActorID());
}

void BattleManagerAI::OnBattleUnitSelfDestroying(BattleUnitBase& unit) {
  // Split by owner in the same way as a blow.
  if (!IsMyBot(unit.OwnerActorID())) {
    return BattleManager::OnBattleUnitSelfDestroying(unit);
  }
  _battleNetMngrAI.SendBattleUnitSelfDestroying(unit.UnitID(), unit.OwnerActorID());
}

void BattleManagerAI::BattleUnitHitThirdPlayer(BattleUnitBase& unit, const BattlePlayerRef& unitOwner,
                                               const BattleUnitShotTarget& target, const engine::Vec3& hitPoint,
                                               bool playHitSound) {
  BattleManager::BattleUnitHitThirdPlayer(unit, unitOwner, target, hitPoint, playHitSound);
  _battleAI->BattleUnitHitBot(target.TargetID, unit, static_cast<float>(target.TotalDamage()));
}

// ---- answers for the weapons of bots

void BattleManagerAI::ReloadWeapon(bool isSuccessful, int weaponID, std::optional<int> timeWhenReloadingWillBeFinished,
                                   Ammo loadedAmmo, Ammo reservedAmmo, std::uint8_t botActorID) {
  BattlePlayerAIController* bot = _battleAI->Find(botActorID);
  // An answer that lacks any of these is dropped whole, so the controller never gets half of a
  // reload. A finishing time of 0 still counts as given, since the test is for presence and not
  // for value.
  if (bot != nullptr && isSuccessful && timeWhenReloadingWillBeFinished && loadedAmmo && reservedAmmo) {
    bot->ProcessReloadingData(weaponID, *timeWhenReloadingWillBeFinished, *loadedAmmo, *reservedAmmo);
  }
}

void BattleManagerAI::SwitchWeapon(std::uint8_t wpnSlotIndex, std::optional<int> timeWhenSwitchingWillBeFinished,
                                   const InterruptedReload& interrupted, std::uint8_t botActorID) {
  // The change is shown as for any remote player. The interrupted reload comes after it, and goes
  // only to a bot that this client runs.
  SwitchingWeaponByThirdPerson(botActorID, wpnSlotIndex, timeWhenSwitchingWillBeFinished);
  InterruptReloading(interrupted, botActorID);
}

void BattleManagerAI::HardSwitchWeapon(std::uint8_t wpnSlotIndex, const InterruptedReload& interrupted,
                                       std::uint8_t botActorID) {
  Log::Error(
      Format("[BattleManagerAI.HardSwitchWeapon] Bot weapon changing has been rejected by server! Bot has wrong weapon "
             "in his hands now! botActorID={0}",
             botActorID));
  // Puts the weapon of the slot that the server names into the bot's hands, with no finishing time
  // as in SwitchWeapon. An interrupted reload is passed on here too.
  if (const ThirdLookRef bot = FindThirdLookPlayer(botActorID)) {
    bot->HardSwitchWeapon(wpnSlotIndex);
    InterruptReloading(interrupted, botActorID);
  }
}

void BattleManagerAI::InterruptReloading(const InterruptedReload& interrupted, std::uint8_t botActorID) {
  // Most switches interrupt nothing, so an empty value is normal and is passed over silently.
  if (BattlePlayerAIController* bot = _battleAI->Find(botActorID); bot != nullptr && interrupted) {
    bot->InterruptReloading(*interrupted);
  }
}

void BattleManagerAI::PickDroppedWeapon(std::uint8_t dropID, const std::optional<engine::Parameters>& wpnData,
                                        Ammo loadedAmmo, Ammo reservedAmmo, std::uint8_t botActorID) {
  const ThirdLookRef player = FindThirdLookPlayer(botActorID);
  // A missing player matters only when there is a weapon to hand over. Without weapon data the
  // method goes on, just to remove the drop.
  if (wpnData && !player) {
    return Log::Error(Format("[BattleManagerAI.PickDroppedWeapon] Can't find player with actor ID '{0}'", botActorID));
  }
  DroppedWpnCtrl()->RemoveDrop(dropID);
  const auto weapon = wpnData ? CreateBattleWeaponForPicking(*wpnData, loadedAmmo, reservedAmmo) : nullptr;
  // Past this point there was weapon data, so the check above has already made sure of the player.
  if (!weapon) {
    return;
  }
  player->PickDroppedWeapon(weapon);
  if (BattlePlayerAIController* bot = _battleAI->Find(botActorID)) {
    // ChangeWeapon takes a number one above the slot index: for slot 2 it gets 3. The player
    // object has to own the weapon first, hence the order.
    bot->BotShotController().ChangeWeapon(weapon->SlotIndex() + 1, true);
  } else {
    Log::Error(Format("[BattleManagerAI.PickDroppedWeapon] Can't find bot with actor ID '{0}'", botActorID));
  }
}

// ---- answers for their boosters, grenades and killstreaks

void BattleManagerAI::ActivateBooster(std::int16_t boosterID, std::uint8_t botActorID) {
  const ThirdLookRef bot = FindThirdLookPlayer(botActorID);
  if (!bot) {
    return;
  }
  // LaunchBooster takes no ID, so the booster is looked up here both to check that the bot has it
  // and to name it in the event that follows.
  if (const std::shared_ptr<BattleBooster> booster = bot->BoosterController()->GetBoosterByID(boosterID)) {
    bot->LaunchBooster();
    InvokeOnPlayerUsedBooster(bot, booster, {});
  } else {
    Log::Error(Format("[BattleManagerAI.ActivateBooster] Can't find booster with id {0} for botActorID={1}", boosterID,
                      botActorID));
  }
}

void BattleManagerAI::LaunchGrenadeBattleUnit(bool success, std::uint8_t grenadeSlotIndex, std::uint8_t botActorID) {
  const ThirdLookRef bot = FindThirdLookPlayer(botActorID);
  const std::shared_ptr<BattleGrenade> grenade = bot ? GrenadeOf(*bot, grenadeSlotIndex) : nullptr;
  // A granted launch is shown as for a remote player and then reported to BattleAI. A refused one
  // resets the grenade, and without a grenade nothing happens.
  if (grenade && success) {
    LaunchGrenadeBattleUnitByThirdPerson(botActorID, grenadeSlotIndex);
    _battleAI->PlayerLaunchGrenade(grenade, bot);
  } else if (grenade) {
    grenade->ResetGrenade();
  }
}

void BattleManagerAI::ThrowGrenadeBattleUnit(bool success, std::uint8_t grenadeSlotIndex, std::int16_t grenadeUsedCount,
                                             std::uint8_t botActorID) {
  const ThirdLookRef bot = FindThirdLookPlayer(botActorID);
  if (!bot) {
    return;
  }
  if (const std::shared_ptr<BattleGrenade> grenade = GrenadeOf(*bot, grenadeSlotIndex)) {
    // The server's answer alone decides between thrown and reset. The used count isn't applied to
    // the grenade and appears only in the log.
    success ? grenade->OnThrown() : grenade->ResetGrenade();
  } else {
    Log::Error(
        Format("[BattleManagerAI.ThrowGrenadeBattleUnit] Grenade is null. grenadeSlotIndex={0}, grenadeUsedCount={1}",
               grenadeSlotIndex, grenadeUsedCount));
  }
}

void BattleManagerAI::LaunchKillstreak(std::uint8_t ksIndex, std::uint8_t botActorID) {
  if (const ThirdLookRef bot = FindThirdLookPlayer(botActorID)) {
    // The answer to TryLaunchByBot. It hands over the callback by which the bot later asks to
    // activate the killstreak.
    KillstreakMngrAI().LaunchByBot(bot, ksIndex);
  }
}

void BattleManagerAI::ActivateKillstreak(std::uint8_t ksIndex, std::optional<int> timeOfFinishingMSec,
                                         const std::optional<engine::Bytes>& rewards, std::uint8_t botActorID) {
  if (const ThirdLookRef bot = FindThirdLookPlayer(botActorID)) {
    // The killstreak is activated before BattleAI hears of it, because BattleAI may then change
    // the bot's weapon to it. Rewards come last and may be absent.
    KillstreakMngrAI().ActivateByBot(bot, ksIndex, timeOfFinishingMSec);
    _battleAI->ActivateKillstreak(ksIndex, bot);
    AddGotRewardArray(bot, rewards);
  }
}

void BattleManagerAI::CancelKillstreakLaunches(std::uint8_t botActorID) {
  if (const ThirdLookRef bot = FindThirdLookPlayer(botActorID)) {
    KillstreakMngrAI().CancelLaunches(bot);
  }
}

void BattleManagerAI::FinishKillstreak(KillStreakType ksType, std::uint8_t botActorID) {
  if (const ThirdLookRef bot = FindThirdLookPlayer(botActorID)) {
    // The same order as for activation: the killstreak ends first, and then BattleAI changes the
    // weapon if the killstreak was one.
    KillstreakMngrAI().FinishByBot(bot, ksType);
    _battleAI->FinishKillstreak(ksType, bot);
  }
}

}  // namespace BattlePlayerAI
