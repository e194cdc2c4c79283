/*
 * Keeps what the engine knows about the program, its device and its host in one State, behind
 * static methods. Some values are worked out at the first read and then kept, such as the device
 * id, the system memory and the folders; a setter called earlier takes their place. Quitting takes
 * two steps: Quit only leaves a wish, and FinishQuit tells the components, then the listeners, and
 * marks the end. Changes of pause and focus are passed on to the live components, and a new screen
 * size to the listeners. The State has no lock of its own.
 */
#include "engine/core/App.h"

#include <SDL.h>
#include <arpa/inet.h>
#include <fnmatch.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <netinet/in.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <optional>

#include "engine/core/Lifecycle.h"
#include "engine/core/Log.h"
#include "engine/text/Encoding.h"
#include "engine/text/Unicode.h"

namespace engine {

namespace {

struct State {
  // Until the program says its own.
  std::string Version = "1.0.0";
  std::string PackageId = "game";

  DeviceSystem Platform = DeviceSystem::Android;
  int SdkLevel = 30;
  std::string DeviceId;
  std::string Language = "English";
  std::string Culture = "en_US";
  // 0 = not measured yet.
  int SystemMemory = 0;
  int GraphicsMemory = 512;
  std::string GraphicsName = "None";
  // Empty = ask the allocator at each call.
  std::optional<std::int64_t> HeapBytes;
  int Width = 1280;
  int Height = 720;
  Rectangle SafeArea;
  // Until an area is set, the whole screen counts as safe.
  bool OwnSafeArea = false;
  int FrameRate = -1;
  int Quality = 0;
  bool QuitAsked = false;
  bool Quitting = false;
  bool HasQuit = false;
  bool Paused = false;
  bool Focused = true;
  std::string Copied;
  bool CursorLocked = false;
  bool CursorVisible = true;
  std::string DataFolder;
  std::string CacheFolder;
  Event<> OnScreenChanged;
  Event<> OnQuitting;
  Event<bool> OnPaused;
};
State& Shared() {
  // Never deleted, so destructors of static objects can still ask for it while the process ends.
  static State* state = new State;
  return *state;
}

// Takes the variable only if it holds an absolute path, then HOME, then /tmp. With XDG_DATA_HOME
// unset and HOME=/home/me, the data folder is "/home/me/.local/share/game/". If the folder can't
// be made, nothing is thrown and the path is returned all the same.
std::string FolderFor(const char* variable, const char* below) {
  const char* base = std::getenv(variable);
  const char* home = std::getenv("HOME");
  std::string folder = base != nullptr && *base == '/' ? std::string(base)
                       : home != nullptr               ? std::string(home) + below
                                                       : std::string("/tmp");
  folder += "/" + Shared().PackageId + "/";
  std::error_code failed;
  std::filesystem::create_directories(folder, failed);
  return folder;
}

}  // namespace

std::string App::Version() {
  return Shared().Version;
}
void App::SetVersion(std::string version) {
  Shared().Version = std::move(version);
}
std::string App::PackageId() {
  return Shared().PackageId;
}
// Has to come before the first use of DataFolder or CacheFolder: both build the id into their path
// once and keep it.
void App::SetPackageId(std::string id) {
  Shared().PackageId = std::move(id);
}
DeviceSystem App::Platform() {
  return Shared().Platform;
}
void App::SetPlatform(DeviceSystem platform) {
  Shared().Platform = platform;
}
int App::SdkLevel() {
  return Shared().SdkLevel;
}
void App::SetSdkLevel(int level) {
  Shared().SdkLevel = level;
}

std::string App::DeviceId() {
  // A reference into the State, so what is read or made below is also what later calls return.
  std::string& id = Shared().DeviceId;
  if (id.empty()) {
    const std::string path = DataFolder() + "device";
    std::getline(std::ifstream(path), id);
    // A missing, empty or cut-off file counts as no id, and a new one is written over it.
    if (id.size() < 16) {
      std::string bytes(16, '\0');
      std::ifstream("/dev/urandom", std::ios::binary).read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
      id = ToLower(ToHex(bytes));
      // A file made under this mask is closed to the group and to others. The mask belongs to the
      // whole process, so it is put back at once.
      const mode_t old = umask(077);
      std::ofstream(path) << id << '\n';
      umask(old);
    }
    Log::HideText(id);
  }
  return id;
}
// After an empty id the next DeviceId goes to the file again.
void App::SetDeviceId(std::string id) {
  Shared().DeviceId = std::move(id);
  Log::HideText(Shared().DeviceId);
}

std::string App::Language() {
  return Shared().Language;
}
std::string App::Culture() {
  return Shared().Culture;
}
void App::SetLanguage(std::string name, std::string culture) {
  Shared().Language = std::move(name);
  Shared().Culture = std::move(culture);
}

int App::SystemMemoryMb() {
  if (Shared().SystemMemory == 0) {
    // Dividing the pages first keeps the product small enough for a 32-bit long: 2097152 pages of
    // 4096 bytes give 2048 * 4096 / 1024 = 8192 MB.
    Shared().SystemMemory = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
  }
  return Shared().SystemMemory;
}
int App::GraphicsMemoryMb() {
  return Shared().GraphicsMemory;
}
std::string App::GraphicsName() {
  return Shared().GraphicsName;
}
// A systemMb of 0 makes the next SystemMemoryMb measure again.
void App::SetMemory(int systemMb, int graphicsMb, std::string graphicsName) {
  Shared().SystemMemory = systemMb;
  Shared().GraphicsMemory = graphicsMb;
  Shared().GraphicsName = std::move(graphicsName);
}
std::int64_t App::HeapBytes() {
  // The allocator is asked even when a set value wins, because value_or evaluates its argument
  // first.
  return Shared().HeapBytes.value_or(static_cast<std::int64_t>(mallinfo2().uordblks));
}
void App::SetHeapBytes(std::int64_t bytes) {
  Shared().HeapBytes = bytes;
}

int App::ScreenWidth() {
  return Shared().Width;
}
int App::ScreenHeight() {
  return Shared().Height;
}
Rectangle App::SafeArea() {
  const State& state = Shared();
  return state.OwnSafeArea ? state.SafeArea
                           : Rectangle{0, 0, static_cast<float>(state.Width), static_cast<float>(state.Height)};
}
void App::SetScreen(int width, int height) {
  State& state = Shared();
  // A size of 0 or less is ignored, and so is an unchanged one. Listeners are called after both
  // numbers are stored, so they never see a mixed pair. A safe area that was set stays as it is.
  if (width > 0 && height > 0 && (state.Width != width || state.Height != height)) {
    state.Width = width;
    state.Height = height;
    state.OnScreenChanged();
  }
}
// Unlike SetScreen, this tells the listeners even if the area is the same.
void App::SetSafeArea(const Rectangle& area) {
  Shared().SafeArea = area;
  Shared().OwnSafeArea = true;
  Shared().OnScreenChanged();
}
Event<>& App::OnScreenChanged() {
  return Shared().OnScreenChanged;
}

int App::TargetFrameRate() {
  return Shared().FrameRate;
}
void App::SetTargetFrameRate(int rate) {
  Shared().FrameRate = rate;
}
int App::QualityLevel() {
  return Shared().Quality;
}
void App::SetQualityLevel(int level) {
  Shared().Quality = std::max(level, 0);
}

void App::Quit() {
  // Nothing stops here; the present frame goes on until FinishQuit.
  Shared().QuitAsked = true;
}
bool App::IsQuitting() {
  return Shared().Quitting;
}
bool App::HasQuit() {
  return Shared().HasQuit;
}
Event<>& App::OnQuitting() {
  return Shared().OnQuitting;
}
void App::FinishQuit() {
  State& state = Shared();
  if (state.QuitAsked && !state.Quitting) {
    // Set before the callbacks, so that they see IsQuitting as true and a second call, even from
    // inside one of them, does nothing.
    state.Quitting = true;
    Lifecycle::ForAllLive(&Lifecycle::Quit);
    Guarded([&] { state.OnQuitting(); });
    state.HasQuit = true;
  }
}

void App::SetPaused(bool paused) {
  // A repeated call is dropped, so each change is told once. The flag changes first, and IsPaused
  // already gives the new value inside the callbacks; components hear of it before the listeners.
  if (Shared().Paused != paused) {
    Shared().Paused = paused;
    // Lambdas without captures turn into one type of plain function pointer, which is why the
    // value is written out in each.
    Lifecycle::ForAllLive(paused ? [](Component& component) { Lifecycle::Pause(component, true); }
                                 : [](Component& component) { Lifecycle::Pause(component, false); });
    Guarded([&] { Shared().OnPaused(paused); });
  }
}
void App::SetFocused(bool focused) {
  // There is no check for a change, so components are told at each call.
  Shared().Focused = focused;
  Lifecycle::ForAllLive(focused ? [](Component& component) { Lifecycle::Focus(component, true); }
                                : [](Component& component) { Lifecycle::Focus(component, false); });
}
bool App::IsPaused() {
  return Shared().Paused;
}
Event<bool>& App::OnPaused() {
  return Shared().OnPaused;
}

void App::OpenUrl(const std::string& url) {
  if (!url.starts_with("https://") && !url.starts_with("http://")) {
    Log::Warning("Only web addresses are opened");
    return;
  }
  if (SDL_OpenURL(url.c_str()) != 0) {
    Log::Warning(std::string("The address can't be opened: ") + SDL_GetError());
  }
}
void App::CopyText(const std::string& text) {
  // Kept here too, so that CopiedText works when the clipboard doesn't. It never returns what
  // another program copied.
  Shared().Copied = text;
  SDL_SetClipboardText(text.c_str());  // fails without a window, and then nobody else could read it
}
std::string App::CopiedText() {
  return Shared().Copied;
}
// Without the focus the pointer belongs to somebody else, whatever the game wishes.
bool App::CursorLocked() {
  return Shared().CursorLocked && Shared().Focused;
}
// Only the wish is stored; when the focus comes back, the lock holds again without another call.
void App::SetCursorLocked(bool locked) {
  Shared().CursorLocked = locked;
}
bool App::CursorVisible() {
  return Shared().CursorVisible;
}
void App::SetCursorVisible(bool visible) {
  Shared().CursorVisible = visible;
}

namespace {
// The first address of this family that leads out of the machine.
std::string FindAddress(int family) {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) {
    return {};
  }
  // Frees the list on each way out of the loop.
  const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> kept(all, freeifaddrs);
  for (const ifaddrs* one = all; one != nullptr; one = one->ifa_next) {
    // An interface without an address has a null pointer here.
    if (one->ifa_addr == nullptr || one->ifa_addr->sa_family != family || (one->ifa_flags & IFF_LOOPBACK) != 0) {
      continue;
    }
    char text[INET6_ADDRSTRLEN] = "";
    if (family == AF_INET) {
      inet_ntop(family, &reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text);
    } else {
      const in6_addr& address = reinterpret_cast<const sockaddr_in6*>(one->ifa_addr)->sin6_addr;
      // Such an address reaches only the same link, so a machine with nothing else counts as one
      // without IPv6.
      if (IN6_IS_ADDR_LINKLOCAL(&address)) {
        continue;
      }
      inet_ntop(family, &address, text, sizeof text);
    }
    return text;
  }
  return {};
}
}  // namespace

std::string App::HostAddress() {
  const std::string address = FindAddress(AF_INET);
  return address.empty() ? "127.0.0.1" : address;
}
bool App::SupportsIpv6() {
  return !FindAddress(AF_INET6).empty();
}

std::string App::DataFolder() {
  if (Shared().DataFolder.empty()) {
    Shared().DataFolder = FolderFor("XDG_DATA_HOME", "/.local/share");
  }
  return Shared().DataFolder;
}
std::string App::CacheFolder() {
  if (Shared().CacheFolder.empty()) {
    Shared().CacheFolder = FolderFor("XDG_CACHE_HOME", "/.cache");
  }
  return Shared().CacheFolder;
}
// Both need the slash at the end, since names are appended directly, as in DeviceId. No folder is
// made here, and an empty string brings back the default at the next read.
void App::SetFolders(std::string data, std::string cache) {
  Shared().DataFolder = std::move(data);
  Shared().CacheFolder = std::move(cache);
}

std::vector<std::string> App::FindFiles(const std::string& folder, std::string_view pattern) {
  std::vector<std::string> found;
  std::error_code failed;
  // A folder that can't be opened gives an empty list, not an exception. Folders below are not
  // searched.
  for (const auto& entry : std::filesystem::directory_iterator(folder, failed)) {
    if (entry.is_regular_file(failed) &&
        fnmatch(std::string(pattern).c_str(), entry.path().filename().c_str(), 0) == 0) {
      found.push_back(entry.path().string());
    }
  }
  // The file system promises no order, so sorting makes the result repeatable.
  std::sort(found.begin(), found.end());
  return found;
}

}  // namespace engine
