#pragma once

#include "engine/core/Component.h"

// Destroys its object some time after it became active.
// The game itself doesn't use it: its effects return to their pool.
class DeleteAfterSeconds : public engine::Component {
 protected:
  void OnStarted() override;

 private:
  float _seconds = 2;

  COMPONENT(DeleteAfterSeconds, engine::Component)
  FIELDS(FIELD_AS(_seconds, "seconds"))
};

// Destroys its object some time after a clip or a widget calls Trigger. The game itself doesn't use it.
class TriggerDeleteAfterSeconds : public engine::Component {
 public:
  void Trigger();

 private:
  float _seconds = 1;

  COMPONENT(TriggerDeleteAfterSeconds, engine::Component)
  FIELDS(FIELD_AS(_seconds, "seconds"))
  METHODS(Trigger)
};
