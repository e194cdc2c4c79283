#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "data/catalogue/Weapon.h"

// The parts on a weapon, one of each kind, and what they add together.
class WeaponPartSlot {
 public:
  using PartRef = std::shared_ptr<WeaponPart>;
  static constexpr int SlotsCount = 7;

  virtual ~WeaponPartSlot() = default;

  // None for a kind without a place.
  PartRef operator[](WeaponPart::Type type) const;
  // In the order of their places.
  std::vector<PartRef> Parts() const;
  bool IsSet(const PartRef& part) const;
  bool IsSet(WeaponPart::Type type) const { return (*this)[type] != nullptr; }

  // By id, as the server gives them for the places 1 to 7; 0 = none.
  void Parse(const std::array<int, SlotsCount>& partIDs);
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

// The parts that the player mounted on a weapon.
class LocalWeaponPartSlot : public WeaponPartSlot {
 public:
  explicit LocalWeaponPartSlot(const ::Weapon& weapon) : _weapon(weapon) {}
  const ::Weapon& Weapon() const { return _weapon; }

 protected:
  const char* ClassName() const override { return "LocalWeaponPartSlot"; }

 private:
  const ::Weapon& _weapon;  // owns this
};
