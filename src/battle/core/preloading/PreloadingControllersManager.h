#pragma once

#include <optional>

#include "battle/core/preloading/PreloadingControllers.h"
#include "data/config/GameModeType.h"
#include "foundation/Singleton.h"

// Runs the loads that a battle's scene waits for.
class PreloadingControllersManager : public Singleton<PreloadingControllersManager> {
 public:
  LocalPlayerPreloadingController& LocalPlayerPreloadingCtrl() { return _localPlayerPreloadingCtrl; }
  // Made at the first call; from then on it takes part in every load.
  GunGamePreloadingController& GunGamePreloadingCtrl();
  // Only the gun game has one: none, and logged, for another mode.
  IPreloadingController* GetGameModePreloadingController(GameModeType mode);

  void DoLoad();
  // All loads of the last DoLoad have ended.
  bool IsAllNecessaryItemsIsLoaded() const { return _runCounter == 0; }
  void CleanUp();

 private:
  std::vector<IPreloadingController*> Controllers();

  LocalPlayerPreloadingController _localPlayerPreloadingCtrl;
  std::optional<GunGamePreloadingController> _gunGamePreloadingCtrl;
  std::optional<int> _runCounter;  // none before the first load
};
