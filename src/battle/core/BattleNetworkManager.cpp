/*
 * Sends what the player and his battle units do to the server through the listener, and each Send
 * method returns whether the message went out. Without a listener nothing is sent and the result
 * is false. Await notes when certain requests left, and AwaitsAnswer tells whether the last of
 * them may still be answered. Some messages carry extras: a move may bring figures on the link,
 * and a shot now and then the player's position. CreateBattleManager has to run before the calls
 * that read _battleMngr, such as SendShot and SendSwitchWeapon.
 */
#include "battle/core/BattleNetworkManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/movement/Lagometer.h"
#include "battle/weapons/Shot.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/Keys.h"

namespace Wire = Vexil::Network::Nexar::Battle;

namespace {
constexpr int SHOTS_BETWEEN_POSITIONS = 10;
// Seconds: a link that is silent for so long is lost.
constexpr float LONGEST_WAIT = 10;
}  // namespace

BattleNetworkManager::BattleNetworkManager(std::shared_ptr<BattleListener> battleListener,
                                           const engine::Ref<engine::Object>& gameRoot,
                                           const engine::Ref<GameGlobalRoutineHost>& globalRoutineHost)
    : _gameRoot(gameRoot), _globalRoutineHost(globalRoutineHost), _battleListener(std::move(battleListener)) {
  // Both clocks start at the present server time, so the first lag and ping figures wait a full
  // period. The member is ready for this call, whereas the parameter was emptied by the move.
  _lastPingSend = _lastLagSend = BattleNetworkManager::GetServerTimestamp();
  engine::Log::Info("[BATTLE LYFECIRCLE] BattleNetworkManager has been created");
}

std::shared_ptr<BattleManager> BattleNetworkManager::CreateBattleManager(
    const std::shared_ptr<RoomSettingsResponse>& room) {
  // The battle manager is given a plain pointer to this object, which must therefore outlive its
  // use there. While the first Create runs, _battleMngr is still null and IsPlaying returns false.
  return _battleMngr = BattleManager::Create(_gameRoot, this, room, _globalRoutineHost);
}

void BattleNetworkManager::RequestCurrentGameState() {
  if (_battleListener) {
    _battleListener->SendGameState();
  }
}

int BattleNetworkManager::GetServerTimestamp() const {
  // 0 stands for the time when there is no listener, so it must not be taken for a real reading.
  return _battleListener ? _battleListener->GetServerTimestamp() : 0;
}

bool BattleNetworkManager::IsLocalPlayer(std::uint8_t actorID) const {
  // Needs CreateBattleManager to have run. IsPlaying tests for null and can be asked earlier.
  return _battleMngr->IsLocalActor(actorID);
}

bool BattleNetworkManager::IsPlaying() const {
  return _battleMngr != nullptr && _battleMngr->GameState() == GameStateType::Play;
}

// Hands its argument back, so a send can be wrapped in it without changing the result. A failed
// send leaves the earlier time in place, and a later one that succeeds restarts the wait for all
// kinds of request.
bool BattleNetworkManager::Await(bool isSent) {
  if (isSent) {
    _askedAt = engine::Time::Now();
  }
  return isSent;
}

bool BattleNetworkManager::AwaitsAnswer() const {
  // A request sent at second 50 counts as open until just before second 60. After that the answer
  // is false even if no reply came, so a lost reply can't block the player for good.
  return _askedAt && engine::Time::Now() < *_askedAt + LONGEST_WAIT;
}

// ---- the player

bool BattleNetworkManager::SendSpawnRequest(std::int16_t team, std::int16_t kitID) {
  // Both numbers travel as one byte, so they have to lie within 0 to 255: a team of -1 would
  // arrive as 255.
  return _battleListener &&
         _battleListener->OperationRequest(Wire::OperationCode::Spawn,
                                           {{Wire::ParameterKey::Team, static_cast<std::uint8_t>(team)},
                                            {Wire::ParameterKey::KitId, static_cast<std::uint8_t>(kitID)}});
}

bool BattleNetworkManager::SendMove(const engine::Vec3& position, int packedRotation, int timeStamp,
                                    std::optional<std::uint8_t> botActorID) {
  // Moves go out only while the game state is Play; at other times they are dropped, not queued.
  if (!_battleListener || !IsPlaying()) {
    return false;
  }
  engine::Parameters move{{TarskTransformKeys::Position, position},
                          {TarskTransformKeys::Rotation, packedRotation},
                          {TarskTransformKeys::TimestampInt, timeStamp}};
  const int now = BattleServerTimeManager::ServerTimestamp();
  // A move carries the lag or the ping, never both. The lag goes first when both are due, and the
  // ping follows with a later move. A negative lag value is not sent and leaves its clock alone,
  // so the ping gets its chance.
  if (BattleServerTimeManager::HasPassed(LAG_SEND_PERIOD_MSEC, _lastLagSend, now) && Lagometer::LagValue() >= 0) {
    _lastLagSend = now;
    // Narrowed to a byte: a lag of 300 would be sent as 44.
    move[TarskParameterKeys::Lag] = static_cast<std::uint8_t>(Lagometer::LagValue());
  } else if (BattleServerTimeManager::HasPassed(PING_SEND_PERIOD_MSEC, _lastPingSend, now)) {
    _lastPingSend = now;
    move[TarskParameterKeys::Ping] = static_cast<std::int16_t>(_battleListener->Ping());
    move[TarskParameterKeys::Time] = engine::Time::Now();
  }
  move.SetIfGiven(TarskTransformKeys::BotActorID, botActorID);
  return _battleListener->SendMove(move, false);
}

bool BattleNetworkManager::SendAnimationState(std::uint8_t state) {
  // Stamped with the server's time at the moment of sending, as SendBattleUnitMove does too.
  return _battleListener && _battleListener->SendAnimationState(state, BattleServerTimeManager::ServerTimestamp());
}

bool BattleNetworkManager::SendEnterBaseRequest(int cheatType) {
  // What goes out is the listener's client cheat message, with the type narrowed to a byte.
  return _battleListener && _battleListener->SendClientCheat(static_cast<std::uint8_t>(cheatType));
}

bool BattleNetworkManager::SendPlayerUpdateMode(const engine::Table& modeData, std::optional<int> botActorID) {
  engine::Table request{{TarskParameterKeys::GameModeData, modeData}};
  // The actor ID goes in only when a bot is meant; a request for the player himself leaves it out.
  request.SetIfGiven(TarskParameterKeys::ActorID, botActorID);
  return _battleListener && _battleListener->SendRequest(Wire::EventCode::PlayerUpdateGameMode, request);
}

// ---- weapons and boosters

bool BattleNetworkManager::SendShot(const Shot& shot) {
  engine::Parameters data = shot.ToDictionary();
  // The old count is compared and then raised. Starting from 0, ten shots see 0 to 9 and go
  // without a position; the eleventh sees 10, carries it and sets the count back to 0.
  if (_shotsWithoutPosition++ == SHOTS_BETWEEN_POSITIONS) {
    _shotsWithoutPosition = 0;
    // The position is the player's at the time of sending; it is not taken from the shot.
    data[TarskTransformKeys::PPosition] = _battleMngr->LocalPlayer()->Owner().Position();
  }
  return _battleListener && _battleListener->SendShot(data);
}

bool BattleNetworkManager::SendSpecialShot(WeaponType weaponType, const OptionalVec3& shotOrigin,
                                           const OptionalVec3& rotation, const OptionalVec3& normal,
                                           const std::optional<Trajectory>& trajectory) {
  return _battleListener && _battleListener->SendSpecialShot(weaponType, shotOrigin, rotation, normal, trajectory);
}

bool BattleNetworkManager::SendLaunchKnife() {
  // The listener is tested inside Await's argument, so without one the wait is not started.
  return Await(_battleListener && _battleListener->SendRequest(Wire::EventCode::LaunchKnife, {}));
}

bool BattleNetworkManager::SendSwitchWeapon(std::uint8_t wpnSlotIndexToSelect, int whenSwitchingWasStarted) {
  // A switch that could not be sent must not be counted, or the count would include one that no
  // answer can match.
  if (!_battleListener || !_battleListener->SendSwitchWeapon(wpnSlotIndexToSelect, whenSwitchingWasStarted)) {
    return false;
  }
  // Only the first of several open switches notes the slot. Holding slot 0 and asking for 1 and
  // then 2 leaves _confirmedSlot at 0 and the count at 2. The slot is read from the player, so the
  // request has to be sent before his current slot changes.
  if (_unansweredSwitches++ == 0) {
    _confirmedSlot = static_cast<std::uint8_t>(_battleMngr->LocalPlayer()->WeaponController()->CurrentWeaponIndex());
  }
  return true;
}

bool BattleNetworkManager::SendReloadWeapon(int wpnID, int whenReloadingWasStarted) {
  // Reloads and drops are sent without Await, so they don't make AwaitsAnswer true.
  return _battleListener && _battleListener->SendReloadWeapon(wpnID, whenReloadingWasStarted);
}

bool BattleNetworkManager::SendDropWeapon(std::uint8_t slotIndex, const DirectionData& direction,
                                          int whenDropWasStarted) {
  return _battleListener && _battleListener->SendDropWeapon(slotIndex, direction, whenDropWasStarted);
}

bool BattleNetworkManager::SendPickDroppedWeapon(std::uint8_t dropID) {
  // Waits for its answer as the launches do, so AwaitsAnswer holds until the time runs out or the
  // wait is ended.
  return Await(_battleListener && _battleListener->SendPickDroppedWeapon(dropID));
}

bool BattleNetworkManager::SendActivateBooster(std::int16_t boosterID) {
  return Await(_battleListener && _battleListener->SendActivateBooster(boosterID));
}

// ---- grenades, killstreaks and battle units

bool BattleNetworkManager::SendLaunchGrenadeBattleUnit(std::uint8_t grenadeSlotIndex) {
  return Await(_battleListener && _battleListener->SendLaunchGrenadeBattleUnit(grenadeSlotIndex));
}

bool BattleNetworkManager::SendThrowGrenadeBattleUnit(std::int16_t grenadeID, std::uint8_t grenadeSlotIndex,
                                                      const BattleGrenadeUnitThrowingDataBase& data) {
  return Await(_battleListener && _battleListener->SendThrowGrenadeBattleUnit(grenadeID, grenadeSlotIndex, data));
}

bool BattleNetworkManager::SendLaunchKillstreak(std::uint8_t ksIndex) {
  return Await(_battleListener && _battleListener->SendLaunchKillstreak(ksIndex));
}

bool BattleNetworkManager::SendActivateKillstreak(std::uint8_t ksIndex, const OptionalVec3& position,
                                                  const OptionalVec3& rotation) {
  // Position and rotation may each be none and are passed on as they are.
  return Await(_battleListener && _battleListener->SendActivateKillstreak(ksIndex, position, rotation));
}

bool BattleNetworkManager::SendFinishKillstreak(KillStreakType ksType) {
  // Unlike launching and activating, finishing does not start a wait.
  return _battleListener && _battleListener->SendFinishKillstreak(ksType);
}

bool BattleNetworkManager::SendBattleUnitMove(std::uint8_t battleUnitID, const OptionalVec3& position,
                                              const OptionalVec3& rotation) {
  // The units' messages come from BattleManager's callbacks, which ignore the result, and none of
  // them starts a wait.
  return _battleListener && _battleListener->SendMoveBattleUnit(battleUnitID, position, rotation,
                                                                BattleServerTimeManager::ServerTimestamp());
}

bool BattleNetworkManager::SendBattleUnitShot(std::uint8_t battleUnitID, const BattleUnitShotData& shotData) {
  return _battleListener && _battleListener->SendBattleUnitShot(battleUnitID, shotData);
}

bool BattleNetworkManager::SendBattleUnitBlow(std::uint8_t battleUnitID, const engine::Vec3& blowPoint,
                                              const std::vector<BattleUnitShotTarget>& blowTargets) {
  return _battleListener && _battleListener->SendBattleUnitBlow(battleUnitID, blowPoint, blowTargets);
}

bool BattleNetworkManager::SendBattleUnitSelfDestroying(std::uint8_t battleUnitID) {
  return _battleListener && _battleListener->SendBattleUnitSelfDestroying(battleUnitID);
}
