/*
 * Declares the offer of a set pack and the popup that shows what the pack gave, each with its own
 * class of cell. Both popups hold a CellList, fill it from the pack and lay it out again when
 * their parent panel is set. The offer tells its opener how the player wants to pay by the string
 * passed to Destroy; closing either popup passes none.
 */
#pragma once

#include "economy/BankSetPack.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/shop/CellList.h"

namespace engine {
class Label;
class LocalisedLabel;
class SpriteWidget;
class TextureWidget;
}  // namespace engine

namespace GameUI {
class BankSetPriceView;
class RarityView;
namespace Additional {
class TimerPanel;
}
}  // namespace GameUI

namespace GameUI::Popups {

// An item of a set pack on offer.
class BankSetsPopupScrollItem : public engine::Component {
 public:
  // Sets each of the cell's widgets on every call, so nothing of an earlier item stays behind when
  // a cell is filled again.
  void Fill(const Bank::BankSetPack::BankSetItem& item);

 private:
  engine::Ref<engine::TextureWidget> _tex;
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _countLabel;
  engine::Ref<engine::SpriteWidget> _rarityBackground;
  // Active only when the item's ItemType is BLUEPRINT.
  engine::Ref<engine::Object> _blueprintBackground;
  engine::Ref<engine::LocalisedLabel> _itemLocType;
  engine::Ref<engine::Label> _belongLabel;  // the weapon that a part fits

  COMPONENT(BankSetsPopupScrollItem, engine::Component)
  FIELDS(_tex, _nameLocLabel, _nameLabel, _countLabel, _rarityBackground, _blueprintBackground, _itemLocType,
         _belongLabel)
};

// What a set pack holds and costs. Its opener buys.
class BankSetsPopup : public PopupInfo {
 public:
  // The two buy buttons differ only in which of these results they pass, so the opener must
  // compare with both.
  static constexpr const char* BUY_BY_COINS = "BUY_BY_COINS";
  static constexpr const char* BUY_BY_GEMS = "BUY_BY_GEMS";

  void Fill(const std::shared_ptr<Bank::BankSetPack>& pack);

  void OnBuyByCoinsBtnClicked() { Destroy(BUY_BY_COINS); }
  void OnBuyByGemsBtnClicked() { Destroy(BUY_BY_GEMS); }
  void OnCloseBtnClicked() override { Destroy(); }

 protected:
  // The layout depends on the panels around the list, so what Fill has arranged is arranged again
  // once the popup gets its parent.
  void OnParentPanelSet(const engine::Ref<engine::Panel>&) override { _list.Reposition(); }

 private:
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  // Active from a discount of 1 percent.
  engine::Ref<engine::Object> _discounts_Panel;
  engine::Ref<engine::Label> _discount_1_Label;
  engine::Ref<Additional::TimerPanel> _timerPanel;
  engine::Ref<BankSetPriceView> _priceView;
  CellList _list;

  COMPONENT(BankSetsPopup, PopupInfo)
  FIELDS(_nameLocLabel, _discounts_Panel, _discount_1_Label, _timerPanel, _priceView, _list)
  METHODS(OnBuyByCoinsBtnClicked, OnBuyByGemsBtnClicked, OnCloseBtnClicked)
};

// An item that a set pack gave.
class BankSetPurchasedPopupItem : public engine::Component {
 public:
  // Hidden, and logged, for one that can't be shown.
  void Fill(const Bank::BankSetPack::BankSetItem& item);

 private:
  engine::Ref<engine::TextureWidget> _iconTexture;
  // Hidden for currencies.
  engine::Ref<RarityView> _rarityView;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _countLabel;
  // Takes its natural size after each change of sprite, so that it isn't stretched to the size of
  // the one before.
  engine::Ref<engine::SpriteWidget> _itemType;

  COMPONENT(BankSetPurchasedPopupItem, engine::Component)
  FIELDS(_iconTexture, _rarityView, _nameLabel, _countLabel, _itemType)
};

// What a set pack gave.
class BankSetPurchasedPopup : public PopupInfo {
 public:
  // See MenuPopups.
  static void ShowInMenu(const std::shared_ptr<Bank::BankSetPack>& pack);
  // Lists Received(), whereas the offer lists Items(). The cells are laid out straight after they
  // are filled.
  void Fill(const std::shared_ptr<Bank::BankSetPack>& pack);
  void OnCloseBtnClicked() override { Destroy(); }

 protected:
  void OnParentPanelSet(const engine::Ref<engine::Panel>&) override { _list.Reposition(); }

 private:
  engine::Ref<engine::LocalisedLabel> _setPackTitle;
  // Its term also mentions credits when the pack has paid something back.
  engine::Ref<engine::LocalisedLabel> _gotLabel;
  CellList _list;

  COMPONENT(BankSetPurchasedPopup, PopupInfo)
  FIELDS(_setPackTitle, _gotLabel, _list)
  METHODS(OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
