/*
 * Turns one JSON record of a store offer into a product: the plain fields come straight from the
 * record, then the nested text in da is parsed for the id and the amounts. A product is still
 * built when that parse fails.
 */
#include "economy/StoreProduct.h"

#include "data/json/Bank.h"
#include "engine/core/Error.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"

namespace Bank {

namespace {

// A type without a case here, such as Weapon, gives an empty path.
std::string IconPath(IAPItemType type, const std::string& systemName) {
  switch (type) {
    case IAPItemType::RCur:
      return "GUI/Icons/Bank/RCur/" + systemName;
    case IAPItemType::PVPCur:
      return "GUI/Icons/Bank/PVPCur/" + systemName;
    case IAPItemType::SCur:
      return "GUI/Icons/Bank/SCur/" + systemName;
    case IAPItemType::BankSeason:
      return "Gui/Icons/Seasons/Season_" + systemName;
    default:
      return {};
  }
}

}  // namespace

// _ico is built from _type and _systemName, so both must stay declared before it in the class:
// members are initialised in declaration order.
StoreProduct::StoreProduct(const GameLogic::JSON::JSON_BankIAP& json)
    : _systemName(json.sn),
      _type(static_cast<IAPItemType>(json.t)),
      _order(json.o),
      _enabled(json.ena),
      _discount(json.d),
      _popularity(static_cast<PopularityType>(json.p)),
      _ico(IconPath(_type, _systemName)) {
  using Data = GameLogic::JSON::JSON_BankIAP::JSON_Data;
  Data data;
  try {
    // An empty result falls back to default values without a report; a ParseError is reported.
    data = engine::Json::Read<Data>(json.da).value_or(Data());
  } catch (const engine::ParseError& error) {
    ExceptionAnalytic::Instance().AddException("[StoreProduct] {0}: {1}", _systemName, error.Message());
  }
  _id = data.id;
  _amount = data.v;
  _prevAmount = data.pv;
}

}  // namespace Bank
