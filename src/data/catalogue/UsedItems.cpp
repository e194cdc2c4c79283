// Whether the player has an item in the selected kit or on the profile, and how it gets there.
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "profile/UserKit.h"

bool Weapon::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  // The order matters: the kit is tested before it is used, and a weapon that isn't bought counts
  // as unused without a look at the slot.
  return kit != nullptr && IsBuyed() && kit->WeaponSlot().IsSet(*this);
}
void Weapon::EquipToLocalUser() {
  if (const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit()) {
    // shared_from_this() needs the weapon to be owned by a shared_ptr already and throws
    // std::bad_weak_ptr otherwise. The same goes for the other items that are equipped this way.
    // The cast needs no check at run time, since this is a Weapon.
    kit->WeaponSlot().Set(std::static_pointer_cast<Weapon>(shared_from_this()), true);
  }
}
bool Wear::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  // Wear is looked up in the view of the kit, not in a slot.
  return kit != nullptr && kit->View().IsDressed(*this);
}
void Wear::EquipToLocalUser() {
  // Without a selected kit the call does nothing, and the caller isn't told.
  if (const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit()) {
    kit->View().Dress(std::static_pointer_cast<Wear>(shared_from_this()));
  }
}
bool Grenade::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  // Unlike for weapons, IsBuyed() isn't asked here.
  return kit != nullptr && kit->GrenadeSlot().IsSet(*this);
}
void Grenade::EquipToLocalUser() {
  if (const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit()) {
    kit->GrenadeSlot().Set(std::static_pointer_cast<Grenade>(shared_from_this()), true);
  }
}
bool Booster::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  return kit != nullptr && kit->BoosterSlot().IsSet(*this);
}
void Booster::EquipToLocalUser() {
  if (const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit()) {
    kit->BoosterSlot().Set(std::static_pointer_cast<Booster>(shared_from_this()));
  }
}
bool KillStreak::IsUsedByLocalUser() const {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  // This IsSet answers with the place where the killstreak is, not with a bool, so it is compared
  // with None.
  return kit != nullptr && kit->KillStreakSlot().IsSet(*this) != KillStreakSlot::Slot::None;
}
bool Card::IsUsedByLocalUser() const {
  // The card belongs to the player and not to a kit, so this works without a selected kit.
  return LocalUser::CardID() == ItemID();
}
void Card::EquipToLocalUser() {
  LocalUser::SetCardId(ItemID());
}
bool Medal::IsUsedByLocalUser() const {
  // A medal may be in any of the slots of the profile.
  return LocalUser::MedalSlot().IsSetToAnySlot(*this);
}
