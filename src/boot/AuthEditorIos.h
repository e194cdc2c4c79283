/*
 * An iOS log-in for an emulated device, whose player and registration are kept under keys with
 * "aei_", apart from the real ones.
 */
#pragma once

#include "boot/AuthIos.h"
#include "boot/EmulatedDevice.h"

// AuthIos for developers, who choose the device that logs in. The game itself doesn't use it.
class AuthEditorIos : public AuthIos {
 public:
  // Hides the inherited Instance, which belongs to AuthIos.
  static AuthEditorIos& Instance() { return Singleton<AuthEditorIos>::Instance(); }
  AuthEditorIos();

  EmulatedDevice& Device() { return _device; }

  void Read() override { _device.Read("aei_", Texts()); }
  void Save() override { _device.Save("aei_", Texts()); }

 protected:
  DeviceInfo GetDeviceInfo() const override;

 private:
  // Pointers into this object's own fields, so Read fills them directly and Save takes their
  // present values.
  EmulatedDevice::Texts Texts() {
    return {{"pid", &_playerId},
            {"pname", &_playerName},
            {"pku", &_identity.AuthPublicKeyUrl},
            {"sig", &_identity.AuthSignature},
            {"slt", &_identity.AuthSalt},
            {"tst", &_identity.AuthTimestamp},
            {"ruid", &_registerUID},
            {"rtok", &_registerToken}};
  }

  EmulatedDevice _device;
};
