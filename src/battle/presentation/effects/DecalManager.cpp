/*
 * Puts sprites where shots hit the map and takes them away again. Both CreateDecal overloads
 * filter the target and hand over to Create, which takes an object from the shared pool, gives it
 * a sprite for the surface and appends it to _decals. RemoveOldest takes from the front of that
 * deque, for the limit, the timed routine and the clearing alike. The routine works on the
 * manager's members, so it must be stopped before the manager goes.
 */
#include "battle/presentation/effects/DecalManager.h"

#include "battle/weapons/Shot.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "foundation/PoolWrapper.h"

REGISTER(ShotDecal)

namespace {
const std::string DECAL = "Default_Shot_decal";
constexpr int DECAL_POOL_COUNT_CAP = 10;
constexpr float LIFT = 0.015f;  // paint on walls and floors is 0.012 thick, and shots go through it

// Players and units move on; only the map keeps holes.
bool TakesDecals(const IShotTarget& target, const char* gatesMessage) {
  using enum ShotTargetType;
  if (target.TargetType == GATES) {
    engine::Log::Error(gatesMessage);
  }
  return target.TargetType == WALLS || target.TargetType == NONE;
}
}  // namespace

void ShotDecal::OnCreated() {
  if (!_render) {
    engine::Log::Error("[ShotDecal] render is null try search");
    _render = Get<engine::SpriteRenderer>();
  }
}
void ShotDecal::OnPop() {
  _render->SetEnabled(true);
}
void ShotDecal::OnSendToPool() {
  if (_render) {
    _render->SetEnabled(false);
  }
}

DecalGroup::DecalGroup(WallHitZone type, bool isManualLoad) : _type(type), _isManualLoad(isManualLoad) {
  if (!isManualLoad) {
    Load();
  }
}
void DecalGroup::ManualLoad() {
  if (_isManualLoad) {
    Load();
  } else {
    engine::Log::Error("Manual load is not allowed!");
  }
}
void DecalGroup::Load() {
  _loadedSprites = engine::Assets::LoadAll<engine::Sprite>("Textures/Decals/Diffuse/" + NameOf(_type));
}
engine::Ref<engine::Sprite> DecalGroup::GetRandomSprite() const {
  return _loadedSprites.empty() ? nullptr
                                : _loadedSprites[engine::Random::Range(0, static_cast<int>(_loadedSprites.size()))];
}

DecalManager::DecalManager(const engine::Ref<engine::Component>& routineHost, float decalVisibleTime, int maxDecalCount)
    : _routineHost(routineHost), _decalVisibleTime(decalVisibleTime), _maxDecalCount(maxDecalCount) {}

// The order of the tests matters: GetTarget is dereferenced only once there is a target, and
// HitZone is read as a WallHitZone only after TakesDecals has let the target through.
void DecalManager::CreateDecal(const Shot& shot, const engine::Vec3& position) {
  if (shot.HasTargets() && !shot.HasPlayerTargets() &&
      TakesDecals(*shot.GetTarget(),
                  "[DecalManager.CreateDecal(Shot, Vector3)] Creation decals for GATES isn't implemented!")) {
    Create(position, static_cast<WallHitZone>(shot.GetTarget()->HitZone), shot.Direction);
  }
}
void DecalManager::CreateDecal(const IShotTarget& target, const engine::Vec3& position, const engine::Vec3& dir) {
  if (TakesDecals(target,
                  "[DecalManager.CreateDecal(IShotTarget, WeaponType, Vector3, Vector3)] Creation decals for GATES "
                  "isn't implemented!")) {
    Create(position, static_cast<WallHitZone>(target.HitZone), dir);
  }
}

void DecalManager::Create(const engine::Vec3& position, WallHitZone zone, const engine::Vec3& normal) {
  // A shot at the sky ends at the box around the map, and would take the place of a hole that is seen.
  const engine::Ref<engine::Camera> camera = engine::Camera::Main();
  if (camera && Distance(camera->Owner().Position(), position) > camera->Far()) {
    return;
  }
  // Making room first keeps the count at the limit: with a limit of 50 and 50 holes, one goes and
  // the new one makes 50 again.
  if (std::ssize(_decals) >= _maxDecalCount) {
    RemoveOldest();
  }
  const engine::Ref<engine::Object> decal = PoolWrapper::Instance().GetObjectInstance(GroupKey::WeaponEffects, DECAL);
  if (!decal) {
    return;
  }
  const WallHitZone surface = zone == WallHitZone::NONE ? WallHitZone::STONE : zone;
  // try_emplace builds the group, and so loads its sprites, only at the first hole in that
  // surface; later holes reuse it.
  decal->Get<ShotDecal>()->Render()->SetSprite(_groups.try_emplace(surface, surface).first->second.GetRandomSprite());
  decal->SetPose(position + normal * LIFT, engine::Quat::LookAlong(-normal));
  _decals.push_back(decal);
  // The hole must already be in _decals here, as the routine ends at once when it finds the deque
  // empty.
  if (!_removing) {
    _removing = _routineHost->StartRoutine(RemoveOneByOne());
  }
}

void DecalManager::RemoveOldest() {
  if (_decals.empty()) {
    return;
  }
  const engine::Ref<engine::Object> decal = _decals.front();
  _decals.pop_front();
  PoolWrapper& pool = PoolWrapper::Instance();
  // With 9 idle decals this one goes back as the tenth; with 10 it is destroyed.
  if (pool.CountInPool(GroupKey::WeaponEffects, DECAL) < DECAL_POOL_COUNT_CAP) {
    pool.AddObjectToPool(GroupKey::WeaponEffects, decal);
  } else {
    engine::DestroyNow(decal);
  }
}

// The wait is per removal and not per hole: with 5 seconds, holes made at 0 and 1 go at 5 and 10,
// unless the limit removes them sooner.
engine::Routine DecalManager::RemoveOneByOne() {
  while (!_decals.empty()) {
    co_await engine::Seconds(_decalVisibleTime);
    RemoveOldest();
  }
}
void DecalManager::StopRemoving() {
  if (_routineHost) {
    _routineHost->StopRoutine(_removing);
  }
}

void DecalManager::ClearDecals() {
  StopRemoving();
  // RemoveOldest needs the pool, so the loop ends if that is already gone.
  while (!_decals.empty() && PoolWrapper::HasInstance()) {
    RemoveOldest();
  }
}
