#pragma once

class IBattlePlayersLayersManager;
class IBattlePlayersList;
namespace Battle {
class IPlayersRelationshipsController;
}

// What a weapon asks its battle. All three outlive the last shot.
struct WeaponServices {
  IBattlePlayersList& Players;
  Battle::IPlayersRelationshipsController& Relationships;
  IBattlePlayersLayersManager& Layers;
};
