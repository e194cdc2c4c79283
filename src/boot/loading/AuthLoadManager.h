#pragma once

#include "boot/loading/BaseLoadManager.h"
#include "data/ErrorInfo.h"

namespace Vexil::FirstLoading::LoadManager {

// Logs the device in at the web server. A version that is too old stays here, below the popup that says so.
class AuthLoadManager : public BaseLoadManager {
 public:
  AuthLoadManager() : BaseLoadManager(LoadManagerType::Auth) {}

 protected:
  void OnLoad() override;

 private:
  void Unsubscribe();
  void OnValidAuth();
  void OnAuthError(ErrorInfo::CODE error);
};

}  // namespace Vexil::FirstLoading::LoadManager
