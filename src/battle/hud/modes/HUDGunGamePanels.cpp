/*
 * Runs the gun game's two passing banners and its lasting panel with the player's rung. A banner
 * switches its object on and replays its tween, and the end of the tween switches it off. The info
 * panel listens to the mode only while it is enabled, and reads the current rung each time it
 * starts to listen.
 */
#include "battle/hud/modes/HUDGunGamePanels.h"

#include "battle/core/modes/GunGameMode.h"
#include "battle/core/score/ScorePlayer.h"
#include "battle/hud/HUDHelpers.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Weapon.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/UI.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDGunGameBanner)
REGISTER(HUDGunGameBecomeLeaderPanel)
REGISTER(HUDGunGameMsgPanel)
REGISTER(HUDGunGameInfoPanel)

void HUDGunGameBanner::Hide() {
  Owner().SetActive(false);
}

void HUDGunGameBanner::Play() {
  Owner().SetActive(true);
  Replay(_tweenAlpha);
}

void HUDGunGameBecomeLeaderPanel::Show(const std::shared_ptr<ScorePlayer>& bestPlayer) {
  if (!bestPlayer) {
    return;
  }
  // Player names are free text, and markup characters in them would otherwise be read as
  // formatting.
  _userNameLabel->SetText(engine::UI::EscapeMarkup(bestPlayer->UserName()));
  const std::shared_ptr<Card> card = CardList::Instance().GetCard(bestPlayer->CardID());
  // Without a card the texture is cleared, or the previous leader's picture would remain.
  _cardTex->SetTexture(card ? card->Ico() : nullptr);
  Play();
}

void HUDGunGameMsgPanel::Show(int stage) {
  // Remembers the new stage and compares it with the old one: 2 to 3 is a step up, 3 to 2 a step
  // down.
  const bool isUp = std::exchange(_userStage, stage) < stage;
  _background->SetColour(isUp ? _levelUpColor : _levelDownColor);
  _locLabel->SetTerm(isUp ? "Battlescreens/txtLevelUp" : "Battlescreens/txtLevelDown");
  Play();
}

void HUDGunGameInfoPanel::Init(std::shared_ptr<GunGameMode> gameMode, std::uint8_t localPlayerActorID) {
  _gm = std::move(gameMode);
  _localPlayerActorID = localPlayerActorID;
  Prepare();
}

void HUDGunGameInfoPanel::Prepare() {
  if (!_gm) {
    return;
  }
  // Both Init and OnEnabled come through here, so the handler is removed first to avoid being
  // subscribed twice.
  _gm->OnPlayerWpnDataChanged.Remove(this, &HUDGunGameInfoPanel::OnPlayerWpnDataChanged);
  _gm->OnPlayerWpnDataChanged.Add(this, &HUDGunGameInfoPanel::OnPlayerWpnDataChanged);
  // A player without an entry is shown on the first rung, index 0.
  const auto rung = _gm->PlayersWpnIndices().find(_localPlayerActorID);
  OnPlayerWpnDataChanged(rung == _gm->PlayersWpnIndices().end() ? 0 : rung->second.GunGameWeaponIndex,
                         static_cast<int>(_gm->WeaponIDs().size()));
}

void HUDGunGameInfoPanel::OnDisabled() {
  if (_gm) {
    _gm->OnPlayerWpnDataChanged.Remove(this, &HUDGunGameInfoPanel::OnPlayerWpnDataChanged);
  }
}

void HUDGunGameInfoPanel::OnPlayerWpnDataChanged(int currentStageIndex, int totalLevels) {
  const std::vector<std::int16_t>& ladder = _gm->WeaponIDs();
  if (ladder.empty()) {
    return;
  }
  // With 10 weapons, index 3 gives "4/10" and the picture of ladder[4]. Index 9 gives "10/10", the
  // final text and the last weapon again.
  const bool hasNext = currentStageIndex + 1 < std::ssize(ladder);
  _nextLoc->SetTerm(hasNext ? "Battlescreens/txtNext" : "Battlescreens/txtFinal");
  _progressLabel->SetText(Format("{0}/{1}", currentStageIndex + 1, totalLevels));
  const std::shared_ptr<Weapon> weapon = FindCatalogueWeapon(hasNext ? ladder[currentStageIndex + 1] : ladder.back());
  _nextWpn->SetEnabled(weapon != nullptr);
  if (weapon) {
    _nextWpn->SetSpriteName(weapon->ModelName());
  }
}

}  // namespace GameUI::Battle::HUD
