/*
 * Remembers in the settings whether the player refused to log in with Huawei: 1 stands for a
 * refusal, and choosing the log-in deletes the key.
 */
#include "boot/accounts/AuthHuaweiHelper.h"

#include "engine/settings/Settings.h"

REGISTER(AuthHuaweiHelper)

using engine::Settings;

namespace {
constexpr const char* HAS_USER_REJECTED_LOGIN_WITH_HUAWEI = "HasUserRejectedLoginWithHUAWEI";
}

bool AuthHuaweiHelper::HasUserRejectedLoginWithHUAWEI() {
  return Settings::GetInt(HAS_USER_REJECTED_LOGIN_WITH_HUAWEI) == 1;
}
void AuthHuaweiHelper::OnUserRejectedLoginWithHUAWEI() {
  Settings::SetInt(HAS_USER_REJECTED_LOGIN_WITH_HUAWEI, 1);
}
void AuthHuaweiHelper::OnUserChoosedLoginWithHUAWEI() {
  Settings::Delete(HAS_USER_REJECTED_LOGIN_WITH_HUAWEI);
}
