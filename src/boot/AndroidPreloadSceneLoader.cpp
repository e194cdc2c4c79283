/*
 * Checks after a delay whether the game may read the external storage, and loads the first loading
 * scene if it may. Otherwise it goes round in a circle: a popup explains the need, its callback
 * asks the system, and the answer leads to another check. The circle ends when the permission is
 * there or Dispose destroys the owner.
 */
#include "boot/AndroidPreloadSceneLoader.h"

#include "boot/SceneNames.h"
#include "engine/localisation/Localisation.h"
#include "engine/scenes/Scenes.h"
#include "platform/android/AndroidNativeController.h"

REGISTER(AndroidPreloadSceneLoader)

using AndroidNativePlugins::AndroidNativeController;
using AndroidNativePlugins::AndroidPermissions;
using AndroidNativePlugins::AndroidPermissionsProxy;
using engine::Localisation;

namespace {

AndroidPermissionsProxy& Permissions() {
  return AndroidNativeController::Instance().PermissionsProxy();
}

}  // namespace

void AndroidPreloadSceneLoader::TryFix() {
  // A repeated call starts the wait anew instead of adding a second check.
  CancelCalls("CheckPermission");
  CallLater("CheckPermission", STORAGE_PERMISSION_DELAY);
}

void AndroidPreloadSceneLoader::Dispose() {
  // Takes the whole owner away, not just this component.
  engine::DestroyNow(engine::Ref<engine::Managed>(Owner()));
}

void AndroidPreloadSceneLoader::CheckPermission() {
  if (Permissions().IsPermissionGranted(AndroidPermissions::READ_EXTERNAL_STORAGE)) {
    engine::Scenes::Load(SceneNames::FirstLoadingPerfomance);
    return;
  }
  // The popup may be answered after this object has gone, so the callback looks at self first, and
  // then whether the answer belongs to its own popup.
  const auto onRead = [self = engine::Ref<AndroidPreloadSceneLoader>(this)](int popup) {
    if (self && popup == PERMISSION_INFO_POPUP_ID) {
      self->AskForPermission();
    }
  };
  AndroidNativeController::Instance().NativeUIProxy().ShowInfoPopup(
      Localisation::Translate("ErrorsInfoTitles/PERMISSION_REQUEST"),
      Localisation::Translate("ErrorsInfoDescr/PERMISSION_REQUEST"), "OK", PERMISSION_INFO_POPUP_ID, onRead);
}

void AndroidPreloadSceneLoader::AskForPermission() {
  auto& answered = Permissions().OnPermissionRequestResponseReceivedEvent;
  // Taking the handler off first keeps it single when the question is asked again; otherwise one
  // answer would start several checks. It is added before the request, so that even an immediate
  // answer is heard.
  answered.Remove(this, &AndroidPreloadSceneLoader::OnPermissionAnswered);
  answered.Add(this, &AndroidPreloadSceneLoader::OnPermissionAnswered);
  Permissions().RequestPermission(AndroidPermissions::READ_EXTERNAL_STORAGE);
}

void AndroidPreloadSceneLoader::OnPermissionAnswered(const std::string&, bool) {
  Permissions().OnPermissionRequestResponseReceivedEvent.Remove(this, &AndroidPreloadSceneLoader::OnPermissionAnswered);
  // The answer itself isn't used. The check reads the real state of the permission, and a refusal
  // brings the popup back.
  CallLater("CheckPermission", INIT_STORAGE_PERMISSION_DELAY);
}
