#pragma once

#include "battle/avatar/players/ThirdLookBattlePlayer.h"

namespace Tutorial::Battle {

// A board on a pivot that the battle takes for a remote player: it swings up when it is spawned, and down when it is
// killed. It is enabled while it swings, and can be hit only while it stands.
class TutorialEnemyTarget : public ThirdLookBattlePlayer {
 public:
  enum class TargetState { Alive, Dead, AboutToDead, AboutToRevive };

  void Init(std::uint8_t actorNr, const PlayerData& playerData, MapWeaponController& mapWpnCtrl,
            BattleManager& battleMngr, BattleNetworkManager& battleNetMngr,
            ::Battle::IPlayersRelationshipsController& playersRelationshipsCtrl) override;
  void Spawn(const SpawnData& spawnData, int defaultWpnIndex) override;
  void SpawnBody(const engine::Vec3& position, const engine::Vec3& rotation, std::int16_t team) override;
  void CustomUpdate() override;
  void Kill(bool endGame, const engine::Vec3& shotImpulse, PlayerHitZone hitZone) override;
  void Hide() override { SetIsDead(true); }

  TargetState CurrentTargetState() const { return _state; }
  void KillTarget() { SetState(TargetState::AboutToDead); }
  void ReviveTarget() { SetState(TargetState::AboutToRevive); }
  void KillTargetImmidiate();
  void ReviveTargetImmidiate();
  void DisableHitAndAimPart() { _hitAndAimPart->SetActive(false); }

 private:
  void SetState(TargetState state);
  void RotateForcely(float toAngle);
  // False once it is there.
  bool Rotate(float toAngle, float speed);

  engine::Ref<engine::Object> _trToRotate;
  engine::Ref<engine::Object> _hitAndAimPart;
  // Degrees about the pivot's x axis.
  float _killedAngle = 90;
  float _aliveAngle = 0;
  float _angleDiffToDone = 5;
  // The share of the remaining way that a second covers.
  float _killingSpeed = 1;
  float _revivingSpeed = 1;
  TargetState _state = TargetState::Dead;

  COMPONENT(TutorialEnemyTarget, ThirdLookBattlePlayer)
  FIELDS(_trToRotate, _hitAndAimPart, _killedAngle, _aliveAngle, _angleDiffToDone, _killingSpeed, _revivingSpeed)
};

}  // namespace Tutorial::Battle
