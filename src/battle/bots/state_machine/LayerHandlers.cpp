/*
 * Connects the states of the bots' graphs to code. A layer reports entering, updating and leaving
 * a state by its name; the base class looks that name up in a map filled by the constructors and
 * passes the call on. Before the update of a state, UpdateFlags writes facts about the bot and its
 * game mode into parameters of the controller, which the links of the graph test. The derived
 * classes differ in the handlers they add and the parameters they write.
 */
#include "battle/bots/state_machine/LayerHandlers.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleManagerAI.h"
#include "battle/bots/state_machine/handlers/CombatHandlers.h"
#include "battle/bots/state_machine/handlers/DestinationHandlers.h"
#include "battle/bots/state_machine/handlers/EquipmentHandlers.h"
#include "battle/bots/state_machine/handlers/LifeHandlers.h"
#include "battle/bots/state_machine/handlers/ObjectiveHandlers.h"
#include "battle/bots/state_machine/handlers/PatrolHandlers.h"
#include "battle/weapons/BattleWeapon.h"

namespace BattlePlayerAI {

using namespace Vexil::Battle::AI::StateHandlers;

// ---- any layer

BaseLayerHandler::IStateHandler* BaseLayerHandler::HandlerOf(const StateInfo& info) const {
  // The map compares with std::less<>, so the string_view is looked up without building a string.
  // The match is exact: a name that differs from its key by one letter finds nothing.
  const auto found = _stateHandlers.find(info.StateName);
  return found == _stateHandlers.end() ? nullptr : found->second.get();
}

void BaseLayerHandler::OnEnterState(RuntimeAIController& mind, const StateInfo& info) {
  if (IStateHandler* handler = HandlerOf(info)) {
    handler->OnEnter(mind);
  }
}

void BaseLayerHandler::OnUpdateState(RuntimeAIController& mind, const StateInfo& info, float timeSinceActivated) {
  // A dead bot's flags aren't refreshed and keep their last values, while the handler below still
  // runs, as the Dead states need. The flags come before the handler, so that it works with the
  // values of this frame.
  if (!_bot.IsDead()) {
    UpdateFlags(mind);
  }
  if (IStateHandler* handler = HandlerOf(info)) {
    handler->OnUpdate(mind, timeSinceActivated);
  }
}

void BaseLayerHandler::OnExitState(RuntimeAIController& mind, const StateInfo& info) {
  if (IStateHandler* handler = HandlerOf(info)) {
    handler->OnExit(mind);
  }
}

// ---- the additional layer

AIAdditionalLayerHandler::AIAdditionalLayerHandler(BattlePlayerAIController& bot) : BaseLayerHandler(bot) {
  Add<BehaviourVariatorHandler>("BehaviourVariator");
  Add<BoosterHandler>("Booster");
  Add<KillstreakHandler>("Killstreak");
  Add<GrenadeHandler>("Grenade");
}

void AIAdditionalLayerHandler::UpdateFlags(RuntimeAIController& mind) {
  BattlePlayerAIShotController& hands = _bot.BotShotController();
  if (hands.IsChanging()) {
    hands.Update(true);  // who only walks doesn't do it, and would be busy until its next fight
  }
  // Read after the update above, so that it already shows what that call has changed.
  mind.SetBool("IsBusy", hands.IsBusy());
}

// ---- the main layer of all modes

BaseMainLayerHandler::BaseMainLayerHandler(BattlePlayerAIController& bot) : BaseLayerHandler(bot) {
  Add<RandomDestinationHandler>("RandomDestination");
  Add<AttackVariationHandler>("AttackVariator");
  Add<AttackHandler>("Attack");
  Add<AttackStrafeHandler>("AttackStrafe");
  Add<AttackChaseHandler>("AttackChase");
  Add<CloseCombatHandler>("CloseCombat");
}

void BaseMainLayerHandler::UpdateFlags(RuntimeAIController& mind) {
  const BattlePlayerAICalculator& calculator = _bot.BotCalculator();
  const std::shared_ptr<BattleWeapon> weapon = _bot.BotShotController().CurrentWeapon();
  mind.SetBool("HasTarget", calculator.HasTargetUnit());
  mind.SetBool("VisibleTarget", calculator.VisibleTarget());
  mind.SetBool("IsTargetInWeaponRange", calculator.IsTargetInWeaponRange());
  mind.SetBool("HasAttackUnit", calculator.HasAttackUnit());
  mind.SetBool("IsReloading", _bot.BotShotController().IsReloading());
  // Carries the answer of CanRetreat, not the health itself.
  mind.SetBool("LowHP", _bot.CanRetreat());
  // An empty hand is written as NONE, or the type of the last weapon would remain. The enum goes
  // out as a number, so reordering it changes what the links compare with.
  mind.SetInt("WeaponType", static_cast<int>(weapon ? weapon->Type() : WeaponType::NONE));
}

// ---- kills

AIMainLayerHandler::AIMainLayerHandler(BattlePlayerAIController& bot) : BaseMainLayerHandler(bot) {
  Add<SpawnHandler>("Spawn");
  Add<DeadHandler>("Dead");
  Add<IdleHandler>("Idle");
  Add<MovingDecisionHandler>("MovingDecision");
  Add<RoamHandler>("Roam");
  Add<CampingDestinationHandler>("CampingDestination");
  Add<CampingHandler>("Camping");
  Add<AttackRetreatHandler>("AttackRetreat");
}

// ---- control points

AIControlPointMainLayerHandler::AIControlPointMainLayerHandler(BattlePlayerAIController& bot)
    : BaseMainLayerHandler(bot), _mode(dynamic_cast<ZonesGameMode&>(*bot.BattleMngr().GameMode())) {
  // The cast above throws std::bad_cast in any other game mode, before a handler is added. The
  // three handlers for points are all built with the one _context of this object.
  Add<SpawnHandler>("Spawn");
  Add<DeadHandler>("Dead");
  Add<IdleHandler>("Idle");
  Add<PickPointHandler>("PickPoint", _mode, _context);
  Add<MoveToPointHandler>("MoveToPoint", _context);
  Add<CaptureHandler>("Capture", _context);
}

void AIControlPointMainLayerHandler::UpdateFlags(RuntimeAIController& mind) {
  BaseMainLayerHandler::UpdateFlags(mind);
  bool isAnyAttacked = false;
  bool hasEnemyAny = false;
  for (int index = 0; index < _mode.PointsCount(); ++index) {
    const ControlPoint& point = *_mode.GetPoint(index);
    // A point of any other team counts as an enemy's. With a bot of team 1 and points of teams 1,
    // 1 and 2, the second being in Capture, both results are true. If only the third is in
    // Capture, HasAttackedPoints is false, because the bot's team doesn't hold it. Without points
    // both are false.
    const bool isOwn = point.GetTeam() == _bot.BotPlayer().Team();
    hasEnemyAny |= !isOwn;
    isAnyAttacked |= isOwn && point.State() == ControlPointState::Capture;
  }
  mind.SetBool("HasAttackedPoints", isAnyAttacked);
  mind.SetBool("HasEnemyPoints", hasEnemyAny);
}

// ---- the bomb

AIBombModeMainLayerHandler::AIBombModeMainLayerHandler(BattlePlayerAIController& bot)
    : BaseMainLayerHandler(bot), _mode(dynamic_cast<BombGameMode&>(*bot.BattleMngr().GameMode())) {
  Add<BombModeSpawnHandler>("Spawn", _mode);
  Add<BombModeDeadHandler>("Dead");
  Add<AttackRetreatHandler>("AttackRetreat");
  // The same class also serves MoveToBomb below, but as a second instance, so the two states don't
  // share its members.
  Add<MoveToBombHandler>("BombCampDestination", _mode);
  Add<CampBombHandler>("CampBomb", _mode);

  Add<PlantDeffenceDestinationHandler>("PlantDeffenceDestination", _mode);
  Add<DeffenceHandler>("Deffence");
  Add<DeffuseDestinationHandler>("DeffuseDestination", _mode);
  Add<DeffuseHandler>("Diffuse", _mode);

  Add<MoveToBombHandler>("MoveToBomb", _mode);
  Add<SupportRushHandler>("SupportRush", _mode);
  Add<PickAttackPointHandler>("PickAttackPoint", _mode, _offence);
  Add<RushPointHandler>("RushPoint", _offence);
  Add<PlantHandler>("Plant", _mode);
  Add<PlantCampDestinationHandler>("PlantCampDestination", _offence);
  Add<BombBlowCampingHandle>("Camping", _mode);
}

void AIBombModeMainLayerHandler::UpdateFlags(RuntimeAIController& mind) {
  BaseMainLayerHandler::UpdateFlags(mind);
  // Read once, so that BombModeState and BombModeActive agree with each other.
  const BombModeState state = _mode.CurrentBombModeState();
  mind.SetInt("BombState", static_cast<int>(_mode.Bomb().State()));
  // Compares addresses, so it is true for this very player only; a null bearer matches nobody.
  mind.SetBool("IsBombOwner", _mode.Bomb().Bearer().Get() == &_bot.BotPlayer());
  mind.SetBool("IsDeffender", static_cast<BattleTeam>(_bot.BotPlayer().Team()) == BattleTeam::Swat);
  mind.SetInt("BombModeState", static_cast<int>(state));
  mind.SetBool("BombModeActive", state == BombModeState::BombPlacement || state == BombModeState::BombCountDown);
}

}  // namespace BattlePlayerAI
