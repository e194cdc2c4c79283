#pragma once

#include <memory>
#include <string>

#include "data/catalogue/Weapon.h"
#include "engine/core/Object.h"
#include "engine/core/OrderedMap.h"

class WeaponPartViewController;

// How a part is mounted.
NAMED_ENUM(WeaponPartBindingType, Any, UpDown, Lateral)

// The place for one part on a weapon's model. An adapter extends it by a slot of its own.
class WeaponViewSlot {
  using ObjectRef = engine::Ref<engine::Object>;

 public:
  WeaponViewSlot() = default;
  // Without a default part, what the container holds already counts as that.
  explicit WeaponViewSlot(const ObjectRef& slotContainer, const ObjectRef& defaultPart = nullptr);

  WeaponPartBindingType Compatibility() const { return _slotCompatibility; }
  const ObjectRef& SlotContainer() const { return _slotContainer; }
  bool IsExtended() const { return _extend != nullptr; }
  engine::Ref<WeaponPartViewController> CurrentAttachedPartView() const;
  // Empty without a part.
  std::string AttachedPartSystemName() const;

  // The part that was there goes back to the pool.
  void Attach(const engine::Ref<WeaponPartViewController>& partView);
  // The part goes back to the pool, an adapter is destroyed, and the default part shows again.
  void Dettach();
  void ExtendSlot(const ObjectRef& adapter, WeaponViewSlot extension);

 private:
  void RemoveExtension();
  void EmptyContainer();

  WeaponPartBindingType _slotCompatibility = WeaponPartBindingType::Any;
  ObjectRef _slotContainer;
  ObjectRef _defaultPartView;
  std::shared_ptr<WeaponViewSlot> _extend;
  engine::Ref<WeaponPartViewController> _currentAttachedPartView;

  FIELDS(FIELD_AS(_slotCompatibility, "slotСompatibility"), FIELD_AS(_slotContainer, "slotContainer"),
         FIELD_AS(_defaultPartView, "defaultPartView"))
};

using WeaponSlotSerializedDictionary = engine::OrderedMap<WeaponPart::Type, WeaponViewSlot>;

// None when the model has no such slot, or the slot no part.
engine::Ref<WeaponPartViewController> AttachedPart(const WeaponSlotSerializedDictionary& slots, WeaponPart::Type type);
