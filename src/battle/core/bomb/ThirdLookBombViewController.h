#pragma once

#include "engine/core/Component.h"

class BombBeepSoundPlayer;
class TrajectoryInfo;

// The bomb that everybody sees: on a back, in a hand, in the air or on the ground.
class ThirdLookBombViewController : public engine::Component {
 public:
  // A new one, hidden and without a parent. None, and logged, when the model is missing.
  static engine::Ref<ThirdLookBombViewController> Load();

  void Show();
  void Hide();
  // As it lies in the hand that is its parent.
  void ApplyPosition();
  // Upright, as on the ground.
  void ApplyInitialRotation();
  // Shown, upright and in nobody's hands.
  void LayDown(const engine::Vec3& place);
  void PlayBeepSound(float durationSec);
  void StopBeepSound();
  // Takes one second, however long the way is.
  void MoveByTrajectory(const TrajectoryInfo& trajectory);

 protected:
  void OnCreated() override;

 private:
  engine::Routine Fly(TrajectoryInfo trajectory);

  engine::Ref<BombBeepSoundPlayer> _bombBeepPlayer;
  engine::Vec3 position;  // in a hand
  engine::Vec3 rotation;
  engine::Vec3 _initialRotation;
  engine::RoutineHandle _flight;

  COMPONENT(ThirdLookBombViewController, engine::Component)
  FIELDS(_bombBeepPlayer, position, rotation)
};
