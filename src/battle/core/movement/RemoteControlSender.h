#pragma once

#include "battle/core/BattleFwd.h"

class SoldierController;

// Tells the server where the local player stands and looks, as often as the room allows.
class RemoteControlSender {
 public:
  RemoteControlSender(const engine::Ref<BattleNetworkManager>& battleNetMngr,
                      const engine::Ref<SoldierController>& soldierController)
      : _battleNetMngr(battleNetMngr), _soldierController(soldierController) {}

  // Each frame, after he has moved.
  void SendTransform();

 private:
  engine::Ref<BattleNetworkManager> _battleNetMngr;
  engine::Ref<SoldierController> _soldierController;
  int _lastSendTime = 0;  // 0 before the first
};
