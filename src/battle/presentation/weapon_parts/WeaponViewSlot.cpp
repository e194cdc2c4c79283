/*
 * Mounts one part in a container on the model, hides the default part meanwhile, and sends
 * replaced parts to the pool. After ExtendSlot the slot passes Attach and CurrentAttachedPartView
 * on to the nested slot on the adapter, while its own _currentAttachedPartView stays null. Dettach
 * undoes either form.
 */
#include "battle/presentation/weapon_parts/WeaponViewSlot.h"

#include "battle/presentation/weapon_parts/WeaponPartViewController.h"
#include "engine/core/Log.h"
#include "foundation/PoolWrapper.h"
#include "foundation/Utils.h"

namespace {
void SendToPool(const engine::Ref<engine::Object>& part) {
  if (PoolWrapper::HasInstance()) {
    PoolWrapper::Instance().AddObjectToPool(GroupKey::WeaponParts, part);
  }
}
}  // namespace

WeaponViewSlot::WeaponViewSlot(const ObjectRef& slotContainer, const ObjectRef& defaultPart)
    : _slotContainer(slotContainer), _defaultPartView(defaultPart) {
  if (!defaultPart && slotContainer->ChildCount() > 0) {
    engine::Log::Info(Format("Slot already contain some objects ({0})  ", slotContainer->ChildCount()));
    _defaultPartView = slotContainer->Child(0);
  }
}

engine::Ref<WeaponPartViewController> WeaponViewSlot::CurrentAttachedPartView() const {
  return _extend ? _extend->CurrentAttachedPartView() : _currentAttachedPartView;
}
std::string WeaponViewSlot::AttachedPartSystemName() const {
  const engine::Ref<WeaponPartViewController> part = CurrentAttachedPartView();
  return part ? part->Name() : "";
}

void WeaponViewSlot::Attach(const engine::Ref<WeaponPartViewController>& partView) {
  if (_extend) {
    _extend->Attach(partView);
  } else {
    // Mounting the part that is already there must not send it to the pool while it stays in use.
    if (_currentAttachedPartView && _currentAttachedPartView != partView) {
      SendToPool(_currentAttachedPartView->Owner());
    }
    partView->Owner().SetParent(_slotContainer, false);
    _currentAttachedPartView = partView;
  }
  // Applies to both branches: this slot's default part is hidden even when the new part hangs on
  // the adapter.
  Vexil::Utils::ChangeGameObjectActiveState(_defaultPartView, false);
}

void WeaponViewSlot::ExtendSlot(const ObjectRef& adapter, WeaponViewSlot extension) {
  // What hangs in the slot itself makes room.
  EmptyContainer();
  _extend = std::make_shared<WeaponViewSlot>(std::move(extension));
  // The adapter comes in after EmptyContainer, whose loop would otherwise send it to the pool as
  // well.
  adapter->SetParent(_slotContainer, false);
}

void WeaponViewSlot::Dettach() {
  if (_extend) {
    RemoveExtension();
  } else {
    EmptyContainer();
  }
  Vexil::Utils::ChangeGameObjectActiveState(_defaultPartView, true);
}

void WeaponViewSlot::RemoveExtension() {
  // Has to precede the exchange below, after which the lookup would see this slot's own null part.
  if (const engine::Ref<WeaponPartViewController> part = CurrentAttachedPartView()) {
    SendToPool(part->Owner());
  }
  const ObjectRef container = std::exchange(_extend, nullptr)->_slotContainer;
  if (container && container->Parent()) {
    // The slot keeps no reference to the adapter, so it is reached as the parent of the nested
    // container.
    engine::DestroyNow(container->Parent());
  } else {
    engine::Log::Error("Dettaching Extend that doesn't exist. DeathDummy?");
  }
}

void WeaponViewSlot::EmptyContainer() {
  // Counts down because a child that leaves shifts those behind it: three children are visited as
  // 2, 1, 0. Without a container the index starts at -1 and the loop is skipped.
  for (int i = _slotContainer ? _slotContainer->ChildCount() - 1 : -1; i >= 0; --i) {
    if (const ObjectRef child = _slotContainer->Child(i); child != _defaultPartView) {
      SendToPool(child);
    }
  }
  _currentAttachedPartView = nullptr;
}

engine::Ref<WeaponPartViewController> AttachedPart(const WeaponSlotSerializedDictionary& slots, WeaponPart::Type type) {
  const auto slot = slots.find(type);
  return slot == slots.end() ? nullptr : slot->second.CurrentAttachedPartView();
}
