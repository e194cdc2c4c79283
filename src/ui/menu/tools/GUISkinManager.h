#pragma once

#include "engine/assets/Assets.h"
#include "engine/ui/DebugGui.h"

class GUISkinManager {
 public:
  // What the developers' overlays look like.
  static const engine::GuiSkin& DebugSkin() { return *engine::Assets::Load<engine::GuiSkin>("GUI/Skins/Debug"); }
};
