#pragma once

#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "network/realtime/INetworkController.h"
#include "network/realtime/ServerConfig.h"

namespace Vexil::Network::Nexar {
class Listener;
}

// Keeps the link to a social or a clan server. A lost link is tried again every few seconds, without end: first the
// same server, then one after the other.
class CommunityLink : public engine::Component, public INetworkController {
 public:
  using ServerPtr = Vexil::Network::Config::ServerConfigPtr;

  static constexpr float CONNECT_TIMEOUT = 3;  // seconds from a loss to the next try

  ~CommunityLink() override;
  void Init() override;
  void Restart() override;
  void Dispose() override;

  // To the server that belongs to the player. True when the connection was begun.
  virtual bool Connect();
  bool Connect(const ServerPtr& server);
  // The link comes back by itself.
  void Disconnect();

  bool Connected() const;
  // Milliseconds.
  int Ping() const;
  // None before the first connection.
  const ServerPtr& CurrentServerInfo() const { return _currentServerInfo; }
  // For developers.
  std::string GetOverallStateDescription() const;
  std::string GetPeerState() const;

 protected:
  using Listener = Vexil::Network::Nexar::Listener;

  // Where the player fights; zeros in the menu.
  struct BattlePlace {
    int RoomID = 0;
    int ServerIPV4 = 0;
  };

  explicit CommunityLink(Vexil::Network::Config::ServerNetworkType kind);
  void OnPhysicsStep() override;

  virtual std::unique_ptr<Listener> MakeListener() const = 0;
  // Takes or drops the listener's answers and events.
  virtual void Listen(bool listens) = 0;
  virtual void OnConnected() = 0;
  // The next try is already arranged.
  virtual void OnLost() = 0;

  Listener& BaseListener() const { return *_listener; }
  static BattlePlace CurrentBattlePlace();
  // As SetListening, for a function.
  template <class Event, class Handler>
  void Hear(bool listens, Event& event, Handler handler) {
    event.Remove(this, "link");
    if (listens) {
      event.Add(this, "link", std::move(handler));
    }
  }

 private:
  void ListenToAll(bool listens);
  void OnDisconnect(const std::string& reason);
  engine::Routine Reconnect(ServerPtr server);

  const Vexil::Network::Config::ServerNetworkType _kind;
  const std::string _logName;
  std::unique_ptr<Listener> _listener;
  ServerPtr _currentServerInfo;
  std::size_t _disconnectCounter = 0;  // losses in a row
  engine::RoutineHandle _reconnect;
};
