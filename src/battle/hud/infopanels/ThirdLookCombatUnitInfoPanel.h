#pragma once

#include <optional>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"

namespace Battle {

class BaseBattlePlayerInfoProgressBar;

namespace CombatUnitsInfoView {

// The sign that tells friend from foe.
struct MarkerView {
  void SetTeam(bool isEnemy) const;
  void SetVisibility(bool visible) const { _mainGO->SetActive(visible); }

  engine::Ref<engine::Object> _mainGO;
  engine::Ref<engine::Object> _teammateMarkerGO;
  engine::Ref<engine::Object> _enemyMarkerGO;
  FIELDS(_mainGO, _teammateMarkerGO, _enemyMarkerGO)
};

// Floats over another player or a unit: its side, health and armour.
class ThirdLookCombatUnitInfoPanel : public engine::Component {
 public:
  // None when one of them is missing; no number for a maximum of 0.
  static std::optional<float> ShareOf(std::optional<int> value, std::optional<int> maximum);

  virtual void Init(const engine::Ref<BaseThirdLookCombatUnit>& owner, bool isEnemy);
  void UpdateIsEnemyFlag(bool isEnemy) { Init(_owner, isEnemy); }
  // Makes it as new, for the pool.
  virtual void Hide();

  // From 0 to 1. A change that is shown lets the bar flash.
  virtual void SetHP(float val, bool show);
  virtual void SetArmor(float val, bool show);

  virtual void OnLocalPlayerLookingAtThePlayer(float deltaTime) { _followedByLocalPlayerSec += deltaTime; }
  virtual void OnLocalPlayerNotLookingAtThePlayer(float /*deltaTime*/) { _followedByLocalPlayerSec = 0; }
  float FollowedByLocalPlayerSec() const { return _followedByLocalPlayerSec; }

  // Turns it to the observer, and makes it larger with the distance.
  virtual void CustomLateUpdate(bool isLocalPlayerDead, const engine::Object& localPlayer,
                                const engine::Object& observer);

 private:
  engine::Ref<engine::Object> _cachedTransform;
  MarkerView _markerView;
  engine::Ref<BaseBattlePlayerInfoProgressBar> _hpProgressBar;
  engine::Ref<BaseBattlePlayerInfoProgressBar> _armorProgressBar;
  float _distanceFactor = 0.5f;
  float _minScale = 0.75f;
  float _maxScale = 2.5f;

  engine::Ref<BaseThirdLookCombatUnit> _owner;
  bool _isEnemy = false;
  float _followedByLocalPlayerSec = 0;

  COMPONENT(ThirdLookCombatUnitInfoPanel, engine::Component)
  FIELDS(_cachedTransform, _markerView, _hpProgressBar, _armorProgressBar, _distanceFactor, _minScale, _maxScale)
};

}  // namespace CombatUnitsInfoView
}  // namespace Battle
