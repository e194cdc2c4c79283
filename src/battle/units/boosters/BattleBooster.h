#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Life.h"
#include "engine/realtime/Values.h"
#include "engine/reflect/Enum.h"

class BaseItemViewController;
namespace Battle {
class IBattlePlayer;
}

// One booster of a player's kit. The server heals and counts; this knows when the button works.
class BattleBooster {
 public:
  static constexpr std::int64_t BOOSTER_ACTION_TIME = 1600;  // milliseconds of the animation at its own speed

  // Throws for a key that is missing or of another type. The callback runs at the end of each cooldown.
  BattleBooster(const engine::Table& boosterData, std::function<void(BattleBooster&)> onBoosterHasBeenFinished);

  std::int16_t ID() const { return _id; }
  std::int16_t Index() const { return _index; }
  BoosterType Type() const { return _type; }
  float Value() const { return _value; }
  int CooldownTimeMSec() const { return _cooldownTimeMSec; }
  const std::string& SystemName() const { return _systemName; }
  const std::string& ModelName() const { return _modelName; }
  // Uses: left in this battle, given for each life, left in this life.
  std::int16_t TotalCount() const { return _totalCount; }
  std::int16_t MaxLoadedAmmoForSpawn() const { return _maxLoadedAmmoForSpawn; }
  std::int16_t LoadedAmmo() const { return _loadedAmmo; }

  // From the launch to the end of the cooldown, while the progress goes from 0 to 1.
  bool IsActive() const { return _isActive; }
  float CurrentProgress() const { return _currentProgress; }
  // While its animation keeps the hands busy.
  bool IsInAction() const;
  // Whether it would do the player any good.
  bool CanShowBooster(const engine::Ref<Battle::IBattlePlayer>& player) const;
  bool CanLaunch() const;
  bool Launch();
  // Once a frame.
  void CustomUpdate();
  // For a new life; Restart also ends the cooldown.
  void Reload();
  void Restart();

  const engine::Ref<BaseItemViewController>& BoosterView() const { return _boosterView; }
  void SetView(const engine::Ref<BaseItemViewController>& view) { _boosterView = view; }
  std::string ToText() const;

 private:
  std::int16_t _id = 0;
  std::int16_t _index = 0;
  BoosterType _type = BoosterType::None;
  float _value = 0;
  int _cooldownTimeMSec = 0;
  std::string _systemName = "BT_Syringe";
  std::string _modelName;
  std::int16_t _totalCount = 0;
  std::int16_t _maxLoadedAmmoForSpawn = 0;
  std::int16_t _loadedAmmo = 0;
  bool _isActive = false;
  float _currentProgress = 1;
  std::optional<int> _lastStartTimeMSec;
  std::int64_t _whenWillFinishedMSec = 0;
  engine::Ref<BaseItemViewController> _boosterView;
  std::function<void(BattleBooster&)> _onBoosterHasBeenFinished;
};
