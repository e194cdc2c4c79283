#pragma once

#include <functional>
#include <optional>

#include "matchmaking/rooms/ResponseRoom.h"
#include "network/realtime/battle/BattleListener.h"

NAMED_ENUM_OF(BattlePingState, std::uint8_t, None = 1, Connecting = 2, Connected = 3, Ready = 4, Disconected = 5)

// A probe: a short visit to the lobby of one battle server, to learn whether and how fast it answers.
class BaseServerInfoListener : public BattleListener {
 public:
  using ServerPtr = Vexil::Network::Config::ServerConfigPtr;
  using SuccessHandler = std::function<void(BaseServerInfoListener&)>;
  using ErrorHandler = std::function<void(const std::string& reason, BaseServerInfoListener&)>;

  explicit BaseServerInfoListener(ServerPtr server);

  // True when a connection was begun. Success is told once, an error maybe several times.
  bool Start(bool isInfiniteUpdate, SuccessHandler onSuccessHandler, ErrorHandler onErrorHandler);
  void Update() override;
  // Another server has been found. Until then one that answers has time for its handshake, however far it is.
  void Hurry() { _isHurried = true; }
  // Hangs up; the handlers hear nothing more.
  void Dispose();

  const ServerPtr& ServerConfig() const { return _server; }
  // The server takes players.
  bool IsAvailable() const { return _isAvailable; }
  // The visit is over, with or without success.
  bool IsRefreshed() const { return _isRefreshed; }
  // The server has failed to prove who it is.
  bool IsUnsafe() const { return _isUnsafe; }
  BattlePingState State() const { return _state; }
  // Of the same server.
  bool Equals(const BaseServerInfoListener& other) const;
  std::string ToText() const;

  void OnOperationResponse(const engine::OperationResponse& response) override;
  void OnStatusChanged(engine::StatusCode statusCode) override;
  void OnEvent(const engine::EventData&) override {}

 protected:
  virtual bool ConnectTo(const std::string& address) = 0;
  // Only for a server that is available.
  virtual void OnJoinedToLobby() {}
  void Succeed(bool staysConnected);
  bool IsInfiniteUpdate() const { return _isInfiniteUpdate; }

 private:
  void OnConnected();
  void ProcessDisconnected(engine::StatusCode statusCode);
  void Fail(const std::string& reason);

  ServerPtr _server;
  bool _isAvailable = false;
  bool _isRefreshed = false;
  bool _isUnsafe = false;
  BattlePingState _state = BattlePingState::None;
  bool _isInfiniteUpdate = false;
  bool _isHurried = false;
  SuccessHandler _onSuccessHandler;
  ErrorHandler _onErrorHandler;
  float _timeToDisconnect = 0;
  float _longestAnswer = 0;  // more with each attempt: there is another one only when all servers were too slow
};

// Only measures the time there and back.
class BattleServerPingListener : public BaseServerInfoListener {
 public:
  using BaseServerInfoListener::BaseServerInfoListener;

 protected:
  bool ConnectTo(const std::string& address) override { return Connect(address, "PING"); }
  void OnJoinedToLobby() override { Succeed(false); }
};

// Fetches the list of rooms; with infinite update it stays, and hands all changes to the room list.
class BattleServerInfoListener : public BaseServerInfoListener {
 public:
  using BaseServerInfoListener::BaseServerInfoListener;

  // Of the last full list; none before the first.
  const std::optional<ResponseRooms>& Rooms() const { return _rooms; }
  void OnEvent(const engine::EventData& event) override;

 protected:
  bool ConnectTo(const std::string& address) override { return Connect(address, "ROOMS", LogInData()); }

 private:
  std::optional<ResponseRooms> _rooms;
};
