#pragma once

#include <cstdint>

#include "engine/core/Life.h"

// The classes of a battle call each other in circles; their headers know each other by these names alone.

class BaseGameMode;
class BattleBooster;
class BattleCameraManager;
class BattleGrenade;
class BattleListener;
class BattleManager;
class BattleNetworkManager;
class BattleUnitBase;
class BattleUnitsManager;
class BattleWeapon;
class DroppedWeaponController;
class FirstLookBattlePlayer;
class FragKill;
class GameGlobalRoutineHost;
class GameScore;
class IBattlePlayersLayersManager;
class IBattlePlayersList;
class LocalPlayerPickWeaponRequestController;
class MapWeaponController;
class RoomSettingsResponse;
class Shot;
class ThirdLookBattlePlayer;
struct NetworkTransformData;

namespace Battle {
class BaseCombatUnit;
class IBattlePlayer;
class IPlayersRelationshipsController;
class PlayerVisibilityManager;

namespace CombatUnitsInfoView {
class CombatUnitsInfoPanelsManager;
}
namespace Killstreaks {
class BattleKillstreaksManager;
}
}  // namespace Battle

// The local player, a remote one or a bot.
using BattlePlayerRef = engine::Ref<Battle::IBattlePlayer>;
