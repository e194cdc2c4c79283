/*
 * Points arrows at the origins of recent shots. Show fills a list up to _numberOfShots and from
 * then on reuses the oldest arrow. Each arrow turns itself after a frame, and switches itself off
 * when its time is up or the shooter is dead or gone.
 */
#include "battle/hud/markers/HUDHitsPointers.h"

#include <algorithm>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "engine/core/Time.h"
#include "foundation/Utils.h"

namespace GameUI::Battle::HUD {

using engine::Object;
using engine::Ref;
using engine::Vec3;

REGISTER(TargetPointer)
REGISTER(HUDHitsPointers)

void TargetPointer::Init(const Ref<Object>& localPlayer, const Ref<Object>& shotTransform,
                         const Ref<::Battle::IBattlePlayer>& shotEnemy) {
  _localPlayer = localPlayer;
  _shotTr = shotTransform;
  _shotEnemy = shotEnemy;
  // The place is taken once, so the arrow keeps to where the shot came from even if the object
  // moves on.
  _shotTransformPosition = shotTransform->Position();
  _endTime = engine::Time::Now() + _disableTime;
}

int TargetPointer::EnemyID() const {
  return _shotEnemy ? _shotEnemy->UserID() : -1;
}

void TargetPointer::OnAfterFrame() {
  if (!_localPlayer || !_shotTr || !_shotEnemy || _shotEnemy->IsDead() || engine::Time::Now() > _endTime) {
    Owner().SetActive(false);
    return;
  }
  const Vec3 way = _shotTransformPosition - _localPlayer->Position();
  // Height is left out of the way, so a shooter on a roof straight ahead doesn't turn the arrow
  // aside.
  Owner().SetAngles({0, 0, -engine::SignedAngle(_localPlayer->Forward(), {way.x, 0, way.z}, Vec3::Up())});
  if (_pointer) {
    // 0.1 at no distance, 0.08 at 100 units, and 0.05 from 250 units on.
    const float width = std::max((500 - way.Length()) / 5000, 0.05f);
    _pointer->SetLocalScale({width, 1, width});
  }
}

void HUDHitsPointers::Show(const Ref<FirstLookBattlePlayer>& localPlayer, const Ref<Object>& shotTransform,
                           const Ref<::Battle::IBattlePlayer>& shotEnemy) {
  if (localPlayer->IsDead() || !shotTransform) {
    return;
  }
  if (std::ssize(_targetsOfShot) < _numberOfShots) {
    _targetsOfShot.push_back(engine::Clone(_enemyHitPointerTemplate, Owner()));
  } else {
    // With five arrows, 1 2 3 4 5 becomes 2 3 4 5 1: the oldest moves to the back, where Init
    // restarts it as the newest.
    std::ranges::rotate(_targetsOfShot, _targetsOfShot.begin() + 1);
  }
  _targetsOfShot.back()->Init(localPlayer->Owner(), shotTransform, shotEnemy);
  _targetsOfShot.back()->Owner().SetActive(true);
}

void HUDHitsPointers::HideAll() {
  for (const Ref<TargetPointer>& pointer : _targetsOfShot) {
    if (pointer) {
      pointer->Owner().SetActive(false);
    }
  }
}

}  // namespace GameUI::Battle::HUD
