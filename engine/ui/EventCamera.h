#pragma once

#include "engine/core/Component.h"
#include "engine/math/Box.h"

namespace engine {

class Camera;

// Stands beside a camera: touches go to what that camera shows.
class EventCamera : public Component {
 public:
  // None = no camera was chosen and none is shown.
  static Ref<EventCamera> Current();
  static void SetCurrent(const Ref<EventCamera>& camera);
  // The one whose picture lies over those of all others, and which gets touches first.
  static Ref<EventCamera> Topmost();
  // All that show something, in the order in which they get touches.
  static std::vector<Ref<EventCamera>> FromTop();

  Ref<engine::Camera> Camera() const;
  // Layers that take touches. Empty = the whole UI is dead to touch.
  int Mask() const { return _mask; }
  void SetMask(int mask) { _mask = mask; }
  // Shows what lies under the pointer.
  bool Debug() const { return _debug; }
  void SetDebug(bool debug) { _debug = debug; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDebugGui() override;

 private:
  int _mask = -1;
  bool _debug = false;

  COMPONENT(EventCamera, Component)
  FIELDS(FIELD_AS(_mask, "Mask"), FIELD_AS(_debug, "Debug"))
};

}  // namespace engine
