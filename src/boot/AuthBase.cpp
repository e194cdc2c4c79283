/*
 * Keeps the player's registration in memory and in the settings, and chooses between the log-in
 * and the register address by whether there is one. Initialize only raises OnInitialized; a
 * listener sends the request. OnRequest takes the answer and saves a new registration at once.
 */
#include "boot/AuthBase.h"

#include "data/json/Auth.h"
#include "engine/core/Log.h"
#include "engine/settings/Settings.h"
#include "network/web/WebUrls.h"

using engine::Settings;

void AuthBase::Initialize() {
  // The type is appended with "&", so both addresses must already hold a query.
  OnInitialized((IsRegistered() ? WebUrls::AUTH_URL() : WebUrls::REGISTER_URL()) + "&type=" + Type(), GetDeviceInfo());
}

void AuthBase::OnRequest(const GameLogic::JSON::JSON_Auth& json) {
  if (json.reguid && json.regtoken) {
    SetRegistration(*json.reguid, *json.regtoken);
    Save();
  }
}

void AuthBase::Clear() {
  ClearSavedData();
  Save();
}

void AuthBase::SetRegistration(std::string uid, std::string token) {
  _registerUID = std::move(uid);
  _registerToken = std::move(token);
}

void AuthBase::SetPlayerId(const std::string& id) {
  // An empty id changes nothing. ClearSavedData empties _playerId too, so the new id is set after
  // it, and nothing reaches the settings before Save.
  if (!id.empty() && id != _playerId) {
    engine::Log::Info("AuthBase ClearSavedData another account");
    ClearSavedData();
    _playerId = id;
  }
}

void AuthBase::Read() {
  _registerUID = Settings::GetText("reguid", _registerUID);
  _registerToken = Settings::GetText("regtoken", _registerToken);
  _playerId = Settings::GetText("regPlayerId", _playerId);
}
void AuthBase::Save() {
  Settings::SetText("reguid", _registerUID);
  Settings::SetText("regtoken", _registerToken);
  Settings::SetText("regPlayerId", _playerId);
  Settings::Save();
}

void AuthBase::ClearSavedData() {
  _registerUID.clear();
  _registerToken.clear();
  _playerId.clear();
}

void AuthBase::AddFilled(DeviceInfo& info, const char* name, const std::string& value) {
  if (!value.empty()) {
    info.emplace_back(name, value);
  }
}
