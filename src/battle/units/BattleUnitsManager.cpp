/*
 * Registers the battle's units and routes steps and server messages to them by unit id. One list
 * holds every registered unit, the other repeats those that this client runs, and Add, Unregister
 * and TakeUnitUnderControl keep the two in step. A unit enters the lists only after it has been
 * built and prepared, and leaves them before it is torn down. Messages for an unknown id are
 * logged and dropped.
 */
#include "battle/units/BattleUnitsManager.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/modes/BaseGameMode.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "network/realtime/battle/StateRecords.h"

using engine::Log;
using UnitRef = BattleUnitsManager::UnitRef;

namespace {

// The unit's class decides this, not a flag, so changing who runs a unit means replacing the
// object.
bool IsControllable(const UnitRef& unit) {
  return dynamic_cast<IBattleUnitControllable*>(unit.get()) != nullptr;
}

}  // namespace

BattleUnitsManager::BattleUnitsManager(std::shared_ptr<BattleUnitsFactory> factory,
                                       std::shared_ptr<BaseGameMode> gameMode, IBattlePlayersList& players,
                                       const engine::Ref<engine::Object>& gameRoot,
                                       const engine::Ref<FirstLookBattlePlayer>& localPlayer,
                                       IBattlePlayersLayersManager& layersManager)
    : _factory(std::move(factory)),
      _gameMode(std::move(gameMode)),
      _players(players),
      _gameRoot(gameRoot),
      _localPlayer(localPlayer),
      _layersManager(layersManager) {}

Battle::IPlayersRelationshipsController& BattleUnitsManager::PlayersRelationshipsController() const {
  // The game mode itself fills this role. The conversion needs the full type of BaseGameMode,
  // which this file includes.
  return *_gameMode;
}

UnitRef BattleUnitsManager::GetBattleUnit(std::uint8_t unitID) const {
  return FindBy(_allBattleUnits, unitID, &BattleUnitBase::UnitID);
}

std::vector<UnitRef> BattleUnitsManager::GetPlayersUnits(std::uint8_t actorID) const {
  // Works on a copy, so callers may change the manager's lists while they walk the result.
  std::vector<UnitRef> units = _allBattleUnits;
  std::erase_if(units, [actorID](const UnitRef& unit) { return unit->OwnerActorID() != actorID; });
  return units;
}

UnitRef BattleUnitsManager::Add(const PlayerRef& owner, const BattleUnitsFactory::Description& buData) {
  if (!owner) {
    Log::Error(
        Format("[BattleUnitsManager.Add] Owner is null for battle unit with ID '{0}'! ev={1}", buData.UnitID, buData));
    return nullptr;
  }
  // Ids are unique across all players: a unit of another owner with the same id blocks this one
  // too.
  if (GetBattleUnit(buData.UnitID)) {
    Log::Error(
        Format("[BattleUnitsManager.Add] Battle unit with ID '{0}' already exist for user actor ID '{1}'! ev={2}",
               buData.UnitID, owner->ActorID(), buData));
    return nullptr;
  }
  if (!buData.Position || !buData.Rotation) {
    Log::Error(Format("[BattleUnitsManager.Add] Battle unit has no position or rotation! ev={0}", buData));
    return nullptr;
  }
  // The manager passes itself as the source of game data. The new unit isn't in its lists yet
  // while it is created and prepared.
  const UnitRef unit = _factory->Create(owner, buData, *this);
  // Registration waits for Prepare, so a failure leaves both lists as they were.
  if (!unit || !unit->Prepare(*buData.Position, *buData.Rotation)) {
    return nullptr;
  }
  _allBattleUnits.push_back(unit);
  if (IsControllable(unit)) {
    _controllableBattleUnits.push_back(unit);
  }
  return unit;
}

UnitRef BattleUnitsManager::Unregister(std::uint8_t unitID) {
  // This copy keeps the unit alive after both lists let go of it. For an unknown id it is null,
  // the erasures match nothing and null is returned.
  const UnitRef unit = GetBattleUnit(unitID);
  std::erase(_controllableBattleUnits, unit);
  std::erase(_allBattleUnits, unit);
  return unit;
}

UnitRef BattleUnitsManager::Destroy(std::uint8_t unitID, DestroyReason reason) {
  // Taken out of the lists first, so code that runs during DestroyUnit no longer finds the unit
  // here.
  const UnitRef unit = Unregister(unitID);
  if (unit) {
    unit->DestroyUnit(reason);
  }
  return unit;
}

UnitRef BattleUnitsManager::Remove(std::uint8_t unitID) {
  const UnitRef unit = Unregister(unitID);
  if (unit) {
    unit->RemoveUnit();
  }
  return unit;
}

void BattleUnitsManager::Clean() {
  _controllableBattleUnits.clear();
  // The exchange empties the member before the first Clean call, while the temporary list keeps
  // the units alive until the loop ends.
  for (const UnitRef& unit : std::exchange(_allBattleUnits, {})) {
    unit->Clean();
  }
}

void BattleUnitsManager::TakeUnitUnderControl(std::uint8_t unitID) {
  // Finds the place rather than the unit, because the entry is overwritten below and keeps its
  // position in the list.
  const auto place = std::ranges::find(_allBattleUnits, unitID, &BattleUnitBase::UnitID);
  if (place == _allBattleUnits.end()) {
    Log::Error(Format("[BattleUnitsManager.TakeBattleUnitUnderControl] Can't find unit with id '{0}'!", unitID));
    return;
  }
  // Without this check the unit would be listed twice among the controllable ones and stepped
  // twice in each update.
  if (IsControllable(*place)) {
    Log::Error(
        Format("[BattleUnitsManager.TakeBattleUnitUnderControl] Battle unit '{0}' is already under control!", unitID));
    return;
  }
  *place = (*place)->TurnIntoControllable(_factory->CreationData());
  // Both lists must hold the same new object, since Unregister erases by pointer.
  _controllableBattleUnits.push_back(*place);
  Log::Info(Format("[BattleUnitsManager.TakeBattleUnitUnderControl] Unit {0} has been taken under control!", **place));
}

void BattleUnitsManager::UpdateUnits() {
  // By index: where no server stands between, a unit's report removes units at once.
  for (std::size_t i = 0; i < _controllableBattleUnits.size(); ++i) {
    // The copied pointer keeps the unit alive even if its own UpdateUnit takes it out of the list.
    const UnitRef unit = _controllableBattleUnits[i];
    // The reference form of the cast throws std::bad_cast if a unit in this list isn't
    // controllable.
    dynamic_cast<IBattleUnitControllable&>(*unit).UpdateUnit();
  }
  // Walks the list directly, unlike the loop above, so UpdateView must not add or remove units.
  for (const UnitRef& unit : _allBattleUnits) {
    unit->UpdateView();
  }
}

void BattleUnitsManager::ProcessNewPositionAndRotation(std::uint8_t unitID, const NetworkTransformData& move) {
  const UnitRef unit = GetBattleUnit(unitID);
  if (!unit) {
    Log::Error(
        Format("[BattleUnitsManager.ProcessNewPositionAndRotationData] Can't find battle unit with ID '{0}'!", unitID));
  } else if (!IsControllable(unit)) {
    // Reached only for remote units. Moves for a unit that this client runs are dropped without a
    // log, as its own logic decides where it is.
    unit->ProcessNewPositionAndRotation(move);
  }
}

void BattleUnitsManager::ProcessShootingData(std::uint8_t unitID, const BattleUnitShotData& shot) {
  const UnitRef unit = GetBattleUnit(unitID);
  if (!unit) {
    Log::Error(Format("[BattleUnitsManager.ProcessShootingData] Can't find battle unit with ID '{0}'!", unitID));
  } else if (auto* armed = dynamic_cast<IWeaponBattleUnit*>(unit.get())) {
    // A shot for a unit without the weapon interface is ignored silently, whereas a blow for an
    // unblowable unit is logged.
    armed->ProcessShootingData(shot);
  }
}

void BattleUnitsManager::ProcessBlowingData(std::uint8_t unitID, const engine::Vec3& position,
                                            std::optional<int> nextTimeToBlow) {
  const UnitRef unit = GetBattleUnit(unitID);
  if (!unit) {
    Log::Error(
        Format("[BattleUnitsManager.ProcessBlowingData] Can't find battle unit buID={0}, pos={1}.", unitID, position));
  } else if (auto* blowable = dynamic_cast<IBlowableBattleUnit*>(unit.get())) {
    blowable->ProcessBlowingData(position, nextTimeToBlow);
  } else {
    Log::Error(Format("[BattleUnitsManager.ProcessBlowingData] Unit with id '{0}' isn`t blowable! UnitData={1}", unitID,
                      *unit));
  }
}

void BattleUnitsManagerAI::TakeBotUnitsUnderControl(std::uint8_t botActorID) {
  // Each takeover replaces an entry of the manager's list, which the copied list here doesn't
  // feel. A unit already under control is logged and left as it is.
  for (const UnitRef& unit : GetPlayersUnits(botActorID)) {
    TakeUnitUnderControl(unit->UnitID());
  }
}
