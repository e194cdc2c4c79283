/*
 * Settles the region before the later steps send their requests. A stored region is used as it is;
 * a player who has none and isn't registered gets one from the server, which is saved for the next
 * start. The ways meet in OnGetUserRegion, which passes the region to WebUrls and completes the
 * step, even when it is empty.
 */
#include "boot/loading/UserCheckRegionLoadManager.h"

#include "boot/Auth.h"
#include "data/json/Response.h"
#include "engine/json/Json.h"
#include "engine/settings/Settings.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"

namespace Vexil::FirstLoading::LoadManager {

using engine::Settings;

namespace {

constexpr const char* USER_REGION_KEY = "uReg";

struct RegionResponse : GameLogic::JSON::JSON_Response {
  std::string region;
  FIELDS_WITH(JSON_Response, region)
};

}  // namespace

void UserCheckRegionLoadManager::OnLoad() {
  // Who was registered while no server told his region has his account where he is.
  if (Settings::Has(USER_REGION_KEY) || Auth::IsRegistered()) {
    OnGetUserRegion(Settings::GetText(USER_REGION_KEY));
    return;
  }
  // The server knows the country better than the device does.
  const AjaxRequestPtr request = Ajax::GetRequest(WebUrls::GET_REGION_URL() + "&country=");
  request->OnComplete.Add(this, &UserCheckRegionLoadManager::InitServer_OnResponse);
  // A failure goes the same way as an answer: text that yields no region leaves it empty, and
  // loading goes on.
  request->OnFail.Add(this, &UserCheckRegionLoadManager::InitServer_OnResponse);
  Ajax::Request(request);
}

void UserCheckRegionLoadManager::InitServer_OnResponse(const std::string& result, AjaxRequest&) {
  std::string region;
  try {
    const auto answer = engine::Json::Read<RegionResponse>(result);
    region = answer && answer->result ? answer->region : std::string();
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException("[RegionManager] InitServer_OnResponse: " + error.Message());
  }
  // An empty region isn't stored, because the mere presence of the key stops OnLoad from asking
  // the server again.
  if (!region.empty()) {
    Settings::SetText(USER_REGION_KEY, region);
    Settings::Save();
  }
  OnGetUserRegion(region);
}

void UserCheckRegionLoadManager::OnGetUserRegion(const std::string& region) {
  WebUrls::ChangeRegion(region);
  Complete();
}

}  // namespace Vexil::FirstLoading::LoadManager
