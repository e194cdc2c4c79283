/*
 * Adds to the general item views what matters for things held in numbers: the count, the usage
 * limit, the damage and impacts. Each override calls its base first and then changes or adds to
 * the result, so the order of the calls matters. The items must be of the matching consumable
 * type, because the casts to a reference throw otherwise.
 */
#include "ui/shop/supplies/ConsumableViews.h"

#include "data/catalogue/Supplies.h"
#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"
#include "ui/shop/items/Characteristics.h"

namespace GameUI {

REGISTER(ConsumableItemView)
REGISTER(ConsumableInfoView)
REGISTER(BoosterInfoView)
REGISTER(GrenadeInfoView)

void ConsumableItemView::Fill(const ItemRef& item) {
  ShopJexItemViewItem::Fill(item);
  _countPanel->SetActive(item->IsBuyed());
  _countLabel->SetText(std::to_string(dynamic_cast<ConsumableJexItem&>(*item).Count()));
}

ConsumableInfoView::States ConsumableInfoView::DetermineStates() const {
  States states = EquipmentBaseInfoView::DetermineStates();
  // Replaces the base's answer, so a consumable the player owns still counts as not bought and can
  // be offered again, unless it is locked.
  states.NotBuyed = !ItemModel()->IsLocked();
  return states;
}

void ConsumableInfoView::FillCharacteristics() {
  const auto& item = dynamic_cast<ConsumableJexItem&>(*ItemModel());
  // Shown only for an unlocked item of which none are left and which the player isn't using.
  _cantEquipStateViewGO->SetActive(item.Count() <= 0 && !item.IsLocked() && !item.IsUsedByLocalUser());
}

void BoosterInfoView::FillCharacteristics() {
  ConsumableInfoView::FillCharacteristics();
  _healValueLoc->SetTerm(ItemModel()->Desc());
  // Item 7 gives the key "Boosters/b_7_usageLimit".
  _limitCountLoc->SetTerm(Format("Boosters/b_{0}_usageLimit", ItemModel()->ItemID()));
}

GrenadeInfoView::States GrenadeInfoView::DetermineStates() const {
  States states = ConsumableInfoView::DetermineStates();
  // A disabled grenade can't be bought again, even if it is unlocked.
  states.NotBuyed = states.NotBuyed && ItemModel()->State() != ItemStateType::Disable;
  return states;
}

void GrenadeInfoView::FillCharacteristics() {
  ConsumableInfoView::FillCharacteristics();
  const auto& grenade = dynamic_cast<Grenade&>(*ItemModel());
  // Fill's result decides between number and words: the description appears only when it reports
  // no damage to show.
  const bool hasDamage =
      _damageValue->Fill(static_cast<float>(grenade.Damage()), Additional::TextFormat::Number, false);
  for (const engine::Ref<ImpactCharacteristicItem>& impact : _impactItems) {
    impact->SetVisibility(grenade.AdditionalValues().HasImpactType(impact->Type()));
  }
  _descLocLabel->Owner().SetActive(!hasDamage);
  _descLocLabel->SetTerm(hasDamage ? "" : grenade.Desc());
}

}  // namespace GameUI
