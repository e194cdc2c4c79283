#pragma once

#include <functional>

#include "platform/android/AndroidNativeClassProxy.h"

namespace AndroidNativePlugins {

// Popups of the device's system, for times when the game can't show its own. Without the plugin nothing shows.
class AndroidNativeUIProxy : public BaseAndroidNativeClassProxy {
 public:
  // Gets the popup's id, on the main thread. May be empty.
  using Handler = std::function<void(int)>;

  AndroidNativeUIProxy() : BaseAndroidNativeClassProxy("getNativeUIManager") {}

  void ShowInfoPopup(const std::string& title, const std::string& msg, const std::string& okBtn, int popupID,
                     Handler onOKBtnClickedHandler);
  void ShowAskPopup(const std::string& title, const std::string& msg, const std::string& okBtn,
                    const std::string& noBtn, int popupID, Handler onOKBtnClickedHandler,
                    Handler onNOBtnClickedHandler);
  void ShowToast(const std::string& msg, int duration) { Call("showToast", {Text(msg), duration}); }
};

}  // namespace AndroidNativePlugins
