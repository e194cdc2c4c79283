#pragma once

#include <memory>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Component.h"

class IUpgradableJexItem;
class JexItem;
class KillStreak;
class SmallNotificationView;
class Weapon;
class Wear;
namespace engine {
class Grid;
class Label;
class LocalisedLabel;
class SpriteWidget;
class Texture;
class TextureWidget;
}  // namespace engine

// The tiles that show what a kit holds. They only show; a template may leave any of their widgets out.
namespace GameUI {

class LevelStars;
class RarityView;

class BaseSlotView : public engine::Component {
 public:
  // Its frame and background.
  virtual void FillRarity(ItemRarityType rarity);
  // Its tint.
  virtual void FillRaritySprite(ItemRarityType rarity);
  void FillTexture(const engine::Ref<engine::Texture>& texture);
  // The filled look or the empty one.
  void SetSlotActive(bool active);
  void SetNewItemNotificationsCount(int count);
  void SetNewUpgradeNotificationsCount(int count);

 protected:
  // The look, the tint and the picture; none is an empty slot.
  void FillItem(const JexItem* item);

 private:
  engine::Ref<engine::TextureWidget> _texture;
  engine::Ref<engine::SpriteWidget> _frameSprite;
  engine::Ref<engine::SpriteWidget> _backgroundSprite;
  engine::Ref<engine::SpriteWidget> _raritySprite;
  engine::Ref<engine::Object> _activeSlot;
  engine::Ref<engine::Object> _emptySlot;
  engine::Ref<SmallNotificationView> _newItemNotification;
  engine::Ref<SmallNotificationView> _newUpgradeItemNotification;

  COMPONENT(BaseSlotView, engine::Component)
  FIELDS(_texture, _frameSprite, _backgroundSprite, _raritySprite, _activeSlot, _emptySlot, _newItemNotification,
         _newUpgradeItemNotification)
};

// A grenade or a booster, and how many.
class BoostSlotView : public BaseSlotView {
 public:
  void Fill(const JexItem* item, int count);
  void FillCountLabel(int count);

 private:
  engine::Ref<engine::Label> _countLabel;

  COMPONENT(BoostSlotView, BaseSlotView)
  FIELDS(_countLabel)
};

// The uniform of one side, by its name.
class SkinWearSlotView : public BaseSlotView {
 public:
  void Fill(const std::shared_ptr<Wear>& wear, JexWearType type);

 private:
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;

  COMPONENT(SkinWearSlotView, BaseSlotView)
  FIELDS(_nameLocLabel)
};

// An item with a chain of upgrades.
class UpgradableSlotView : public BaseSlotView {
 protected:
  void FillLevel(IUpgradableJexItem& item);

 private:
  engine::Ref<LevelStars> _levelStars;

  COMPONENT(UpgradableSlotView, BaseSlotView)
  FIELDS(_levelStars)
};

class WeaponSlotView : public UpgradableSlotView {
 public:
  void Fill(const std::shared_ptr<Weapon>& weapon);
  void FillName(const std::string& nameTerm);
  // Hidden below 1.
  void FillLevelLabel(int level);
  void FillRarity(ItemRarityType rarity) override;

 private:
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::Label> _levelValueLabel;
  engine::Ref<RarityView> _rarityView;

  COMPONENT(WeaponSlotView, UpgradableSlotView)
  FIELDS(_nameLocLabel, _levelValueLabel, _rarityView)
};

// A mask or an armour.
class WearSlotView : public UpgradableSlotView {
 public:
  void Fill(const std::shared_ptr<Wear>& wear);

  COMPONENT(WearSlotView, UpgradableSlotView)
  FIELDS()
};

class KillStreakSlotView : public UpgradableSlotView {
 public:
  void Fill(const std::shared_ptr<KillStreak>& killStreak);

  COMPONENT(KillStreakSlotView, UpgradableSlotView)
  FIELDS()
};

}  // namespace GameUI
