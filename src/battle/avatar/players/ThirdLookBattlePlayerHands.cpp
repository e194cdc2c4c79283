/*
 * Shows what a player seen from outside holds, by pairing the models of weapons, knife, bomb and
 * other items with the animation of his arms. Switching, the knife, boosters, the tablet and
 * planting share one pattern: the weapon animator first lowers what is held, and its callback then
 * brings out the next thing. Much can change before such a callback runs, so those for switching,
 * knife and bomb look up the current state again. Which weapon is current is kept in _weaponCtrl,
 * and a switch changes it there before models and animation follow.
 */
#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/bomb/ThirdLookBombViewController.h"
#include "battle/presentation/item_views/BaseItemViewController.h"
#include "battle/presentation/third_look/ThirdLookWeaponAnimator.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/boosters/BattleBooster.h"
#include "battle/units/boosters/BoosterController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/kinds/ColdWeapon.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"

// The weapon animator, which gets the callbacks here, belongs to the player's own object and never outlives it.

using engine::Log;
using ViewRef = engine::Ref<BaseWeaponViewController>;

namespace {

// Weapon data give durations in milliseconds, the animator takes seconds: 250 becomes 0.25.
float Seconds(int milliseconds) {
  return static_cast<float>(milliseconds) * 0.001f;
}

// Returns nothing, so that a void method can report and leave in one statement, as LaunchKnife
// does.
void ReportKnife(const std::string& problem) {
  ExceptionAnalytic::Instance().AddException("JXR-905 " + problem);
}

}  // namespace

// ---- showing and hiding

void ThirdLookBattlePlayer::ShowWeapon() {
  // Without a view for the current weapon nothing is hidden either, so the hands keep what they
  // show.
  if (const ViewRef view = CurrentWeaponView()) {
    // This hides the current weapon's model too, so it has to come before the view is shown.
    HideWeapon();
    view->ShowWeapon(nullptr);
    _bodyAnimator->SetWeapon(CurrentWeapon()->ModelName());
  }
}

// All that he may hold: his last weapon has perhaps left its slot, and what was cut short still shows.
void ThirdLookBattlePlayer::HideWeapon() {
  for (const ViewRef& weapon : GetAllInDescendants<BaseWeaponViewController>()) {
    weapon->HideWeapon(nullptr);
  }
  for (const engine::Ref<BaseItemViewController>& item : GetAllInDescendants<BaseItemViewController>()) {
    item->Hide();
  }
  // Only a bomb that hangs in the right hand is moved. One on his back, or lying in the world, has
  // another parent and is left alone.
  if (_bombView && _bombView->Owner().IsChildOf(*_weaponCtrl->RightWeaponContainer())) {
    PutBombOnBack();
  }
}

// Gives both animators the same model name, so that arms and body take the pose of one weapon.
// Does nothing with empty hands; _weaponAnimator must exist.
void ThirdLookBattlePlayer::RaiseCurrentWeapon() {
  if (const WeaponRef weapon = CurrentWeapon()) {
    _weaponAnimator->ShowWeapon(weapon->ModelName());
    _bodyAnimator->SetWeapon(weapon->ModelName());
  }
}

// True means only that the raising has begun. A caller must not wait for onDone, which is logged
// and dropped.
bool ThirdLookBattlePlayer::ShowWeapon(WeaponCallback onDone) {
  if (!_weaponCtrl) {
    Log::Error(Format("[ThirdLookBattlePlayer.ShowWeapon] _wpnCtrl is null! UserID={0}", _userID), this);
    return false;
  }
  // One message serves both cases: if there is a current weapon, the animator must be what is
  // missing.
  if (!CurrentWeapon() || !_weaponAnimator) {
    Log::Error(
        Format("[ThirdLookBattlePlayer.ShowWeapon] {0} is null! UserID={1}, PreviousWeapon={2}",
               CurrentWeapon() ? "weaponAnimator" : "_wpnCtrl.CurrentWeapon", _userID, _weaponCtrl->PreviousWeapon()),
        this);
    return false;
  }
  RaiseCurrentWeapon();
  if (onDone) {
    Log::Error(
        "[ThirdLookBattlePlayer.ShowWeapon] onDoneHandler isn't null! But third look weapon animator doesn't support "
        "callbacks on showing weapon!");
  }
  return true;
}

bool ThirdLookBattlePlayer::HideWeapon(WeaponCallback onDone) {
  // The animator's callback takes no argument, while onDone expects a weapon, hence the wrapping.
  _weaponAnimator->HideWeapon(WithCurrentWeapon(std::move(onDone)));
  return true;
}

// ---- switching

void ThirdLookBattlePlayer::SwitchWeaponTo(std::uint8_t slotIndex, std::optional<int>) {
  // Kept from before the index changes, because its own hiding time is needed at the end. With
  // empty hands the whole switch is skipped, the index included.
  const WeaponRef previous = CurrentWeapon();
  if (!previous) {
    return;
  }
  if (_weaponAnimator) {
    _weaponAnimator->Animator()->Step(0);  // a shot that came just before shows on the weapon that fired it
  }
  // The index changes at once, not when the arms are done. Listeners of the event, and anyone who
  // asks for the current weapon during the animation, already get the new one.
  _weaponCtrl->SetCurrentWeaponIndex(slotIndex);
  OnPlayerWeaponSwitchTo();
  if (!_weaponAnimator) {
    Log::Error(Format("[ThirdLookBattlePlayer.SwitchWeaponTo] weaponAnimator is null! UserID={0}, weaponIndex={1}",
                      _userID, slotIndex));
    return;
  }
  // Asks for the current weapon only when the old one is down. If he switches from slot 1 to 2 and
  // on to 3 before that, the callback raises the weapon in 3.
  const auto raiseNext = [this] {
    if (const WeaponRef next = CurrentWeapon()) {
      _weaponAnimator->ShowWeapon(next->ModelName(), Seconds(next->ShowingDurationMSec()));
      _weaponAnimator->Animator()->Step(engine::Time::Frame());
    }
  };
  // The two halves have separate times: the old weapon sets how long the lowering takes, the next
  // one how long the raising takes. With 300 and 500 milliseconds the animator gets 0.3 and 0.5.
  _weaponAnimator->HideWeapon(raiseNext, Seconds(previous->HidingDurationMSec()));
}

// Swaps without lowering and raising. An empty target slot or empty hands leave everything as it
// was.
void ThirdLookBattlePlayer::HardSwitchWeapon(std::uint8_t slotIndex) {
  const WeaponRef next = (*_weaponCtrl)[slotIndex];
  const WeaponRef held = CurrentWeapon();
  if (!next) {
    return;
  }
  if (!held) {
    Log::Error(
        Format("[ThirdLookBattlePlayer.ResetWeaponViewImmidiateTo] CurrentWeapon is null! UserID={0}, wpnSlotIndex={1}",
               _userID, slotIndex));
    return;
  }
  // Compares the weapons and not the slots, so a switch to the same weapon ID changes neither
  // index nor model.
  if (held->WeaponID() == next->WeaponID()) {
    return;
  }
  Log::Error(Format(
      "[TLBP.HardSwitchWeapon Hide current weapon immediately] wpnSlotIndex={0}, wpnToReset={1}, CurrentWeapon={2}",
      slotIndex, next->SystemName(), held->SystemName()));
  // The index must come first: ShowWeapon() below takes the model from the current weapon and
  // would otherwise show the old one again.
  _weaponCtrl->SetCurrentWeaponIndex(slotIndex);
  _weaponAnimator->ForceSetWeapon(next->ModelName());
  ShowWeapon();
}

// ---- reloading, firing, picking up

void ThirdLookBattlePlayer::StartWeaponReloading() {
  _weaponAnimator->Reload();
}

void ThirdLookBattlePlayer::ProcessReloadingData(int weaponID, int, std::int16_t loadedAmmo,
                                                 std::int16_t reservedAmmo) {
  Log::Error(
      Format("[ThirdLookBattlePlayer.ProcessReloadingData] Method is not implemented! weaponID={0}, loadedAmmo={1}, "
             "reservedAmmo={2}",
             weaponID, loadedAmmo, reservedAmmo));
}

bool ThirdLookBattlePlayer::InterruptReloading(const std::optional<WeaponAmmoData>& interruptedReloadingWpnData) {
  Log::Error(
      Format("[ThirdLookBattlePlayer.InterruptReloading] Method is not implemented! {0}", interruptedReloadingWpnData));
  return false;
}

void ThirdLookBattlePlayer::OnPlayShotEffect() {
  _weaponAnimator->Shot();
}

void ThirdLookBattlePlayer::ColdArmWeaponLaunch() {
  const WeaponRef weapon = CurrentWeapon();
  // The message may arrive while he holds something else; then no blow is shown. The quick knife,
  // which strikes from behind another weapon, goes through LaunchKnife instead.
  if (weapon && weapon->Type() == WeaponType::ONE_HANDED_COLD_ARMS) {
    _weaponAnimator->ForcedShot(weapon->ModelName(), "Hit", engine::Random::Range(1, 3));
  }
}

void ThirdLookBattlePlayer::PickWeapon(const WeaponRef& weapon) {
  _weaponCtrl->PickupWeapon(weapon, _audio);
}

// The flag to force a change has no effect here; both ways of picking up are the same.
void ThirdLookBattlePlayer::PickWeapon_OLD(const WeaponRef& weapon, bool) {
  PickWeapon(weapon);
}

// Returns the weapon that was passed in, not one that he gave up for it.
ThirdLookBattlePlayer::WeaponRef ThirdLookBattlePlayer::PickDroppedWeapon(const WeaponRef& weapon) {
  PickWeapon(weapon);
  return weapon;
}

// The silent and bomb types yield null without a search. The knife comes from its own place in the
// controller, and the flamer and rocket launcher are looked up together with the killstreak that
// goes with them.
ThirdLookBattlePlayer::WeaponRef ThirdLookBattlePlayer::GetWeaponByType(WeaponType weaponType) const {
  switch (weaponType) {
    case WeaponType::GAME_MODE_SILENT:
    case WeaponType::GAME_MODE_BOMB:
      return nullptr;
    case WeaponType::ONE_HANDED_COLD_ARMS:
      return _weaponCtrl->CurrentKnife();
    case WeaponType::FLAMER:
      return GetOwnOrKillstreakWeapon(weaponType, KillStreakType::Flamer);
    case WeaponType::ROCKET_LAUNCHER:
      return GetOwnOrKillstreakWeapon(weaponType, KillStreakType::RocketLauncher);
    default:
      return _weaponCtrl->GetWeaponByType(weaponType);
  }
}

// ---- the quick knife

void ThirdLookBattlePlayer::LaunchKnife() {
  // Checks run before anything is hidden, so a missing controller, weapon or knife leaves his
  // hands untouched.
  if (!_weaponCtrl) {
    return ReportKnife("You try to launch knife,but you don't ask with respect! WeaponController is null");
  }
  const WeaponRef held = CurrentWeapon();
  const WeaponRef knife = _weaponCtrl->CurrentKnife();
  if (!held) {
    return ReportKnife("You try to launch knife but current weapon is null");
  }
  if (!knife) {
    return ReportKnife("Current knife data is null, method aborted");
  }
  // If the knife is already in his hand its model stays visible. Otherwise the held model vanishes
  // at once, before the arms have moved. A missing view is reported but doesn't stop the strike.
  if (held->SystemName() != knife->SystemName()) {
    if (const ViewRef view = held->WeaponView()) {
      view->HideWeapon(nullptr);
    } else {
      ReportKnife("current weapon view is null! weapon maybe not hided");
    }
  }
  if (!_weaponAnimator) {
    return ReportKnife("Weapon animator is null");
  }
  _weaponAnimator->HideWeapon([this] { StrikeWithKnife(); });
}

// Runs when the arms are down. The knife may have gone since LaunchKnife checked it, so it is
// checked and fetched again.
void ThirdLookBattlePlayer::StrikeWithKnife() {
  if (!HasKnifeView("weapon hide callback")) {
    return;
  }
  const WeaponRef knife = _weaponCtrl->CurrentKnife();
  knife->WeaponView()->ShowWeapon(nullptr);
  // The end of the blow hides the knife's model again, after another check, since the animation
  // leaves time for the knife to go. The weapon held before isn't raised here.
  _weaponAnimator->LaunchKnife(knife->ModelName(), [this] {
    if (HasKnifeView("launch knife end callback")) {
      _weaponCtrl->CurrentKnife()->WeaponView()->SetVisualState(false);
    }
  });
}

// Reports what is missing.
bool ThirdLookBattlePlayer::HasKnifeView(const std::string& when) const {
  // The order matters: each test uses what the one before it has found to exist.
  if (!_weaponCtrl) {
    ReportKnife(when + ": WeaponController already destroyed, but you try access it");
  } else if (!_weaponCtrl->CurrentKnife()) {
    ReportKnife(when + ": current knife already destroyed but you still try access it");
  } else if (!_weaponCtrl->CurrentKnife()->WeaponView()) {
    ReportKnife(when + ": current knife view is missing!");
  } else {
    return true;
  }
  return false;
}

// ---- other things in his hands

void ThirdLookBattlePlayer::LaunchGrenade(const std::shared_ptr<BattleGrenade>&) {
  // Grenade, booster and tablet all announce themselves to the weapon controller before the arms
  // move. The grenade itself isn't needed, as the animation is the same for each.
  _weaponCtrl->LaunchAddition();
  _weaponAnimator->LaunchGrenade();
}

void ThirdLookBattlePlayer::LaunchBooster() {
  // Must precede the query for the current booster, which is read only after the launch.
  _boosterCtrl->LaunchBooster();
  const std::shared_ptr<BattleBooster> booster = _boosterCtrl->CurrentBooster();
  if (!booster || !booster->BoosterView()) {
    return _boosterCtrl->LaunchBoosterAnimation();  // tells what is missing
  }
  _weaponCtrl->LaunchAddition();
  // The name is copied into the callback, so the animation doesn't depend on the booster still
  // being current when the arms are down.
  _weaponAnimator->HideWeapon([this, name = booster->ModelName()] {
    _boosterCtrl->LaunchBoosterAnimation();
    _weaponAnimator->LaunchBooster(name, nullptr);
  });
}

void ThirdLookBattlePlayer::ShowLaunchKillstreakTabletAnimation(const engine::Ref<BaseItemViewController>& ksViewCtrl,
                                                                KillStreakType ksType,
                                                                std::function<void(bool)> onDone) {
  // Lets the animator call back without a test for an empty onDone. The result handed on is always
  // true.
  const auto finish = [onDone] {
    if (onDone) {
      onDone(true);
    }
  };
  _weaponCtrl->LaunchAddition();
  HideWeapon([this, ksViewCtrl, ksType, finish](const WeaponRef&) {
    // The tablet's model is optional: without it the arms still play, and finish is still handed
    // over.
    if (ksViewCtrl) {
      ksViewCtrl->Show();
    }
    _weaponAnimator->LaunchKillStreak(ksType, finish);
  });
}

void ThirdLookBattlePlayer::StartTurretPlacingProcess(TurretCallback onDone) {
  // No placing is shown for him. The caller is answered at once, within this call, with two empty
  // values and true.
  if (onDone) {
    onDone(std::nullopt, std::nullopt, true);
  }
}

// ---- the bomb

void ThirdLookBattlePlayer::PickBomb(const engine::Ref<ThirdLookBombViewController>& bombView) {
  _bombView = bombView;
  // Has to be set before PutBombOnBack, which does nothing for a player without the bomb.
  _hasBomb = true;
  PutBombOnBack();
}

void ThirdLookBattlePlayer::PutBombOnBack() {
  // One that he has lost or planted meanwhile stays where it is.
  if (!_bombView || !_hasBomb) {
    return;
  }
  _bombView->Show();
  engine::Object& bomb = _bombView->Owner();
  // Parent first, then position and angles: both are local, so they count from the chest bone and
  // the bomb follows it as he moves.
  bomb.SetParent(_bodyAnimator->GetBodyPart(HumanBone::UpperChest)->boneTransform);
  bomb.SetLocalPosition({-0.015f, -0.167f, -0.02f});
  bomb.SetLocalAngles({90, 270, 0});
}

void ThirdLookBattlePlayer::LaunchPlant(std::int64_t) {
  // The bomb goes to his right hand only once the weapon is down. If he has lost it by then, the
  // model stays where it is, though the arms still play.
  _weaponAnimator->HideWeapon([this] {
    if (_bombView && _hasBomb) {
      _bombView->Owner().SetParent(_weaponCtrl->RightWeaponContainer());
      _bombView->Show();
      _bombView->ApplyPosition();
    }
    _weaponAnimator->ShowBomb();
  });
}

void ThirdLookBattlePlayer::AbortPlant() {
  // The bomb returns to his back when the arms have finished. PutBombOnBack checks again that he
  // still has it.
  _weaponAnimator->HideBomb([this] { PutBombOnBack(); });
}

void ThirdLookBattlePlayer::DeployBomb() {
  BattlePlayer::DeployBomb();
  // No callback, unlike AbortPlant: a planted bomb must not return to his back.
  _weaponAnimator->HideBomb(nullptr);
}
