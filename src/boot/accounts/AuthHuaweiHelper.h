#pragma once

#include "boot/accounts/AuthHelperBase.h"

// Huawei's devices log in with their account by themselves: there is nothing to do before.
class AuthHuaweiHelper : public AuthHelperBase {
 public:
  void AuthorizeLite() override { ThrowOk(); }

  // Kept in the settings.
  static bool HasUserRejectedLoginWithHUAWEI();
  static void OnUserRejectedLoginWithHUAWEI();
  static void OnUserChoosedLoginWithHUAWEI();

  COMPONENT(AuthHuaweiHelper, AuthHelperBase)
  FIELDS()
};
