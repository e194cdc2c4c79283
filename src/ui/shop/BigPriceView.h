#pragma once

#include <optional>
#include <string>

#include "data/catalogue/ShopCost.h"
#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace engine {
class Button;
class Label;
class SpriteWidget;
}  // namespace engine

namespace GameUI {

// A price with the icon of its currency and the background of the button that it stands on.
class BigPriceView : public engine::Component {
 public:
  // Hidden without a price, and for an amount of 0 unless zeros are wanted. A previous price has a paler icon.
  virtual void FillWithInGameCurrency(const ShopCost* cost, bool isPrev, bool showLabelsWithZeros);
  void FillWithInGameCurrency(const std::optional<ShopCost>& cost, bool isPrev, bool showLabelsWithZeros) {
    FillWithInGameCurrency(cost ? &*cost : nullptr, isPrev, showLabelsWithZeros);
  }
  // A price in real money, as the store writes it.
  virtual void FillWithRealCurrency(const std::string& realCurrencyPrice);
  void SetButtonEnabled(bool enabled);

 protected:
  void OnCreated() override;
  virtual std::uint32_t GetPrice(const ShopCost& cost) const;
  virtual void PrepareButtonView(const ShopCost& cost, bool isPrev);
  // An empty name hides that sprite.
  virtual void PrepareButtonView(const std::string& currencySpriteName, const std::string& backgroundSpriteName);

 private:
  engine::Ref<engine::Label> _priceLabel;
  engine::Ref<engine::SpriteWidget> _currencySprite;
  engine::Ref<engine::SpriteWidget> _currencyBackgroundSprite;
  engine::Ref<engine::Button> _btn;
  engine::Ref<engine::Object> _goldRim;  // only around prices in gold
  bool _changeColor = false;
  engine::Colour _vcurColor = engine::Colour::FromBytes(0xAD, 0xD9, 0xCD);
  engine::Colour _rcurColor = engine::Colour::FromBytes(0xFF, 0xC2, 0x33);
  engine::Colour _pcurColor = engine::Colour::FromBytes(0xCF, 0x57, 0xFF);
  engine::Colour _bcurColor = engine::Colour::FromBytes(0xFB, 0xC9, 0x00);
  engine::Vec3 _priceLabelWithCurrencyIconPos;

  COMPONENT(BigPriceView, engine::Component)
  FIELDS(_priceLabel, _currencySprite, _currencyBackgroundSprite, _btn, _goldRim, _changeColor, _vcurColor, _rcurColor,
         _pcurColor, _bcurColor)
};

}  // namespace GameUI
