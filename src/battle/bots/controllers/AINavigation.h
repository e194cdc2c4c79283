#pragma once

#include "engine/navigation/Agent.h"

namespace BattlePlayerAI {

// Something that can be sent over the navigation mesh.
class INavigation {
 public:
  virtual ~INavigation() = default;

  virtual const engine::Ref<engine::Agent>& NavMeshAgent() const = 0;
  virtual void SetDestination(const engine::Vec3& position) = 0;
  virtual void ResetDestination() = 0;
};

// That of a plain agent, for whatever a scene lets walk. Without an agent it does nothing.
// The game itself doesn't use it: bots have BattlePlayerAICalculator.
class AINavigation : public engine::Component, public INavigation {
 public:
  const engine::Ref<engine::Agent>& NavMeshAgent() const override { return _navMeshAgent; }
  void SetDestination(const engine::Vec3& position) override;
  void ResetDestination() override;

  bool IsNavigationAllowed() const { return _navMeshAgent && _navMeshAgent->IsOnMesh(); }
  // Zero off the mesh.
  engine::Vec3 CurrentDestination() const;
  // It is jumping up.
  static bool GetAgentJumpBehaviour(const engine::Agent& agent);

 private:
  engine::Ref<engine::Agent> _navMeshAgent;

  COMPONENT(AINavigation, engine::Component, INavigation)
  FIELDS(_navMeshAgent)
};

}  // namespace BattlePlayerAI
