#pragma once

#include "engine/physics/Collider.h"
#include "engine/reflect/CallList.h"

NAMED_ENUM(EventFiredDecision, nothing, disable, destroy)

// Runs calls when something of the map's layer comes into its box. No template of the game has it.
class TriggerListener : public engine::Component {
 public:
  // False, and not to be changed, while the collider is missing or stops things instead.
  bool EnabledListener() const;
  void SetEnabledListener(bool enabled);

 protected:
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  engine::Ref<engine::BoxCollider> _activeTrigger;
  engine::CallList _onEnter;
  EventFiredDecision _afterFireDecision = EventFiredDecision::nothing;

  COMPONENT(TriggerListener, engine::Component)
  FIELDS(FIELD_AS(_activeTrigger, "activeTrigger"), FIELD_AS(_onEnter, "OnEnter"),
         FIELD_AS(_afterFireDecision, "afterFireDecision"))
};
