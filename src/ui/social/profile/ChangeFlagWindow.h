#pragma once

#include "ui/framework/windows/WindowBase.h"

namespace engine {
class Arranger;
}

namespace GameUI {

class EmptyJexItemView;

// Lets the player choose his flag. Its opener reads the choice once it is hidden.
class ChangeFlagWindow : public WindowBase {
 public:
  void Fill(int selected_flag_id);
  // 0 for none.
  int SelectedId() const { return _selectedId; }

 private:
  void Select(int flagID);

  engine::Ref<engine::Arranger> _flagsGrid;
  engine::Ref<EmptyJexItemView> _emptyItemView;
  int _selectedId = 0;

  COMPONENT(ChangeFlagWindow, WindowBase)
  FIELDS(_flagsGrid, _emptyItemView)
};

}  // namespace GameUI
