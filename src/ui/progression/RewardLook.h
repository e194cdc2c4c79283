#pragma once

#include "data/catalogue/JexItem.h"
#include "engine/ui/Pictures.h"
#include "progression/SeasonsManager.h"

class ShopChest;

namespace GameUI {

// How a reward is shown: by a texture, else by a sprite.
struct RewardLook {
  using SeasonReward = Seasons::SeasonData::RewardItem;

  engine::Ref<engine::Texture> Texture;
  std::string Sprite;
  std::string Label;
  ItemRarityType Rarity = ItemRarityType::Common;

  // One that the catalogue lacks is logged, and has the error icon.
  static RewardLook Of(const SeasonReward& reward);
  // None for a reward of another kind, and for one that the catalogue lacks.
  static std::shared_ptr<JexItem> ItemOf(const SeasonReward& reward);
  // What the player would get of it now: of a thing that he has already, its credits.
  static SeasonReward Due(const SeasonReward& reward);
  static std::shared_ptr<ShopChest> FindChest(int type);
  // "1 500 credits"; the currency as its terms name it.
  static std::string Amount(int amount, const char* currency);
  // The sprite behind its label.
  std::string NameBackground() const;
  // That plate glows while the reward can be taken, so that its colours don't outshine the buttons.
  static void LightName(engine::Widget& plate, engine::Widget& label, bool isDue);
};

// Two widgets in one place, of which one shows the picture. A sprite is fitted into the size of the texture's widget.
struct RewardPicture {
  engine::Ref<engine::TextureWidget> Texture;
  engine::Ref<engine::SpriteWidget> Sprite;
  FIELDS(Texture, Sprite)

  void Show(const RewardLook& look) const;
};

}  // namespace GameUI
