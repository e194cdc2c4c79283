/*
 * Listens to one battle and turns its events into actions that quests can compare. Get makes or
 * reuses the observer, and Subscribe attaches the handlers once the battle is ready. The handlers
 * for kills, points, grenades, medals and picked weapons fill in the members of their type; Raise
 * adds the mode and sends the action out. The end of the battle and leaving it have events of
 * their own and don't pass through Raise.
 */
#include "progression/QuestGameEventsObserver.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/weapons/BattleGrenade.h"
#include "engine/core/Object.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/realtime/battle/BattleUnitType.h"
#include "profile/LocalUser.h"

namespace Quests {

REGISTER(QuestGameEventsObserver)

namespace {
engine::Ref<QuestGameEventsObserver> instance;
}

QuestGameEventsObserver& QuestGameEventsObserver::Get(BattleManager& battle) {
  // The same battle gives the same observer, so listeners stay attached. For another battle the
  // old one is destroyed along with its events, and listeners have to attach to the new one.
  if (instance && instance->_battle == &battle) {
    return *instance;
  }
  if (instance) {
    engine::DestroyNow(instance->Owner());
  }
  instance = engine::Object::Create("QuestGameEventsObserver")->Add<QuestGameEventsObserver>();
  // Set before the routine starts, because Subscribe takes an empty _battle for one that is gone
  // and ends.
  instance->_battle = battle;
  instance->StartRoutine(instance->Subscribe());
  return *instance;
}

engine::Routine QuestGameEventsObserver::Subscribe() {
  // A battle may also end before it begins.
  const auto isOver = [this] { return !_battle || _battle->IsInit(); };
  co_await engine::Until(isOver);
  // The wait ends for a ready battle and for a lost one; just the first has a score and a player
  // to listen to.
  if (!_battle) {
    co_return;
  }
  _battle->GameScore()->OnAddFragEvent.Add(this, &QuestGameEventsObserver::OnFrags);
  _battle->GameScore()->OnPlayerGameScoreUpdatedEvent.Add(this, &QuestGameEventsObserver::OnScore);
  _battle->OnGameStateChangedEvent.Add(this, &QuestGameEventsObserver::OnGameState);
  _battle->OnLaunchGrenadeResponse.Add(this, &QuestGameEventsObserver::OnGrenade);
  _battle->OnLocalUserGotMedalReward.Add(this, &QuestGameEventsObserver::OnMedal);
  _battle->LocalPlayer()->OnLaunchGrenade.Add(this, &QuestGameEventsObserver::OnGrenade);
  _battle->LocalPlayer()->OnPickedDroppedWeaponEvent.Add(this, &QuestGameEventsObserver::OnPickedWeapon);
  BattleServerConnectionController::OnBattleLeftByUserEvent.Add(this, &QuestGameEventsObserver::OnLeft);
}

// The action is a copy, so the mode can be filled in here and the handlers needn't know it.
// Accepts tests this mask against the modes of the quest.
void QuestGameEventsObserver::Raise(QuestAction action, int count) const {
  action.GameModeMask = GameModeTypeUtils::ConvertToMask(_battle->RoomSettings()->GameMode());
  OnQuestEvent(action, count);
}

void QuestGameEventsObserver::OnFrags(const std::vector<std::shared_ptr<FragKill>>& frags) {
  for (const std::shared_ptr<FragKill>& frag : frags) {
    // The line that names who helped comes beside a plain one of the same kill.
    if (frag == nullptr || frag->FType() == FragType::Assist || frag->IsSuicide() ||
        frag->KillerUserID() != LocalUser::UserID()) {
      continue;
    }
    const std::uint8_t source = frag->KillerDamageSourceInnerType().value_or(0);
    QuestAction kill;
    // What the source number means depends on the killer type: a weapon type for Weapon, a unit
    // type for BattleUnit. Grenades come either as Grenade_OLD or as a unit, and both become
    // WeaponType::GRENADE, so a quest sees no difference.
    if (frag->KillerType() == KillerType::Weapon) {
      kill.WeaponType = static_cast<WeaponType>(source);
    } else if (frag->KillerType() == KillerType::Grenade_OLD ||
               (frag->KillerType() == KillerType::BattleUnit &&
                static_cast<BattleUnitType>(source) == BattleUnitType::Grenade)) {
      kill.WeaponType = WeaponType::GRENADE;
    } else {
      // Kills by other units or causes count for no quest.
      continue;
    }
    const std::shared_ptr<Map>& map = _battle->RoomSettings()->Map();
    kill.QuestType = QuestType::Kill;
    kill.WeaponID = static_cast<std::int16_t>(frag->KillerDamageSourceInnerID().value_or(0));
    // Without a map the ID is 0: a quest for any map still takes the kill, one for a certain map
    // doesn't.
    kill.MapID = static_cast<std::int16_t>(map != nullptr ? map->MapID() : 0);
    kill.EnemyBodyPart = frag->PlayerHitZone();
    Raise(kill);
  }
}

// The order of the conditions matters. The user is tested first, so the points of others never get
// into _points; the exchange comes before the test of the mode, so the player's points are
// remembered in all modes. If they go from 2 to 3, the first call passes and a second one with 3
// stops.
void QuestGameEventsObserver::OnScore(const std::shared_ptr<ScorePlayer>& player) {
  const GameModeType mode = _battle->RoomSettings()->GameMode();
  const bool hasFlags = mode == GameModeType::CAPTURE_THE_FLAG;
  // The score is also told when something else than the points changed.
  if (player->UserID() != LocalUser::UserID() || player->Points() == std::exchange(_points, player->Points()) ||
      (!hasFlags && mode != GameModeType::CONTROL_POINTS)) {
    return;
  }
  QuestAction action;
  action.QuestType = QuestType::GameAction;
  action.GameActionType = hasFlags ? QuestGameActionType::CatchFlag : QuestGameActionType::ControllPoint;
  // The count is the gain, not the total: 5 points after 2 count as 3.
  Raise(action, player->Points() - player->PrevPointValue());
}

void QuestGameEventsObserver::OnGrenade(const BattleGrenade& grenade) {
  QuestAction action;
  action.QuestType = QuestType::Use;
  action.ItemType = JexItemType::GRENADE;
  action.ItemID = grenade.GrenadeID();
  Raise(action);
}

void QuestGameEventsObserver::OnMedal(GameLogic::Reward::RewardType reward) {
  QuestAction action;
  action.QuestType = QuestType::GameAction;
  action.GameActionType = QuestGameActionType::AchieveBattleMedalReward;
  // Accepts compares this number with the fourth block of the quest's code.
  action.GameActionAdditionalValue = static_cast<std::int16_t>(reward);
  Raise(action);
}

void QuestGameEventsObserver::OnPickedWeapon(const BattleWeapon&) {
  QuestAction action;
  action.QuestType = QuestType::GameAction;
  // The additional value stays 0, as it does in a quest that asks for this action.
  action.GameActionType = QuestGameActionType::PickDroppedWeapon;
  Raise(action);
}

void QuestGameEventsObserver::OnGameState(GameStateType state) {
  GameScore& score = *_battle->GameScore();
  const std::shared_ptr<ScorePlayer> me = score.GetPlayer(LocalUser::UserID());
  // Pause is the state that counts as the end here. A player without a row in the score has no
  // team to judge by, so nothing is told for him.
  if (state != GameStateType::Pause || me == nullptr) {
    return;
  }
  const BaseGameMode& mode = *_battle->GameMode();
  const std::int16_t place = score.GetLocalPlayerPlaceInTeam(me->Team());
  // Without teams just the first place wins. With teams the place doesn't matter: the last player
  // of the winning team has won too.
  const bool isWin = mode.IsAllAgainstAllMode() ? place == 1 : me->Team() == score.GetTeamModeWinnerTeam();
  OnBattleEndEvent(isWin, place, mode.GameModeType());
}

void QuestGameEventsObserver::OnLeft() {
  OnUserLeftBattleEvent();
}

}  // namespace Quests
