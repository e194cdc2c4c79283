/*
 * Builds a battle's managers, keeps its list of players, ticks its parts and takes them down
 * again. Initialize makes what needs no game state and then the mode; the local player, units,
 * camera and panels are none until that state has come. The ticks pass through IsRunning, so they
 * do nothing before _isInit is set or outside Play. Remote players live in _thirdLookPlayers by
 * actor number, the local one apart in _localPlayer, and Players() joins the two for the loops
 * here.
 */
#include "battle/core/BattleManager.h"

#include "battle/avatar/appearance/PlayerAppearance.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/core/InGameConsumableItemsManager.h"
#include "battle/core/modes/GameModeFactory.h"
#include "battle/core/movement/Lagometer.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/infopanels/CombatUnitsInfoPanelsManager.h"
#include "battle/presentation/cameras/BattleCameraManager.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/units/placement/MapWeaponController.h"
#include "battle/weapons/aim/PlayerVisibilityManager.h"
#include "battle/weapons/aim/ShotAssistant.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "battle/weapons/drops/LocalPlayerPickWeaponRequestController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "foundation/Lookup.h"
#include "foundation/PoolWrapper.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "progression/DailyQuestsManager.h"
#include "social/friends/FriendsTempDateManager.h"

using engine::Log;

namespace {
// The two masks differ in one layer each: shots leave out DROPPED_WEAPON but keep IGNORE_PHYSICS,
// and grenades do the reverse.
constexpr int SHOT_LAYERS = GameLayers::AllBut(GameLayers::IGNORE_RAYCAST, GameLayers::SMOKE, GameLayers::WEAPON_CAMERA,
                                               GameLayers::IGNORE_MY_PHYSICS, GameLayers::DROPPED_WEAPON);
constexpr int GRENADE_LAYERS =
    GameLayers::AllBut(GameLayers::IGNORE_RAYCAST, GameLayers::SMOKE, GameLayers::WEAPON_CAMERA,
                       GameLayers::IGNORE_MY_PHYSICS, GameLayers::IGNORE_PHYSICS);
}  // namespace

// ---- making it

BattleManager::BattleManager(const engine::Ref<engine::Object>& gameRoot,
                             const engine::Ref<BattleNetworkManager>& battleNetMngr,
                             std::shared_ptr<RoomSettingsResponse> roomSettings,
                             const engine::Ref<GameGlobalRoutineHost>& routineHost)
    : _battleNetMngr(battleNetMngr),
      _gameRoot(gameRoot),
      _routineHost(routineHost),
      _roomSettings(std::move(roomSettings)) {}

// Prepare comes last because it hands this battle to the mode's factory and to the quest observer,
// which can then find the managers above already made. Create calls this after the constructor has
// finished, so the virtual steps reach a subclass's overrides.
void BattleManager::Initialize() {
  _pickWeaponRequests = std::make_shared<LocalPlayerPickWeaponRequestController>();
  _droppedWpnCtrl = std::make_shared<DroppedWeaponController>();
  _visibilityManager = std::make_shared<Battle::PlayerVisibilityManager>();
  _mapWeaponController = std::make_shared<::MapWeaponController>();
  Log::Info("[BATTLE LYFECIRCLE] BattleManager has been created");
  ShotAssistant::Reset();
  _consumableItemsManager = std::make_shared<GameUI::Battle::InGameConsumableItemsManager>(this, _routineHost);
  CreateKillstreaksManager();
  Lagometer::Restart();
  Prepare();
}

void BattleManager::CreateKillstreaksManager() {
  _killstreakMngr = std::make_shared<Battle::Killstreaks::BattleKillstreaksManager>();
}

// The mode is made before the observer gets the battle, so GameMode() is already set by then.
void BattleManager::Prepare() {
  CreateGameMode(_roomSettings->GameMode());
  FriendsTempDateManager::Instance().LastBattle.Clear();
  PreparePlayerModelsPools(_roomSettings->MaxPlayers());
  Quests::DailyQuestsManager::Instance().CreateQuestGameEventsObserver(*this);
}

void BattleManager::CreateGameMode(::GameModeType mode) {
  _gameMode = GameModeFactory::Create(mode, _gameRoot, this, _battleNetMngr);
  Log::Info(Format("[BATTLE LYFECIRCLE] GameMode has been created. GameModeType={0}", mode));
}

void BattleManager::PreparePlayerModelsPools(int count) {
  PoolWrapper::Instance().PreloadToPool(GroupKey::Characters, "ThirdLookFighter", count);
}

// Asks the room's settings rather than _gameMode, so the answer doesn't depend on the mode having
// been made.
bool BattleManager::IsBombRoom() const {
  return _roomSettings->GameMode() == GameModeType::BOMB;
}

// ---- players

BattleManager::ThirdLookRef BattleManager::FindThirdLookPlayer(int actorID) const {
  return ValueOr(_thirdLookPlayers, actorID);
}

bool BattleManager::IsLocalActor(int actorID) const {
  return _localPlayer && _localPlayer->ActorID() == actorID;
}

// The local player is tried first, since the map holds remote ones. An unknown number gives an
// empty reference.
BattlePlayerRef BattleManager::GetPlayer(std::uint8_t actorID) const {
  return IsLocalActor(actorID) ? BattlePlayerRef(_localPlayer) : BattlePlayerRef(FindThirdLookPlayer(actorID));
}

// Returns a new list, with the local player first when there is one. Empty entries of the map are
// skipped, so the list can be shorter than ThirdLookPlayersCount() suggests.
std::vector<BattlePlayerRef> BattleManager::Players() const {
  std::vector<BattlePlayerRef> players;
  players.reserve(_thirdLookPlayers.size() + 1);
  if (_localPlayer) {
    players.emplace_back(_localPlayer);
  }
  for (const auto& [actorID, player] : _thirdLookPlayers) {
    if (player) {
      players.emplace_back(player);
    }
  }
  return players;
}

PlayerIdentity BattleManager::IdentityOf(const Battle::IBattlePlayer& player) {
  return {.ActorID = player.ActorID(),
          .UserID = player.UserID(),
          .Name = player.UserName(),
          .ClanTag = player.ClanTag(),
          .Team = static_cast<BattleTeam>(player.Team()),
          .Level = player.Level(),
          .CardID = player.CardId()};
}

int BattleManager::GetLayerMask(const BattlePlayerRef&) const {
  return SHOT_LAYERS;
}

int BattleManager::GetGrenadeLayerMask(const BattlePlayerRef&) const {
  return GRENADE_LAYERS;
}

// The units manager goes as a plain pointer, which is null until it has been created, while the
// mode is dereferenced and must exist.
void BattleManager::UpdateTargets() {
  ShotAssistant::UpdateTargets(*this, _battleUnitsManager.get(), *_gameMode);
}

void BattleManager::UpdateSpectatedPlayers() {
  std::vector<BattlePlayerRef> others = Players();
  std::erase(others, _localPlayer);
  _battleCamera->UpdatePlayerCount(others);
}

// The order matters. The local reference keeps the player at hand after he is erased from the map,
// and the erasing comes before the camera's list is rebuilt, or he would still be in it. His body
// goes back to the pool last, once the camera has turned away, the listeners have been told and
// his appearance is reverted.
void BattleManager::LeaveEnemy(int actorID) {
  const ThirdLookRef player = FindThirdLookPlayer(actorID);
  if (!player) {
    return;
  }
  const std::string who = Format("User={0}, UserID={1}, ActorID={2}", player->UserName(), player->UserID(), actorID);
  Log::Info("[BattleManager.LeaveEnemy] " + who);
  // Who leaves after the end stays in the results.
  if (GameState() != GameStateType::Pause) {
    if (_gameScore->ContainsPlayer(player->UserID())) {
      _gameScore->OnPlayerHasLeftTheBattle(player->UserID());
    } else {
      Log::Warning("[BattleManager.LeaveEnemy] User has not found in GameScore! " + who);
    }
  }
  _killstreakMngr->ProcessPlayersLeaving(player);
  _thirdLookPlayers.erase(actorID);
  UpdateSpectatedPlayers();
  _battleCamera->LookAwayFrom(player);
  UpdateTargets();
  OnPlayerRemoved(player);
  player->PlayerAppearance()->Revert();
  player->AddToPool();
}

// ---- ticks

void BattleManager::CustomUpdate() {
  if (!IsRunning()) {
    return;
  }
  _visibilityManager->Update(_battleCamera->ActiveCamera());
  _killstreakMngr->Update();
  // The loop runs over a copy, so a player who is added or removed during an update doesn't upset
  // it; a removed one may still get this frame's update.
  for (const BattlePlayerRef& player : Players()) {
    player->CustomUpdate();
  }
  _gameMode->Update();
}

void BattleManager::CustomFixedUpdate() {
  if (!IsRunning()) {
    return;
  }
  // Relies on _isInit being set only once there is a local player, because he isn't checked here.
  _mapWeaponController->Update(_localPlayer->Owner());
  _battleUnitsManager->UpdateUnits();
  _droppedWpnCtrl->Update();
}

void BattleManager::CustomLateUpdate() {
  if (IsRunning()) {
    _infoPanelsMngr->CustomLateUpdate();
  }
}

// ---- cleaning it

void BattleManager::MoveAllPlayerObjectsToPool() {
  Log::Info("[BATTLE LYFECIRCLE] Move all players objects to pool");
  for (const BattlePlayerRef& player : Players()) {
    player->AddToPool();
  }
}

// Needs the managers that Initialize makes, as _pickWeaponRequests is used unchecked, but not
// those that come with the game's state: a missing part is skipped. With remote players and a
// camera both present, the camera is cleaned before the bodies return to the pool.
void BattleManager::Clean() {
  // The way back to the menu leads through here, so one part that fails doesn't stop the others.
  const auto clean = [](const auto& part) {
    if (part) {
      engine::Guarded([&part] { part->Clean(); });
    }
  };
  // Cleared first, so that IsRunning() is false and a tick that still comes finds nothing to do.
  _isInit = false;
  // Routines stop before the parts are cleaned, but their host is destroyed at the end.
  if (_routineHost) {
    _routineHost->StopAllBattleRoutines();
  }
  // Drops the callback, so a request that completes later has nobody to call.
  _pickWeaponRequests->OnCompletePickRequest = nullptr;
  clean(GameUI::Battle::BattleUIManager::Instance());
  clean(_infoPanelsMngr);
  clean(_battleUnitsManager);
  clean(_battleCamera);
  clean(BattleEffectManager::HasInstance() ? &BattleEffectManager::Instance() : nullptr);
  // Needs its own guard, since it is a step of this class and not a part with a Clean of its own.
  engine::Guarded([this] { MoveAllPlayerObjectsToPool(); });
  clean(_droppedWpnCtrl);
  clean(_gameMode);
  clean(_consumableItemsManager);
  engine::Destroy(_routineHost);
  Log::Info("[BATTLE LYFECIRCLE] Battle manager has been cleaned");
}
