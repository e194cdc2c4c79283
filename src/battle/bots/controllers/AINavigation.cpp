/*
 * Passes destinations to the agent, and clears or reads its path only while the agent stands on
 * the mesh.
 */
#include "battle/bots/controllers/AINavigation.h"

namespace BattlePlayerAI {

REGISTER(AINavigation)

void AINavigation::SetDestination(const engine::Vec3& position) {
  if (_navMeshAgent) {
    _navMeshAgent->SetDestination(position);
  }
}

void AINavigation::ResetDestination() {
  if (IsNavigationAllowed()) {
    _navMeshAgent->ClearPath();
  }
}

engine::Vec3 AINavigation::CurrentDestination() const {
  return IsNavigationAllowed() ? _navMeshAgent->Destination() : engine::Vec3();
}

bool AINavigation::GetAgentJumpBehaviour(const engine::Agent& agent) {
  // LinkData is read only on a link; links of other types don't count.
  return agent.OnLink() && agent.LinkData().Type == engine::LinkType::Manual;
}

}  // namespace BattlePlayerAI
