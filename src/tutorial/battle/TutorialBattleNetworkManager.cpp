/*
 * Turns each request of the local player straight into a call on the battle manager, with no
 * network between. CreateBattleManager has to come first, as it stores the manager that the other
 * calls use, and RequestCurrentGameState then fills it with the players and starts play. After
 * that the Send methods add what a server would decide, such as damage, end times and unit ids,
 * and report success. Times come from one clock that starts with this object, so they can be
 * compared with each other.
 */
#include "tutorial/battle/TutorialBattleNetworkManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/presentation/shakes/WeaponsCameraShakeDataAsset.h"
#include "battle/units/grenades/BaseGrenadesBattleUnitController.h"
#include "battle/weapons/BattleGrenadeUnitThrowingData.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/Shot.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "network/realtime/battle/Keys.h"
#include "tutorial/TutorialConfiguration.h"
#include "tutorial/battle/TutorialBattleManager.h"
#include "tutorial/battle/TutorialUtils.h"

namespace Tutorial::Battle {

namespace Wire = Vexil::Network::Nexar::Battle;
using Config = TutorialConfiguration;
using Weapons = TutorialFirstLookWeaponsConfig;
using Wire::DataContract::CurrentKitDataContract;

namespace {

// Serves twice: as the local player's health and armour, and as the mask of the clock, since its
// 31 low bits are all set.
constexpr int ENDLESS = std::numeric_limits<int>::max();
// The battle takes 0 for "unknown" and for "long ago".
constexpr int CLOCK_START_MSEC = 1'000'000;
// The key under which the acting player's number goes into move and shot events.
constexpr std::uint8_t ACTOR_NR = 254;
// A grenade is on its way when the answer of a server comes.
constexpr int THROW_LEAD_MSEC = 100;

// The clock has 31 bits, and begins anew.
int OnClock(std::int64_t milliseconds) {
  // Callers must add in 64 bits before they come here, or the sum could overflow first. 2147483647
  // stays as it is, and one millisecond more gives 0. The result is never negative.
  return static_cast<int>(milliseconds & ENDLESS);
}

// The local player and both enemies are built here, so all three carry the same kit and motor
// settings, and differ in id, name, team, health and armour. It throws what the making of the kit
// throws.
BattleManager::PlayerData MakePlayer(int userID, std::string name, BattleTeam team, int health, int armor) {
  BattleManager::PlayerData player;
  player.AuthID = userID;
  player.UserName = std::move(name);
  player.ActorInfo = Wire::DataContract::PlayerInfoDataContract();
  Wire::DataContract::PlayerInfoDataContract& info = *player.ActorInfo;
  info.Health = health;
  info.Energy = armor;
  info.Team = static_cast<std::int16_t>(team);
  info.MotorSettingDC = Config::MotorSettings();
  info.ShotForce = ShotForceSettings();
  info.CurrentKit = TutorialBattleNetworkManager::GenerateCurrentKitDataContract();
  // Present but empty, which is not the same as having no value.
  info.UserKitsAll.emplace();
  return player;
}

// The cast is to a reference, so data of another kind throws std::bad_cast, and a path without
// points throws at at(0). Both happen before the unit is handed to the battle.
template <class ThrowingData>
void AddFlight(engine::Parameters& unit, BattleUnitParametrKeys key, const BattleGrenadeUnitThrowingDataBase& data) {
  auto flight = dynamic_cast<const ThrowingData&>(data).MoveTrajectory();
  // The path is a copy, so the thrower's data stays as it was. Only the first point is moved:
  // stamped 1,000,500, it becomes 1,000,400, and the grenade counts as having left 100 ms ago.
  flight.at(0).Timestamp -= THROW_LEAD_MSEC;
  unit[BattleUnitParametrKeys::CurrentUnitPosition] = flight[0].Position;
  unit[key] = std::move(flight);
}

}  // namespace

TutorialBattleNetworkManager::TutorialBattleNetworkManager(const engine::Ref<engine::Object>& gameRoot,
                                                           const engine::Ref<GameGlobalRoutineHost>& routineHost)
    : BattleNetworkManager(nullptr, gameRoot, routineHost), _startTicks(engine::Time::Ticks()) {}

// ---- the battle's state

std::shared_ptr<BattleManager> TutorialBattleNetworkManager::CreateBattleManager(
    const std::shared_ptr<RoomSettingsResponse>& room) {
  // The same manager is kept here and returned. Until this has run, the methods that use it have
  // nothing to work on.
  return _battleMngr = BattleManager::Create<TutorialBattleManager>(_gameRoot, this, room, _globalRoutineHost);
}

void TutorialBattleNetworkManager::RequestCurrentGameState() {
  WeaponsData::WeaponsCameraShakeDataAsset::Init();
  BattleManager::GameStateData state;
  state.ActorID = Config::LOCAL_PLAYER_TUTOR_ACTOR_ID;
  // The kit is looked up in the shop here, so a missing item throws before the manager has been
  // given any state.
  state.ActorData =
      MakePlayer(Config::LOCAL_PLAYER_TUTOR_USER_ID, "LocalPlayer", Config::LOCAL_PLAYER_TUTOR_TEAM, ENDLESS, ENDLESS);
  state.StartTime = GetServerTimestamp();
  state.ShotAssistConfig = Config::ShotAssistData();
  state.GameModeData = engine::Table{{TarskParameterKeys::GameMode, static_cast<std::uint8_t>(GameModeType::TUTORIAL)},
                                     {TarskParameterKeys::GameState, static_cast<std::uint8_t>(GameStateType::Play)},
                                     {TarskParameterKeys::StartTime, GetServerTimestamp()}};
  // The order matters: the state brings in the local player, then play begins, then the enemies
  // are added, and only at the end is the battle told that it is ready.
  _battleMngr->SetGameState(state);
  _battleMngr->ProcessChangeGameState(GameStateType::Play, GetServerTimestamp());

  const auto addEnemy = [this](int actorID, int userID, int health, int armor) {
    // The enemies' team is derived from the configured team of the local player, so changing that
    // one constant moves both sides.
    const BattleTeam team = ScoreTeam::GetOpositeTeamColor(static_cast<int>(Config::LOCAL_PLAYER_TUTOR_TEAM));
    _battleMngr->InitEnemy(actorID, MakePlayer(userID, Format("TutorialEnemy_{0}", actorID), team, health, armor));
  };
  addEnemy(Config::FIRST_TUTOR_ENEMY_ACTOR_ID, Config::FIRST_TUTOR_ENEMY_USER_ID, Config::FIRST_TUTOR_ENEMY_HEALTH,
           Config::FIRST_TUTOR_ENEMY_ARMOR);
  addEnemy(Config::SECOND_TUTOR_ENEMY_ACTOR_ID, Config::SECOND_TUTOR_ENEMY_USER_ID, Config::SECOND_TUTOR_ENEMY_HEALTH,
           Config::SECOND_TUTOR_ENEMY_ARMOR);
  _battleMngr->OnBattleIsReadyToPlay();
}

// Weapons and grenades are filed under their slot, the wear under its id. A weapon's slot is asked
// of the shop, which throws when the item is missing. Two weapons with the same slot would leave
// only the later one in the kit.
CurrentKitDataContract TutorialBattleNetworkManager::GenerateCurrentKitDataContract() {
  const TutorialGrenade& grenade = TutorialFirstLookGrenadesConfig::ExplosiveTutorialGrenade;
  const TutorialWear& skin = TutorialFirstLookWearsConfig::Skin;
  CurrentKitDataContract kit;
  kit.Grenades.emplace()[grenade.Slot] = TutorialUtils::CreateGrenadeDataHashtable(grenade);
  kit.Weapons.emplace();
  for (const TutorialWeapon* weapon : {&Weapons::FirstWeapon, &Weapons::SecondWeapon, &Weapons::ThirdWeapon}) {
    (*kit.Weapons)[weapon->Slot()] = TutorialUtils::CreateWeaponDataHashtable(*weapon);
  }
  kit.Wears.emplace()[skin.WearID] = TutorialUtils::CreateWearDataHashtable(skin);
  kit.Speed = Config::LOCAL_PLAYER_WALK_SPEED;
  kit.CrouchSpeed = Config::LOCAL_PLAYER_CROUCH_SPEED;
  kit.RunSpeed = Config::LOCAL_PLAYER_RUN_SPEED;
  kit.SprintSpeed = 0;
  return kit;
}

int TutorialBattleNetworkManager::GetServerTimestamp() const {
  // Started at tick 5,000 and read at 7,500, the clock shows 1,002,500. The mask also mends a wrap
  // of the device's count: from 2147483600 to -2147483600 is 96 ms, and the result is 1,000,096.
  return OnClock(std::int64_t{CLOCK_START_MSEC} + engine::Time::Ticks() - _startTicks);
}

std::uint8_t TutorialBattleNetworkManager::LocalActor() const {
  return _battleMngr->LocalPlayer()->ActorID();
}

// ---- the player

bool TutorialBattleNetworkManager::SendMove(const engine::Vec3& position, int packedRotation, int timeStamp,
                                            std::optional<std::uint8_t>) {
  // The caller's own time stamp is passed on unchanged, not replaced by the clock. The bot's actor
  // id is ignored, so a move is taken as the local player's.
  _battleMngr->MovePlayer(Wire::Event::MoveEvent({{ACTOR_NR, LocalActor()},
                                                  {TarskTransformKeys::Position, position},
                                                  {TarskTransformKeys::Rotation, packedRotation},
                                                  {TarskTransformKeys::TimestampInt, timeStamp}}));
  return true;
}

bool TutorialBattleNetworkManager::SendAnimationState(std::uint8_t state) {
  _battleMngr->ProcessAnimationEvent(LocalActor(), state, GetServerTimestamp());
  return true;
}

// ---- weapons

bool TutorialBattleNetworkManager::SendShot(const Shot& shot) {
  // The shot goes through its dictionary form into an event and back, as if it had been received.
  // The damage can then be written into the event's targets, while the caller's shot stays
  // untouched.
  engine::Parameters data = shot.ToDictionary();
  data[ACTOR_NR] = LocalActor();
  Wire::Event::ShotEvent event(data);
  // A shot that hit nobody needs no damage, so the weapon is not even looked up, but the shot is
  // still played below.
  if (event.Targets && !event.Targets->empty()) {
    const int weaponID = _battleMngr->LocalPlayer()->WeaponController()->CurrentWeapon()->WeaponID();
    const bool isSecond = weaponID == Weapons::SecondWeapon.WpnID;
    // An id that is neither of the two is only logged. The shot goes on with the damage of the
    // first weapon.
    if (!isSecond && weaponID != Weapons::FirstWeapon.WpnID) {
      engine::Log::Error(Format(
          "[TutorialBattleNetworkManager.SendShot] Unknown current weapon of local player with id {0}", weaponID));
    }
    for (ShotTarget& target : *event.Targets) {
      target.HealthDamage = isSecond ? Config::SECOND_WEAPON_HEALTH_DAMAGE : Config::FIRST_WEAPON_HEALTH_DAMAGE;
      target.EnergyDamage = isSecond ? Config::SECOND_WEAPON_ARMOR_DAMAGE : Config::FIRST_WEAPON_ARMOR_DAMAGE;
    }
  }
  _battleMngr->PlayerShot(LocalActor(), Shot::FromShotEvent(event));
  return true;
}

bool TutorialBattleNetworkManager::SendSwitchWeapon(std::uint8_t wpnSlotIndexToSelect, int whenSwitchingWasStarted) {
  const BaseWeaponController& weapons = *_battleMngr->LocalPlayer()->WeaponController();
  // The switch ends when the old weapon is hidden and the new one shown. Begun at 1,000,000, with
  // 50 ms to hide and 500 ms to show, it ends at 1,000,550. With no weapon in hand, or with an
  // empty slot, that part adds nothing.
  std::int64_t end = whenSwitchingWasStarted;
  end += weapons.CurrentWeapon() ? weapons.CurrentWeapon()->HidingDurationMSec() : 0;
  end += weapons.HasSlot(wpnSlotIndexToSelect) ? weapons[wpnSlotIndexToSelect]->ShowingDurationMSec() : 0;
  _battleMngr->SwitchWeapon(wpnSlotIndexToSelect, OnClock(end), std::nullopt);
  return true;
}

bool TutorialBattleNetworkManager::SendReloadWeapon(int wpnID, int whenReloadingWasStarted) {
  // Duration and ammunition are those of the weapon in hand, whatever wpnID says, so there must be
  // one in hand.
  const BattleWeapon& weapon = *_battleMngr->LocalPlayer()->WeaponController()->CurrentWeapon();
  // Both the magazine and the reserve are set to their maximum, so a reload uses up no reserve.
  // Started at 1,000,000 and lasting 1,800 ms, it ends at 1,001,800.
  _battleMngr->ReloadWeapon(true, wpnID, OnClock(std::int64_t{whenReloadingWasStarted} + weapon.ReloadDurMSec()),
                            static_cast<std::int16_t>(weapon.MaxLoadedAmmo()),
                            static_cast<std::int16_t>(weapon.MaxAmmoReserve()));
  return true;
}

// ---- grenades

bool TutorialBattleNetworkManager::SendLaunchGrenadeBattleUnit(std::uint8_t) {
  // The slot that was asked for is ignored, and the explosive one is launched.
  _battleMngr->LaunchGrenadeBattleUnit(
      true, BaseGrenadesBattleUnitController::ConvertClientGrenadeSlotToServerIndex(GrenadeSlotNumber::Explosive));
  return true;
}

bool TutorialBattleNetworkManager::SendThrowGrenadeBattleUnit(std::int16_t grenadeID, std::uint8_t grenadeSlotIndex,
                                                              const BattleGrenadeUnitThrowingDataBase& data) {
  using Key = BattleUnitParametrKeys;
  // The counter is raised before use and cut to a byte: the first throw gets 1, the 255th gets
  // 255, the 256th gets 0, and then the ids repeat.
  engine::Parameters unit{{Key::UnitID, static_cast<std::uint8_t>(++_battleUnitLastID)},
                          {Key::OwnerActorID, LocalActor()},
                          {Key::UnitType, static_cast<std::uint8_t>(BattleUnitType::Grenade)},
                          {Key::CurrentUnitRotation, Vexil::Utils::PackRotation(data.CalculateRotation())},
                          {Key::BlowNormal, engine::Vec3::Up()},
                          {Key::GrenadeSlotIndex, grenadeSlotIndex},
                          {Key::GrenadeID, grenadeID},
                          {Key::TimeToBlow, data.TimeToBlow}};
  // The tutorial's grenade decides the form of the path, not grenadeID. The data must be of the
  // matching class, or AddFlight throws.
  if (TutorialFirstLookGrenadesConfig::ExplosiveTutorialGrenade.MovementType ==
      BattleGrenade::MovementTypes::OnlyPosition) {
    AddFlight<BattleGrenadeUnitThrowingData>(unit, Key::MoveTrajectoryPoints, data);
  } else {
    AddFlight<BattleGrenadeUnitThrowingDataWithRotation>(unit, Key::MoveTrajectoryTransforms, data);
  }
  // The unit is added before the throw is confirmed, with the id that later blow or self-destroy
  // calls refer to.
  _battleMngr->AddBattleUnit(LocalActor(), BattleManager::BattleUnitData(unit));
  _battleMngr->ThrowGrenadeBattleUnit(true, grenadeSlotIndex, 0);
  return true;
}

bool TutorialBattleNetworkManager::SendBattleUnitBlow(std::uint8_t battleUnitID, const engine::Vec3& blowPoint,
                                                      const std::vector<BattleUnitShotTarget>& blowTargets) {
  // The targets come in as const, so a copy takes the damage. Each target gets the same amount,
  // whatever its place relative to the blast.
  std::vector<BattleUnitShotTarget> targets = blowTargets;
  for (BattleUnitShotTarget& target : targets) {
    target.HealthDamage = Config::EXPLOSIVE_GRENADE_HEALTH_DAMAGE;
    target.EnergyDamage = Config::EXPLOSIVE_GRENADE_ARMOR_DAMAGE;
  }
  _battleMngr->ProcessBattleUnitBlowTargets(battleUnitID, targets, blowPoint, std::nullopt);
  return true;
}

bool TutorialBattleNetworkManager::SendBattleUnitSelfDestroying(std::uint8_t battleUnitID) {
  _battleMngr->DestroyBattleUnit(battleUnitID, DestroyReason::Self);
  return true;
}

// ---- killstreaks

bool TutorialBattleNetworkManager::SendLaunchKillstreak(std::uint8_t ksIndex) {
  _battleMngr->LaunchKillstreak(ksIndex);
  return true;
}

bool TutorialBattleNetworkManager::SendActivateKillstreak(std::uint8_t ksIndex, const OptionalVec3&,
                                                          const OptionalVec3&) {
  // Both points given by the caller are dropped, and the killstreak is activated without any.
  _battleMngr->ActivateKillstreak(ksIndex, std::nullopt, std::nullopt);
  return true;
}

bool TutorialBattleNetworkManager::SendFinishKillstreak(KillStreakType ksType) {
  _battleMngr->FinishKillstreak(ksType);
  return true;
}

}  // namespace Tutorial::Battle
