/*
 * Shows a system popup through the Android plugin and brings the click back to the game.
 * ShowInfoPopup wraps the caller's handler in a listener object and hands that over with the texts
 * and the id.
 */
#include "platform/AndroidNativeUIProxy.h"

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace AndroidNativePlugins {

using engine::NativeArguments;

void AndroidNativeUIProxy::ShowInfoPopup(const std::string& title, const std::string& msg, const std::string& okBtn,
                                         int popupID, std::function<void(int)> onOKBtnClickedHandler) {
  const auto listener = std::make_shared<engine::NativeMethods>("com.sorvikgames.nativeui.InfoPopupResultHandler");
  listener->On("onOKBtnClickedHandler", [handler = std::move(onOKBtnClickedHandler)](const NativeArguments& arguments) {
    const int id = std::get<std::int32_t>(arguments.at(0));
    engine::Log::Info(Format("[AndroidNativeUIProxy] The OK button of popup {0} was clicked", id));
    // The job carries its own copies of handler and id, so it needs neither the listener nor the
    // arguments when it runs.
    engine::PostToMainThread([handler, id] { handler(id); });
    return engine::NativeValue();
  });
  Call("showInfoPopup",
       {Text(title), Text(msg), Text(okBtn), std::int32_t{popupID}, std::shared_ptr<engine::NativeObject>(listener)});
}

}  // namespace AndroidNativePlugins
