#pragma once

#include "engine/core/Component.h"
#include "engine/math/Colour.h"

class BaseUpgrade;
class IUpgradableJexItem;
namespace engine {
class Grid;
class SpriteWidget;
}  // namespace engine

namespace GameUI {

// Where an item stands in its chain of upgrades. Both are none without a chain.
struct ChainPlace {
  explicit ChainPlace(IUpgradableJexItem& item);

  // The level of an item that he has, of another one the highest that he has, else the next one; none for the last item
  // of a chain.
  const BaseUpgrade* Current = nullptr;
  const BaseUpgrade* Last = nullptr;
};

// One star of an item's level.
class WeaponLevelItem : public engine::Component {
 public:
  void Fill(bool isInactive);

 private:
  engine::Colour _starColorActive{1, 0.92156863f, 0.015686275f, 1};
  engine::Colour _starColorInactive{0.5f, 0.5f, 0.5f, 1};
  engine::Ref<engine::SpriteWidget> _starSprite;

  COMPONENT(WeaponLevelItem, engine::Component)
  FIELDS(_starColorActive, _starColorInactive, _starSprite)
};

// A star for each level of an item's chain, or one big star when all are bought.
class LevelStars : public engine::Component {
 public:
  // Shown for what the player owns. A weapon without a chain is at its best; other items without one show nothing.
  void Fill(IUpgradableJexItem& item);
  void FillActiveLevel(int curLvl, int maxLvl);

 private:
  engine::Ref<engine::Object> _starSpriteBig;
  engine::Ref<engine::Grid> _grid;

  COMPONENT(LevelStars, engine::Component)
  FIELDS(_starSpriteBig, _grid)
};

}  // namespace GameUI
