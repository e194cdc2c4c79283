#pragma once

#include "boot/loading/BaseLoadManager.h"
#include "engine/core/Life.h"

namespace Vexil::FirstLoading::LoadManager {

class CheckInternetLoadManagerHelper;

// Waits until the device reaches the internet.
class CheckInternetLoadManager : public BaseLoadManager {
 public:
  CheckInternetLoadManager();

 protected:
  void OnLoad() override;

 private:
  void OnAvailableInternet();

  engine::Ref<CheckInternetLoadManagerHelper> _helper;
};

}  // namespace Vexil::FirstLoading::LoadManager
