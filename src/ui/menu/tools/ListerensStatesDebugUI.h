#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"

// An overlay with the state of each realtime link. It lasts from Show to Hide, through all scenes.
class ListerensStatesDebugUI : public engine::Component {
 public:
  static engine::Ref<ListerensStatesDebugUI> Show();
  static void Hide();
  static bool IsDebugUIActive() { return static_cast<bool>(_comp); }
  // What it shows.
  static std::vector<std::string> Lines();

 protected:
  void OnDebugGui() override;

 private:
  inline static engine::Ref<ListerensStatesDebugUI> _comp;

  COMPONENT(ListerensStatesDebugUI, engine::Component)
  FIELDS()
};
