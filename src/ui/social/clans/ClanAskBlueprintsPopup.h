/*
 * Declares the popup for asking the clan for blueprints, in three levels: the popup, a container
 * for each group of items and a cell for each blueprint. Data goes down through the Fill methods
 * and the choice comes back through stored handlers. The handlers are called without a test for
 * emptiness, so they have to be set before a click can arrive.
 */
#pragma once

#include <functional>

#include "ui/framework/popups/PopupInfo.h"
#include "ui/shop/items/ItemCells.h"
#include "ui/shop/upgrades/BlueprintPanels.h"

namespace engine {
class Arranger;
class ScrollView;
}  // namespace engine

namespace GameUI::Popups {

// One kind of blueprints. It can be asked for only by who has one of them.
class ClanAskBlueprintsPopupScrollItem : public BaseJexItemViewItem {
 public:
  using Handler = std::function<void(const ClanAskBlueprintsPopupScrollItem&)>;

  using BaseJexItemViewItem::Fill;
  // Sets both the blueprint and the handler, so it must run before OnItemClicked or any use of
  // BlueprintModel.
  void Fill(const std::shared_ptr<Blueprint>& bp, Handler onClickHandler);
  const std::shared_ptr<Blueprint>& BlueprintModel() const { return _blueprint; }
  void OnItemClicked() override;

 private:
  engine::Ref<UpgradeRankPanel> _rankPanel;
  engine::Ref<BlueprintUpgradeProgressPanel> _bpProgress;
  engine::Ref<engine::Widget> _alphaWidget;
  // The alpha of a cell whose blueprint count is 0; from one upwards the cell gets 1.
  float _zeroCountAlpha = 0.4f;
  std::shared_ptr<Blueprint> _blueprint;
  Handler _onClickHandler;

  COMPONENT(ClanAskBlueprintsPopupScrollItem, BaseJexItemViewItem)
  FIELDS(_rankPanel, _bpProgress, _alphaWidget, _zeroCountAlpha)
  METHODS(OnItemClicked)
};

// The cells of weapons, or of wears, under their title.
class ClanAskBlueprintsPopupScrollContainer : public engine::Component {
 public:
  using Handler = ClanAskBlueprintsPopupScrollItem::Handler;

  void InitCallbacks(Handler onBPItemClicked) { _onBPItemClicked = std::move(onBPItemClicked); }
  // The list may be empty: the title stays and _emptyNote is shown.
  void Fill(const std::vector<std::shared_ptr<Blueprint>>& bpItems, const std::string& containerNameTerm);

 private:
  engine::Ref<engine::LocalisedLabel> _containerLocName;
  engine::Ref<engine::Arranger> _table;
  engine::Ref<engine::Object> _emptyNote;
  Handler _onBPItemClicked;

  COMPONENT(ClanAskBlueprintsPopupScrollContainer, engine::Component)
  FIELDS(_containerLocName, _table, _emptyNote)
};

// Lets the player choose the blueprints that he asks his clan for.
class ClanAskBlueprintsPopup : public PopupInfo {
 public:
  // The handler gets the chosen blueprint just before the popup destroys itself. Closing with the
  // button doesn't call it.
  void InitCallback(std::function<void(const Blueprint&)> bpChoiceHandler);
  void Fill();
  void OnCloseBtnClicked() override { Destroy(); }

 private:
  void OnBPItemClicked(const ClanAskBlueprintsPopupScrollItem& item);

  engine::Ref<engine::Arranger> _mainTable;
  engine::Ref<engine::ScrollView> _scrollView;
  engine::Ref<engine::LocalisedParams> _warningMsgLocParams;
  std::function<void(const Blueprint&)> _bpChoiceHandler;

  COMPONENT(ClanAskBlueprintsPopup, PopupInfo)
  FIELDS(_mainTable, _scrollView, _warningMsgLocParams)
  METHODS(OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
