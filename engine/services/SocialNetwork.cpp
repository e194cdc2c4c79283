/*
 * Plays a social network whose log-in succeeds when a token is set beforehand. Initialising and
 * logging in change the state only in work posted to the main thread, and a log-in counts only
 * after initialising has run.
 */
#include "engine/services/SocialNetwork.h"

#include "engine/core/Frame.h"

namespace engine {

std::shared_ptr<SocialNetwork> SocialNetwork::StandIn() {
  return std::make_shared<DesktopNetwork>();
}

void DesktopNetwork::Initialise(std::function<void()> done) {
  PostToMainThread([this, done = std::move(done)] {
    _initialised = true;
    if (done != nullptr) {
      done();
    }
  });
}

void DesktopNetwork::LogIn(const std::vector<std::string>& permissions,
                           std::function<void(std::optional<SocialToken>)> done) {
  PostToMainThread([this, permissions, done = std::move(done)] {
    // A failed attempt also ends an earlier log-in, and Token() then gives none.
    _loggedIn = _initialised && Known.has_value();
    if (_loggedIn) {
      Known->Permissions = permissions;
    }
    done(Token());
  });
}

void DesktopNetwork::Invite(const std::string& message, std::function<void(std::optional<std::string>)> done) {
  if (_loggedIn) {
    Invitations.push_back(message);
  }
  // The answer is fixed at the call, so a later log-out doesn't change it.
  PostToMainThread([done = std::move(done), answer = _loggedIn ? InviteAnswer : std::nullopt] { done(answer); });
}

}  // namespace engine
