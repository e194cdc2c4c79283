#pragma once

namespace NetworkTypeChecker {

// Whether the realtime servers are reached over IPv4 or over IPv6.
class Checker {
 public:
  struct IPData {
    enum class Type { None = 0, IPV4 = 1, IPV6 = 2 };
  };

  // None until a check has ended.
  static IPData::Type AvailableIPType() { return _availableIPType; }
  static void SetAvailableIPType(IPData::Type type) { _availableIPType = type; }

 private:
  inline static IPData::Type _availableIPType = IPData::Type::None;
};

}  // namespace NetworkTypeChecker
