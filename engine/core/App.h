#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/math/Rectangle.h"
#include "engine/reflect/Enum.h"

namespace engine {

NAMED_ENUM(DeviceSystem, Android, Ios, Linux)

// The program, its device and its host. What tests may replace has a setter.
class App {
 public:
  static std::string Version();
  static void SetVersion(std::string version);
  static std::string PackageId();
  static void SetPackageId(std::string id);
  // Android also on the desktop, since the back key and the web requests ask.
  static DeviceSystem Platform();
  static void SetPlatform(DeviceSystem platform);
  static int SdkLevel();
  static void SetSdkLevel(int level);
  // Lasting, made at the first start. Never logged in full.
  static std::string DeviceId();
  static void SetDeviceId(std::string id);

  // "English", and "en_US".
  static std::string Language();
  static std::string Culture();
  static void SetLanguage(std::string name, std::string culture);

  static int SystemMemoryMb();
  static int GraphicsMemoryMb();
  static std::string GraphicsName();
  static void SetMemory(int systemMb, int graphicsMb, std::string graphicsName);
  // In use now, unless a test has set it.
  static std::int64_t HeapBytes();
  static void SetHeapBytes(std::int64_t bytes);

  // Pixels, origin bottom left.
  static int ScreenWidth();
  static int ScreenHeight();
  static Rectangle SafeArea();
  static void SetScreen(int width, int height);
  static void SetSafeArea(const Rectangle& area);
  static Event<>& OnScreenChanged();

  // 0 and -1 = no limit.
  static int TargetFrameRate();
  static void SetTargetFrameRate(int rate);
  static int QualityLevel();
  static void SetQualityLevel(int level);

  // The process ends after this frame.
  static void Quit();
  // From the first OnQuit on: no singleton is made any more.
  static bool IsQuitting();
  // A quit was asked for and its frame is over.
  static bool HasQuit();
  // The frame calls it at its end.
  static void FinishQuit();
  static Event<>& OnQuitting();
  // The game goes to the background or comes back.
  static void SetPaused(bool paused);
  static void SetFocused(bool focused);
  static bool IsPaused();
  static Event<bool>& OnPaused();

  static void OpenUrl(const std::string& url);
  static void CopyText(const std::string& text);
  static std::string CopiedText();
  static bool CursorLocked();
  static void SetCursorLocked(bool locked);
  static bool CursorVisible();
  static void SetCursorVisible(bool visible);
  static std::string HostAddress();
  static bool SupportsIpv6();

  // With a slash at the end.
  static std::string DataFolder();
  static std::string CacheFolder();
  static void SetFolders(std::string data, std::string cache);
  // The paths of the files whose names match a pattern with * and ?.
  static std::vector<std::string> FindFiles(const std::string& folder, std::string_view pattern);
  static void ReclaimMemory() {}
};

}  // namespace engine
