/*
 * Turns batches of kill lines into a running tally for each opponent of the local player; a batch
 * only adds to the counts.
 */
#include "battle/core/score/PersonalScoreManager.h"

#include "battle/core/score/FragKill.h"
#include "foundation/Lookup.h"

void PersonalScoreManager::OnFrag(const std::vector<std::shared_ptr<FragKill>>& frags) {
  for (const std::shared_ptr<FragKill>& frag : frags) {
    if (frag != nullptr) {
      ProcessFrag(*frag);
    }
  }
}

PersonalScoreManager::Score PersonalScoreManager::GetScore(int opponentID) const {
  return ValueOr(_scores, opponentID);
}

void PersonalScoreManager::ProcessFrag(const FragKill& frag) {
  // A kill with an assistant comes twice, and is counted by its plain line.
  const bool isRepetition = frag.FType() == FragType::Assist && !frag.IsAssistantALocalPlayer();
  if (isRepetition || frag.IsSuicide() || frag.IsByBomb(KillerType::GameMode)) {
    return;
  }
  // The victim's side is tested first, so a line raises one count at most. An opponent's first
  // kill creates his entry with zeros, then makes OpponentFragsCount 1.
  if (frag.IsKilledALocalPlayer()) {
    ++_scores[frag.KillerUserID()].OpponentFragsCount;
  } else if (frag.IsKillerALocalPlayer()) {
    ++_scores[frag.VictimUserID()].LocalPlayerFragsCount;
  }
}
