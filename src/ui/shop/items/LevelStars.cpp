/*
 * Draws how far an item has come in its chain of upgrades. ChainPlace looks up the item's level
 * and the last one, LevelStars::Fill turns them into two numbers, and FillActiveLevel shows either
 * the big star or a row of small ones, which WeaponLevelItem colours.
 */
#include "ui/shop/items/LevelStars.h"

#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Pictures.h"
#include "ui/framework/widgets/GUIHelper.h"

namespace GameUI {

REGISTER(WeaponLevelItem)
REGISTER(LevelStars)

ChainPlace::ChainPlace(IUpgradableJexItem& item)
    : Last(ShopManager::Instance()
               .UpgradesManager()
               .GetLastUpgradeLevel(item.Item().ItemType(), item.UpgradeID())
               .get()) {
  if (const std::shared_ptr<BaseUpgrade>& next = item.Upgrade()) {
    // Beside an item of his he may be lent a better one.
    const std::vector<BaseUpgrade::Ref> levels = next->GetUpgradesList();
    const auto own =
        std::ranges::find(levels, &item.Item(), [](const auto& level) { return level->RewardShopItem().get(); });
    // The place in the list counts only for a bought item; otherwise the highest owned level is
    // taken, and the next one if there is none.
    const BaseUpgrade* reached = item.Item().IsBuyed() && own != levels.end() ? own->get() : next->GetLastOwnedLevel();
    Current = reached != nullptr ? reached : next.get();
  }
}

void WeaponLevelItem::Fill(bool isInactive) {
  _starSprite->SetColour(isInactive ? _starColorInactive : _starColorActive);
}

void LevelStars::Fill(IUpgradableJexItem& item) {
  const ChainPlace place(item);
  const bool isReached = item.Item().IsBuyed() || ShopUpgradesManager::IsOutgrown(item.Item());
  if (const BaseUpgrade* level = place.Current != nullptr ? place.Current : place.Last) {
    // With Rank() 1 and GetLastRankIndex(true) 4 this lights two stars of four. For the last item
    // both numbers are Rank() + 1, which brings out the big star.
    FillActiveLevel(level->Rank() + 1, place.Current != nullptr ? level->GetLastRankIndex(true) : level->Rank() + 1);
    Owner().SetActive(isReached);
  } else {
    // Equal numbers, here zeros, choose the big star.
    FillActiveLevel(0, 0);
    Owner().SetActive(isReached && item.Item().ItemType() == JexItemType::WEAPON);
  }
}

void LevelStars::FillActiveLevel(int curLvl, int maxLvl) {
  _starSpriteBig->SetActive(curLvl == maxLvl);
  _grid->Owner().SetActive(curLvl != maxLvl);
  const auto fillStar = [curLvl](int index, const engine::Ref<WeaponLevelItem>& star) {
    star->Fill(index >= curLvl);
    star->Owner().MoveToLast();
  };
  GUIHelper::FillComplicatedGUIList<WeaponLevelItem>(_grid->Owner(), maxLvl, true, fillStar);
  _grid->Reposition();
}

}  // namespace GameUI
