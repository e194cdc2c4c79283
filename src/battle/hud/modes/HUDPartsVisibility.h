#pragma once

#include <optional>
#include <vector>

#include "data/catalogue/ItemTypes.h"
#include "data/config/BattleServerConfigsController.h"
#include "data/config/GameModeType.h"
#include "engine/core/Object.h"

namespace GameUI::Battle::HUD {

// Of all modes only the one with knives has settings for the HUD.
using HUDModeConfig = std::optional<GameLogic::Config::GameModeConfigs::KnivesDMModeConfig>;

// Takes a part of the HUD out of the way for a while, and remembers how it was.
class HUDPartVisibilityCtrl : public engine::Component {
 public:
  virtual void Init(const HUDModeConfig& /*gameModeConfig*/) {}
  // The first call counts.
  virtual void SaveDefaultState();

  bool CurrentState() const { return _mainObj->ActiveSelf(); }
  // A second hiding keeps what was before the first.
  virtual void ChangeState(bool active);
  void RestoreState() { ChangeState(_prevState); }
  void ResetToDefault();

 protected:
  bool _defaultState = false;

 private:
  engine::Ref<engine::Object> _mainObj;
  bool _prevState = false;
  bool _isDefaultStateSaved = false;

  COMPONENT(HUDPartVisibilityCtrl, engine::Component)
  FIELDS(_mainObj)
};

// Where the mode says which grenades may be used, that decides whatever is asked.
class HUDGrenadeBtnVisibilityCtrl : public HUDPartVisibilityCtrl {
 public:
  void Init(const HUDModeConfig& gameModeConfig) override { _config = gameModeConfig; }
  void SaveDefaultState() override;
  void ChangeState(bool active) override;

 private:
  bool CanUseThisGrenade() const;

  GrenadeSlotNumber _slot = GrenadeSlotNumber::None;
  HUDModeConfig _config;

  COMPONENT(HUDGrenadeBtnVisibilityCtrl, HUDPartVisibilityCtrl)
  FIELDS(_slot)
};

// The parts that each mode hides, switched together. A mode without a list changes nothing.
class HUDPartsVisibilityControllerForGameMode : public engine::Component {
 public:
  void Init(GameModeType gm, const HUDModeConfig& gameModeConfig);
  void ChangeState(bool visible);
  void RestoreState();
  void ResetToDefaults();

 private:
  using Parts = std::vector<engine::Ref<HUDPartVisibilityCtrl>>;

  struct DataBinding {
    GameModeType _gameMode = GameModeType::NONE;
    Parts _parts;
    FIELDS(_gameMode, _parts)
  };

  std::vector<DataBinding> _data;
  Parts _currentParts;

  COMPONENT(HUDPartsVisibilityControllerForGameMode, engine::Component)
  FIELDS(_data)
};

}  // namespace GameUI::Battle::HUD
