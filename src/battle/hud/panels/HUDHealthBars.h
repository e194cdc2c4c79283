#pragma once

#include <string>

#include "battle/hud/BaseHUDObject.h"
#include "engine/math/Colour.h"

namespace GameUI::Battle::HUD {

// The player's health and armour.
class HUDHealthBars : public BaseHUDObject {
 public:
  // From here down the player is badly hurt.
  static constexpr int LOW_HEALTH = 70;

  void Init(const engine::Ref<FirstLookBattlePlayer>& localPlayer) { _localPlayer = localPlayer; }
  void UpdateHealth();
  void UpdateArmor();
  void UpdateFully();

 private:
  struct HealthBarViewData {
    // Without a low value it never changes its colours.
    void Fill(int currentValue, int maxValue, int lowValue) const;

    engine::Ref<engine::Slider> _slider;
    std::string _lowSliderSpriteName = "BgRedSlider";
    std::string _normalSliderSpriteName = "BgGreenSlider";
    engine::Ref<engine::SpriteWidget> _sliderSprite;
    engine::Ref<engine::SpriteWidget> _backgroundSprite;
    std::string _lowBackgroundSpriteName = "BgRedSlider";
    std::string _normalBackgroundSpriteName = "BgGreenSlider";
    engine::Ref<engine::Label> _textValueLabel;
    engine::Colour _lowColor = engine::Colour::FromBytes(230, 54, 34);
    engine::Colour _normalColor = engine::Colour::White();
    FIELDS(_slider, _lowSliderSpriteName, _normalSliderSpriteName, _sliderSprite, _backgroundSprite,
           _lowBackgroundSpriteName, _normalBackgroundSpriteName, _textValueLabel, _lowColor, _normalColor)
  };

  HealthBarViewData _healtBarView;
  HealthBarViewData _armorBarView;

  engine::Ref<FirstLookBattlePlayer> _localPlayer;

  COMPONENT(HUDHealthBars, BaseHUDObject)
  FIELDS(_healtBarView, _armorBarView)
};

// The ring around the crosshair that fills while a sniper takes aim.
class HUDCentralRadialProgressBarPanel : public BaseHUDObject {
 public:
  void SetProgress(float progress);

 private:
  engine::Ref<engine::SpriteWidget> _spriteSource;

  COMPONENT(HUDCentralRadialProgressBarPanel, BaseHUDObject)
  FIELDS(_spriteSource)
};

}  // namespace GameUI::Battle::HUD
