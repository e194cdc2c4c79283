/*
 * Holds the equipment of one kit, which exists only if the kit is bought, so a null pointer is
 * what marks an unbought one. Changes in the parts are gathered into the one static OnChanged
 * event.
 */
#include "profile/UserKit.h"

#include "engine/core/Error.h"
#include "engine/text/Format.h"

UserKit::Equipment::Equipment(int slot, const Items& items)
    : Weapons(slot, items.Weapons),
      View(slot, items.Wears),
      Grenades(slot, items.Grenades),
      Boosters(slot, items.Boosters),
      KillStreaks(slot, items.KillStreaks) {
  // Subscribes after the parts are built, so their first filling raises no OnChanged. The
  // arguments of the events are dropped.
  const auto relay = [this](auto&... changes) { (changes.Add(this, "kit", [](const auto&...) { OnChanged(); }), ...); };
  relay(Weapons.OnSet, Weapons.OnUnset, Weapons.OnSlotFullySet, Weapons.OnSlotFullyUnset);
  relay(View.OnWearDressed, View.OnWearsDressed, View.OnWearUndressed, View.OnAssemblageDressed);
  relay(Grenades.OnSet, Grenades.OnUnset, Boosters.OnSet, Boosters.OnUnset);
  relay(KillStreaks.OnSet, KillStreaks.OnSetGroup, KillStreaks.OnUnset);
}

UserKit::UserKit(int slot, const Items& items) : _slot(slot), _equipment(std::make_unique<Equipment>(slot, items)) {}

void UserKit::Load(const Items& items) {
  if (IsEmpty()) {
    _equipment = std::make_unique<Equipment>(_slot, items);
    return;
  }
  // Fills the existing parts instead of replacing them, so references to them and their listeners
  // stay valid.
  _equipment->Weapons.Load(items.Weapons);
  _equipment->View.Load(items.Wears);
  _equipment->Grenades.Load(items.Grenades);
  _equipment->Boosters.Load(items.Boosters);
  _equipment->KillStreaks.Load(items.KillStreaks);
}

UserKit::Equipment& UserKit::Get() const {
  if (_equipment == nullptr) {
    throw engine::NullReference("The kit isn't bought");
  }
  return *_equipment;
}

std::string UserKit::ToText() const {
  // An unbought kit gives empty texts here, where Get would throw.
  const auto part = [this](auto member) { return IsEmpty() ? std::string() : (_equipment.get()->*member).ToText(); };
  return Format("[UserKit] WeaponSlot={0}\nView={1}\nGrenadeSlot={2}\nBoosterSlot={3}\nKillStreakSlot={4}\n",
                part(&Equipment::Weapons), part(&Equipment::View), part(&Equipment::Grenades),
                part(&Equipment::Boosters), part(&Equipment::KillStreaks));
}
