#pragma once

#include <map>

#include "ui/shop/kits/SlotViews.h"
#include "ui/shop/kits/UIKitViewItem.h"

class Booster;
class Grenade;
namespace engine {
class Panel;
class ScrollView;
}  // namespace engine

namespace GameUI {

// The list of the player's kits, and the slots of one of them. A template may leave out the list and any slot.
class KitSlotsViewPanel : public engine::Component {
 public:
  using KitRef = std::shared_ptr<UserKit>;

  // It hears of every click on a kit, also on one that isn't bought.
  void InitCallbacks(std::function<void(UIKitViewItem&)> onKitSelected) { _onKitSelected = std::move(onKitSelected); }
  virtual void Fill(const KitRef& kit);
  // Nothing for none, and for one that isn't bought.
  void FillSlots(const KitRef& kit);
  void FillSkinButton(const UserKit& kit);
  void HideEmptySlots();
  // Unless forced, a hidden panel does it when it is shown.
  void Reposition(bool force);
  // Selects a bought kit.
  virtual void OnKitItemClicked(UIKitViewItem& view);
  virtual void FillNewItemNotificationsPanels();
  void FillNewUpgradeItemNotification();

 protected:
  virtual void FillKitsScrollView() { FillKitViews(WeaponSlot::SlotType::Main); }
  virtual void UpdateCharacter3DModelView();
  // How many the slots show.
  virtual int CountOf(const std::shared_ptr<Grenade>& grenade) const;
  virtual int CountOf(const std::shared_ptr<Booster>& booster) const;
  // Each cell pictures this weapon of its kit.
  void FillKitViews(WeaponSlot::SlotType slotToShow);
  void HideKits(const std::function<bool(const UserKit&)>& isHidden);
  void FillConsumableSlots(const UserKit& kit);

  void OnEnabled() override;

 private:
  engine::Ref<engine::ScrollView> _uiKitsScrollView;
  engine::Ref<engine::Grid> _uiKitsGrid;
  engine::Ref<engine::Panel> _uiKitScrollViewPanel;
  engine::Ref<WeaponSlotView> _mainWpnSlotView;
  engine::Ref<WeaponSlotView> _sidearmWpnSlotView;
  engine::Ref<WeaponSlotView> _thirdWpnSlotView;
  engine::Ref<WearSlotView> _maskSlotView;
  engine::Ref<WearSlotView> _armorSlotView;
  engine::Ref<SkinWearSlotView> _skinSlotView;
  engine::Ref<BoostSlotView> _explosiveGrenadeSlotView;
  engine::Ref<BoostSlotView> _tacticalGrenadeSlotView;
  engine::Ref<BoostSlotView> _boosterSlotView;
  engine::Ref<KillStreakSlotView> _killStreak_1;
  engine::Ref<KillStreakSlotView> _killStreak_2;

  std::map<int, engine::Ref<UIKitViewItem>> _kitViews;  // by the kit's number
  std::function<void(UIKitViewItem&)> _onKitSelected;
  bool _needRepositionOnEnable = false;

  COMPONENT(KitSlotsViewPanel, engine::Component)
  FIELDS(_uiKitsScrollView, _uiKitsGrid, _uiKitScrollViewPanel, _mainWpnSlotView, _sidearmWpnSlotView,
         _thirdWpnSlotView, _maskSlotView, _armorSlotView, _skinSlotView, _explosiveGrenadeSlotView,
         _tacticalGrenadeSlotView, _boosterSlotView, _killStreak_1, _killStreak_2)
};

}  // namespace GameUI
