#include "engine/navigation/Agent.h"

#include <DetourPathCorridor.h>

#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/navigation/Crowd.h"

namespace engine {

REGISTER(Agent)

Agent::Agent() : _walker(std::make_unique<Walker>()) {}
Agent::~Agent() {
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
  _walker = std::make_unique<Walker>();
  Component::OnDisabled();
}

bool Agent::IsOnMesh() const {
  return _walker->On != nullptr;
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
  _walker->Goal = destination;
  if (_walker->OnLink) {
    _walker->Pending = true;
    return true;
  }
  return Crowd::FindWay(*this);
}

Vec3 Agent::Destination() const {
  return _walker->HasPath || _walker->Pending ? _walker->Goal : Owner().Position();
}

bool Agent::SetPath(const NavigationPath& path) {
  if (!IsOnMesh() || path.Status() == PathStatus::Invalid || _walker->OnLink) {
    return false;
  }
  Crowd::Follow(*this, path);
  return _walker->HasPath;
}

void Agent::ClearPath() {
  if (!IsOnMesh()) {
    Log::Warning("[Agent] " + Name() + " has no path to clear: it stands off the navigation mesh", this);
    return;
  }
  _walker->HasPath = false;
  _walker->Pending = false;
  _walker->Velocity = {};
}

bool Agent::HasPath() const {
  return _walker->HasPath;
}
bool Agent::PathPending() const {
  return _walker->Pending;
}
float Agent::RemainingDistance() const {
  return Crowd::Remaining(*this);
}
Vec3 Agent::Velocity() const {
  return _walker->Velocity;
}

bool Agent::OnLink() const {
  return _walker->OnLink;
}
engine::LinkData Agent::LinkData() const {
  return _walker->Link;
}

void Agent::CompleteLink() {
  if (!_walker->OnLink) {
    Log::Warning("[Agent] " + Name() + " is on no link that it could complete", this);
    return;
  }
  Crowd::LeaveLink(*this);
}

}  // namespace engine
