/*
 * Declares the popup that asks for a rating. Both buttons close it; neither answer is stored here,
 * so asking again is up to the caller.
 */
#pragma once

#include "engine/ui/LocalisedLabel.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// Asks for a rating in the store.
class RateUsPopup : public PopupInfo {
 public:
  void OnLaterBtnClicked() { Destroy(); }
  void OnRateNowBtnClicked();

 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::LocalisedLabel> _descLocLabel;

  COMPONENT(RateUsPopup, PopupInfo)
  FIELDS(_descLocLabel)
  METHODS(OnLaterBtnClicked, OnRateNowBtnClicked)
};

}  // namespace GameUI::Popups
