#pragma once

#include <functional>

#include "foundation/ComponentSingleton.h"

// Brings up the cloud service behind analytics and push messages, once in a run.
class FirebaseAppWrapper : public ComponentSingleton<FirebaseAppWrapper> {
 public:
  static constexpr float WAIT_SEC_FOR_INITIALIZATION = 15;

  // The handler hears whether the service is ready; not that of a call while another start-up is under way.
  void Init(std::function<void(bool)> onDoneHandler = nullptr);
  bool IsReady() const { return _isReady; }

 private:
  engine::Routine StartUp(std::function<void(bool)> onDoneHandler);

  bool _isReady = false;
  engine::RoutineHandle _startUp;

  COMPONENT(FirebaseAppWrapper, engine::Component)
  FIELDS()
};
