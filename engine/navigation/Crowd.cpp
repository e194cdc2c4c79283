#include "engine/navigation/Crowd.h"

#include <DetourCommon.h>
#include <DetourLocalBoundary.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>
#include <DetourObstacleAvoidance.h>
#include <DetourPathCorridor.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"

namespace engine {

namespace {

constexpr int LONGEST = 256;
// How far an agent may stand from the mesh that it is put on.
constexpr Vec3 REACH(1, 2, 1);
// From here a link's start counts as reached, in metres.
constexpr float AT_LINK = 0.15f;
// Others farther away are no matter.
constexpr float SIGHT = 4;
// Seconds without getting on after which an agent squeezes through the others.
constexpr float PATIENCE = 1;

float FlatDistance(const Vec3& a, const Vec3& b) {
  return std::hypot(a.x - b.x, a.z - b.z);
}

Vec3 PlaceOf(const dtPathCorridor& way) {
  return {way.getPos()[0], way.getPos()[1], way.getPos()[2]};
}

struct Corners {
  static constexpr int MOST = 8;
  std::array<Vec3, MOST> Points;
  std::array<unsigned char, MOST> Flags{};
  std::array<dtPolyRef, MOST> Polygons{};
  int Count = 0;
};

Corners NextCorners(Walker& walker) {
  Corners next;
  next.Count = walker.Way->findCorners(&next.Points.front().x, next.Flags.data(), next.Polygons.data(), Corners::MOST,
                                       &walker.On->Query(), &walker.On->Filter());
  return next;
}

bool IsLink(const Corners& corners, int i) {
  return (corners.Flags[static_cast<std::size_t>(i)] & DT_STRAIGHTPATH_OFFMESH_CONNECTION) != 0;
}

const FrameHook steps(Frame::Stage::Input, [] { Crowd::Shared().Step(Time::Frame()); });

}  // namespace

Walker::Walker() : Way(std::make_unique<dtPathCorridor>()), Edges(std::make_unique<dtLocalBoundary>()) {
  Way->init(LONGEST);
}
Walker::~Walker() = default;

Crowd& Crowd::Shared() {
  // Never freed: agents may end after everything else.
  static Crowd* crowd = std::unique_ptr<Crowd>(new Crowd).release();
  return *crowd;
}

Crowd::Crowd() : _avoidance(std::make_unique<dtObstacleAvoidanceQuery>()) {
  _avoidance->init(8, 8);
}

bool Crowd::Put(Agent& agent, const Vec3& place) {
  Walker& walker = *agent._walker;
  walker.On = Ground::Active();
  walker.HasPath = false;
  walker.Pending = false;
  walker.OnLink = false;
  walker.Velocity = {};
  walker.Edges->reset();
  Vec3 point;
  const unsigned polygon = walker.On == nullptr ? 0 : walker.On->Nearest(place, REACH, point);
  if (polygon == 0) {
    walker.On = nullptr;
    return false;
  }
  walker.Way->reset(polygon, &point.x);
  walker.Place = point;
  return true;
}

bool Crowd::FindWay(Agent& agent) {
  Walker& walker = *agent._walker;
  walker.Pending = false;
  Vec3 goal;
  const unsigned last = walker.On->Nearest(walker.Goal, REACH, goal);
  if (last == 0) {
    Log::Warning("[Agent] The destination of " + agent.Name() + " lies off the navigation mesh", &agent);
    return false;
  }
  std::array<dtPolyRef, LONGEST> polygons;
  int count = 0;
  walker.On->Query().findPath(walker.Way->getFirstPoly(), last, &walker.Place.x, &goal.x, &walker.On->Filter(),
                              polygons.data(), &count, LONGEST);
  if (count == 0) {
    return false;
  }
  const dtPolyRef end = polygons[static_cast<std::size_t>(count - 1)];
  if (end != last) {
    const Vec3 wanted = goal;
    walker.On->Query().closestPointOnPoly(end, &wanted.x, &goal.x, nullptr);
  }
  walker.Way->setCorridor(&goal.x, polygons.data(), count);
  walker.HasPath = true;
  return true;
}

void Crowd::Follow(Agent& agent, const NavigationPath& path) {
  Walker& walker = *agent._walker;
  walker.Goal = path.Corners().back();
  // Mostly it was looked for from the agent's own place.
  const auto& polygons = path._polygons;
  const auto own = std::ranges::find(polygons, walker.Way->getFirstPoly());
  if (own == polygons.end() || polygons.end() - own > LONGEST) {
    FindWay(agent);
    return;
  }
  walker.Way->setCorridor(&walker.Goal.x, &*own, static_cast<int>(polygons.end() - own));
  walker.HasPath = true;
}

float Crowd::Remaining(const Agent& agent) {
  const Walker& walker = *agent._walker;
  if (walker.On == nullptr || !walker.HasPath) {
    return 0;
  }
  std::array<Vec3, LONGEST> corners;
  int count = 0;
  walker.On->Query().findStraightPath(&walker.Place.x, walker.Way->getTarget(), walker.Way->getPath(),
                                      walker.Way->getPathCount(), &corners.front().x, nullptr, nullptr, &count,
                                      LONGEST);
  float length = walker.OnLink ? Distance(agent.Owner().Position(), walker.Link.End) : 0;
  for (std::size_t i = 1; i < static_cast<std::size_t>(count); ++i) {
    length += Distance(corners[i - 1], corners[i]);
  }
  return length;
}

void Crowd::Write(Agent& agent) {
  Walker& walker = *agent._walker;
  agent.Owner().SetPosition(walker.Place + Vec3::Up() * agent._baseOffset);
  walker.Written = agent.Owner().Position();
}

void Crowd::LeaveLink(Agent& agent) {
  Walker& walker = *agent._walker;
  walker.OnLink = false;
  walker.Place = PlaceOf(*walker.Way);
  Write(agent);
  if (walker.Pending) {
    FindWay(agent);
  }
}

// ---- one frame

// The velocity that takes it along its path, without others. Ends at a corner are cut by nobody: the pace is walked
// around them.
void Crowd::Aim(Agent& agent, float seconds) {
  Walker& walker = *agent._walker;
  walker.Wanted = {};
  if (!walker.HasPath) {
    return;
  }
  const Corners corners = NextCorners(walker);
  if (corners.Count == 0) {
    return;
  }
  if (IsLink(corners, 0) && FlatDistance(walker.Place, corners.Points[0]) < std::max(AT_LINK, agent._speed * seconds)) {
    std::array<dtPolyRef, 2> ends{};
    const dtPolyRef link = corners.Polygons[0];
    if (walker.Way->moveOverOffmeshConnection(link, ends.data(), &walker.Link.Start.x, &walker.Link.End.x,
                                              &walker.On->Query())) {
      const dtOffMeshConnection* found = walker.On->Mesh().getOffMeshConnectionByRef(link);
      walker.Link.Type = found == nullptr ? LinkType::Manual : static_cast<LinkType>(found->userId);
      walker.OnLink = true;
      walker.LinkIsNew = true;
      walker.Edges->reset();
      return;
    }
  }
  Vec3 ahead = walker.Place;
  float left = agent._speed * seconds;
  for (int i = 0; i < corners.Count && left > 0; ++i) {
    const Vec3& corner = corners.Points[static_cast<std::size_t>(i)];
    const float way = FlatDistance(ahead, corner);
    ahead = way > left ? ahead + (corner - ahead) * (left / way) : corner;
    left -= way;
    if (IsLink(corners, i)) {
      break;
    }
  }
  walker.Wanted = (ahead - walker.Place) / seconds;
  walker.Wanted.y = 0;
}

void Crowd::Avoid(Agent& agent, float seconds) {
  Walker& walker = *agent._walker;
  const Vec3 before = walker.Velocity;
  walker.Velocity = walker.Wanted;
  const float pace = walker.Wanted.Length();
  if (pace < 0.01f) {
    walker.Held = 0;
    return;
  }
  // Who was held up long enough minds nobody for as long again.
  if (walker.Held > PATIENCE) {
    walker.Held = walker.Held > 2 * PATIENCE ? 0 : walker.Held + seconds;
    return;
  }
  _avoidance->reset();
  for (const Agent* other : _agents) {
    const Walker& near = *other->_walker;
    if (other != &agent && near.On == walker.On && !near.OnLink && FlatDistance(near.Place, walker.Place) < SIGHT &&
        std::abs(near.Place.y - walker.Place.y) < agent._height) {
      _avoidance->addCircle(&near.Place.x, other->_radius, &near.Velocity.x, &near.Wanted.x);
    }
  }
  if (_avoidance->getObstacleCircleCount() == 0) {
    walker.Held = 0;
    return;
  }
  if (FlatDistance({walker.Edges->getCenter()[0], 0, walker.Edges->getCenter()[2]}, walker.Place) > SIGHT / 4 ||
      !walker.Edges->isValid(&walker.On->Query(), &walker.On->Filter())) {
    walker.Edges->update(walker.Way->getFirstPoly(), &walker.Place.x, SIGHT / 2, &walker.On->Query(),
                         &walker.On->Filter());
  }
  for (int i = 0; i < walker.Edges->getSegmentCount(); ++i) {
    const float* edge = walker.Edges->getSegment(i);
    if (dtTriArea2D(&walker.Place.x, edge, edge + 3) >= 0) {
      _avoidance->addSegment(edge, edge + 3);
    }
  }
  const dtObstacleAvoidanceParams weights{0.5f, 2.0f, 0.75f, 0.75f, 2.5f, 1.5f, 33, 7, 2, 3};
  Vec3 chosen;
  _avoidance->sampleVelocityAdaptive(&walker.Place.x, agent._radius, agent._speed, &before.x, &walker.Wanted.x,
                                     &chosen.x, &weights);
  walker.Velocity = chosen;
  const bool goesOn = Dot(chosen, walker.Wanted) > 0.3f * pace * pace;
  walker.Held = goesOn ? 0 : walker.Held + seconds;
}

void Crowd::Advance(Agent& agent, float seconds) {
  Walker& walker = *agent._walker;
  if (walker.Velocity.SquaredLength() > 0) {
    const Vec3 next = walker.Place + walker.Velocity * seconds;
    walker.Way->movePosition(&next.x, &walker.On->Query(), &walker.On->Filter());
    walker.Place = PlaceOf(*walker.Way);
  }
}

void Crowd::Cross(Agent& agent, float seconds) {
  Walker& walker = *agent._walker;
  // The game may take over before the agent goes on by itself.
  if (std::exchange(walker.LinkIsNew, false) || !agent._autoTraverse) {
    return;
  }
  const Vec3 end = walker.Link.End + Vec3::Up() * agent._baseOffset;
  Object& owner = agent.Owner();
  owner.SetPosition(MoveTowards(owner.Position(), end, agent._speed * seconds));
  if (owner.Position() == end) {
    LeaveLink(agent);
  }
}

void Crowd::Turn(Agent& agent, float seconds) {
  const Vec3 way(agent._walker->Velocity.x, 0, agent._walker->Velocity.z);
  Object& owner = agent.Owner();
  Quat goal = owner.Rotation();
  if (agent._updateRotation && way.SquaredLength() > 0.01f) {
    goal = TurnTowards(Quat::LookAlong({owner.Forward().x, 0, owner.Forward().z}), Quat::LookAlong(way),
                       agent._angularSpeed * seconds);
  } else if (!agent._updateUpAxis) {
    return;
  }
  if (agent._updateUpAxis) {
    const Hit below = Physics::Raycast(agent._walker->Place + Vec3::Up(), -Vec3::Up(), 2, 1);
    const Vec3 up = below && below.Normal.y > 0.5f ? below.Normal : Vec3::Up();
    const Vec3 forward = goal * Vec3::Forward();
    goal = Quat::LookAlong(forward - up * Dot(forward, up), up);
  }
  owner.SetRotation(goal);
}

void Crowd::PushApart() {
  for (std::size_t i = 0; i < _agents.size(); ++i) {
    for (std::size_t j = i + 1; j < _agents.size(); ++j) {
      Walker& a = *_agents[i]->_walker;
      Walker& b = *_agents[j]->_walker;
      if (a.On == nullptr || a.On != b.On || a.OnLink || b.OnLink || std::abs(a.Place.y - b.Place.y) > 1) {
        continue;
      }
      const float apart = FlatDistance(a.Place, b.Place);
      const float overlap = _agents[i]->_radius + _agents[j]->_radius - apart;
      if (overlap <= 0) {
        continue;
      }
      // Two on one spot leave it to different sides.
      const Vec3 way = apart < 1e-3f ? Vec3(1, 0, 0) : Vec3(a.Place.x - b.Place.x, 0, a.Place.z - b.Place.z) / apart;
      for (const auto& [walker, side] : {std::pair(&a, 0.25f), std::pair(&b, -0.25f)}) {
        const Vec3 next = walker->Place + way * (overlap * side);
        walker->Way->movePosition(&next.x, &walker->On->Query(), &walker->On->Filter());
        walker->Place = PlaceOf(*walker->Way);
      }
    }
  }
}

void Crowd::Step(float seconds) {
  if (_agents.empty() || seconds <= 0) {
    return;
  }
  const std::shared_ptr<Ground> ground = Ground::Active();
  for (Agent* agent : _agents) {
    Walker& walker = *agent->_walker;
    const Vec3 place = agent->Owner().Position();
    const Vec3 feet = place - Vec3::Up() * agent->_baseOffset;
    if (walker.On != ground) {
      Put(*agent, feet);
    } else if (walker.On != nullptr && !walker.OnLink && !(place == walker.Written)) {
      // The game has moved it. A little way it keeps its path, else it looks for another one.
      walker.Way->movePosition(&feet.x, &walker.On->Query(), &walker.On->Filter());
      walker.Place = PlaceOf(*walker.Way);
      if (FlatDistance(walker.Place, feet) > 0.1f || std::abs(walker.Place.y - feet.y) > REACH.y) {
        const bool hadPath = walker.HasPath;
        if (Put(*agent, feet) && hadPath && agent->_autoRepath) {
          FindWay(*agent);
        }
      }
    }
    if (walker.On != nullptr && !walker.OnLink) {
      Aim(*agent, seconds);
    }
  }
  for (Agent* agent : _agents) {
    Walker& walker = *agent->_walker;
    if (walker.OnLink) {
      Cross(*agent, seconds);
    } else if (walker.On != nullptr) {
      Avoid(*agent, seconds);
    }
  }
  for (Agent* agent : _agents) {
    if (agent->_walker->On != nullptr && !agent->_walker->OnLink) {
      Advance(*agent, seconds);
    }
  }
  PushApart();
  for (Agent* agent : _agents) {
    if (agent->_walker->On != nullptr && !agent->_walker->OnLink) {
      Write(*agent);
      Turn(*agent, seconds);
    }
  }
}

}  // namespace engine
