#pragma once

#include "battle/hud/BattleTypes.h"
#include "ui/shop/kits/KitSlotsViewPanel.h"

class Booster;
class Grenade;
namespace GameUI::Battle {
class InGameConsumableItemsManager;
}

namespace GameUI {

// The kits inside a battle: the chosen one goes to the local player for his next spawn. Grenades and boosters show what
// is left of them, and can be bought. A mode's template leaves out the slots that the mode has no use for.
class KitSlotsInGameViewPanel : public KitSlotsViewPanel {
 public:
  void Init(std::shared_ptr<Battle::InGameConsumableItemsManager> consumableItemsManager,
            const engine::Ref<FirstLookBattlePlayer>& localPlayer);
  void Fill(const KitRef& kit) override;
  void SetSelectedKitSlot(const KitRef& kit);
  void OnKitItemClicked(UIKitViewItem& view) override;

  void OnBuyExplosiveGrenadeBtnClicked() { BuyGrenade(GrenadeSlotNumber::Explosive); }
  void OnBuyTacticalGrenadeBtnClicked() { BuyGrenade(GrenadeSlotNumber::Tactical); }
  void OnBuyBoosterBtnClicked();

 protected:
  void FillKitsScrollView() override;
  void FillNewItemNotificationsPanels() override {}
  void UpdateCharacter3DModelView() override {}
  int CountOf(const std::shared_ptr<Grenade>& grenade) const override;
  int CountOf(const std::shared_ptr<Booster>& booster) const override;

 private:
  // With an error line when there is none.
  bool HasConsumables(const char* operation) const;
  void BuyGrenade(GrenadeSlotNumber slot);
  void UpdateConsumables();
  void UpdateBuyBtnState(const engine::Ref<engine::Button>& button, const JexItem* item) const;

  engine::Ref<engine::Button> _buyExplosiveGrenadeBtn;
  engine::Ref<engine::Button> _buyTacticalGrenadeBtn;
  engine::Ref<engine::Button> _buyBoosterBtn;

  KitRef _kitModel;
  std::shared_ptr<Battle::InGameConsumableItemsManager> _consumableItemsManager;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;

  COMPONENT(KitSlotsInGameViewPanel, KitSlotsViewPanel)
  FIELDS(_buyExplosiveGrenadeBtn, _buyTacticalGrenadeBtn, _buyBoosterBtn)
  METHODS(OnBuyExplosiveGrenadeBtnClicked, OnBuyTacticalGrenadeBtnClicked, OnBuyBoosterBtnClicked)
};

// Lists the kits by their knives, also those that lack a gun.
class KitSlotsInGameViewPanel_DEATHMATCH_KNIVES : public KitSlotsInGameViewPanel {
 protected:
  void FillKitsScrollView() override { FillKitViews(WeaponSlot::SlotType::Third); }

  COMPONENT(KitSlotsInGameViewPanel_DEATHMATCH_KNIVES, KitSlotsInGameViewPanel)
  FIELDS()
};

}  // namespace GameUI
