#pragma once

#include "battle/units/BattleUnitsFactory.h"

// Keeps the units of one battle, steps them, and hands them what the server says about them.
class BattleUnitsManager : public IBattleUnitsList, public IBattleUnitsGameDataProvider {
 public:
  using PlayerRef = BattleUnitBase::PlayerRef;

  // The players' list and the layers' manager live longer.
  BattleUnitsManager(std::shared_ptr<BattleUnitsFactory> factory, std::shared_ptr<BaseGameMode> gameMode,
                     IBattlePlayersList& players, const engine::Ref<engine::Object>& gameRoot,
                     const engine::Ref<FirstLookBattlePlayer>& localPlayer, IBattlePlayersLayersManager& layersManager);

  // None, logged and without a trace, when the id is taken or the unit can't be built.
  UnitRef Add(const PlayerRef& owner, const BattleUnitsFactory::Description& buData);
  // Both give the unit that was, which has no view any more; none for an unknown id.
  UnitRef Destroy(std::uint8_t unitID, DestroyReason reason);
  UnitRef Remove(std::uint8_t unitID);
  // At the end of the battle.
  void Clean();

  bool ShouldUnitBeControlled(const PlayerRef& owner) const { return _factory->ShouldUnitBeControlled(owner); }
  void TakeUnitUnderControl(std::uint8_t unitID);
  // Once in each physics step: first the logic of those that this client runs, then the views of all.
  void UpdateUnits();

  void ProcessNewPositionAndRotation(std::uint8_t unitID, const NetworkTransformData& move);
  void ProcessShootingData(std::uint8_t unitID, const BattleUnitShotData& shot);
  void ProcessBlowingData(std::uint8_t unitID, const engine::Vec3& position, std::optional<int> nextTimeToBlow);

  const std::vector<UnitRef>& Units() const override { return _allBattleUnits; }
  const std::vector<UnitRef>& GetControllableUnits() const override { return _controllableBattleUnits; }
  UnitRef GetBattleUnit(std::uint8_t unitID) const override;
  std::vector<UnitRef> GetPlayersUnits(std::uint8_t actorID) const;
  int AllBattleUnitsCount() const { return static_cast<int>(_allBattleUnits.size()); }
  int ControllableBattleUnitsCount() const { return static_cast<int>(_controllableBattleUnits.size()); }

  IBattlePlayersList& BattlePlayersCtrl() const override { return _players; }
  const IBattleUnitsList& ActiveBattleUnits() const override { return *this; }
  engine::Ref<engine::Object> GameRoot() const override { return _gameRoot; }
  engine::Ref<FirstLookBattlePlayer> LocalPlayer() const override { return _localPlayer; }
  IBattlePlayersLayersManager& BattlePlayersLayersManager() const override { return _layersManager; }
  BaseGameMode& GameMode() const override { return *_gameMode; }
  Battle::IPlayersRelationshipsController& PlayersRelationshipsController() const override;

 private:
  UnitRef Unregister(std::uint8_t unitID);

  std::shared_ptr<BattleUnitsFactory> _factory;
  std::shared_ptr<BaseGameMode> _gameMode;
  IBattlePlayersList& _players;
  engine::Ref<engine::Object> _gameRoot;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  IBattlePlayersLayersManager& _layersManager;
  std::vector<UnitRef> _allBattleUnits;
  std::vector<UnitRef> _controllableBattleUnits;
};

// That of a room with bots. Its factory is a BattleUnitsFactoryAI, which knows whose units this client runs.
class BattleUnitsManagerAI : public BattleUnitsManager {
 public:
  using BattleUnitsManager::BattleUnitsManager;

  // The server has passed the bot to this client.
  void TakeBotUnitsUnderControl(std::uint8_t botActorID);
};
