/*
 * Fills the card about the killer from a frag, the list of players and the personal scores. Name,
 * tally and the first health and armour numbers come from the frag and the scores, so they appear
 * even if the killer is no longer found in the list. Medals, card and weapon skin need the player
 * himself. After that the card listens to the killer's combat unit and rewrites health and armour
 * as they change. The picture of what he killed with is looked up in the shop's catalogue, by
 * paths that all end in FillItem.
 */
#include "battle/hud/popups/KillerCard.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/core/score/FragKill.h"
#include "battle/core/score/PersonalScoreManager.h"
#include "battle/units/combat/BaseCombatUnit.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/battle/BattleUnitType.h"
#include "profile/LocalUser.h"
#include "ui/progression/MedalTexture.h"
#include "ui/shop/kits/SlotViews.h"
#include "ui/shop/weapons/WeaponPicture.h"

using engine::Ref;

namespace GameUI::Popups {

REGISTER(KillerCard)

namespace {

// The empty places of a profile have pictures too, which say nothing here.
void ShowMedal(MedalTexture& texture, const std::shared_ptr<Medal>& medal) {
  // A missing medal and a default one are treated alike: the widget is disabled and its old
  // picture cleared, so nothing remains from an earlier killer.
  const bool isWorn = medal != nullptr && !MedalsList::IsDefault(medal);
  texture.SetEnabled(isWorn);
  texture.Fill(isWorn ? medal : nullptr);
}

// That of the skin on the killer's weapon, else the weapon's own.
Ref<engine::Texture> PictureOf(const Weapon& weapon, const BattlePlayerRef& killer) {
  // Without the killer, or without a weapon of this type in his hands, there is no skin to look
  // for and the weapon's own picture is used.
  const auto held = killer ? killer->WeaponController()->GetWeaponByType(weapon.WeaponType()) : nullptr;
  if (const BattleWeaponPart* skin = held ? held->WeaponParts().Find(WeaponPart::Type::SKIN) : nullptr) {
    // The skin he holds is a battle part, but the picture needs the catalogue's part, so the two
    // are matched by type and system name. If none matches, the plain picture stands in.
    for (const std::shared_ptr<WeaponPart>& part : weapon.PossibleParts()) {
      if (part->PartType() == WeaponPart::Type::SKIN && part->SystemName() == skin->SystemName()) {
        return GameUI::PictureOf(weapon, *part);
      }
    }
  }
  return weapon.Ico();
}

}  // namespace

void KillerCard::Fill(const IBattlePlayersList& players, const PersonalScoreManager& personalScores,
                      const FragKill& frag) {
  _headline->SetTerm(frag.IsSuicide() ? "Battlescreens/txtKilledYourself" : "Battlescreens/txtKilledBy");
  // Killing oneself leaves no opponent to compare with, so the tally is hidden, though its labels
  // are still filled.
  _tallyGO->SetActive(!frag.IsSuicide());
  // The scores are kept by user id, whereas the list of players below is asked by actor id; the
  // two must not be swapped.
  const PersonalScoreManager::Score score = personalScores.GetScore(frag.KillerUserID());
  _localPlayerFragsCountLabel->SetText(std::to_string(score.LocalPlayerFragsCount));
  _opponentFragsCountLabel->SetText(std::to_string(score.OpponentFragsCount));
  _killerNameLabel->SetText(frag.KillerShowedName());
  // For all others it would only repeat the name.
  _killerIDLabel->Owner().SetActive(LocalUser::Permission().Admin);
  _killerIDLabel->SetText(Format("{0} [ID:{1}] [LVL:{2}]", frag.KillerName(), frag.KillerUserID(), frag.KillerLvl()));
  // These are the numbers the frag carries. They stay until the killer's first change event
  // replaces them.
  _killerHealthLabel->SetText(std::to_string(frag.KillerHealth()));
  _killerArmorLabel->SetText(std::to_string(frag.KillerEnergy()));

  const BattlePlayerRef killer = players.GetPlayer(static_cast<std::uint8_t>(frag.KillerActorID()));
  FillProfile(killer, frag);
  Follow(killer);
  FillDamageSource(killer, frag);
}

void KillerCard::FillProfile(const BattlePlayerRef& killer, const FragKill& frag) const {
  // A missing killer is reported, but the rest still runs with empty medals and no card, so that
  // data of an earlier killer doesn't stay on view.
  if (!killer) {
    ExceptionAnalytic::Instance().AddException(
        "[KillerInfoPopup.Fill(...)] Cant find BattlePlayer of killer with id={0} in BattleManager.",
        frag.KillerUserID());
  }
  const MedalsList& medals = MedalsList::Instance();
  ShowMedal(*_medal_1_Tex, killer ? medals.GetMedal(killer->Medal1(), MedalSlotNumber::First) : nullptr);
  ShowMedal(*_medal_2_Tex, killer ? medals.GetMedal(killer->Medal2(), MedalSlotNumber::Second) : nullptr);

  const int cardID = killer ? killer->CardId() : 0;
  const std::shared_ptr<Card> card = cardID > 0 ? CardList::Instance().GetCard(cardID) : nullptr;
  // An id of 0 means that no card is worn, which is normal. Just a positive id that the list
  // doesn't know is reported; both cases show the empty state.
  if (cardID > 0 && !card) {
    ExceptionAnalytic::Instance().AddException("[KillerInfoPopup.Fill(...)] Cant find card with id={0} in CardList.",
                                               cardID);
  }
  _cardEmptyStateGO->SetActive(!card);
  _cardTex->SetTexture(card ? card->Ico() : nullptr);
}

void KillerCard::Follow(const BattlePlayerRef& killer) {
  // The card can be filled again for another killer. Without this removal the former one would go
  // on writing his health into the labels. For the same killer twice, removing before adding
  // leaves a single subscription.
  if (_killer) {
    _killer->CombatUnit().OnHealthChangedEvent.Remove(this, &KillerCard::OnHealthOrArmorChanged);
    _killer->CombatUnit().OnEnergyChangedEvent.Remove(this, &KillerCard::OnHealthOrArmorChanged);
  }
  _killer = killer;
  if (_killer) {
    _killer->CombatUnit().OnHealthChangedEvent.Add(this, &KillerCard::OnHealthOrArmorChanged);
    _killer->CombatUnit().OnEnergyChangedEvent.Add(this, &KillerCard::OnHealthOrArmorChanged);
  }
}

void KillerCard::OnHealthOrArmorChanged(::Battle::BaseCombatUnit& killer, bool) {
  // A missing value gives an empty label and a negative one a zero: 37 shows as 37, -5 as 0, and
  // no value as nothing.
  const auto text = [](std::optional<int> value) { return value ? std::to_string(std::max(*value, 0)) : ""; };
  _killerHealthLabel->SetText(text(killer.Health()));
  _killerArmorLabel->SetText(text(killer.Armor()));
}

// ---- what he killed with; the slot stays empty for what the catalogue doesn't have

void KillerCard::FillDamageSource(const BattlePlayerRef& killer, const FragKill& frag) const {
  // Switched off first, because FillItem alone switches it on again. Any path below that finds no
  // item therefore leaves the slot empty instead of showing the previous weapon.
  _killerWeaponSlotView->SetSlotActive(false);
  if (frag.KillerType() == KillerType::Weapon) {
    FillWeapon(killer, frag);
  } else if (frag.KillerType() == KillerType::BattleUnit) {
    FillBattleUnit(frag);
  } else {
    engine::Log::Error(Format("[KillerInfoPopup.Fill] Unknown killer type '{0}'", frag.KillerType()));
  }
}

void KillerCard::FillWeapon(const BattlePlayerRef& killer, const FragKill& frag) const {
  // The catalogue id decides first, and a frag without one is looked up as -1. The weapon's type
  // matters just when no such weapon is found.
  if (const auto weapon =
          ShopManager::Find(ShopManager::Instance().Weapons(), frag.KillerDamageSourceInnerID().value_or(-1))) {
    return FillItem(*weapon, PictureOf(*weapon, killer),
                    ShopManager::Instance().UpgradesManager().GetUpgradeRank(*weapon));
  }
  // These weapons belong to kill streaks, so the streak's name and picture are shown in their
  // place. Other types leave the slot off.
  switch (static_cast<WeaponType>(frag.KillerDamageSourceInnerType().value_or(0))) {
    case WeaponType::HAND_GUN_SHIELD:
      return FillKillStreak(KillStreakType::Shield);
    case WeaponType::GATLING_GUN:
      return FillKillStreak(KillStreakType::Juggernaut);
    case WeaponType::FLAMER:
      return FillKillStreak(KillStreakType::Flamer);
    default:
      return;
  }
}

void KillerCard::FillBattleUnit(const FragKill& frag) const {
  // Most units stand for a kill streak and are found by type alone; a grenade is a shop item of
  // its own and needs its id as well.
  switch (const auto type = static_cast<BattleUnitType>(frag.KillerDamageSourceInnerType().value_or(0))) {
    case BattleUnitType::Turret:
      return FillKillStreak(KillStreakType::Turret);
    case BattleUnitType::Copter:
      return FillKillStreak(KillStreakType::HelicopterTurret);
    case BattleUnitType::Rocket:
      return FillKillStreak(KillStreakType::RocketLauncher);
    case BattleUnitType::RadioCar:
      return FillKillStreak(KillStreakType::RCBombCar);
    case BattleUnitType::Grenade:
      if (const auto grenade =
              ShopManager::Find(ShopManager::Instance().Grenades(), frag.KillerDamageSourceInnerID().value_or(-1))) {
        FillItem(*grenade, grenade->Ico());
      }
      return;
    default:
      engine::Log::Error(Format("[KillerInfoPopup.Fill] Unknown killer battle unit type '{0}'", type));
  }
}

void KillerCard::FillKillStreak(KillStreakType type) const {
  const auto& killStreaks = ShopManager::Instance().KillStreaks();
  if (const auto found = std::ranges::find(killStreaks, type, &KillStreak::KType); found != killStreaks.end()) {
    // The large picture is preferred, and the ordinary one fills in where a streak has none.
    const Ref<engine::Texture> big = (*found)->IcoBig();
    FillItem(**found, big ? big : (*found)->Ico());
  }
}

void KillerCard::FillItem(const JexItem& item, const Ref<engine::Texture>& picture, int level) const {
  WeaponSlotView& slot = *_killerWeaponSlotView;
  slot.SetSlotActive(true);
  slot.FillRarity(item.RarityType());
  slot.FillRaritySprite(item.RarityType());
  slot.FillTexture(picture);
  slot.FillName(item.Name());
  slot.FillLevelLabel(level);
}

}  // namespace GameUI::Popups
