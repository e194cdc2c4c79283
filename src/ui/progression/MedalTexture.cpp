/*
 * Colours a medal's icon by giving its vertices two different glows. Fill takes the colours and
 * their powers from the medal's rarity, and AddVertexColours combines them with the widget's own
 * colour.
 */
#include "ui/progression/MedalTexture.h"

#include <algorithm>

#include "data/catalogue/Cards.h"
#include "ui/framework/windows/UIUtils.h"

namespace GameUI {

REGISTER(MedalTexture)

namespace {

constexpr float HIGHEST_POWER = 3;

}  // namespace

void MedalTexture::Fill(const std::shared_ptr<Medal>& medal) {
  if (!medal) {
    SetGradient(false);
    return;
  }
  engine::Colour first;
  engine::Colour second;
  UIUtils::GetMedalRarityGradientColors(medal->RarityType(), first, second);
  // These replace powers that were set earlier, through the setters or the fields.
  UIUtils::GetMedalRarityGradientsPower(medal->RarityType(), _topOrLeftGradientPower, _bottomOrRightGradientPower);
  SetGradient(first, second);
  SetTexture(medal->Ico());
}

void MedalTexture::SetTopOrLeftGradientPower(float power) {
  _topOrLeftGradientPower = std::clamp(power, 0.0f, HIGHEST_POWER);
  MarkChanged();
}

void MedalTexture::SetBottomOrRightGradientPower(float power) {
  _bottomOrRightGradientPower = std::clamp(power, 0.0f, HIGHEST_POWER);
  MarkChanged();
}

void MedalTexture::AddVertexColours(std::vector<engine::Colour>& colours, const engine::Colour& colour, int x, int y) {
  if (!HasGradient() || Kind() != engine::PictureKind::Simple) {
    return TextureWidget::AddVertexColours(colours, colour, x, y);
  }
  // The first colour goes to the left vertices, where x is 0, or in a vertical gradient to those
  // whose y isn't 0.
  const bool isFirst = _useHorizontalGradient ? x == 0 : y != 0;
  const engine::Colour& glow = isFirst ? TopColour() : BottomColour();
  // For one channel, a colour of 0.4 with a glow of 0.5 and a power of 0.5 gives 0.2 + 0.25 =
  // 0.45.
  colours.push_back(colour * glow + glow * (isFirst ? _topOrLeftGradientPower : _bottomOrRightGradientPower));
}

}  // namespace GameUI
