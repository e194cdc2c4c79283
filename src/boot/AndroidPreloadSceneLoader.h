#pragma once

#include "foundation/ComponentSingleton.h"

// Watches over the step from the first scene to the second. Where the game's data lie on a storage that the player
// keeps from the game, the second scene never starts: then it asks for the permission and begins anew.
class AndroidPreloadSceneLoader : public ComponentSingleton<AndroidPreloadSceneLoader> {
 public:
  static constexpr int PERMISSION_INFO_POPUP_ID = 77;
  static constexpr float STORAGE_PERMISSION_DELAY = 10;      // until the first check
  static constexpr float INIT_STORAGE_PERMISSION_DELAY = 3;  // from an answer to the next one

  void TryFix();
  // The second scene has started.
  void Dispose();

 private:
  void CheckPermission();
  void AskForPermission();
  void OnPermissionAnswered(const std::string& permission, bool isGranted);

  COMPONENT(AndroidPreloadSceneLoader, engine::Component)
  FIELDS()
  METHODS(CheckPermission)
};
