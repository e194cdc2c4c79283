/*
 * Puts checks of the session's state before the calls to the social network. It keeps no state of
 * its own but asks the network each time. An activation is reported after a successful start and
 * again whenever the app comes back from a pause.
 */
#include "platform/social_platforms/FacebookWrapper.h"

#include "engine/text/Format.h"

REGISTER(FacebookWrapper)

using engine::Log;

void FacebookWrapper::LogActivateApp() {
  if (IsInitialized()) {
    Network().ReportActivation();
  }
}

bool FacebookWrapper::Init(std::function<void()> callback) {
  const bool isAsked = !IsInitialized();
  if (isAsked) {
    // LogActivateApp checks the state itself, so a failed start reports nothing, yet the callback
    // still runs.
    Network().Initialise([callback = std::move(callback)] {
      LogActivateApp();
      if (callback) {
        callback();
      }
    });
  } else if (callback) {
    // Already started: the callback runs before Init returns, and the result is false.
    callback();
  }
  return isAsked;
}

bool FacebookWrapper::LogIn(TokenHandler callback) {
  const bool isAsked = !IsLoggedIn();
  if (isAsked) {
    Network().LogIn({"public_profile", "email"}, std::move(callback));
  } else {
    // Also answered before the return. Unlike in Init, the handler must not be empty, as calling
    // an empty std::function throws.
    callback(CurrentAccessToken());
  }
  return isAsked;
}

bool FacebookWrapper::LogOut() {
  if (!IsInitialized() || !IsLoggedIn()) {
    Log::Error(Format("[FacebookWrapper.LogOut] FB is not initialized of logged in! IsInitialized={0}, IsLoggedIn={1}",
                      IsInitialized(), IsLoggedIn()));
    return false;
  }
  Network().LogOut();
  return true;
}

bool FacebookWrapper::AppRequest(const std::string& message,
                                 std::function<void(const std::optional<std::string>&)> callback) {
  if (!IsInitialized() || !IsLoggedIn()) {
    Log::Error(
        Format("[FacebookWrapper.AppRequest] FB is not initialized of logged in! IsInitialized={0}, IsLoggedIn={1}, "
               "msg={2}",
               IsInitialized(), IsLoggedIn(), message));
    callback(std::nullopt);
    return false;
  }
  Network().Invite(message, std::move(callback));
  return true;
}

void FacebookWrapper::OnPaused(bool isPaused) {
  if (isPaused) {
    return;
  }
  if (IsInitialized()) {
    LogActivateApp();
  } else {
    // Tries a start that hasn't succeeded yet once more. Its own handler reports the activation,
    // so none is reported here.
    Init();
  }
}
