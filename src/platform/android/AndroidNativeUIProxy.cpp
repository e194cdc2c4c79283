/*
 * Shows popups by handing the plugin the texts, an id and a listener object for the buttons. Both
 * kinds of popup share one listener interface. A click comes back with the popup's id, goes
 * through PluginListener to the main thread, is logged, and then reaches the caller's handler.
 */
#include "platform/android/AndroidNativeUIProxy.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "platform/android/PluginListener.h"

namespace AndroidNativePlugins {
namespace {

using Handler = AndroidNativeUIProxy::Handler;

// The button's name is kept as a pointer, so it must outlive the popup, as a literal does. The
// handler is tested inside, so a click is logged even when nobody handles it.
Handler Logged(const char* button, Handler handler) {
  return [button, handler = std::move(handler)](int popupID) {
    engine::Log::Info(Format("[AndroidNativeUIProxy] The {0} button of popup {1} was clicked", button, popupID));
    if (handler) {
      handler(popupID);
    }
  };
}

std::shared_ptr<engine::NativeObject> InfoPopup(Handler onOK, Handler onNO) {
  return PluginListener("com.sorvikgames.nativeui.InfoPopupResultHandler")
      .Post("onOKBtnClickedHandler", Logged("OK", std::move(onOK)))
      .Post("onNOBtnClickedHandler", Logged("NO", std::move(onNO)))
      .Object();
}

}  // namespace

void AndroidNativeUIProxy::ShowInfoPopup(const std::string& title, const std::string& msg, const std::string& okBtn,
                                         int popupID, Handler onOKBtnClickedHandler) {
  // This popup passes no NO handler: such a click would only be logged.
  Call("showInfoPopup",
       {Text(title), Text(msg), Text(okBtn), popupID, InfoPopup(std::move(onOKBtnClickedHandler), {})});
}

void AndroidNativeUIProxy::ShowAskPopup(const std::string& title, const std::string& msg, const std::string& okBtn,
                                        const std::string& noBtn, int popupID, Handler onOKBtnClickedHandler,
                                        Handler onNOBtnClickedHandler) {
  Call("showAskPopup", {Text(title), Text(msg), Text(okBtn), Text(noBtn), popupID,
                        InfoPopup(std::move(onOKBtnClickedHandler), std::move(onNOBtnClickedHandler))});
}

}  // namespace AndroidNativePlugins
