#pragma once

#include "foundation/ComponentSingleton.h"

// Opens the log on the device for who knows where to tap: three times in the upper left corner of the screen, twice in
// the upper right one, three times in the lower right one.
class DebugConsole : public ComponentSingleton<DebugConsole> {
 public:
  // From now on it listens for the taps, and the log is kept.
  void Init();

 protected:
  void OnFrame() override;

 private:
  std::size_t _currentStep = 0;
  int _clickCount = 0;
  float _nextClickTimeout = 0;

  COMPONENT(DebugConsole, engine::Component)
  FIELDS()
};
