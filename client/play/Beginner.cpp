/*
 * Steers the local player through a running battle in steps of a quarter of a second. Each step
 * reads enemies, walls and control points from the battle's objects, chooses whom to face and
 * where to go, and then acts through the AutoPlayer's keys and mouse. PlayFor and PlayBattle
 * repeat such steps and look the battle up again before each, as it may end during one. The W key
 * stays as the last step left it, so both loops release it when they are done.
 */
#include "client/play/Beginner.h"

#include <iostream>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/modes/ControlPointGameMode.h"
#include "battle/core/score/GameScore.h"
#include "client/play/Sight.h"
#include "data/OptionsManager.h"
#include "engine/core/Time.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "foundation/GameLayers.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "profile/LocalUser.h"

namespace client {

using engine::Vec3;

namespace {

constexpr float STEP = 0.25f;

BattleManager* RunningBattle() {
  const auto& battle = BattleServerConnectionController::Instance()->Battle();
  return battle != nullptr && battle->IsInit() && battle->GameState() == GameStateType::Play ? &*battle : nullptr;
}

// The nearest point that his team has still to take.
std::optional<Vec3> PointToTake(const BattleManager& battle, const FirstLookBattlePlayer& me) {
  // In any other mode the cast gives null, the loop doesn't run and there is no point to take.
  const auto* mode = dynamic_cast<const ControlPointGameMode*>(&*battle.GameMode());
  std::optional<Vec3> nearest;
  for (int index = 0; mode != nullptr && index < mode->PointsCount(); ++index) {
    const engine::Ref<ControlPoint> point = mode->GetPoint(index);
    const Vec3 place = point->Owner().Position();
    const auto distance = [&me](const Vec3& to) { return Distance(me.Owner().Position(), to); };
    if (point->GetTeam() != me.Team() && (!nearest || distance(place) < distance(*nearest))) {
      nearest = place;
    }
  }
  return nearest;
}

}  // namespace

void Beginner::Play(BattleManager& battle) {
  constexpr float PIXELS_PER_DEGREE = 8.2f;
  constexpr float DEGREES_PER_STEP = 25;
  constexpr float ERROR = 4;
  FirstLookBattlePlayer& me = *battle.LocalPlayer();
  if (me.IsDead()) {
    // W may still be held from his last living step.
    _player.SetKeys("w", false);
    return Sight::Locate("Fight") && me.CanSpawn() ? _player.Tap("Fight") : _player.Wait(STEP);
  }
  const engine::Object& eye = me.Camera()->Owner();
  std::optional<Vec3> seen;
  // Any living enemy closer than this takes its place; with none it stays, far off, as somewhere
  // to walk to.
  Vec3 nearest(0, 1, 1000);
  for (const auto& [actor, other] : battle.ThirdLookPlayers()) {
    const Vec3 chest = other->GetTargetPoints().front()->Position();
    const auto isNearer = [&](const Vec3& than) {
      return Distance(eye.Position(), chest) < Distance(eye.Position(), than);
    };
    if (!other->IsDead() && battle.GameMode()->IsPlayerEnemyForLocalPlayer(other)) {
      nearest = isNearer(nearest) ? chest : nearest;
      // In view means within 40 degrees of where he looks, with nothing of the default layer in
      // between. The nearest enemy above needs neither, since it only gives a direction to walk.
      if (AngleBetween(eye.Forward(), chest - eye.Position()) < 40 &&
          !engine::Physics::Linecast(eye.Position(), chest, 1 << GameLayers::DEFAULT) && (!seen || isNearer(*seen))) {
        seen = chest;
      }
    }
  }
  // One step without sight starts the count again. It passes 2 in the third step in a row, after
  // two steps of 0.25 s.
  _stepsInView = seen ? _stepsInView + 1 : 0;
  constexpr float INSIDE = 1.5f;
  const std::optional<Vec3> point = PointToTake(battle, me);
  const bool isTaking = point && Distance(*point, me.Owner().Position()) < INSIDE;
  // The nearest is a chest, so it is lowered towards the ground for the path search.
  const Vec3 destination = point && !isTaking ? *point : nearest - Vec3::Up();
  // Stays so in the first two steps of sight and when no path is found.
  Vec3 way = eye.Forward();
  engine::NavigationPath path;
  if (_stepsInView > 2) {
    way = *seen - eye.Position();
  } else if (!seen && engine::Navigation::FindPath(me.Owner().Position(), destination, path)) {
    const auto isAhead = [&me](const Vec3& corner) { return Distance(corner, me.Owner().Position()) > 1; };
    const auto corner = std::ranges::find_if(path.Corners(), isAhead);
    way = corner != path.Corners().end() ? ProjectOnPlane(*corner - eye.Position(), Vec3::Up()) : way;
  }
  const Vec3 goal = engine::Quat::LookAlong(way).Angles();
  const auto pixels = [&](float from, float to) {
    // Up to 4 degrees either way, added before the limit: 90 degrees to go become 25, which are
    // 205 pixels.
    const float slip = static_cast<float>(_hand.Double() * 2 - 1) * ERROR;
    return std::clamp(engine::AngleDifference(from, to) + slip, -DEGREES_PER_STEP, DEGREES_PER_STEP) *
           PIXELS_PER_DEGREE;
  };
  const bool wasLocked = engine::App::CursorLocked();
  engine::App::SetCursorLocked(true);
  _player.SetKeys("w", !seen && !isTaking);
  const bool pulls =
      !OptionsManager::EnableAutoshot() && _stepsInView > 2 && AngleBetween(eye.Forward(), way) < 2 * ERROR;
  _player.SetKeys("mouse0", pulls);
  _player.MoveMouse({pixels(eye.Angles().y, goal.y), -pixels(eye.Angles().x, goal.x)}, STEP);
  _player.SetKeys("mouse0", false);
  engine::App::SetCursorLocked(wasLocked);
}

void Beginner::PlayFor(float seconds) {
  bool hasPlayed = false;
  for (const float end = engine::Time::Now() + seconds; engine::Time::Now() < end;) {
    BattleManager* battle = RunningBattle();
    hasPlayed |= battle != nullptr;
    battle != nullptr ? Play(*battle) : _player.Wait(STEP);
  }
  _player.SetKeys("w", false);
  if (!hasPlayed) {
    throw StepFailed("No battle has begun");
  }
}

void Beginner::PlayBattle() {
  _player.WaitUntil(RunningBattle, "a battle has begun", 12 * AutoPlayer::PATIENCE);
  // Taken before the loop, because afterwards RunningBattle gives null; the shared pointer keeps
  // the score alive.
  const std::shared_ptr<GameScore> score = RunningBattle()->GameScore();
  while (BattleManager* battle = RunningBattle()) {
    Play(*battle);
  }
  _player.SetKeys("w", false);
  const auto line = score->GetPlayer(LocalUser::UserID());
  const std::string told = Format("{0} kills, {1} deaths", line->Kills(), line->Deaths());
  if (line->Kills() == 0 || line->Deaths() == 0) {
    throw StepFailed("That was no fight: " + told);
  }
  std::cout << told << std::endl;
}

}  // namespace client
