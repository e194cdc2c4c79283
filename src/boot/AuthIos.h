#pragma once

#include "boot/AuthBase.h"
#include "engine/reflect/Enum.h"
#include "foundation/Singleton.h"

namespace engine {
struct IdentitySignature;
}

// The log-in of devices with Game Center, where players may also come from Facebook.
class AuthIos : public AuthBase, public Singleton<AuthIos> {
 public:
  NAMED_ENUM_IN_CLASS(LoginType, None, Guest, GameCenter, Facebook)
  // By which Game Center vouches for the player. Signature and salt are upper-case hexadecimal digits.
  struct Identity {
    std::string AuthPublicKeyUrl;
    std::string AuthSignature;
    std::string AuthSalt;
    std::string AuthTimestamp;
    // What is missing stays empty.
    static Identity Of(const engine::IdentitySignature& signature);
  };

  AuthIos() { AuthBase::Read(); }

  // Kept in the settings; a guest at first.
  LoginType UsedLoginType();
  void SetUsedLoginType(LoginType type);
  const std::string& PlayerName() const { return _playerName; }
  void SetPlayerName(std::string name) { _playerName = std::move(name); }
  const Identity& GameCenterIdentity() const { return _identity; }
  void SetGameCenterIdentity(Identity identity) { _identity = std::move(identity); }

  // The registration of a Facebook player stays as it is.
  void OnRequest(const GameLogic::JSON::JSON_Auth& json) override;
  void ClearSavedData() override;

 protected:
  std::string Type() const override { return "ios"; }
  DeviceInfo GetDeviceInfo() const override;

  std::string _playerName;
  Identity _identity;

 private:
  LoginType _usedLoginType = LoginType::None;
};
