#pragma once

#include <map>
#include <memory>
#include <optional>

#include "battle/core/BattleFwd.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Life.h"
#include "engine/realtime/Values.h"

class IBattlePlayersLayersManager;
namespace engine {
class AudioSource;
class Object;
}  // namespace engine

// The grenades that one player carries, and their way from the button to the throw. The flight is a battle unit's.
class IBaseGrenadesController {
 public:
  using Slot = GrenadeSlotNumber;
  using GrenadeRef = std::shared_ptr<BattleGrenade>;
  // By the server's index of the slot, which counts from 0.
  using GrenadesData = std::optional<engine::Dictionary<std::int32_t, engine::Table>>;

  virtual ~IBaseGrenadesController() = default;

  virtual const std::map<Slot, GrenadeRef>& Grenades() const = 0;
  auto begin() const { return Grenades().begin(); }
  auto end() const { return Grenades().end(); }
  int SlotsCount() const { return static_cast<int>(Grenades().size()); }
  // None for an empty slot.
  GrenadeRef operator[](Slot slot) const;
  // One of the slots that are held; 0 without any.
  int GetRandomSlotNumber() const;
  // Fills them up for a new life.
  void ReloadGrenades();

  // For each new kit.
  virtual void InitGrenadesData(const engine::Ref<Battle::IBattlePlayer>& owner, const GrenadesData& grenadeData,
                                IBattlePlayersLayersManager& battlePlayerLayersMngr) = 0;
  // Both at each spawn. The target is where grenades leave from, the container is the hand.
  virtual void Init(BattleManager& battleMngr, BattleNetworkManager& battleNetMngr) = 0;
  virtual void InitGrenadesViews(const engine::Ref<engine::Object>& grenadeTarget,
                                 const engine::Ref<engine::Object>& grenadeContainer, int weaponLayer,
                                 const engine::Ref<engine::AudioSource>& audio) = 0;
  // Gives the models back to their pools.
  virtual void CleanGrenades() = 0;

  // From the request for a launch until the throw is answered. Meanwhile nobody fires, zooms or switches.
  virtual bool IsAnyGrenadeInAction() const = 0;
  // Whether the request went out.
  virtual bool LaunchGrenade(Slot slot) = 0;
  // The server agreed.
  virtual void OnLaunchGrenadeResponseReceived(const GrenadeRef& grenade) = 0;
  // Once a frame.
  virtual void Update() = 0;
  virtual void OnPlayerHasBeenKilled() = 0;
  // Makes them all ready.
  virtual void ResetGrenades() = 0;

 protected:
  bool IsAnyHeldInAction() const;
};
