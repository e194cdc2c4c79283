#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "data/catalogue/ItemTypes.h"

namespace engine {
class JsonNode;
}
namespace GameLogic::JSON {
struct JSON_ShopCost;
}

// The price of anything that is bought with the game's currencies: an amount in each of them for 1, 7 and 30 days and
// for good. A duration without any amount isn't offered. The price of an item is that of its selected duration, at
// first the shortest one on offer.
class ShopCost {
 public:
  // Credits, gold, keys, season points, and what is paid for blueprints.
  NAMED_ENUM_IN_CLASS(Currency, VCur, RCur, PVPCur, SCur, BCur)

  explicit ShopCost(const GameLogic::JSON::JSON_ShopCost& json);
  // The same keys. Throws Overflow for a negative amount.
  explicit ShopCost(const engine::JsonNode& json);
  // For good.
  explicit ShopCost(std::uint32_t pVcur, std::uint32_t pRcur = 0, std::uint32_t pPVPcur = 0, std::uint32_t pScur = 0,
                    std::uint32_t pBcur = 0);

  std::uint32_t ShopCostID() const { return _id; }
  std::uint32_t Cost(DurationType duration, Currency currency) const;
  bool IsOffered(DurationType duration) const;

  DurationType SelectedDuration() const { return _selected; }
  void SetSelectedDuration(DurationType duration) { _selected = duration; }
  std::uint32_t SelectedCost(Currency currency) const { return Cost(_selected, currency); }
  std::uint32_t SelectedVCost() const { return SelectedCost(Currency::VCur); }
  std::uint32_t SelectedRCost() const { return SelectedCost(Currency::RCur); }
  std::uint32_t SelectedPVPCost() const { return SelectedCost(Currency::PVPCur); }
  std::uint32_t SelectedSCost() const { return SelectedCost(Currency::SCur); }
  std::uint32_t SelectedBCost() const { return SelectedCost(Currency::BCur); }

  // "120 credit", or "7 thorium" when it costs no credits.
  std::string ToText(DurationType duration) const;
  std::string ToStringPermanentCost() const;
  std::string ToText() const;

 private:
  void SelectShortest();

  std::uint32_t _id = 0;
  // By duration, from DAY on, and currency.
  std::array<std::array<std::uint32_t, 5>, 4> _amounts{};
  DurationType _selected = DurationType::PERMANENT;
};
