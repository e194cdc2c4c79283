#pragma once

#include "data/catalogue/Cards.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/progression/SelectableTab.h"
#include "ui/shop/CellList.h"

namespace GameUI {

class MedalScrollViewItem;

// Lets the player choose the two medals of his profile. It sends nothing: its opener reads the choices once it is
// hidden.
class MedalsWindow : public WindowBase {
 public:
  void Fill(MedalSlotNumber slot);
  void OnSlot1Clicked() { Fill(MedalSlotNumber::First); }
  void OnSlot2Clicked() { Fill(MedalSlotNumber::Second); }

  MedalSlotNumber SelectedSlot() const { return _selectedSlot; }
  // None until he has tapped one for that slot.
  const std::shared_ptr<Medal>& SelectedMedal_1() const { return _selectedMedals[0]; }
  const std::shared_ptr<Medal>& SelectedMedal_2() const { return _selectedMedals[1]; }

 protected:
  void OnEnabled() override;

 private:
  std::shared_ptr<Medal>& Choice() { return _selectedMedals[_selectedSlot == MedalSlotNumber::Second]; }
  void OnMedalItemClicked(MedalScrollViewItem& clicked);

  CellList _list;
  SelectableTab _slot1;
  SelectableTab _slot2;
  MedalSlotNumber _selectedSlot = MedalSlotNumber::First;
  engine::Ref<MedalScrollViewItem> _selectedMedalView;
  std::array<std::shared_ptr<Medal>, 2> _selectedMedals;

  COMPONENT(MedalsWindow, WindowBase)
  FIELDS(_list, _slot1, _slot2)
  METHODS(OnSlot1Clicked, OnSlot2Clicked)
};

}  // namespace GameUI
