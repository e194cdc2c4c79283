/*
 * Fills the short result popups at the end of a battle from its final score. The deathmatch popup
 * shows the best players on a fixed set of cards and the user's own place; the gun game popup runs
 * that first and then adds each player's weapon. The team popup instead compares the winner with
 * the user's team, fills both team views and shows the trophies gained.
 */
#include "battle/hud/popups/BattleShortResultPopups.h"

#include "battle/core/score/GameScore.h"
#include "battle/hud/scores/PlayerPictures.h"
#include "data/config/BattleServerConfigsController.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/LocalUser.h"

namespace GameUI::Popups {

REGISTER(BattleShortResultPlayerItem)
REGISTER(DMBattleShortResultPopup)
REGISTER(GGBattleShortResultPopup)
REGISTER(TMBattleShortResultPopup)

namespace {

std::vector<GameScore::Entry> BestPlayers(const GameScore& score, std::size_t count) {
  // Reads the first team alone, so the score must hold at least one.
  return score.Teams().front()->GetBestPlayers(static_cast<int>(count));
}

}  // namespace

void BattleShortResultPlayerItem::Fill(const ScorePlayer& player) {
  _placeLabel->SetText(std::to_string(player.Position()));
  _nameLabel->SetText(player.UserName());
  _cardTex->SetTexture(CardTextureOf(player.CardID()));
  // The kills label is optional: an item laid out without one skips this.
  if (_killsCountLabel) {
    _killsCountLabel->SetText(std::to_string(player.Kills()));
  }
}

void BattleShortResultPlayerItem::FillStage(int weaponID) {
  ShowLadderWeapon(*_stageSprite, weaponID);
}

void DMBattleShortResultPopup::Fill(const GameScore& gameScore, float lifeTime) {
  SetLifeTime(lifeTime);
  const std::vector<GameScore::Entry> best = BestPlayers(gameScore, _players.size());
  _ownPlace = ShowOwnPlace(gameScore, *_resultLabel, *_resultLabelBackgroundSprite);
  for (std::size_t i = 0; i < _players.size(); ++i) {
    // Cards without a player are hidden: with three cards and two players, the third goes. Setting
    // the state for each card also brings back one hidden by an earlier fill.
    _players[i]->Owner().SetActive(i < best.size());
    if (i < best.size()) {
      _players[i]->Fill(*best[i]);
    }
  }
}

void GGBattleShortResultPopup::Fill(const GameScore& gameScore,
                                    const std::map<std::uint8_t, GunGameMode::CurrentWeaponData>& playersWpnIndices,
                                    float lifeTime) {
  // Has to come first: it sets _ownPlace, which the next line reads, and fills the cards that get
  // their weapons below.
  DMBattleShortResultPopup::Fill(gameScore, lifeTime);
  _resultLabelBackgroundSprite->Owner().SetActive(_ownPlace == 1);
  const std::vector<GameScore::Entry> best = BestPlayers(gameScore, _players.size());
  // Runs over the players found, not the cards, so hidden cards are left alone. It relies on
  // GetBestPlayers giving no more entries than asked for.
  for (std::size_t i = 0; i < best.size(); ++i) {
    const auto rung = playersWpnIndices.find(best[i]->ActorID());
    // A player without an entry in the map gets weapon ID 0.
    _players[i]->FillStage(rung == playersWpnIndices.end() ? 0 : rung->second.WeaponID);
  }
}

void TMBattleShortResultPopup::Fill(const GameScore& gameScore, float lifeTime) {
  SetLifeTime(lifeTime);
  const BattleTeam winner = gameScore.GetTeamModeWinnerTeam();
  const BattleTeam myTeam = LocalUserTeam(gameScore);
  // The background knows two outcomes: any winner other than the user's own team gives the defeat
  // picture. The text is chosen separately from both teams.
  _resultLabelBackgroundSprite->SetSpriteName(winner == myTeam ? "BgBattleResultsVictory" : "BgBattleResultsDefeat");
  _resultLabel->SetTerm(TeamResultTerm(winner, myTeam));
  TeamViewPanel::FillBoth(*_myView, *_enemyView, myTeam, gameScore);
  FillTrophies(gameScore);
}

void TMBattleShortResultPopup::FillTrophies(const GameScore& gameScore) const {
  // The results are dereferenced below, so without an entry for the user the label keeps what it
  // had.
  if (!gameScore.HaveBattleResultsData(LocalUser::UserID())) {
    return;
  }
  const auto* premium = GameLogic::Config::BattleServerConfigsController::RewardsConfig().GetReward(
      GameLogic::Reward::RewardType::KoefPremium);
  // A missing reward is reported but doesn't stop the popup; the trophies are then shown
  // unmultiplied.
  if (premium == nullptr) {
    ExceptionAnalytic::Instance().AddException(
        "[BattleShortResultPopup.Fill(...)] Cant find reward with premium koef!");
  }
  const float trophies = gameScore.GetBattleResultsData(LocalUser::UserID())->Trophies;
  // With 10 trophies and a Trophie of 1.5 the label shows 15; without the reward it shows 10.
  _tropiesDeltaLabel->SetText(Format("{0}", premium != nullptr ? trophies * premium->Trophie : trophies));
}

}  // namespace GameUI::Popups
