/*
 * Carries out the use of boosters, grenades and killstreaks, both for the local player and for
 * others, who are found by their actor number. A local grenade goes through two calls, launch and
 * then throw, and each brings a success flag that resets the grenade when false. Events for an
 * actor who cannot be found are dropped. Killstreak calls are handed to _killstreakMngr, and the
 * rewards of a local activation join the same path as rewards for kills.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/units/grenades/BaseGrenadesBattleUnitController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "battle/weapons/BattleGrenade.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/SoundManager.h"

using engine::Log;

namespace {

// Ties a grenade type to the sound of its launch and the volume to play it at. A type without a
// row in the table below is launched silently.
struct LaunchSound {
  GrenadeType Type;
  BattleSoundEventType Sound;
  float Volume;
};
// The search takes the first row that matches, so a second row for the same type would have no
// effect.
constexpr LaunchSound LAUNCH_SOUNDS[] = {{GrenadeType::Explosive, BattleSoundEventType::ThrowingExplosiveGrenade, 1},
                                         {GrenadeType::Flashbang, BattleSoundEventType::ThrowingFlashbangGrenade, 1},
                                         {GrenadeType::Smoke, BattleSoundEventType::ThrowingSmokeGrenade, 1},
                                         {GrenadeType::Fire, BattleSoundEventType::ThrowingFireGrenade, 0.65f},
                                         {GrenadeType::Toxic, BattleSoundEventType::ThrowingToxicGrenade, 1}};

// Server and client number the grenade slots differently. An index that came from the server has
// to be converted here before it is used on GrenadesCtrl or passed to OnThrowGrenadeResponse,
// which gets the client slot.
GrenadeSlotNumber ClientSlot(std::uint8_t serverIndex) {
  return BaseGrenadesBattleUnitController::ConvertGrenadeIndexFromServerToClientSlot(serverIndex);
}

// Expects the server's index and converts it itself, so a client slot passed in would be converted
// twice. The result can be null, and callers have to allow for that.
std::shared_ptr<BattleGrenade> GrenadeOf(const Battle::IBattlePlayer& player, std::uint8_t serverIndex) {
  return (*player.GrenadesCtrl())[ClientSlot(serverIndex)];
}

}  // namespace

// ---- boosters

void BattleManager::ActivateBooster(std::int16_t boosterID, std::int16_t boosterUsedCount) {
  const engine::Ref<BoosterController> boosters = _localPlayer->BoosterController();
  // Selection comes first because the event below reports CurrentBooster. An unknown id ends the
  // call before anything is launched, sounded or reported.
  if (!boosters->SelectBooster(boosterID)) {
    Log::Error(
        Format("[BattleManager.ActivateBooster] Can't find booster with id {0} for local player. boosterUsedCount={1}",
               boosterID, boosterUsedCount));
    return;
  }
  _localPlayer->LaunchBooster();
  SoundManager::Instance().PlayEventFromConfig(_localPlayer->SpeakerAudioSource(), BattleSoundEventType::UseSyringe);
  OnPlayerUsedBooster(_localPlayer, boosters->CurrentBooster(), boosterUsedCount);
}

bool BattleManager::ActivateBoosterForThirdLook(std::uint8_t actorID) {
  const ThirdLookRef player = FindThirdLookPlayer(actorID);
  if (!player) {
    Log::Error(Format("[BattleManager.ActivateBoosterForThirdLook] Unknown player actorID:{0}", actorID));
    return false;
  }
  player->LaunchBooster();
  // The message names no booster, so the one that is current for this player is reported. The used
  // count is left empty, as it arrives for the local player alone.
  OnPlayerUsedBooster(player, player->BoosterController()->CurrentBooster(), {});
  return true;
}

// ---- grenades

void BattleManager::LaunchGrenadeBattleUnit(bool success, std::uint8_t grenadeSlotIndex) {
  const std::shared_ptr<BattleGrenade> grenade = GrenadeOf(*_localPlayer, grenadeSlotIndex);
  if (grenade == nullptr) {
    Log::Error(Format("[BattleManager.LaunchGrenadeByFirstPerson] Can't find grenade in slot {0} for local player!",
                      ClientSlot(grenadeSlotIndex)));
  } else if (!success) {
    // A refused launch puts the grenade back without sound or event.
    grenade->ResetGrenade();
  } else {
    _localPlayer->LaunchGrenade(grenade);
    PlayLaunchGrenadeSoundEffect(_localPlayer, *grenade);
    OnLaunchGrenadeResponse(*grenade);
  }
}

void BattleManager::ThrowGrenadeBattleUnit(bool success, std::uint8_t grenadeSlotIndex, std::int16_t grenadeUsedCount) {
  const std::shared_ptr<BattleGrenade> grenade = GrenadeOf(*_localPlayer, grenadeSlotIndex);
  if (grenade == nullptr) {
    Log::Error(
        Format("[BattleManager.ThrowGrenadeByFirstPerson] Grenade is null. grenadeSlotIndex={0}, grenadeUsedCount={1}",
               grenadeSlotIndex, grenadeUsedCount));
  } else if (!success) {
    grenade->ResetGrenade();
  } else {
    // The launch sound belongs to the earlier step, so the throw just tells the grenade and then
    // reports slot, grenade id and used count to the listeners.
    grenade->OnThrown();
    OnThrowGrenadeResponse(ClientSlot(grenadeSlotIndex), grenade->GrenadeID(), grenadeUsedCount);
  }
}

void BattleManager::LaunchGrenadeBattleUnitByThirdPerson(std::uint8_t actorID, std::uint8_t grenadeSlotIndex) {
  const ThirdLookRef player = FindThirdLookPlayer(actorID);
  if (!player) {
    return;
  }
  const std::shared_ptr<BattleGrenade> grenade = GrenadeOf(*player, grenadeSlotIndex);
  // The launch is passed on even when no grenade was found, so LaunchGrenade has to accept null
  // here. The sound does need the grenade, because its type picks the row in LAUNCH_SOUNDS.
  player->LaunchGrenade(grenade);
  if (grenade != nullptr) {
    PlayLaunchGrenadeSoundEffect(player, *grenade);
  }
}

void BattleManager::PlayLaunchGrenadeSoundEffect(const BattlePlayerRef& player, const BattleGrenade& grenade) const {
  // The launch of an enemy is kept silent, while the local player hears his own and those of
  // players who are not his enemies. The first test spares the local player from being compared
  // with himself.
  if (!player->IsLocalPlayer() && _gameMode->ArePlayersEnemies(player, _localPlayer)) {
    return;
  }
  // The search compares the Type field of the rows, and reaching the end means that this type has
  // no sound. A Fire grenade, for example, stops at the fourth row and plays at volume 0.65.
  const auto* sound = std::ranges::find(LAUNCH_SOUNDS, grenade.GType(), &LaunchSound::Type);
  if (sound != std::end(LAUNCH_SOUNDS)) {
    SoundManager::Instance().PlayEventFromConfig(player->SpeakerAudioSource(), sound->Sound, AudioPlayMode::Play,
                                                 sound->Volume);
  }
}

// ---- killstreaks

void BattleManager::LaunchKillstreak(std::uint8_t ksIndex) {
  _killstreakMngr->Launch(ksIndex);
}

void BattleManager::ActivateKillstreak(std::uint8_t ksIndex, std::optional<int> timeOfFinishingMSec,
                                       const std::optional<engine::Bytes>& rewards) {
  _killstreakMngr->Activate(ksIndex, timeOfFinishingMSec);
  // The rewards may be absent, in which case AddGotRewardArray adds nothing.
  AddGotRewardArray(_localPlayer, rewards);
}

void BattleManager::CancelKillstreakLaunches() {
  _killstreakMngr->CancelLaunches(_localPlayer);
}

void BattleManager::FinishKillstreak(KillStreakType ksType) {
  _killstreakMngr->Finish(ksType);
}

void BattleManager::LaunchKillstreakByThirdPerson(std::uint8_t actorID, std::uint8_t ksIndex) {
  // An unknown actor is skipped without a log entry, as in the two methods below.
  if (const ThirdLookRef player = FindThirdLookPlayer(actorID)) {
    _killstreakMngr->LaunchForThirdPerson(player, ksIndex);
  }
}

void BattleManager::ActivateKillstreakByThirdPerson(std::uint8_t actorID, std::uint8_t ksIndex,
                                                    std::optional<int> timeOfFinishingMSec) {
  if (const ThirdLookRef player = FindThirdLookPlayer(actorID)) {
    _killstreakMngr->ActivateForThirdPerson(player, ksIndex, timeOfFinishingMSec);
  }
}

void BattleManager::FinishKillstreakByThirdPerson(std::uint8_t actorID, KillStreakType ksType) {
  if (const ThirdLookRef player = FindThirdLookPlayer(actorID)) {
    _killstreakMngr->FinishForThirdPerson(player, ksType);
  }
}
