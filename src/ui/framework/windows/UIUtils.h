/*
 * Declares one shared palette and a set of stateless helpers, so that screens agree on how rarity,
 * quests, clans and achievements look and on how small texts are written. Everything is static,
 * and nothing is remembered between calls. Callers pass a rarity, an item or another game value
 * and either get a colour or text back or have the widgets they hand in changed. The constants are
 * constexpr members and therefore implicitly inline, so many sources can include them without
 * duplicate definitions.
 */
#pragma once

#include <cstdint>
#include <string>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Life.h"
#include "engine/math/Colour.h"

// A declaration is enough here because items are passed by pointer only; a source that looks
// inside one needs the full header.
class JexItem;
namespace ClansLogic {
// An enum class declared without a base has int beneath it, so it can be passed by value from this
// line alone. The full definition has to keep int as well, or the two declarations clash.
enum class ClanAccessType;
enum class MemberAccessLevel;
}  // namespace ClansLogic
namespace engine {
class Label;
class SpriteWidget;
class TextureWidget;
}  // namespace engine
namespace Quests {
class ActiveQuest;
}

namespace GameUI {

// One look for what all screens show. Widgets and items may be none.
class UIUtils {
  using Colour = engine::Colour;
  using LabelRef = engine::Ref<engine::Label>;
  using SpriteRef = engine::Ref<engine::SpriteWidget>;
  using TextureRef = engine::Ref<engine::TextureWidget>;

 public:
  // ---- of names
  static constexpr Colour COMMON_NAME_COLOR = Colour::FromBytes(198, 199, 204);
  static constexpr Colour RARE_NAME_COLOR = Colour::FromBytes(207, 87, 255);
  static constexpr Colour LEGENDARY_NAME_COLOR = Colour::FromBytes(255, 190, 76);
  static constexpr Colour SUPREME_NAME_COLOR = Colour::FromBytes(224, 68, 36);
  static constexpr Colour ANCIENT_NAME_COLOR = Colour::FromBytes(211, 105, 237);
  // The fourth byte makes these translucent: 110 of 255 is about 43 percent.
  static constexpr Colour BATTLE_REWARD_RARITY_COMMON = Colour::FromBytes(255, 255, 255, 110);
  static constexpr Colour BATTLE_REWARD_RARITY_RARE = Colour::FromBytes(255, 153, 0, 110);
  static constexpr Colour BATTLE_REWARD_RARITY_LEGENDARY = Colour::FromBytes(253, 65, 0, 110);
  static constexpr Colour ACHIEVEMENT_RANK_TEXT_COMMON = Colour::FromBytes(205, 205, 205, 110);
  // Rare and legendary repeat the battle reward values, but as separate constants: changing one
  // set leaves the other as it was.
  static constexpr Colour ACHIEVEMENT_RANK_TEXT_RARE = Colour::FromBytes(255, 153, 0, 110);
  static constexpr Colour ACHIEVEMENT_RANK_TEXT_LEGENDARY = Colour::FromBytes(253, 65, 0, 110);
  static constexpr Colour MEDAL_RARITY_COMMON = Colour::FromBytes(255, 255, 255);
  static constexpr Colour MEDAL_RARITY_RARE = Colour::FromBytes(241, 214, 107);
  // Legendary medals have a pair of colours, one for each side, where common and rare have a
  // single one.
  static constexpr Colour MEDAL_RARITY_LEGENDARY_LEFT = Colour::FromBytes(233, 36, 231);
  static constexpr Colour MEDAL_RARITY_LEGENDARY_RIGHT = Colour::FromBytes(11, 255, 59);

  // ---- rarity
  static Colour GetColorByRarityType(ItemRarityType rarity);
  static void SetLabelColorByRarityType(const LabelRef& label, ItemRarityType rarity);
  // Without an item it is common.
  static void SetLabelColorByRarityType(const LabelRef& label, const JexItem* item);
  static std::string GetLocalizationTerm(ItemRarityType rarity);
  static std::string GetRarityIconSpriteName(ItemRarityType rarity);
  static void SetFrameAndBackgroundSpritesByRarityType(ItemRarityType rarity, const SpriteRef& frameSprite,
                                                       const SpriteRef& backgroundSprite);
  // Without an item nothing changes.
  static void SetFrameAndBackgroundSpritesByRarityType(const JexItem* item, const SpriteRef& frameSprite,
                                                       const SpriteRef& backgroundSprite);
  static Colour GetFogRarityTexColor(ItemRarityType rarity);
  static Colour GetBattleRewardsRarityColorForFog(ItemRarityType rarity);
  // Both results come back through the references, so the caller provides the two variables.
  static void GetMedalRarityGradientColors(ItemRarityType rarity, Colour& left, Colour& right);
  static void GetMedalRarityGradientsPower(ItemRarityType rarity, float& topOrLeft, float& bottomOrRight);

  // ---- other colours
  static Colour GetAchievementRankTextColor(int rank);
  static Colour GetQuestRarityColor(const Quests::ActiveQuest* quest);
  static Colour GetClanAccessTypeColor(ClansLogic::ClanAccessType type);
  static Colour GetClanMemberLevelColor(ClansLogic::MemberAccessLevel level);
  // 0xRRGGBBAA
  static Colour ParseColorFromHEX(std::uint32_t hex);

  // ---- texts
  // From 1 to 10; other numbers as they are.
  static std::string ToRoman(int n);
  // "+3"; 0 and negative numbers as they are.
  static std::string AddSign(float value);
  // The grenade whose sprites stand for it.
  static std::string GetGrenadeSystemNameForUI(const std::string& grenadeSystemName);

  // ---- whether a picture keeps its proportions
  static void SetFixedAspectAccordingToBankItemType(const TextureRef& texture, BankPackageItemType type);
  static void SetFixedAspectAccordingToChestDropType(const TextureRef& texture, FakeChestDrop type);
};

}  // namespace GameUI
