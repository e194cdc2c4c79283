#pragma once

#include <memory>

#include "ui/framework/popups/PopupInfo.h"

namespace Bank {
class BankSetPack;
}
namespace engine {
class LocalisedLabel;
class TextureWidget;
}  // namespace engine

namespace GameUI {
class BigPriceView;
namespace Additional {
class TimerPanel;
}

namespace Popups {

// Tells of a pack that the player's level has brought into the shop for a short time.
class SpecialOfferPopup : public PopupInfo {
 public:
  void Fill(const std::shared_ptr<Bank::BankSetPack>& pack);

  void OnShowBtnClicked();
  void OnCloseBtnClicked() override { Destroy(); }

 protected:
  // The offer may have ended while another popup lay over it.
  void OnEnabled() override { StartRoutine(CloseWhenOver()); }

 private:
  engine::Routine CloseWhenOver();

  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::TextureWidget> _texture;
  engine::Ref<BigPriceView> _priceView;
  engine::Ref<Additional::TimerPanel> _timerPanel;

  std::shared_ptr<Bank::BankSetPack> _pack;

  COMPONENT(SpecialOfferPopup, PopupInfo)
  FIELDS(_nameLocLabel, _texture, _priceView, _timerPanel)
  METHODS(OnShowBtnClicked, OnCloseBtnClicked)
};

}  // namespace Popups
}  // namespace GameUI
