#pragma once

#include "battle/presentation/shakes/MonoRecoilController.h"

// The formulas of recoil patterns. ty is how far the view has climbed, tx how far it has swung.
class RecoilFunctions {
 public:
  static float CalcHeightLinear(float ty, float maxHeight) { return ty * maxHeight; }
  static float CalcHeightDamped(float ty, float maxHeight) { return std::sqrt(ty) * maxHeight; }
  static float CalcWidthByTY(float ty, float maxWidth) { return maxWidth * 0.5f * ty; }
  // dir is negative on the way out, as far as it is more than half a unit from the turn.
  static float PingPong(float t, float length, int& dir);
  // Between half the width to either side.
  static float LeftRight(float tx, float maxWidth, int& dir) { return maxWidth * 0.5f - PingPong(tx, maxWidth, dir); }
  static float Hermite(float t) { return 3 * t * t - 2 * t * t * t; }

  // A pattern in the shape of a 7.
  static float CalcHeightByTime(float t, float curveHeight) { return CalcHeightDamped(t, curveHeight); }
  static float CalcWidthByTime(float t, float curveWidth);
  static engine::Vec3 SevenSpreadFunc(float t, float curveHeight, float curveWidth);
  static engine::Vec3 SimpleSeven(float tx, float ty, float width, float height);
};

// Recoil by a pattern, the same for all weapons: under steady fire the view climbs, then swings from side to side with
// a pause at each turn; it settles when the fire stops. The game itself doesn't use it: CameraShakeController does the
// job.
class CustomShakeController : public MonoRecoilController {
 public:
  engine::Vec3 ShakeRotation() const override { return _lastShakeRotation * (1 - _stifleProgress); }
  void Init(SoldierController&, ShotController&) override {}
  void Shake(CameraShakeParameters& sp, WeaponType wt) override;
  void UpdateController() override;
  void Resurrect() override {}

 private:
  float Swing();

  float _stifleForce = 1.9f;  // whole settlings in a second
  float _recoilForce = 5.5f;  // the climb of one shot
  float _maxWidth = 0.65f;
  float _height = 4.5f;
  int _iterationDelay = 7;  // shots that it rests at a turn

  float _stifleProgress = 0.2f;  // 0 right after a shot, 1 when settled
  float _lastRecoilTime = 0;     // the climb at the last shot
  float _xRecoilTime = 0;
  engine::Vec3 _lastShakeRotation;
  int _currentIterations = 0;
  bool _isDelay = false;
  int _lastDir = 0;

  COMPONENT(CustomShakeController, MonoRecoilController)
  FIELDS(_stifleForce, _recoilForce, _maxWidth, _height, _iterationDelay)
};
