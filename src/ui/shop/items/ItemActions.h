#pragma once

#include <functional>
#include <memory>

class JexItem;

namespace GameUI {

// What the buttons of an info panel do with its item. A button without an action does nothing.
struct ItemActions {
  using Action = std::function<void(const std::shared_ptr<JexItem>&)>;

  // Takes a copy of the item, since the action may show another one.
  static void Run(const Action& action, std::shared_ptr<JexItem> item) {
    if (action) {
      action(item);
    }
  }

  Action Buy = nullptr;
  Action Craft = nullptr;
  Action Upgrade = nullptr;
  Action Equip = nullptr;
  // These lead to where the item can be had. ItemsListWindowBase knows the ways.
  Action InChests = nullptr;
  Action InBank = nullptr;
  Action InSeason = nullptr;
};

}  // namespace GameUI
