#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "network/realtime/battle/Codes.h"

class RoomSettingsResponse;

// The client's one connection to a battle server.
class BattleServerConnectionController : public engine::Component {
 public:
  using RoomState = Vexil::Network::Nexar::Battle::RoomState;

  // The player left by himself.
  inline static engine::Event<> OnBattleLeftByUserEvent;

  engine::Event<> OnRefreshingUserKitsDoneEvent;

  // The first one that was initialised; none before.
  static engine::Ref<BattleServerConnectionController> Instance();
  void Init();

  // The joined room, until the player has left the battle.
  const std::shared_ptr<RoomSettingsResponse>& CurrentResponsedRoom() const { return _currentResponsedRoom; }
  bool IsUserNowInBattle() const { return _currentResponsedRoom != nullptr; }
  // None without a room.
  RoomState CurrentRoomState() const { return _currentRoomState; }

  void ProcessEnterBaseRequest(int cheatType);
  // Back to the menu.
  void LeaveRoomByUser();

 private:
  std::shared_ptr<RoomSettingsResponse> _currentResponsedRoom;
  RoomState _currentRoomState = RoomState::None;

  COMPONENT(BattleServerConnectionController, engine::Component)
  FIELDS()
};
