/*
 * Changes a button's sprite and picks the caption's colour by the brightness of that sprite's
 * tint.
 */
#include "ui/framework/widgets/ButtonPlate.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace GameUI {

namespace {

const engine::Colour DARK_LETTERS = engine::Colour::FromBytes(9, 14, 21);
constexpr float HALF_WAY = 0.18f;  // as bright as this, white and black stand out alike

// The weights add up to 1, so white gives 1. A grey of 0.5 gives about 0.22, above HALF_WAY, and
// gets dark letters; 0.45 gives about 0.17 and gets white ones.
float Brightness(const engine::Colour& colour) {
  const auto linear = [](float part) { return std::pow(part, 2.2f); };
  return 0.2126f * linear(colour.r) + 0.7152f * linear(colour.g) + 0.0722f * linear(colour.b);
}

}  // namespace

void SetPlate(engine::Button& button, const std::string& spriteName) {
  button.SetNormalSprite(spriteName);
  const engine::AtlasSprite* plate = engine::Atlas::Default()->Sprite(spriteName);
  // An unknown sprite or a button without a label leaves the letters as they were.
  if (const auto caption = button.GetInDescendants<engine::Label>(true); caption && plate != nullptr) {
    caption->SetColour(Brightness(plate->Tint) > HALF_WAY ? DARK_LETTERS : engine::Colour::White());
  }
}

}  // namespace GameUI
