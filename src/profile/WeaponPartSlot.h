#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/catalogue/Weapon.h"
#include "engine/core/Event.h"
#include "profile/ChangeSender.h"

namespace GameLogic::JSON {
struct JSON_InventoryWeapon;
}

// The parts on a weapon, one of each kind, and what they add together.
class WeaponPartSlot {
 public:
  using PartRef = std::shared_ptr<WeaponPart>;
  static constexpr int SlotsCount = 7;
  using IDs = std::array<int, SlotsCount>;

  virtual ~WeaponPartSlot() = default;

  // None for a kind without a place.
  PartRef operator[](WeaponPart::Type type) const;
  // In the order of their places.
  std::vector<PartRef> Parts() const;
  bool IsSet(const PartRef& part) const;
  bool IsSet(WeaponPart::Type type) const { return (*this)[type] != nullptr; }

  // By id, as the server gives them for the places 1 to 7; 0 = none.
  void Parse(const IDs& partIDs);
  IDs PartIDs() const;
  // The part goes to the place of its kind; none or an unknown one empties the given place.
  void FindInShopAndSet(int partID, int slot);

  float TotalFireratePercent() const { return Total(&WeaponPart::FireratePercent); }
  float TotalRangePoints() const { return Total(&WeaponPart::RangePoint); }
  float TotalDamagePercent() const { return Total(&WeaponPart::DamagePercent); }
  float TotalAccuraryPoints() const { return Total(&WeaponPart::AccuraryPoint); }
  float TotalAmmoTotalPercent() const { return Total(&WeaponPart::AmmoTotalPercent); }
  float TotalPowerPoints() const { return Total(&WeaponPart::Power); }

  std::string ToText() const;

 protected:
  virtual const char* ClassName() const { return "WeaponPartSlot"; }
  // False when the part is none, or of a kind without a place.
  bool SetSlot(const PartRef& part, PartRef& previous, bool& haveChanges);
  bool ResetSlot(const PartRef& part, bool& haveChanges);

 private:
  static bool HasPlace(WeaponPart::Type type);
  PartRef& Place(WeaponPart::Type type) { return _parts[static_cast<std::size_t>(type) - 1]; }
  template <class T>
  float Total(T (WeaponPart::*value)() const) const {
    float sum = 0;
    for (const PartRef& part : Parts()) {
      sum += static_cast<float>((part.get()->*value)());
    }
    return sum;
  }

  std::array<PartRef, SlotsCount> _parts;
};

// The parts that the player mounted on a weapon. They go with it into every kit.
class LocalWeaponPartSlot : public WeaponPartSlot, public engine::EventTarget {
 public:
  // The new part and the one before. Both are none when several changed at once.
  engine::Event<const ::Weapon&, const PartRef&, const PartRef&> OnSet;
  engine::Event<const ::Weapon&, const PartRef&> OnUnset;
  // The server took the changes, or refused them and the parts are again what they were.
  engine::Event<> OnResponse;

  explicit LocalWeaponPartSlot(const ::Weapon& weapon);
  const ::Weapon& Weapon() const { return _weapon; }

  using WeaponPartSlot::Parse;
  // As the server knows them. What the player has changed, and not sent yet, stays.
  void Parse(const GameLogic::JSON::JSON_InventoryWeapon& json);
  // After an upgrade: takes over the parts of the weapon that this one replaced, and sends what the server doesn't
  // know.
  void CopyValuesFromPrevUpgradeLevel(const LocalWeaponPartSlot* partsSlotToCopy);
  // Until the purchase is answered nothing is sent: the server may have the better weapon already, and would refuse
  // parts for this one. They go with it.
  void AwaitUpgrade(const std::shared_ptr<AjaxRequest>& purchase) { _upgrade = purchase; }
  // Without telling the server.
  void Clear();

  // Whether that changed anything. Only the callback is optional; nothing is sent.
  bool Set(const PartRef& part, bool useCallback);
  void Unset(const PartRef& part);
  // Sent at once.
  void Set(const std::vector<PartRef>& parts);
  // False when there is nothing to send now: then no response comes.
  bool SendChangesToAjax();

 protected:
  const char* ClassName() const override { return "LocalWeaponPartSlot"; }

 private:
  void OnAnswer(bool isAgreed);

  const ::Weapon& _weapon;  // owns this
  // What the server knows; none until it told or agreed to something. And what it was asked for last.
  std::optional<IDs> _confirmed;
  IDs _sent{};
  std::weak_ptr<AjaxRequest> _upgrade;
  ChangeSender _sender;
};
