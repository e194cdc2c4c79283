#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "battle/units/combat/BaseImpactEffect.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Event.h"

namespace Battle {

class BaseCombatUnit;

// Turns the server's ticks of burning, poison, blindness and the like into starts and ends: an impact lasts while its
// ticks keep coming.
class BaseImpactController : public engine::EventTarget {
 public:
  // With the value of the first tick.
  using EffectStart = engine::Event<BaseCombatUnit&, ImpactType, std::uint8_t>;
  using EffectChange = engine::Event<BaseCombatUnit&, ImpactType>;

  EffectStart OnEffectStart;
  EffectChange OnEffectRefresh;
  EffectChange OnEffectEnd;

  // The owner holds it. The time is how many seconds an impact lasts without a tick.
  BaseImpactController(BaseCombatUnit& owner, float serverResponseCheckoutTime);

  BaseCombatUnit& Owner() const { return _owner; }
  // None before the type has its effect.
  BaseImpactEffect* operator[](ImpactType type) const;

  // One tick of the server.
  void UpdateEffect(ImpactType type, std::uint8_t value);
  void RemoveEffect(ImpactType type);
  // Once a frame.
  void UpdateController();
  // Ends all impacts, the youngest first.
  virtual void DisableController();

 protected:
  virtual void OnActivateEffect(ImpactType type, std::uint8_t value);
  // A derived class puts an effect for the type into _effects and calls OnActivateEffect; or the type goes unnoticed.
  virtual void OnActivateNewEffect(ImpactType, std::uint8_t) {}
  virtual void OnUpdateffect(ImpactType type);

  std::map<ImpactType, std::unique_ptr<BaseImpactEffect>> _effects;

 private:
  BaseCombatUnit& _owner;
  std::vector<ImpactType> _activeEffects;
  float _serverResponseCheckoutTime;
  std::set<ImpactType> _reportedAsMissing;
};

}  // namespace Battle
