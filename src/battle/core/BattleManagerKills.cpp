/*
 * Turns a kill event into its effects: the victim's death, the score, the frag, the local player's
 * rewards and the domination marks. KillPlayer is the entry; it hands the death to KillMe or
 * KillEnemy and, unless the game mode itself did the killing, goes on to KillFrag. There the frag
 * type is read from the killer's reward codes, the marks are updated, the rewards are given out
 * and the frag is stored in _gameScore. Rewards from other sources enter at AddGotRewardArray too.
 */
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/HUDManager.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/units/killstreaks/BattleKillstreaksManager.h"
#include "data/config/BattleServerConfigsController.h"
#include "foundation/SoundManager.h"

using GameLogic::Config::BattleServerConfigsController;
using GameLogic::Reward::RewardData;
using GameLogic::Reward::RewardType;

namespace {

// A kill without a hit zone is treated as zone 0.
PlayerHitZone HitZoneOf(const BattleManager::KillPlayerEvent& kill) {
  return static_cast<PlayerHitZone>(kill.HitZone.value_or(0));
}

// The range test relies on the enumerators from KillX2Cabine to KillX25MoreCabine standing in one
// unbroken run. Whatever is inserted between them will count as a headshot, and one added outside
// has to be named here, as KillCabine is.
bool IsHeadshot(RewardType type) {
  return type == RewardType::KillCabine || (type >= RewardType::KillX2Cabine && type <= RewardType::KillX25MoreCabine);
}

}  // namespace

void BattleManager::KillPlayer(const KillPlayerEvent& kill) {
  const BattlePlayerRef victim = GetPlayer(static_cast<std::uint8_t>(kill.TargetID.value_or(0)));
  if (!victim) {
    return;
  }
  // A grenade can outlast the stay of its thrower.
  const BattlePlayerRef killer = GetPlayer(kill.ActorNr);
  // The body is dealt with before the score, and OnPlayerKilled comes last, so its listeners find
  // the score, the spectated players and the targets already updated.
  if (victim->IsLocalPlayer()) {
    KillMe(false, killer, kill.KillerType, kill.CharacterThrowingDir, HitZoneOf(kill));
  } else {
    KillEnemy(false, victim, killer, kill.KillerType, kill.CharacterThrowingDir, HitZoneOf(kill));
  }
  // A kill by the game mode leaves deaths, frags and rewards alone. For other kills the death is
  // counted even if the killer is gone, but a frag needs both players.
  if (kill.KillerType != KillerType::GameMode) {
    if (victim->IsLocalPlayer()) {
      SoundManager::Instance().PlayEventFromConfig(victim->Audio(), BattleSoundEventType::FirstLookDeath);
    }
    _gameScore->OnPlayerKilled(victim->UserID());
    if (killer) {
      KillFrag(killer, victim, kill);
    }
  }
  UpdateSpectatedPlayers();
  UpdateTargets();
  OnPlayerKilled(killer, victim, kill.KillerType, kill.KillerDamageSourceInnerType);
}

void BattleManager::KillEnemy(bool endGame, const BattlePlayerRef& player, const BattlePlayerRef&,
                              KillerType killerType, const std::optional<engine::Vec3>& shotImpulse,
                              PlayerHitZone hitZone) {
  if (endGame) {
    player->Hide();
    return;
  }
  // He forgets what he was launching when he dies, so the count is mended before.
  _killstreakMngr->ProcessPlayersDeath(player);
  if (killerType == KillerType::GameMode) {
    player->InstantKill();
    return;
  }
  // Without an impulse the body gets a zero vector.
  player->Kill(false, shotImpulse.value_or(engine::Vec3()), hitZone);
  SoundManager::Instance().PlayEventFromConfig(player->Audio(), BattleSoundEventType::ThirdLookDeath);
}

void BattleManager::KillMe(bool endGame, const BattlePlayerRef&, KillerType killerType,
                           const std::optional<engine::Vec3>& shotImpulse, PlayerHitZone hitZone) {
  if (endGame) {
    _localPlayer->Hide();
    return;
  }
  if (killerType == KillerType::GameMode) {
    _killstreakMngr->ProcessPlayersDeath(_localPlayer);
    _localPlayer->InstantKill();
    return;
  }
  // What his own source is playing is cut off before he dies; the death sound that follows goes to
  // the camera's source instead.
  SoundManager::Instance().StopCurrentSound(_localPlayer->Audio(), true);
  _localPlayer->Kill(false, shotImpulse.value_or(engine::Vec3()), hitZone);
  SoundManager::Instance().PlayEventFromConfig(AreaSource(), BattleSoundEventType::FirstLookDeath);
  _killstreakMngr->ProcessPlayersDeath(_localPlayer);
}

// ---- frags

FragType BattleManager::DefineFragType(const std::optional<engine::Bytes>& killTypes) {
  // The last matching code wins: KillDomination followed by KillRevenge gives Revenge. No codes,
  // or none of these two, gives None.
  FragType type = FragType::None;
  for (const std::uint8_t code : killTypes.value_or(engine::Bytes())) {
    if (static_cast<RewardType>(code) == RewardType::KillDomination) {
      type = FragType::Domination;
    } else if (static_cast<RewardType>(code) == RewardType::KillRevenge) {
      type = FragType::Revenge;
    }
  }
  return type;
}

std::shared_ptr<FragKill> BattleManager::KillFrag(const BattlePlayerRef& killer, const BattlePlayerRef& victim,
                                                  const KillPlayerEvent& kill) {
  const FragType type = DefineFragType(kill.KillType);
  KillGameScore(killer, victim, type);
  const FragKill::Blow blow{.KillerType = kill.KillerType,
                            .SourceType = kill.KillerDamageSourceInnerType,
                            .SourceID = kill.KillerDamageSourceDataBaseID,
                            .HitZone = HitZoneOf(kill),
                            .KillerHealth = kill.KillerHealth.value_or(0),
                            .KillerEnergy = kill.KillerEnergy.value_or(0),
                            .KillerLvl = kill.PlayerLevel.value_or(0)};
  const auto frag =
      std::make_shared<FragKill>(IdentityOf(*killer), IdentityOf(*victim), blow, type, _localPlayer->UserID());

  const BattlePlayerRef assistant =
      kill.AssistActorID ? GetPlayer(static_cast<std::uint8_t>(*kill.AssistActorID)) : nullptr;
  const bool assistantIsLocal = assistant && assistant->IsLocalPlayer();
  AddGotRewardArray(_localPlayer, RewardsOfLocalUser(*frag, kill, assistantIsLocal));
  // On a domination or revenge frag the assistant is left out, unless he is the local player. So a
  // Revenge kill assisted by somebody else is stored without an assistant, while a plain kill
  // names him.
  if (assistant && (type == FragType::None || assistantIsLocal)) {
    PlayerIdentity identity = IdentityOf(*assistant);
    // The team shown for him is the one the score holds, which replaces the one from his identity.
    identity.Team = _gameScore->GetPlayerTeam(identity.UserID);
    frag->SetAssistant(identity);
  }
  _gameScore->AddFrag(frag);
  return frag;
}

std::optional<engine::Bytes> BattleManager::RewardsOfLocalUser(const FragKill& frag, const KillPlayerEvent& kill,
                                                               bool assistantIsLocal) {
  // Being killed is tested first, so a local player who killed himself gets the codes of DeadType
  // and not those of KillType. If he had no part in the kill, the result is empty and nothing is
  // added.
  if (frag.IsKilledALocalPlayer()) {
    return kill.DeadType;
  }
  if (frag.IsKillerALocalPlayer()) {
    return kill.KillType;
  }
  return assistantIsLocal ? kill.AssistType : std::nullopt;
}

void BattleManager::KillGameScore(const BattlePlayerRef& killer, const BattlePlayerRef& victim, FragType fragType) {
  // The marks describe the relation between the local player and one opponent, so a kill between
  // two others, or of himself, changes nothing.
  if (killer->IsLocalPlayer() == victim->IsLocalPlayer()) {
    return;
  }
  const bool hasLost = victim->IsLocalPlayer();
  const BattlePlayerRef& opponent = hasLost ? killer : victim;
  const ::GameScore::Entry entry = _gameScore->GetPlayer(opponent->UserID());
  // He dominates from such a kill of his until the revenge.
  if (fragType == (hasLost ? FragType::Domination : FragType::Revenge)) {
    opponent->SetIsDominator(hasLost);
    if (entry != nullptr) {
      entry->SetNemesis(hasLost);
    }
  }
  // He is dominated until any kill of his.
  if (entry != nullptr && (hasLost || fragType == FragType::Domination)) {
    entry->SetVictim(!hasLost);
  }
}

// ---- rewards

void BattleManager::AddGotRewardArray(const BattlePlayerRef& player, const std::optional<engine::Bytes>& rewards) {
  for (const std::uint8_t code : rewards.value_or(engine::Bytes())) {
    AddGotReward(player, static_cast<RewardType>(code));
  }
}

// The player passed in matters just for the headshot sound. The list, the killstreak score, the
// HUD and the medal event are those of the local user, whoever is passed.
void BattleManager::AddGotReward(const BattlePlayerRef& player, RewardType rewardType) {
  if (player->IsLocalPlayer() && IsHeadshot(rewardType)) {
    SoundManager::Instance().PlayEventFromConfig(_localPlayer->SpeakerAudioSource(), BattleSoundEventType::Headshot);
  }
  // Recorded before the config is consulted, so rewards that are unknown or disabled there are in
  // the list as well. They add no killstreak score and are not shown.
  _allReceivedRewards.push_back(rewardType);
  const RewardData* reward = BattleServerConfigsController::RewardsConfig().GetReward(rewardType);
  if (reward != nullptr && reward->Enable()) {
    _localPlayer->BattleKillstreakCtrl()->AddRewardKillstreakScore(*reward);
    // The score above is added even while the HUD is not ready; then just the display is skipped.
    if (const auto ui = GameUI::Battle::BattleUIManager::Instance(); ui && ui->IsReady()) {
      ui->HUD()->SetKillReward(rewardType);
    }
  }
  OnLocalUserGotMedalReward(rewardType);
}

std::vector<RewardData> BattleManager::ParseToRewards(const std::optional<engine::Bytes>& killTypes) {
  std::vector<RewardData> rewards;
  for (const std::uint8_t code : killTypes.value_or(engine::Bytes())) {
    // Codes that the config does not know are skipped, so the result can be shorter than the
    // input. Disabled rewards stay in, unlike in AddGotReward, which tests Enable.
    if (const RewardData* reward =
            BattleServerConfigsController::RewardsConfig().GetReward(static_cast<RewardType>(code))) {
      rewards.push_back(*reward);
    }
  }
  return rewards;
}

void BattleManager::ProcessIncreaseKillstreakScoresByTimeEvent(std::int16_t scoresToAdd) {
  _localPlayer->BattleKillstreakCtrl()->IncreaseKillstreakScoreByTime(scoresToAdd);
}
