/*
 * Turns game values into their look in the interface: colours, sprite names, localisation keys,
 * short texts and the aspect setting of pictures. The functions work from their arguments and
 * fixed constants and keep no state between calls. Some return the result, others write it
 * straight into the label, sprite or texture they are given.
 */
#include "ui/framework/windows/UIUtils.h"

#include "data/catalogue/JexItem.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "progression/ActiveQuest.h"
#include "social/clans/Clan.h"

namespace GameUI {

using engine::Colour;

// ---- rarity

Colour UIUtils::GetColorByRarityType(ItemRarityType rarity) {
  switch (rarity) {
    case ItemRarityType::Rare:
      return RARE_NAME_COLOR;
    case ItemRarityType::Legendary:
      return LEGENDARY_NAME_COLOR;
    case ItemRarityType::Supreme:
      return SUPREME_NAME_COLOR;
    case ItemRarityType::Ancient:
      return ANCIENT_NAME_COLOR;
    // Common and None both end here, as does a value without a case of its own.
    default:
      return COMMON_NAME_COLOR;
  }
}

void UIUtils::SetLabelColorByRarityType(const LabelRef& label, ItemRarityType rarity) {
  if (label) {
    label->SetColour(GetColorByRarityType(rarity));
  }
}
void UIUtils::SetLabelColorByRarityType(const LabelRef& label, const JexItem* item) {
  // No item counts as Common, so the label is still recoloured and doesn't keep the colour of an
  // earlier item.
  SetLabelColorByRarityType(label, item == nullptr ? ItemRarityType::Common : item->RarityType());
}

std::string UIUtils::GetLocalizationTerm(ItemRarityType rarity) {
  // What Format() writes for the enum value is part of the key, so a term has to exist under
  // exactly that text. The sprite names below are built the same way.
  return Format("Gui/txtSubTypeRarity_{0}", rarity);
}
std::string UIUtils::GetRarityIconSpriteName(ItemRarityType rarity) {
  return Format("BgWeaponFlag{0}", rarity);
}

void UIUtils::SetFrameAndBackgroundSpritesByRarityType(ItemRarityType rarity, const SpriteRef& frameSprite,
                                                       const SpriteRef& backgroundSprite) {
  // Either sprite may be none; the other is still set.
  if (frameSprite) {
    frameSprite->SetSpriteName(Format("FrameItem{0}", rarity));
  }
  if (backgroundSprite) {
    backgroundSprite->SetSpriteName(Format("BgItem{0}", rarity));
  }
}
void UIUtils::SetFrameAndBackgroundSpritesByRarityType(const JexItem* item, const SpriteRef& frameSprite,
                                                       const SpriteRef& backgroundSprite) {
  // Unlike the label colour above, no item leaves both sprites as they are.
  if (item != nullptr) {
    SetFrameAndBackgroundSpritesByRarityType(item->RarityType(), frameSprite, backgroundSprite);
  }
}

Colour UIUtils::GetFogRarityTexColor(ItemRarityType rarity) {
  switch (rarity) {
    // None has its own colour here, while GetColorByRarityType() treats it as common.
    case ItemRarityType::None:
      return Colour::White();
    case ItemRarityType::Rare:
      return Colour::FromBytes(143, 71, 189);
    case ItemRarityType::Legendary:
      return Colour::FromBytes(228, 91, 24);
    case ItemRarityType::Supreme:
      return Colour::FromBytes(202, 33, 16);
    case ItemRarityType::Ancient:
      return Colour::FromBytes(211, 105, 237);
    default:
      return Colour::FromBytes(68, 110, 180);
  }
}

Colour UIUtils::GetBattleRewardsRarityColorForFog(ItemRarityType rarity) {
  // Three colours serve all rarities: Supreme and Ancient take the common one.
  return rarity == ItemRarityType::Rare        ? BATTLE_REWARD_RARITY_RARE
         : rarity == ItemRarityType::Legendary ? BATTLE_REWARD_RARITY_LEGENDARY
                                               : BATTLE_REWARD_RARITY_COMMON;
}

void UIUtils::GetMedalRarityGradientColors(ItemRarityType rarity, Colour& left, Colour& right) {
  if (rarity == ItemRarityType::Legendary) {
    left = MEDAL_RARITY_LEGENDARY_LEFT;
    right = MEDAL_RARITY_LEGENDARY_RIGHT;
  } else {
    // The same colour at both ends gives a plain fill, so only Legendary has a visible gradient.
    left = right = rarity == ItemRarityType::Rare ? MEDAL_RARITY_RARE : MEDAL_RARITY_COMMON;
  }
}
void UIUtils::GetMedalRarityGradientsPower(ItemRarityType rarity, float& topOrLeft, float& bottomOrRight) {
  const bool isLegendary = rarity == ItemRarityType::Legendary;
  topOrLeft = isLegendary ? 0.8f : 0.4f;
  bottomOrRight = isLegendary ? 0.9f : 0.4f;
}

// ---- other colours

Colour UIUtils::GetAchievementRankTextColor(int rank) {
  // Rank 1 and any rank above 3 take the common colour.
  return rank == 2   ? ACHIEVEMENT_RANK_TEXT_RARE
         : rank == 3 ? ACHIEVEMENT_RANK_TEXT_LEGENDARY
                     : ACHIEVEMENT_RANK_TEXT_COMMON;
}

Colour UIUtils::GetQuestRarityColor(const Quests::ActiveQuest* quest) {
  if (quest == nullptr) {
    // Magenta stands for no quest and differs from each colour below.
    return Colour::FromBytes(255, 0, 255);
  }
  // The colour follows the quest's index, not a rarity: 0 is blue, 1 purple and 2 yellow.
  switch (quest->Index()) {
    case 0:
      return Colour::FromBytes(64, 191, 255);
    case 1:
      return Colour::FromBytes(207, 87, 255);
    case 2:
      return Colour::FromBytes(231, 195, 14);
    default:
      return Colour::White();
  }
}

Colour UIUtils::GetClanAccessTypeColor(ClansLogic::ClanAccessType type) {
  switch (type) {
    case ClansLogic::ClanAccessType::Disable:
      return Colour::FromBytes(255, 58, 43);
    case ClansLogic::ClanAccessType::ByInvite:
      return Colour::FromBytes(70, 138, 250);
    case ClansLogic::ClanAccessType::Open:
      return Colour::FromBytes(149, 193, 31);
    default:
      return Colour::White();
  }
}

Colour UIUtils::GetClanMemberLevelColor(ClansLogic::MemberAccessLevel level) {
  switch (level) {
    case ClansLogic::MemberAccessLevel::Moder:
      return Colour::FromBytes(193, 150, 251);
    case ClansLogic::MemberAccessLevel::Admin:
    case ClansLogic::MemberAccessLevel::Owner:
      return Colour::FromBytes(149, 193, 31);
    default:
      // Levels without a colour of their own get Clear() here, not the white that the access types
      // fall back on.
      return Colour::Clear();
  }
}

Colour UIUtils::ParseColorFromHEX(std::uint32_t hex) {
  // Red is in the highest byte and alpha in the lowest: 0xFF8000C0 gives 255, 128, 0 and 192. A
  // value written with six digits, such as 0xFF8000, would be read as red 0, green 255, blue 128
  // and alpha 0.
  const auto byte = [hex](int shift) { return static_cast<int>(hex >> shift & 0xFF); };
  return Colour::FromBytes(byte(24), byte(16), byte(8), byte(0));
}

// ---- texts

std::string UIUtils::ToRoman(int n) {
  static constexpr const char* NUMERALS[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"};
  // The table starts at 1, hence n - 1: 4 reads NUMERALS[3], which is "IV". Numbers outside 1 to
  // 10, such as 0 or 11, come out in ordinary digits.
  return n >= 1 && n <= 10 ? NUMERALS[n - 1] : std::to_string(n);
}
std::string UIUtils::AddSign(float value) {
  // A negative number brings its own minus, and zero gets no sign.
  return Format(value > 0 ? "+{0}" : "{0}", value);
}
std::string UIUtils::GetGrenadeSystemNameForUI(const std::string& grenadeSystemName) {
  // These two variants go under the name of the plain M67; other names pass through unchanged.
  return grenadeSystemName == "Halloween" || grenadeSystemName == "M67_NewYear" ? "M67" : grenadeSystemName;
}

// ---- whether a picture keeps its proportions

void UIUtils::SetFixedAspectAccordingToBankItemType(const TextureRef& texture, BankPackageItemType type) {
  if (!texture) {
    return;
  }
  using enum BankPackageItemType;
  // Both groups are written out, and a type in neither leaves the texture's setting as it was. A
  // new type therefore has to be added to one of them to have a defined look.
  switch (type) {
    case WEAR:
    case GRENADE:
    case BOOSTER:
    case VCUR:
    case RCUR:
    case PCUR:
      texture->SetFixedAspect(true);
      break;
    case NONE:
    case WEAPON:
    case ENHANCER:
    case BLUEPRINT:
    case WEAPON_PART:
    case KILLSTREAK:
    case CARD:
      texture->SetFixedAspect(false);
      break;
    default:;
  }
}

void UIUtils::SetFixedAspectAccordingToChestDropType(const TextureRef& texture, FakeChestDrop type) {
  if (!texture) {
    return;
  }
  using enum FakeChestDrop;
  switch (type) {
    case VCUR:
    case RCUR:
    case EXP:
    case PCUR:
    case BOOSTER:
    case BLUEPRINT_WEAR:
    case GRENADE:
      texture->SetFixedAspect(true);
      break;
    // Here, by contrast, each type not listed above loses the fixed aspect, so a texture used
    // again never keeps the setting of its last drop.
    default:
      texture->SetFixedAspect(false);
  }
}

}  // namespace GameUI
