/*
 * Removes from the decal's candidate list, in place, each collider whose own object isn't the
 * receiver; one on a child of the receiver goes too, and with no receiver set the list ends up
 * empty.
 */
#include "battle/presentation/map_effects/CandidateFilter.h"

#include "engine/render/Decal.h"

REGISTER(CandidateFilter)

void CandidateFilter::OnCreated() {
  if (const engine::Ref<engine::Decal> decal = Get<engine::Decal>()) {
    decal->OnCandidates.Add(this, &CandidateFilter::OnCandidates);
  }
}

void CandidateFilter::OnCandidates(std::vector<engine::Ref<engine::Collider>>& candidates) {
  std::erase_if(candidates, [this](const auto& collider) { return _exclusiveReceiver != &collider->Owner(); });
}
