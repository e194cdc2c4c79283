/*
 * Signs the player in to the platform and loads the main loading scene in the background at the
 * same time, and lets that scene appear only when both are over. The two paths meet in
 * _isSignInOver: the helper's events lead to OnSignedIn, which sets it, and the LoadNextScene
 * routine polls it once a frame. An error takes the same way as a success after it is logged, so a
 * failed sign-in doesn't stop the game.
 */
#include "boot/FirstLoadingAuthManager.h"

#include "boot/AndroidPreloadSceneLoader.h"
#include "boot/CustomSceneManager.h"
#include "boot/accounts/AuthAndroidHelper.h"
#include "boot/accounts/AuthHuaweiHelper.h"
#include "boot/accounts/AuthIosdHelper.h"
#include "data/OptionsManager.h"
#include "engine/core/App.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/web/Deployment.h"
#include "platform/social_platforms/FacebookWrapper.h"
#include "ui/framework/popups/PopupManager.h"

REGISTER(FirstLoadingAuthManager)

namespace {

engine::Ref<AuthHelperBase> PlatformHelper() {
  if (engine::App::Platform() == engine::DeviceSystem::Ios) {
    return AuthHelperBase::CreateObject<AuthIosdHelper>();
  }
  if (Deployment::Current().Store == AppStore::Huawei) {
    return AuthHelperBase::CreateObject<AuthHuaweiHelper>();
  }
  return AuthHelperBase::CreateObject<AuthAndroidHelper>();
}

}  // namespace

void FirstLoadingAuthManager::OnCreated() {
  // A popup manager that fails to start is reported and passed over, so that the scene load and
  // the sign-in below still run.
  try {
    GameUI::PopupManager::Instance()->Init();
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[FirstLoadingAuthManager] Cant init PopupManager! Msg={0}, StackTrace={1}", error.Message(),
        error.StackTrace());
  }
  if (AndroidPreloadSceneLoader::HasInstance()) {
    AndroidPreloadSceneLoader::Instance().Dispose();
  }
  // Makes the player's options count.
  OptionsManager::Instance();
  // Who has logged in there once still is, as soon as it is ready.
  FacebookWrapper::Instance().Init();
  StartRoutine(LoadNextScene());
  SignIn();
}

void FirstLoadingAuthManager::SignIn() {
  _authHelper = PlatformHelper();
  // Both handlers must be in place before AuthorizeLite, since a helper may answer within that
  // call, as the Huawei one does. With the answer missed, LoadNextScene would wait for ever.
  _authHelper->OnComplete.Add(this, &FirstLoadingAuthManager::OnSignedIn);
  _authHelper->OnError.Add(this, &FirstLoadingAuthManager::OnSignInError);
  _authHelper->AuthorizeLite();
}

void FirstLoadingAuthManager::OnSignInError(const std::string& error) {
  engine::Log::Error("[AuthLite] " + error);
  OnSignedIn();
}

void FirstLoadingAuthManager::OnSignedIn() {
  _authHelper->OnComplete.Remove(this, &FirstLoadingAuthManager::OnSignedIn);
  _authHelper->OnError.Remove(this, &FirstLoadingAuthManager::OnSignInError);
  _isSignInOver = true;
}

engine::Routine FirstLoadingAuthManager::LoadNextScene() {
  const std::shared_ptr<engine::SceneOperation> loading = engine::Scenes::LoadAsync(SceneNames::FirstLoadingMain);
  loading->SetAllowActivation(false);
  // 0.9 counts as loaded here, because activation is still held back and is let go only after the
  // sign-in.
  while (loading->Progress() < 0.9f) {
    co_await engine::NextFrame();
  }
  CustomSceneManager::Instance().SetTargetFramerate(SceneNames::FirstLoadingMain);
  while (!_isSignInOver) {
    co_await engine::NextFrame();
  }
  loading->SetAllowActivation(true);
}
