#include "battle/units/combat/BaseCombatUnit.h"

#include "battle/weapons/aim/AssistTarget.h"

namespace Battle {

REGISTER(BaseCombatUnit)

BaseImpactController::EffectStart& BaseCombatUnit::OnEffectStart() {
  BaseImpactController* impacts = ImpactController();
  // The unit's own event takes the subscription when there are no impacts, so callers need no null
  // check.
  return impacts != nullptr ? impacts->OnEffectStart : _silentStart;
}

BaseImpactController::EffectChange& BaseCombatUnit::OnEffectRefresh() {
  BaseImpactController* impacts = ImpactController();
  return impacts != nullptr ? impacts->OnEffectRefresh : _silentChange;
}

BaseImpactController::EffectChange& BaseCombatUnit::OnEffectEnd() {
  BaseImpactController* impacts = ImpactController();
  return impacts != nullptr ? impacts->OnEffectEnd : _silentChange;
}

void BaseCombatUnit::CollectAssistTargets() {
  _targetPoints.clear();
  for (const engine::Ref<AssistTarget>& target : GetAllInDescendants<AssistTarget>(true)) {
    _targetPoints.emplace_back(target->Owner());
  }
}

engine::Vec3 BaseCombatUnit::ViewDirection() const {
  return Owner().Forward();
}

void BaseCombatUnit::SetTeam(std::int16_t team) {
  if (team != _team) {
    // The new team is stored before the event: going from 1 to 2, listeners get 1 and 2.
    const std::int16_t previous = std::exchange(_team, team);
    OnTeamChangedEvent(*this, previous, team);
  }
}

}  // namespace Battle
