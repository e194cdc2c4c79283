/*
 * Keeps a bot busy around one place, by patrolling or by camping. A patrol draws a few points in
 * the area that its subclass names, walks between them and looks about when there is no target;
 * subclasses change the area or where to look. Camping faces the most open side and now and then
 * sidesteps or glances aside until its time is up.
 */
#include "battle/bots/state_machine/handlers/PatrolHandlers.h"

#include "battle/bots/BattleAI.h"
#include "battle/bots/controllers/BotSampleUtility.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

namespace Vexil::Battle::AI::StateHandlers {

using namespace BattlePlayerAI::Utility;
using engine::Quat;
using engine::Random;
using engine::Time;
using engine::Vec3;

// ---- patrols

void BasePatrolStateHandler::OnEnter(RuntimeAIController&) {
  constexpr int TRIES = 4;
  // At zero the first turn starts without delay, and the first point reached is left at once;
  // later ones are stayed at.
  _timeToNextPoint = _timeToLookOut = 0;
  _turn.reset();
  // LookAround sets the direction itself, and looking along the path would work against it. OnExit
  // turns it on again.
  LookAlongPath(false);
  _patrolPoints.clear();
  const Area area = PatrolArea();
  for (int i = 0; i < TRIES; ++i) {
    // Draws may fail, so there can be fewer than four points or none. With none the bot stays
    // where it is.
    if (const std::optional<Vec3> point = BotSampleUtility::RandomPositionOnNavMesh(area.Centre, area.Radius)) {
      _patrolPoints.push_back(*point);
    }
  }
  GoToNextPoint();
}

void BasePatrolStateHandler::GoToNextPoint() {
  if (!_patrolPoints.empty()) {
    // The same point may be drawn twice running; the bot then just waits longer.
    Calculator().SetDestination(_patrolPoints[Random::Range(0, static_cast<int>(_patrolPoints.size()))]);
  }
}

void BasePatrolStateHandler::OnUpdate(RuntimeAIController&, float) {
  Calculator().TargetUpdate();
  if (!_patrolPoints.empty() && !Calculator().NavMeshAgent()->PathPending()) {
    _bot.UpdateSpeed();
    if (!Calculator().VisibleTarget() && !Calculator().AnyTarget()) {
      LookAround();
    }
    // The timer is read after the arrival test, so it runs down while the bot stands there and not
    // while it walks.
    if (HasArrived() && (_timeToNextPoint -= Time::Frame()) <= 0) {
      GoToNextPoint();
      _timeToNextPoint = Random::Range(3.0f, 8.0f);
    }
  }
  _bot.SendState();
}

// A turn lasts a second.
void BasePatrolStateHandler::LookAround() {
  if (_turn) {
    // Seconds serve as the share because a turn takes just one.
    _turn->Share += Time::Frame();
  } else if ((_timeToLookOut -= Time::Frame()) <= 0) {
    _turn = Turn{Calculator().OrbitalTransform().Angles().y, NextLookYaw(), 0};
    // This doesn't run down during the turn, so turns start about 1.4 to 2.5 seconds apart.
    _timeToLookOut = Random::Range(0.4f, 1.5f);
  }
  if (_turn && _turn->Share > 1) {
    _turn.reset();
  } else if (_turn) {
    const float yaw = engine::LerpAngle(_turn->FromYaw, _turn->ToYaw, _turn->Share);
    Calculator().SetDirection(Quat::FromAngles(0, yaw, 0) * Vec3::Forward());
  }
}

float BasePatrolStateHandler::NextLookYaw() const {
  return Random::Range(0.0f, 360.0f);
}

void BasePatrolStateHandler::OnExit(RuntimeAIController&) {
  LookAlongPath(true);
}

BasePatrolStateHandler::Area RoamHandler::PatrolArea() const {
  // Used in place of the bot's own progress, so that it roams far ahead whatever it has reached.
  constexpr std::uint8_t FAR_AHEAD = 80;
  constexpr float ROAM_RADIUS = 5;
  const Destination point =
      _bot.BattleAI().GetRandomWeightedPoint(BattlePlayerAI::BattlePlayerAIDestinationType::Simple, FAR_AHEAD, Team());
  return {point ? point->Position : Position(), ROAM_RADIUS};
}

BasePatrolStateHandler::Area CaptureHandler::PatrolArea() const {
  // Without a point the area shrinks to the spot where the bot stands.
  return _context.Point ? Area{_context.Point->Owner().Position(), _context.Point->Radius()} : Area{Position(), 0};
}

Vec3 BombBlowCampingHandle::BombPosition() const {
  const engine::Ref<engine::Object> bomb = _mode.Bomb().Transform();
  return bomb ? bomb->Position() : Position();
}

// Replaces the random yaw, so turns end towards the bomb. Height is ignored.
float CampBombHandler::NextLookYaw() const {
  return Quat::LookAlong(BombPosition() - Position()).Angles().y;
}

// ---- camping

void CampingHandler::OnEnter(RuntimeAIController& mind) {
  constexpr float TRACE_LENGTH = 3;
  _lookPoint = BotSampleUtility::GetFreestDirectionPoint4Sides(Calculator().Owner(), TRACE_LENGTH, Space::World);
  Face(_lookPoint);
  _bot.ResetSpeed();
  _sidestep.Next(Calculator().Owner());
  mind.SetBool("Camping", true);
}

void CampingHandler::OnUpdate(RuntimeAIController& mind, float time) {
  _bot.UpdateSpeed();
  Calculator().UpdateCalculator();
  Calculator().TargetUpdate();
  // With a target in sight it holds still and leaves the direction alone.
  if (!Calculator().VisibleTarget()) {
    Fidget();
  }
  _bot.SendState();
  if (time > _campingPeriod) {
    mind.SetBool("Camping", false);
  }
}

void CampingHandler::Fidget() {
  constexpr float STRAFE_PERIOD = 3;
  constexpr float ROTATION_PERIOD = 2;
  // One draw decides for this update: below 0.3 a sidestep, up to 0.4 a glance to one side, up to
  // 0.5 to the other, above that nothing.
  const float draw = Random::Value();
  if (draw < 0.3f) {
    _sidestep.NextAfter(STRAFE_PERIOD, Calculator().Owner());
    Calculator().SetDestination(_sidestep.Place());
  } else if (draw < 0.5f && Time::Now() > _lastRotationTime + ROTATION_PERIOD) {
    // Offset from the point chosen on entry, along the world's axis, so glances don't add up and
    // drift away from it.
    Face(_lookPoint + (draw < 0.4f ? -Vec3::Right() : Vec3::Right()));
  }
}

void CampingHandler::Face(const Vec3& place) {
  Calculator().SetDirection(place - Position());
  // Noted here so that the look on entry also holds off the first glance.
  _lastRotationTime = Time::Now();
}

}  // namespace Vexil::Battle::AI::StateHandlers
