/*
 * Collects what identifies an Android device for the log-in form, and forgets the token together
 * with the saved data.
 */
#include "boot/AuthAndroidDevice.h"

#include "engine/services/NativeBridge.h"
#include "foundation/Utils.h"

std::string AuthAndroidDevice::AndroidId() {
  using engine::NativeBridge;
  const auto player = NativeBridge::Instance().Class(NativeBridge::PLAYER_CLASS);
  const auto settings = NativeBridge::Instance().Class(NativeBridge::SECURE_SETTINGS_CLASS);
  const auto activity = player != nullptr ? ObjectOf(player->Field("currentActivity")) : nullptr;
  // Without a current activity there is no content resolver to read the setting with, so the ID is
  // empty.
  if (activity == nullptr || settings == nullptr) {
    return {};
  }
  return TextOf(settings->Call("getString", {activity->Call("getContentResolver"), std::string("android_id")}));
}

DeviceInfo AuthAndroidDevice::GetDeviceInfo() const {
  // These four fields are in the form even when their values are empty; the token goes under the
  // name in _tokenName.
  DeviceInfo info = {{"did", AndroidId()},
                     {"dui", Vexil::Utils::GetDeviceID()},
                     {"reguid", _registerUID},
                     {"regtoken", _registerToken}};
  AddFilled(info, _tokenName, _token);
  AddFilled(info, "playerId", _playerId);
  return info;
}

void AuthAndroidDevice::ClearSavedData() {
  AuthBase::ClearSavedData();
  // The copy in memory goes as well, so the next form doesn't carry the old token.
  _token.clear();
}
