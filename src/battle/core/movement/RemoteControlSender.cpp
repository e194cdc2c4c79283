/*
 * Sends the local player's pose with the server's time, and skips the frames that come too soon
 * after the last send.
 */
#include "battle/core/movement/RemoteControlSender.h"

#include "battle/avatar/control/SoldierController.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/movement/NetworkDev.h"
#include "data/config/Configuration.h"
#include "foundation/Utils.h"

void RemoteControlSender::SendTransform() {
  const int now = _battleNetMngr->GetServerTimestamp();
  if (_lastSendTime != 0 && !BattleServerTimeManager::HasPassed(NetworkDev::TPS, _lastSendTime, now)) {
    return;
  }
  engine::Vec3 look = _soldierController->Orientation();
  // Only the pitch is scaled, and before packing; the receiver's moves hold it scaled as well.
  look.x *= static_cast<float>(Configuration::MoveRotationDataSendKoef());
  _battleNetMngr->SendMove(_soldierController->Position(), Vexil::Utils::PackRotation(look), now);
  _lastSendTime = now;
}
