#include "client/Setup.h"

#include <malloc.h>

#include <filesystem>

#include "data/config/StaticAndConstItems.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Styles.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/settings/Settings.h"
#include "foundation/GameLayers.h"

namespace client {

namespace {

// A screen that opens draws pictures, each with megabytes for a moment. To get these from the system anew would take as
// long as the drawing.
void KeepFreedMemory() {
  constexpr int MEGABYTE = 1 << 20;
  mallopt(M_MMAP_THRESHOLD, 32 * MEGABYTE);
  mallopt(M_TRIM_THRESHOLD, 64 * MEGABYTE);
}

}  // namespace

std::string ContentFolder() {
  namespace fs = std::filesystem;
  std::error_code none;
  for (fs::path folder = fs::read_symlink("/proc/self/exe", none).parent_path(); folder.has_relative_path();
       folder = folder.parent_path()) {
    if (fs::is_directory(folder / "content", none)) {
      return (folder / "content").string();
    }
  }
  return "content";
}

void SetUp(const std::string& contentFolder) {
  KeepFreedMemory();
  GameLayers::SetUp();
  engine::Log::HideValuesOf({"jexkey", "gmreq", "req", "regtoken", "reguid"});
  engine::Settings::Protect({"regtoken", "reguid", "regPlayerId"});
  engine::Settings::UseFile(engine::App::DataFolder() + "settings.json");
  engine::Assets::SetRoots({contentFolder});
  engine::Styles::Check();
}

void AgreeToTerms() {
  engine::Settings::SetInt(StaticAndConstItems::PPK_AGREE_TERMS, 1);
  engine::Settings::SetInt(StaticAndConstItems::PPK_ADS_GDPR, 0);
}

}  // namespace client
