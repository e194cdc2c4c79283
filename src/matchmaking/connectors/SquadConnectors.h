#pragma once

#include "matchmaking/connectors/BaseRoomConnector.h"
#include "matchmaking/connectors/ConnectingHelpers.h"
#include "network/realtime/SocialCodes.h"

class Squad;

namespace RoomConnectionTactics {

// A squad's way from its place on a battle server into the room that the server gives it.
class SquadConnector : public BaseRoomConnector {
 public:
  void Dispose() override;

 protected:
  using ReturnCode = Vexil::Network::Nexar::Battle::ReturnCode;

  // Seconds from the squad's call to its room. Its last member may come late.
  static constexpr float LONGEST_GATHERING = 90;

  // A server may take the link and answer nothing. The next wait, or its end, takes the place of this one.
  void GiveUpAfter(float seconds);
  // With a message that leads back to the menu. Another that is open may lead nowhere.
  void GiveUp();
  void AwaitRoom();
  void OnDisconnectedFromServerEvent(const std::string& reason, bool isManagedDisconnection) override;

  std::shared_ptr<ConnectingHelper> _connectingHelper;

 private:
  void OnJoinedToRoomEvent(ReturnCode returnCode, const std::string& debugMsg);
};

// For the owner: has the squad signed by the web server, takes it to the battle server with the lowest ping, and calls
// the others there.
class CreateSquadConnector : public SquadConnector {
 public:
  // False, with a popup, when a kit lacks a weapon or the squad can't ask.
  bool Create(const std::shared_ptr<Squad>& squad);
  // Until the web server refuses, or the squad is gone.
  bool IsSettingOut() const;
  void Dispose() override;

 private:
  void OnSignature(const std::string& signature);
  void OnLoadingBattleSceneLoaded() override { ListenToSquad(true); }
  void ConnectToBestBattleServer();
  void MakeSquad();
  void OnSquadMade(ReturnCode returnCode, int battleSquadID, const std::optional<engine::Table>& data);
  // Until the others are called: then the battle server knows them all.
  void ListenToSquad(bool listens);
  void OnOthersCalled(Vexil::Network::Nexar::Social::Operations::ReturnCode returnCode);
  void OnSquadLost(bool);

  std::shared_ptr<Squad> _squad;
  std::string _signature;
  bool _isRefused = false;
};

// For the others: follows the owner's call.
class JoinSquadConnector : public SquadConnector {
 public:
  // False when a kit lacks a weapon, with a popup, and while the player is in a battle.
  bool Join(const Vexil::Network::Config::ServerConfigPtr& battleServer, int battleSquadID);

 private:
  void Connect();
  void OnConnectingToBattleServerDone(bool success);

  Vexil::Network::Config::ServerConfigPtr _battleServer;
  int _battleSquadID = 0;
  bool _hasBegunToConnect = false;
};

}  // namespace RoomConnectionTactics
