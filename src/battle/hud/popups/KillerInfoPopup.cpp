/*
 * Picks which death to show and which of two views shows it: the killer's card, or the round's
 * winner after the bomb. Init fills it from the given death or the feed, and the score's event
 * brings later ones to the same Fill.
 */
#include "battle/hud/popups/KillerInfoPopup.h"

#include "battle/core/BattleManager.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/popups/KillerCard.h"
#include "battle/hud/popups/RoundWinnerView.h"

namespace GameUI::Popups {

REGISTER(KillerInfoPopup)

void KillerInfoPopup::Init(BattleManager& battle, const std::shared_ptr<FragKill>& death) {
  // Fill does nothing without the battle, so this has to be set first.
  _battle = battle;
  InitScores(battle);
  Refill();
  _gameScore->OnLocalPlayerDeathFragAddedEvent.Add(this, &KillerInfoPopup::Fill);
  Fill(death ? death : LatestDeathInFeed());
}

std::shared_ptr<FragKill> KillerInfoPopup::LatestDeathInFeed() const {
  std::shared_ptr<FragKill> latest;
  for (const std::shared_ptr<FragKill>& frag : _gameScore->Frags()) {
    // Of deaths at times 40 and 55 the one at 55 is taken; with equal times the first found stays.
    if (frag->IsKilledALocalPlayer() && (!latest || frag->TimeKill() > latest->TimeKill())) {
      latest = frag;
    }
  }
  return latest;
}

// The score also tells of others whom the bomb kills: that fills only an empty popup.
void KillerInfoPopup::Fill(const std::shared_ptr<FragKill>& death) {
  // The local player's own death always replaces what is shown.
  if (!death || !_battle || (_shownDeath && !death->IsKilledALocalPlayer())) {
    return;
  }
  _shownDeath = death;
  const bool isByBomb = death->IsByBomb(KillerType::BattleUnit);
  _killedByBombState->Owner().SetActive(isByBomb);
  _killedByPlayerState->Owner().SetActive(!isByBomb);
  if (isByBomb) {
    _killedByBombState->Follow(*_gameMode, LocalPlayerTeam(), true);
  } else {
    _killedByPlayerState->Fill(*_battle, _gameScore->PersonalScores(), *death);
  }
}

}  // namespace GameUI::Popups
