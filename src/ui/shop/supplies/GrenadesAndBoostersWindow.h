#pragma once

#include "data/catalogue/ItemTypes.h"
#include "ui/shop/items/FilterPanel.h"
#include "ui/shop/items/ItemsListWindowBase.h"

namespace GameUI {

class PopupInfo;

// A list of what is bought in packs.
class ConsumablesWindow : public ItemsListWindowBase {
 protected:
  ItemActions Actions() override;

 private:
  void OfferPack(const ItemRef& item);

  engine::Ref<PopupInfo> _offer;

  COMPONENT(ConsumablesWindow, ItemsListWindowBase)
  FIELDS()
};

class GrenadesWindow : public ConsumablesWindow {
 public:
  // Those of this slot; None lists all.
  void ShowSlot(GrenadeSlotNumber slot);

 protected:
  void Listen(bool listens) override;
  void Fill() override;
  ContainedItemType StageType() const override { return ContainedItemType::Grenade; }

 private:
  GrenadeSlotNumber _selectedGrenadeSlot = GrenadeSlotNumber::None;

  COMPONENT(GrenadesWindow, ConsumablesWindow)
  FIELDS()
};

class BoostersWindow : public ConsumablesWindow {
 protected:
  void Listen(bool listens) override;
  void Fill() override;
  ContainedItemType StageType() const override { return ContainedItemType::Boosters; }

  COMPONENT(BoostersWindow, ConsumablesWindow)
  FIELDS()
};

class GrenadesAndBoostersTabButton : public BaseFilterButton {
 public:
  NAMED_ENUM_IN_CLASS(Type, None, ExplosiveGrenade, TacticalGrenade, Boosters)
  Type TabType() const { return _tabType; }

 private:
  Type _tabType = Type::None;

  COMPONENT(GrenadesAndBoostersTabButton, BaseFilterButton)
  FIELDS(_tabType)
};

// Holds those two windows, with a tab for each slot of the kit.
class GrenadesAndBoostersWindow : public WindowBase {
 public:
  // Before it is shown: the grenades of a slot, or the boosters.
  void Fill(bool showGrenade, int slotIndex);
  std::string WindowTitle() const override;

 protected:
  void OnCreated() override;
  void OnEnabled() override { ShowTab(); }

 private:
  using TabType = GrenadesAndBoostersTabButton::Type;
  void OnTabBtnClicked(BaseFilterButton& tab);
  void ShowTab();

  engine::Ref<GrenadesWindow> _grenadesWin;
  engine::Ref<BoostersWindow> _boostersWin;
  engine::Ref<BaseFilterPanel> _tabs;
  TabType _tabType = TabType::ExplosiveGrenade;

  COMPONENT(GrenadesAndBoostersWindow, WindowBase)
  FIELDS(_grenadesWin, _boostersWin, _tabs)
};

}  // namespace GameUI
