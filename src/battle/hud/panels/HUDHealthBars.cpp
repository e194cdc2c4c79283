/*
 * Draws the player's health and armour as sliders with a number, and sets the fill of a radial
 * ring. Both bars go through one fill routine that reads the player given at Init, so Init must
 * come before the first update.
 */
#include "battle/hud/panels/HUDHealthBars.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDHealthBars)
REGISTER(HUDCentralRadialProgressBarPanel)

void HUDHealthBars::HealthBarViewData::Fill(int currentValue, int maxValue, int lowValue) const {
  // The lower bound of 1 avoids a division by zero while the maximum is 0 or unknown. 35 of 100
  // fills the slider to 0.35.
  _slider->SetValue(static_cast<float>(currentValue) / static_cast<float>(std::max(maxValue, 1)));
  _textValueLabel->SetText(std::to_string(std::max(currentValue, 0)));
  if (lowValue >= 1) {
    const bool isLow = currentValue <= lowValue;
    // The limit itself counts as low: with 70, a value of 70 is red and 71 is normal.
    _textValueLabel->SetColour(isLow ? _lowColor : _normalColor);
    _sliderSprite->SetSpriteName(isLow ? _lowSliderSpriteName : _normalSliderSpriteName);
    _backgroundSprite->SetSpriteName(isLow ? _lowBackgroundSpriteName : _normalBackgroundSpriteName);
  }
}

void HUDHealthBars::UpdateHealth() {
  _healtBarView.Fill(_localPlayer->Health().value_or(0), _localPlayer->MaxHealth().value_or(0), LOW_HEALTH);
}

void HUDHealthBars::UpdateArmor() {
  // A low value of 0 skips the colour branch in Fill, so armour keeps its look down to nothing.
  _armorBarView.Fill(_localPlayer->Armor().value_or(0), _localPlayer->MaxArmor().value_or(0), 0);
}

void HUDHealthBars::UpdateFully() {
  UpdateHealth();
  UpdateArmor();
}

void HUDCentralRadialProgressBarPanel::SetProgress(float progress) {
  _spriteSource->SetFillAmount(progress);
}

}  // namespace GameUI::Battle::HUD
