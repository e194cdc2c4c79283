/*
 * The game's side of mesh walking: calls on one agent check and change its AgentState, and Crowd
 * does the searching and moving. Enabling adds the agent to the shared crowd and puts it on the
 * mesh; disabling removes it and starts a fresh state. Being on the mesh means that the state's On
 * is set, which must hold before a path is sought.
 */
#include "engine/navigation/Agent.h"

#include <DetourPathCorridor.h>

#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/navigation/Crowd.h"

namespace engine {

REGISTER(Agent)

Agent::Agent() : _state(std::make_unique<AgentState>()) {}
Agent::~Agent() {
  // The crowd steps through plain pointers, so a destroyed agent must not stay listed.
  Crowd::Shared().Remove(*this);
}

void Agent::OnEnabled() {
  Component::OnEnabled();
  Crowd::Shared().Add(*this);
  if (Crowd::Put(*this, Owner().Position() - Vec3::Up() * _baseOffset)) {
    Crowd::Write(*this);
  }
}

void Agent::OnDisabled() {
  Crowd::Shared().Remove(*this);
  _state = std::make_unique<AgentState>();
  Component::OnDisabled();
}

bool Agent::IsOnMesh() const {
  return _state->On != nullptr;
}

bool Agent::Warp(const Vec3& position) {
  if (ActiveAndEnabled() && Crowd::Put(*this, position)) {
    Crowd::Write(*this);
    return true;
  }
  Owner().SetPosition(position);
  return false;
}

bool Agent::SetDestination(const Vec3& destination) {
  if (!IsOnMesh()) {
    Log::Warning("[Agent] " + Name() + " can't go anywhere: it stands off the navigation mesh", this);
    return false;
  }
  _state->Goal = destination;
  // The corridor already begins beyond the link while the object is still crossing, so the goal is
  // stored and LeaveLink looks for the path.
  if (_state->OnLink) {
    _state->Pending = true;
    return true;
  }
  return Crowd::FindPath(*this);
}

Vec3 Agent::Destination() const {
  return _state->HasPath || _state->Pending ? _state->Goal : Owner().Position();
}

bool Agent::SetPath(const NavigationPath& path) {
  if (!IsOnMesh() || path.Status() == PathStatus::Invalid || _state->OnLink) {
    return false;
  }
  Crowd::Follow(*this, path);
  return _state->HasPath;
}

void Agent::ClearPath() {
  if (!IsOnMesh()) {
    Log::Warning("[Agent] " + Name() + " has no path to clear: it stands off the navigation mesh", this);
    return;
  }
  // A crossing under way is not broken off: OnLink stays set, but no new path is sought at its
  // end.
  _state->HasPath = false;
  _state->Pending = false;
  _state->Velocity = {};
}

bool Agent::HasPath() const {
  return _state->HasPath;
}
bool Agent::PathPending() const {
  return _state->Pending;
}
float Agent::RemainingDistance() const {
  return Crowd::Remaining(*this);
}
Vec3 Agent::Velocity() const {
  return _state->Velocity;
}

bool Agent::OnLink() const {
  return _state->OnLink;
}
engine::LinkData Agent::LinkData() const {
  return _state->Link;
}

void Agent::CompleteLink() {
  if (!_state->OnLink) {
    Log::Warning("[Agent] " + Name() + " is on no link that it could complete", this);
    return;
  }
  Crowd::LeaveLink(*this);
}

}  // namespace engine
