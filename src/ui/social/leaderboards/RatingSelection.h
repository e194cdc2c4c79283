#pragma once

#include "ui/framework/windows/ButtonWithLimitedAccess.h"
#include "ui/framework/windows/WindowBase.h"

namespace GameUI {

// The way to the best players and to the best clans.
class RatingSelection : public WindowBase {
 public:
  void OnTopPlayersBtnClicked();
  void OnTopClansBtnClicked();

 protected:
  void OnEnabled() override;

 private:
  engine::Ref<AccessLimition::ButtonWithLimitedAccess> _openTopClansBtn;

  COMPONENT(RatingSelection, WindowBase)
  FIELDS(_openTopClansBtn)
  METHODS(OnTopPlayersBtnClicked, OnTopClansBtnClicked)
};

}  // namespace GameUI
