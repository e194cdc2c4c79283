#pragma once

#include <cstdint>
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

  // Who comes back after a longer pause, or sleep of the device, begins anew; not in the first seconds after the start.
  static constexpr int TIME_TO_RESTART = 300;
  static constexpr float CHECK_FIRST_START_GAME_SEC = 10;

  // Before a load that was asked for here begins.
  engine::Event<const std::string&> OnSceneChange;
  // After every load and unload, whoever asked.
  engine::Event<const std::string&> OnSceneFullyLoaded;
  engine::Event<const std::string&> OnSceneUnload;
  // The game starts anew: what was begun in this run ends.
  inline static engine::Event<> OnRestart;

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
  // Battles run twice as fast as all other scenes.
  static void SetTargetFramerate(const std::string& sceneName);

  // Forgets what belongs to the player and loads everything anew; a full restart also asks for the consents again.
  void RestartGame(bool fullRestart, const std::string& reason);
  // The new region is already set.
  void OnRegionChanged();
  void CloseTheGame(const std::string& reason);

  // Each frame: the device's back key closes a popup, asks whether to leave the battle or the game, or leads one window
  // back.
  void CheckAndroidBackButton();

 protected:
  void OnCreated() override;
  void OnFrame() override { CheckAndroidBackButton(); }
  void OnPaused(bool isPaused) override;
  void OnQuit() override;

 private:
  static bool IsGameScene(const std::string& name);
  // What belongs to the player.
  static void CleanUserState(const std::string& reason);
  void CheckSessionTimeout();
  // A laptop that sleeps doesn't pause the game. Its engine's clock stands still, and what runs out with it.
  engine::Routine RestartAfterAbsence();
  bool HasBeenAway() const;
  // Only in the menu, and not before the player has seen what is in his chest, and the training has come to its end.
  bool IsRestartDue() const;
  void GoBack();
  void AskToLeave();
  // False for an empty name.
  bool BeginLoad(const char* method, const std::string& sceneToLoad, LoadedHandler onSceneLoaded);
  void OnSceneLoaded(engine::Scene& scene, engine::LoadMode mode);
  void OnSceneUnloaded(engine::Scene& scene);

  LoadedHandler _currentOnSceneLoadedCallback;
  bool _isRestartPutOff = false;  // after a long absence, for a battle, a chest or an answer
  std::int64_t _clockLead = 0;    // of the device's clock over the engine's, when the game last started anew

  COMPONENT(CustomSceneManager, ComponentSingleton<CustomSceneManager>)
  FIELDS()
};
