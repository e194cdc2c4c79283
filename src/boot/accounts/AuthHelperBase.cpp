/*
 * Gives the platform helpers a time limit and two ways to end. AuthorizeLite sets the deadline,
 * OnFrame watches it, and ThrowOk or ThrowError clears it before raising its event.
 */
#include "boot/accounts/AuthHelperBase.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"

REGISTER(AuthHelperBase)

using engine::Log;
using engine::Time;

void AuthHelperBase::AuthorizeLite() {
  _timeoutThowError = Time::RealNow() + MAX_TIMEOUT;
}

void AuthHelperBase::OnFrame() {
  if (_timeoutThowError != 0 && Time::RealNow() >= _timeoutThowError) {
    ThrowTimeout();
  }
}

void AuthHelperBase::ThrowTimeout() {
  Log::Info(Format("[AuthHelperBase.ThrowTimeout] Now:{0} timeout:{1}", Time::RealNow(), _timeoutThowError));
  // Without this, OnFrame would call in again every frame. No event is raised here;
  // AuthAndroidHelper adds the error in its override.
  _timeoutThowError = 0;
}

void AuthHelperBase::ThrowError(const std::string& message) {
  Log::Info(Format("[{0}] ThrowError: {1}", Class().Name(), message));
  _timeoutThowError = 0;
  OnError(message);
}

void AuthHelperBase::ThrowOk() {
  Log::Info(Format("[{0}] ThrowOk", Class().Name()));
  _timeoutThowError = 0;
  OnComplete();
}
