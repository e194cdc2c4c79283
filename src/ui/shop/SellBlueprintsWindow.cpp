/*
 * Keeps what Init is given, replacing the blueprint and handler of an earlier call.
 */
#include "ui/shop/SellBlueprintsWindow.h"

namespace GameUI {

REGISTER(SellBlueprintsWindow)

void SellBlueprintsWindow::Init(std::shared_ptr<Blueprint> selectBp, std::function<void()> onSoldHandler) {
  _selectBp = std::move(selectBp);
  _onSoldHandler = std::move(onSoldHandler);
}

}  // namespace GameUI
