#include "client/Setup.h"

#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/core/App.h"
#include "engine/core/Layers.h"
#include "engine/core/Log.h"
#include "engine/settings/Settings.h"

namespace client {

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
  using engine::Layers;
  Layers::SetName(0, "Default");
  Layers::SetName(2, "Ignore Raycast");
  Layers::SetName(5, "UI");
  Layers::SetName(8, "WeaponCamera");
  Layers::SetName(9, "Ignore My Physics");
  Layers::SetName(10, "Ignore Physics");
  Layers::SetName(12, "Popups");
  Layers::SetName(13, "MenuTutorial");
  Layers::SetName(21, "DroppedWeapon");
  for (int i = 1; i <= 8; ++i) {
    Layers::SetName(22 + i, "AIReserve" + std::to_string(i));
  }

  engine::Log::HideValuesOf({"jexkey", "gmreq", "req", "regtoken", "reguid"});
  engine::Settings::Protect({"regtoken", "reguid", "regPlayerId"});
  engine::Settings::UseFile(engine::App::DataFolder() + "settings.json");
  engine::Assets::SetRoots({contentFolder});
}

}  // namespace client
