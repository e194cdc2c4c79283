/*
 * Passes the popup's buttons and slider on to a HUDConstructor, which does the editing, and lends
 * that editor the slider. ShowScaleSlider registers a handler; each move of the slider is then
 * limited, shown as a percentage and handed over, until HideScaleSlider drops the handler. Init
 * has to run before the save, default and empty-click methods, which use the editor directly.
 */
#include "battle/hud/layout/HUDLayoutConstructorPopup.h"

#include <algorithm>

#include "battle/hud/layout/HUDConstructor.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"
#include "foundation/Utils.h"

namespace GameHUDLayoutConstruction {

using engine::Ref;

REGISTER(HUDLayoutConstructorPopup)

namespace {

constexpr float RESTING_PROGRESS = 0.5f;
constexpr float SMALLEST_SCALE = 0.5f;  // a control that nobody sees is lost

}  // namespace

// Both are defined here, where HUDConstructor is a complete type: the unique_ptr that owns it
// can't delete a class that is only declared.
HUDLayoutConstructorPopup::HUDLayoutConstructorPopup() = default;
HUDLayoutConstructorPopup::~HUDLayoutConstructorPopup() = default;

void HUDLayoutConstructorPopup::Init() {
  if (!_constructor) {
    _constructor = std::make_unique<HUDConstructor>(*this, _maxScaleMultiplayer, _highlighterTemplate, _fixed);
    _constructor->Init(_hudTemplate, _hudContainer, _mainPanel);
  }
}

void HUDLayoutConstructorPopup::OnEnabled() {
  PopupInfo::OnEnabled();
  if (_texture) {
    Vexil::Utils::StretchMainBackgroundTex(_texture, _mainPanel->Owner());
  }
  // It may come back from below another popup, with a control still chosen.
  if (!_onSliderProgressChangedHandler) {
    SetScaleScrollValue(RESTING_PROGRESS);
  }
}

void HUDLayoutConstructorPopup::OnParentPanelSet(const Ref<engine::Panel>& panel) {
  _mainPanel->SetClipRegion(_mainPanel->ClipCentre(), {panel->Width(), panel->Height()});
}

void HUDLayoutConstructorPopup::OnSaveBtnClicked() {
  _constructor->Store();
  Destroy(LAYOUT_HAS_BEEN_CHANGED);
}

void HUDLayoutConstructorPopup::OnDefaultBtnClicked() {
  _constructor->RestoreDefault();
}

void HUDLayoutConstructorPopup::OnEmptyClick() {
  _constructor->Clean();
}

void HUDLayoutConstructorPopup::SetSliderVisible(bool visible) {
  _size->SetActive(visible);
  _hint->SetActive(!visible);
}

void HUDLayoutConstructorPopup::ShowScaleSlider(float value, std::function<void(float)> handler) {
  SetSliderVisible(true);
  SetScaleScrollValue(value);
  _onSliderProgressChangedHandler = std::move(handler);
}

// The missing handler also tells OnEnabled that no control is chosen, so that it puts the slider
// at rest.
void HUDLayoutConstructorPopup::HideScaleSlider() {
  _onSliderProgressChangedHandler = nullptr;
  SetSliderVisible(false);
  SetScaleScrollValue(RESTING_PROGRESS);
}

// The value is a share of the largest scale: with a multiplier of 3, 0.5 reads "150%" and a third
// reads "100%". The slider is set silently because OnScaleSliderProgressChanged calls this method
// itself.
void HUDLayoutConstructorPopup::SetScaleScrollValue(float value) {
  _sliderProgressLabel->SetText(Format("{0}%", engine::RoundToInt(100 * _maxScaleMultiplayer * value)));
  _scaleSlider->SetSilently(value);
}

void HUDLayoutConstructorPopup::OnScaleSliderProgressChanged() {
  // With a multiplier of 3 the lowest progress is 0.5 / 3, about 0.167. A slider pulled to 0.1 is
  // put back there and reads "50%", so the slider, the label and the handler agree.
  const float progress = std::max(_scaleSlider->Value(), SMALLEST_SCALE / _maxScaleMultiplayer);
  SetScaleScrollValue(progress);
  if (_onSliderProgressChangedHandler) {
    _onSliderProgressChangedHandler(progress);
  }
}

}  // namespace GameHUDLayoutConstruction
