#pragma once

#include "economy/BaseUpgrade.h"
#include "engine/core/OrderedMap.h"
#include "profile/KillStreakSlot.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/shop/upgrades/CharacteristicValue.h"
#include "ui/shop/upgrades/UpgradeStateViews.h"

namespace engine {
class AlphaTween;
}
namespace GameUI {
class ItemCharacteristicAmmoLabel;
class ItemCharacteristicSlider;
}  // namespace GameUI

namespace GameUI::Popups {

// Offers the next step of an item's chain, with what it changes. It closes once a purchase has begun; the shop tells
// how that ends.
class UpgradePopup : public PopupInfo {
 public:
  static constexpr const char* UPG_BTN_HAS_BEEN_CLICKED = "UPG_BTN_HAS_BEEN_CLICKED";
  static constexpr const char* FINISH_UPG_BTN_HAS_BEEN_CLICKED = UPG_BTN_HAS_BEEN_CLICKED;

  // The popup for its kind, with the step that leads on from it. The place of the kit counts for killstreaks.
  static engine::Ref<UpgradePopup> Open(IUpgradableJexItem& item,
                                        KillStreakSlot::Slot slot = KillStreakSlot::Slot::None);
  // Without a step it reports that, and closes.
  void Fill(const BaseUpgrade::Ref& upg);

  virtual void OnBuyUpgradeProcessBtnClicked() = 0;
  // Only killstreaks can be finished for gold.
  virtual void OnFinishUpgradingProcessBtnClicked() { Destroy(); }
  virtual void OnFinishCurrentDelayedUpgradeBtnClicked() { OnFinishUpgradingProcessBtnClicked(); }
  void OnFinishUpgradingProcessForFreeBtnClicked();
  void OnCloseBtnClicked() override { Destroy(); }

 protected:
  // It listens also while another popup lies over it.
  void OnCreated() override;
  virtual void FillCharacteristicsPanel(const JexItem& source, const JexItem& reward, bool isInProgress) = 0;
  // It stays only for a step that counts down now.
  void OnBought(bool success, const BaseUpgrade::Ref& bought);

  BaseUpgrade::Ref _upg;
  // By the name of the characteristic.
  engine::OrderedMap<std::string, engine::Ref<CharacteristicValue>> _values;

 private:
  void OnTimeReduced(bool success, const BaseUpgrade::Ref& upg);
  void OnInventoryLoaded();

  engine::Ref<NotBuyedOrInProgressStateView> _notBuyedOrInProgressState;
  engine::Ref<AnotherDelayedUpgradeIsActiveStateView> _anotherDelayedUpgradeIsActiveState;

  COMPONENT(UpgradePopup, PopupInfo)
  FIELDS(_notBuyedOrInProgressState, _anotherDelayedUpgradeIsActiveState, _values)
  METHODS(OnBuyUpgradeProcessBtnClicked, OnFinishUpgradingProcessBtnClicked, OnFinishCurrentDelayedUpgradeBtnClicked,
          OnFinishUpgradingProcessForFreeBtnClicked, OnCloseBtnClicked)
};

class UpgradePopup_Weapon : public UpgradePopup {
 public:
  void HideCloseButton() { _closeBtnGO->SetActive(false); }
  void OnBuyUpgradeProcessBtnClicked() override;

 private:
  using Step = const std::shared_ptr<WeaponUpgrade>&;
  void OnCreated() override;
  void OnAnswer(bool success, Step bought, Step) { OnBought(success, bought); }
  void FillCharacteristicsPanel(const JexItem& source, const JexItem& reward, bool isInProgress) override;

  engine::OrderedMap<std::string, engine::Ref<ItemCharacteristicSlider>> _sliders;
  engine::Ref<ItemCharacteristicAmmoLabel> _ammoSlider;
  engine::Ref<engine::Object> _closeBtnGO;

  COMPONENT(UpgradePopup_Weapon, UpgradePopup)
  FIELDS(_sliders, _ammoSlider, _closeBtnGO)
};

// Its buttons close it with UPG_BTN_HAS_BEEN_CLICKED.
class UpgradePopup_Wear : public UpgradePopup {
 public:
  void OnBuyUpgradeProcessBtnClicked() override;
  void OnFinishUpgradingProcessBtnClicked() override { Destroy(FINISH_UPG_BTN_HAS_BEEN_CLICKED); }
  // It says that fragments are short.
  void TweenShowHover();
  void TweenHideHover();

 private:
  using Step = const std::shared_ptr<WearUpgrade>&;
  void OnCreated() override;
  void OnAnswer(bool success, Step bought, Step) { OnBought(success, bought); }
  void FillCharacteristicsPanel(const JexItem& source, const JexItem& reward, bool isInProgress) override;

  engine::Ref<engine::AlphaTween> _tween;

  COMPONENT(UpgradePopup_Wear, UpgradePopup)
  FIELDS(_tween)
  METHODS(TweenHideHover)
};

class UpgradePopup_Killstreak : public UpgradePopup {
 public:
  // The place of the kit that it is upgraded for, or None.
  void Fill(const BaseUpgrade::Ref& upg, KillStreakSlot::Slot killStreakSlot);
  void OnBuyUpgradeProcessBtnClicked() override;
  void OnFinishUpgradingProcessBtnClicked() override;
  void OnFinishCurrentDelayedUpgradeBtnClicked() override;

 private:
  using Step = const std::shared_ptr<KillStreakUpgrade>&;
  void OnCreated() override;
  void OnAnswer(bool success, Step bought, Step previous, KillStreakSlot::Slot slot, bool forceUnlocked);
  void FillCharacteristicsPanel(const JexItem& source, const JexItem& reward, bool isInProgress) override;

  KillStreakSlot::Slot _killStreakSlot = KillStreakSlot::Slot::None;

  COMPONENT(UpgradePopup_Killstreak, UpgradePopup)
  FIELDS()
};

}  // namespace GameUI::Popups
