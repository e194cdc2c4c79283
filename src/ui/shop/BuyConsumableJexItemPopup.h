#pragma once

#include "data/catalogue/ShopCost.h"
#include "ui/framework/popups/PopupInfo.h"

class Booster;
class Grenade;
class JexItem;
namespace engine {
class Label;
class LocalisedLabel;
class TextureWidget;
}  // namespace engine

namespace GameUI {
class BigPriceView;
}

namespace GameUI::Popups {

// Offers a pack of grenades or boosters, in the menu and in a battle. Its opener buys.
class BuyConsumableJexItemPopup : public PopupInfo {
 public:
  // Any other result means no.
  static constexpr const char* ON_BUY_BTN_CLICKED = "ON_BUY_BTN_CLICKED";

  void Fill(const Grenade& grenade);
  void Fill(const Booster& booster);

  void OnBuyBtnClicked() { Destroy(ON_BUY_BTN_CLICKED); }
  void OnCloseBtnClicked() override { Destroy(); }

 private:
  void Fill(const JexItem& item, const std::string& kind, DurationType pack);

  engine::Ref<engine::LocalisedLabel> _titleLocLabel;
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::TextureWidget> _tex;
  engine::Ref<engine::Label> _countLabel;
  engine::Ref<BigPriceView> _priceView;

  COMPONENT(BuyConsumableJexItemPopup, PopupInfo)
  FIELDS(_titleLocLabel, _nameLocLabel, _nameLabel, _tex, _countLabel, _priceView)
  METHODS(OnBuyBtnClicked, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
