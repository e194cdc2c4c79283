#pragma once

#include <functional>

#include "engine/core/Component.h"

namespace engine {
class LocalisedLabel;
}

namespace GameUI {

class ShopItemStateView;

// The cell that stands for no item, where the player picks one for a place.
class EmptyJexItemView : public engine::Component {
 public:
  void InitCallbacks(std::function<void()> onItemClicked) { _onItemClickedHandler = std::move(onItemClicked); }
  virtual void Fill() {}
  // Whether the place is empty.
  void SetEquippedState(bool equipped) { _equippedState->SetActive(equipped); }
  void Select() { _selectedState->SetActive(true); }
  void Deselect() { _selectedState->SetActive(false); }
  void OnItemClicked();

 private:
  engine::Ref<engine::Object> _selectedState;
  engine::Ref<engine::Object> _equippedState;
  std::function<void()> _onItemClickedHandler;

  COMPONENT(EmptyJexItemView, engine::Component)
  FIELDS(_selectedState, _equippedState)
  METHODS(OnItemClicked)
};

using CardEmptyItemView = EmptyJexItemView;
using FlagEmptyItemView = EmptyJexItemView;

// The same with a name, and with the looks of an item's cell.
class EmptyJexItemScrollListItem : public engine::Component {
 public:
  using ClickHandler = std::function<void(EmptyJexItemScrollListItem&)>;

  void Fill(const std::string& nameTerm, bool isEquipped, ClickHandler onItemClicked);
  virtual void Select();
  virtual void Deselect();
  void OnItemClicked();

 private:
  engine::Ref<ShopItemStateView> _selectedState;
  engine::Ref<ShopItemStateView> _equippedState;
  engine::Ref<ShopItemStateView> _unequippedState;
  engine::Ref<engine::LocalisedLabel> _nameLoc;
  ClickHandler _onItemClicked;

  COMPONENT(EmptyJexItemScrollListItem, engine::Component)
  FIELDS(_selectedState, _equippedState, _unequippedState, _nameLoc)
  METHODS(OnItemClicked)
};

}  // namespace GameUI
