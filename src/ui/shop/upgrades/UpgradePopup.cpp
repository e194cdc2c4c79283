/*
 * Presents the next step of an item's upgrade chain and turns the popup's buttons into requests to
 * the shop's upgrade manager. Open() picks the popup by the kind of item; Fill() then shows either
 * the step itself or the delayed step that blocks it, and passes the old and the new item to the
 * subclass for its figures. The subclasses send the purchases and subscribe to the answers for
 * their own kind. All handlers work on _upg, so an answer is compared with it before it may refill
 * or close the popup. A loaded inventory leads to the same decision.
 */
#include "ui/shop/upgrades/UpgradePopup.h"

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopCostHelper.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/ui/Tween.h"
#include "foundation/ExceptionAnalytic.h"
#include "platform/ads/ADSManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "profile/WeaponPartSlot.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/shop/items/Characteristics.h"

namespace GameUI::Popups {

REGISTER(UpgradePopup)
REGISTER(UpgradePopup_Weapon)
REGISTER(UpgradePopup_Wear)
REGISTER(UpgradePopup_Killstreak)

using std::dynamic_pointer_cast;

namespace {

ShopUpgradesManager& Upgrades() {
  return ShopManager::Instance().UpgradesManager();
}

// Pairs the name of a row with the getter that gives its figure.
template <class T>
using Characteristics = std::initializer_list<std::pair<const char*, float (T::*)() const>>;

// Each row shows the new value and its difference to the old one.
template <class T, class Rows>
void FillRows(const Rows& rows, const JexItem& source, const JexItem& reward, bool isInProgress,
              Characteristics<T> characteristics) {
  // Each name has to be a key of the rows already, since nothing here adds one.
  for (const auto& [name, of] : characteristics) {
    // The cast to a reference throws std::bad_cast if the item isn't a T. With 25 before and 30
    // after, the row gets 30 and a difference of 5.
    const float value = (dynamic_cast<const T&>(reward).*of)();
    rows.at(name)->Fill(value, value - (dynamic_cast<const T&>(source).*of)(), isInProgress);
  }
}

}  // namespace

// Whatever is neither a weapon nor wear gets the killstreak popup, and the slot is used in that
// case alone.
engine::Ref<UpgradePopup> UpgradePopup::Open(IUpgradableJexItem& item, KillStreakSlot::Slot slot) {
  const JexItemType kind = item.Item().ItemType();
  const auto popup = PopupManager::Instance()->ShowPopup<UpgradePopup>(
      kind == JexItemType::WEAPON ? PopupType::UpgradePopup_Weapon
      : kind == JexItemType::WEAR ? PopupType::UpgradePopup_Wear
                                  : PopupType::UpgradePopup_Killstreak);
  // The Fill() that takes a slot isn't virtual, so the popup must be cast first. Called through
  // the base, the slot would be lost and the buttons would send None.
  if (const auto ofKillstreak = popup.As<UpgradePopup_Killstreak>()) {
    ofKillstreak->Fill(item.Upgrade(), slot);
  } else {
    popup->Fill(item.Upgrade());
  }
  // If the item had no step, Destroy() has already been called on what is returned here.
  return popup;
}

// Runs again for the same popup after a shorter wait, an inventory load or a purchase, so it sets
// the visibility of both views each time.
void UpgradePopup::Fill(const BaseUpgrade::Ref& upg) {
  _upg = upg;
  if (!_upg) {
    ExceptionAnalytic::Instance().AddException("[UpgradePopup.Fill] _upg is null!");
    return Destroy();
  }
  const BaseUpgrade::Ref running = Upgrades().CurrentActiveDelayedUpgrade();
  // Just a delayed step can be blocked, and just by a different one. If A counts down, a delayed B
  // must wait, A itself shows its own countdown, and a step without a delay is offered as usual.
  const bool mustWait = _upg->IsDelayedUpgrade() && running && running != _upg;
  _notBuyedOrInProgressState->SetVisibility(!mustWait);
  _anotherDelayedUpgradeIsActiveState->SetVisibility(mustWait);
  if (mustWait) {
    // This view gets the running step instead of _upg, as its countdown and price belong to that
    // one.
    return _anotherDelayedUpgradeIsActiveState->Fill(running);
  }
  _notBuyedOrInProgressState->Fill(_upg);
  // The first step of a chain has no source, so there is nothing to compare and the figures are
  // left alone.
  if (_upg->SourceShopItem() && _upg->RewardShopItem()) {
    // The flag is true for a delayed step even before it is bought.
    FillCharacteristicsPanel(*_upg->SourceShopItem(), *_upg->RewardShopItem(),
                             _upg->IsDelayedUpgrade() || _upg->IsInProgress());
  }
}

// The subclasses call this first and then add the answer for their own kind of purchase.
void UpgradePopup::OnCreated() {
  PopupInfo::OnCreated();
  Upgrades().OnUpgradeTimeReductionDone.Add(this, &UpgradePopup::OnTimeReduced);
  Inventory::OnLoad.Add(this, &UpgradePopup::OnInventoryLoaded);  // after a lost answer
}

void UpgradePopup::OnInventoryLoaded() {
  // Fill() without a step leaves _upg null and destroys the popup, so this check must come before
  // _upg is read.
  if (IsDestroyed()) {
    return;
  }
  const BaseUpgrade* owned = _upg->GetLastOwnedLevel();
  // The step is done once the last owned level has its rank or a higher one. For a step of rank 3,
  // an owned rank 3 closes the popup, while rank 2 or nothing owned fills it anew.
  owned != nullptr && owned->Rank() >= _upg->Rank() ? Destroy() : Fill(BaseUpgrade::Ref(_upg));
}

void UpgradePopup::OnTimeReduced(bool success, const BaseUpgrade::Ref& upg) {
  // Compares the objects and not their IDs: the popup is redrawn just for the very step that it
  // shows.
  if (success && upg && upg == _upg) {
    Fill(upg);
  }
}

void UpgradePopup::OnBought(bool success, const BaseUpgrade::Ref& bought) {
  // By now he may be asking about another item.
  if (success && bought->UpgradeID() == _upg->UpgradeID()) {
    // A delayed step that has started is shown with its countdown; one that took effect at once
    // leaves nothing to show.
    bought->IsDelayedUpgrade() && bought->IsInProgress() ? Fill(bought) : Destroy();
  }
}

void UpgradePopup::OnFinishUpgradingProcessForFreeBtnClicked() {
  ADSManager::Show(Vexil::ADS::ADSType::UpgradeKillstrike,
                   [self = engine::Ref(this), upg = _upg](Vexil::ADS::ShowResult result, const std::string&) {
                     if (result == Vexil::ADS::ShowResult::Finished) {
                       Upgrades().ReduceUpgradeDelayByADS(upg, nullptr);
                       if (self) {
                         self->Destroy();
                       }
                     }
                   });
}

// ---- weapons

void UpgradePopup_Weapon::OnCreated() {
  UpgradePopup::OnCreated();
  Upgrades().OnBuyWeaponUpgradeRequestDone.Add(this, &UpgradePopup_Weapon::OnAnswer);
}

void UpgradePopup_Weapon::OnBuyUpgradeProcessBtnClicked() {
  // The cast gives null if the step isn't a weapon's. The popup closes without waiting for the
  // answer.
  Upgrades().BuyWeaponUpgrade(dynamic_pointer_cast<WeaponUpgrade>(_upg));
  Destroy();
}

// The sliders set the new value against the highest possible one, and the labels show the current
// value with its change. Weapon figures depend on mounted parts, so FillRows() can't be used here.
void UpgradePopup_Weapon::FillCharacteristicsPanel(const JexItem& sourceItem, const JexItem& rewardItem,
                                                   bool isInProgress) {
  const auto& source = dynamic_cast<const Weapon&>(sourceItem);
  const auto& reward = dynamic_cast<const Weapon&>(rewardItem);
  // The parts are looked up on a weapon that he has bought, so without any bought level the
  // figures can't be worked out and stay as they are.
  const BaseUpgrade* bought = _upg->GetLastBuyedLevel();
  if (bought == nullptr) {
    return engine::Log::Error(
        Format("[UpgradePopup_Weapon] There is no any buyed upgrade for upgradeID={0}", source.UpgradeID()));
  }
  // He may be lent a better one than he upgrades.
  const Weapon& owned = source.IsBuyed() ? source : dynamic_cast<const Weapon&>(*bought->RewardShopItem());
  const Weapon& top = reward.LastUpgrade();
  const WeaponPartSlot& parts = owned.PartSlot();

  // Now and after the step with the parts that are mounted; and the most that the chain and all parts can give.
  struct Values {
    float Current, New, Maximum;
  };
  // Takes a getter and a way to add the parts' bonus, and rounds up after adding: 40 points with
  // 2.5 from parts give 43. The mounted parts count for both Current and New, so their difference
  // comes from the step, apart from rounding.
  const auto measure = [&](auto of, float (*add)(float, float), float byParts, float byBestParts) {
    const auto with = [&](const Weapon& weapon, float more) {
      return std::ceil(add(static_cast<float>((weapon.*of)()), more));
    };
    return Values{with(source, byParts), with(reward, byParts), with(top, byBestParts)};
  };
  // Captures nothing, which lets it turn into the plain function pointer that measure() takes.
  const auto points = [](float value, float more) { return value + more; };
  const auto percent = &Weapon::GetTotalPointsValue;
  // Each name must be a key of both _sliders and _values.
  const std::pair<const char*, Values> characteristics[] = {
      {"Power", measure(&Weapon::Power, points, parts.TotalPowerPoints(), owned.MaxGivenPowerPercentByWeaponPart())},
      {"Accuracy",
       measure(&Weapon::Accurary, points, parts.TotalAccuraryPoints(), owned.MaxGivenAccuraryPointsByWeaponPart())},
      {"Firerate",
       measure(&Weapon::Firerate, percent, parts.TotalFireratePercent(), owned.MaxGivenFireratePercentByWeaponPart())},
      {"Range", measure(&Weapon::Range, points, parts.TotalRangePoints(), owned.MaxGivenRangePointsByWeaponPart())}};
  for (const auto& [name, values] : characteristics) {
    _sliders.at(name)->Fill(values.New, values.Maximum);
    // Both values are rounded by now, so the change fits the figures on the screen: 43 and 45 give
    // 2.
    _values.at(name)->Fill(values.Current, values.New - values.Current, isInProgress);
  }

  const Values ammo =
      measure(&Weapon::TotalAmmo, percent, parts.TotalAmmoTotalPercent(), top.MaxGivenTotalAmmoPercentByWeaponPart());
  // The total is split into what is loaded and the rest. With 30 of 120 loaded now and 35 of 150
  // after the step, the reserve goes from 90 to 115, and the label gets the changes 5 and 25.
  const int loaded = source.LoadedAmmoWith(parts.TotalAmmoTotalPercent());
  const int newLoaded = reward.LoadedAmmoWith(parts.TotalAmmoTotalPercent());
  const int reserve = engine::ToInt(ammo.Current) - loaded;
  const int newReserve = engine::ToInt(ammo.New) - newLoaded;
  _ammoSlider->Fill(newLoaded, newReserve, engine::ToInt(ammo.Maximum));
  _values.at("Ammo")->FillAsAmmo(loaded, reserve, newLoaded - loaded, newReserve - reserve);
  // One-handed cold arms are shown without the ammo slider's container.
  _ammoSlider->SetContainerState(source.WeaponType() != WeaponType::ONE_HANDED_COLD_ARMS);
}

// ---- wears

void UpgradePopup_Wear::OnCreated() {
  UpgradePopup::OnCreated();
  Upgrades().OnBuyWearUpgradeRequestDone.Add(this, &UpgradePopup_Wear::OnAnswer);
}

void UpgradePopup_Wear::OnBuyUpgradeProcessBtnClicked() {
  const std::optional<ShopCost>& cost = _upg->Cost();
  // A balance of 40 against a price of 50 shows the hint, keeps the popup open and sends nothing;
  // 50 against 50 goes through. A step without a cost skips the test. std::cmp_less compares
  // correctly even if one side is unsigned.
  if (cost && ShopCostHelper::SelectedCurrency(*cost) == ShopCost::Currency::BCur &&
      std::cmp_less(LocalUser::BCur(), cost->SelectedBCost())) {
    return TweenShowHover();
  }
  Upgrades().BuyWearUpgrade(dynamic_pointer_cast<WearUpgrade>(_upg));
  Destroy(UPG_BTN_HAS_BEEN_CLICKED);
}

void UpgradePopup_Wear::TweenShowHover() {
  _tween->PlayForward();
}

void UpgradePopup_Wear::TweenHideHover() {
  // Plays the same tween backwards, so it undoes what TweenShowHover() did.
  _tween->PlayReverse();
}

void UpgradePopup_Wear::FillCharacteristicsPanel(const JexItem& source, const JexItem& reward, bool isInProgress) {
  // Every name here needs a row of that name in _values, so a new characteristic has to be added
  // in both places.
  FillRows<Wear>(_values, source, reward, isInProgress,
                 {{"Armor", &Wear::Additional_Armor},
                  {"MovementSpeed", &Wear::Additional_MovementSpeed},
                  {"HeadshotProtection", &Wear::Additional_HeadshotProtection},
                  {"Health", &Wear::Additional_Health},
                  {"Grenades", &Wear::Additional_Grenades},
                  {"ExplosionProtection", &Wear::Additional_ExplosionProtection},
                  {"HeadDamage", &Wear::Additional_HeadDamage},
                  {"GrenadeDamage", &Wear::Additional_GrenadeDamage},
                  {"ArmorPenetration", &Wear::Additional_ArmorPenetration},
                  {"DamageProtection", &Wear::Additional_DamageProtection},
                  {"MachineGunProtection", &Wear::Additional_MachineGunProtection},
                  {"SubMachineGunProtection", &Wear::Additional_SubMachineGunProtection},
                  {"GatlingGunProtection", &Wear::Additional_GatlingGunProtection},
                  {"ShotgunProtection", &Wear::Additional_ShotgunProtection},
                  {"SniperRifleProtection", &Wear::Additional_SniperRifleProtection}});
}

// ---- killstreaks

void UpgradePopup_Killstreak::Fill(const BaseUpgrade::Ref& upg, KillStreakSlot::Slot killStreakSlot) {
  // Kept for the buttons, which send it along with the step.
  _killStreakSlot = killStreakSlot;
  // Must be qualified, as the Fill() of this class hides the base's.
  UpgradePopup::Fill(upg);
}

void UpgradePopup_Killstreak::OnCreated() {
  UpgradePopup::OnCreated();
  Upgrades().OnBuyKillStreakUpgradeRequestDone.Add(this, &UpgradePopup_Killstreak::OnAnswer);
}

// Unlike the other kinds, this one also reacts to an answer about a different step, because that
// step may have been the one in the way.
void UpgradePopup_Killstreak::OnAnswer(bool success, Step bought, Step, KillStreakSlot::Slot slot, bool) {
  if (!success || IsDestroyed()) {
    return;
  }
  if (bought->UpgradeID() != _upg->UpgradeID()) {
    // The one that this step waited for may be over.
    UpgradePopup::Fill(BaseUpgrade::Ref(_upg));
  } else {
    // The slot from the answer replaces the one given at opening, so that a later click on finish
    // names the place that the purchase was made for.
    _killStreakSlot = slot;
    OnBought(true, bought);
  }
}

void UpgradePopup_Killstreak::OnBuyUpgradeProcessBtnClicked() {
  Upgrades().BuyKillStreakUpgrade(dynamic_pointer_cast<KillStreakUpgrade>(_upg), _killStreakSlot);
  Destroy();
}

void UpgradePopup_Killstreak::OnFinishUpgradingProcessBtnClicked() {
  // Names the step on display; the button for a blocking step has its own handler below.
  Upgrades().ForceFinishKillstreakUpgrade(dynamic_pointer_cast<KillStreakUpgrade>(_upg), _killStreakSlot, nullptr);
  Destroy();
}

void UpgradePopup_Killstreak::OnFinishCurrentDelayedUpgradeBtnClicked() {
  // Asked again at the click, since the step may have ended after the view was drawn. The cast
  // also gives null for a running step of another kind.
  const auto running = dynamic_pointer_cast<KillStreakUpgrade>(Upgrades().CurrentActiveDelayedUpgrade());
  if (!running) {
    return;
  }
  const LocalKillStreakSlot& places = LocalUser::KitsCtrl()->SelectedKit()->KillStreakSlot();
  KillStreakSlot::Slot slot = _killStreakSlot;
  // Looks for the place that holds the item being upgraded. First comes last in the list and so
  // wins if both places hold it; if neither does, the popup's own slot is sent.
  for (const KillStreakSlot::Slot place : {KillStreakSlot::Slot::Second, KillStreakSlot::Slot::First}) {
    slot = places[place] == running->SourceShopItem() ? place : slot;
  }
  // While the request is under way the popup stays open, and a successful answer about the other
  // step makes OnAnswer() fill it anew.
  if (!Upgrades().ForceFinishKillstreakUpgrade(running, slot, nullptr)) {
    Destroy();
  }
}

void UpgradePopup_Killstreak::FillCharacteristicsPanel(const JexItem& source, const JexItem& reward,
                                                       bool isInProgress) {
  FillRows<KillStreak>(_values, source, reward, isInProgress,
                       {{"Range", &KillStreak::Range},
                        {"Damage", &KillStreak::Damage},
                        {"Mobility", &KillStreak::Mobility},
                        {"Ammo", &KillStreak::Ammo},
                        {"Health", &KillStreak::Health},
                        {"Armor", &KillStreak::Armor},
                        {"Strength", &KillStreak::Strength},
                        {"Duration", &KillStreak::DurationSec}});
}

}  // namespace GameUI::Popups
