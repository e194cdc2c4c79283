/*
 * Logs in as a developer's emulated Android device, with ids and registration of its own.
 */
#include "boot/AuthEditorAndroid.h"

AuthEditorAndroid::AuthEditorAndroid() {
  // The base constructor has already read the real registration, which must not mix with the
  // emulated one.
  ClearSavedData();
  AuthEditorAndroid::Read();
}

DeviceInfo AuthEditorAndroid::GetDeviceInfo() const {
  DeviceInfo info;
  AddFilled(info, "did", _device.EMULATE_DID);
  AddFilled(info, "dui", _device.EMULATE_DUI);
  AddFilled(info, "googleToken", _token);
  AddFilled(info, "playerId", _playerId);
  info.emplace_back("reguid", _registerUID);
  info.emplace_back("regtoken", _registerToken);
  return info;
}
