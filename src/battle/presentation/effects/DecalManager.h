#pragma once

#include <deque>
#include <map>
#include <vector>

#include "engine/render/Sprite.h"
#include "foundation/IPoolObject.h"
#include "network/realtime/battle/ShotTarget.h"

class Shot;

// One bullet hole.
class ShotDecal : public engine::Component, public IPoolObject {
 public:
  const engine::Ref<engine::SpriteRenderer>& Render() const { return _render; }
  void OnPop() override;
  void OnSendToPool() override;
  void AddToPool() override {}

 protected:
  void OnCreated() override;

 private:
  engine::Ref<engine::SpriteRenderer> _render;

  COMPONENT(ShotDecal, engine::Component, IPoolObject)
  FIELDS(FIELD_AS(_render, "render"))
};

// The holes of one kind of surface.
class DecalGroup {
 public:
  explicit DecalGroup(WallHitZone type, bool isManualLoad = false);
  // None when there are none.
  engine::Ref<engine::Sprite> GetRandomSprite() const;
  void ManualLoad();

 private:
  void Load();

  WallHitZone _type;
  bool _isManualLoad;
  std::vector<engine::Ref<engine::Sprite>> _loadedSprites;
};

// Puts holes where bullets hit walls. The oldest one goes when there are too many, and one every few seconds.
class DecalManager {
 public:
  DecalManager(const engine::Ref<engine::Component>& routineHost, float decalVisibleTime, int maxDecalCount);
  DecalManager(const DecalManager&) = delete;
  ~DecalManager() { StopRemoving(); }

  void CreateDecal(const Shot& shot, const engine::Vec3& position);
  // For the bullet of a battle unit; dir is the normal of the surface.
  void CreateDecal(const IShotTarget& target, const engine::Vec3& position, const engine::Vec3& dir);
  void ClearDecals();

 private:
  void Create(const engine::Vec3& position, WallHitZone zone, const engine::Vec3& normal);
  void RemoveOldest();
  engine::Routine RemoveOneByOne();
  void StopRemoving();

  engine::Ref<engine::Component> _routineHost;
  float _decalVisibleTime;
  int _maxDecalCount;
  std::deque<engine::Ref<engine::Object>> _decals;  // the oldest first
  engine::RoutineHandle _removing;
  std::map<WallHitZone, DecalGroup> _groups;
};
