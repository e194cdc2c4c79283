#include "boot/CustomSceneManager.h"

#include <algorithm>

#include "boot/Ajax.h"
#include "engine/core/App.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/DurationManager.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "ui/framework/popups/PopupManager.h"

REGISTER(CustomSceneManager)

using engine::Log;
using engine::Scenes;

namespace {

// Each line tells when it was written.
std::string Stamped(const std::string& text) {
  return text + Format("\nFrame={0}, Time={1}", engine::Time::FrameCount(), engine::Time::UnscaledNow());
}

}  // namespace

void CustomSceneManager::OnCreated() {
  Scenes::OnLoaded().Add(this, &CustomSceneManager::OnSceneLoaded);
  Scenes::OnUnloaded().Add(this, &CustomSceneManager::OnSceneUnloaded);
}

bool CustomSceneManager::IsGameScene(const engine::Scene& scene) {
  static constexpr std::string_view OTHERS[] = {SceneNames::Menu,
                                                SceneNames::LoadingBattle,
                                                SceneNames::FirstLoadingPerfomance,
                                                SceneNames::FirstLoadingAuth,
                                                SceneNames::FirstLoadingMain,
                                                SceneNames::UnloadBattle};
  return std::ranges::find(OTHERS, scene.Name()) == std::end(OTHERS);
}

void CustomSceneManager::Init() {
  Log::Info(Stamped("[CustomSceneManager.Init] CurrentScene=" + CurrentScene().Name()));
}

void CustomSceneManager::LoadScene(const std::string& sceneToLoad, LoadedHandler onSceneLoaded) {
  if (BeginLoad("LoadScene", sceneToLoad, std::move(onSceneLoaded))) {
    Scenes::Load(sceneToLoad);
  }
}

std::shared_ptr<engine::SceneOperation> CustomSceneManager::LoadSceneAsync(const std::string& sceneToLoad,
                                                                           LoadedHandler onSceneLoaded) {
  return BeginLoad("LoadSceneAsync", sceneToLoad, std::move(onSceneLoaded)) ? Scenes::LoadAsync(sceneToLoad) : nullptr;
}

bool CustomSceneManager::BeginLoad(const char* method, const std::string& sceneToLoad, LoadedHandler onSceneLoaded) {
  Log::Info(Stamped(Format("[CustomSceneManager.{0}] sceneToLoad={1}, CurrentScene={2}, time={3}", method, sceneToLoad,
                           CurrentScene().Name(), engine::Time::RealNow())));
  if (sceneToLoad.empty()) {
    Log::Error(
        Stamped(Format("[CustomSceneManager.{0}] You have tried to load scene with empty name. sceneToLoad={1}, "
                       "CurrentScene={2}",
                       method, sceneToLoad, CurrentScene().Name())));
    return false;
  }
  _currentOnSceneLoadedCallback = std::move(onSceneLoaded);
  OnSceneChange(sceneToLoad);
  return true;
}

void CustomSceneManager::OnSceneLoaded(engine::Scene& scene, engine::LoadMode mode) {
  Log::Info(Stamped(Format("[CustomSceneManager.OnSceneLoaded] loadedScene={0}, CurrentScene={1}, mode={2}",
                           scene.Name(), CurrentScene().Name(), mode)));
  if (scene.Name() == CurrentScene().Name() && _currentOnSceneLoadedCallback) {
    // It may load the next scene.
    const LoadedHandler handler = _currentOnSceneLoadedCallback;
    handler(scene);
  }
  OnSceneFullyLoaded(scene.Name());
}

void CustomSceneManager::OnSceneUnloaded(engine::Scene& scene) {
  Log::Info(Stamped(Format("[CustomSceneManager.OnSceneUnloaded] unloadedScene={0}, CurrentScene={1}", scene.Name(),
                           CurrentScene().Name())));
  OnSceneUnload(scene.Name());
}

void CustomSceneManager::RestartGame(bool fullRestart, const std::string& reason) {
  Log::Enabled = true;
  Log::Info(
      Stamped(Format("_______[CustomSceneManager.RestartGame]_______\nreason={0}, fullRestart={1}, "
                     "CurrentScene={2}",
                     reason, fullRestart, CurrentScene().Name())));
  try {
    // Whatever still is on its way belongs to the old run.
    Ajax::CancelAll();
    if (GameUI::PopupManager::HasInstance()) {
      for (const auto layer :
           {GameUI::PopupPriority::Low, GameUI::PopupPriority::Normal, GameUI::PopupPriority::Critical}) {
        GameUI::PopupManager::Instance()->DestroyAllPopupsInAllLayer(layer);
      }
    }
    if (DurationManager::HasInstance()) {
      DurationManager::Instance().Clean();
    }
    NewlyAddedItemsManager::Clean();
    if (ConnectionManager::HasInstance()) {
      ConnectionManager::Instance().Disponse();
      ConnectionManager::Instance().SetRestart();
    }
    LocalUser::Clean();
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[CustomSceneManager.RestartGame] CurrentScene={0}, fullRestart={1}, Message={2}, StackTrace={3}",
        CurrentScene().Name(), fullRestart, error.Message(), error.StackTrace());
  }
  LoadScene(fullRestart ? SceneNames::FirstLoadingPerfomance : SceneNames::FirstLoadingMain);
}

void CustomSceneManager::CloseTheGame(const std::string& reason) {
  Log::Info(
      Stamped(Format("[CustomSceneManager.CloseTheGame] reason={0}, CurrentScene={1}", reason, CurrentScene().Name())));
  engine::App::Quit();
}
