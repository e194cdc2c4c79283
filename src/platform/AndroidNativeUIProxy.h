#pragma once

#include <functional>

#include "platform/AndroidNativeClassProxy.h"

namespace AndroidNativePlugins {

// Popups of the device's system, for times when the game can't show its own.
class AndroidNativeUIProxy : public BaseAndroidNativeClassProxy {
 public:
  AndroidNativeUIProxy() : BaseAndroidNativeClassProxy("getNativeUIManager") {}

  // The handler gets the popup's id, on the main thread. Without the plugin nothing shows.
  void ShowInfoPopup(const std::string& title, const std::string& msg, const std::string& okBtn, int popupID,
                     std::function<void(int)> onOKBtnClickedHandler);
};

}  // namespace AndroidNativePlugins
