/*
 * Lets debug and shot assist values be changed while the game runs. On start the controls take the
 * current values and the toggles are then tied to their setters. Sliders work in shares, which the
 * handlers scale to the real range and Fill scales back. After each slider change ShowValues reads
 * the values from where they are kept, so the labels show what was really set.
 */
#include "ui/menu/settings/SettingsDebugTab.h"

#include "battle/hud/input/UIInGameCameraController.h"
#include "data/OptionsManager.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/Slider.h"
#include "platform/ads/AdsDebugShow.h"
#include "ui/framework/widgets/UIToggle.h"
#include "ui/menu/tools/FPSDisplay.h"
#include "ui/menu/tools/ListerensStatesDebugUI.h"

namespace GameUI {

REGISTER(SettingsDebugTab)

using Battle::UIInGameCameraController;

namespace {

// The frame rate of a full slider: a share of 0.6 asks for 60.
constexpr float HIGHEST_FRAME_RATE = 100;

// None outside of a battle.
engine::Ref<engine::TextureWidget> FindRadarMap() {
  // The first widget of that name wins. The result isn't kept, so each call searches anew and
  // can't hold on to a radar that is gone.
  for (const engine::Ref<engine::TextureWidget>& picture : engine::Object::FindAll<engine::TextureWidget>(true)) {
    if (picture->Owner().Name() == "SchemeTexture") {
      return picture;
    }
  }
  return nullptr;
}

}  // namespace

void SettingsDebugTab::OnStarted() {
  SettingsTab::OnStarted();
  // Comes before the listeners below are added, so putting the toggles into their states doesn't
  // write back through them.
  Fill();
  Listen(_fpsToggle, OptionsManager::SetEnableShotAssistFPSDepedned);
  Listen(_sensityToggle, OptionsManager::SetEnableShotAssistSensityDepended);
  Listen(_enableMapEffects, OptionsManager::SetEnableMapEffects);
  Listen(_botModeToggle, OptionsManager::SetIsBotIsStatic);
  Listen(_fpsDebugToogle, [](bool on) { on ? FPSDisplay::Instance().Enable() : FPSDisplay::Instance().Disable(); });
  // The cast makes both branches void, as the conditional operator demands here.
  Listen(_showListenersState,
         [](bool on) { on ? void(ListerensStatesDebugUI::Show()) : ListerensStatesDebugUI::Hide(); });
  Listen(_logEnabled, [](bool on) { engine::Log::Enabled = on; });
  Listen(_battleUIDebugMode, [](bool on) {
    // Without a camera controller the toggle has no effect.
    if (const auto cameras = UIInGameCameraController::Instance()) {
      cameras->SetIsDebugModeEnabled(on);
    }
  });
}

void SettingsDebugTab::Fill() {
  if (const auto radar = FindRadarMap()) {
    // The inverse of the interpolation in OnRadarScaleChanged. With limits of 300 and 3000, a
    // width of 1650 gives 1350 / 2700 = 0.5. Without a radar the slider stays as it is.
    _radarScaleSlider->SetSilently((static_cast<float>(radar->Width()) - _radarMinScale) /
                                   (_radarMaxScale - _radarMinScale));
  }
  _frameRateSlider->SetSilently(static_cast<float>(engine::App::TargetFrameRate()) / HIGHEST_FRAME_RATE);
  // With a maximum of 2, a radius of 0.5 puts the slider at 0.25.
  _radiusSlider->SetSilently(OptionsManager::ShotAssistRadius() / _maxRadiusValue);
  _powerSlider->SetSilently(OptionsManager::ShotAssistPower() / _maxPowerValue);
  ShowValues();

  const auto cameras = UIInGameCameraController::Instance();
  _fpsToggle->SetState(OptionsManager::EnableShotAssistFPSDepedned());
  _sensityToggle->SetState(OptionsManager::EnableShotAssistSensityDepended());
  _enableMapEffects->SetState(OptionsManager::EnableMapEffects());
  _botModeToggle->SetState(OptionsManager::isBotIsStatic());
  _fpsDebugToogle->SetState(FPSDisplay::Instance().IsEnabled());
  _showListenersState->SetState(ListerensStatesDebugUI::IsDebugUIActive());
  _logEnabled->SetState(engine::Log::Enabled);
  // Shown as off when there is no camera controller to ask.
  _battleUIDebugMode->SetState(cameras && cameras->IsDebugModeEnabled());
}

void SettingsDebugTab::ShowValues() {
  const auto radar = FindRadarMap();
  _radarScaleValue->SetText(radar ? std::to_string(radar->Width()) : "NOT FOUND RADAR TEXTURE");
  _frameRateValue->SetText(std::to_string(engine::App::TargetFrameRate()));
  _radiusValue->SetText(Format("{0:0.000}", OptionsManager::ShotAssistRadius()));
  _powerValue->SetText(Format("{0:0.000}", OptionsManager::ShotAssistPower()));
}

void SettingsDebugTab::OnRadarScaleChanged() {
  if (const auto radar = FindRadarMap()) {
    // With the default limits a slider at 0.5 gives a width of 1650.
    radar->SetWidth(engine::ToInt(std::lerp(_radarMinScale, _radarMaxScale, _radarScaleSlider->Value())));
  }
  ShowValues();
}

void SettingsDebugTab::OnFrameRateChanged() {
  engine::App::SetTargetFrameRate(engine::ToInt(_frameRateSlider->Value() * HIGHEST_FRAME_RATE));
  ShowValues();
}

void SettingsDebugTab::OnRadiusChanged() {
  OptionsManager::SetShotAssistRadius(_radiusSlider->Value() * _maxRadiusValue);
  ShowValues();
}

void SettingsDebugTab::OnPowerChanged() {
  OptionsManager::SetShotAssistPower(_powerSlider->Value() * _maxPowerValue);
  ShowValues();
}

void SettingsDebugTab::OnShowAdsLog() {
  // The ads log gets an object of its own, which this tab neither keeps nor removes.
  engine::Object::Create("ADSDebugShow")->Add<AdsDebugShow>();
}

}  // namespace GameUI
