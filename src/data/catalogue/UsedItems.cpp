// Whether the player has an item in the selected kit or on the profile.
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "profile/UserKit.h"

bool Weapon::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  return kit != nullptr && IsBuyed() && kit->WeaponSlot().IsSet(*this);
}
bool Wear::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  return kit != nullptr && kit->View().IsDressed(*this);
}
bool Grenade::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  return kit != nullptr && kit->GrenadeSlot().IsSet(*this);
}
bool Booster::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  return kit != nullptr && kit->BoosterSlot().IsSet(*this);
}
bool KillStreak::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  return kit != nullptr && kit->KillStreakSlot().IsSet(*this) != KillStreakSlot::Slot::None;
}
bool Card::IsUsedByLocalUser() const {
  return LocalUser::CardID() == ItemID();
}
void Card::EquipToLocalUser() {
  LocalUser::SetCardId(ItemID());
}
bool Medal::IsUsedByLocalUser() const {
  return LocalUser::MedalSlot().IsSetToAnySlot(*this);
}
