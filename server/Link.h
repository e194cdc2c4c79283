#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "engine/realtime/ServerHost.h"
#include "server/World.h"

namespace server {

// Thrown at an operation that is understood, but can't be done.
struct Denied : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// One client of a realtime server. Derive it and answer the operations in Serve.
class Link : public engine::Session, public std::enable_shared_from_this<Link> {
 public:
  // The log-in data names the player; a wrong key leaves the link without one.
  Link(World& world, std::string server, const engine::LogIn& logIn);

  const std::string& Server() const { return _server; }
  const std::string& Application() const { return _application; }
  // None when the client didn't prove who it is.
  Player* Me() const { return _world.Find(_player); }
  int PlayerId() const { return _player; }
  // The key was right, until the player logged in anew.
  bool PlaysElsewhere() const { return _playsElsewhere; }

  // An event. Like an answer it leaves only when what has changed has been written.
  void Tell(engine::ByteKey event, engine::Parameters parameters, bool isReliable = true);
  // An answer, also to what wasn't asked just now.
  void Answer(engine::ByteKey operation, engine::Parameters parameters, int returnCode,
              const std::string& message = {});

  // For tests: gives what leaves in place of an event.
  std::function<std::vector<engine::EventData>(engine::EventData)> Tamper;

 protected:
  static constexpr int OK = 0;

  // What throws is refused.
  virtual void Serve(std::uint8_t operation, const engine::Parameters& parameters) = 0;
  virtual void Refuse(const engine::OperationRequest& request, const std::string& reason) = 0;
  // What a refusal repeats of its request.
  virtual engine::Parameters EchoOf(const engine::OperationRequest& /*request*/) const { return {}; }
  // To the operation that is being served.
  void Answer(engine::Parameters parameters = {}, int returnCode = OK);

  World& _world;

 private:
  void OnOperation(const engine::OperationRequest& request) final;
  void Carry(const engine::OperationRequest& request);

  std::string _server;
  std::string _application;
  int _player = 0;
  bool _playsElsewhere = false;
  std::uint8_t _operation = 0;
  bool _isMute = false;
};

}  // namespace server
