#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "battle/core/bomb/BombModeConfig.h"
#include "battle/core/bomb/BombObject.h"
#include "battle/core/modes/ZonesGameMode.h"
#include "network/realtime/battle/BattleTeam.h"

class ThirdLookBombViewController;

namespace GameLogic::GameMods::Bomb {

// Rounds in which Terror plants a bomb at one of the sites and Swat defuses it; at half-time they change sides. A
// player only asks: nothing happens before the server says so. A team's points are the rounds that it has won.
class BombGameMode : public ZonesGameMode {
 public:
  // With the seconds that the state lasts.
  using BombModeStateChanged = engine::Event<int>;
  // With the actor number, -1 for nobody, and the place.
  using BombModeUpdate = engine::Event<int, const engine::Vec3&>;
  using BombModeEventError = engine::Event<int, BombErrorCode>;

  // Before the state's own event.
  engine::Event<BombModeState> OnCurrentBombModeHasBeenChanged;
  BombModeStateChanged OnLoadStateActivated;
  BombModeStateChanged OnWaitForPlayersStateActivated;
  BombModeStateChanged OnKillEverybodyWeaponSetupStateActivated;
  BombModeStateChanged OnBombPlacementStateActivated;
  BombModeStateChanged OnBombCountDownStateActivated;
  BombModeStateChanged OnChangeTeamStateActivated;
  // The winner, and whether the teams change sides now.
  engine::Event<BattleTeam, bool> OnEndRoundStateActivated;

  BombModeUpdate OnPlayerPlantZoneIn;
  BombModeUpdate OnPlayerPlantZoneOut;
  BombModeUpdate OnPickUpBomb;
  BombModeUpdate OnDropBomb;
  BombModeUpdate OnStartPlant;
  BombModeUpdate OnInteruptPlant;
  BombModeUpdate OnCompletePlant;
  BombModeUpdate OnStartDefuse;
  BombModeUpdate OnInteruptDefuse;
  BombModeUpdate OnCompleteDefuse;
  BombModeUpdate OnBombExploded;
  BombModeEventError OnDeployError;
  BombModeEventError OnDeffuseError;

  BombGameMode(const engine::Ref<BattleManager>& battleMngr, const engine::Ref<BattleNetworkManager>& battleNetMngr,
               const engine::Ref<engine::Object>& parent);

  const BombObject& Bomb() const { return _bomb; }
  const engine::Ref<ThirdLookBombViewController>& BombView() const { return _bombView; }
  // All zeros until the server has sent one that can be read.
  const ::BombModeConfig& BombModeConfig() const { return _config; }
  BombModeState CurrentBombModeState() const { return _currentBombModeState; }
  int LeftSecToCurrentStateFinishing() const { return SecondsUntil(_stateFinishNetworkTimeMsec); }
  int FinishedRoundsCount() const { return _finishedRoundsCount; }
  // From half-time until the next round begins: till then the players still count to their old side.
  bool DoPlayersChangeSides() const { return _doPlayersChangeSides; }
  // None from the start of the next round on.
  BattleTeam LastRoundWinnerTeam() const { return _lastRoundWinnerTeam; }

  void InitializationData(const engine::Table& gameStateData) override;
  void UpdateGameModeData(const engine::Table& modeData) override;
  void OnScoreCreated() override;
  void Clean() override;
  // The event is a BombEventType.
  void SendPlayerUpdateMode(const BattlePlayerRef& player, const std::optional<engine::Table>& bombData,
                            std::uint8_t modeEvent, int actorID = -1) override;
  void SendPlayerUpdateMode(const BattlePlayerRef& player, BombEventType modeEvent, int actorID = -1) {
    SendPlayerUpdateMode(player, {}, static_cast<std::uint8_t>(modeEvent), actorID);
  }

 private:
  // None, and logged under the handler's name, when the table lacks it.
  static const engine::Value* Need(const engine::Table& table, TarskBombKeys key, std::string_view handler);

  // ---- rounds
  // False when the data have none.
  bool SpawnBombPoints(const engine::Table& modeData);
  void SpawnBombPoint(const engine::Table& point);
  void ReadConfig(const engine::Table& modeData);
  void ProcessBombModeStateUpdating(const engine::Table& modeData);
  void ClearLastRound();
  void ProcessEndRoundState(const engine::Table& modeData);
  void WriteRoundWins();
  void StopRemotePlayers() const;

  // ---- the bomb
  // Of the bomb's own table inside an event.
  static const engine::Value* NeedOfBomb(const engine::Table& event, TarskBombKeys key, std::string_view handler);
  static std::optional<int> ReadActor(const engine::Table& event, std::string_view handler);
  static std::optional<engine::Vec3> ReadPosition(const engine::Table& event, std::string_view handler);
  BattlePlayerRef FindBearer(std::optional<int> actorID, std::string_view handler) const;
  BattlePlayerRef ReadBearer(const engine::Table& event, std::string_view handler) const;
  // The same, but none when the server refuses what he asked for.
  BattlePlayerRef ReadStarter(const engine::Table& event, std::string_view handler, BombModeEventError& onError) const;
  static void Announce(const BombModeUpdate& event, const BattlePlayerRef& player, std::string_view handler);

  void CaptureBomb(const engine::Table& event);
  void DropBomb(const engine::Table& event);
  void BombDeployStart(const engine::Table& event);
  void BombDeployAbort(const engine::Table& event);
  void DeployBomb(const engine::Table& event);
  void BombDefusionStart(const engine::Table& event);
  void BombDefusionInterupt(const engine::Table& event);
  void BombDefusionComplete(const engine::Table& event);
  void BombExplode(const engine::Table& event);
  void BombPlant(const engine::Table& event, bool zoneIn);
  static engine::Table ThrowBombData(const BattlePlayerRef& player);

  // Loads the model when there is none. False when there still is none.
  bool HasView();
  void PlaceView(const engine::Vec3& position);
  void HideView() const;
  void HideDeployEffect() const;

  BombObject _bomb;
  ::BombModeConfig _config;
  engine::Ref<ThirdLookBombViewController> _bombView;
  engine::Ref<engine::Object> _bombDeployEffect;

  BombModeState _currentBombModeState = BombModeState::Load;
  int _stateFinishNetworkTimeMsec = 0;
  int _finishedRoundsCount = 0;
  BattleTeam _lastRoundWinnerTeam = BattleTeam::None;
  std::vector<int> _unwrittenRoundWins;  // from Swat on; they wait for the battle's score
  bool _doPlayersChangeSides = false;
};

}  // namespace GameLogic::GameMods::Bomb
