/*
 * Turns the property table of a joined room into a settings object, and hands the tunables nested
 * in that table on to the static settings of Configuration and NetworkDev. The room's own fields
 * are read before the tunables, because the respawn delay depends on the game mode. The tutorial
 * has no such table, so its factory builds the object from a mode and a map and sets a few
 * tunables by hand. As the tunables are static, one that a room leaves out and that has no
 * fallback here carries over from the battle before.
 */
#include "matchmaking/RoomSettingsResponse.h"

#include "battle/core/movement/NetworkDev.h"
#include "boot/SceneNames.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "matchmaking/GameParameter.h"
#include "network/realtime/battle/RecordReader.h"

using engine::Log;
using Vexil::Network::Nexar::Battle::RecordReader;
using Vexil::Network::Nexar::Operations::GameParameter;
using enum GameParameter;

namespace {

// A tunable that the room doesn't name gets the value for that case, or else keeps its own.
template <class T>
void Tune(const RecordReader<engine::Table>& from, GameParameter key, void (*set)(const T&),
          std::type_identity_t<std::optional<T>> whenAbsent = {}) {
  // The optional is fallback and result in one: a value from the room replaces what the caller
  // passed. Without ENABLE_JUMP it still holds false, so jumping is switched off; without
  // MOTOR_PREDICTION it is empty and the setter isn't called.
  from.Optional(key, whenAbsent);
  if (whenAbsent) {
    set(*whenAbsent);
  }
}

// For a room that sends no tunables at all. It resets NetworkDev alone; Configuration keeps what
// it held.
void UseDefaultNetworkSwitches() {
  NetworkDev::Remote_Animation = true;
  NetworkDev::Remote_Animation_Send = true;
  NetworkDev::TPS = 100;
  NetworkDev::Destroy_Geometry = true;
  NetworkDev::InterpolationMode = NetworkInterpolationMode::SMOOTH_LINEAR_IN_EX;
}

}  // namespace

RoomSettingsResponse::RoomSettingsResponse(const engine::Table& gameProperties) {
  const RecordReader from(this, gameProperties);
  from.Required(GAME_MODE, _gameMode);
  from.Required(TIME_LIMIT, _timeLimit);
  from.Required(FRAG_LIMIT, _fragLimit);
  from.Required(FRIENDLY_FIRE, _friendlyFire);
  from.Required(LVL_MIN, _userLvlMin);
  from.Required(LVL_MAX, _userLvlMax);
  // A room without a map name leaves the map null instead of failing like the required properties,
  // so users of Map() have to check it.
  if (const auto* map = from.Find<std::string>(MAP)) {
    _map = MapList::GetMap(*map);
  }
  from.Required(MAX_USERS, _maxPlayers);
  from.Required(ROOM_ID, _roomID);
  from.Optional<std::uint8_t>(AI_MODE, _aiMode);
  // Has to come after GAME_MODE, which ApplyTunables reads from the member.
  if (const auto* tunables = from.Find<engine::Table>(GAME_PARAM)) {
    ApplyTunables(*tunables);
  } else {
    UseDefaultNetworkSwitches();
  }
  Log::Info("Room received\n" + ToText());
}

// Both limits keep their initial INT16_MAX, 32767, and the room id and the player count stay 0.
RoomSettingsResponse::RoomSettingsResponse(GameModeType gameMode, std::shared_ptr<::Map> map)
    : _map(std::move(map)), _gameMode(gameMode) {}

void RoomSettingsResponse::ApplyTunables(const engine::Table& tunables) const {
  using C = Configuration;
  const RecordReader from(this, tunables);
  from.Required(REMOTE_ANIMATION_SEND, NetworkDev::Remote_Animation_Send);
  from.Required(REMOTE_ANIMATION_RECEIVE, NetworkDev::Remote_Animation);
  from.Required(TRANSFORM_PER_SECOND, NetworkDev::TPS);
  from.Optional(INTERPOLATION_MODE, NetworkDev::InterpolationMode);
  // With one that this client doesn't know, nobody else would move.
  using enum NetworkInterpolationMode;
  // The check relies on the order of the enum: a mode added outside these two bounds is replaced
  // until the bounds are widened.
  if (NetworkDev::InterpolationMode < BEZIER_LINEAR_IN || NetworkDev::InterpolationMode > SMOOTH_LINEAR_IN_EX) {
    NetworkDev::InterpolationMode = SMOOTH_LINEAR_IN_EX;
  }
  Tune(from, ENABLE_JUMP, C::SetIsJumpingAllowed, false);
  Tune(from, MOTOR_PREDICTION, C::SetMotorPrediction);
  Tune(from, MOTOR_PREDICTION_SMOOTH, C::SetMotorPredictionSmooth);
  Tune(from, ENABLE_WEAPON_AUTO_SWITCH, C::SetCanUserChangeWeaponAutoSwitch, false);
  Tune(from, ENABLE_AUTOSHOT, C::SetCanUserChangeAutoShot);
  Tune(from, ENABLE_TEAMMATECOLLIDER, C::SetEnableTeammateCollider);
  Tune(from, ENABLE_ENEMYCOLLIDER, C::SetEnableEnemyCollider);
  Tune(from, ENABLE_CROUCH, C::SetIsCrouchingAllowed, false);
  // Starts as off, so a radar that an earlier room allowed doesn't stay on in a room that doesn't
  // mention it.
  bool radar = false;
  from.Optional(ENABLE_RADAR, radar);
  C::SetEnableRadar(radar);
  // T is deduced from the setter alone, so the plain 10 is converted to whatever type the setter
  // takes.
  Tune(from, MOVE_ROTATION_DATA_SEND_KOEF, C::SetMoveRotationDataSendKoef, 10);
  Tune(from, Zoom_Sniper, C::SetZoomSniper);
  Tune(from, Run_Delay, C::SetRunOnDelay);
  Tune(from, StunningTime, C::SetStunningTime);
  Tune(from, Move_Simple, C::SetMoveSimple);
  Tune(from, New_Recoil_System, C::SetNewRecoilSystem);
  Tune(from, Camera_Walk_Shake, C::SetCameraWalkShake);
  Tune(from, RESPAWN_PREMIUM, C::SetRespawnPremim);
  Tune(from, RESPAWN_NORMAL, C::SetRespawnNormal);
  // Both keys must be there although one is used: an all-against-all mode takes
  // RESPAWN_SHIELD_DEATHMATCH, another mode RESPAWN_SHIELD. With just one of them the present
  // delay stays and is logged.
  if (tunables.Has(RESPAWN_SHIELD) && tunables.Has(RESPAWN_SHIELD_DEATHMATCH)) {
    const bool alone = GameModeTypeUtils::IsAllAgainstAllMode(_gameMode);
    C::SetRespawnDelay(from.Get<std::int16_t>(alone ? RESPAWN_SHIELD_DEATHMATCH : RESPAWN_SHIELD));
  } else {
    Log::Error(Format("Configuration Respawn Delay DEFAULT: {0}", C::RespawnDelay()));
  }
  Tune(from, Drop_Radius, C::SetDropRadius);
  Tune(from, Drop_Show_Radius, C::SetDropShowRadius);
  // Required, but read last: if it is missing, the exception comes after the tunables above have
  // been set.
  from.Required(DESTROY_GEOMETRY, NetworkDev::Destroy_Geometry);
}

std::shared_ptr<RoomSettingsResponse> RoomSettingsResponse::CreateRoomSettingsForTutorial() {
  // The catalogue may lack the training map; then the default map takes its place.
  const std::shared_ptr<::Map> map = MapList::GetMap(SceneNames::Training);
  auto room = std::make_shared<RoomSettingsResponse>(GameModeType::TUTORIAL, map ? map : ::Map::GetDefaultMap());
  // The constructor used above sets no tunables. Those not named from here on, such as
  // Remote_Animation, keep their values from the last room.
  NetworkDev::TPS = 50;
  NetworkDev::InterpolationMode = NetworkInterpolationMode::SMOOTH_LINEAR_IN_EX;
  Configuration::SetMotorPrediction(10);
  Configuration::SetMotorPredictionSmooth(1);
  Configuration::SetRunOnDelay(0);
  Configuration::SetMoveSimple(false);
  Configuration::SetNewRecoilSystem(false);
  Configuration::SetCameraWalkShake(0.5f);
  Configuration::SetIsJumpingAllowed(false);
  Configuration::SetIsCrouchingAllowed(false);
  Log::Info("Room created for tutorial\n" + room->ToText());
  return room;
}

std::string RoomSettingsResponse::ToText() const {
  return Format(
      "[RoomSettingsResponse]\n  AIMode={0},\n  GameMode={1},\n  TimeLimit={2},\n  FragLimit={3},\n  RoomState={4},\n  "
      "MaxPlayers={5},\n  Map={6}",
      _aiMode, _gameMode, _timeLimit, _fragLimit, _roomState, _maxPlayers, _map);
}
