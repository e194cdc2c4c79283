/*
 * Places the bomb's world model in a hand, on the ground or along a flight. Load returns it
 * hidden, and the caller then shows, parents or lays it down. A flight runs as a routine that
 * writes the position each frame, so LayDown and a new flight both stop the old one first.
 */
#include "battle/core/bomb/ThirdLookBombViewController.h"

#include "battle/core/bomb/BombBeepSoundPlayer.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "battle/weapons/flight/TrajectoryInfo.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "foundation/GameLayers.h"

REGISTER(ThirdLookBombViewController)

engine::Ref<ThirdLookBombViewController> ThirdLookBombViewController::Load() {
  const engine::Ref<engine::Object> model = PersonModelLoader::LoadBomb("Bomb", nullptr, GameLayers::IGNORE_PHYSICS);
  if (!model) {
    engine::Log::Error("The bomb's model was not found in the resource folder");
    return nullptr;
  }
  const engine::Ref<ThirdLookBombViewController> view = model->Get<ThirdLookBombViewController>();
  if (!view) {
    engine::Log::Error("The bomb's model was found, but its view component is missing");
    engine::Destroy(model);
    return nullptr;
  }
  view->Hide();
  return view;
}

void ThirdLookBombViewController::OnCreated() {
  // Taken at creation, before a hand can turn the model, so that ApplyInitialRotation can stand it
  // upright again.
  _initialRotation = Owner().Angles();
}

void ThirdLookBombViewController::Show() {
  Owner().SetActive(true);
}

void ThirdLookBombViewController::Hide() {
  Owner().SetActive(false);
}

void ThirdLookBombViewController::ApplyPosition() {
  // These are local values, so the hand must already be the parent.
  Owner().SetLocalPosition(position);
  Owner().SetLocalAngles(rotation);
}

void ThirdLookBombViewController::ApplyInitialRotation() {
  Owner().SetAngles(_initialRotation);
}

void ThirdLookBombViewController::LayDown(const engine::Vec3& place) {
  // Otherwise a running flight would pull the bomb away from its place on the next frame.
  StopRoutine(_flight);
  Owner().SetParent(nullptr);
  Show();
  Owner().SetPosition(place);
  ApplyInitialRotation();
}

void ThirdLookBombViewController::PlayBeepSound(float durationSec) {
  _bombBeepPlayer->Play(durationSec);
}

void ThirdLookBombViewController::StopBeepSound() {
  _bombBeepPlayer->Stop();
}

void ThirdLookBombViewController::MoveByTrajectory(const TrajectoryInfo& trajectory) {
  StopRoutine(_flight);
  _flight = StartRoutine(Fly(trajectory));
}

// The trajectory is taken by value because the routine outlives the call to MoveByTrajectory.
engine::Routine ThirdLookBombViewController::Fly(TrajectoryInfo trajectory) {
  for (float seconds = 0; seconds <= 1; seconds += engine::Time::Frame()) {
    Owner().SetPosition(trajectory.SampleKeys(seconds));
    co_await engine::EndOfFrame();
  }
  // Frames rarely land exactly on 1: with steps of 0.3 the last sample is at 0.9, so the end point
  // is set here.
  Owner().SetPosition(trajectory.Final());
}
