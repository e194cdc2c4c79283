/*
 * Shows the local user's name and, if his card is found, its picture.
 */
#include "ui/progression/popups/PlayerPlate.h"

#include "data/catalogue/Cards.h"
#include "profile/LocalUser.h"

void GameUI::Popups::PlayerPlate::Fill() const {
  // Tags in a name are shown as plain text.
  _localUserNameLabel->SetMarkupOn(false);
  _localUserNameLabel->SetText(LocalUser::Name());
  if (const std::shared_ptr<Card> card = CardList::Instance().GetCard(LocalUser::CardID())) {
    _localUserCardSprite->SetTexture(card->Ico());
  }
}
