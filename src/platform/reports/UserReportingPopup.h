/*
 * Declares a report form that is in one of five view states, with a list of view objects ordered
 * like those states. The private methods make the report, fill and clear the form and change the
 * state, while the public ones answer the widgets. The inputs, the type list and the labels are
 * held as engine references.
 */
#pragma once

#include "engine/ui/Pictures.h"
#include "engine/ui/PopupList.h"
#include "engine/ui/TextInput.h"
#include "platform/reports/UserReportingManager.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// The form with which a player tells the makers of a problem.
class UserReportingPopup : public PopupInfo {
 public:
  // The order matters beyond this enum: _stateViews follows it, so Loading goes with element 0 and
  // SubmittingFailed with element 4. A state put in between shifts the views after it.
  enum class ViewState { Loading, Creating, Submitting, SubmittingSuccess, SubmittingFailed };

  void OnSubmitBtnClicked();
  void OnCancelBtnClicked() { Destroy(); }
  void OnDescriptionTextChanged();

 protected:
  void OnStarted() override;
  void OnPopupWasDestroyed() override;

 private:
  engine::Routine CreateReport();
  void InitForm();
  void ClearForm();
  UserReportingManager::ReportType RType() const;
  void SetViewState(ViewState state);

  engine::Ref<engine::Widget> _mainWidget;
  engine::Ref<engine::Object> _closeBtn;
  // In the order of the states.
  std::vector<engine::Ref<engine::Object>> _stateViews;
  engine::Ref<engine::TextureWidget> _screenshotThumbnailTex;
  engine::Ref<engine::TextInput> _summaryInput;
  engine::Ref<engine::TextInput> _emailInput;
  engine::Ref<engine::TextInput> _descriptionInput;
  engine::Ref<engine::PopupList> _reportTypeDropdownList;
  engine::Ref<engine::Label> _descriptionLengthLabel;
  engine::Ref<engine::Label> _submittingProgressLabel;

  // A member that is renamed above has to be renamed in these lists too.
  COMPONENT(UserReportingPopup, PopupInfo)
  FIELDS(_mainWidget, _closeBtn, _stateViews, _screenshotThumbnailTex, _summaryInput, _emailInput, _descriptionInput,
         _reportTypeDropdownList, _descriptionLengthLabel, _submittingProgressLabel)
  METHODS(OnSubmitBtnClicked, OnCancelBtnClicked, OnDescriptionTextChanged)
};

}  // namespace GameUI::Popups
