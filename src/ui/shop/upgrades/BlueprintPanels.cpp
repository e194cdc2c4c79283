/*
 * Shows how far an item's blueprints have come and what the player can do next. The craft panel
 * passes the item's blueprint to a small counter and picks its buttons from whether crafting is
 * possible and whether there is a price. The counter listens for blueprint purchases while it is
 * enabled and refreshes itself. A separate bar shows progress towards a count that its caller
 * supplies.
 */
#include "ui/shop/upgrades/BlueprintPanels.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/JexItem.h"
#include "economy/ShopManager.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Slider.h"
#include "foundation/Utils.h"
#include "ui/framework/widgets/ButtonPlate.h"

namespace GameUI {

REGISTER(BlueprintSmallPanel)
REGISTER(CraftItemPanel)
REGISTER(BlueprintUpgradeProgressPanel)

void BlueprintSmallPanel::Fill(const std::shared_ptr<Blueprint>& blueprint) {
  _bp = blueprint;
  FillBPCount(blueprint->CurrentCount(), blueprint->NeededToCraftCount());
}

void BlueprintSmallPanel::FillBPCount(int current, int total) {
  _bpCountLocParams->Set("VALUE", std::to_string(current));
  _bpCountLocParams->Set("VALUE_2", std::to_string(total));
}

void BlueprintSmallPanel::OnEnabled() {
  // Purchases finished while the panel is disabled go unheard, so the count then stands until the
  // next Fill.
  ShopManager::Instance().OnBlueprintsPurchaseRequestDone.Add(this, &BlueprintSmallPanel::OnBlueprintsBought);
}

void BlueprintSmallPanel::OnDisabled() {
  // The manager may already be gone at shutdown; asking first avoids calling Instance() then.
  if (ShopManager::HasInstance()) {
    ShopManager::Instance().OnBlueprintsPurchaseRequestDone.Remove(this, &BlueprintSmallPanel::OnBlueprintsBought);
  }
}

void BlueprintSmallPanel::OnBlueprintsBought(const std::shared_ptr<Blueprint>& blueprint, bool success) {
  // The event covers purchases of any blueprint, and this panel may not have been filled yet.
  // Matching is by ID, and Fill then keeps the object that the event brought.
  if (success && _bp && blueprint->ID() == _bp->ID()) {
    Fill(blueprint);
  }
}

void CraftItemPanel::InitCallbacks(ItemActions::Action onCraftBtnClicked, ItemActions::Action onBuyBtnClicked) {
  _onCraftBtnClicked = std::move(onCraftBtnClicked);
  _onBuyBtnClicked = std::move(onBuyBtnClicked);
}

void CraftItemPanel::Fill(const std::shared_ptr<JexItem>& item) {
  _item = item;
  const std::shared_ptr<Blueprint> blueprint = item->BlueprintRel();
  _bpPanel->Fill(blueprint);

  const bool canBeCrafted = blueprint->CanBeCrafted();
  // Stays 0 when the item can be crafted or has no shop cost. Too few blueprints and a price of 50
  // show both the blueprint button and the priced one. Without a price, a wear gets the craft
  // button, and other items get the blueprint button alone.
  const std::uint32_t fragments = !canBeCrafted && item->ShopCost() ? item->ShopCost()->SelectedBCost() : 0;
  // For a wear, the craft button also leads to its blueprints.
  const bool hasCraftButton = canBeCrafted || (fragments == 0 && item->ItemType() == JexItemType::WEAR);
  _craftBtn->Owner().SetActive(hasCraftButton);
  _buyBlueprintsBtn->Owner().SetActive(!hasCraftButton);
  _buyForBcurBtn->Owner().SetActive(fragments > 0);
  _priceBcurLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(fragments)));
  SetPlate(*_craftBtn, canBeCrafted ? "BtnCraftOrangeV2" : "BtnEquipV2");
  _craftBtnLocLabel->SetTerm(canBeCrafted ? "Gui/txtCraft" : "Gui/btnInCases");
}

void BlueprintUpgradeProgressPanel::Fill(const Blueprint& blueprint, int needed) {
  const bool isCrafted = blueprint.IsCrafted();
  // The casts keep the fraction: 3 of 10 gives 0.3, where integers would give 0. The lower bound
  // of 1 prevents a division by zero when nothing more is needed.
  _slider->SetValue(static_cast<float>(blueprint.CurrentCount()) / static_cast<float>(std::max(needed, 1)));
  _slider->Foreground().Cast<engine::SpriteWidget>()->SetSpriteName(isCrafted ? "SliderBlue" : "SliderGreen");
  // None are needed once the last step is bought.
  const char* format = needed == 0 ? "{0}" : isCrafted ? "{0}[c1c1c1]/{1}[-]" : "{0}/{1}";
  _sliderProgressLabel->SetText(Format(format, blueprint.CurrentCount(), needed));
}

}  // namespace GameUI
