#pragma once

#include "data/catalogue/ItemTypes.h"
#include "ui/shop/items/ItemsListWindowBase.h"

namespace GameUI {

class BaseFilterButton;
class BaseFilterPanel;
class CharacterView3DContainer;
class EmptyJexItemScrollListItem;

// Masks, skins and armour. The selected mask or skin is tried on the soldier, armour has a model of its own; only the
// button changes the kit.
class WearsWindow : public ItemsListWindowBase {
 public:
  // Before it is shown. Without this call it opens where it was left.
  void InitWearTypeToSelect(JexWearType type);
  std::string WindowTitle() const override;

 protected:
  ItemActions Actions() override;
  void Listen(bool listens) override;
  void Fill() override;
  ContainedItemType StageType() const override;
  void SelectItem(const CellRef& cell) override;
  void SelectEmptyItem() override;
  void Redraw() override;
  void ShowModel(const ItemRef& item) override;
  void OnCreated() override;
  void OnDisabled() override;

 private:
  void OnWearTabSelected(BaseFilterButton& tab);
  void FillDefaultSkins();
  // Both skins have a cell beside the list that stands for wearing none. None marks neither.
  void MarkDefaultSkin(JexWearType type);
  void SelectDefaultSkin(JexWearType type);
  // The soldier, once he shows this type of wear; none for armour.
  engine::Ref<CharacterView3DContainer> SoldierFor(JexWearType type) const;
  void TakeOffTriedWears() const;

  engine::Ref<BaseFilterPanel> _tabs;
  engine::Ref<EmptyJexItemScrollListItem> _defaultSwatSkinScrollListItem;
  engine::Ref<EmptyJexItemScrollListItem> _defaultTerrorSkinScrollListItem;
  // Where the finger turns the model.
  engine::Ref<engine::Object> _3DViewerWearCollider;
  engine::Ref<engine::Object> _3DViewerCharacterCollider;

  JexWearType _tabType = JexWearType::Masks;
  ItemRef _selectedWear;

  COMPONENT(WearsWindow, ItemsListWindowBase)
  FIELDS(_tabs, _defaultSwatSkinScrollListItem, _defaultTerrorSkinScrollListItem, _3DViewerWearCollider,
         _3DViewerCharacterCollider)
};

}  // namespace GameUI
