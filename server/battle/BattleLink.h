#pragma once

#include "network/realtime/battle/BattleTeam.h"
#include "server/battle/Rooms.h"
#include "server/battle/Wire.h"

namespace server {

// One client of the battle server: a probe for its ping or its rooms, or a player.
class BattleLink : public Link {
 public:
  BattleLink(World& world, Rooms& rooms, const engine::LogIn& logIn);

  // Takes him into a room and answers it as this operation, also when he doesn't get in. Without a team he gets the one
  // that has fewer players.
  void Join(Operation asked, int room, const std::string& password = {}, BattleTeam team = BattleTeam::None);

 protected:
  void Serve(std::uint8_t operation, const Parameters& parameters) override;
  void Refuse(const engine::OperationRequest& request, const std::string& reason) override;
  Parameters EchoOf(const engine::OperationRequest& request) const override;
  void OnConnected() override;
  void OnDisconnected(engine::StatusCode reason) override;

 private:
  void ServePlayer(Operation operation, const Parameters& parameters);
  void JoinLobby();
  void CreateRoom(const Parameters& properties);
  std::optional<int> FindOthersWhoJustBegin(const Room& wanted) const;
  void LeaveRoom();
  std::shared_ptr<BattleLink> Self() { return std::static_pointer_cast<BattleLink>(shared_from_this()); }

  Rooms& _rooms;
  std::shared_ptr<Match> _match;  // that the player is in
  int _actor = 0;
};

}  // namespace server
