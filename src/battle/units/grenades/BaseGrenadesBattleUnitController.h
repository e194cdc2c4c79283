#pragma once

#include <string>

#include "battle/units/grenades/IBaseGrenadesController.h"

// Holds the grenades of a player's kit.
class BaseGrenadesBattleUnitController : public IBaseGrenadesController {
 public:
  static std::uint8_t ConvertClientGrenadeSlotToServerIndex(Slot slot) {
    return static_cast<std::uint8_t>(static_cast<int>(slot) - 1);
  }
  static Slot ConvertGrenadeIndexFromServerToClientSlot(int index) { return static_cast<Slot>(index + 1); }

  const std::map<Slot, GrenadeRef>& Grenades() const override { return _grenadesSlots; }
  // A table that can't be read is logged, and its slot stays empty.
  void InitGrenadesData(const engine::Ref<Battle::IBattlePlayer>& owner, const GrenadesData& grenadeData,
                        IBattlePlayersLayersManager& battlePlayerLayersMngr) override;
  void Init(BattleManager& battleMngr, BattleNetworkManager& battleNetMngr) override;
  std::string ToText() const;

 protected:
  virtual const char* ClassName() const = 0;

  std::map<Slot, GrenadeRef> _grenadesSlots;
  BattleNetworkManager* _battleNetMngr = nullptr;
  engine::Ref<Battle::IBattlePlayer> _owner;
};
