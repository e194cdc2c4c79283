#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/services/Service.h"

namespace engine {

enum class Reachability { None = 0, Mobile = 1, Local = 2 };

// One question to one address; ends with its last holder. Several may run at once.
class Ping {
 public:
  virtual ~Ping() = default;
  virtual const std::string& Address() const = 0;
  virtual bool IsDone() const = 0;
  // -1 until it is done.
  virtual int Milliseconds() const = 0;
};

// How the device reaches other machines.
class Network : public Service<Network> {
 public:
  virtual ~Network() = default;
  virtual Reachability Reaches() const = 0;
  virtual std::shared_ptr<Ping> StartPing(const std::string& address) = 0;

  static std::shared_ptr<Network> StandIn();
};

// A desktop always plays on a network, if only its own. Addresses answer as they are set here, others never.
class DesktopReach : public Network {
 public:
  Reachability Reaches() const override { return Now; }
  std::shared_ptr<Ping> StartPing(const std::string& address) override;

  Reachability Now = Reachability::Local;
  // Also for pings that run already.
  std::shared_ptr<std::map<std::string, int>> Answers = std::make_shared<std::map<std::string, int>>();
};

}  // namespace engine
