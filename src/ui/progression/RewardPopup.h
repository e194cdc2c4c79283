#pragma once

#include "data/catalogue/ShopCost.h"
#include "ui/framework/popups/PopupInfo.h"

namespace engine {
class Label;
class TextureWidget;
}  // namespace engine

namespace GameUI::Popups {

// Tells the player that he got an amount of a currency.
class RewardPopup : public PopupInfo {
 public:
  // See MenuPopups.
  static void ShowInMenu(int rewardCount, ShopCost::Currency currency);
  void Fill(int rewardCount, ShopCost::Currency currency);
  // Before a picture that fills the screen.
  void FillWithBackground(int rewardCount, ShopCost::Currency currency);
  void OnOKBtnClicked();
  void OnCloseBtnClicked() override { OnOKBtnClicked(); }

 private:
  engine::Ref<engine::Label> _rewardCount;
  engine::Ref<engine::TextureWidget> _rewardCurrencySprite;
  engine::Ref<engine::Object> _background;
  engine::Ref<engine::TextureWidget> _backgroundTex;

  COMPONENT(RewardPopup, PopupInfo)
  FIELDS(_rewardCount, _rewardCurrencySprite, _background, _backgroundTex)
  METHODS(OnOKBtnClicked)
};

}  // namespace GameUI::Popups
