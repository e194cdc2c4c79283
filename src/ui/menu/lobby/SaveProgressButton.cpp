/*
 * Dresses the button on creation with the Google Play icon, text and label colour; PrepareView can
 * give it another look later.
 */
#include "ui/menu/lobby/SaveProgressButton.h"

#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"

namespace GameUI {

REGISTER(SaveProgressButton)

void SaveProgressButton::OnCreated() {
  engine::Component::OnCreated();
  PrepareView("IconGooglePlay", "Gui/txtConnectGooglePlayAccount", engine::Colour::FromBytes(0, 226, 107));
}

void SaveProgressButton::PrepareView(const std::string& iconSpriteName, const std::string& termOn,
                                     const engine::Colour& saveProgressLabelColor) {
  // Taken before the sprite changes: the widget's present width becomes both sides of the square
  // that the new icon is fitted into.
  const auto side = static_cast<float>(_iconSprite->Width());
  _iconSprite->SetSpriteName(iconSpriteName);
  Vexil::Utils::FitSprite(_iconSprite, {side, side});
  _textOnLoc->SetTerm(termOn);
  _saveProgressLabel->SetColour(saveProgressLabelColor);
}

}  // namespace GameUI
