#pragma once

#include <memory>
#include <vector>

#include "engine/navigation/Agent.h"
#include "engine/navigation/Ground.h"

class dtLocalBoundary;
class dtObstacleAvoidanceQuery;
class dtPathCorridor;

namespace engine {

// Where an agent is and wants to go.
struct AgentState {
  AgentState();
  ~AgentState();

  std::shared_ptr<Ground> On;  // none while it stands on no mesh
  std::unique_ptr<dtPathCorridor> Corridor;
  std::unique_ptr<dtLocalBoundary> Edges;
  Vec3 Place;    // on the ground
  Vec3 Written;  // where the object was put last; elsewhere the game has moved it
  Vec3 Velocity;
  Vec3 Wanted;
  Vec3 Goal;
  bool HasPath = false;
  bool Pending = false;  // the path is looked for on the far side of the link

  bool OnLink = false;
  bool LinkIsNew = false;  // reached in this frame
  LinkData Link;

  float Held = 0;        // for how long others have kept it from going on, in seconds
  bool Crowded = false;  // others have pushed it aside in the last frame
};

// Steps all agents: each along its path, around the others. The library's own crowd is not used, since it finds paths
// only frames later and crosses links by itself, where the game needs a path at once and jumps on its own.
class Crowd {
 public:
  static Crowd& Shared();

  void Add(Agent& agent) { _agents.push_back(&agent); }
  void Remove(Agent& agent) { std::erase(_agents, &agent); }
  void Step(float seconds);

  // Puts the agent on the mesh near a place; false when there is none.
  static bool Put(Agent& agent, const Vec3& place);
  static bool FindPath(Agent& agent);
  static void Follow(Agent& agent, const NavigationPath& path);
  // Along the path to its end.
  static float Remaining(const Agent& agent);
  static void Write(Agent& agent);
  static void LeaveLink(Agent& agent);

 private:
  Crowd();
  void Aim(Agent& agent, float seconds);
  void Avoid(Agent& agent, float seconds);
  void Advance(Agent& agent, float seconds);
  void Cross(Agent& agent, float seconds);
  void Turn(Agent& agent, float seconds);
  void PushApart();

  std::vector<Agent*> _agents;
  std::unique_ptr<dtObstacleAvoidanceQuery> _avoidance;
};

}  // namespace engine
