#pragma once

#include "battle/units/grenades/IBaseGrenadesController.h"

class BattleNetworkManagerAI;
namespace BattlePlayerAI {
class BattlePlayerAIShotController;
}
namespace engine {
class Camera;
}

// Throws for a bot that this client runs. The grenades are those of the bot's own controller.
class BotGrenadesBattleUnitController : public IBaseGrenadesController {
 public:
  // The managers and the shot controller live longer. The bot throws where its camera looks.
  BotGrenadesBattleUnitController(const engine::Ref<ThirdLookBattlePlayer>& botPlayer, BattleManager& battleMngr,
                                  BattleNetworkManagerAI& battleNetMngr,
                                  BattlePlayerAI::BattlePlayerAIShotController& botShotCtrl,
                                  const engine::Ref<engine::Camera>& botCamera);

  const std::map<Slot, GrenadeRef>& Grenades() const override;
  void InitGrenadesData(const engine::Ref<Battle::IBattlePlayer>& owner, const GrenadesData& grenadeData,
                        IBattlePlayersLayersManager& battlePlayerLayersMngr) override;
  void Init(BattleManager& battleMngr, BattleNetworkManager& battleNetMngr) override;
  void InitGrenadesViews(const engine::Ref<engine::Object>& grenadeTarget,
                         const engine::Ref<engine::Object>& grenadeContainer, int weaponLayer,
                         const engine::Ref<engine::AudioSource>& audio) override;
  void CleanGrenades() override;

  // There is one, and the game mode allows it.
  bool CanLaunchGrenade(Slot slot) const;
  // By the server's index.
  bool CanLaunchGrenade(int slotIndex) const;
  // Asks the first slots, as many as are held.
  bool CanLaunchAnyGrenade() const;

  bool IsShotControllerBusy() const;
  bool IsAnyGrenadeInAction() const override { return IsAnyHeldInAction(); }
  bool LaunchGrenade(Slot slot) override;
  void OnLaunchGrenadeResponseReceived(const GrenadeRef& grenade) override;
  void Update() override;
  void OnPlayerHasBeenKilled() override;
  void ResetGrenades() override;

 private:
  IBaseGrenadesController* Inner() const;
  bool IsFreeToLaunch(Slot slot) const;
  void ThrowGrenade(BattleGrenade& grenade);

  engine::Ref<ThirdLookBattlePlayer> _botPlayer;
  BattleManager& _battleMngr;
  BattleNetworkManagerAI& _battleNetMngr;
  BattlePlayerAI::BattlePlayerAIShotController& _botShotCtrl;
  engine::Ref<engine::Camera> _botCamera;
};
