/*
 * Takes the menu scene from a covered screen to either the tutorial or the news sequence, and
 * cleans up after it. OnCreated hides the head and the notifications, OnEnabled subscribes and
 * starts the event queue, and OnStarted connects, prepares the character and chooses what follows.
 * OnDisabled stops the routines and takes back the subscriptions of this object. A scene change
 * sets _isLeaving, which keeps OnStarted from beginning anything.
 */
#include "ui/menu/MenuSceneManager.h"

#include "boot/Auth.h"
#include "boot/CustomSceneManager.h"
#include "data/config/Configuration.h"
#include "foundation/Utils.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "progression/GameEventsManager.h"
#include "social/links/ClanNetworkManager.h"
#include "tutorial/MainTutorialController.h"
#include "tutorial/menu/MenuTutorialController.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/widgets/UISounds.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/Viewer3DController.h"

REGISTER(MenuSceneManager)

using namespace GameUI;

void MenuSceneManager::OnCreated() {
  engine::Component::OnCreated();
  _head->SetVisibility(false);
  Vexil::Utils::ChangeGameObjectActiveState(_topNotificationsGO, false);
  // The cover is put on at full strength, and lies over popups too, so whatever is shown before
  // the lobby has to call Unfade.
  GlobalUIFader::Instance().SetForceValue(1);
  GlobalUIFader::Instance().Fade();
}

void MenuSceneManager::OnEnabled() {
  engine::Component::OnEnabled();
  GameEventsManager::Instance().StartProcessQueue();
  UISounds::PlayMusic();
  CustomSceneManager::Instance().OnSceneChange.Add(this, &MenuSceneManager::OnSceneChange);
  LocalUser::OnLevelChangedEvent.Add(this, &MenuSceneManager::LocalUser_OnLevelChangedEvent);
  // Once, and for good: a restart may also come in a battle.
  CustomSceneManager::OnRestart.Remove(&MenuSceneManager::OnRestart);
  CustomSceneManager::OnRestart.Add(&MenuSceneManager::OnRestart);
}

void MenuSceneManager::OnDisabled() {
  engine::Component::OnDisabled();
  // On the way down the singletons may be gone before this object, so they are asked for first.
  if (GameEventsManager::HasInstance()) {
    GameEventsManager::Instance().StopProcessQueue();
  }
  // The news sequence loops without end, and this is what ends it.
  StopAllRoutines();
  if (CustomSceneManager::HasInstance()) {
    CustomSceneManager::Instance().OnSceneChange.Remove(this, &MenuSceneManager::OnSceneChange);
  }
  LocalUser::OnLevelChangedEvent.Remove(this, &MenuSceneManager::LocalUser_OnLevelChangedEvent);
}

void MenuSceneManager::OnStarted() {
  engine::Component::OnStarted();
  // A restart before the first frame has taken the user away.
  if (_isLeaving) {
    return;
  }
  // Only the log-in names the servers, and what the soldier wears.
  if (Auth::UserID() != 0) {
    // Comes before the level handler below, which goes on to connect the clans.
    ConnectionManager::Instance().Restart();
    LocalUser_OnLevelChangedEvent();  // the last battle may have changed it
    const engine::Ref<CharacterView3DContainer> stage = Viewer3DController::Instance()->Character();
    stage->InstantiateCharacter3DModel();
    stage->DisableCurrent();
  }
  // Reading the flag also clears it, so the tutorial runs for one start of the scene.
  const bool isTaught = std::exchange(StartMenuTutorOnMenuLoading, false);
  // Also called with false, which ends a tutorial state left over from before.
  Tutorial::MainTutorialController::Instance().SetIsTutorialActive(isTaught);
  if (isTaught) {
    StartMenuTutorial();
  } else {
    StartRoutine(ProcessPreHomeUISequence());
  }
}

void MenuSceneManager::StartMenuTutorial() {
  WindowsManager::Instance()->ShowInstantly(WindowType::Lobby);
  GlobalUIFader::Instance().Unfade();
  // The fast flag is used up in the same way as the one that led here.
  _tutorCtrl->Init(std::exchange(StartFastTutorial, false));
  _tutorCtrl->StartTutor([] { Tutorial::MainTutorialController::Instance().SetIsTutorialActive(false); });
}

void MenuSceneManager::OnSceneChange(const std::string& /*sceneName*/) {
  // Set for OnStarted, which may still be to come when the scene changes.
  _isLeaving = true;
  Viewer3DController::Instance()->Dispose();
}

void MenuSceneManager::LocalUser_OnLevelChangedEvent() {
  // A connection that stands is left alone, so repeated level changes don't open another.
  if (ClanNetworkManager& clans = ConnectionManager::ClanNetworkManager(); !clans.IsConnected()) {
    clans.Connect();  // it knows its level
  }
}
