#pragma once

#include <optional>
#include <vector>

#include "battle/weapons/drops/DropWeaponBehaviour.h"

class FirstLookBattlePlayer;
class WeaponSettings;
namespace Battle {
class IBattlePlayer;
}

// Shows the weapons that lie on the map, which belong to the server, and finds the one within the player's reach.
class DroppedWeaponController : public engine::EventTarget {
 public:
  static constexpr int FRAME_TO_SKIP_BEFORE_UPDATE = 15;
  static constexpr float MAX_SQR_DIST_TO_PICK_WPN_IN_UNITS = 4;

  // At each check; none when nothing is within reach.
  engine::Event<const engine::Ref<DropWeaponBehaviour>&> OnFoundDroppedWeaponEvent;

  void InitLocalPlayer(const engine::Ref<FirstLookBattlePlayer>& localPlayer) { _localPlayer = localPlayer; }
  bool IsInited() const { return static_cast<bool>(_localPlayer); }
  void InitDroppedWeaponsFromServerData(const std::optional<engine::Parameters>& drops);
  void DropWeapon(const DroppedWeaponData& data);
  // The drop that went; none when there is no such one.
  engine::Ref<DropWeaponBehaviour> RemoveDrop(std::uint8_t dropID);
  void Clean();
  // Each physics step of the play.
  void Update();

  engine::Ref<DropWeaponBehaviour> CheckIfPlayerHasNearbyDroppedWeapon(Battle::IBattlePlayer& player) const;
  // In the order in which they appeared.
  std::vector<engine::Ref<DropWeaponBehaviour>> Drops() const;
  static void SetPhysicsState(const engine::Ref<WeaponSettings>& settings, bool active);

 private:
  struct Drop {
    std::uint8_t ID;
    int DisappearsAt;
    engine::Ref<DropWeaponBehaviour> Behaviour;
    std::string PoolName;  // of the model that shows it
  };

  // False when there is no such model.
  bool Lay(const DroppedWeaponData& data, const Weapon& weapon, const std::string& modelName);
  static void PutAway(const Drop& drop);

  std::vector<Drop> _droppedWpns;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  int _currentFrame = FRAME_TO_SKIP_BEFORE_UPDATE;
};
