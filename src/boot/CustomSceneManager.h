#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>

#include "boot/SceneNames.h"
#include "engine/scenes/Scenes.h"
#include "foundation/ComponentSingleton.h"

// Changes the scenes, restarts and closes the game, and gives each scene its frame rate.
class CustomSceneManager : public ComponentSingleton<CustomSceneManager> {
 public:
  using LoadedHandler = std::function<void(engine::Scene&)>;

  // Before a load that was asked for here begins.
  engine::Event<const std::string&> OnSceneChange;
  // After every load and unload, whoever asked.
  engine::Event<const std::string&> OnSceneFullyLoaded;
  engine::Event<const std::string&> OnSceneUnload;

  static engine::Scene& CurrentScene() { return engine::Scenes::Active(); }
  // A battle map or the training camp.
  static bool IsGameScene(const engine::Scene& scene);
  static bool IsCurrentSceneIsGame() { return IsGameScene(CurrentScene()); }
  static bool IsCurrentSceneIsMenu() { return CurrentScene().Name() == SceneNames::Menu; }

  void Init();
  // The handler runs once the scene is the active one. Only that of the last load counts.
  void LoadScene(const std::string& sceneToLoad, LoadedHandler onSceneLoaded = nullptr);
  // None for an empty name.
  std::shared_ptr<engine::SceneOperation> LoadSceneAsync(const std::string& sceneToLoad,
                                                         LoadedHandler onSceneLoaded = nullptr);
  void SetTargetFramerate(const std::string& sceneName);

  // Forgets what belongs to the player and loads everything anew; a full restart also asks for the consents again.
  void RestartGame(bool fullRestart, const std::string& reason);
  // The new region is already set.
  void OnRegionChanged();
  void CloseTheGame(const std::string& reason);

  // Each frame: what the device's back key means here.
  void CheckAndroidBackButton();

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  void AskToQuit();
  void OnQuitAnswered(const std::string& result, const std::any& data);
  // False for an empty name.
  bool BeginLoad(const char* method, const std::string& sceneToLoad, LoadedHandler onSceneLoaded);
  void OnSceneLoaded(engine::Scene& scene, engine::LoadMode mode);
  void OnSceneUnloaded(engine::Scene& scene);

  LoadedHandler _currentOnSceneLoadedCallback;

  COMPONENT(CustomSceneManager, ComponentSingleton<CustomSceneManager>)
  FIELDS()
};
