#include "battle/avatar/players/BattlePlayer.h"

#include "battle/units/combat/BaseThirdLookCombatUnit.h"

namespace Battle {

template <class Unit>
void BattlePlayer<Unit>::InitIdentity(std::uint8_t actorNr, const PlayerData& playerData) {
  _userID = playerData.AuthID;
  _userName = playerData.UserName;
  if (const auto& info = playerData.ActorInfo) {
    ChangeHealth(info->Health, true, false);
    ChangeEnergy(info->Energy, true, false);
    this->SetTeam(info->Team);
    _clanId = info->ClanId;
    _clanTag = info->ClanTag;
    _cardId = info->CardId;
    _flagId = info->FlagId;
    _medal1 = info->Medal1;
    _medal2 = info->Medal2;
    _league = info->League;
    _level = info->Level;
  }
  this->SetIsDead(true);
  _actorID = actorNr;
  _isDominator = false;
  _motionState.ResetState();
}

template <class Unit>
void BattlePlayer<Unit>::ChangeHealth(int hp, bool useAsMaxValue, bool changedByDamage) {
  _health = hp;
  if (useAsMaxValue) {
    _maxHealth = hp;
  }
  this->DispatchOnHealthHasBeenChanged(changedByDamage);
}

template <class Unit>
void BattlePlayer<Unit>::ChangeEnergy(int energy, bool useAsMaxValue, bool changedByDamage) {
  _armor = energy;
  if (useAsMaxValue) {
    _maxArmor = energy;
  }
  this->DispatchOnEnergyHasBeenChanged(changedByDamage);
}

template <class Unit>
void BattlePlayer<Unit>::UpdateHealth(std::optional<int> health, std::optional<int> maxHealth, std::optional<int> armor,
                                      std::optional<int> maxArmor) {
  _maxHealth = maxHealth.value_or(_maxHealth);
  _maxArmor = maxArmor.value_or(_maxArmor);
  if (health) {
    ChangeHealth(*health, false, false);
  }
  if (armor) {
    ChangeEnergy(*armor, false, false);
  }
}

template <class Unit>
void BattlePlayer<Unit>::TakeDamage(int healthDamage, int energyDamage) {
  ChangeHealth(_health - healthDamage, false, true);
  ChangeEnergy(_armor - energyDamage, false, true);
}

template <class Unit>
void BattlePlayer<Unit>::ImpactUpdate(ImpactType type, std::int16_t healthDamage, std::int16_t energyDamage,
                                      std::uint8_t value) {
  if (_impactController) {
    _impactController->UpdateEffect(type, value);
  }
  TakeDamage(healthDamage, energyDamage);
}

template class BattlePlayer<BaseCombatUnit>;
template class BattlePlayer<BaseThirdLookCombatUnit>;

}  // namespace Battle
