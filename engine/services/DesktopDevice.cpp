/*
 * Builds the objects that answer native calls on a desktop. Class hands out the activity, whose
 * getters hand out the managers made in the constructor. The managers' methods read and change the
 * device's public lists and sets, so a change made there shows in the next call. Answers to a
 * listener go through CallBack to the foreign thread. Arguments are found by their place, so their
 * order has to match the caller's.
 */
#include "engine/services/DesktopDevice.h"

#include "engine/core/App.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/services/ForeignThread.h"

namespace engine {
namespace {

using Arguments = NativeArguments;

// Takes the exact type and converts nothing: a 32-bit 5 where 64 bits are asked for throws
// BadCast. A missing place throws from at.
template <class T>
T Number(const Arguments& arguments, std::size_t place) {
  if (const auto* number = std::get_if<T>(&arguments.at(place))) {
    return *number;
  }
  throw BadCast("Argument " + std::to_string(place) + " is of another type");
}

// As on a device, the answer comes on the system's thread.
void CallBack(const NativeValue& listener, const std::string& method, Arguments arguments) {
  // A listener without an object gets no answer. The captured pointer keeps the object alive until
  // the call has run.
  if (const std::shared_ptr<NativeObject> object = ObjectOf(listener)) {
    RunOnForeignThread([object, method, arguments = std::move(arguments)] { object->Call(method, arguments); });
  }
}

}  // namespace

DesktopDevice::DesktopDevice() : Activity(std::make_shared<NativeMethods>("activity")) {
  // The object is made once and captured, so a getter gives the same manager at every call.
  const auto manager = [this](const std::string& getter, std::shared_ptr<NativeMethods> object) {
    Activity->On(getter, [object](const Arguments&) { return std::shared_ptr<NativeObject>(object); });
  };
  manager("getLocalNotificationsManager", MakeNotifications());
  manager("getNativeUIManager", MakePopups());
  manager("getPackagesManager", MakePackages());
  manager("getPermissionsManager", MakePermissions());
  manager("getVibrationController", MakeVibration());
  manager("getContentResolver", std::make_shared<NativeMethods>("settings"));
  Activity->On("closeApp", [](const Arguments&) {
    App::Quit();
    return NativeValue();
  });
}

// Makes a new class object at each call, though the activity in it is the shared one. An unknown
// name gives null, and so does the player class while Activity is none.
std::shared_ptr<NativeObject> DesktopDevice::Class(const std::string& name) {
  auto type = std::make_shared<NativeMethods>(name);
  if (name == PLAYER_CLASS && Activity != nullptr) {
    type->Set("currentActivity", std::shared_ptr<NativeObject>(Activity));
  } else if (name == VERSION_CLASS) {
    type->Set("SDK_INT", std::int32_t{App::SdkLevel()});
  } else if (name == SECURE_SETTINGS_CLASS) {
    // The setting's name is read from place 1; place 0 is left unread.
    type->On("getString", [](const Arguments& a) { return TextOf(a.at(1)) == "android_id" ? App::DeviceId() : ""; });
  } else {
    return nullptr;
  }
  return type;
}

// Both ways of scheduling write to one list. cancelAll empties it and answers how many there were,
// so 3 for three waiting ones.
std::shared_ptr<NativeMethods> DesktopDevice::MakeNotifications() {
  auto manager = std::make_shared<NativeMethods>("notifications");
  const auto schedule = [this](const Arguments& a) {
    const int id = Number<std::int32_t>(a, 0);
    // An id is kept once: scheduling 7 again removes the earlier entry and adds the new one at the
    // end.
    std::erase_if(Notifications, [id](const ScheduledNotification& other) { return other.Id == id; });
    // Place 6 is not read. The picture is at place 7, so it is taken only when there are at least
    // eight arguments.
    Notifications.push_back({id, TextOf(a.at(1)), TextOf(a.at(2)), TextOf(a.at(3)), Number<std::int64_t>(a, 4),
                             Number<std::int64_t>(a, 5), a.size() > 7 ? TextOf(a[7]) : std::string()});
    return NativeValue();
  };
  manager->On("createChannel", [](const Arguments&) { return NativeValue(); })
      .On("scheduleSimpleNotification", schedule)
      .On("scheduleNotificationWithLargeImage", schedule)
      .On("cancelNotification",
          [this](const Arguments& a) {
            const int id = Number<std::int32_t>(a, 0);
            std::erase_if(Notifications, [id](const ScheduledNotification& other) { return other.Id == id; });
            return NativeValue();
          })
      .On("cancelAll",
          [this](const Arguments&) { return static_cast<std::int32_t>(std::exchange(Notifications, {}).size()); });
  return manager;
}

std::shared_ptr<NativeMethods> DesktopDevice::MakePopups() {
  auto manager = std::make_shared<NativeMethods>("popups");
  // The listener comes right after the id: places 3 and 4 for an info popup, 4 and 5 for a
  // question. The id is handed back with the answer.
  const auto show = [this](const Arguments& a, std::size_t id, bool canRefuse) {
    Popups.push_back(TextOf(a.at(0)) + ": " + TextOf(a.at(1)));
    Log::Info("[Device] Popup " + Popups.back());
    // AnswersOk matters only where canRefuse is true; an info popup is answered with OK even when
    // it is false.
    CallBack(a.at(id + 1), AnswersOk || !canRefuse ? "onOKBtnClickedHandler" : "onNOBtnClickedHandler", {a[id]});
    return NativeValue();
  };
  manager->On("showInfoPopup", [show](const Arguments& a) { return show(a, 3, false); })
      .On("showAskPopup", [show](const Arguments& a) { return show(a, 4, true); })
      .On("showToast", [this](const Arguments& a) {
        Toasts.push_back(TextOf(a.at(0)));
        Log::Info("[Device] Toast " + Toasts.back());
        return NativeValue();
      });
  return manager;
}

std::shared_ptr<NativeMethods> DesktopDevice::MakePackages() {
  auto manager = std::make_shared<NativeMethods>("packages");
  // Shared by the method that sets it and the one that calls it, as both outlive this function. A
  // later handler replaces the earlier one.
  auto listener = std::make_shared<NativeValue>();
  const auto openPage = [this](const Arguments& a) {
    StorePages.push_back(TextOf(a.at(0)));
    Log::Info("[Device] Store page " + StorePages.back());
    return NativeValue();
  };
  manager
      ->On("setRequestsHandler",
           [listener](const Arguments& a) {
             *listener = a.at(0);
             return NativeValue();
           })
      .On("isGPSAvailable", [](const Arguments&) { return std::int32_t{0}; })
      .On("getErrorString", [](const Arguments&) { return std::string("SUCCESS"); })
      .On("startCheckingGPSWithMakeGPSAvailable",
          [listener](const Arguments&) {
            CallBack(*listener, "onCheckGPSWithMakeGPSAvailableSuccess", {});
            return NativeValue();
          })
      .On("checkGPS", [](const Arguments&) { return true; })
      .On("isAppInstalled", [this](const Arguments& a) { return !MissingApps.contains(TextOf(a.at(0))); })
      .On("redirectToPlayMarket", openPage)
      .On("redirectToHuaweiAppGallery", openPage);
  return manager;
}

std::shared_ptr<NativeMethods> DesktopDevice::MakePermissions() {
  auto manager = std::make_shared<NativeMethods>("permissions");
  auto listener = std::make_shared<NativeValue>();
  manager
      ->On("setPermissionRequestHandler",
           [listener](const Arguments& a) {
             *listener = a.at(0);
             return NativeValue();
           })
      .On("isPermissionGranted", [this](const Arguments& a) { return !RefusedPermissions.contains(TextOf(a.at(0))); })
      .On("shouldShowRequestPermissionRationale", [](const Arguments&) { return false; })
      .On("requestPermission", [this, listener](const Arguments& a) {
        const std::string permission = TextOf(a.at(0));
        // The answer is settled here, at the time of asking; only the listener's call moves to the
        // other thread.
        CallBack(*listener, "onPermissionRequestResponseReceived",
                 {permission, !RefusedPermissions.contains(permission)});
        return NativeValue();
      });
  return manager;
}

std::shared_ptr<NativeMethods> DesktopDevice::MakeVibration() {
  auto manager = std::make_shared<NativeMethods>("vibration");
  manager->On("vibrate", [this](const Arguments& a) {
    // Without a second argument the amplitude is -1, so 200 alone is kept as {200, -1}.
    Vibrations.push_back({Number<std::int64_t>(a, 0), a.size() > 1 ? Number<std::int32_t>(a, 1) : -1});
    return NativeValue();
  });
  return manager;
}

}  // namespace engine
