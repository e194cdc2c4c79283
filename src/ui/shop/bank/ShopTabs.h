#pragma once

#include <memory>

#include "ui/framework/popups/PopupInfo.h"
#include "ui/framework/windows/TabView.h"
#include "ui/shop/CellList.h"

class ShopCost;
namespace Bank {
class BankPremium;
class BankSetPack;
}  // namespace Bank
namespace Chests {
class ChestResult;
enum class ChestType;
}  // namespace Chests
namespace GameUI::Additional {
class TimerPanel;
}

namespace GameUI::Shop {

class FreeGoldItemView;

// The offers of one kind. It stands on its own content, and fills itself each time that is shown.
class BaseShopTab : public TabView {
 public:
  virtual bool HaveAnyItemsToSell() const = 0;
  void Fill();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  virtual void Listen(bool /*listens*/) {}
  virtual void FillCells() = 0;

  CellList _list;

 private:
  engine::Ref<engine::Object> _emptyNote;

  COMPONENT(BaseShopTab, TabView)
  FIELDS(_list, _emptyNote)
};

class CreditsTab : public BaseShopTab {
 public:
  bool HaveAnyItemsToSell() const override;

 private:
  void FillCells() override;

  COMPONENT(CreditsTab, BaseShopTab)
  FIELDS()
};

// Lists the packs of the platform's store, after the gold that an advert pays.
class GoldTab : public BaseShopTab {
 public:
  bool HaveAnyItemsToSell() const override;

 private:
  void Listen(bool listens) override;
  void FillCells() override;
  void OnFreeGoldChestOpened(Chests::ChestType type, const std::shared_ptr<Chests::ChestResult>& drops, bool success);

  engine::Ref<FreeGoldItemView> _freeGoldItemView;

  COMPONENT(GoldTab, BaseShopTab)
  FIELDS(_freeGoldItemView)
};

// Sets of items.
class PacksTab : public BaseShopTab {
 public:
  using PackRef = std::shared_ptr<Bank::BankSetPack>;

  // Those that the player can buy now, in their order; the lobby advertises the same.
  static std::vector<PackRef> PacksOnOffer();
  // In a popup, from which it can be bought.
  static engine::Ref<PopupInfo> ShowDetails(const PackRef& pack);

  bool HaveAnyItemsToSell() const override;
  // Its details open when the tab is next filled with it.
  void SetOpenBankSetPackOnShow(PackRef pack) { _openBankSetPackOnShow = std::move(pack); }

 private:
  void Listen(bool listens) override;
  void FillCells() override;

  PackRef _openBankSetPackOnShow;

  COMPONENT(PacksTab, BaseShopTab)
  FIELDS()
};

// Premium time, and how much of it the player has left.
class PremiumstTab : public BaseShopTab {
 public:
  bool HaveAnyItemsToSell() const override;

 private:
  void Listen(bool listens) override;
  void FillCells() override;
  void OnPremiumBought(const std::shared_ptr<Bank::BankPremium>&, bool) { UpdatePremiumPanelState(); }
  void UpdatePremiumPanelState();

  engine::Ref<Additional::TimerPanel> _premTimerPanel;
  engine::Ref<engine::Object> _premDisabledLocLabelObj;

  COMPONENT(PremiumstTab, BaseShopTab)
  FIELDS(_premTimerPanel, _premDisabledLocLabelObj)
};

}  // namespace GameUI::Shop
