#pragma once

#include "engine/core/Component.h"
#include "ui/shop/items/ItemActions.h"

class Blueprint;
namespace engine {
class Button;
class Label;
class LocalisedLabel;
class LocalisedParams;
class Slider;
}  // namespace engine

namespace GameUI {

// How many blueprints were collected, of those that the item takes. It follows their purchases.
class BlueprintSmallPanel : public engine::Component {
 public:
  void Fill(const std::shared_ptr<Blueprint>& blueprint);
  void FillBPCount(int current, int total);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnBlueprintsBought(const std::shared_ptr<Blueprint>& blueprint, bool success);

  engine::Ref<engine::LocalisedParams> _bpCountLocParams;
  std::shared_ptr<Blueprint> _bp;

  COMPONENT(BlueprintSmallPanel, engine::Component)
  FIELDS(_bpCountLocParams)
};

// Offers to craft an item that has a blueprint, or what can be done while there are too few.
class CraftItemPanel : public engine::Component {
 public:
  void InitCallbacks(ItemActions::Action onCraftBtnClicked, ItemActions::Action onBuyBtnClicked);
  void Fill(const std::shared_ptr<JexItem>& item);
  void SetCraftPanelState(bool active) { Owner().SetActive(active); }
  const std::shared_ptr<JexItem>& JexItemModel() const { return _item; }

  void OnCraftBtnClicked() { ItemActions::Run(_onCraftBtnClicked, _item); }
  void OnBuyBtnClicked() { ItemActions::Run(_onBuyBtnClicked, _item); }

 private:
  engine::Ref<BlueprintSmallPanel> _bpPanel;
  engine::Ref<engine::Button> _craftBtn;
  engine::Ref<engine::LocalisedLabel> _craftBtnLocLabel;
  engine::Ref<engine::Button> _buyBlueprintsBtn;
  engine::Ref<engine::Button> _buyForBcurBtn;
  engine::Ref<engine::Label> _priceBcurLabel;
  ItemActions::Action _onCraftBtnClicked;
  ItemActions::Action _onBuyBtnClicked;
  std::shared_ptr<JexItem> _item;

  COMPONENT(CraftItemPanel, engine::Component)
  FIELDS(_bpPanel, _craftBtn, _craftBtnLocLabel, _buyBlueprintsBtn, _buyForBcurBtn, _priceBcurLabel)
  METHODS(OnCraftBtnClicked, OnBuyBtnClicked)
};

// A bar of the blueprints that were collected for the next step: green towards the item, blue towards an upgrade.
class BlueprintUpgradeProgressPanel : public engine::Component {
 public:
  void Fill(const Blueprint& blueprint, int neededCountToNextNotBuyedUpgrade);

 private:
  engine::Ref<engine::Slider> _slider;
  engine::Ref<engine::Label> _sliderProgressLabel;

  COMPONENT(BlueprintUpgradeProgressPanel, engine::Component)
  FIELDS(_slider, _sliderProgressLabel)
};

}  // namespace GameUI
