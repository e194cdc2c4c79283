/*
 * Loads scenes, tells listeners about it, and decides when the game must begin anew. Both ways to
 * load pass through BeginLoad, which keeps the handler and raises OnSceneChange; OnSceneLoaded
 * later runs that handler and raises OnSceneFullyLoaded. A long absence is found in two ways:
 * OnPaused compares stored times of day, and RestartAfterAbsence watches how far the device's
 * clock has run ahead of the engine's. Both end in RestartGame, which cleans up the old run and
 * loads a first scene.
 */
#include "boot/CustomSceneManager.h"

#include <algorithm>
#include <cstdlib>

#include "battle/hud/chat/HUDChatWindows.h"
#include "boot/AndroidPreloadSceneLoader.h"
#include "boot/loading/MainLoadManager.h"
#include "data/OptionsManager.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "economy/UpgradesNotificationsManager.h"
#include "engine/core/App.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/services/GamePlatform.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/LogTexts.h"
#include "foundation/TimeUtils.h"
#include "foundation/UnixTime.h"
#include "foundation/Utils.h"
#include "network/realtime/ConnectionManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "platform/android/AndroidNativeController.h"
#include "profile/DurationManager.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/UserKit.h"
#include "progression/GameEventsManager.h"
#include "progression/LeagueManager.h"
#include "progression/RecentlyUnlockedFunctionalityManager.h"
#include "social/friends/FriendsTempDateManager.h"
#include "tutorial/MainTutorialController.h"
#include "ui/framework/popups/MenuPopups.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"

REGISTER(CustomSceneManager)

using engine::Log;
using engine::Scenes;
using engine::Settings;
using Vexil::FirstLoading::LoadManager::MainLoadManager;

namespace {

constexpr const char* TIME_OF_PAUSE = "TimeOfPause";

// Stays about the same while both clocks run, and grows by the length of a sleep, during which the
// engine's clock stands still. At 1000 seconds on the device and 100 in the engine the lead is
// 900; after a sleep of 400 seconds it is 1400 - 100 = 1300.
std::int64_t ClockLead() {
  return UnixTime::GetLocalUnixSeconds() - engine::ToLong(engine::Time::RealNow());
}

// He would never see what it gave him.
bool IsAtChest() {
  // Without a windows manager or an active window, only the unseen chests count.
  const engine::Ref<GameUI::WindowsManager> windows = GameUI::WindowsManager::Instance();
  return !ShopManager::Instance().ChestsManager().Unseen().empty() ||
         (windows && windows->ActiveWindow() && windows->ActiveWindow()->Type() == GameUI::WindowType::ChestOpening);
}

}  // namespace

void CustomSceneManager::OnCreated() {
  Scenes::OnLoaded().Add(this, &CustomSceneManager::OnSceneLoaded);
  Scenes::OnUnloaded().Add(this, &CustomSceneManager::OnSceneUnloaded);
  // Has to be set before the routine starts. Measured against the initial 0, the whole Unix time
  // would pass for an absence.
  _clockLead = ClockLead();
  StartRoutine(RestartAfterAbsence());
  Vexil::Utils::PrintDeviceIDsInfo();
}

bool CustomSceneManager::IsGameScene(const engine::Scene& scene) {
  return IsGameScene(scene.Name());
}
bool CustomSceneManager::IsGameScene(const std::string& name) {
  // Every name that isn't listed counts as a game scene. A new menu or loading scene must be added
  // here, or it gets the battle's frame rate and the back key treats it as a battle.
  static constexpr std::string_view OTHERS[] = {SceneNames::Menu,
                                                SceneNames::LoadingBattle,
                                                SceneNames::FirstLoadingPerfomance,
                                                SceneNames::FirstLoadingAuth,
                                                SceneNames::FirstLoadingMain,
                                                SceneNames::UnloadBattle};
  return std::ranges::find(OTHERS, name) == std::end(OTHERS);
}

void CustomSceneManager::SetTargetFramerate(const std::string& sceneName) {
  OptionsManager::SetFrameRate(IsGameScene(sceneName) ? 60 : 30, true);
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
  // A refused load leaves the handler of the previous one in place and raises no event.
  if (sceneToLoad.empty()) {
    Log::Error(
        Stamped(Format("[CustomSceneManager.{0}] You have tried to load scene with empty name. sceneToLoad={1}, "
                       "CurrentScene={2}",
                       method, sceneToLoad, CurrentScene().Name())));
    return false;
  }
  // Replaced even by an empty handler, so a load without one drops what an earlier load was still
  // waiting to run.
  _currentOnSceneLoadedCallback = std::move(onSceneLoaded);
  OnSceneChange(sceneToLoad);
  return true;
}

void CustomSceneManager::OnSceneLoaded(engine::Scene& scene, engine::LoadMode mode) {
  Log::Info(Stamped(Format("[CustomSceneManager.OnSceneLoaded] loadedScene={0}, CurrentScene={1}, mode={2}",
                           scene.Name(), CurrentScene().Name(), mode)));
  SetTargetFramerate(scene.Name());
  // A scene that loads without becoming the active one doesn't run the handler, but it does set
  // the frame rate and raise OnSceneFullyLoaded.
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

// ---- a new beginning

void CustomSceneManager::RestartGame(bool fullRestart, const std::string& reason) {
  Log::Enabled = true;
  // This restart settles the absence. With the old lead or the old flag, RestartAfterAbsence would
  // find another restart due as soon as the menu is back.
  _clockLead = ClockLead();
  _isRestartPutOff = false;
  Log::Info(
      Stamped(Format("_______[CustomSceneManager.RestartGame]_______\nreason={0}, fullRestart={1}, "
                     "CurrentScene={2}",
                     reason, fullRestart, CurrentScene().Name())));
  // An error while cleaning is reported but doesn't stop the restart: the remaining cleaning steps
  // are skipped, and the first scene is loaded all the same.
  try {
    CleanUserState(reason);
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[CustomSceneManager.RestartGame] CurrentScene={0}, fullRestart={1}, Message={2}, StackTrace={3}",
        CurrentScene().Name(), fullRestart, error.Message(), error.StackTrace());
  } catch (...) {
    Log::CurrentException();
  }
  LoadScene(fullRestart ? SceneNames::FirstLoadingPerfomance : SceneNames::FirstLoadingMain);
}

void CustomSceneManager::CleanUserState(const std::string& reason) {
  // Whatever still is on its way belongs to the old run.
  OnRestart();
  // What may not have come into being yet is asked for with HasInstance first, here and below, so
  // a restart early in the loading simply passes over it.
  if (MainLoadManager::HasInstance()) {
    MainLoadManager::Instance().Stop();
  }
  if (AndroidPreloadSceneLoader::HasInstance()) {
    AndroidPreloadSceneLoader::Instance().Dispose();
  }
  if (GameUI::PopupManager::HasInstance()) {
    for (const auto layer :
         {GameUI::PopupPriority::Low, GameUI::PopupPriority::Normal, GameUI::PopupPriority::Critical}) {
      GameUI::PopupManager::Instance()->DestroyAllPopupsInAllLayer(layer);
    }
  }
  GameUI::MenuPopups::Clean();
  GameUI::Battle::HUD::HUDChatPanel::ForgetText();
  Ajax::CancelAll();  // also what the popups' handlers have just sent
  if (DurationManager::HasInstance()) {
    DurationManager::Instance().Clean();
  }
  LeagueManager::Instance().Clean();
  RecentlyUnlockedFunctionalityManager::Clean();
  NewlyAddedItemsManager::Clean();
  UpgradesNotificationsManager::Clean();
  if (ConnectionManager::HasInstance()) {
    ConnectionManager::Instance().Disponse();
    ConnectionManager::Instance().SetRestart();
  }
  if (GameEventsManager::HasInstance()) {
    GameEventsManager::Instance().Dispose();
  }
  // The tutorial hears of the restart only while it is active.
  if (auto& tutorial = Tutorial::MainTutorialController::Instance(); tutorial.IsTutorialActive()) {
    tutorial.OnRestartGame("[CustomSceneManager.RestartGame] reason=" + reason);
  }
  LocalUser::Clean();
}

void CustomSceneManager::OnRegionChanged() {
  Log::Info(Stamped("[CustomSceneManager.OnRegionChanged]"));
  if (engine::GamePlatform::Instance().User()) {
    Log::Error("[CustomSceneManager.OnRegionChanged] The player is signed out of Play Games");
    engine::GamePlatform::Instance().SignOut();
  }
  // Must come before RestartGame, since CleanUserState ends with LocalUser::Clean. There may be no
  // selected kit.
  if (const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit()) {
    kit->WeaponSlot().CleanPrefsData();
  }
  RestartGame(true, Format("Attempt to change region to {0}.", WebUrls::CurrentRegion()));
}

// Renews the lead on the way out and on the way back, so that the routine judges only absences
// without a pause. What it had already found, or what had to wait, is carried over by
// _isRestartPutOff.
void CustomSceneManager::OnPaused(bool isPaused) {
  if (isPaused) {
    _isRestartPutOff = HasBeenAway();  // a sleep before the pause still counts after it
    Settings::SetInt(TIME_OF_PAUSE, static_cast<int>(TimeUtils::CurrentDateInSeconds()));
    // Mobile systems may end a paused game without any further call, so this can't wait for
    // OnQuit.
    FriendsTempDateManager::Instance().Store();
  } else if (engine::Time::Now() >= CHECK_FIRST_START_GAME_SEC && Settings::Has(TIME_OF_PAUSE)) {
    // TIME_OF_PAUSE outlives the run that wrote it. Returns in the first
    // CHECK_FIRST_START_GAME_SEC seconds aren't measured, as the stored time could be that of an
    // earlier run.
    CheckSessionTimeout();
  }
  _clockLead = ClockLead();  // a pause was judged here
}

engine::Routine CustomSceneManager::RestartAfterAbsence() {
  // An open web request holds the restart back as well; IsRestartDue alone doesn't look at it.
  const auto isDue = [this] { return IsRestartDue() && Ajax::Complete(); };
  for (;;) {
    co_await engine::Until(isDue);
    // RestartGame clears the flag and renews the lead, so the next turn of the loop waits for a
    // new absence.
    RestartGame(false, _isRestartPutOff ? "Too long pause duration!" : "Too long sleep of the device!");
  }
}

// Also after somebody has set the clock: by the new one, the game is wrong about the servers'.
bool CustomSceneManager::HasBeenAway() const {
  // The absolute value lets a clock that was set back count like one that was set forward. A lead
  // that went from 900 to 1300 differs by 400 and is an absence; a difference of exactly 300 is
  // not.
  return _isRestartPutOff || std::abs(ClockLead() - _clockLead) > TIME_TO_RESTART;
}

bool CustomSceneManager::IsRestartDue() const {
  return HasBeenAway() && IsCurrentSceneIsMenu() && !IsAtChest() &&
         !Tutorial::MainTutorialController::Instance().IsTutorialActive();
}

void CustomSceneManager::CheckSessionTimeout() {
  // Settings keep 32 bits of a time. They begin anew in 2038, and their difference stays right.
  const int timeOfPause = Settings::GetInt(TIME_OF_PAUSE);
  const std::int64_t currentTime = TimeUtils::CurrentDateInSeconds();
  // The cast to 32 bits undoes the wrap of the stored time. A pause at 2147483648 is stored as
  // -2147483648; at 2147484048 the difference is 4294967696, of which the cast leaves 400, the
  // true duration.
  const int minimizeDuration = static_cast<int>(currentTime - timeOfPause);
  if (minimizeDuration > TIME_TO_RESTART) {
    Log::Info(Stamped(
        Format("[CustomSceneManager.CheckSessionTimeout] Restart game because of timeout! minimizeDuration={0}, "
               "CurrentScene={1}",
               minimizeDuration, CurrentScene().Name())));
    // Only in the menu can the restart be put off, for a chest or an open request;
    // RestartAfterAbsence then makes up for it. In any other scene it comes at once.
    if (IsCurrentSceneIsMenu() && (IsAtChest() || !Ajax::Complete())) {
      _isRestartPutOff = true;
    } else {
      RestartGame(false, "Too long pause duration!");
    }
  } else {
    // A restart that was already put off before this pause stays due, however short the pause was.
    Log::Info(
        Stamped(Format("[CustomSceneManager.CheckSessionTimeout] Don't restart! timeOfPause={0}, currentTime={1}, "
                       "minimizeDuration={2}, TIME_TO_RESTART={3}",
                       timeOfPause, currentTime, minimizeDuration, TIME_TO_RESTART)));
  }
}

// ---- the end

void CustomSceneManager::CloseTheGame(const std::string& reason) {
  Log::Info(
      Stamped(Format("[CustomSceneManager.CloseTheGame] reason={0}, CurrentScene={1}", reason, CurrentScene().Name())));
  if (!AndroidNativePlugins::AndroidNativeController::CloseApp()) {
    Log::Error("[CustomSceneManager.CloseTheGame] The device can't close the game, so it ends by itself");
    engine::App::Quit();
  }
}

void CustomSceneManager::OnQuit() {
  ComponentSingleton::OnQuit();
  Log::Info(Stamped("[CustomSceneManager.OnQuit]"));
  FriendsTempDateManager::Instance().Store();
  // Before Save, so that the options written are the restored ones. HasInstance keeps the end of
  // the game from asking for a controller that was never there.
  if (Tutorial::MainTutorialController::HasInstance()) {
    Tutorial::MainTutorialController::Instance().RestoreOptions();
  }
  OptionsManager::Instance().Save();
}
