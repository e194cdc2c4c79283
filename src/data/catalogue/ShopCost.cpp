/*
 * Holds prices as a table with a row for each duration and a column for each currency, filled from
 * a parsed structure, from a JSON node or from amounts for good. The lookups turn a duration into
 * a row index, and a duration without a row costs 0 and isn't offered. Both JSON constructors
 * finish by selecting a duration, which the Selected getters then use until SetSelectedDuration
 * changes it. The texts are built from the same table.
 */
#include "data/catalogue/ShopCost.h"

#include <algorithm>

#include "data/json/ShopCost.h"
#include "engine/json/Node.h"
#include "engine/text/Format.h"

namespace {

// The order is that of the rows of _amounts and of DURATION_NAMES, so the three have to change
// together. It also runs from short to long, which SelectShortest relies on.
constexpr DurationType DURATIONS[] = {DurationType::DAY, DurationType::WEEK, DurationType::MONTH,
                                      DurationType::PERMANENT};
// As they stand in keys and texts.
constexpr const char* DURATION_NAMES[] = {"1", "7", "30", "P"};
// In the order of Currency, whose values serve as column indexes.
constexpr const char* CURRENCY_KEYS[] = {"v", "r", "p", "s", "b"};

// One past the end for no duration.
std::size_t IndexOf(DurationType duration) {
  return static_cast<std::size_t>(std::ranges::find(DURATIONS, duration) - std::begin(DURATIONS));
}

}  // namespace

ShopCost::ShopCost(const GameLogic::JSON::JSON_ShopCost& json)
    : _id(json.sc_id),
      _amounts{{{json.t1v, json.t1r, json.t1p, json.t1s, json.t1b},
                {json.t7v, json.t7r, json.t7p, json.t7s, json.t7b},
                {json.t30v, json.t30r, json.t30p, json.t30s, json.t30b},
                {json.tPv, json.tPr, json.tPp, json.tPs, json.tPb}}} {
  SelectShortest();
}

ShopCost::ShopCost(const engine::JsonNode& json) {
  // A missing key counts as 0, that is, as no price in that currency.
  const auto read = [&json](const std::string& key) { return json.Has(key) ? json[key].ToUnsigned() : 0; };
  _id = read("sc_id");
  for (std::size_t i = 0; i < _amounts.size(); ++i) {
    for (std::size_t k = 0; k < _amounts[i].size(); ++k) {
      // Row 1 and column 1 give "t7r", the price of a week in RCur.
      _amounts[i][k] = read(std::string("t") + DURATION_NAMES[i] + CURRENCY_KEYS[k]);
    }
  }
  SelectShortest();
}

ShopCost::ShopCost(std::uint32_t pVcur, std::uint32_t pRcur, std::uint32_t pPVPcur, std::uint32_t pScur,
                   std::uint32_t pBcur) {
  // The last row is PERMANENT. The others stay zero and _selected already starts as PERMANENT, so
  // nothing has to be selected here.
  _amounts.back() = {pVcur, pRcur, pPVPcur, pScur, pBcur};
}

void ShopCost::SelectShortest() {
  // With prices for WEEK and PERMANENT alone, DAY is passed over and WEEK is taken.
  const auto shortest = std::ranges::find_if(DURATIONS, [this](DurationType duration) { return IsOffered(duration); });
  // When nothing is offered, PERMANENT is selected and its costs are all 0.
  _selected = shortest == std::end(DURATIONS) ? DurationType::PERMANENT : *shortest;
}

std::uint32_t ShopCost::Cost(DurationType duration, Currency currency) const {
  const std::size_t index = IndexOf(duration);
  return index < _amounts.size() ? _amounts[index][static_cast<std::size_t>(currency)] : 0;
}

bool ShopCost::IsOffered(DurationType duration) const {
  const std::size_t index = IndexOf(duration);
  return index < _amounts.size() &&
         std::ranges::any_of(_amounts[index], [](std::uint32_t amount) { return amount != 0; });
}

std::string ShopCost::ToText(DurationType duration) const {
  const std::uint32_t credits = Cost(duration, Currency::VCur);
  // Credits win when both are set. With neither, the text is "0 thorium", even if there is a price
  // in another currency.
  return credits != 0 ? Format("{0} credit", credits) : Format("{0} thorium", Cost(duration, Currency::RCur));
}

std::string ShopCost::ToStringPermanentCost() const {
  const auto& amounts = _amounts.back();
  return Format("[ShopCost P] VCost={0}, RCost={1}, PVPCost={2}, SCost={3}, BCost={4}", amounts[0], amounts[1],
                amounts[2], amounts[3], amounts[4]);
}

std::string ShopCost::ToText() const {
  std::string text;
  for (std::size_t i = 0; i < _amounts.size(); ++i) {
    const auto& amounts = _amounts[i];
    text += Format(
        "isTime{0}={1}, Time{0}VCost={2}, Time{0}RCost={3}, Time{0}PVPCost={4}, Time{0}SCost={5}, Time{0}BCost={6}\n",
        DURATION_NAMES[i], IsOffered(DURATIONS[i]), amounts[0], amounts[1], amounts[2], amounts[3], amounts[4]);
  }
  return text;
}
