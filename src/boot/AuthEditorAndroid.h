#pragma once

#include "boot/AuthAndroidV2.h"
#include "boot/EmulatedDevice.h"

// AuthAndroidV2 for developers, who choose the device that logs in. The game itself doesn't use it.
class AuthEditorAndroid : public AuthAndroidV2 {
 public:
  static AuthEditorAndroid& Instance() { return Singleton<AuthEditorAndroid>::Instance(); }
  AuthEditorAndroid();

  EmulatedDevice& Device() { return _device; }

  void Read() override { _device.Read("aea_", Texts()); }
  void Save() override { _device.Save("aea_", Texts()); }

 protected:
  DeviceInfo GetDeviceInfo() const override;

 private:
  EmulatedDevice::Texts Texts() {
    return {{"token", &_token}, {"pid", &_playerId}, {"ruid", &_registerUID}, {"rtok", &_registerToken}};
  }

  EmulatedDevice _device;
};
