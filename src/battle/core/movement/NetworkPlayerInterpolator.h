#pragma once

#include "battle/core/BattleFwd.h"
#include "battle/core/movement/SampleBuffer.h"
#include "engine/core/Component.h"

namespace Vexil::Network::Nexar::Battle::Event {
struct MoveEvent;
}

// Draws the remote player on its object where he was a moment ago, between the moves that the server has relayed.
class NetworkPlayerInterpolator : public engine::Component {
 public:
  // From where the body stands.
  void StartReceiving();
  void StopReceiving() { _running = false; }
  // Forgets the samples.
  void Reset();

  // The device's milliseconds since the move before; -1, and the move is dropped, while it isn't receiving.
  int PushMoveData(const Vexil::Network::Nexar::Battle::Event::MoveEvent& move);
  void ReceiveAnimationState(std::uint8_t state, std::int64_t timeStamp);
  // Each frame.
  void CustomUpdate();

  const engine::Ref<ThirdLookBattlePlayer>& Player();

 private:
  struct Move {
    engine::Vec3 Position;
    engine::Vec3 Rotation;  // the scaled pitch and the yaw
    int Timestamp;
  };
  struct NetworkAnimationState {
    std::uint8_t State;
    std::int64_t Timestamp;
  };
  static constexpr int BUFFER_SIZE = 20;

  void ApplyMotionState(std::int64_t time);
  void ApplyMoves(std::int64_t time);
  void GlideTo(const engine::Vec3& position, float positionShare, const engine::Vec3& rotation);

  int _interpolationBackTime = 400;  // milliseconds
  float _lerpSmooth = 0.2f;          // of the way that is left, in each frame

  bool _running = false;
  SampleBuffer<Move> _moves{BUFFER_SIZE};
  SampleBuffer<NetworkAnimationState> _animationStates{BUFFER_SIZE};
  engine::Vec3 _lastPosition;
  engine::Vec3 _lastRotation;
  std::uint32_t _lastMoveTicks = 0;
  engine::Ref<ThirdLookBattlePlayer> _player;

  COMPONENT(NetworkPlayerInterpolator, engine::Component)
  FIELDS(_interpolationBackTime, _lerpSmooth)
};
