/*
 * Builds the web server's addresses from three parts: the server, the path and the session's key.
 * URL picks the server from the region or the one set by UseServer, and Endpoint joins the parts.
 * Region, server and key live in one state for the whole process, so a change shows in addresses
 * built afterwards, not in strings already handed out.
 */
#include "network/web/WebUrls.h"

#include <algorithm>

#include "data/config/Configuration.h"
#include "engine/core/App.h"
#include "foundation/Lookup.h"
#include "network/web/Deployment.h"

namespace {

struct State {
  // The first of the list: "EU", or "DEV" in a build for developers.
  std::string Region = WebUrls::Regions().front();
  std::string OnlyServer;
  std::string SessionKey;
};
State& Now() {
  static State state;
  return state;
}

}  // namespace

const std::vector<std::string>& WebUrls::Regions() {
  // The build type is asked once, at the first call; the list stays as it is from then on.
  static const std::vector<std::string> regions =
      Configuration::GetBuildType() == Configuration::BuildType::Dev
          ? std::vector<std::string>{"DEV"}
          : std::vector<std::string>{"EU", "AF", "AS", "NA", "OC", "AN", "SA", "DEV"};
  return regions;
}

const std::string& WebUrls::CurrentRegion() {
  return Now().Region;
}
void WebUrls::ChangeRegion(std::string_view region) {
  if (std::ranges::find(Regions(), region) != Regions().end()) {
    Now().Region = region;
  }
}

std::string WebUrls::URL() {
  if (!Now().OnlyServer.empty()) {
    return Now().OnlyServer;
  }
  // Two regions have no servers of their own.
  const std::string& region = CurrentRegion();
  const auto& servers = Deployment::Current().WebServers;
  // "AF" gets the server of "EU" and "AN" that of "SA", while CurrentRegion still gives the
  // player's own choice.
  return ValueOr(servers, region == "AF" ? "EU" : region == "AN" ? "SA" : region);
}
void WebUrls::UseServer(std::string url) {
  // Worked out before the move below, which may leave the address empty.
  const bool isOpen = !url.empty() && !url.ends_with('/');
  Now().OnlyServer = std::move(url) + (isOpen ? "/" : "");
}

const std::string& WebUrls::SESSION_KEY() {
  return Now().SessionKey;
}
void WebUrls::SetSessionKey(std::string_view key) {
  // Stored with its "&" in front, so that Endpoint can append it as it is. Before the log-in the
  // text is empty and adds nothing.
  Now().SessionKey = "&" + std::string(key);
}

std::string WebUrls::WithoutSession(std::string url) {
  for (const char* secret : {"&jexid=", "&jexkey="}) {
    // Cuts from the "&" up to the next one: "x/&jexid=5&jexkey=7&id=3" becomes "x/&jexkey=7&id=3",
    // then "x/&id=3". With no further "&" the cut runs to the end of the address.
    if (const std::size_t start = url.find(secret); start != std::string::npos) {
      url.erase(start, std::min(url.find('&', start + 1), url.size()) - start);
    }
  }
  return url;
}

std::string WebUrls::Endpoint(std::string_view path) {
  return URL().append(path) + SESSION_KEY();
}
std::string WebUrls::GET_REGION_URL() {
  return URL() + "region/";
}
std::string WebUrls::REGISTER_URL() {
  return Endpoint("auth/reg/&v=" + engine::App::Version());
}
std::string WebUrls::AUTH_URL() {
  return Endpoint("auth/au/&v=" + engine::App::Version());
}
