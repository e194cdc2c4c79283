/*
 * Starts every controller's load and counts down as they finish. The player's own kits are always
 * loaded, and the gun game joins once its controller has been made. The scene can poll the count,
 * which is zero when all have called back.
 */
#include "battle/core/preloading/PreloadingControllersManager.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

GunGamePreloadingController& PreloadingControllersManager::GunGamePreloadingCtrl() {
  return _gunGamePreloadingCtrl ? *_gunGamePreloadingCtrl : _gunGamePreloadingCtrl.emplace();
}

// Asking for the gun game also makes its controller, and so adds it to later loads.
IPreloadingController* PreloadingControllersManager::GetGameModePreloadingController(GameModeType mode) {
  if (mode == GameModeType::GUN_GAME) {
    return &GunGamePreloadingCtrl();
  }
  engine::Log::Error(
      Format("[PreloadingControllersManager.GetGameModePreloadingController] Unknown game mode type '{0}'!", mode));
  return nullptr;
}

std::vector<IPreloadingController*> PreloadingControllersManager::Controllers() {
  std::vector<IPreloadingController*> controllers{&_localPlayerPreloadingCtrl};
  if (_gunGamePreloadingCtrl) {
    controllers.push_back(&*_gunGamePreloadingCtrl);
  }
  return controllers;
}

// A repeated call is counted afresh, since each controller drops its former callback when it loads
// again.
void PreloadingControllersManager::DoLoad() {
  const std::vector<IPreloadingController*> controllers = Controllers();
  // All are counted before the first one starts, which may end at once.
  _runCounter = static_cast<int>(controllers.size());
  for (IPreloadingController* controller : controllers) {
    controller->DoLoad([this] { --*_runCounter; });
  }
}

// A load cut short here never calls back, so the count stays above zero until the next DoLoad.
void PreloadingControllersManager::CleanUp() {
  for (IPreloadingController* controller : Controllers()) {
    controller->CleanUp();
  }
}
