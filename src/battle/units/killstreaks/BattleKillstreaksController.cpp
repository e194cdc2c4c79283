/*
 * Keeps one player's killstreaks and the score that pays for them, and takes a killstreak through
 * launch, activation and finish. The kit table fills the slots with objects from a cache by type,
 * so an object outlives a change of kit. Launch spends the score and puts the object in the
 * launching list, Activate moves it to the active map, and Finish takes it out of there. The last
 * launched killstreak tells whether the owner's hands are busy. InitUserKillstreaksData has to
 * come before the launches and look-ups that log, since it sets the owner whose ID they print.
 */
#include "battle/units/killstreaks/BattleKillstreaksController.h"

#include <algorithm>
#include <map>
#include <set>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/presentation/item_views/BaseItemViewController.h"
#include "battle/units/killstreaks/BattleKillstreaksFactory.h"
#include "battle/units/killstreaks/TimedKillstreaks.h"
#include "data/config/BattleRewardsConfig.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "foundation/PoolWrapper.h"
#include "network/realtime/battle/CombatEvents.h"
#include "network/realtime/battle/Keys.h"

using engine::Log;

namespace Battle::Killstreaks {

namespace {

// Gives null for a missing key, so callers test the result and don't need a separate look-up
// first.
template <class Key>
KillstreakRef Find(const engine::OrderedMap<Key, KillstreakRef>& killstreaks, Key key) {
  return killstreaks.contains(key) ? killstreaks.at(key) : nullptr;
}

// None when it is absent or of another type.
template <class T>
std::optional<T> Read(const engine::Parameters& data, engine::ByteKey key) {
  // Look gives a pointer, so a missing key and a value of the wrong type both end as none, with no
  // exception for the caller to handle.
  const engine::Value* value = data.Look(key);
  return value != nullptr && value->Is<T>() ? std::optional(value->Get<T>()) : std::nullopt;
}

}  // namespace

// The three references are bundled once, because Create hands them on to the factory for the
// killstreaks that are weapons.
BattleKillstreaksController::BattleKillstreaksController(IBattlePlayersList& playersCtrl,
                                                         IPlayersRelationshipsController& playersRelationshipsCtrl,
                                                         IBattlePlayersLayersManager& battlePlayerLayersMngr)
    : _services{playersCtrl, playersRelationshipsCtrl, battlePlayerLayersMngr} {}

// ---- the kit

void BattleKillstreaksController::InitUserKillstreaksData(const std::optional<engine::Parameters>& data,
                                                          const engine::Ref<IBattlePlayer>& owner) {
  // The tablets go back first: AddToPool finds them through the old kit, and after the clear below
  // it would no longer reach them.
  AddToPool();
  _owner = owner;
  _curKitKillstreaks.clear();
  if (!data) {
    return;
  }
  for (const auto& [slot, value] : *data) {
    // A slot whose value isn't a table is read as an empty one. Its type then becomes 0, and if
    // nothing can be created the slot is left out of the kit.
    const engine::Parameters table = Read<engine::Parameters>(*data, slot).value_or(engine::Parameters());
    const auto type = static_cast<KillStreakType>(Read<std::uint8_t>(table, KillstrikeDataKey::Type).value_or(0));
    // A cached type is reused as it is, and the new table isn't applied to it. Two slots with the
    // same type therefore share one object.
    if (const KillstreakRef killstreak = _cache.contains(type) ? _cache.at(type) : Create(table)) {
      _curKitKillstreaks[slot] = killstreak;
    }
  }
}

// Files the new killstreak in the cache under its own type, so that a later kit or
// SetupActivatedKillstreak finds the same object. A failed creation leaves the cache as it was.
KillstreakRef BattleKillstreaksController::Create(const engine::Parameters& data) {
  const KillstreakRef killstreak =
      BattleKillstreaksFactory::CreateKillStreak(data, _owner, _copterWaypoints, _services);
  if (killstreak) {
    _cache[killstreak->Type()] = killstreak;
  }
  return killstreak;
}

// The paths may come after the kit.
void BattleKillstreaksController::InitHelicopterWaypoints(const engine::Ref<Spline>& copterWaypoints) {
  _copterWaypoints = copterWaypoints;
  // Killstreaks created later get the paths from _copterWaypoints through Create; one that is
  // already in the cache has to be told here. The cast gives null when there is no helicopter yet.
  if (const auto helicopter =
          std::dynamic_pointer_cast<BattleKillstreakHelicopter>(Find(_cache, KillStreakType::HelicopterTurret))) {
    helicopter->SetWaypoints(copterWaypoints);
  }
}

void BattleKillstreaksController::ResetController() {
  // Has to run before the kit is cleared, or the views would not be found and returned. The score
  // reset below raises its event while the collections are still filled.
  AddToPool();
  ResetKillstreakScores();
  _copterWaypoints = nullptr;
  _cache.clear();
  _activeKillstreaks.clear();
  _curKitKillstreaks.clear();
  _killstreaksInLaunching.clear();
  _lastLaunchedKillstreak = nullptr;
}

// Puts the separator before each name but the first, so an empty kit gives an empty text and one
// killstreak gives its bare name.
std::string BattleKillstreaksController::KitTypesText(const char* separator) const {
  std::string text;
  for (const auto& [slot, killstreak] : _curKitKillstreaks) {
    text += (text.empty() ? "" : separator) + NameOf(killstreak->Type());
  }
  return text;
}

std::string BattleKillstreaksController::ToText() const {
  return Format(
      "[BattleKillstreaksController] U_ID={0}, A_ID={1}, KillstreakScores={2}, CurKillstreaks={3}, "
      "LastLaunchedKillstreak={4}.",
      _owner->UserID(), _owner->ActorID(), _killstreakScores, KitTypesText(","), _lastLaunchedKillstreak);
}

// ---- the score

void BattleKillstreaksController::SetKillstreakScores(int scores) {
  // The field changes before the event is raised, so a handler that reads KillstreakScores() sees
  // the new value. The event comes even when the two values are equal.
  const std::int16_t before = std::exchange(_killstreakScores, static_cast<std::int16_t>(scores));
  OnKillstreakScoreHasBeenChangedEvent(_killstreakScores, before);
}

void BattleKillstreaksController::AddRewardKillstreakScore(const GameLogic::Reward::RewardData& reward) {
  // The reward is turned into a whole number first, and then takes the same path as the score that
  // grows with time, event included.
  IncreaseKillstreakScoreByTime(static_cast<std::int16_t>(engine::ToInt(reward.Killstreak)));
}

void BattleKillstreaksController::DEBUG_AddKillstreakScore(
    const Vexil::Network::Nexar::Battle::Event::DebugEvent& event) {
  using Key = Vexil::Network::Nexar::Battle::Keys::AddedKillstreakScoresForAll;
  if (event.Type != decltype(event.Type)::AddedKillstreakScoresForAll) {
    Log::Error(Format("[DEBUG_AddKillstreakScore] Wrong debug event type={0}!", static_cast<int>(event.Type)));
  } else if (const auto score = event.Data ? Read<std::int16_t>(*event.Data, Key::ScoresToAdd) : std::nullopt) {
    IncreaseKillstreakScoreByTime(*score);
  } else {
    // Also reached when the event carries no data, or when the value under the key isn't a 16-bit
    // integer.
    Log::Error("[DEBUG_AddKillstreakScore] Data dict has no key '0'!");
  }
}

// Divides the score by the cost: 150 points against a cost of 200 give 0.75. A null killstreak
// gives 0 and is logged as information, not as an error.
float BattleKillstreaksController::GetKillstreakScoreProgress(const KillstreakRef& killstreak) const {
  if (!killstreak) {
    Log::Info("[GetKillstreakScoreProgress] Argument is null (BattleKillStreak killStreak)!");
    return 0;
  }
  return engine::Div<float>(_killstreakScores, killstreak->Cost(), 1);
}

// ---- look-ups

KillstreakRef BattleKillstreaksController::GetKillstreak(int slot) const {
  return Find(_curKitKillstreaks, slot);
}

KillstreakRef BattleKillstreaksController::GetKillstreak(KillStreakType type) const {
  // A type outside the kit becomes slot -1. Slots come from byte keys, so the look-up finds
  // nothing there and gives null.
  return GetKillstreak(SlotOf(type));
}

// Walks the kit in order, so the first slot wins when two hold the same type. It doesn't log,
// which lets GetKillstreak(type) use it for plain questions.
int BattleKillstreaksController::SlotOf(KillStreakType type) const {
  for (const auto& [slot, killstreak] : _curKitKillstreaks) {
    if (killstreak->Type() == type) {
      return slot;
    }
  }
  return -1;
}

int BattleKillstreaksController::GetKillstreakSlot(KillStreakType type) const {
  const int slot = SlotOf(type);
  if (slot < 0) {
    Log::Error(
        Format("[BattleKillstreaksController.GetKillstreakSlot] Can't find {0} for UserID {1}. CurrentKillstreaks={2}",
               type, _owner->UserID(), KitTypesText(":")));
  }
  return slot;
}

std::shared_ptr<BattleKillstreakWeaponBase> BattleKillstreaksController::GetWeaponKillstreak(
    KillStreakType type, bool tryGetFromActivated) const {
  // The cast also gives null for a killstreak that is there but isn't a weapon, so null doesn't
  // prove that the type is missing.
  return std::dynamic_pointer_cast<BattleKillstreakWeaponBase>(tryGetFromActivated ? Find(_activeKillstreaks, type)
                                                                                   : GetKillstreak(type));
}

// Gives a copy, so the caller may finish killstreaks while walking the result, though Finish
// erases them from the map.
std::vector<KillstreakRef> BattleKillstreaksController::GetActiveKillstreaks() const {
  std::vector<KillstreakRef> active;
  for (const auto& [type, killstreak] : _activeKillstreaks) {
    active.push_back(killstreak);
  }
  return active;
}

bool BattleKillstreaksController::IsBusyByKillstreak() const {
  // Looks at the last launched killstreak alone; others that still run don't make the owner busy.
  return _lastLaunchedKillstreak && _lastLaunchedKillstreak->IsOwnerBusy();
}

bool BattleKillstreaksController::IsLastLaunchedAWeapon() const {
  return dynamic_cast<const BattleKillstreakWeaponBase*>(_lastLaunchedKillstreak.get()) != nullptr;
}

// Shared by the checks and steps that take a slot. The operation goes into the log, to tell which
// of them met the empty slot.
KillstreakRef BattleKillstreaksController::KillstreakInSlot(std::uint8_t slot, const char* operation) const {
  const KillstreakRef killstreak = GetKillstreak(slot);
  if (!killstreak) {
    Log::Error(Format("[BattleKillstreaksController.{0}] Have no killstreak in slot! OwnerUserID={1}, ksSlotIndex={2}!",
                      operation, _owner->UserID(), slot));
  }
  return killstreak;
}

bool BattleKillstreaksController::IsOwnerAlive(const char* operation) const {
  if (_owner->IsDead()) {
    Log::Error(Format("[BattleKillstreaksController.{0}] User is dead! OwnerUserID={1}!", operation, _owner->UserID()));
  }
  return !_owner->IsDead();
}

// ---- the cycle

bool BattleKillstreaksController::CanUseTogetherWith(KillStreakType running, KillStreakType next) {
  using enum KillStreakType;
  // What can't be launched while one of these runs. While any other runs, nothing can.
  static const std::map<KillStreakType, std::set<KillStreakType>> BARRED = {
      {Radar, {Radar, RCBombCar}},
      {AntiRadar, {AntiRadar, RCBombCar}},
      {Turret, {Turret}},
      {RCBombCar, {}},
      {HelicopterTurret, {RCBombCar, HelicopterTurret}}};
  // The order of the pair matters: RCBombCar is refused while Radar runs, yet Radar is allowed
  // while RCBombCar runs. A running type without a row, such as Shield, refuses everything, and so
  // does None as the next type.
  const auto barred = BARRED.find(running);
  return next != None && barred != BARRED.end() && !barred->second.contains(next);
}

// Needs a killstreak that isn't null. A score equal to the cost is enough: 200 points pay for a
// cost of 200.
bool BattleKillstreaksController::CanLaunch(const KillstreakRef& killstreak) const {
  return _killstreakScores >= killstreak->Cost() && !IsBusyByKillstreak() && killstreak->CanLaunch();
}

bool BattleKillstreaksController::CanLaunch(std::uint8_t slot) const {
  const KillstreakRef killstreak = IsOwnerAlive("CanLaunch") ? KillstreakInSlot(slot, "CanLaunch") : nullptr;
  // Reads the killstreak without a test, so the null check has to stand first in the return below.
  // With nothing running, all_of is true and the decision falls to the other overload.
  const auto allows = [&](const auto& running) { return CanUseTogetherWith(running.first, killstreak->Type()); };
  return killstreak && std::ranges::all_of(_activeKillstreaks, allows) && CanLaunch(killstreak);
}

// Asks about score, busy hands and the killstreak's own state, but not about the owner's life or
// what else runs. CanLaunch(slot) can therefore still refuse after a true answer here.
bool BattleKillstreaksController::CanLaunchAnyKillstreak() const {
  return std::ranges::any_of(_curKitKillstreaks, [this](const auto& held) { return CanLaunch(held.second); });
}

KillstreakRef BattleKillstreaksController::Launch(std::uint8_t slot, KillstreakLaunching onLaunchedHandler) {
  const KillstreakRef killstreak = KillstreakInSlot(slot, "Launch");
  if (killstreak) {
    // The records are made before the killstreak itself is launched, because its handler may
    // report failure during that call. CancelLaunch then has to find it in the launching list, or
    // the launch would stay open.
    _lastLaunchedKillstreak = killstreak;
    SetKillstreakScores(_killstreakScores - killstreak->Cost());
    _killstreaksInLaunching.push_back(killstreak);
    killstreak->Launch(std::move(onLaunchedHandler));
  }
  return killstreak;
}

bool BattleKillstreaksController::CancelLaunch(const KillstreakRef& killstreak) {
  // Being in the list is what makes a launch cancellable, so a second cancel, or a null argument,
  // ends here with false. The score that Launch spent isn't given back here.
  if (std::erase(_killstreaksInLaunching, killstreak) == 0) {
    return false;
  }
  // A later killstreak may have taken this place already, and it must keep it.
  if (_lastLaunchedKillstreak == killstreak) {
    _lastLaunchedKillstreak = nullptr;
  }
  killstreak->CancelLaunch();
  return true;
}

bool BattleKillstreaksController::CanActivate(std::uint8_t slot) const {
  const KillstreakRef killstreak = IsOwnerAlive("CanActivate") ? KillstreakInSlot(slot, "CanActivate") : nullptr;
  return killstreak && killstreak->CanActivate();
}

KillstreakRef BattleKillstreaksController::Activate(std::uint8_t slot, std::optional<int> timeOfFinishingMSec) {
  const KillstreakRef killstreak = KillstreakInSlot(slot, "Activate");
  if (!killstreak) {
    return nullptr;
  }
  // The steps below run even if the killstreak isn't in the launching list. That is logged, but
  // the activation stands, as for one launched before this client joined.
  killstreak->Activate(timeOfFinishingMSec);
  _activeKillstreaks[killstreak->Type()] = killstreak;
  _lastLaunchedKillstreak = killstreak;
  if (std::erase(_killstreaksInLaunching, killstreak) == 0) {
    Log::Error(Format("[BattleKillstreaksController.Activate] Can't remove killstreak from launching list! ks={0}",
                      killstreak));
  }
  return killstreak;
}

KillstreakRef BattleKillstreaksController::SetupActivatedKillstreak(KillStreakType type,
                                                                    const engine::Parameters& data) {
  // Searches the cache and not the kit, so a killstreak can be set up before a kit holds it. One
  // created here goes into the cache, and a later kit picks up the same object.
  KillstreakRef killstreak = Find(_cache, type);
  if (!killstreak) {
    killstreak = Create(data);
    if (!killstreak) {
      return nullptr;
    }
    Log::Info(
        Format("[BattleKillstreaksController.SetActivatedKillstreakData] Have no killstreak in cache! OwnerUserID={0}, "
               "ksType={1}!",
               _owner->UserID(), type));
  }
  // Stays empty when the table has no finishing time, and is passed on that way.
  const std::optional<int> finish = Read<int>(data, NetworkKillstrikeKey::TimeOfFinishingMSec);
  const std::int64_t now = BattleServerTimeManager::ServerTimestamp();
  // The seconds serve the log alone: a finish of 65000 at a server time of 60000 is shown as 5.
  // They turn negative when the time has already passed.
  Log::Info(Format(
      "[BattleKillstreaksManager.SetActivatedKillstreaksData] Set active status for userID {0} and ks {1}. "
      "TimeOfFinishing={2}, SecToFinish={3}",
      _owner->UserID(), type, finish, finish ? engine::TextOf(static_cast<float>(*finish - now) * 0.001f) : "null"));
  killstreak->Activate(finish);
  _activeKillstreaks[killstreak->Type()] = killstreak;
  return killstreak;
}

// Takes the killstreak from the kit by its slot, while the overload by type looks among the active
// ones. Both leave the last word to the killstreak.
bool BattleKillstreaksController::CanFinish(std::uint8_t slot) const {
  const KillstreakRef killstreak = KillstreakInSlot(slot, "CanFinish(byte)");
  return killstreak && killstreak->CanFinish();
}

bool BattleKillstreaksController::CanFinish(KillStreakType type) const {
  const KillstreakRef killstreak = Find(_activeKillstreaks, type);
  if (!killstreak) {
    Log::Error(Format(
        "[BattleKillstreaksController.CanFinish(KillStreakType)] Have no killstreak with this type! OwnerUserID={0}, "
        "ksType={1}!",
        _owner->UserID(), type));
  }
  return killstreak && killstreak->CanFinish();
}

KillstreakRef BattleKillstreaksController::Finish(KillStreakType type) {
  const KillstreakRef killstreak = Find(_activeKillstreaks, type);
  if (!killstreak) {
    Log::Error(Format("[BattleKillstreaksController.Finish] Have no killstreak to finish! OwnerUserID={0}, ksType={1}!",
                      _owner->UserID(), type));
    return nullptr;
  }
  // Taken out before its own Finish runs, so it is no longer listed as active during that call. A
  // second Finish for the type finds nothing and gives null.
  _activeKillstreaks.erase(type);
  killstreak->Finish();
  if (_lastLaunchedKillstreak == killstreak) {  // his hands may be busy with another
    _lastLaunchedKillstreak = nullptr;
  }
  return killstreak;
}

void BattleKillstreaksController::Update() {
  // Walks the map itself, so a killstreak's Update must not lead to Activate or Finish on this
  // controller, which would change the map during the walk.
  for (const auto& [type, killstreak] : _activeKillstreaks) {
    killstreak->Update();
  }
}

void BattleKillstreaksController::ProcessOwnerDeath() {
  _lastLaunchedKillstreak = nullptr;
  // Launches are dropped here without CancelLaunch. Whoever counts them has to read the list
  // before this call, as the manager does for its limiter.
  _killstreaksInLaunching.clear();
  for (const auto& [slot, killstreak] : _curKitKillstreaks) {
    // A subclass can spare some killstreaks from the reset. The active map isn't touched, so what
    // runs stays listed until it is finished.
    if (!SurvivesOwnerDeath(*killstreak)) {
      killstreak->ResetForReusing();
    }
  }
  AddToPool();
}

// ---- the tablets

std::string BattleKillstreaksController::GetModelName(KillStreakType type) {
  // Relies on the order of the enum: a new type placed between Radar and HelicopterTurret would
  // count as a tablet too.
  return type >= KillStreakType::Radar && type <= KillStreakType::HelicopterTurret ? "Tablet" : "";
}

void BattleKillstreaksController::InitKillstreakViews() {
  for (const auto& [slot, killstreak] : _curKitKillstreaks) {
    // Skips killstreaks that already hold a view and kinds without a model. If LoadView gives
    // none, the view stays empty and the next call tries again.
    if (!killstreak->KillstreakView() && !GetModelName(killstreak->Type()).empty()) {
      killstreak->SetView(LoadView(killstreak->Type()));
    }
  }
}

engine::Ref<BaseItemViewController> BattleKillstreaksController::LaunchKillstreakView(
    const KillstreakRef& killstreak, std::function<void()> onAnimationComplete) const {
  const auto view = killstreak ? killstreak->KillstreakView() : nullptr;
  // Without a view the callback is dropped and never called, so the caller has to look at the
  // result before waiting for the animation.
  if (view) {
    view->Launch(std::move(onAnimationComplete));
  }
  return view;
}

// Walks the kit, hides each view and hands its owner object to the pool under the model name.
// Clearing the view afterwards makes a repeated call harmless and lets InitKillstreakViews load a
// new one.
void BattleKillstreaksController::AddToPool() {
  for (const auto& [slot, killstreak] : _curKitKillstreaks) {
    if (const engine::Ref<BaseItemViewController> view = killstreak->KillstreakView()) {
      view->Hide();
      PoolWrapper::Instance().AddObjectToPool(PoolGroup(), view->Owner(), GetModelName(killstreak->Type()));
      killstreak->SetView(nullptr);
    }
  }
}

}  // namespace Battle::Killstreaks
