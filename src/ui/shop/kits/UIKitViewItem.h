/*
 * Declares the cell for one kit, which remembers the kit and which of its weapons to picture. Fill
 * must come first; after that UpdateView alone is enough to redraw, for instance when another kit
 * is selected. A click passes the cell itself to the callback, which gets at the kit through
 * KitModel.
 */
#pragma once

#include <functional>
#include <memory>

#include "engine/core/Component.h"
#include "engine/math/Colour.h"
#include "profile/WeaponSlot.h"

class UserKit;
namespace engine {
class Label;
class LocalisedLabel;
class LocalisedParams;
class SpriteWidget;
}  // namespace engine

namespace GameUI {

class BigPriceView;

// One kit in the list: its number and one of its weapons, or a lock and its price.
class UIKitViewItem : public engine::Component {
 public:
  void InitCallbacks(std::function<void(UIKitViewItem&)> onItemClicked) { _onItemClicked = std::move(onItemClicked); }
  void Fill(std::shared_ptr<UserKit> kit, WeaponSlot::SlotType slotToShow);
  const std::shared_ptr<UserKit>& KitModel() const { return _kitModel; }
  void UpdateView();
  void OnItemClicked();

 private:
  engine::Ref<engine::Object> _unselectedState;
  engine::Ref<engine::Object> _selectedState;
  engine::Ref<engine::Object> _lockedState;
  // On for a bought kit, together with either the selected or the unselected state.
  engine::Ref<engine::Object> _unlockedStateObj;
  engine::Ref<engine::LocalisedParams> _kitNumLocParams;
  engine::Ref<engine::Label> _kitNumLabel;
  engine::Colour _kitNumColor{1, 1, 1, 1};
  engine::Colour _kitNumSelectedColor{1, 1, 1, 1};
  engine::Ref<engine::LocalisedLabel> _kitNameLocLabel;
  engine::Ref<engine::SpriteWidget> _wpnSprite;
  engine::Colour _wpnSpriteColor{1, 1, 1, 1};  // while it is selected
  engine::Ref<BigPriceView> _priceView;

  // Null until Fill, and needed by both UpdateView and OnItemClicked.
  std::shared_ptr<UserKit> _kitModel;
  // Fill never stores None here but puts Main in its place.
  WeaponSlot::SlotType _wpnSlotToShow = WeaponSlot::SlotType::Main;
  std::function<void(UIKitViewItem&)> _onItemClicked;

  COMPONENT(UIKitViewItem, engine::Component)
  FIELDS(_unselectedState, _selectedState, _lockedState, _unlockedStateObj, _kitNumLocParams, _kitNumLabel,
         _kitNumColor, _kitNumSelectedColor, _kitNameLocLabel, _wpnSprite, _wpnSpriteColor, _priceView)
  METHODS(OnItemClicked)
};

}  // namespace GameUI
