#pragma once

#include <functional>
#include <memory>

#include "ui/framework/windows/WindowBase.h"

class Blueprint;

namespace GameUI {

// Where the player sells blueprints that are no longer needed.
class SellBlueprintsWindow : public WindowBase {
 public:
  // The blueprint that is selected at first, and who hears of each sale; both may be none.
  void Init(std::shared_ptr<Blueprint> selectBp, std::function<void()> onSoldHandler);

 private:
  std::shared_ptr<Blueprint> _selectBp;
  std::function<void()> _onSoldHandler;

  COMPONENT(SellBlueprintsWindow, WindowBase)
  FIELDS()
};

}  // namespace GameUI
