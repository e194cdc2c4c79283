#include "engine/services/Network.h"

namespace engine {
namespace {

class SetPing : public Ping {
 public:
  SetPing(std::string address, std::shared_ptr<std::map<std::string, int>> answers)
      : _address(std::move(address)), _answers(std::move(answers)) {}

  const std::string& Address() const override { return _address; }
  // An address added to the map after the start ends the ping too: with 20 set for it,
  // Milliseconds goes from -1 to 20.
  bool IsDone() const override { return _answers->contains(_address); }
  int Milliseconds() const override { return IsDone() ? _answers->at(_address) : -1; }

 private:
  std::string _address;
  std::shared_ptr<std::map<std::string, int>> _answers;
};

}  // namespace

std::shared_ptr<Network> Network::StandIn() {
  return std::make_shared<DesktopReach>();
}

std::shared_ptr<Ping> DesktopReach::StartPing(const std::string& address) {
  return std::make_shared<SetPing>(address, Answers);
}

}  // namespace engine
