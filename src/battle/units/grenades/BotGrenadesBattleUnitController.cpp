/*
 * Launches and throws grenades for a bot, using the grenades held by the bot's own controller and
 * keeping none itself. Setup and cleaning calls are passed on to that controller, and do nothing
 * if there is none. A throw runs in steps: LaunchGrenade asks the network manager, the response
 * starts the launch, and Update lets each grenade call ThrowGrenade when its time comes. The death
 * of the bot cuts this short.
 */
#include "battle/units/grenades/BotGrenadesBattleUnitController.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleNetworkManagerAI.h"
#include "battle/bots/controllers/BattlePlayerAIShotController.h"
#include "battle/core/BattleManager.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/units/grenades/BaseGrenadesBattleUnitController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/BattleGrenade.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"

using engine::Log;

BotGrenadesBattleUnitController::BotGrenadesBattleUnitController(
    const engine::Ref<ThirdLookBattlePlayer>& botPlayer, BattleManager& battleMngr,
    BattleNetworkManagerAI& battleNetMngr, BattlePlayerAI::BattlePlayerAIShotController& botShotCtrl,
    const engine::Ref<engine::Camera>& botCamera)
    : _botPlayer(botPlayer),
      _battleMngr(battleMngr),
      _battleNetMngr(battleNetMngr),
      _botShotCtrl(botShotCtrl),
      _botCamera(botCamera) {}

// ---- what the bot's own controller does

IBaseGrenadesController* BotGrenadesBattleUnitController::Inner() const {
  // Looked up anew for each call, so a controller that the bot has changed is picked up at once.
  // It must not be this object, or the calls passed on would never end.
  return _botPlayer ? _botPlayer->GrenadesCtrl().get() : nullptr;
}

const std::map<GrenadeSlotNumber, IBaseGrenadesController::GrenadeRef>& BotGrenadesBattleUnitController::Grenades()
    const {
  // Grenades() returns a reference, so the empty answer needs a map that outlives the call.
  static const std::map<Slot, GrenadeRef> NONE;
  return Inner() != nullptr ? Inner()->Grenades() : NONE;
}

void BotGrenadesBattleUnitController::InitGrenadesData(const engine::Ref<Battle::IBattlePlayer>& owner,
                                                       const GrenadesData& grenadeData,
                                                       IBattlePlayersLayersManager& battlePlayerLayersMngr) {
  if (IBaseGrenadesController* inner = Inner()) {
    inner->InitGrenadesData(owner, grenadeData, battlePlayerLayersMngr);
  }
}

void BotGrenadesBattleUnitController::Init(BattleManager& battleMngr, BattleNetworkManager& battleNetMngr) {
  if (IBaseGrenadesController* inner = Inner()) {
    inner->Init(battleMngr, battleNetMngr);
  }
}

void BotGrenadesBattleUnitController::InitGrenadesViews(const engine::Ref<engine::Object>& grenadeTarget,
                                                        const engine::Ref<engine::Object>& grenadeContainer,
                                                        int weaponLayer,
                                                        const engine::Ref<engine::AudioSource>& audio) {
  if (IBaseGrenadesController* inner = Inner()) {
    inner->InitGrenadesViews(grenadeTarget, grenadeContainer, weaponLayer, audio);
  }
}

void BotGrenadesBattleUnitController::CleanGrenades() {
  if (IBaseGrenadesController* inner = Inner()) {
    inner->CleanGrenades();
  }
}

// ---- the throw

bool BotGrenadesBattleUnitController::CanLaunchGrenade(Slot slot) const {
  const GrenadeRef grenade = (*this)[slot];
  // A slot without a grenade ends the test before the game mode is given the grenade by reference.
  return grenade && _battleMngr.GameMode()->CanUseGrenades(*grenade) && grenade->LoadedGrenadesCount() > 0;
}

bool BotGrenadesBattleUnitController::CanLaunchGrenade(int slotIndex) const {
  // Server indexes start at 0 and slots at 1: index 0 asks for slot 1.
  return CanLaunchGrenade(BaseGrenadesBattleUnitController::ConvertGrenadeIndexFromServerToClientSlot(slotIndex));
}

bool BotGrenadesBattleUnitController::CanLaunchAnyGrenade() const {
  for (int index = 0; index < SlotsCount(); ++index) {
    if (CanLaunchGrenade(index)) {
      return true;
    }
  }
  return false;
}

bool BotGrenadesBattleUnitController::IsShotControllerBusy() const {
  // A missing bot counts as busy, so a caller that gets false may use the bot without another
  // check.
  return !_botPlayer || _botShotCtrl.IsBusy() ||
         (_botPlayer->BattleKillstreakCtrl() && _botPlayer->BattleKillstreakCtrl()->IsLastLaunchedAWeapon());
}

bool BotGrenadesBattleUnitController::IsFreeToLaunch(Slot slot) const {
  // A grenade in action is named first; the shot controller is asked only if there is none.
  const char* obstacle = IsAnyGrenadeInAction()   ? "Can't launch grenade! Some grenade is already in action!"
                         : IsShotControllerBusy() ? "ShotController is busy to launch grenade!"
                                                  : nullptr;
  if (obstacle != nullptr) {
    Log::Error(
        Format("[BotGrenadesBattleUnitController.LaunchGrenade] {0} Owner={1}:{2}, SlotsCount={3}, slotToLaunch={4}",
               obstacle, _botPlayer->UserID(), _botPlayer->ActorID(), SlotsCount(), slot));
  }
  return obstacle == nullptr;
}

bool BotGrenadesBattleUnitController::LaunchGrenade(Slot slot) {
  // Inner() has to be tested first. It is null when there is no bot, and IsFreeToLaunch reads the
  // bot's ids for its log line.
  if (Inner() == nullptr || !IsFreeToLaunch(slot)) {
    return false;
  }
  const GrenadeRef grenade = (*this)[slot];
  if (!grenade) {
    Log::Error(Format("[BotGrenadesBattleUnitController.LaunchGrenade] There is no grenade in slot '{0}'!", slot));
    return false;
  }
  // Two different questions: the first is about the game mode and the grenades left, the second is
  // the grenade's own readiness.
  if (!CanLaunchGrenade(slot) || !grenade->CanLaunch()) {
    return false;
  }
  _botShotCtrl.SetZoom(false);
  // Sent before the grenade is prepared, so a failed send leaves the grenade as it was and needs
  // no reset. The zoom has ended by then all the same.
  if (!_battleNetMngr.SendLaunchGrenadeBattleUnit(grenade->SlotIndex(), _botPlayer->ActorID())) {
    return false;
  }
  grenade->PrepareToLaunch();
  return true;
}

// Runs when the launch is answered, so a grenade that was only prepared by LaunchGrenade gets no
// further without it.
void BotGrenadesBattleUnitController::OnLaunchGrenadeResponseReceived(const GrenadeRef& grenade) {
  if (grenade) {
    grenade->Launch();
  }
}

void BotGrenadesBattleUnitController::Update() {
  // Walks the bot's live map by reference. Nothing called from here, the throw included, may
  // refill the slots, because that would break the loop.
  for (const auto& [slot, grenade] : Grenades()) {
    grenade->Update([this](BattleGrenade& launched) { ThrowGrenade(launched); });
  }
}

void BotGrenadesBattleUnitController::ThrowGrenade(BattleGrenade& grenade) {
  // The bot's camera gives the aim and its motion state goes into the throw, so both must still be
  // there when the callback runs.
  const auto data = grenade.ThrowAsBattleUnit(_botPlayer->MotionState(), *_botCamera, *_botPlayer);
  if (!data) {
    Log::Error(Format("[BotGrenadesBattleUnitController.ThrowGrenade] shot is null! grenade={0}", grenade));
  }
  // Without data the send is skipped, so the empty value is never read. Either failure puts the
  // grenade back through a reset instead of leaving it half thrown.
  if (!data || !_battleNetMngr.SendThrowGrenadeBattleUnit(grenade.GrenadeID(), grenade.SlotIndex(), *data,
                                                          _botPlayer->ActorID())) {
    grenade.ResetGrenade();
  }
}

// The grenade falls from its hand, once.
void BotGrenadesBattleUnitController::OnPlayerHasBeenKilled() {
  for (const auto& [slot, grenade] : Grenades()) {
    // Only a grenade whose launch has been answered is thrown. One that still waits for its answer
    // is left alone here.
    if (grenade->CurrentState() == BattleGrenade::State::Launching) {
      ThrowGrenade(*grenade);
      // Resets after a successful throw too, unlike the throw from Update. If the send failed,
      // ThrowGrenade has already reset it, so a second reset in a row must do no harm.
      grenade->ResetGrenade();
    }
  }
}

void BotGrenadesBattleUnitController::ResetGrenades() {
  if (IBaseGrenadesController* inner = Inner()) {
    inner->ResetGrenades();
  }
}
