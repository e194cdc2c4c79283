#pragma once

#include <memory>

#include "battle/units/BattleUnitViewBase.h"

class BattleGrenade;
class FirstLookBattlePlayer;
class IBattleUnitsGameDataProvider;

// The model of a grenade in flight, and the pointer on the HUD that warns of it.
class GrenadeBattleUnitViewBase : public BattleUnitViewBase {
 public:
  static constexpr float HUD_INDICATOR_UPDATE_INTERVAL_SEC = 0.1f;

  // After Init.
  void SetGrenade(std::shared_ptr<BattleGrenade> grenade, const IBattleUnitsGameDataProvider& gameDataProvider);
  void CustomUpdate() override;
  void MovePosition(const engine::Vec3& position);
  virtual void MoveRotation(const engine::Quat& rotation) { Owner().SetRotation(rotation); }

  // Not for the grenade of a teammate.
  void AddUIPointer();
  void RemoveUIPointer();

 protected:
  // Whether the pointer shows.
  virtual bool Threatens(const engine::Vec3& playerPosition) const;

 private:
  engine::Ref<engine::Object> _model;
  std::shared_ptr<BattleGrenade> _grenade;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  bool _isOfTeammate = false;
  bool _hasPointer = false;
  float _timeToUpdateHUDIndicator = 0;

  COMPONENT(GrenadeBattleUnitViewBase, BattleUnitViewBase)
  FIELDS(_model)
};

class ExplosiveGrenadeBattleUnitView : public GrenadeBattleUnitViewBase {
  COMPONENT(ExplosiveGrenadeBattleUnitView, GrenadeBattleUnitViewBase)
  FIELDS()
};

// Heads along its flight, while a part of it tumbles.
class ExplosiveGrenadeBattleUnitViewWithRotation : public GrenadeBattleUnitViewBase {
 public:
  void MoveRotation(const engine::Quat& rotation) override;

 private:
  engine::Ref<engine::Object> _trToRotate;
  engine::Vec3 _prevPos;  // at the last change of the heading

  COMPONENT(ExplosiveGrenadeBattleUnitViewWithRotation, GrenadeBattleUnitViewBase)
  FIELDS(_trToRotate)
};

// It is no threat behind a wall.
class FlashbangGrenadeBattleUnitView : public GrenadeBattleUnitViewBase {
 public:
  // The map, fences and the bodies of bots hide a flash.
  static int CastMask();
  static bool IsInSight(const engine::Vec3& eye, const engine::Vec3& grenade, int castMask);

 protected:
  bool Threatens(const engine::Vec3& playerPosition) const override;

  COMPONENT(FlashbangGrenadeBattleUnitView, GrenadeBattleUnitViewBase)
  FIELDS()
};

class FireGrenadeBattleUnitView : public GrenadeBattleUnitViewBase {
  COMPONENT(FireGrenadeBattleUnitView, GrenadeBattleUnitViewBase)
  FIELDS()
};

class SmokeGrenadeBattleUnitView : public GrenadeBattleUnitViewBase {
  COMPONENT(SmokeGrenadeBattleUnitView, GrenadeBattleUnitViewBase)
  FIELDS()
};

class ToxicGrenadeBattleUnitView : public GrenadeBattleUnitViewBase {
  COMPONENT(ToxicGrenadeBattleUnitView, GrenadeBattleUnitViewBase)
  FIELDS()
};
