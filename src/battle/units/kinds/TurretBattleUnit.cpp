/*
 * Runs a turret in two forms. The remote form points the gun where it is told and picks the effect
 * that marks its end. The controllable form starts as a copy of a remote one; its UpdateUnit()
 * looks for a target, turns the gun, reports the rotation and fires, in that order. Damage feeds
 * back into this: ApplyDamage() keeps an enemy shooter, to whom the gun turns while it finds no
 * target of its own. Start() has to make the gunner first, as UpdateUnit() does nothing without
 * it.
 */
#include "battle/units/kinds/TurretBattleUnit.h"

#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/unit_effects/WhizzbangManager.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/aim/ShotAssistant.h"
#include "engine/render/Camera.h"
#include "engine/render/LodGroup.h"
#include "engine/text/Format.h"

REGISTER(TurretBattleUnitView)

namespace {

// This is 0.2 degrees, squared to spare a root: a turn of 0.1 gives 0.01 and stays unreported, one
// of 0.3 gives 0.09 and goes out.
constexpr float MIN_ROTATION_DELTA = 0.04f;  // degrees squared

}  // namespace

void TurretBattleUnitView::OnStarted() {
  // The prefab needs at least one level with one renderer, as at() throws otherwise.
  _textureController.Init(_lodController->Levels().at(0).Renderers.at(0)->SharedMaterial());
  // Subscribed before the loading starts, so that a material that is ready at once still reaches
  // the renderers.
  _textureController.OnMaterialReady.Add(this, &TurretBattleUnitView::OnMaterialReady);
  _textureController.SetupAndLoadMaterial(true);
}

void TurretBattleUnitView::OnMaterialReady(const engine::Ref<engine::Material>& material) {
  // Each level gets the material, or the turret would change its look with the distance.
  for (const engine::LodLevel& level : _lodController->Levels()) {
    for (const engine::Ref<engine::Renderer>& renderer : level.Renderers) {
      renderer->SetSharedMaterial(material);
    }
  }
}

// ---- the remote form

TurretBattleUnit::TurretBattleUnit(const PlayerRef& owner, std::uint8_t unitID, const Durability& durability,
                                   std::shared_ptr<BattleWeapon> wpn, IBattleUnitsGameDataProvider& gameDataProvider)
    : ArmedBattleUnit(owner, unitID, BattleUnitType::Turret, KillStreakType::Turret, durability, std::move(wpn),
                      gameDataProvider) {}

void TurretBattleUnit::Place(const engine::Vec3& position, const engine::Vec3& rotation) {
  // The body gets a default rotation; pitch and yaw go to the gun alone.
  ArmedBattleUnit::Place(position, {});
  ArmedView()->SetGunRotation(rotation);
}

// A missing part leaves that part of the pose as it is. Without a view the call changes nothing.
void TurretBattleUnit::SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                                              const std::optional<engine::Vec3>& rotation) {
  const engine::Ref<ArmedBattleUnitView> view = ArmedView();
  if (view && position) {
    view->Owner().SetPosition(*position);
  }
  if (view && rotation) {
    view->SetGunRotation(*rotation);
  }
}

void TurretBattleUnit::DestroyUnit(DestroyReason reason) {
  // The position for the effect is read after the removal, so CurrentPosition() must still answer
  // then.
  RemoveUnit();
  WhizzbangManager& effects = BattleEffectManager::Instance().WhizzbangManager();
  // These three ends blow the turret up; with any other reason it just disappears with the hiding
  // effect.
  if (reason == DestroyReason::Killed || reason == DestroyReason::SuppressedByOtherUnit ||
      reason == DestroyReason::SelfBlown) {
    effects.LaunchTurretExplosion(CurrentPosition());
  } else {
    effects.LaunchTurretHide(CurrentPosition());
  }
}

std::shared_ptr<BattleUnitBase> TurretBattleUnit::TurnIntoControllable(const BattleUnitsCreationData& creationData) {
  return std::make_shared<TurretBattleUnitControllable>(*this, creationData);
}

std::string TurretBattleUnit::ToText() const {
  return Format("[TurretBattleUnit] {0}, Pos={1}, HP={2}/{3}, AP={4}/{5}, IsDead={6}", IdentityText(),
                CurrentPosition(), Health(), MaxHealth(), Armor(), MaxArmor(),
                !BattleUnitView() || BattleUnitView()->IsDead());
}

// ---- the controllable form

TurretBattleUnitControllable::TurretBattleUnitControllable(const TurretBattleUnit& remote,
                                                           BattleUnitsCreationData creationData)
    : TurretBattleUnit(remote), _reports(std::move(creationData)) {
  TakeOver();
}

void TurretBattleUnitControllable::Start(const engine::Vec3& /*position*/, const engine::Vec3& /*rotation*/) {
  // Without a weapon there is no gunner, so the turret neither turns, reports nor fires.
  if (_wpn) {
    _gunner.emplace(ArmedView(), _wpn, _gameDataProvider, MIN_SHOOT_ANGLE);
  }
}

void TurretBattleUnitControllable::UpdateUnit() {
  if (!_gunner || !BattleUnitView()) {
    return;
  }
  // Comes first because the report and the shot below both depend on the new flag.
  _isTargetTracked = UpdateTurretOrientation();
  ReportRotation();
  // A tracked target alone doesn't make a shot: Fire() may still return none.
  if (const auto shot = _isTargetTracked ? _gunner->Fire() : std::nullopt) {
    _reports.OnUnitMadeShotCallback(*this, *shot);
  }
}

// The gun turns to the best target even when that is out of range, but then the target doesn't
// count as tracked. With a long range of 50 and a target at 60 it follows without firing or
// reporting. A long range of 0 means no limit.
bool TurretBattleUnitControllable::UpdateTurretOrientation() {
  const engine::Ref<engine::Object> target = _gunner->TurnToBestTarget();
  if (!target) {
    return TurnToAggressor();
  }
  // A target of its own outranks the aggressor, who is forgotten and must do damage again to draw
  // the gun.
  _agroBattleItem = nullptr;
  return _wpn->LongRange() == 0 || engine::Distance(CurrentPosition(), target->Position()) < _wpn->LongRange();
}

bool TurretBattleUnitControllable::TurnToAggressor() {
  const engine::Ref<ArmedBattleUnitView> view = ArmedView();
  std::optional<engine::Vec3> point;
  // The aggressor has to be alive and visible from the view's checking point; the ray gives the
  // point to aim at.
  if (_agroBattleItem && !_agroBattleItem->IsDead()) {
    point = ShotAssistant::CheckVisibilityRay(*view->TrToCheckTargetVisibilityFrom(), *_agroBattleItem,
                                              _agroBattleItem->Owner());
  }
  if (!point) {
    // One failed check drops him for good, so the gun doesn't swing back when he reappears.
    _agroBattleItem = nullptr;
    return false;
  }
  // The direction is taken from the camera, not from the foot of the turret.
  _gunner->TurnTowards(*point - view->Camera()->Owner().Position());
  return true;
}

void TurretBattleUnitControllable::ReportRotation() {
  if (BattleServerTimeManager::Since(_nextTimeToScan) <= 0) {
    return;
  }
  // Counted from now rather than from the planned time, so a late update causes no burst: due at
  // 1200 but run at 1250, the next one comes after 1350. The wait restarts even when nothing is
  // reported.
  _nextTimeToScan = std::int64_t{BattleServerTimeManager::ServerTimestamp()} + SCAN_PERIOD_MSEC;
  const engine::Vec3 rotation = ArmedView()->GunRotation();
  if (_isTargetTracked && (_prevRotation - rotation).SquaredLength() > MIN_ROTATION_DELTA) {
    // Changes only with a report, so a slow turn adds up over several scans until it passes the
    // threshold.
    _prevRotation = rotation;
    _reports.OnUnitChangedPositionOrRotationCallback(*this, std::nullopt, rotation);
  }
}

void TurretBattleUnitControllable::ApplyDamage(std::int16_t healthDmg, std::int16_t armorDmg,
                                               const engine::Ref<Battle::BaseCombatUnit>& shooter) {
  TurretBattleUnit::ApplyDamage(healthDmg, armorDmg, shooter);
  // Damage to armour alone counts too: 0 and 5 make 5. A hit that takes nothing, one without a
  // shooter, and those from the owner or his friends leave the aggressor as he was.
  if (healthDmg + armorDmg > 0 && shooter && !(shooter == _owner) &&
      _gameDataProvider.PlayersRelationshipsController().IsPlayerEnemyForCombatUnit(_owner, shooter)) {
    _agroBattleItem = shooter;
  }
}

std::string TurretBattleUnitControllable::ToText() const {
  const std::string state =
      Format("HP={0}/{1},AP={2}/{3}, IsTargetTracked={4}, AgroItem={5}, IsReadyToShootToTarget={6}", Health(),
             MaxHealth(), Armor(), MaxArmor(), _isTargetTracked, _agroBattleItem ? _agroBattleItem->Class().Name() : "",
             IsReadyToShootToTarget());
  if (!BattleUnitView()) {
    return Format("[TurretBattleUnitControllable] View=null, {0}, {1}", IdentityText(), state);
  }
  return Format("[TurretBattleUnitControllable] {0}, Pos={1}, {2}, IsDead={3}", IdentityText(), CurrentPosition(),
                state, BattleUnitView()->IsDead());
}
