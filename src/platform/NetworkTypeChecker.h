#pragma once

#include <functional>
#include <memory>
#include <string>

#include "foundation/ComponentSingleton.h"

namespace NetworkTypeChecker {

class Client;

// Finds out whether the realtime servers are reached over IPv4 or over IPv6, by trying to connect to one of them.
class Checker : public ComponentSingleton<Checker> {
 public:
  static constexpr float TIMEOUT = 10;          // seconds for each attempt
  static constexpr int MAX_ATTEMPTS_COUNT = 3;  // for each address

  struct IPData {
    enum class Type { None = 0, IPV4 = 1, IPV6 = 2 };
    std::string IP;
    std::string UDPPort;
    Type IPType = Type::None;
    std::string FullAddress() const { return IP + ":" + UDPPort; }
  };

  Checker();
  ~Checker() override;

  // None until a check has ended.
  static IPData::Type AvailableIPType() { return _availableIPType; }
  static void SetAvailableIPType(IPData::Type type) { _availableIPType = type; }

  // Prepares a check in place of one that is under way. The handler hears the result once.
  void Init(std::string ipv4, std::string ipv6, const std::string& udpPort, std::string appID,
            std::function<void(IPData::Type)> onCheckDoneHandler);
  void Try();

 protected:
  void OnPhysicsStep() override;
  void OnDestroyed() override;

 private:
  // False when the address can't be tried.
  bool TryIP(const IPData& ip);
  void TryIPV6();
  void OnAttemptFailed(bool isTimeout);
  void OnCheckDone(IPData::Type type);

  inline static IPData::Type _availableIPType = IPData::Type::None;

  IPData _ipv4;
  IPData _ipv6;
  std::string _appID;
  std::function<void(IPData::Type)> _onCheckDoneHandler;
  IPData _currentAddress;
  std::unique_ptr<Client> _client;  // none between two checks
  float _time = 0;
  int _attemptsCount = 0;  // that failed on this address

  COMPONENT(Checker, engine::Component)
  FIELDS()
};

}  // namespace NetworkTypeChecker
