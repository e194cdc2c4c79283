/*
 * Builds a player's grenades from the tables of his kit and keeps them by slot; derived
 * controllers supply the models and the throwing. InitGrenadesData may run again and then replaces
 * the whole kit.
 */
#include "battle/units/grenades/BaseGrenadesBattleUnitController.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/weapons/BattleGrenade.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

void BaseGrenadesBattleUnitController::InitGrenadesData(const engine::Ref<Battle::IBattlePlayer>& owner,
                                                        const GrenadesData& grenadeData,
                                                        IBattlePlayersLayersManager& battlePlayerLayersMngr) {
  // Must come before the slots are cleared: a derived controller finds the models to give back by
  // walking them.
  CleanGrenades();
  _owner = owner;
  _grenadesSlots.clear();
  if (!grenadeData) {
    return;
  }
  for (const auto& [index, table] : *grenadeData) {
    try {
      const auto grenade =
          std::make_shared<BattleGrenade>(static_cast<std::uint8_t>(index), table, &battlePlayerLayersMngr);
      // The key is the slot the grenade itself reports, not the table's index. Of two that report
      // the same slot, the later one stays.
      _grenadesSlots[grenade->Slot()] = grenade;
    } catch (const engine::Error& error) {
      engine::Log::Error(
          Format("[{0}.InitGrenadesData] Can't read grenade {1}! {2}", ClassName(), index, error.what()));
    }
  }
}

void BaseGrenadesBattleUnitController::Init(BattleManager& /*battleMngr*/, BattleNetworkManager& battleNetMngr) {
  _battleNetMngr = &battleNetMngr;
}

std::string BaseGrenadesBattleUnitController::ToText() const {
  return Format("[{0}] OwnerUserID={1}, _grenadesSlots.Count={2}", ClassName(),
                _owner ? std::optional(_owner->UserID()) : std::nullopt, SlotsCount());
}
