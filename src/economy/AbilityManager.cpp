/*
 * Keeps the catalogue of ability levels and derives from it, together with the player's owned
 * levels, the list to show, the player's abilities and a cache of their values. InitBaseList must
 * come before Init, as the derived lists are built from the catalogue. InitShowedList rebuilds
 * them all, after Init and after each successful purchase.
 */
#include "economy/AbilityManager.h"

#include <algorithm>

#include "data/json/BaseLists.h"
#include "economy/Purchase.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/PopupManager.h"

using namespace GameLogic::JSON;
using GameLogic::Ability::Ability;
using GameLogic::Ability::AbilityValue;
using GameLogic::Ability::ValueType;

void AbilityManager::InitBaseList(const std::vector<JSON_AbilityBase>& json) {
  // Tested before the old list is cleared, so a throw leaves the previous catalogue in place.
  if (json.empty()) {
    throw engine::InvalidOperation("[AbilityManager] InitBaseList json is null or empty");
  }
  _baseList.clear();
  for (const JSON_AbilityBase& record : json) {
    _baseList.push_back(std::make_shared<Ability>(record));
  }
  // InitShowedList relies on this order: the levels of one ability stand next to each other, the
  // lowest first.
  std::ranges::stable_sort(_baseList, {},
                           [](const AbilityRef& ability) { return std::pair(ability->AbilityID(), ability->Level()); });
}

void AbilityManager::Init(const std::vector<JSON_BaseDataAbility>& abilities) {
  _ownedLevels.clear();
  for (const JSON_BaseDataAbility& ability : abilities) {
    _ownedLevels[static_cast<std::uint32_t>(ability.i)] = static_cast<std::int16_t>(ability.l);
  }
  InitShowedList();
}

// With levels 1 to 3 of ability 3 and levels 1 and 2 of ability 5, and only level 2 of ability 3
// owned, the shown list is 3 at level 2, then 5 at level 1. An owned level that the catalogue
// lacks shows nothing for that ability.
void AbilityManager::InitShowedList() {
  constexpr int LAST_WITH_NEXT = 4;
  _showedList.clear();
  _localUserAbilities.clear();
  _valuesByType.clear();
  for (const AbilityRef& ability : _baseList) {
    const auto owned = _ownedLevels.find(ability->AbilityID());
    if (owned == _ownedLevels.end()) {
      // Comparing with the last entry is enough to take just the first level, because equal ids
      // are adjacent.
      if (_showedList.empty() || _showedList.back()->AbilityID() != ability->AbilityID()) {
        _showedList.push_back(ability);
      }
    } else if (owned->second == ability->Level()) {
      ability->SetBuyed();
      _showedList.push_back(ability);
      _localUserAbilities.push_back(ability);
    }
  }
  for (const AbilityRef& shown : _showedList) {
    for (const AbilityRef& ability : _baseList) {
      // Level 4 is the last to get a successor, level 5; a higher level gets none even if the
      // catalogue goes on.
      if (shown->Level() <= LAST_WITH_NEXT && ability->AbilityID() == shown->AbilityID() &&
          ability->Level() == shown->Level() + 1) {
        shown->SetNextLevel(ability);
      }
    }
  }
}

// The lambda holds its own reference to the ability, so the level outlives the caller's pointer
// until the answer arrives. Nothing changes locally before the server agrees.
void AbilityManager::Buy(const AbilityRef& ability) {
  Purchase::Ask<JSON_Response>(
      Format("{0}&id={1}", WebUrls::BUY_ABILITY_URL(), ability->AbilityID()),
      [this, ability = ability](const JSON_Response&) {
        if (ability->Cost()) {
          LocalUser::SubShopCost(*ability->Cost());
        }
        // Must precede InitShowedList, which would otherwise pick the old level again.
        _ownedLevels[ability->AbilityID()] = ability->Level();
        Vexil::Analytic::Analytic::BuyAbility(ability->AbilityID(), ability->Level());
        InitShowedList();
        const auto shown = std::ranges::find(_showedList, ability->AbilityID(), &Ability::AbilityID);
        if (shown != _showedList.end()) {
          // Handlers get a copy of the pointer, which stays valid even if one of them causes the
          // list to be rebuilt.
          OnBuyAbility(AbilityRef(*shown));
        }
      },
      [](const std::string& refusal) {
        const auto answer = JSONHelper::ReadAnswer<JSON_Response>(refusal);
        if (answer.GetErrorInfo() == ErrorInfo::CODE::MISSING_MONEY) {
          if (const auto popups = GameUI::PopupManager::Instance()) {
            popups->ShowNoMoneyPopup(ShopCost::Currency::VCur, false);
          }
        } else if (answer.code != 0) {
          engine::Log::Error("[AbilityManager.OnBuy] Response " + refusal);
        }
      });
}

// The matching values are gathered on the first call for a type and kept, even when there are
// none, until InitShowedList clears them. They apply one after another, so order counts: 100 with
// 10 points and then 10 percent gives 121, the other way round 120.
int AbilityManager::GetNewValue(ValueType type, int value) {
  const auto [values, isNew] = _valuesByType.try_emplace(type);
  if (isNew) {
    for (const AbilityRef& ability : _localUserAbilities) {
      std::ranges::copy_if(ability->Values().ValuesList, std::back_inserter(values->second),
                           [type](const AbilityValue& each) { return each.ValueType == type; });
    }
  }
  using enum AdditionalValues::EstimateType;
  for (const AbilityValue& each : values->second) {
    if (each.EstimateType == Point) {
      value += each.Value;
    } else if (each.EstimateType == Percent) {
      value += engine::RoundToInt(static_cast<float>(each.Value) * 0.01f * static_cast<float>(value));
    }
  }
  return value;
}

void AbilityManager::UnloadResource() {
  for (const AbilityRef& ability : _baseList) {
    ability->UnloadIcon();
  }
}
