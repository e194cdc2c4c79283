#pragma once

#include "engine/assets/Asset.h"
#include "engine/core/OrderedMap.h"

// Where a build is sold: it decides about the services that come with the device.
NAMED_ENUM(AppStore, Google, Huawei)

// As a platform knows its three leaderboards.
struct LeaderboardIds {
  std::string Kills;
  std::string Cups;
  std::string Exp;
  FIELDS(Kills, Cups, Exp)
};

// What differs from one deployment of the game to another, in "Config/Deployment".
class Deployment : public engine::DataAsset {
 public:
  // By region. Each ends with a slash, and only this machine is reached without HTTPS.
  engine::OrderedMap<std::string, std::string> WebServers;
  // The web server's public key, as upper-case hexadecimal digits of its DER form: old devices that lack the newer
  // root certificates know the server by it.
  std::string WebServerKey;
  AppStore Store = AppStore::Google;
  // By which the adverts' service knows the game; empty = no adverts.
  std::string AdvertsGameId;
  // Asked when the device says that it has no network: one answer is enough.
  std::vector<std::string> PingAddresses;
  // The game's page in the store is this with the package behind it.
  std::string StorePage;
  // The game in the two other stores.
  std::string AppGalleryId;
  std::string AppStorePage;
  LeaderboardIds GooglePlayBoards;
  LeaderboardIds HuaweiBoards;
  LeaderboardIds GameCenterBoards;  // what follows the package

  // An empty one when the file is missing, which is logged.
  static const Deployment& Current();

  COMPONENT(Deployment, engine::DataAsset)
  FIELDS(WebServers, WebServerKey, Store, AdvertsGameId, PingAddresses, StorePage, AppGalleryId, AppStorePage,
         GooglePlayBoards, HuaweiBoards, GameCenterBoards)
};
