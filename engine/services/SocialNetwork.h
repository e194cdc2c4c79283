#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Time.h"
#include "engine/services/Service.h"

namespace engine {

struct SocialToken {
  std::string UserId;
  std::string Text;  // a credential: never logged or stored
  Ticks100 Expires = 0;
  std::optional<Ticks100> Refreshed;
  std::vector<std::string> Permissions;
};

// The social network that a player can bind the account to, and invite friends from.
class SocialNetwork : public Service<SocialNetwork> {
 public:
  virtual ~SocialNetwork() = default;
  // False on a device where nobody can ever log in.
  virtual bool IsAvailable() const = 0;
  // Whether it worked is asked with IsInitialised.
  virtual void Initialise(std::function<void()> done) = 0;
  virtual bool IsInitialised() const = 0;
  virtual void LogIn(const std::vector<std::string>& permissions,
                     std::function<void(std::optional<SocialToken>)> done) = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual void LogOut() = 0;
  virtual std::optional<SocialToken> Token() const = 0;
  // Answers with the network's own text; none when it was refused.
  virtual void Invite(const std::string& message, std::function<void(std::optional<std::string>)> done) = 0;
  virtual void ReportActivation() = 0;

  static std::shared_ptr<SocialNetwork> StandIn();
};

// Refuses everybody, unless a token is set that a log-in gives.
class DesktopNetwork : public SocialNetwork {
 public:
  bool IsAvailable() const override { return Known.has_value(); }
  void Initialise(std::function<void()> done) override;
  bool IsInitialised() const override { return _initialised; }
  void LogIn(const std::vector<std::string>& permissions,
             std::function<void(std::optional<SocialToken>)> done) override;
  bool IsLoggedIn() const override { return _loggedIn; }
  void LogOut() override { _loggedIn = false; }
  std::optional<SocialToken> Token() const override { return _loggedIn ? Known : std::nullopt; }
  void Invite(const std::string& message, std::function<void(std::optional<std::string>)> done) override;
  void ReportActivation() override { ++Activations; }

  std::optional<SocialToken> Known;
  std::optional<std::string> InviteAnswer;
  std::vector<std::string> Invitations;
  int Activations = 0;

 private:
  bool _initialised = false;
  bool _loggedIn = false;
};

}  // namespace engine
