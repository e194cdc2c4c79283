/*
 * Opens popups at once in the menu and queues their openers elsewhere, oldest first.
 */
#include "ui/framework/popups/MenuPopups.h"

#include <utility>

#include "boot/CustomSceneManager.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI {

void MenuPopups::Show(Opener open) {
  if (!CustomSceneManager::IsCurrentSceneIsMenu()) {
    _waiting.push_back(std::move(open));
  } else if (PopupManager::Instance()) {
    open();
  }
}

// Ask IsAnyWaiting first: the queue must not be empty here.
engine::Ref<PopupInfo> MenuPopups::ShowNext() {
  const Opener open = std::move(_waiting.front());
  _waiting.pop_front();
  return open();
}

}  // namespace GameUI
