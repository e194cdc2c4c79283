#pragma once

#include "boot/AuthBase.h"

// What the stores of this system have in common: they differ in the token of their game services.
class AuthAndroidDevice : public AuthBase {
 public:
  // Empty on a system that has none.
  static std::string AndroidId();
  void ClearSavedData() override;

 protected:
  AuthAndroidDevice(const char* type, const char* tokenName) : _type(type), _tokenName(tokenName) {}
  std::string Type() const override { return _type; }
  DeviceInfo GetDeviceInfo() const override;

  std::string _token;

 private:
  const char* _type;
  const char* _tokenName;
};
