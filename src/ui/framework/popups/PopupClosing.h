#pragma once

#include <any>
#include <memory>
#include <string>

#include "ui/framework/popups/PopupInfo.h"

namespace GameUI {

// Lets a routine wait until a popup is closed, and tells how. Without a popup there is nothing to wait for.
//
//   PopupClosing closing(popup);
//   co_await closing;
//   if (closing.Result() == ...
class PopupClosing : public engine::Wait {
 public:
  explicit PopupClosing(const engine::Ref<PopupInfo>& popup) : _popup(popup) {
    if (popup) {
      popup->AddDestroyEventListener(
          [outcome = _outcome](const std::string& result, const std::any& data) { *outcome = {result, data}; });
    }
  }

  bool KeepWaiting() override { return static_cast<bool>(_popup); }
  const std::string& Result() const { return _outcome->first; }
  // Null for data of another type, and without any.
  template <class T>
  const T* Data() const {
    return std::any_cast<T>(&_outcome->second);
  }

 private:
  using Outcome = std::pair<std::string, std::any>;

  engine::Ref<PopupInfo> _popup;
  std::shared_ptr<Outcome> _outcome = std::make_shared<Outcome>();
};

}  // namespace GameUI
