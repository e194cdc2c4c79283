#pragma once

#include <string>

#include "engine/core/Event.h"
#include "foundation/Singleton.h"

namespace GameHUDLayoutConstruction {

// Keeps the player's layout of the HUD and the default one in the settings. Empty texts are never stored.
class HUDLayoutDataManager : public Singleton<HUDLayoutDataManager> {
 public:
  // Layouts of lower versions no longer fit the HUD.
  static constexpr int VERSION = 25;

  engine::Event<> OnLayoutHasBeenChangedEvent;

  void Store(const std::string& layoutJSON);
  std::string GetUserLayoutJSON() const;

  bool NeedToStoreDefaultLayout() const { return GetDefaultLayoutJSON().empty(); }
  // When an update has moved controls, or none is stored. Also forgets the layouts of older versions.
  void StoreDefaultLayoutIfNeed(const std::string& layoutJSON);
  std::string GetDefaultLayoutJSON() const;
};

}  // namespace GameHUDLayoutConstruction
