#pragma once

#include <set>

#include "engine/services/NativeBridge.h"

namespace engine {

struct ScheduledNotification {
  int Id = 0;
  std::string Title;
  std::string Text;
  std::string Channel;
  std::int64_t DelaySeconds = 0;
  std::int64_t RepeatSeconds = 0;  // 0 = once
  std::string Picture;
};

struct Vibration {
  std::int64_t Milliseconds = 0;  // 0 = the device's own
  std::int32_t Amplitude = -1;    // -1 = the device's own
};

// The device that a desktop program seems to run on: an activity with the managers that the game asks for. Everything
// is granted, installed and answered with OK; what was asked of it can be read, and all of it can be changed.
class DesktopDevice : public NativeBridge {
 public:
  DesktopDevice();

  std::shared_ptr<NativeObject> Class(const std::string& name) override;
  void Vibrate() override { Vibrations.emplace_back(); }

  // Add a method to script it; set to none to be without an activity.
  std::shared_ptr<NativeMethods> Activity;
  std::set<std::string> RefusedPermissions;
  std::set<std::string> MissingApps;
  // Whether a native popup is answered with its OK button.
  bool AnswersOk = true;

  std::vector<ScheduledNotification> Notifications;
  std::vector<Vibration> Vibrations;
  std::vector<std::string> Popups;
  std::vector<std::string> Toasts;
  std::vector<std::string> StorePages;

 private:
  std::shared_ptr<NativeMethods> MakeNotifications();
  std::shared_ptr<NativeMethods> MakePopups();
  std::shared_ptr<NativeMethods> MakePackages();
  std::shared_ptr<NativeMethods> MakePermissions();
  std::shared_ptr<NativeMethods> MakeVibration();
};

}  // namespace engine
