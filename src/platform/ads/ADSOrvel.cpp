/*
 * Connects the advert source to the engine's advert service. Building it reads counts and limits,
 * starts the service if needed and subscribes to its events. HaveAds asks the base class, then
 * looks up the placement and asks the service whether it is loaded; Show repeats this before it
 * plays. The end arrives later as an event, whose result is translated and passed to the base
 * class.
 */
#include "platform/ads/ADSOrvel.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/services/Adverts.h"
#include "engine/text/Format.h"
#include "network/web/Deployment.h"
#include "platform/ads/ADSSetting.h"

using engine::AdvertResult;
using engine::Adverts;
using engine::Log;

namespace Vexil::ADS {
namespace {

struct Zone {
  ADSType Type;
  const char* PlacementID;
  // A function and not a number, so the limit is read from the configuration when a source is
  // built.
  const int& (*MaxCount)();
};
// Ties each advert type to its placement id and its limit. A type without a row has no placement,
// so HaveAds refuses it; a new type needs its row here.
constexpr Zone ZONES[] = {{ADSType::VideoChest, "videochest", &Configuration::AdsPlaceVideoChest},
                          {ADSType::VideoSupplyChest, "videosupplychest", &Configuration::AdsPlaceVideoSupplyChest},
                          {ADSType::ChangeContract, "changecontract", &Configuration::AdsPlaceChangeContract},
                          {ADSType::LeaveBattle, "leavebattle", &Configuration::AdsPlaceLeaveBattle},
                          {ADSType::FreeGold, "freeGold", &Configuration::AdsPlaceFreeGold},
                          {ADSType::BattleRewardX2, "brewardX2", &Configuration::AdsPlaceBattleRewardX2},
                          {ADSType::UpgradeKillstrike, "upgradeKillstrike", &Configuration::AdsPlaceUpgradeKillstrike},
                          {ADSType::IAPPromo, "iapPromo", &Configuration::AdsPlaceIapPromo},
                          {ADSType::LevelUp, "levelUp", &Configuration::AdsPlaceLevelUp},
                          {ADSType::FreePvpCur, "freePvpCur", &Configuration::AdsPlaceFreePVPCur}};

}  // namespace

// The other constructor runs first and does the subscribing; the body then adds a pair of count
// and limit for each placement.
ADSOrvel::ADSOrvel() : ADSOrvel(ADSSetting::CountOrvel(), Configuration::AdsOrvelMaxCount()) {
  for (const Zone& zone : ZONES) {
    _zoneLimit[zone.Type] = {ADSSetting::CountPlace(zone.Type), zone.MaxCount()};
  }
}

ADSOrvel::ADSOrvel(int count, int maxCount) : ADSSource(count, maxCount) {
  Log::Info(Format("[ADSOrvel] ADSOrvel Lim.Cur:{0} Lim.Max:{1}", count, maxCount));
  Initialize();
  Adverts& adverts = Adverts::Instance();
  adverts.OnReady.Add(this, &ADSOrvel::OnOrvelAdsReady);
  adverts.OnError.Add(this, &ADSOrvel::OnOrvelAdsDidError);
  adverts.OnStarted.Add(this, &ADSOrvel::OnOrvelAdsDidStart);
  adverts.OnFinished.Add(this, &ADSOrvel::OnOrvelAdsDidFinish);
}

void ADSOrvel::Initialize() {
  if (Adverts& adverts = Adverts::Instance(); !adverts.IsInitialised()) {
    // Without a game id the service stays uninitialised, and a later call looks at the id again.
    if (const std::string& gameId = Deployment::Current().AdvertsGameId; !gameId.empty()) {
      adverts.Initialise(gameId, false, false);
    }
  }
}

std::string ADSOrvel::PlacementID(ADSType type) {
  const Zone* zone = std::ranges::find(ZONES, type, &Zone::Type);
  // FreeGold gives "freeGold", for example, while a type missing from the table gives an empty
  // text, which HaveAds takes as unknown.
  return zone == std::end(ZONES) ? "" : zone->PlacementID;
}

bool ADSOrvel::HaveAds(ADSType type) const {
  // Asked first, so a refusal by the base class spares the lookup and the question to the service.
  if (!ADSSource::HaveAds(type)) {
    return false;
  }
  const std::string placement = PlacementID(type);
  if (placement.empty()) {
    Log::Error(Format("[ADSOrvel] Ads {0} not found", type));
    return false;
  }
  const bool isReady = Adverts::Instance().IsReady(placement);
  Log::Info(Format("[ADSOrvel] HaveAds type={0} {1}", type, isReady ? "Loaded" : "Not Loaded"));
  return isReady;
}

bool ADSOrvel::Show(ADSType type) {
  // The order matters: the base class's Show is reached once an advert is known to be ready, and
  // the service plays after both have agreed.
  if (!HaveAds(type) || !ADSSource::Show(type)) {
    return false;
  }
  Adverts::Instance().Show(PlacementID(type));
  // Means that the advert was started. How it ended is heard in OnOrvelAdsDidFinish.
  return true;
}

// Just logged, because HaveAds asks the service anew each time and keeps no state of its own.
void ADSOrvel::OnOrvelAdsReady(const std::string& placementId) {
  Log::Info("[ADSOrvel] OnOrvelAdsReady placementId:" + placementId);
}

void ADSOrvel::OnOrvelAdsDidError(const std::string& message) {
  Log::Error("[ADSOrvel] OnOrvelAdsDidError message:" + message);  // maybe another one's, which is loaded meanwhile
}

void ADSOrvel::OnOrvelAdsDidStart(const std::string& placementId) {
  Log::Info("[ADSOrvel] OnOrvelAdsDidStart placementId:" + placementId);
}

void ADSOrvel::OnOrvelAdsDidFinish(const std::string& placementId, AdvertResult result) {
  // Whatever is neither Finished nor Skipped counts as Failed.
  const ShowResult shown = result == AdvertResult::Finished  ? ShowResult::Finished
                           : result == AdvertResult::Skipped ? ShowResult::Skipped
                                                             : ShowResult::Failed;
  Log::Info(Format("[ADSOrvel] OnOrvelAdsDidFinish placementId:{0} showResult:{1}", placementId, shown));
  // Reports every outcome, failure included: ADSManager accepts no new advert until it hears of
  // the end.
  ExecuteOnShow(shown);
}

}  // namespace Vexil::ADS
