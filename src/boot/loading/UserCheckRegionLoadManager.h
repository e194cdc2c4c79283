#pragma once

#include "boot/loading/BaseLoadManager.h"

class AjaxRequest;

namespace Vexil::FirstLoading::LoadManager {

// Chooses the web server near the player. Asked once on each device; without an answer the present one serves.
class UserCheckRegionLoadManager : public BaseLoadManager {
 public:
  UserCheckRegionLoadManager() : BaseLoadManager(LoadManagerType::UserCheckRegion) {}

 protected:
  void OnLoad() override;

 private:
  void InitServer_OnResponse(const std::string& result, AjaxRequest& request);
  void OnGetUserRegion(const std::string& region);
};

}  // namespace Vexil::FirstLoading::LoadManager
