/*
 * Turns a season reward into what is needed to draw it: a texture or a sprite, a label and a
 * rarity. Of deals with currencies, premium time and chests itself, and finds the rest through
 * ItemOf. Due uses the same lookup to swap a thing that is already owned for credits; Of doesn't
 * look at ownership, so a caller who wants the swap shown must pass it the result of Due.
 * RewardPicture draws the finished look.
 */
#include "ui/progression/RewardLook.h"

#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/Chests.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/assets/Assets.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/Theme.h"
#include "foundation/Lookup.h"
#include "foundation/Utils.h"
#include "ui/framework/widgets/GUIHelper.h"

using engine::Localisation;

namespace GameUI {
namespace {

using Type = RewardLook::SeasonReward::RewardItemType;

ItemRarityType RarityOf(Chests::ChestType type) {
  using enum Chests::ChestType;
  // An _X3 type has the rarity of its plain one, and a type that isn't named here counts as
  // common.
  return type == RARE || type == RARE_X3             ? ItemRarityType::Rare
         : type == LEGENDARY || type == LEGENDARY_X3 ? ItemRarityType::Legendary
         : type == ELITE || type == ELITE_X3         ? ItemRarityType::Supreme
                                                     : ItemRarityType::Common;
}

std::string LabelOf(const JexItem& item, const RewardLook::SeasonReward& reward) {
  // Every card gets this same label, without its own name or a count.
  if (reward.RewardType == Type::CARD) {
    return Localisation::Translate("ChestsDrop/type_CARD");
  }
  // A count of 0 adds nothing, but a count of 1 does add " x1".
  return Localisation::Translate(item.Name()) + (reward.Count >= 1 ? Format(" x{0}", reward.Count) : "");
}

}  // namespace

// The id is looked up only in the list that belongs to the reward's type, so the two must be
// changed together.
std::shared_ptr<JexItem> RewardLook::ItemOf(const SeasonReward& reward) {
  ShopManager& shop = ShopManager::Instance();
  const int id = reward.RewardValue;
  switch (reward.RewardType) {
    case Type::WEAPON_PART:
      return ShopManager::Find(shop.WeaponParts(), id);
    case Type::CARD:
      return CardList::Instance().GetCard(id);
    case Type::BOOSTER:
      return ShopManager::Find(shop.Boosters(), id);
    case Type::MEDAL:
      return MedalsList::Instance().GetMedal(id, MedalSlotNumber::None);
    case Type::WEAPON:
      return ShopManager::Find(shop.Weapons(), id);
    case Type::WEAR:
      return ShopManager::Find(shop.Wears(), id);
    case Type::KILLSTRIKE:
      return ShopManager::Find(shop.KillStreaks(), id);
    default:
      return nullptr;
  }
}

RewardLook::SeasonReward RewardLook::Due(const SeasonReward& reward) {
  // Without credits to give instead, nothing is looked up, and the reward stays as it is even if
  // the player owns it.
  const std::shared_ptr<JexItem> item = reward.CreditsInstead > 0 ? ItemOf(reward) : nullptr;
  SeasonReward due = reward;
  // An owned weapon with a CreditsInstead of 500 becomes a VCUR reward with a value of 500.
  if (item && ShopUpgradesManager::IsOwnedForGood(*item)) {
    due.RewardType = Type::VCUR;
    due.RewardValue = reward.CreditsInstead;
  } else {
    // After this, a CreditsInstead above 0 in the result tells that the swap was made.
    due.CreditsInstead = 0;
  }
  return due;
}

std::shared_ptr<ShopChest> RewardLook::FindChest(int type) {
  return FindBy(ShopManager::Instance().Chests(), static_cast<Chests::ChestType>(type), &ShopChest::Type);
}

std::string RewardLook::Amount(int amount, const char* currency) {
  // The currency is a part of the term's key: "VCur" is looked up as "Gui/txtVCur_Name".
  return Format(Localisation::Translate("Progress/txtAmount"), Vexil::Utils::GetMoneyFormattedStr(amount),
                Localisation::Translate(Format("Gui/txt{0}_Name", currency)));
}

RewardLook RewardLook::Of(const SeasonReward& reward) {
  const int value = reward.RewardValue;
  switch (reward.RewardType) {
    case Type::VCUR:
      return {.Sprite = "IconMoneyContracts", .Label = Amount(value, "VCur")};
    case Type::RCUR:
      return {.Sprite = "IconGoldColorContracts", .Label = Amount(value, "RCur"), .Rarity = ItemRarityType::Legendary};
    case Type::PCUR:
      return {.Sprite = "IconKeysContracts", .Label = Amount(value, "PVPCur"), .Rarity = ItemRarityType::Rare};
    case Type::PREMIUM:
      return {.Sprite = "IconPremium",
              .Label = engine::ReplaceAll(Localisation::Translate("Seasons/txtPremiumDuration"), "{[HOURS]}",
                                          std::to_string(value)),
              .Rarity = ItemRarityType::Rare};
    case Type::CHEST:
      if (const std::shared_ptr<ShopChest> chest = FindChest(value)) {
        return {.Sprite = chest->SpriteName(),
                .Label = Localisation::Translate(chest->NameTerm()),
                .Rarity = RarityOf(chest->Type())};
      }
      // A chest that isn't found ends in the same error as an item that isn't found or a type that
      // ItemOf doesn't handle.
      break;
    default:
      if (const std::shared_ptr<JexItem> item = ItemOf(reward)) {
        return {.Texture = item->Ico(), .Label = LabelOf(*item, reward), .Rarity = item->RarityType()};
      }
  }
  engine::Log::Error(
      Format("ERROR! [SeasonPassStepRewardView.Fill] Unknown item type '{0}'! StepIndex={1}, RewardValue={2}, "
             "NeededSeasonPointsCount={3}",
             reward.RewardType, reward.StepIndex, value, reward.NeededSeasonPointsCount));
  // The label is the bare value, so an unknown id of 17 reads "17" beside the error icon.
  return {.Texture = engine::Assets::Load<engine::Texture>("Gui/Icons/errorIcon"), .Label = std::to_string(value)};
}

std::string RewardLook::NameBackground() const {
  using enum ItemRarityType;
  // Any rarity but these three takes the plate of Common, so the result names one of four sprites.
  return Format("BgSetsLabel{0}", Rarity == Rare || Rarity == Legendary || Rarity == Supreme ? Rarity : Common);
}

void RewardLook::LightName(engine::Widget& plate, engine::Widget& label, bool isDue) {
  // The two colours change together, so that the label is drawn in the background's colour on the
  // lit plate and in the text's colour on the dimmed one.
  plate.SetColour(isDue ? engine::Colour::White() : engine::Colour(0.5f, 0.5f, 0.5f));
  label.SetColour(isDue ? engine::Theme::BACKGROUND : engine::Theme::TEXT);
}

void RewardPicture::Show(const RewardLook& look) const {
  // A texture wins over a sprite name; with neither, both widgets are switched off.
  const bool hasSprite = !look.Texture && !look.Sprite.empty();
  Texture->SetEnabled(static_cast<bool>(look.Texture));
  // Set even when there is none, so that a picture that is used again drops its former texture.
  Texture->SetTexture(look.Texture);
  Sprite->SetEnabled(hasSprite);
  if (hasSprite) {
    // The texture's widget is switched off in this case, but its size still serves as the frame
    // for the sprite.
    GUIHelper::SetAndFitSprite(Sprite, look.Sprite, Texture->LocalSize());
    Vexil::Utils::FitSprite(Sprite, Texture->LocalSize());
  }
}

}  // namespace GameUI
