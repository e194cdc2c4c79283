#pragma once

#include "data/catalogue/Cards.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/social/RowList.h"

namespace GameUI {

class ChangeCardTab;
class EmptyJexItemView;

// Lets the player choose his card, one rarity at a time. It sends nothing: its opener reads the choice once it is
// hidden.
class ChangeCardWindow : public WindowBase {
 public:
  // Before it is shown, while the new cards are still marked.
  void Fill();
  void ProcessFilter();
  // 0 for none.
  int SelectedCardID() const { return _selectedCardID; }

 protected:
  void OnEnabled() override;

 private:
  void OnChangeRarity(ItemRarityType rarity);
  void Select(int cardID);

  RowList _cards;
  engine::Ref<EmptyJexItemView> _emptyItemView;
  std::vector<engine::Ref<ChangeCardTab>> _tabs;
  ItemRarityType _currentRarity = ItemRarityType::Common;
  int _selectedCardID = 0;

  COMPONENT(ChangeCardWindow, WindowBase)
  FIELDS(_cards, _emptyItemView, _tabs, _currentRarity)
};

}  // namespace GameUI
