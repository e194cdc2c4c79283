/*
 * Turns the server's bomb events into changes of the bomb, its model and the players, and sends
 * the players' requests. UpdateGameModeData picks a handler by the event's type. The handler reads
 * the actor or the place through the Read helpers and gives up before changing anything when what
 * it needs is missing; otherwise it updates _bomb, the model and the player, and fires the event
 * for the rest of the game. Requests go the other way: SendPlayerUpdateMode only sends, and the
 * bomb stays as it is until the server's event arrives.
 */
#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/core/bomb/ThirdLookBombViewController.h"
#include "battle/core/movement/NetworkTransform.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/flight/TrajectoryCalculator.h"
#include "battle/weapons/flight/TrajectoryInfo.h"
#include "data/OptionsManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"
#include "platform/android/VibrationControllerWrapper.h"

namespace GameLogic::GameMods::Bomb {

using engine::Log;
using engine::Vec3;
using Keys = TarskBombKeys;

namespace {
constexpr int NOBODY = -1;
constexpr float EFFECT_HEIGHT = 0.1f;
}  // namespace

void BombGameMode::UpdateGameModeData(const engine::Table& modeData) {
  const engine::Value* code = Need(modeData, Keys::BombEventType, "UpdateModeData");
  if (code == nullptr) {
    return;
  }
  switch (const auto type = static_cast<BombEventType>(code->Get<std::uint8_t>())) {
    case BombEventType::Captured:
      return CaptureBomb(modeData);
    case BombEventType::Droped:
      return DropBomb(modeData);
    case BombEventType::Resetted:
      // Nothing to do: _bomb is reset by ProcessEndRoundState, when the state of the round
      // changes.
      return;
    case BombEventType::UpdateMode:
      return ProcessBombModeStateUpdating(modeData);
    case BombEventType::DeploymentStart:
      return BombDeployStart(modeData);
    case BombEventType::DeploymentInterupt:
      return BombDeployAbort(modeData);
    case BombEventType::DeploymentFinish:
      return DeployBomb(modeData);
    case BombEventType::DefusionStart:
      return BombDefusionStart(modeData);
    case BombEventType::DefusionInterupt:
      return BombDefusionInterupt(modeData);
    case BombEventType::DefusionFinish:
      return BombDefusionComplete(modeData);
    case BombEventType::Exploded:
      return BombExplode(modeData);
    case BombEventType::BombPlantIn:
    case BombEventType::BombPlantOut:
      return BombPlant(modeData, type == BombEventType::BombPlantIn);
    // DropRequest ends here too, since it is a request to the server and has no handler as an
    // event.
    default:
      Log::Error(Format("[BombGameMode.UpdateModeData] Unknown BombEventType={0}", type));
  }
}

// ---- reading events

const engine::Value* BombGameMode::NeedOfBomb(const engine::Table& event, Keys key, std::string_view handler) {
  const engine::Value* bomb = Need(event, Keys::BombData, handler);
  return bomb != nullptr ? Need(bomb->Get<engine::Table>(), key, handler) : nullptr;
}

std::optional<int> BombGameMode::ReadActor(const engine::Table& event, std::string_view handler) {
  const engine::Value* actorID = NeedOfBomb(event, Keys::BombBearer, handler);
  return actorID != nullptr ? std::optional(actorID->Get<int>()) : std::nullopt;
}

std::optional<Vec3> BombGameMode::ReadPosition(const engine::Table& event, std::string_view handler) {
  const engine::Value* table = NeedOfBomb(event, Keys::BombTransform, handler);
  if (table == nullptr) {
    return {};
  }
  // A table that is there but can't be read as a pose gets its own message, since Need has logged
  // only missing keys.
  const std::optional<NetworkTransform> pose = NetworkTransform::FromHashtable(table->Get<engine::Table>());
  if (!pose) {
    Log::Error(Format("[BombGameMode.{0}] TarskBombKeys.BombTransform is no position!", handler));
    return {};
  }
  return pose->Position;
}

BattlePlayerRef BombGameMode::FindBearer(std::optional<int> actorID, std::string_view handler) const {
  const BattlePlayerRef player = actorID ? _battleMngr->GetPlayer(static_cast<std::uint8_t>(*actorID)) : nullptr;
  // Logged only when there was a number to look for. A missing number has been reported by
  // ReadActor already.
  if (actorID && !player) {
    Log::Error(Format("[BombGameMode.{0}] Can't find bearer with id '{1}'!", handler, actorID));
  }
  return player;
}

BattlePlayerRef BombGameMode::ReadBearer(const engine::Table& event, std::string_view handler) const {
  return FindBearer(ReadActor(event, handler), handler);
}

BattlePlayerRef BombGameMode::ReadStarter(const engine::Table& event, std::string_view handler,
                                          BombModeEventError& onError) const {
  const std::optional<int> actorID = ReadActor(event, handler);
  // With an error code in the event nobody is returned, so the caller's whole block is skipped: no
  // animation starts and _bomb keeps its state. The error goes to the listeners with the actor's
  // number, so the player himself needn't be found.
  if (BombErrorCode error{}; actorID && event.Read<std::int16_t>(Keys::ErrorCode, error)) {
    Log::Warning(Format("{0} has error: {1}", handler, error));
    onError(*actorID, error);
    return nullptr;
  }
  return FindBearer(actorID, handler);
}

// Needs a player. Handlers that can go on without one fire their event themselves.
void BombGameMode::Announce(const BombModeUpdate& event, const BattlePlayerRef& player, std::string_view handler) {
  Log::Info(Format("[BombGameMode.{0}] ActorID={1}, UserID={2}", handler, player->ActorID(), player->UserID()));
  event(player->ActorID(), player->Owner().Position());
}

// ---- carrying it

void BombGameMode::CaptureBomb(const engine::Table& event) {
  const BattlePlayerRef player = ReadBearer(event, __func__);
  if (!player) {
    return;
  }
  if (HasView()) {
    // Else it would stay on the back of its last carrier, and go into the pool with him.
    _bombView->Owner().SetParent(nullptr);
    HideView();
    player->PickBomb(_bombView);
  }
  // The pickup counts even when the model couldn't be loaded: _bomb and the listeners are told in
  // any case.
  HideDeployEffect();
  _bomb.Capture(player);
  Announce(OnPickUpBomb, player, __func__);
}

// The place is the one thing a drop can't do without. The bearer is optional, and so is a
// trajectory, which makes the model fly instead of just lying there.
void BombGameMode::DropBomb(const engine::Table& event) {
  std::optional<Vec3> place = ReadPosition(event, __func__);
  if (!place) {
    return;
  }
  // These two reads need no check: ReadPosition has found both tables, or the method would have
  // returned.
  const engine::Table& bomb = event.Get<engine::Table>(Keys::BombData);
  const engine::Table& transform = bomb.Get<engine::Table>(Keys::BombTransform);
  // It lies there even when its carrier has left by now.
  const BattlePlayerRef player = bomb.Has(Keys::BombBearer) ? ReadBearer(event, __func__) : nullptr;
  PlaceView(*place);
  if (player && transform.Has(TarskTransformKeys::Trajectory)) {
    if (const TrajectoryInfo flight(transform); !flight.TrajectoryKeys().empty() && _bombView) {
      _bombView->MoveByTrajectory(flight);
      // Listeners get the point where the flight ends, not the one where the model was first laid
      // down.
      place = flight.Final();
    }
  }
  OnDropBomb(player ? player->ActorID() : NOBODY, *place);
  // Unlike in the other handlers, the event comes before the change, so its listeners still see
  // the bomb in its former state.
  _bomb.Drop();
  if (player) {
    player->DropBomb();
  }
}

void BombGameMode::BombPlant(const engine::Table& event, bool zoneIn) {
  if (const BattlePlayerRef player = ReadBearer(event, __func__)) {
    Announce(zoneIn ? OnPlayerPlantZoneIn : OnPlayerPlantZoneOut, player, __func__);
  }
}

// ---- planting it

void BombGameMode::BombDeployStart(const engine::Table& event) {
  if (const BattlePlayerRef player = ReadStarter(event, __func__, OnDeployError)) {
    player->LaunchPlant(_config.BombDeploymentTimePeriod);
    _bomb.DeploymentStartRequest();
    Announce(OnStartPlant, player, __func__);
  }
}

void BombGameMode::BombDeployAbort(const engine::Table& event) {
  if (const BattlePlayerRef player = ReadBearer(event, __func__)) {
    // Must come before AbortPlant, which brings the bomb back onto the player; hiding it
    // afterwards would take it off his back again.
    HideView();
    player->AbortPlant();  // puts it on his back again
    _bomb.DeploymentInteruptRequest();
    Announce(OnInteruptPlant, player, __func__);
  }
}

void BombGameMode::DeployBomb(const engine::Table& event) {
  const std::optional<int> actorID = ReadActor(event, __func__);
  // Read only when there is an actor, so the single check of the place below covers both, and
  // *actorID is valid at the end.
  const std::optional<Vec3> place = actorID ? ReadPosition(event, __func__) : std::nullopt;
  if (!place) {
    return;
  }
  PlaceView(*place);
  if (_bombDeployEffect) {
    // Slightly above the ground point, along the up axis.
    _bombDeployEffect->SetPosition(*place + Vec3::Up() * EFFECT_HEIGHT);
    _bombDeployEffect->SetActive(true);
  }
  if (_bombView) {
    // The setting is in milliseconds and the sound wants seconds: 45000 becomes 45.
    _bombView->PlayBeepSound(static_cast<float>(_config.BombCountdown) / 1000);
  }
  // It is planted even when its planter has left by now.
  _bomb.Deploy();
  if (const BattlePlayerRef player = FindBearer(actorID, __func__)) {
    player->DeployBomb();
  }
  // Uses the number from the event, not the player, so it is fired even when FindBearer has found
  // nobody.
  OnCompletePlant(*actorID, *place);
}

// Needs only the place and asks for no bearer, so it works whoever has left the battle.
void BombGameMode::BombExplode(const engine::Table& event) {
  const std::optional<Vec3> place = ReadPosition(event, __func__);
  if (!place) {
    return;
  }
  BattleEffectManager::Instance().ExplosionEffect(WeaponType::GAME_MODE_BOMB, *place, Vec3::Up());
  if (OptionsManager::EnableVibration()) {
    VibrationControllerWrapper::Instance().Vibrate(800, 254);
  }
  HideDeployEffect();
  _bomb.Explode();
  // That also ends its beeps.
  HideView();
  // An explosion belongs to no actor, so listeners get -1, and a default vector in place of a
  // position.
  OnBombExploded(NOBODY, {});
}

// ---- defusing it

void BombGameMode::BombDefusionStart(const engine::Table& event) {
  if (const BattlePlayerRef player = ReadStarter(event, __func__, OnDeffuseError)) {
    // The bomb takes the defuser here, before his own action starts with the time from the
    // settings.
    _bomb.DefusionStartRequest(player);
    player->LaunchDefuse(_config.BombDefusionTimePeriod);
    Announce(OnStartDefuse, player, __func__);
  }
}

void BombGameMode::BombDefusionInterupt(const engine::Table& event) {
  if (const BattlePlayerRef player = ReadBearer(event, __func__)) {
    player->AbortDefuse();
    _bomb.DefusionInteruptRequest();
    Announce(OnInteruptDefuse, player, __func__);
  }
}

void BombGameMode::BombDefusionComplete(const engine::Table& event) {
  if (const BattlePlayerRef player = ReadBearer(event, __func__)) {
    _bomb.Desactivate();
    // Only the beeps end. The model stays where it lies and is hidden by ClearLastRound before the
    // next round.
    if (_bombView) {
      _bombView->StopBeepSound();
    }
    HideDeployEffect();
    Announce(OnCompleteDefuse, player, __func__);
  }
}

// ---- requests

void BombGameMode::SendPlayerUpdateMode(const BattlePlayerRef& player, const std::optional<engine::Table>& bombData,
                                        std::uint8_t modeEvent, int actorID) {
  const auto type = static_cast<BombEventType>(modeEvent);
  engine::Table request{{Keys::BombEventType, modeEvent}};
  // For a DropRequest the data are built here from the player's throw, and what the caller passed
  // as bombData is ignored. Other events send bombData as it is, if there is any.
  request.SetIfGiven(Keys::BombData, type == BombEventType::DropRequest ? ThrowBombData(player) : bombData);
  Log::Info(Format("[BombGameMode.SendPlayerUpdateMode] {0}, UserID={1}, ActorID={2}, actorID={3}", type,
                   player->UserID(), player->ActorID(), actorID));
  // A negative actorID, such as the default -1, means that none is sent.
  _battleNetMngr->SendPlayerUpdateMode(request, actorID >= 0 ? std::optional(actorID) : std::nullopt);
}

// Only the local player's throw is calculated; for others the table is empty. The flight is worked
// out before the request, so the message carries both the landing point and the way there.
engine::Table BombGameMode::ThrowBombData(const BattlePlayerRef& player) {
  if (!player->IsLocalPlayer()) {
    return {};
  }
  const engine::Ref<BaseWeaponController> hands = player->WeaponController();
  const TrajectoryInfo flight =
      TrajectoryCalculator::BuildTrajectory(hands->ThrowDirection(), hands->ThrowOrigin(), 60, 0.4f, 0.1f, false);
  engine::Table landing = NetworkTransform::FromPoint(flight.Final(), {}).ToHashtable(true);
  // The trajectory lies inside the bomb's transform, which is where DropBomb looks for it when the
  // server reports the drop.
  landing[TarskTransformKeys::Trajectory] = flight.ToHashtable();
  return {{Keys::BombTransform, landing}};
}

// ---- the model

bool BombGameMode::HasView() {
  if (!_bombView) {
    _bombView = ThirdLookBombViewController::Load();
    // Also called when loading has failed. _bomb then gets an empty reference, and its Transform()
    // can give none.
    _bomb.SetModel(_bombView ? _bombView->Owner() : engine::Ref<engine::Object>());
  }
  return static_cast<bool>(_bombView);
}

void BombGameMode::PlaceView(const Vec3& position) {
  if (HasView()) {
    _bombView->LayDown(position);
  }
}

void BombGameMode::HideView() const {
  if (_bombView) {
    _bombView->Hide();
  }
}

void BombGameMode::HideDeployEffect() const {
  if (_bombDeployEffect) {
    _bombDeployEffect->SetActive(false);
  }
}

}  // namespace GameLogic::GameMods::Bomb
