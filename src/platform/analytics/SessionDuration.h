#pragma once

#include "foundation/ComponentSingleton.h"

namespace Vexil::Analytic {

// Reports how long new players keep playing, at a few points of time after the start. It removes itself after the last.
class SessionDuration : public ComponentSingleton<SessionDuration> {
 public:
  // Counts anew from now on. Who came first more than two days ago isn't measured.
  void StartSession();

 protected:
  void OnAfterFrame() override;

 private:
  float _startTime = 0;
  std::size_t _nextPost = 0;
  int _retentionDay = 0;
  bool _isRunning = false;

  COMPONENT(SessionDuration, engine::Component)
  FIELDS()
};

}  // namespace Vexil::Analytic
