/*
 * Turns the battle's events into what the player sees: the loading popup, the killer, the respawn
 * menu, the HUD or the result. Init subscribes and plays the current state; from then on
 * OnChangeGameState, OnSpawn and OnKillPlayer drive everything, and derived classes decide what
 * happens in play and after a death. A spawn goes through FadeAndSpawn, whose routine darkens the
 * screen and asks until OnSpawn stops it. The popup held, the spawn routine and the fade flag are
 * shared by these paths, so each path settles them before it shows something new. Clean has to run
 * while the derived object still exists.
 */
#include "battle/hud/flow/BaseUISequence.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/modes/GunGameMode.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/HUDManager.h"
#include "battle/hud/flow/BattleTimersManager.h"
#include "battle/hud/popups/BattleShortResultPopups.h"
#include "battle/hud/popups/EnterBattlePopup.h"
#include "battle/hud/popups/KillerInfoPopup.h"
#include "battle/hud/popups/TabScorePopup.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "foundation/ExceptionAnalytic.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "network/realtime/battle/RecordReader.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/widgets/UISounds.h"
#include "ui/framework/windows/GameWindowsManager.h"

using engine::Log;
using engine::Ref;

namespace GameUI::Battle::UISequences {

namespace {

constexpr float RESULT_LIFE_TIME_SEC = 8;
// Counted from the moment the result is shown, so the music begins well within the result's 8
// seconds.
constexpr float RESULT_SOUND_SEC = 2.2f;
constexpr float SPAWN_RETRY_SEC = 0.25f;
// Then he gets the respawn popup back, with its menu.
constexpr float LONGEST_SPAWN_SEC = 10;

// None in a scene without windows.
Ref<GameWindowsManager> Windows() {
  return WindowsManager::Instance().As<GameWindowsManager>();
}

}  // namespace

// The battle is held by reference, so it has to outlive this object.
BaseUISequence::BaseUISequence(BattleManager& battleMngr, const Ref<engine::Component>& owner,
                               std::shared_ptr<HUDManager> hudManager)
    : _battleMngr(battleMngr), _owner(owner), _hudManager(std::move(hudManager)) {}

// Stops just the routine that uses this object's members. Timers() is pure virtual and the derived
// part is already gone, so the rest of the cleaning can't be done from here.
BaseUISequence::~BaseUISequence() {
  if (_owner) {
    _owner->StopRoutine(_spawning);
  }
}

void BaseUISequence::Init() {
  PopupManager::Instance()->OnPopupOpen.Add(this, &BaseUISequence::OnPopupOpen);
  PopupManager::Instance()->OnPopupClose.Add(this, &BaseUISequence::OnPopupClose);
  WindowsManager::Instance()->OnWindowOpened.Add(this, &BaseUISequence::OnWindowOpened);
  WindowsManager::Instance()->OnWindowClosed.Add(this, &BaseUISequence::OnWindowClosed);
  _battleMngr.OnSpawnPlayer.Add(this, &BaseUISequence::OnSpawn);
  _battleMngr.OnPlayerKilled.Add(this, &BaseUISequence::OnKillPlayer);
  _battleMngr.OnGameStateChangedEvent.Add(this, &BaseUISequence::OnChangeGameState);
  _battleMngr.GameScore()->OnLocalPlayerDeathFragAddedEvent.Add(this, &BaseUISequence::OnDeathFrag);
  // Comes after the subscriptions because a battle already in Pause drops those to the battle in
  // this call. In the other order they would be added again behind the result.
  OnChangeGameState(_battleMngr.GameState());
}

void BaseUISequence::Clean() {
  StopFollowingBattle();
  if (PopupManager::HasInstance()) {
    PopupManager::Instance()->OnPopupOpen.Remove(this, &BaseUISequence::OnPopupOpen);
    PopupManager::Instance()->OnPopupClose.Remove(this, &BaseUISequence::OnPopupClose);
    // The layers outlive the battle, and the window that hides them doesn't.
    CountWindows(-_openedWindowsCount);
  }
  // Either manager may already be gone when a battle is torn down, so both are checked here,
  // though not in Init.
  if (const auto windows = WindowsManager::Instance()) {
    windows->OnWindowOpened.Remove(this, &BaseUISequence::OnWindowOpened);
    windows->OnWindowClosed.Remove(this, &BaseUISequence::OnWindowClosed);
  }
  // Which kind of popup is held isn't recorded, so both listeners are removed. After this its
  // closing neither asks for a spawn nor leaves the room.
  if (_currentComposedPopup) {
    _currentComposedPopup->OnPopupClosed.Remove(this, &BaseUISequence::OnRespawnPopupClosed);
    _currentComposedPopup->OnPopupClosed.Remove(this, &BaseUISequence::OnResultPopupClosed);
  }
}

void BaseUISequence::StopFollowingBattle() {
  _battleMngr.OnSpawnPlayer.Remove(this, &BaseUISequence::OnSpawn);
  _battleMngr.OnPlayerKilled.Remove(this, &BaseUISequence::OnKillPlayer);
  _battleMngr.OnGameStateChangedEvent.Remove(this, &BaseUISequence::OnChangeGameState);
  ForgetGameMode();
  StopWaiting();
}

// Lifts the fade just when FadeAndSpawn has set it, so a fade begun elsewhere stays as it is.
void BaseUISequence::StopWaiting() {
  Timers().Clean();
  if (_owner) {
    _owner->StopRoutine(_spawning);
  }
  if (std::exchange(_hasFaded, false)) {
    Unfade();
  }
}

// A window opened before Init was not counted, yet its closing arrives as -1; the floor keeps the
// count at 0 instead of letting it slip below and hide the next window that opens. The popup
// layers are active just while the count is 0.
void BaseUISequence::CountWindows(int change) {
  _openedWindowsCount = std::max(_openedWindowsCount + change, 0);
  PopupManager::Instance()->SetLayersParentActiveState(_openedWindowsCount == 0);
}

// typeid looks through the reference to the derived class, so logs name the actual sequence. In
// this class's constructor or destructor it would give the base.
std::string BaseUISequence::ClassName() const {
  return Vexil::Network::Nexar::Battle::NameOfRecord(typeid(*this));
}

// ---- the battle's events

void BaseUISequence::OnChangeGameState(GameStateType state) {
  switch (state) {
    case GameStateType::None:
      return;
    case GameStateType::Load:
      StopWaiting();
      return ShowComposedPopup<Popups::EnterBattlePopup>(PopupType::EnterBattlePopup)->Fill();
    case GameStateType::Pause:
      return ProcessPauseState();
    case GameStateType::Play:
      return ProcessPlayState();
  }
  // Each case returns, so this is reached just by a value that none of them handles.
  Log::Error(Format("[{0}.BattleManager_OnChangeGameState(...)] Unknown game state = {1}", ClassName(), state));
}

// Nothing that the server says afterwards takes the result away.
void BaseUISequence::ProcessPauseState() {
  // Has to come first: it also stops the spawn routine, which could otherwise reach its deadline
  // and put the respawn popup in place of the result. The clearing below goes before
  // ShowBattleResultPopup too, or it would destroy the result itself.
  StopFollowingBattle();
  DestroyCurrentComposedPopupIfExist();
  PopupManager::Instance()->DestroyAllPopupsInAllLayer(PopupPriority::Low);
  PopupManager::Instance()->DestroyAllPopupsInAllLayer(PopupPriority::Normal);
  TotalyHideHUD();
  ShowBattleResultPopup();
}

void BaseUISequence::OnSpawn(const BattlePlayerRef& player, bool success) {
  if (!player) {
    Log::Error(Format("[{0}.BattleManager_OnSpawn] player is null! success={1}", ClassName(), success));
    return;
  }
  if (!player->IsLocalPlayer()) {
    return;
  }
  // A refusal for a player who is alive is logged and then handled as a spawn. Just a refused
  // player who is still dead gets the respawn popup, and his timers and last death are kept.
  if (!success) {
    Log::Error(Format("[{0}.BattleManager_OnSpawn] IsLocalPlayer={1}, IsDead={2}, success={3}", ClassName(), true,
                      player->IsDead(), false));
  }
  // Without this the routine would go on after the answer and, at its deadline, show the respawn
  // popup to a player who is already in the battle.
  _owner->StopRoutine(_spawning);
  // The fade is lifted here whoever began it, and the cleared flag keeps StopWaiting from lifting
  // it again.
  _hasFaded = false;
  Unfade();
  if (!success && player->IsDead()) {
    ShowRespawnPopup(RespawnState::None);
    return;
  }
  Timers().Clean();
  _lastDeath = nullptr;
  DestroyCurrentComposedPopupIfExist();
  TotalyShowHUD();
}

void BaseUISequence::OnKillPlayer(const BattlePlayerRef& killer, const BattlePlayerRef& victim, KillerType killerType,
                                  std::optional<std::uint8_t>) {
  // A death without a killer is passed on with the victim as his own killer, so the derived class
  // gets an object either way.
  if (victim && victim->IsLocalPlayer()) {
    OnLocalPlayerKilled((killer ? killer : victim)->Owner(), killerType);
  }
}

void BaseUISequence::OnDeathFrag(const std::shared_ptr<FragKill>& frag) {
  if (frag->IsKilledALocalPlayer()) {
    _lastDeath = frag;
  }
}

// ---- popups

// What the player has opened himself stays in view, such as the question whether to leave.
Ref<PopupInfo> BaseUISequence::Compose(PopupType type) {
  DestroyCurrentComposedPopupIfExist();
  _currentComposedPopup = PopupManager::Instance()->ShowPopupBehind(type);
  return _currentComposedPopup;
}

void BaseUISequence::DestroyCurrentComposedPopupIfExist() {
  // The field is emptied before Destroy, so a listener that runs during it finds no popup held,
  // and one that it composes isn't lost.
  if (const Ref<PopupInfo> popup = std::exchange(_currentComposedPopup, nullptr)) {
    popup->Destroy();
  }
}

void BaseUISequence::ShowRespawnPopup(RespawnState state) {
  const auto popup = ShowComposedPopup<Popups::RespawnPopup>(RespawnPopupType());
  popup->Init(_battleMngr);
  popup->Fill(state);
  popup->AddDestroyEventListener(this, &BaseUISequence::OnRespawnPopupClosed);
}

// Just the battle button leads to a spawn; any other result, such as that of a popup replaced by
// the next one, is ignored.
void BaseUISequence::OnRespawnPopupClosed(const std::string& result, const std::any&) {
  if (result == Popups::RespawnPopup::BATTLE_BTN_CLICKED) {
    SendSpawnRequest();
  }
}

// The frag may be null, since not every death leaves one. OnSpawn clears it, so the killer of an
// earlier life isn't shown again. The message table stays, because HideHUD leaves it alone.
void BaseUISequence::ShowKillerInfoPopup() {
  HideHUD();
  ShowComposedPopup<Popups::KillerInfoPopup>(PopupType::KillerInfoPopup)->Init(_battleMngr, _lastDeath);
}

void BaseUISequence::ShowBattleResultPopup() {
  if (const auto connection = BattleServerConnectionController::Instance()) {
    connection->PrepareEndOfBattleByTimeoutData();
  }
  if (const auto windows = Windows()) {
    windows->HideCurrent();
  }
  const GameScore& score = *_battleMngr.GameScore();
  // Asked before IsAllAgainstAllMode, so a gun game gets its own popup whatever that call would
  // answer.
  if (const auto gunGame = std::dynamic_pointer_cast<GunGameMode>(_battleMngr.GameMode())) {
    ShowComposedPopup<Popups::GGBattleShortResultPopup>(PopupType::GGBattleShortResultPopup)
        ->Fill(score, gunGame->PlayersWpnIndices(), RESULT_LIFE_TIME_SEC);
  } else if (_battleMngr.GameMode()->IsAllAgainstAllMode()) {
    ShowComposedPopup<Popups::DMBattleShortResultPopup>(PopupType::DMBattleShortResultPopup)
        ->Fill(score, RESULT_LIFE_TIME_SEC);
  } else {
    ShowComposedPopup<Popups::TMBattleShortResultPopup>(PopupType::TMBattleShortResultPopup)
        ->Fill(score, RESULT_LIFE_TIME_SEC);
  }
  _currentComposedPopup->AddDestroyEventListener(this, &BaseUISequence::OnResultPopupClosed);
  _owner->StartRoutine(BeginMusic());
}

// That of the menu, which goes on there.
engine::Routine BaseUISequence::BeginMusic() {
  co_await engine::Seconds(RESULT_SOUND_SEC);
  UISounds::PlayMusic();
}

// Ends this sequence too.
void BaseUISequence::OnResultPopupClosed(const std::string&, const std::any&) {
  if (const auto connection = BattleServerConnectionController::Instance()) {
    connection->LeaveRoomByTimeout();
  }
}

// ---- spawning

void BaseUISequence::FadeAndSpawn() {
  if (const auto windows = Windows()) {
    windows->Fade();
    _hasFaded = true;
  }
  if (_owner && _owner->ActiveAndEnabled()) {
    _owner->StopRoutine(_spawning);
    _spawning = _owner->StartRoutine(RequestSpawn());
    return;
  }
  // A missing or inactive owner can't run the routine, so this is reported and the request leaves
  // at once, without waiting for the dark and without another try.
  const auto flag = [this](bool value) { return _owner ? Format("{0}", value) : "null"; };
  ExceptionAnalytic::Instance().AddException(
      "[{0}.SendSpawnRequest()] Error! BattleUIManager is null or disabled! BattleUIManager={1}, enabled={2}, "
      "activeInHierarchy={3}",
      ClassName(), _owner ? _owner->Name() : "", flag(_owner && _owner->Enabled()),
      flag(_owner && _owner->Owner().ActiveInHierarchy()));
  _battleMngr.SendSpawnRequest();
}

// The spawn event stops it. The battle sends nothing while the player's models still load.
engine::Routine BaseUISequence::RequestSpawn() {
  co_await engine::Seconds(Configuration::FaderInDuration());
  const float deadline = engine::Time::Now() + LONGEST_SPAWN_SEC;
  // The deadline starts after the fade. A refused request is tried again every 0.25 s, about 40
  // times in the 10 s at most; once one is accepted, isSent keeps it from being sent twice and the
  // loop just waits to be stopped.
  for (bool isSent = false; engine::Time::Now() < deadline;) {
    isSent = isSent || _battleMngr.SendSpawnRequest();
    co_await engine::Seconds(SPAWN_RETRY_SEC);
  }
  _hasFaded = false;
  Unfade();
  ShowRespawnPopup(RespawnState::None);
}

void BaseUISequence::Unfade() {
  if (const auto windows = Windows()) {
    windows->Unfade();
  }
}

// ---- the HUD

// It covers whatever comes now, and a player who has just spawned has no control below it.
void BaseUISequence::CloseScoreTable() {
  // The cast gives nothing for another kind of popup, so just the score table is closed and
  // anything else of that priority stays.
  if (const auto table = PopupManager::Instance()->GetCurrentPopup(PopupPriority::Normal).As<Popups::TabScorePopup>()) {
    table->Destroy();
  }
}

void BaseUISequence::HideHUD() {
  _hudManager->HideHUDTopLeftPanel();
  _hudManager->HideHUD();
}

void BaseUISequence::TotalyHideHUD() {
  CloseScoreTable();
  _hudManager->HideMessageTable();
  HideHUD();
}

void BaseUISequence::TotalyShowHUD() {
  CloseScoreTable();
  _hudManager->ShowMessagesTable();
  _hudManager->ShowHUDTopLeftPanel();
  _hudManager->ShowHUD();
}

}  // namespace GameUI::Battle::UISequences
