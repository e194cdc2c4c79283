/*
 * Moves a radio car, shows its driving effects and blows it up. The remote form takes its poses
 * from the interpolator and its explosion from relayed data. The controllable form drives with a
 * navigation agent: each UpdateUnit calls Chase, reports the new pose and, once the car is near
 * enough to its target, reports a single blow with the units in range. The explosion itself is
 * shown by ProcessBlowingData or DestroyUnit, not by UpdateUnit.
 */
#include "battle/units/kinds/RadioCarBattleUnit.h"

#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/unit_effects/WhizzbangManager.h"
#include "battle/units/targeting/BlowTargets.h"
#include "battle/units/targeting/TeamScaner.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/RigidBody.h"
#include "engine/text/Format.h"
#include "engine/ui/Tween.h"

REGISTER(RadioCarBattleUnitView)

namespace {

// Compared with a squared length, so no root is needed: a target 0.9 away gives 0.81 and counts as
// reached, one 1.1 away gives 1.21 and doesn't.
constexpr float BLOW_SQR_DISTANCE = 1;
// Widens the search for targets: a blow radius of 4 is searched out to 5.
constexpr float BLOW_RADIUS_FACTOR = 1.25f;

}  // namespace

void RadioCarBattleUnitView::MovePosition(const engine::Vec3& position) {
  _rigidBody->MoveTo(position);
}

void RadioCarBattleUnitView::MoveRotation(const engine::Quat& rotation) {
  _rigidBody->TurnTo(rotation);
}

void RadioCarBattleUnitView::CarWheelsState(bool state) {
  for (const engine::Ref<engine::Tween>& wheel : _carWheels) {
    wheel->SetEnabled(state);
  }
}

void RadioCarBattleUnitView::OnAfterFrame() {
  const engine::Vec3 position = Owner().Position();
  // The exchange stores the new position and hands back the old one, so each frame is compared
  // with the one before.
  if (position != std::exchange(_lastPosition, position)) {
    _sleepTime = 0;
    ShowDriving(true);
    return;
  }
  _sleepTime += engine::Time::UnscaledFrame();
  // The body moves by physics steps, so one frame without movement doesn't yet mean a stop. With
  // the default 0.2 and frames of 0.1, the effects end on the second still frame.
  if (_sleepTime >= _effectDisableTimeOut) {
    ShowDriving(false);
  }
}

void RadioCarBattleUnitView::ShowDriving(bool isDriving) {
  CarWheelsState(isDriving);
  _particleEffect->SetActive(isDriving);
  if (!isDriving) {
    _audioSource->Stop();
  } else if (!_audioSource->IsPlaying()) {
    // OnAfterFrame comes here on each moving frame, so a sound that already plays is left to run
    // on.
    _audioSource->Play();
  }
}

// ---- the remote form

RadioCarBattleUnit::RadioCarBattleUnit(const PlayerRef& owner, std::uint8_t unitID, const Durability& durability,
                                       float moveSpeed, float blowRadius,
                                       IBattleUnitsGameDataProvider& gameDataProvider)
    : DamageableBattleUnit(owner, unitID, BattleUnitType::RadioCar, KillStreakType::RCBombCar, durability,
                           gameDataProvider),
      _moveSpeed(moveSpeed),
      _blowRadius(blowRadius) {}

void RadioCarBattleUnit::SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                                                const std::optional<engine::Vec3>& rotation) {
  const auto view = BattleUnitView().As<RadioCarBattleUnitView>();
  if (view && position) {
    view->MovePosition(*position);
  }
  if (view && rotation) {
    view->MoveRotation(engine::Quat::FromAngles(*rotation));
  }
}

void RadioCarBattleUnit::ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> /*nextTimeToBlow*/) {
  // The model is only hidden here; it stays bound until RemoveUnit.
  BattleUnitView()->Owner().SetActive(false);
  BattleEffectManager::Instance().WhizzbangManager().LaunchRadioCarExplosion(blowPos);
}

void RadioCarBattleUnit::DestroyUnit(DestroyReason reason) {
  RemoveUnit();
  WhizzbangManager& effects = BattleEffectManager::Instance().WhizzbangManager();
  // Reasons not named here remove the car without an effect.
  if (reason == DestroyReason::Killed || reason == DestroyReason::SuppressedByOtherUnit) {
    effects.LaunchRadioCarExplosion(CurrentPosition());
  } else if (reason == DestroyReason::Timeout) {
    effects.LaunchRadioCarHide(CurrentPosition());
  }
}

std::shared_ptr<BattleUnitBase> RadioCarBattleUnit::TurnIntoControllable(const BattleUnitsCreationData& creationData) {
  return std::make_shared<RadioCarBattleUnitControllable>(*this, creationData);
}

std::string RadioCarBattleUnit::ToText() const {
  return Format("{0}, HP={1}/{2}, AP={3}/{4}", BattleUnitBase::ToText(), Health(), MaxHealth(), Armor(), MaxArmor());
}

// ---- the controllable form

RadioCarBattleUnitControllable::RadioCarBattleUnitControllable(const RadioCarBattleUnit& remote,
                                                               BattleUnitsCreationData creationData)
    : RadioCarBattleUnit(remote), _reports(std::move(creationData)) {
  TakeOver();
}

void RadioCarBattleUnitControllable::Start(const engine::Vec3& position, const engine::Vec3& rotation) {
  _carNavAgent = BattleUnitView()->Get<engine::Agent>();
  // Chase sets a path itself whenever it has a target, so the agent needn't repath.
  _carNavAgent->SetAutoRepath(false);
  _carNavAgent->SetEnabled(true);
  _carNavAgent->SetSpeed(_moveSpeed);
  _carNavAgent->SetUpdateUpAxis(true);
  _carNavAgent->Warp(position);
  _carNavAgent->Owner().SetAngles(rotation);
  // Stays off until Chase has found a target.
  _carNavAgent->SetUpdateRotation(false);
}

void RadioCarBattleUnitControllable::UpdateUnit() {
  // Hiding the model makes the agent inactive, so the updates also end after ProcessBlowingData.
  if (_hasSentBlow || !_carNavAgent || !_carNavAgent->ActiveAndEnabled()) {
    return;
  }
  _hasSentBlow = Chase();
  const engine::Vec3 position = CurrentPosition();
  // The last pose goes out before the blow, and a pose is sent even when Chase found no target.
  _reports.OnUnitChangedPositionOrRotationCallback(*this, position, _carNavAgent->Owner().Angles());
  if (_hasSentBlow) {
    _reports.OnUnitMadeBlowCallback(*this, position, GetBlowTargets(_blowRadius * BLOW_RADIUS_FACTOR, position));
  }
}

bool RadioCarBattleUnitControllable::Chase() {
  if (!_carNavAgent->IsOnMesh() || _carNavAgent->OnLink()) {
    return false;
  }
  const auto target = TeamScaner(_gameDataProvider).GetClosestTargetForBattleUnit(*BattleUnitView(), _currentPath);
  _carNavAgent->SetUpdateRotation(static_cast<bool>(target));
  if (!target) {
    _carNavAgent->ClearPath();
    return false;
  }
  _carNavAgent->SetPath(_currentPath);
  // The straight distance counts, not the length of the path.
  return (target->Owner().Position() - CurrentPosition()).SquaredLength() <= BLOW_SQR_DISTANCE;
}

std::vector<BattleUnitShotTarget> RadioCarBattleUnitControllable::GetBlowTargets(float radius,
                                                                                 const engine::Vec3& blowPos) const {
  return BlowTargets(*this, _owner, _gameDataProvider, blowPos, radius)
      .AddPlayers(BlowTargets::Edge::In)
      .AddDamageableUnits()
      .List();
}

void RadioCarBattleUnitControllable::RemoveUnit() {
  // The agent is switched off before the model goes back to its pool, and the emptied reference
  // makes UpdateUnit return at once.
  if (const engine::Ref<engine::Agent> agent = std::exchange(_carNavAgent, nullptr)) {
    agent->SetEnabled(false);
  }
  RadioCarBattleUnit::RemoveUnit();
}
