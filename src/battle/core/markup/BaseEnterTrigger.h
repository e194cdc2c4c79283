#pragma once

#include "engine/core/Component.h"

// A zone of a base where no player belongs: the server is told when the local one walks in. No map of the game has it.
class BaseEnterTrigger : public engine::Component {
 protected:
  void OnTriggerEnter(engine::Collider& other) override;

  COMPONENT(BaseEnterTrigger, engine::Component)
  FIELDS()
};
