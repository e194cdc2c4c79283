/*
 * Slides a chooser in and out and passes the chosen access type to its handler.
 */
#include "ui/social/clans/ClanAccessTypeChooser.h"

#include "engine/ui/Tween.h"

namespace GameUI::Clans {

REGISTER(ClanAccessTypeChooser)

void ClanAccessTypeChooser::Show(AccessType current) {
  for (const auto& [type, mark] : _marks) {
    mark->SetActive(type == current);
  }
  _catcher->SetActive(true);
  _tweenPos->PlayForward();
}

void ClanAccessTypeChooser::Hide() {
  _catcher->SetActive(false);
  _tweenPos->PlayReverse();
}

void ClanAccessTypeChooser::Choose(AccessType type) {
  // Closes before the handler runs, and closes even if there is none.
  Hide();
  if (_onAccessTypeHasBeenChangedHandler) {
    _onAccessTypeHasBeenChangedHandler(type);
  }
}

}  // namespace GameUI::Clans
