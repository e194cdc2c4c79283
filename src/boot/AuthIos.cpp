/*
 * Builds what an iOS device sends at log-in, and remembers by which way the player logs in. That
 * login type also decides whether OnRequest lets AuthBase store the registration of an answer.
 */
#include "boot/AuthIos.h"

#include "engine/services/GamePlatform.h"
#include "engine/settings/Settings.h"
#include "engine/text/Encoding.h"
#include "foundation/Utils.h"

namespace {
constexpr const char* LOGIN_TYPE_PREFS_KEY = "LOGIN_TYPE_PREFS_KEY";
}

AuthIos::Identity AuthIos::Identity::Of(const engine::IdentitySignature& signature) {
  // A timestamp of 0 counts as missing. It becomes an empty text, which AddFilled later leaves
  // out.
  return {signature.KeyUrl, engine::ToHex(signature.Signature), engine::ToHex(signature.Salt),
          signature.Timestamp == 0 ? std::string() : std::to_string(signature.Timestamp)};
}

AuthIos::LoginType AuthIos::UsedLoginType() {
  // None means that the settings haven't been asked yet; without a stored value the answer is
  // Guest.
  if (_usedLoginType == LoginType::None) {
    const int stored = engine::Settings::GetInt(LOGIN_TYPE_PREFS_KEY, static_cast<int>(LoginType::Guest));
    _usedLoginType = static_cast<LoginType>(stored);
  }
  return _usedLoginType;
}
void AuthIos::SetUsedLoginType(LoginType type) {
  _usedLoginType = type;
  engine::Settings::SetInt(LOGIN_TYPE_PREFS_KEY, static_cast<int>(type));
}

void AuthIos::OnRequest(const GameLogic::JSON::JSON_Auth& json) {
  if (UsedLoginType() != LoginType::Facebook) {
    AuthBase::OnRequest(json);
  }
}

void AuthIos::ClearSavedData() {
  AuthBase::ClearSavedData();
  _identity = {};
}

DeviceInfo AuthIos::GetDeviceInfo() const {
  const std::string device = Vexil::Utils::GetDeviceID();
  // The registration is sent even when it is empty, unlike the texts added below. Both ids are the
  // same here.
  DeviceInfo info = {{"did", device}, {"dui", device}, {"reguid", _registerUID}, {"regtoken", _registerToken}};
  AddFilled(info, "playerId", _playerId);
  AddFilled(info, "pname", _playerName);
  AddFilled(info, "pku", _identity.AuthPublicKeyUrl);
  AddFilled(info, "sig", _identity.AuthSignature);
  AddFilled(info, "slt", _identity.AuthSalt);
  AddFilled(info, "tst", _identity.AuthTimestamp);
  return info;
}
