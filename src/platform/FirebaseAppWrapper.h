#pragma once

#include <functional>
#include <vector>

#include "foundation/ComponentSingleton.h"

// Brings up the cloud service behind analytics and push messages, once in a run.
class FirebaseAppWrapper : public ComponentSingleton<FirebaseAppWrapper> {
 public:
  static constexpr float WAIT_SEC_FOR_INITIALIZATION = 15;

  // The handler hears whether the service is ready. Who calls while it starts up hears of the same start-up.
  void Init(std::function<void(bool)> onDoneHandler = nullptr);
  bool IsReady() const { return _isReady; }

 private:
  engine::Routine StartUp();

  bool _isReady = false;
  std::vector<std::function<void(bool)>> _waiting;  // for the end of the start-up
  engine::RoutineHandle _startUp;

  COMPONENT(FirebaseAppWrapper, engine::Component)
  FIELDS()
};
