#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Time.h"
#include "engine/services/Service.h"

namespace engine {

struct PlatformUser {
  std::string Id;
  std::string Name;
  bool Authenticated = false;
};

struct PlatformAchievement {
  std::string Id;
  std::string Title;
  std::string Description;
  double Percent = 0;
  bool Completed = false;
  bool Hidden = false;
  Ticks100 LastReported = 0;
};

// Proves to another server who the player is.
struct IdentitySignature {
  std::string KeyUrl;
  std::string Signature;
  std::string Salt;
  std::int64_t Timestamp = 0;
};

// The phone platform's game service: sign-in, achievements, leaderboards.
class GamePlatform : public Service<GamePlatform> {
 public:
  using Done = std::function<void(bool)>;

  virtual ~GamePlatform() = default;
  // False on a device without such a service, where nobody can ever sign in.
  virtual bool IsAvailable() const = 0;
  virtual void Initialise(bool wantsServerCode, Done done) = 0;
  virtual bool IsInitialised() const = 0;
  virtual void Authenticate(Done done) = 0;
  // The last sign-in failed since the player said no, and not for the network or the platform.
  virtual bool IsRefusedByPlayer() const = 0;
  virtual void SignOut() = 0;
  // None before the first sign-in.
  virtual std::optional<PlatformUser> User() const = 0;
  // For the web server, which asks the platform with it; empty when there is none. Never logged.
  virtual std::string ServerCode() const = 0;
  virtual void RequestIdentity(std::function<void(std::optional<IdentitySignature>)> done) = 0;

  // None when they could not be loaded.
  virtual void LoadAchievements(std::function<void(std::optional<std::vector<PlatformAchievement>>)> done) = 0;
  virtual void ReportProgress(const std::string& achievement, double percent, Done done) = 0;
  virtual void ReportScore(const std::string& leaderboard, std::int64_t score, Done done) = 0;
  virtual void LoadScores(const std::string& leaderboard, Done done) = 0;
  virtual void ShowAchievements() = 0;
  virtual void ShowLeaderboards() = 0;

  static std::shared_ptr<GamePlatform> StandIn();
};

// Refuses everybody, unless a user is set who may sign in.
class DesktopPlatform : public GamePlatform {
 public:
  bool IsAvailable() const override { return Known.has_value(); }
  void Initialise(bool wantsServerCode, Done done) override;
  bool IsInitialised() const override { return _initialised; }
  void Authenticate(Done done) override;
  bool IsRefusedByPlayer() const override { return !_signedIn && PlayerRefuses; }
  void SignOut() override;
  std::optional<PlatformUser> User() const override;
  std::string ServerCode() const override { return _signedIn ? Code : std::string(); }
  void RequestIdentity(std::function<void(std::optional<IdentitySignature>)> done) override;
  void LoadAchievements(std::function<void(std::optional<std::vector<PlatformAchievement>>)> done) override;
  void ReportProgress(const std::string& achievement, double percent, Done done) override;
  void ReportScore(const std::string& leaderboard, std::int64_t score, Done done) override;
  void LoadScores(const std::string& leaderboard, Done done) override;
  void ShowAchievements() override;
  void ShowLeaderboards() override;

  std::optional<PlatformUser> Known;
  // Whether a failed sign-in is the player's own will.
  bool PlayerRefuses = false;
  std::string Code;
  std::optional<IdentitySignature> Identity;
  std::vector<PlatformAchievement> Achievements;
  std::vector<std::pair<std::string, std::int64_t>> Scores;

 private:
  void Answer(Done done, bool result) const;

  bool _initialised = false;
  bool _signedIn = false;
};

}  // namespace engine
