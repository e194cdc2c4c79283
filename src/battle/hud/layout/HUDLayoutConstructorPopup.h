#pragma once

#include <functional>
#include <memory>

#include "battle/hud/BattleTypes.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameHUDLayoutConstruction {

class HUDConstructor;
class ObjectHighlighter;

// Lets the player move the HUD's controls, and change their sizes.
class HUDLayoutConstructorPopup : public GameUI::PopupInfo {
 public:
  // The result after a save.
  static constexpr const char* LAYOUT_HAS_BEEN_CHANGED = "LayoutHasBeenChanged";

  HUDLayoutConstructorPopup();
  ~HUDLayoutConstructorPopup() override;

  // Builds the editor, once.
  void Init();

  void OnSaveBtnClicked();
  // Changes only what is shown.
  void OnDefaultBtnClicked();
  void OnCancelBtnClicked() { Destroy(); }
  void OnCloseBtnClicked() override { Destroy(); }
  void OnEmptyClick();

  // ---- the slider for the selected item, among the commands, where it covers none; 1 stands for the largest size
  void ShowScaleSlider(float value, std::function<void(float)> handler);
  void HideScaleSlider();
  // The handler doesn't hear of it.
  void SetScaleScrollValue(float value);
  void OnScaleSliderProgressChanged();

 protected:
  void OnEnabled() override;
  void OnParentPanelSet(const engine::Ref<engine::Panel>& panel) override;

 private:
  // In the hint's place.
  void SetSliderVisible(bool visible);

  engine::Ref<engine::Object> _hudTemplate;
  engine::Ref<engine::Object> _hudContainer;
  engine::Ref<engine::Panel> _mainPanel;
  engine::Ref<engine::Object> _hint;
  engine::Ref<engine::Object> _size;
  std::vector<engine::Ref<engine::Object>> _fixed;  // what takes its place on the screen and can't be moved
  engine::Ref<engine::Slider> _scaleSlider;
  engine::Ref<engine::Label> _sliderProgressLabel;
  float _maxScaleMultiplayer = 3;
  engine::Ref<ObjectHighlighter> _highlighterTemplate;
  engine::Ref<engine::TextureWidget> _texture;

  std::unique_ptr<HUDConstructor> _constructor;
  std::function<void(float)> _onSliderProgressChangedHandler;

  COMPONENT(HUDLayoutConstructorPopup, GameUI::PopupInfo)
  FIELDS(_hudTemplate, _hudContainer, _mainPanel, _hint, _size, _fixed, _scaleSlider, _sliderProgressLabel,
         _maxScaleMultiplayer, _highlighterTemplate, _texture)
  METHODS(OnSaveBtnClicked, OnDefaultBtnClicked, OnCancelBtnClicked, OnCloseBtnClicked, OnEmptyClick,
          OnScaleSliderProgressChanged)
};

}  // namespace GameHUDLayoutConstruction
