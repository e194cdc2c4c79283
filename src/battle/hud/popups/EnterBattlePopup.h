#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// Covers the scene until the battle begins. Who waits long may give up.
class EnterBattlePopup : public PopupInfo {
 public:
  static constexpr float DELAY_FOR_SHOW_CANCEL_BTN_SEC = 10;

  void Fill() { _defaultState->SetActive(true); }
  void OnCancelBtnClicked();

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _defaultState;
  engine::Ref<engine::Object> _cancelBtnGO;
  float _openedAt = 0;

  COMPONENT(EnterBattlePopup, PopupInfo)
  FIELDS(_defaultState, _cancelBtnGO)
  METHODS(OnCancelBtnClicked)
};

}  // namespace GameUI::Popups
