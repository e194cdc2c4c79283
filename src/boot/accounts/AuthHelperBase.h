#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"

// Signs the player in to the platform's game service before the log-in, without asking him anything if it can. The
// game goes on with either outcome: a log-in without the platform's token is one of a guest.
class AuthHelperBase : public engine::Component {
 public:
  static constexpr float MAX_TIMEOUT = 30;

  // One of these two, once.
  engine::Event<> OnComplete;
  engine::Event<const std::string&> OnError;

  // On an object of its own, in the active scene.
  template <class T>
  static engine::Ref<AuthHelperBase> CreateObject() {
    return engine::Object::Create(T::StaticClass().Name())->template Add<T>();
  }

  virtual void AuthorizeLite();

 protected:
  void OnFrame() override;
  virtual void ThrowTimeout();
  void ThrowError(const std::string& message);
  void ThrowOk();

 private:
  float _timeoutThowError = 0;  // in real time; 0 = never

  COMPONENT(AuthHelperBase, engine::Component)
  FIELDS()
};
