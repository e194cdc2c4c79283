/*
 * Turns a player's card, weapon, place or result into what a table or result screen shows, with a
 * fallback where the data is missing.
 */
#include "battle/hud/scores/PlayerPictures.h"

#include "battle/core/score/GameScore.h"
#include "battle/hud/HUDHelpers.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Weapon.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "profile/LocalUser.h"

namespace GameUI {

engine::Ref<engine::Texture> CardTextureOf(int cardID) {
  std::shared_ptr<Card> card = CardList::Instance().GetCard(cardID);
  if (!card) {
    card = CardList::Instance().DefaultCard();
  }
  // Checked again, since the default card may be missing as well.
  return card ? card->Ico() : nullptr;
}

void ShowLadderWeapon(engine::SpriteWidget& sprite, int weaponID) {
  const std::shared_ptr<Weapon> weapon = Battle::HUD::FindCatalogueWeapon(weaponID);
  sprite.SetSpriteName(weapon ? weapon->ModelName() : "");
}

int ShowOwnPlace(const GameScore& score, engine::Label& label, engine::SpriteWidget& background) {
  const GameScore::Entry own = score.GetPlayer(LocalUser::UserID());
  // Without an entry the background keeps its sprite; the 0 cannot be mistaken for the first
  // place, which is 1.
  if (!own) {
    label.SetText("Error!");
    return 0;
  }
  label.SetText(engine::ReplaceAll(engine::Localisation::Translate("Battlescreens/txtBattleResultPlace"), "{[PLACE]}",
                                   std::to_string(own->Position())));
  background.SetSpriteName(own->Position() == 1 ? "BgBattleResVictory" : "BgBattleResDefeat");
  return own->Position();
}

const char* TeamResultTerm(BattleTeam winner, BattleTeam myTeam) {
  // Tested first: if the player has no team either, None would equal None and a draw would read as
  // a victory.
  if (winner == BattleTeam::None) {
    return "Battlescreens/txtDraw";
  }
  return winner == myTeam ? "Battlescreens/txtVictory" : "Battlescreens/txtDefeat";
}

}  // namespace GameUI
