#include "battle/hud/layout/HUDLayoutConstructorPopup.h"

#include <algorithm>

#include "battle/hud/layout/HUDConstructor.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UI.h"
#include "foundation/Utils.h"

namespace GameHUDLayoutConstruction {

using engine::Ref;

REGISTER(HUDLayoutConstructorPopup)

namespace {

constexpr float RESTING_PROGRESS = 0.5f;
constexpr float SMALLEST_SCALE = 0.5f;  // a control that nobody sees is lost
constexpr float SLIDER_GAP = 0.0075f;   // in the world

}  // namespace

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

void HUDLayoutConstructorPopup::ShowScaleSlider(float value, const Ref<BaseDraggableItemWithBounds>& item,
                                                std::function<void(float)> handler) {
  _selectedItem = item;
  _scaleSlider->Owner().SetActive(true);
  SetScaleScrollValue(value);
  _onSliderProgressChangedHandler = std::move(handler);
  UpdateScaleSliderPos();
}

void HUDLayoutConstructorPopup::HideScaleSlider() {
  _onSliderProgressChangedHandler = nullptr;
  _scaleSlider->Owner().SetActive(false);
  SetScaleScrollValue(RESTING_PROGRESS);
}

void HUDLayoutConstructorPopup::SetScaleScrollValue(float value) {
  _sliderProgressLabel->SetText(Format("{0}%", engine::RoundToInt(100 * _maxScaleMultiplayer * value)));
  _scaleSlider->SetSilently(value);
}

void HUDLayoutConstructorPopup::OnScaleSliderProgressChanged() {
  const float progress = std::max(_scaleSlider->Value(), SMALLEST_SCALE / _maxScaleMultiplayer);
  SetScaleScrollValue(progress);
  if (_onSliderProgressChangedHandler) {
    _onSliderProgressChangedHandler(progress);
  }
  UpdateScaleSliderPos();
}

// Just above the item, or below where there is no room beside the buttons; whole on the screen.
void HUDLayoutConstructorPopup::UpdateScaleSliderPos() {
  if (!_selectedItem) {
    return;
  }
  const engine::Box& item = _selectedItem->Bounds();
  const engine::Box slider = engine::UI::AbsoluteBounds(_scaleSlider->Owner());
  const std::array<engine::Vec3, 4> screen = _mainPanel->WorldCorners();
  const engine::Vec3 step = engine::Vec3::Up() * (item.Extents.y + SLIDER_GAP + slider.Extents.y);
  const engine::Box allowed = engine::Box::FromCorners(screen[0] + slider.Extents, screen[2] - slider.Extents);
  engine::Box place{allowed.ClosestPoint(item.Centre + step), slider.Extents};
  if ((item.Centre + step).y > allowed.Highest().y || place.Overlaps(engine::UI::AbsoluteBounds(_commands))) {
    place.Centre = allowed.ClosestPoint(item.Centre - step);
  }
  _scaleSlider->Owner().Move(place.Centre - slider.Centre);
}

}  // namespace GameHUDLayoutConstruction
