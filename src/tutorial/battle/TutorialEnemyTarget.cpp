/*
 * Makes a swinging board behave as a remote player of the battle. Spawning and killing set the
 * dead flag at once and start a swing, which CustomUpdate carries on until the board is close
 * enough to its angle. The state then settles to alive or dead, and SetState derives from it
 * whether the board can be hit and whether the component is enabled.
 */
#include "tutorial/battle/TutorialEnemyTarget.h"

#include "battle/core/BattleManager.h"
#include "battle/core/movement/NetworkPlayerInterpolator.h"
#include "battle/core/movement/NetworkTransform.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/combat/BaseImpactEffect.h"
#include "battle/units/killstreaks/ThirdLookBattleKillstreaksController.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"

namespace Tutorial::Battle {

REGISTER(TutorialEnemyTarget)

void TutorialEnemyTarget::Init(std::uint8_t actorNr, const PlayerData& playerData, MapWeaponController& mapWpnCtrl,
                               BattleManager& battleMngr, BattleNetworkManager& battleNetMngr,
                               ::Battle::IPlayersRelationshipsController& playersRelationshipsCtrl) {
  _battleMngr = &battleMngr;
  _battleNetMngr = &battleNetMngr;
  _mapWpnCtrl = &mapWpnCtrl;
  _relationships = &playersRelationshipsCtrl;
  InitIdentity(actorNr, playerData);
  SetImpactEffectModification(
      std::make_shared<::Battle::BattlePlayerEffectImpactModification>("Wood_hit_2.0", "Wood_hit_2.0", false));
  _killstreakCtrl = std::make_shared<::Battle::Killstreaks::ThirdLookBattleKillstreaksController>(
      battleMngr, playersRelationshipsCtrl, battleMngr);
}

void TutorialEnemyTarget::Spawn(const SpawnData& spawnData, int /*defaultWpnIndex*/) {
  const NetworkTransform point = ReadSpawnPoint(spawnData);
  // A team, health or armour missing from the data falls back to the present team and to the
  // maxima.
  SpawnBody(point.Position, point.Rotation, spawnData.Team.value_or(Team()));
  ChangeHealth(spawnData.Health.value_or(*MaxHealth()), true, false);
  ChangeEnergy(spawnData.Energy.value_or(*MaxArmor()), true, false);
  _isGetHitBefore = false;
}

void TutorialEnemyTarget::SpawnBody(const engine::Vec3& position, const engine::Vec3& rotation, std::int16_t team) {
  Owner().SetPosition(position);
  Owner().SetLocalAngles(rotation);
  SetTeam(team);
  SetIsDead(false);
  _motionState.ResetState();
  VisibilityInfo().ResetVisibility();
  ReviveTarget();
}

void TutorialEnemyTarget::Kill(bool, const engine::Vec3&, PlayerHitZone) {
  // The battle sees the death at once, while the board still has to fall. The arguments are not
  // used.
  SetIsDead(true);
  KillTarget();
}

void TutorialEnemyTarget::CustomUpdate() {
  // Rotate moves the board as a side effect of the test, so it must be called only in the matching
  // state.
  if (_state == TargetState::AboutToDead && !Rotate(_killedAngle, _killingSpeed)) {
    SetState(TargetState::Dead);
  } else if (_state == TargetState::AboutToRevive && !Rotate(_aliveAngle, _revivingSpeed)) {
    SetState(TargetState::Alive);
  }
}

void TutorialEnemyTarget::KillTargetImmidiate() {
  // Unlike the slow swing, which may stop up to the tolerance short, this sets the exact angle.
  SetState(TargetState::Dead);
  RotateForcely(_killedAngle);
}

void TutorialEnemyTarget::ReviveTargetImmidiate() {
  SetState(TargetState::Alive);
  RotateForcely(_aliveAngle);
}

void TutorialEnemyTarget::SetState(TargetState state) {
  // Change the state only through here. A direct write would leave the hit part and the enabled
  // flag as they were.
  _state = state;
  _hitAndAimPart->SetActive(state == TargetState::Alive);
  SetEnabled(state == TargetState::AboutToDead || state == TargetState::AboutToRevive);
}

void TutorialEnemyTarget::RotateForcely(float toAngle) {
  const engine::Vec3 angles = _trToRotate->LocalAngles();
  _trToRotate->SetLocalAngles({toAngle, angles.y, angles.z});
}

bool TutorialEnemyTarget::Rotate(float toAngle, float speed) {
  const float angle = _trToRotate->LocalAngles().x;
  // The steps shrink as the board nears its goal, so without this tolerance the swing would hardly
  // end. With 5 degrees, a fall to 90 is done from 85 on.
  if (std::abs(engine::AngleDifference(angle, toAngle)) <= _angleDiffToDone) {
    return false;
  }
  // At speed 1 and a frame of 0.1 s, a board at 0 on its way to 90 goes to 9, and in the next
  // frame to 17.1.
  RotateForcely(engine::LerpAngle(angle, toAngle, engine::Time::Frame() * speed));
  return true;
}

}  // namespace Tutorial::Battle
