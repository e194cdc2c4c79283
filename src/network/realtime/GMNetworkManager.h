#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "network/realtime/GMListener.h"
#include "network/realtime/INetworkController.h"
#include "network/realtime/ServerConfig.h"

// Keeps the link to a game-logic server (GM), which takes the changes that the web server signed and tells what was
// saved. A lost link is tried again every few seconds: first the same server, then one after the other.
class GMNetworkManager : public engine::Component, public INetworkController {
  using ServerConfigPtr = Vexil::Network::Config::ServerConfigPtr;
  using GameLogicErrorType = Vexil::Network::Nexar::GM::GameLogicErrorType;
  using Signature = const std::string&;
  using OperationCode = Vexil::Network::Nexar::GM::OperationCode;

 public:
  // After every connect and every loss.
  engine::Event<> OnChangeConnectionState;
  // No server could be reached for a while. The tries go on.
  engine::Event<> OnConnectionFailed;
  engine::Event<GameLogicErrorType, const std::string&> OnErrorEvent;
  engine::Event<> OnBuyGrenadeDoneEvent;
  engine::Event<> OnBuyBoosterDoneEvent;

  void Init() override;
  void Restart() override;
  void Dispose() override;

  // To the server that belongs to the player. Throws InvalidOperation when the log-in named none.
  void Connect();
  // The link comes back by itself.
  void Disconnect();
  // Tries the next server first.
  void SwitchServer();

  bool Connected() const { return _listener != nullptr && _listener->IsPeerConnected(); }
  // Milliseconds.
  int Ping() const { return _listener == nullptr ? 0 : _listener->Peer().RoundTripTime(); }
  // Null before the first connection.
  const ServerConfigPtr& CurrentServerInfo() const { return _currentServerInfo; }
  // For developers.
  std::string GetOverallStateDescription() const;

  // ---- changes, with the signature that the web server answered
  // True when it went out, false when it waits for the next connection. An empty signature is dropped.
  bool UpgradeItemComplete(Signature signature) { return Send(OperationCode::UpgradeItemComplete, signature); }
  bool BuyKillstrikeUpgrade(Signature signature) { return Send(OperationCode::BuyKillstrikeUpgrade, signature); }
  bool BuyKillstrike(Signature signature) { return Send(OperationCode::BuyKillstrike, signature); }
  bool SetKillstrike(Signature signature) { return Send(OperationCode::UserKitSetKillstrike, signature); }
  bool BuyUserKit(Signature signature) { return Send(OperationCode::BuyUserKit, signature); }
  bool SetWeaponPart(Signature signature) { return Send(OperationCode::SetWeaponPart, signature); }
  bool SetBooster(Signature signature) { return Send(OperationCode::UserKitSetBooster, signature); }
  bool SetGrenade(Signature signature) { return Send(OperationCode::UserKitSetGrenade, signature); }
  bool SetWear(Signature signature) { return Send(OperationCode::UserKitSetWear, signature); }
  bool SetWeapon(Signature signature) { return Send(OperationCode::UserKitSetWeapon, signature); }
  bool SetClanRequest(Signature signature) { return Send(OperationCode::SetClan, signature); }
  bool OpenChest(Signature signature) { return Send(OperationCode::OpenChest, signature); }
  bool BuyWeapon(Signature signature) { return Send(OperationCode::BuyWeapon, signature); }
  bool BuyWeaponPart(Signature signature) { return Send(OperationCode::BuyWeaponPart, signature); }
  bool BuyWear(Signature signature) { return Send(OperationCode::BuyWear, signature); }
  bool BuyBankPackage(Signature signature) { return Send(OperationCode::BuyBankPackage, signature); }
  bool SetCardRequest(Signature signature) { return Send(OperationCode::SetCard, signature); }
  bool SetFlagRequest(Signature signature) { return Send(OperationCode::SetFlag, signature); }
  bool BuyGrenade(Signature signature) { return Send(OperationCode::BuyGrenade, signature); }
  bool BuyBooster(Signature signature) { return Send(OperationCode::BuyBooster, signature); }
  bool BuyCraftBlueprint(Signature signature) { return Send(OperationCode::CraftBlueprint, signature); }
  bool BuyWeaponUpgrade(Signature signature) { return Send(OperationCode::BuyWeaponUpgrade, signature); }
  bool BuyWearUpgrade(Signature signature) { return Send(OperationCode::BuyWearUpgrade, signature); }
  bool SetUserName(Signature signature) { return Send(OperationCode::SetUserName, signature); }
  bool ConfirmSEvent(Signature signature) { return Send(OperationCode::ConfirmSEvent, signature); }
  bool CompleteSeasonItem(Signature signature) { return Send(OperationCode::CompleteSeasonItem, signature); }
  bool BattleRewardX2(Signature signature) { return Send(OperationCode::BattleRewardX2, signature); }
  bool SetMedals(Signature signature) { return Send(OperationCode::SetMedals, signature); }
  bool SendSetLogo(Signature signature) { return Send(OperationCode::SetLogo, signature); }
  bool CompleteAchievement(Signature signature) { return Send(OperationCode::CompleteAchievement, signature); }

  static bool IsValidSignature(Signature signature) { return !signature.empty(); }

 protected:
  void OnPhysicsStep() override;

 private:
  static constexpr float CONNECT_TIMEOUT = 3;  // seconds from a loss to the next try

  template <class Do>
  void EachHandler(Do apply);
  void Connect(const ServerConfigPtr& server);
  engine::Routine Reconnect(ServerConfigPtr server);
  bool Send(OperationCode code, Signature signature);

  void OnConnected();
  void OnDisconnect(const std::string& reason);
  void OnError(GameLogicErrorType type, const std::string& message);
  void OnBuyGrenadeDone();
  void OnBuyBoosterDone();
  void OnSave(const engine::Table& payload);
  void ProcessSave(const engine::Table& data);
  void ReadPlayerSoon();
  engine::Routine ReadPlayer();

  std::unique_ptr<Vexil::Network::Nexar::GMListener> _listener;
  ServerConfigPtr _currentServerInfo;
  int _disconnectCounter = 0;  // losses in a row
  engine::RoutineHandle _reconnect;
  bool _lacksSaves = false;  // some may have been lost with the link
  engine::RoutineHandle _reading;

  COMPONENT(GMNetworkManager, engine::Component)
  FIELDS()
};
