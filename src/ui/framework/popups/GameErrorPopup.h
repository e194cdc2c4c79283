#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace engine {
class Label;
class LocalisedLabel;
class Widget;
}  // namespace engine

namespace GameUI::Popups {

// An error message with one button. PopupManager::ShowErrorPopup opens it over everything else.
class GameErrorPopup : public PopupInfo {
 public:
  // Its only result.
  static constexpr const char* IS_CLOSED_BY_USER_OR_TIMOUT = "IS_CLOSED_BY_USER_OR_TIMOUT";

  // By timer: it closes by itself after a while.
  void FillWithLocalization(const std::string& titleTerm, const std::string& textTerm, const std::string& btnTerm,
                            bool destroyByTimer);
  // From now on, the title and the text are no terms.
  void FilltWithText(const std::string& title, const std::string& text, bool destroyByTimer);
  // Shows the letters as they are.
  void DisableForceUpperCaseModifying();

  void OnOkBtnClicked();
  void OnCloseBtnClicked() override;

 protected:
  void OnEnabled() override;
  void OnFrame() override;
  void OnParentPanelSet(const engine::Ref<engine::Panel>& panel) override;

 private:
  engine::Ref<engine::Widget> _containerWidget;
  engine::Ref<engine::LocalisedLabel> _titleLocLabel;
  engine::Ref<engine::LocalisedLabel> _descLocLabel;
  engine::Ref<engine::LocalisedLabel> _okBtnLocLabel;
  engine::Ref<engine::Label> _titleLabel;
  engine::Ref<engine::Label> _descLabel;
  float _lifeTime = 5;
  float _currentLifeTime = 5;
  bool _destroyByTimer = false;

  COMPONENT(GameErrorPopup, PopupInfo)
  FIELDS(_containerWidget, _titleLocLabel, _descLocLabel, _okBtnLocLabel, _titleLabel, _descLabel, _lifeTime)
  METHODS(OnOkBtnClicked, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
