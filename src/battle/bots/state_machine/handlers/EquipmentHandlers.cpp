/*
 * Lets a bot use its booster, killstreaks, grenades and dropped guns. BehaviourVariatorHandler
 * sets at most one trigger an update, and the handler of the state entered then does the
 * launching. Time passes between the two, so the booster and killstreak handlers ask again whether
 * they can.
 */
#include "battle/bots/state_machine/handlers/EquipmentHandlers.h"

#include "battle/weapons/drops/DropWeaponBehaviour.h"
#include "engine/core/Random.h"

namespace Vexil::Battle::AI::StateHandlers {

using Action = BattlePlayerAI::BattlePlayerAIActionType;
using engine::Random;

BehaviourVariatorHandler::BehaviourVariatorHandler(BattlePlayerAIController& bot) : StateHandler(bot) {
  // Drawn once when the handler is made, so bots differ in reach.
  Calculator().SetReach(Random::Range(15.0f, 20.0f));
}

void BehaviourVariatorHandler::OnUpdate(RuntimeAIController& mind, float) {
  // Busy hands hold back all the choices below, so one use isn't cut short by the next.
  if (_bot.IsDead() || Hands().IsBusy()) {
    return;
  }
  const BattlePlayerAI::BattlePlayerAIBehaviour& character = Calculator().Behaviour();
  if (character.HasTrait(Action::LaunchBoosterSafe) && _bot.CanLaunchBooster()) {
    mind.SetTrigger("BoosterTrigger");
  } else if (character.HasTrait(Action::LaunchKillStreak) && _bot.CanLaunchAnyKillstreak()) {
    mind.SetTrigger("KillstreakTrigger");
  } else if (character.HasTrait(Action::ThrowGrenade) && character.CheckGrenadeAction() && _bot.CanLaunchAnyGrenade()) {
    mind.SetTrigger("GrenadeTrigger");
  } else if (const auto drop = Hands().ScanForNearbyDroppedWeapon();
             drop && _bot.CanPickUpWeapon(drop->DropData().WpnType)) {
    Hands().PickDroppedWeapon(drop);
  }
}

void BoosterHandler::OnEnter(RuntimeAIController&) {
  Hands().Update(true);
  if (_bot.CanLaunchBooster()) {
    Hands().LaunchBooster();
  }
}

void KillstreakHandler::OnEnter(RuntimeAIController&) {
  constexpr float CHANCE = 0.25f;
  Hands().Update(true);
  // The slots draw separately and the first success ends the loop. With both ready, slot 0 goes in
  // 25% of entries, slot 1 in 0.75 * 0.25, about 19%, and neither in about 56%.
  for (const int slot : {0, 1}) {
    if (Random::Value() <= CHANCE && _bot.CanLaunchKillstreak(slot)) {
      return _bot.LaunchKillstreak(slot);
    }
  }
}

void KillstreakHandler::OnUpdate(RuntimeAIController&, float) {
  Hands().ProcessKillstreaks();
}

void GrenadeHandler::OnEnter(RuntimeAIController&) {
  Calculator().UpdateCalculator();
  Hands().Update(true);
  _bot.BotGrenadeController().Update();
  _bot.LaunchGrenade(static_cast<GrenadeSlotNumber>(_bot.BotGrenadeController().GetRandomSlotNumber()));
}

void GrenadeHandler::OnUpdate(RuntimeAIController&, float) {
  _bot.BotGrenadeController().Update();
}

}  // namespace Vexil::Battle::AI::StateHandlers
