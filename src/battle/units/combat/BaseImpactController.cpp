/*
 * Keeps the running impacts in the order of their start, beside a map of effects by type. The
 * first tick starts an impact, later ones refresh it, and UpdateController ends it after too long
 * a silence. The effect stays in the map for the next start.
 */
#include "battle/units/combat/BaseImpactController.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace Battle {

BaseImpactController::BaseImpactController(BaseCombatUnit& owner, float serverResponseCheckoutTime)
    : _owner(owner), _serverResponseCheckoutTime(serverResponseCheckoutTime) {}

BaseImpactEffect* BaseImpactController::operator[](ImpactType type) const {
  const auto found = _effects.find(type);
  return found == _effects.end() ? nullptr : found->second.get();
}

void BaseImpactController::UpdateEffect(ImpactType type, std::uint8_t value) {
  const bool hasEffect = (*this)[type] != nullptr;
  if (std::ranges::find(_activeEffects, type) != _activeEffects.end()) {
    if (hasEffect) {
      OnUpdateffect(type);
    }
    return;
  }
  // Listed before the hooks run, so a tick of the same type sent by a listener counts as a refresh
  // and not as another start.
  _activeEffects.push_back(type);
  if (hasEffect) {
    OnActivateEffect(type, value);
  } else {
    OnActivateNewEffect(type, value);
  }
}

void BaseImpactController::RemoveEffect(ImpactType type) {
  // Taken off the list first: a listener of the end that removes the same type again gets no
  // second event.
  if (std::erase(_activeEffects, type) == 0) {
    return;
  }
  if (BaseImpactEffect* effect = (*this)[type]) {
    OnEffectEnd(_owner, type);
    effect->OnDisable();
  }
}

void BaseImpactController::UpdateController() {
  const std::vector<ImpactType> active = _activeEffects;  // who hears of an end may end others
  for (const ImpactType type : active | std::views::reverse) {
    BaseImpactEffect* effect = (*this)[type];
    if (effect == nullptr) {
      // The insertion succeeds once for each type, which keeps the error from being logged every
      // frame.
      if (_reportedAsMissing.insert(type).second) {
        engine::Log::Error(Format("_effects does not has {0} impact!", type));
      }
    } else if (effect->EffectUpdateTime() > _serverResponseCheckoutTime) {
      // With a limit of 2 seconds and a StartValue of -1, this comes after more than 3 seconds
      // without a tick.
      RemoveEffect(type);
    } else {
      effect->UpdateEffect();
    }
  }
}

void BaseImpactController::DisableController() {
  const std::vector<ImpactType> active = _activeEffects;
  for (const ImpactType type : active | std::views::reverse) {
    RemoveEffect(type);
  }
}

void BaseImpactController::OnActivateEffect(ImpactType type, std::uint8_t value) {
  if (BaseImpactEffect* effect = (*this)[type]) {
    effect->OnActivate();
  }
  OnEffectStart(_owner, type, value);
}

void BaseImpactController::OnUpdateffect(ImpactType type) {
  if (BaseImpactEffect* effect = (*this)[type]) {
    effect->OnRefresh();
  }
  OnEffectRefresh(_owner, type);
}

}  // namespace Battle
