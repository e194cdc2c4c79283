/*
 * Draws a remote player from two buffers, one of moves and one of animation states. StartReceiving
 * must come first, as both are filled only while it runs. CustomUpdate then reads them for the
 * same delayed moment, the motion state before the move, and glides the drawn pose towards the
 * result. It also makes sure that the player is found, since the methods it calls use the field
 * directly.
 */
#include "battle/core/movement/NetworkPlayerInterpolator.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/movement/NetworkDev.h"
#include "data/config/Configuration.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "network/realtime/battle/StateEvents.h"

REGISTER(NetworkPlayerInterpolator)

namespace {
constexpr float GLIDE_SHARE = 0.2f;  // of the way that is left, in each frame
}

const engine::Ref<ThirdLookBattlePlayer>& NetworkPlayerInterpolator::Player() {
  // Looked up on first use and then kept; while there is none, each call tries again.
  if (!_player) {
    _player = Get<ThirdLookBattlePlayer>();
  }
  return _player;
}

void NetworkPlayerInterpolator::StartReceiving() {
  _lastPosition = Owner().Position();
  // Half the factor, computed in floating point so that an odd one keeps its half: 45 gives 22.5.
  const float level = static_cast<float>(Configuration::MoveRotationDataSendKoef()) / 2;
  _lastRotation = {level, Owner().LocalAngles().y, 0};
  _running = true;
}

// Only the buffers are emptied. The running flag and the drawn pose stay, so the next moves are
// followed from there.
void NetworkPlayerInterpolator::Reset() {
  _moves.Clear();
  _animationStates.Clear();
}

int NetworkPlayerInterpolator::PushMoveData(const Vexil::Network::Nexar::Battle::Event::MoveEvent& move) {
  // -1 tells the caller that the move was dropped and there is no gap to measure.
  if (!_running) {
    return -1;
  }
  _moves.Push({move.Position, move.Rotation, move.Timestamp});
  const auto now = static_cast<std::uint32_t>(engine::Time::Ticks());
  // Stores the new tick count and subtracts the old one in a single step. Unsigned arithmetic
  // carries over a wrap: from 4294967290 to 10 makes 16.
  return static_cast<int>(now - std::exchange(_lastMoveTicks, now));
}

void NetworkPlayerInterpolator::ReceiveAnimationState(std::uint8_t state, std::int64_t timeStamp) {
  if (_running) {
    _animationStates.Push({state, timeStamp});
  }
}

void NetworkPlayerInterpolator::CustomUpdate() {
  if (!_running || _moves.IsEmpty() || !Player()) {
    return;
  }
  const std::int64_t time = BattleServerTimeManager::NetworkTime() - _interpolationBackTime - NetworkDev::DelayValue;
  ApplyMotionState(time);
  ApplyMoves(time);
}

void NetworkPlayerInterpolator::ApplyMotionState(std::int64_t time) {
  if (!_animationStates.IsEmpty()) {
    // States aren't blended: the older of the two neighbours holds until the next is reached. The
    // second argument is true once the moment lies past all of them.
    _player->SetPlayerMotionStates(_animationStates.Around(time).Older.State, _animationStates.EndsBefore(time));
  }
}

void NetworkPlayerInterpolator::ApplyMoves(std::int64_t time) {
  const bool catchesUp = NetworkDev::InterpolationMode == NetworkInterpolationMode::SMOOTH_LINEAR_IN_EX;
  if (!catchesUp && NetworkDev::InterpolationMode != NetworkInterpolationMode::SMOOTH_LINEAR_IN) {
    return;
  }
  if (!_moves.EndsBefore(time)) {
    const auto [older, newer, share] = _moves.Around(time);
    // The pose between the two moves is only a target; GlideTo goes part of the way to it, which
    // smooths a second time.
    GlideTo(engine::Lerp(older.Position, newer.Position, share), _lerpSmooth,
            BlendAngles(older.Rotation, newer.Rotation, share));
  } else if (catchesUp && !_player->IsDead()) {
    // Past the newest move a living player is drawn on to it, a fifth of the rest each time: 5
    // left become 4, then 3.2. A dead one stays where he is.
    GlideTo(_moves.Newest().Position, GLIDE_SHARE, _moves.Newest().Rotation);
  }
}

void NetworkPlayerInterpolator::GlideTo(const engine::Vec3& position, float positionShare,
                                        const engine::Vec3& rotation) {
  // Position has its own share, rotation the fixed one. Both results are stored, as the next call
  // starts from them.
  _lastPosition = engine::Lerp(_lastPosition, position, positionShare);
  _lastRotation = BlendAngles(_lastRotation, rotation, GLIDE_SHARE);
  _player->TransformPlayer(_lastPosition, _lastRotation.y, _lastRotation.x);
}
