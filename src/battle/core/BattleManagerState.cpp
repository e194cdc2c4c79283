/*
 * Turns the server's snapshot of a battle into live objects: the helicopter's path, the players,
 * the score, the camera, the battle units and the info panels. SetGameState drives it in a fixed
 * order, because later steps use members that earlier ones fill, above all _localPlayer,
 * _thirdLookPlayers and _battleUnitsManager. OnBattleIsReadyToPlay then hands these objects to the
 * HUD and marks the manager as inited, and ProcessChangeGameState takes the changes of state.
 * UpdateScore tells the first fill of the score from a refresh by its isInit flag.
 */
#include "battle/avatar/players/CharacterManager.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/core/InGameConsumableItemsManager.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/infopanels/CombatUnitsInfoPanelsManager.h"
#include "battle/presentation/cameras/BattleCameraManager.h"
#include "battle/presentation/cameras/MouseLook.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/weapons/aim/PlayerVisibilityManager.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "data/config/BattleServerConfigsController.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "foundation/Spline.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/realtime/battle/Keys.h"
#include "profile/LocalUser.h"
#include "profile/UserKitsController.h"
#include "progression/AchievementManager.h"
#include "social/friends/FriendsTempDateManager.h"

using engine::Log;

namespace {

using CopterKey = Vexil::Network::Nexar::Battle::Keys::CopterData;

// The name is that of the way in the log.
std::vector<CopterWaypoint> ReadWaypoints(const engine::Parameters& copterData, CopterKey key, const char* name) {
  const auto* tables = copterData.Find<std::vector<engine::Parameters>>(key);
  // A missing list is logged and gives an empty path instead of an exception, so the rest of the
  // state can still be read.
  if (tables == nullptr) {
    Log::Error(Format("[InitCopterData] Has no {0} waypoints data!", name));
    return {};
  }
  std::vector<CopterWaypoint> waypoints;
  for (const engine::Parameters& table : *tables) {
    // An entry that can't be parsed is left out and the others keep their order: of four tables
    // with a bad second one, the result holds the first, third and fourth.
    if (const std::optional<CopterWaypoint> waypoint = CopterWaypoint::TryToCreate(table)) {
      waypoints.push_back(*waypoint);
    } else {
      Log::Error(Format("[InitCopterData] Can't parse {0} waypoint data: {1}", name, table));
    }
  }
  return waypoints;
}

// A row of the score that is null counts as an empty one.
engine::Table RowOf(const engine::Value& value) {
  return value.IsNull() ? engine::Table() : value.Get<engine::Table>();
}

}  // namespace

// InitCopterData has to come before InitPlayers, because every player that is inited is given
// _helicopterWay. InitPlayers in turn has to come before the score, the camera and the units,
// which all take _localPlayer.
void BattleManager::SetGameState(const GameStateData& gameStateData) {
  InitCopterData(gameStateData.CopterData);
  InitPlayers(gameStateData);
  // A snapshot without mode data still inits the mode, with an empty table.
  _gameMode->InitializationData(gameStateData.GameModeData.value_or(engine::Table()));
  Log::Info(Format("[BATTLE LYFECIRCLE] GameMode has been inited. GameModeType={0}", _gameMode->GameModeType()));
  // The score, the camera and the units of this snapshot are set up only further down, so a
  // listener to this event must not count on them yet.
  OnGameStateChangedEvent(GameState());

  InitScore(gameStateData.PlayerScores);
  InitCamera();
  BattleEffectManager::Instance().Init(_routineHost, _gameMode, _localPlayer);
  // Needs the players of InitPlayers: a row is matched to its player through _thirdLookPlayers.
  InitSpawnedPlayers(gameStateData.PlayerScores);
  InitBattleUnits(gameStateData.BattleUnits);
  _killstreakMngr->SetupPlayersActivatedKillstreaksData(gameStateData.PlayersActivatedKillstreaksData, *this);
  _consumableItemsManager->Subscribe();
  // The units manager goes in as a plain pointer without ownership, so InitBattleUnits must have
  // created it by now and _battleUnitsManager has to keep it alive.
  _visibilityManager->Init(_localPlayer, *_gameMode, *this, _battleUnitsManager.get());
  UpdateSpectatedPlayers();
  // Built last because it dereferences both _battleUnitsManager and _battleCamera, which
  // InitBattleUnits and InitCamera have just filled.
  _infoPanelsMngr = std::make_shared<Battle::CombatUnitsInfoView::CombatUnitsInfoPanelsManager>(
      _localPlayer, *_visibilityManager, *this, *this, *_battleUnitsManager, *_battleCamera, *_gameMode, _routineHost);
  _infoPanelsMngr->StartUpdateRoutine();
  Log::Info("[BATTLE LYFECIRCLE] Game state request data processed");
}

void BattleManager::OnBattleIsReadyToPlay() {
  Log::Info("[BATTLE LYFECIRCLE] BATTLE IS READY TO PLAY NOW!");
  // Without a HUD instance the battle still becomes ready; only the HUD's Init is skipped.
  if (const auto ui = GameUI::Battle::BattleUIManager::Instance()) {
    ui->Init(*this, _gameMode, _gameScore, _roomSettings, *this, _localPlayer);
  }
  // Set before the event is raised, so a listener that checks the flag already finds it true.
  _isInit = true;
  OnBattleIsReadyToPlayEvent();
}

void BattleManager::ProcessChangeGameState(GameStateType gameState, std::int64_t startTime,
                                           const std::optional<PlayersScores>& playerScores,
                                           const std::optional<TeamScores>& teamScores) {
  Log::Info(
      Format("[BATTLE LYFECIRCLE] Game state has been changed. gameState={0}, startTime={1}", gameState, startTime));
  // The mode takes the new state first, so EndGame and the listeners below run with a mode that
  // already knows it.
  _gameMode->ProcessChangeGameState(gameState, startTime);
  // Pause is the one state that ends the game here. The scores are used for it alone and may each
  // be none; with any other state they are ignored.
  if (gameState == GameStateType::Pause) {
    EndGame(playerScores, teamScores);
  }
  OnGameStateChangedEvent(GameState());
}

// ---- the map

void BattleManager::InitCopterData(const std::optional<engine::Parameters>& copterData) {
  // Without data the two splines stay as they were, and whoever takes _helicopterWay or
  // _helicopterLoop later gets that value.
  if (!copterData) {
    return;
  }
  _copterWaypoints = ReadWaypoints(*copterData, CopterKey::Waypoints, "copter");
  _copterLoopedWaypoints = ReadWaypoints(*copterData, CopterKey::LoopedWaypoints, "copter looped");
  _helicopterWay = Spline::createSpline(_copterWaypoints);
  _helicopterLoop = Spline::createSpline(_copterLoopedWaypoints);
  // Both splines are made in the same way; this flag is what makes the second one a loop.
  _helicopterLoop->IsLoop = true;
}

void BattleManager::InitCamera() {
  // The map's own MouseLook supplies the camera and the starting position and rotation. A map
  // without one throws, which stops SetGameState before the effects, units and panels are set up.
  const engine::Ref<MouseLook> overview = engine::Object::FindFirst<MouseLook>();
  if (!overview) {
    throw engine::NullReference("The map has no camera with a MouseLook");
  }
  _battleCamera = std::make_shared<BattleCameraManager>(overview->Get<engine::Camera>(), overview->Owner().Position(),
                                                        overview->Owner().Rotation(), _localPlayer,
                                                        _gameMode->GameModeType(), *this, _routineHost);
}

void BattleManager::InitBattleUnits(const std::optional<std::vector<engine::Parameters>>& battleUnitsData) {
  // Done even when the snapshot lists no units, because SetGameState dereferences the manager
  // afterwards.
  CreateBattleUnitsManager();
  int index = 0;
  for (const BattleUnitData& unit :
       BattleUnitData::DeserializeBattleUnitsArray(battleUnitsData).value_or(std::vector<BattleUnitData>())) {
    Log::Info(Format("[BattleManager] InitBattleUnits on game state {0} => {1}", index++, unit));
    // A unit whose owner can't be found is logged and dropped, and the loop goes on with the next
    // one.
    if (const ThirdLookRef owner = FindThirdLookPlayer(unit.OwnerActorID)) {
      _battleUnitsManager->Add(owner, unit);
    } else {
      Log::Error(Format("[BattleManager.InitBattleUnits] There is not player with actor id '{0}'!", unit.OwnerActorID));
    }
  }
  // Once for the whole batch, where AddBattleUnit does it for each unit.
  UpdateTargets();
}

// ---- players

void BattleManager::InitPlayers(const GameStateData& gameStateData) {
  // Without the clearing, InitEnemy would turn away the actors of a repeated snapshot as already
  // inited.
  _thirdLookPlayers.clear();
  InitLocalPlayer(gameStateData);
  for (const auto& [actorID, data] : gameStateData.JoinRoomActors.value_or(engine::Table())) {
    InitEnemy(actorID.Get<int>(), PlayerData(data.Get<engine::Table>()));
  }
}

void BattleManager::InitLocalPlayer(const GameStateData& gameStateData) {
  // A second snapshot keeps the local player made by the first. InitPlayers still goes on to the
  // enemies after this return.
  if (_localPlayer) {
    Log::Error("[BattleManager] Init Me Second Time!!!");
    return;
  }
  const PlayerData& data = gameStateData.ActorData;
  // Checked before anything is changed. It throws instead of logging because the steps after
  // InitPlayers dereference _localPlayer.
  if (!data.ActorInfo) {
    throw engine::NullReference("The battle's state has no profile of the local player");
  }
  LocalUser::KitsCtrl()->SelectKit(UserKitsController::DEFAULT_KIT_SLOT_ID);
  AchievementManager::SetNeedLiteRefresh(true);
  // Assigned before Init, which is given this manager, so whatever asks the manager for the local
  // player during Init already finds him.
  _localPlayer = GetFirstLookPlayer();
  BattleServerTimeManager::SetRespawnDelay();
  _localPlayer->Init(gameStateData.ActorID, data, *_gameMode, gameStateData.ShotAssistConfig,
                     data.ActorInfo->MotorSettingDC, data.ActorInfo->ShotForce, *_mapWeaponController, *this,
                     *_battleNetMngr);
  _localPlayer->BattleKillstreakCtrl()->InitHelicopterWaypoints(_helicopterWay);
  if (IsBombRoom()) {
    _localPlayer->InitModeView();
    _localPlayer->InitModeProcessor();
  }
  // The drops and the killstreaks are told of the player only once his own Init is done.
  _droppedWpnCtrl->InitLocalPlayer(_localPlayer);
  _killstreakMngr->InitLocalPlayer(*_battleNetMngr, _localPlayer);
  Log::Info(Format("[BattleManager] switchLeague: {0} force from server for mode {1}", data.RewardLeague,
                   _roomSettings->GameMode()));
  GameLogic::Config::BattleServerConfigsController::RewardsConfig().SwitchLeague(_roomSettings->GameMode(),
                                                                                 data.RewardLeague);
  OnPlayerInited(_localPlayer);
}

engine::Ref<FirstLookBattlePlayer> BattleManager::GetFirstLookPlayer() const {
  const engine::Ref<FirstLookBattlePlayer> player =
      CharacterManager::GetLocalPlayer(_gameRoot)->Get<FirstLookBattlePlayer>();
  // Called for its effect on the player alone; nothing is taken from it. The player that is
  // returned has his assist targets cached but has not been inited, which InitLocalPlayer does
  // next.
  CharacterManager::GetLocalPlayerAI(player);
  player->CacheAssistTargetsAndTargetPoints();
  return player;
}

// Null means that no new player was made, which is not the same as failure: for an actor who is
// already known the existing player stays in the map and null is returned too.
BattleManager::ThirdLookRef BattleManager::InitEnemy(int actorID, const PlayerData& playerData) {
  if (!playerData.ActorInfo) {
    Log::Error(Format("[BattleManager] InitEnemy() ActorData doesn't contain Actor Info actorID: {0}", actorID));
    return nullptr;
  }
  // Has to come before GetThirdLookPlayer, which would fetch a second model for the same actor.
  if (_thirdLookPlayers.contains(actorID)) {
    // One who joins while this client loads is told twice.
    Log::Info(Format("[BattleManager] InitEnemy() Player with actorID: {0} already inited", actorID));
    return nullptr;
  }
  const ThirdLookRef player = GetThirdLookPlayer(actorID);
  if (!player) {
    Log::Error(Format("[BattleManager] InitEnemy() Player is null actorID: {0}", actorID));
    return nullptr;
  }
  // The player takes his ID as a byte while the map is keyed by int, so IDs have to stay within 0
  // to 255: 300 would become 44 here.
  player->Init(static_cast<std::uint8_t>(actorID), playerData, *_mapWeaponController, *this, *_battleNetMngr,
               *_gameMode);
  player->BattleKillstreakCtrl()->InitHelicopterWaypoints(_helicopterWay);
  // Entered after Init, so a lookup finds no half-made player, and before OnPlayerInited, so its
  // listeners can already look him up.
  _thirdLookPlayers[actorID] = player;
  FriendsTempDateManager::Instance().LastBattle.Add(player->UserID(), player->Level(), player->UserName());
  OnPlayerInited(player);
  return player;
}

BattleManager::ThirdLookRef BattleManager::GetThirdLookPlayer(int actorID) {
  // The local player has a first look object of his own and must never get a remote model as well.
  if (IsLocalActor(actorID)) {
    Log::Error(Format("[BattleManager] actorID is LocalPlayer ID {0}", actorID));
    return nullptr;
  }
  const engine::Ref<engine::Object> model = CharacterManager::GetRemotePlayer(GameLayers::IGNORE_PHYSICS, nullptr);
  const ThirdLookRef player = model ? model->Get<ThirdLookBattlePlayer>() : nullptr;
  // Only a model without the player component is logged here. A missing model returns null quietly
  // and InitEnemy logs it.
  if (model && !player) {
    Log::Error(Format("Player with ID<{0}> finded but object<{1}> does not contain main player controller component",
                      actorID, model->Name()));
  }
  return player;
}

void BattleManager::InitSpawnedPlayers(const ScoreData& scoreData) {
  for (const auto& [key, value] : scoreData.PlayerScores.value_or(engine::Table())) {
    const int actorID = key.Get<int>();
    const engine::Table row = RowOf(value);
    // The presence of the key decides, not its value: a row without it is skipped and its player
    // is not spawned.
    if (!row.Has(TarskGameKeys::IsAlive)) {
      continue;
    }
    if (_thirdLookPlayers.contains(actorID)) {
      engine::Guarded([&] { SpawnPlayer(actorID, SpawnData(row)); });
    } else {
      Log::Error(Format("[BattleManager] UpdateScore Player Not Found on Players ActorID:{0}", actorID));
    }
  }
}

// ---- the score

void BattleManager::InitScore(const ScoreData& scoreData) {
  // The score is built around the local player's ID and team, so InitLocalPlayer must have run.
  _gameScore = std::make_shared<::GameScore>(_roomSettings->GameMode(), _localPlayer->UserID(),
                                             static_cast<BattleTeam>(_localPlayer->Team()));
  // True makes UpdatePlayerScore add each player to the new score before it sets his numbers.
  UpdateScore(scoreData, true);
  _gameScore->SetLocalPlayerStartData({LocalUser::Level(), LocalUser::Exp(), LocalUser::MinExp(), LocalUser::MaxExp()});
  // Comes last, so the mode meets a score that already holds the players and the local player's
  // start data.
  _gameMode->OnScoreCreated();
}

bool BattleManager::IsScoredTeam(int team) const {
  // Callers test a team here before they use it in the score. The refusal is logged here, so they
  // can simply skip it.
  const bool isScored = _gameScore->HasTeam(static_cast<BattleTeam>(team));
  if (!isScored) {
    Log::Error(Format("[BattleManager] The score has no team {0}", team));
  }
  return isScored;
}

void BattleManager::UpdateScore(const ScoreData& scoreData, bool isInit) {
  for (const auto& [actorID, row] : scoreData.PlayerScores.value_or(engine::Table())) {
    UpdatePlayerScore(actorID.Get<int>(), RowOf(row), isInit);
  }
  // There the mode counts the rounds that were won.
  if (IsBombRoom()) {
    return;
  }
  for (const auto& [team, row] : scoreData.TeamScores.value_or(engine::Table())) {
    if (IsScoredTeam(team.Get<std::uint8_t>())) {
      _gameScore->SetTeamPoints(static_cast<BattleTeam>(team.Get<std::uint8_t>()),
                                RowOf(row).At(TarskGameKeys::ScorePoint).Convert<int>());
    }
  }
}

void BattleManager::UpdatePlayerScore(int actorID, const engine::Table& row, bool isInit) {
  const BattlePlayerRef player = GetPlayer(static_cast<std::uint8_t>(actorID));
  if (!player) {
    Log::Error(Format("[BattleManager.UpdateScore] Can't find player with actorID '{0}'!", actorID));
    return;
  }
  const auto number = [&row](TarskGameKeys key) { return row.At(key).Convert<int>(); };
  // The team matters only on the first fill. A player with team -1 is not added but his numbers
  // are still passed on below, whereas one with a team that the score lacks is left out
  // altogether.
  if (const int team = number(TarskGameKeys::Team); isInit && team >= 0) {
    if (!IsScoredTeam(team)) {
      return;
    }
    PlayerIdentity identity = IdentityOf(*player);
    // The team in the server's row wins over the one the player object holds.
    identity.Team = static_cast<BattleTeam>(team);
    _gameScore->AddPlayer(identity);
  }
  // Assists are narrowed to 16 bits, so they have to stay at or below 32767: 40000 would turn into
  // -25536.
  _gameScore->UpdatePlayerGameScore(player->UserID(),
                                    {.Kills = number(TarskGameKeys::ScoreKill),
                                     .Deaths = number(TarskGameKeys::ScoreDeath),
                                     .Points = number(TarskGameKeys::ScorePoint),
                                     .Dominations = number(TarskGameKeys::ScoreDominations),
                                     .Exp = number(TarskGameKeys::ScoreExp),
                                     .Assists = static_cast<std::int16_t>(number(TarskGameKeys::ScoreAssist)),
                                     .Trophies = number(TarskGameKeys::Trop)});
}
