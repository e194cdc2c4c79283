/*
 * Switches a mode's list of HUD parts together, and can put them back as they were or to their
 * defaults. Init has to come first, since it picks the list and saves the defaults; the other
 * calls then go through that list. Each part remembers its own earlier state, and grenade buttons
 * can overrule what is asked.
 */
#include "battle/hud/modes/HUDPartsVisibility.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace GameUI::Battle::HUD {

using PartRef = engine::Ref<HUDPartVisibilityCtrl>;

REGISTER(HUDPartVisibilityCtrl)
REGISTER(HUDGrenadeBtnVisibilityCtrl)
REGISTER(HUDPartsVisibilityControllerForGameMode)

void HUDPartVisibilityCtrl::SaveDefaultState() {
  if (!_isDefaultStateSaved) {
    _defaultState = CurrentState();
    _isDefaultStateSaved = true;
  }
}

void HUDPartVisibilityCtrl::ChangeState(bool active) {
  if (active != CurrentState()) {
    // Recorded only on a real change, so the state before it is the opposite of the new one.
    // Hiding a visible part stores true, and RestoreState then shows it.
    _prevState = !active;
    _mainObj->SetActive(active);
  }
}

void HUDPartVisibilityCtrl::ResetToDefault() {
  // Forgets the remembered state, and sets the object directly so that no override of ChangeState
  // has a say.
  _prevState = false;
  _mainObj->SetActive(_defaultState);
}

void HUDGrenadeBtnVisibilityCtrl::SaveDefaultState() {
  _defaultState = CanUseThisGrenade();
  HUDPartVisibilityCtrl::SaveDefaultState();
}

void HUDGrenadeBtnVisibilityCtrl::ChangeState(bool active) {
  // RestoreState comes through here too, so with a config a restore also ends in what the config
  // allows.
  HUDPartVisibilityCtrl::ChangeState(_config ? CanUseThisGrenade() : active);
}

bool HUDGrenadeBtnVisibilityCtrl::CanUseThisGrenade() const {
  if (!_config) {
    return true;
  }
  switch (_slot) {
    case GrenadeSlotNumber::Explosive:
      return _config->AllowedToUseFirstSlotGrenades;
    case GrenadeSlotNumber::Tactical:
      return _config->AllowedToUseSecondSlotGrenades;
    default:
      engine::Log::Error(
          Format("[HUDGrenadeBtnVisibilityCtrl._canUseThisGrenade_get] Unknown grenade slot type '{0}'!", _slot));
      return false;
  }
}

void HUDPartsVisibilityControllerForGameMode::Init(GameModeType gm, const HUDModeConfig& gameModeConfig) {
  const auto binding = std::ranges::find(_data, gm, &DataBinding::_gameMode);
  // A mode without a binding gets an empty list, which turns the later calls into no-ops.
  _currentParts = binding == _data.end() ? Parts() : binding->_parts;
  // Empty references are dropped once here, so the loops needn't check for them.
  std::erase_if(_currentParts, [](const PartRef& part) { return !part; });
  for (const PartRef& part : _currentParts) {
    // Init goes first because a grenade button consults its config while saving its default.
    part->Init(gameModeConfig);
    part->SaveDefaultState();
  }
}

void HUDPartsVisibilityControllerForGameMode::ChangeState(bool visible) {
  for (const PartRef& part : _currentParts) {
    part->ChangeState(visible);
  }
}

void HUDPartsVisibilityControllerForGameMode::RestoreState() {
  for (const PartRef& part : _currentParts) {
    part->RestoreState();
  }
}

void HUDPartsVisibilityControllerForGameMode::ResetToDefaults() {
  for (const PartRef& part : _currentParts) {
    part->ResetToDefault();
  }
}

}  // namespace GameUI::Battle::HUD
