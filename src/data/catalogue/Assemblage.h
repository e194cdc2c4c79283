#pragma once

#include <memory>
#include <vector>

#include "data/catalogue/JexItem.h"

class Wear;
class Weapon;

// Wears and weapons that are sold together.
class Assemblage : public JexItem {
 public:
  // An element of the list of sets. Throws Overflow for an id that needs more than 16 bits.
  explicit Assemblage(const engine::JsonNode& json);

  std::uint16_t ID() const { return static_cast<std::uint16_t>(ItemID()); }
  // A term.
  const std::string& DescAdditional() const { return _descAdditional; }
  const std::vector<std::shared_ptr<Wear>>& Wears() const { return _wears; }
  const std::vector<std::shared_ptr<Weapon>>& Weapons() const { return _weapons; }
  // Wears, then weapons.
  std::vector<std::shared_ptr<JexItem>> Items() const;

  // Finds the set's items in the shop; called whenever that has loaded.
  void SyncWithShop();

  // The highest of its wears.
  int NeedLvl() const override;
  // All of it; true for a set without items, like the next one.
  bool IsBuyed() const override;
  bool IsDressed() const;
  // Credits and gold for all items, and for those that the player doesn't own.
  std::uint32_t TotalVCost() const { return Cost(::ShopCost::Currency::VCur, true); }
  std::uint32_t TotalRCost() const { return Cost(::ShopCost::Currency::RCur, true); }
  std::uint32_t LeftVCost() const { return Cost(::ShopCost::Currency::VCur, false); }
  std::uint32_t LeftRCost() const { return Cost(::ShopCost::Currency::RCur, false); }

  // By id. An item of the first form may be of any type.
  bool Contain(const std::shared_ptr<JexItem>& item) const;
  bool Contain(const std::shared_ptr<Wear>& wear) const;
  bool Contain(const std::shared_ptr<Weapon>& weapon) const;

  std::string ToText() const override;

 private:
  std::uint32_t Cost(::ShopCost::Currency currency, bool ownedToo) const;

  std::string _descAdditional;
  std::vector<int> _wearsIDs;
  std::vector<int> _weaponsIDs;
  std::vector<std::shared_ptr<Wear>> _wears;
  std::vector<std::shared_ptr<Weapon>> _weapons;
};
