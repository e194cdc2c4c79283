/*
 * Fills an error popup by terms or with ready texts, and closes it by a button or, if asked, by a
 * timer. Each of these ways gives the same result, so a listener can't tell them apart.
 */
#include "ui/framework/popups/GameErrorPopup.h"

#include "engine/core/Time.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Panel.h"

namespace GameUI::Popups {

REGISTER(GameErrorPopup)

void GameErrorPopup::FillWithLocalization(const std::string& titleTerm, const std::string& textTerm,
                                          const std::string& btnTerm, bool destroyByTimer) {
  _destroyByTimer = destroyByTimer;
  _okBtnLocLabel->SetTerm(btnTerm);
  if (_titleLocLabel) {
    _titleLocLabel->SetTerm(titleTerm);
  }
  if (_descLocLabel) {
    _descLocLabel->SetTerm(textTerm);
  }
}

void GameErrorPopup::FilltWithText(const std::string& title, const std::string& text, bool destroyByTimer) {
  _destroyByTimer = destroyByTimer;
  // A localised label left alive could put its term over the text set below. The button keeps its
  // own, as its caption is a term here too.
  engine::Destroy(_titleLocLabel);
  engine::Destroy(_descLocLabel);
  _titleLabel->SetText(title);
  _descLabel->SetText(text);
  _okBtnLocLabel->SetTerm("Gui/btnOk");
}

void GameErrorPopup::DisableForceUpperCaseModifying() {
  _titleLabel->SetModifier(engine::LabelModifier::None);
  _descLabel->SetModifier(engine::LabelModifier::None);
}

void GameErrorPopup::OnOkBtnClicked() {
  Destroy(IS_CLOSED_BY_USER_OR_TIMOUT);
}

void GameErrorPopup::OnCloseBtnClicked() {
  Destroy(IS_CLOSED_BY_USER_OR_TIMOUT);
}

void GameErrorPopup::OnEnabled() {
  PopupInfo::OnEnabled();
  // Each enabling starts the full time again: with the default of 5, the popup closes once more
  // than 5 seconds of frames have passed.
  _currentLifeTime = _lifeTime;
}

void GameErrorPopup::OnFrame() {
  if (_destroyByTimer) {
    _currentLifeTime -= engine::Time::Frame();
    if (_currentLifeTime < 0) {
      Destroy(IS_CLOSED_BY_USER_OR_TIMOUT);
    }
  }
}

void GameErrorPopup::OnParentPanelSet(const engine::Ref<engine::Panel>& panel) {
  // The new target has to be set before the anchors are renewed from it.
  _containerWidget->AnchorTo(engine::Ref<engine::Object>(panel->Owner()));
  _containerWidget->ResetAndUpdateAnchors();
}

}  // namespace GameUI::Popups
