/*
 * Moves the agents once a frame, when the hook runs Step in the Navigate stage. Step works in
 * passes over the whole list: match each agent with its mesh and object and aim it, choose
 * velocities around the others, advance, push overlapping agents apart, then write positions and
 * turn the objects. An agent's AgentState carries Wanted, Velocity and Place from pass to pass,
 * and its Detour corridor holds the path and keeps Place on the mesh. Agents on a link leave this
 * course until LeaveLink puts them back.
 */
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

// The capacity of the corridor and the size of the path and corner buffers, which have to agree.
constexpr int LONGEST = 256;
// How far an agent may stand from the mesh that it is put on.
constexpr Vec3 REACH(1, 2, 1);
// From here a link's start counts as reached, in metres.
constexpr float AT_LINK = 0.15f;
// Others farther away are no matter.
constexpr float SIGHT = 4;
// Seconds without getting on after which an agent squeezes through the others.
constexpr float PATIENCE = 1;

// Heights are left out here; callers compare them separately where they matter.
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

Corners NextCorners(AgentState& state) {
  Corners next;
  // Detour writes packed triples of floats, so this relies on Vec3 being just x, y and z in a row.
  next.Count = state.Corridor->findCorners(&next.Points.front().x, next.Flags.data(), next.Polygons.data(),
                                           Corners::MOST, &state.On->Query(), &state.On->Filter());
  return next;
}

bool IsLink(const Corners& corners, int i) {
  return (corners.Flags[static_cast<std::size_t>(i)] & DT_STRAIGHTPATH_OFFMESH_CONNECTION) != 0;
}

const FrameHook steps(Frame::Stage::Navigate, [] { Crowd::Shared().Step(Time::Frame()); });

}  // namespace

AgentState::AgentState() : Corridor(std::make_unique<dtPathCorridor>()), Edges(std::make_unique<dtLocalBoundary>()) {
  Corridor->init(LONGEST);
}
AgentState::~AgentState() = default;

Crowd& Crowd::Shared() {
  // Never freed: agents may end after everything else.
  static Crowd* crowd = std::unique_ptr<Crowd>(new Crowd).release();
  return *crowd;
}

Crowd::Crowd() : _avoidance(std::make_unique<dtObstacleAvoidanceQuery>()) {
  // Room for 8 circles and 8 wall segments. Detour ignores further ones, so in a dense crowd the
  // first in list order count.
  _avoidance->init(8, 8);
}

bool Crowd::Put(Agent& agent, const Vec3& place) {
  AgentState& state = *agent._state;
  state.On = Ground::Active();
  // Everything about the old path is dropped before the search, so a failure leaves a clean
  // off-mesh state. Goal is kept: Step can call FindPath afterwards to go on to the same place.
  state.HasPath = false;
  state.Pending = false;
  state.OnLink = false;
  state.Velocity = {};
  state.Edges->reset();
  Vec3 point;
  const unsigned polygon = state.On == nullptr ? 0 : state.On->Nearest(place, REACH, point);
  if (polygon == 0) {
    state.On = nullptr;
    return false;
  }
  state.Corridor->reset(polygon, &point.x);
  state.Place = point;
  return true;
}

bool Crowd::FindPath(Agent& agent) {
  AgentState& state = *agent._state;
  state.Pending = false;
  Vec3 goal;
  // The search runs to the nearest point on the mesh, while Goal keeps the place that was asked
  // for. The early returns below leave HasPath and the corridor as they were.
  const unsigned last = state.On->Nearest(state.Goal, REACH, goal);
  if (last == 0) {
    Log::Warning("[Agent] The destination of " + agent.Name() + " lies off the navigation mesh", &agent);
    return false;
  }
  std::array<dtPolyRef, LONGEST> polygons;
  const int count = state.On->FindPath(state.Corridor->getFirstPoly(), state.Place, last, goal, polygons);
  if (count == 0) {
    return false;
  }
  state.Corridor->setCorridor(&goal.x, polygons.data(), count);
  state.HasPath = true;
  return true;
}

void Crowd::Follow(Agent& agent, const NavigationPath& path) {
  AgentState& state = *agent._state;
  state.Goal = path.Corners().back();
  // Mostly it was looked for from the agent's own place.
  const auto& polygons = path._polygons;
  // A corridor has to begin with the polygon the agent stands on. With polygons 5, 9, 12 and the
  // agent on 9, it gets 9, 12; if its own is not among them, a new search is made to the same
  // goal.
  const auto own = std::ranges::find(polygons, state.Corridor->getFirstPoly());
  if (own == polygons.end() || polygons.end() - own > LONGEST) {
    FindPath(agent);
    return;
  }
  state.Corridor->setCorridor(&state.Goal.x, &*own, static_cast<int>(polygons.end() - own));
  state.HasPath = true;
}

float Crowd::Remaining(const Agent& agent) {
  const AgentState& state = *agent._state;
  if (state.On == nullptr || !state.HasPath) {
    return 0;
  }
  std::array<Vec3, LONGEST> corners;
  int count = 0;
  state.On->Query().findStraightPath(&state.Place.x, state.Corridor->getTarget(), state.Corridor->getPath(),
                                     state.Corridor->getPathCount(), &corners.front().x, nullptr, nullptr, &count,
                                     LONGEST);
  // On a link the corridor already starts beyond it, so the rest of the crossing is added,
  // measured from the object.
  float length = state.OnLink ? Distance(agent.Owner().Position(), state.Link.End) : 0;
  for (std::size_t i = 1; i < static_cast<std::size_t>(count); ++i) {
    length += Distance(corners[i - 1], corners[i]);
  }
  return length;
}

void Crowd::Write(Agent& agent) {
  AgentState& state = *agent._state;
  agent.Owner().SetPosition(state.Place + Vec3::Up() * agent._baseOffset);
  // Read back from the object, because Step compares the two to notice a move by the game;
  // rounding in between must not look like one.
  state.Written = agent.Owner().Position();
}

void Crowd::LeaveLink(Agent& agent) {
  AgentState& state = *agent._state;
  state.OnLink = false;
  // The corridor has been at the far side since Aim entered the link. Place must follow before
  // FindPath, which starts from it.
  state.Place = PlaceOf(*state.Corridor);
  Write(agent);
  if (state.Pending) {
    FindPath(agent);
  }
}

// ---- one frame

// The velocity that takes it along its path, without others. Ends at a corner are cut by nobody: the pace is walked
// around them.
void Crowd::Aim(Agent& agent, float seconds) {
  AgentState& state = *agent._state;
  state.Wanted = {};
  if (!state.HasPath) {
    return;
  }
  const Corners corners = NextCorners(state);
  if (corners.Count == 0) {
    return;
  }
  // Where several press towards a link's start, none of them would ever stand on it.
  const float reach = std::max(state.Crowded ? 1.5f * agent._radius : AT_LINK, agent._speed * seconds);
  // The reach is at least one frame's walk, so a fast agent doesn't step past the start: speed 3.5
  // at 0.1 s gives 0.35 m instead of 0.15.
  if (IsLink(corners, 0) && FlatDistance(state.Place, corners.Points[0]) < reach) {
    std::array<dtPolyRef, 2> ends{};
    const dtPolyRef link = corners.Polygons[0];
    // On success this moves the corridor past the link and fills in both ends in the direction of
    // travel. Wanted stays zero.
    if (state.Corridor->moveOverOffmeshConnection(link, ends.data(), &state.Link.Start.x, &state.Link.End.x,
                                                  &state.On->Query())) {
      const dtOffMeshConnection* found = state.On->Mesh().getOffMeshConnectionByRef(link);
      state.Link.Type = found == nullptr ? LinkType::Manual : static_cast<LinkType>(found->userId);
      state.OnLink = true;
      // Cross, later in the same Step, only clears this, which gives the game until the next Step
      // to take over.
      state.LinkIsNew = true;
      state.Edges->reset();
      return;
    }
  }
  Vec3 ahead = state.Place;
  // The length of path to walk this frame. With 0.35 m to go and a corner 0.1 m ahead, the other
  // 0.25 m lead towards the next corner.
  float left = agent._speed * seconds;
  for (int i = 0; i < corners.Count && left > 0; ++i) {
    const Vec3& corner = corners.Points[static_cast<std::size_t>(i)];
    const float way = FlatDistance(ahead, corner);
    ahead = way > left ? ahead + (corner - ahead) * (left / way) : corner;
    left -= way;
    // Beyond a link's start there is no mesh to walk on, so the aim ends there.
    if (IsLink(corners, i)) {
      break;
    }
  }
  // The straight line to the point reached. Close to the goal it is shorter than full speed, so
  // the agent doesn't overshoot. Step has ruled out a time of 0.
  state.Wanted = (ahead - state.Place) / seconds;
  state.Wanted.y = 0;
}

void Crowd::Avoid(Agent& agent, float seconds) {
  AgentState& state = *agent._state;
  const Vec3 before = state.Velocity;
  state.Velocity = state.Wanted;
  const float pace = state.Wanted.Length();
  if (pace < 0.01f) {
    state.Held = 0;
    return;
  }
  // Who was held up long enough minds nobody for as long again.
  if (state.Held > PATIENCE) {
    // Held runs on from 1 to 2 seconds while Wanted is walked unchanged, then drops to 0 and
    // avoidance resumes.
    state.Held = state.Held > 2 * PATIENCE ? 0 : state.Held + seconds;
    return;
  }
  // The query is shared by the agents and still holds the obstacles of the one before.
  _avoidance->reset();
  for (const Agent* other : _agents) {
    const AgentState& near = *other->_state;
    // The height test keeps agents on another floor from counting as obstacles.
    if (other != &agent && near.On == state.On && !near.OnLink && FlatDistance(near.Place, state.Place) < SIGHT &&
        std::abs(near.Place.y - state.Place.y) < agent._height) {
      // Agents earlier in the list already have this frame's Velocity, later ones still the last
      // one; Wanted is new for those walking the mesh.
      _avoidance->addCircle(&near.Place.x, other->_radius, &near.Velocity.x, &near.Wanted.x);
    }
  }
  if (_avoidance->getObstacleCircleCount() == 0) {
    state.Held = 0;
    return;
  }
  // The walls nearby are gathered again only after a move of more than 1 m or when their polygons
  // are no longer valid.
  if (FlatDistance({state.Edges->getCenter()[0], 0, state.Edges->getCenter()[2]}, state.Place) > SIGHT / 4 ||
      !state.Edges->isValid(&state.On->Query(), &state.On->Filter())) {
    state.Edges->update(state.Corridor->getFirstPoly(), &state.Place.x, SIGHT / 2, &state.On->Query(),
                        &state.On->Filter());
  }
  for (int i = 0; i < state.Edges->getSegmentCount(); ++i) {
    const float* edge = state.Edges->getSegment(i);
    // Edges seen from behind are left out, as they don't bar the way.
    if (dtTriArea2D(&state.Place.x, edge, edge + 3) >= 0) {
      _avoidance->addSegment(edge, edge + 3);
    }
  }
  // Filled by position: velocity bias, weights for wanted velocity, present velocity, side and
  // time to impact, the horizon in seconds, then the sampling pattern.
  const dtObstacleAvoidanceParams weights{0.5f, 2.0f, 0.75f, 0.75f, 2.5f, 1.5f, 33, 7, 2, 3};
  Vec3 chosen;
  _avoidance->sampleVelocityAdaptive(&state.Place.x, agent._radius, agent._speed, &before.x, &state.Wanted.x, &chosen.x,
                                     &weights);
  state.Velocity = chosen;
  // Getting on means more than 30 percent of the wanted pace in the wanted direction, so at 3.5
  // m/s over 1.05.
  const bool goesOn = Dot(chosen, state.Wanted) > 0.3f * pace * pace;
  state.Held = goesOn ? 0 : state.Held + seconds;
}

void Crowd::Advance(Agent& agent, float seconds) {
  AgentState& state = *agent._state;
  if (state.Velocity.SquaredLength() > 0) {
    const Vec3 next = state.Place + state.Velocity * seconds;
    // The corridor slides along the mesh border and may stop short of the asked point, so Place is
    // read back from it.
    state.Corridor->movePosition(&next.x, &state.On->Query(), &state.On->Filter());
    state.Place = PlaceOf(*state.Corridor);
  }
}

void Crowd::Cross(Agent& agent, float seconds) {
  AgentState& state = *agent._state;
  // The game may take over before the agent goes on by itself.
  if (std::exchange(state.LinkIsNew, false) || !agent._autoTraverse) {
    return;
  }
  const Vec3 end = state.Link.End + Vec3::Up() * agent._baseOffset;
  Object& owner = agent.Owner();
  // The object alone moves; Place stays at the near side until LeaveLink.
  owner.SetPosition(MoveTowards(owner.Position(), end, agent._speed * seconds));
  if (owner.Position() == end) {
    LeaveLink(agent);
  }
}

void Crowd::Turn(Agent& agent, float seconds) {
  const Vec3 way(agent._state->Velocity.x, 0, agent._state->Velocity.z);
  Object& owner = agent.Owner();
  Quat goal = owner.Rotation();
  // Below 0.1 m/s the heading is kept, as so slow a velocity gives no steady direction.
  if (agent._updateRotation && way.SquaredLength() > 0.01f) {
    // Turning starts from the level heading, so last frame's lean doesn't use up part of the
    // angle. At 120 degrees per second and 0.1 s it turns 12 at most.
    goal = TurnTowards(Quat::LookAlong({owner.Forward().x, 0, owner.Forward().z}), Quat::LookAlong(way),
                       agent._angularSpeed * seconds);
  } else if (!agent._updateUpAxis) {
    return;
  }
  if (agent._updateUpAxis) {
    const Hit below = Physics::Raycast(agent._state->Place + Vec3::Up(), -Vec3::Up(), 2, 1);
    // Ground steeper than 60 degrees, or none within the ray, leaves the agent upright.
    const Vec3 up = below && below.Normal.y > 0.5f ? below.Normal : Vec3::Up();
    const Vec3 forward = goal * Vec3::Forward();
    // Taking out the part along the normal lays the heading into the slope.
    goal = Quat::LookAlong(forward - up * Dot(forward, up), up);
  }
  owner.SetRotation(goal);
}

void Crowd::PushApart() {
  for (Agent* agent : _agents) {
    // Cleared before the pairs are tested, since the marks set below are read by Aim in the next
    // Step.
    agent->_state->Crowded = false;
  }
  for (std::size_t i = 0; i < _agents.size(); ++i) {
    for (std::size_t j = i + 1; j < _agents.size(); ++j) {
      AgentState& a = *_agents[i]->_state;
      AgentState& b = *_agents[j]->_state;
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
      // Each moves a quarter of the overlap: radii of 0.5 at 0.8 m apart overlap by 0.2, so both
      // give way 0.05 and the rest is left to later frames.
      for (const auto& [state, side] : {std::pair(&a, 0.25f), std::pair(&b, -0.25f)}) {
        state->Crowded = true;
        const Vec3 next = state->Place + way * (overlap * side);
        state->Corridor->movePosition(&next.x, &state->On->Query(), &state->On->Filter());
        state->Place = PlaceOf(*state->Corridor);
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
    AgentState& state = *agent->_state;
    const Vec3 place = agent->Owner().Position();
    const Vec3 feet = place - Vec3::Up() * agent->_baseOffset;
    // An agent off the mesh has no On, so while a mesh is active it is tried again in each Step.
    // After a change of mesh the old path is gone.
    if (state.On != ground) {
      Put(*agent, feet);
    } else if (state.On != nullptr && !state.OnLink && !(place == state.Written)) {
      // The game has moved it. A little way it keeps its path, else it looks for another one.
      state.Corridor->movePosition(&feet.x, &state.On->Query(), &state.On->Filter());
      state.Place = PlaceOf(*state.Corridor);
      // If the corridor couldn't follow to the feet, the object was taken elsewhere and has to be
      // placed afresh.
      if (FlatDistance(state.Place, feet) > 0.1f || std::abs(state.Place.y - feet.y) > REACH.y) {
        // Saved first because Put clears it.
        const bool hadPath = state.HasPath;
        if (Put(*agent, feet) && hadPath && agent->_autoRepath) {
          FindPath(*agent);
        }
      }
    }
    if (state.On != nullptr && !state.OnLink) {
      Aim(*agent, seconds);
    }
  }
  for (Agent* agent : _agents) {
    AgentState& state = *agent->_state;
    if (state.OnLink) {
      Cross(*agent, seconds);
    } else if (state.On != nullptr) {
      Avoid(*agent, seconds);
    }
  }
  // A pass of its own, so that Avoid has seen the others where they stood at the start of the
  // frame.
  for (Agent* agent : _agents) {
    if (agent->_state->On != nullptr && !agent->_state->OnLink) {
      Advance(*agent, seconds);
    }
  }
  // Comes before Write, so the objects show the places after the push.
  PushApart();
  for (Agent* agent : _agents) {
    if (agent->_state->On != nullptr && !agent->_state->OnLink) {
      Write(*agent);
      Turn(*agent, seconds);
    }
  }
}

}  // namespace engine
