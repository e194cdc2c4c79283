#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/core/Event.h"

namespace GameLogic::JSON {
struct JSON_Auth;
}

// What a device tells the web server about itself, in the order in which it is sent.
using DeviceInfo = std::vector<std::pair<std::string, std::string>>;

// How one platform logs in, and the registration by which the server knows the player again. The registration lasts in
// the settings; who loses it loses the player.
class AuthBase : public engine::EventTarget {
 public:
  // Where to log in, and with what.
  engine::Event<const std::string&, const DeviceInfo&> OnInitialized;

  void Initialize();
  // Keeps the registration that came with a log-in.
  virtual void OnRequest(const GameLogic::JSON::JSON_Auth& json);
  // Forgets the registration, also in the settings.
  void Clear();

  // The next log-in finds the player again.
  bool IsRegistered() const { return !_registerUID.empty() && !_registerToken.empty(); }
  const std::string& RegisterUID() const { return _registerUID; }
  const std::string& RegisterToken() const { return _registerToken; }
  // Call Save to make it last.
  void SetRegistration(std::string uid, std::string token);
  // Of the platform's game service. Another player than before ends the registration.
  const std::string& PlayerId() const { return _playerId; }
  void SetPlayerId(const std::string& id);

  virtual void Read();
  virtual void Save();
  // Only in memory.
  virtual void ClearSavedData();

 protected:
  AuthBase() = default;
  // "android", as the server calls it.
  virtual std::string Type() const = 0;
  virtual DeviceInfo GetDeviceInfo() const = 0;
  // Leaves out empty values.
  static void AddFilled(DeviceInfo& info, const char* name, const std::string& value);

  std::string _registerUID;
  std::string _registerToken;
  std::string _playerId;
};
