/*
 * Declares the window that sells chests and the cell that shows one of them. The cell knows
 * nothing of buying: it passes itself to the handlers it was given, and they read its chest
 * through ChestModel. The window fills the cells and keeps hold of the one that carries the
 * advert's offer.
 */
#pragma once

#include "economy/ShopChestsManager.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/shop/CellList.h"

namespace engine {
class Label;
class LocalisedLabel;
class SpriteWidget;
}  // namespace engine

namespace GameUI {

class BigPriceView;
class DiscountOrHitView;

// A chest on sale.
class BlackMarketChestItemView : public engine::Component {
 public:
  using Handler = std::function<void(BlackMarketChestItemView&)>;

  // Must come before any click, because calling an empty std::function throws. The window sets the
  // handlers just before it fills the cell.
  void InitCallbacks(Handler onBuy, Handler onOpenByVideo, Handler onInfo);
  // Without the offer of the advert's chest.
  void Fill(const std::shared_ptr<ShopChest>& chest);
  // With it. None when the player never had one.
  void SetOpenWithVideoChest(const InventoryChest* videoChest);
  const std::shared_ptr<ShopChest>& ChestModel() const { return _chest; }

  void OnBuyBtnClicked() { _onBuyBtnClickedHandler(*this); }
  void OnOpenByVideoBtnClicked() { _onOpenByVideoBtnClicked(*this); }
  void OnClickInfo() { _onBtnInfoClicked(*this); }

 private:
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::Label> _nameText;
  engine::Ref<engine::SpriteWidget> _chestSprite;
  // The box into which the sprite of each chest is fitted.
  engine::Vec2 _chestSpriteRectSize{497, 497};
  engine::Ref<BigPriceView> _priceView;
  engine::Ref<DiscountOrHitView> _salePanelView;
  engine::Ref<engine::Object> _openByVideoBtnGO;
  engine::Ref<engine::Object> _openByVideoTimerGO;
  engine::Ref<engine::Label> _openByVideoTimer;

  // Null until Fill. Shared with the shop, so the handlers can keep it beyond the life of the
  // cell.
  std::shared_ptr<ShopChest> _chest;
  Handler _onBuyBtnClickedHandler;
  Handler _onOpenByVideoBtnClicked;
  Handler _onBtnInfoClicked;

  COMPONENT(BlackMarketChestItemView, engine::Component)
  FIELDS(_nameLocLabel, _nameText, _chestSprite, _chestSpriteRectSize, _priceView, _salePanelView, _openByVideoBtnGO,
         _openByVideoTimerGO, _openByVideoTimer)
  METHODS(OnBuyBtnClicked, OnOpenByVideoBtnClicked, OnClickInfo)
};

// Sells chests, which are opened at once. The first one can also be had for an advert.
class BlackMarketWindow : public WindowBase {
 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void Fill();
  // Does nothing when no chest was listed, as there is then no cell for the offer.
  void UpdateVideoChest();
  void OnDurationChanged(const std::shared_ptr<IItemWithDuration>& item);
  void OnChestBought(const std::shared_ptr<ShopChest>& chest, const ShopChestsManager::Drops& drops, bool success);
  void OnChestOpened(Chests::ChestType type, const ShopChestsManager::Drops& drops, bool success);

  CellList _list;
  // The cell that was filled first, which need not be the leftmost. Reset by each Fill.
  engine::Ref<BlackMarketChestItemView> _firstChest;

  COMPONENT(BlackMarketWindow, WindowBase)
  FIELDS(_list)
};

}  // namespace GameUI
