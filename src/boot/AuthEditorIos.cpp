/*
 * Logs in as AuthIos does, but with the developer's device ids wherever those are set.
 */
#include "boot/AuthEditorIos.h"

AuthEditorIos::AuthEditorIos() {
  ClearSavedData();
  AuthEditorIos::Read();
}

DeviceInfo AuthEditorIos::GetDeviceInfo() const {
  DeviceInfo info = AuthIos::GetDeviceInfo();
  // Changed in place, so the order of sending stays.
  for (auto& [name, value] : info) {
    if (name == "did" && !_device.EMULATE_DID.empty()) {
      value = _device.EMULATE_DID;
    } else if (name == "dui" && !_device.EMULATE_DUI.empty()) {
      value = _device.EMULATE_DUI;
    }
  }
  return info;
}
