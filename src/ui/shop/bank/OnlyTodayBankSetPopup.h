#pragma once

#include <memory>

#include "ui/framework/popups/PopupInfo.h"

namespace Bank {
class BankSetPack;
}
namespace engine {
class Label;
class LocalisedLabel;
class TextureWidget;
}  // namespace engine
namespace GameUI {
class BigPriceView;
class DiscountOrHitView;
}  // namespace GameUI

namespace GameUI::Popups {

// Advertises a set pack in the lobby, and sells it while it is on offer. After a purchase, and when money is short, it
// closes with INTERRUPTION_CLOSING_RESULT; for who wants the details, with the std::shared_ptr<Bank::BankSetPack> as
// its data.
class OnlyTodayBankSetPopup : public PopupInfo {
 public:
  using PackRef = std::shared_ptr<Bank::BankSetPack>;

  void Fill(const PackRef& pack);

  void OnBuyByCurBtnClicked();
  void OnInfoBtnClicked() { Destroy(DEFAULT_CLOSING_RESULT, _pack); }
  void OnCloseBtnClicked() override { Destroy(); }

 protected:
  void OnCreated() override;
  // Another popup may have lain over it.
  void OnEnabled() override { StartRoutine(CountDown()); }

 private:
  engine::Routine CountDown();
  void UpdateTimer();
  void OnBuyPackRequestDone(const PackRef& pack, bool result);

  engine::Ref<engine::LocalisedLabel> _setPackTitle;
  engine::Ref<engine::TextureWidget> _icoTexture;
  engine::Ref<engine::Object> _timerPanelGo;
  engine::Ref<engine::Label> _timerLabel;
  engine::Ref<DiscountOrHitView> _discount;
  engine::Ref<BigPriceView> _buyBtnPriceView;
  PackRef _pack;

  COMPONENT(OnlyTodayBankSetPopup, PopupInfo)
  FIELDS(_setPackTitle, _icoTexture, _timerPanelGo, _timerLabel, _discount, _buyBtnPriceView)
  METHODS(OnBuyByCurBtnClicked, OnInfoBtnClicked, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
