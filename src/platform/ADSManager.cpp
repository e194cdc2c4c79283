/*
 * Shows one rewarded advert at a time and reports how it ended to whoever asked for it. Show keeps
 * the callback and the advert's number, then hands over to the advert service; OnFinished and
 * OnError both lead to End, which calls the callback. The kept callback doubles as the sign that
 * an advert is running, so each way an advert ends has to pass through End.
 */
#include "platform/ADSManager.h"

#include <map>

#include "engine/core/Log.h"
#include "engine/services/Adverts.h"
#include "engine/text/Format.h"
#include "network/web/Deployment.h"

using engine::Adverts;
using engine::Log;
using Vexil::ADS::ADSType;
using Vexil::ADS::ShowResult;

namespace {

// As the advert service knows it; empty when it doesn't.
std::string PlacementOf(ADSType type) {
  static const std::map<ADSType, std::string> PLACEMENTS = {{ADSType::VideoChest, "videochest"},
                                                            {ADSType::VideoSupplyChest, "videosupplychest"},
                                                            {ADSType::ChangeContract, "changecontract"},
                                                            {ADSType::LeaveBattle, "leavebattle"},
                                                            {ADSType::FreeGold, "freeGold"},
                                                            {ADSType::BattleRewardX2, "brewardX2"},
                                                            {ADSType::UpgradeKillstrike, "upgradeKillstrike"},
                                                            {ADSType::IAPPromo, "iapPromo"},
                                                            {ADSType::LevelUp, "levelUp"},
                                                            {ADSType::FreePvpCur, "freePvpCur"}};
  // None has no entry, so HaveAds turns it down without asking the service.
  const auto found = PLACEMENTS.find(type);
  return found == PLACEMENTS.end() ? std::string() : found->second;
}

}  // namespace

void ADSManager::Initialize() {
  const std::string& gameId = Deployment::Current().AdvertsGameId;
  Adverts& adverts = Adverts::Instance();
  // The second test makes a repeated call harmless to a service that is already running.
  if (!gameId.empty() && !adverts.IsInitialised()) {
    adverts.Initialise(gameId, false, false);
  }
}

bool ADSManager::HaveAds(ADSType type) {
  const std::string placement = PlacementOf(type);
  return !placement.empty() && Adverts::Instance().IsReady(placement);
}

bool ADSManager::Show(ADSType type, OnShow callback) {
  ADSManager& manager = Instance();
  // The advert that is running keeps its callback; the new one is dropped.
  if (manager._currentCallback) {
    Log::Error("[ADSManager] ADS now is showed");
    return false;
  }
  if (!HaveAds(type)) {
    Log::Error("[ADSManager] ADS not have");
    return false;
  }
  // Set before the service is called, so that an end reported at once already finds its callback
  // and number.
  manager._currentCallback = std::move(callback);
  // The number as text, not the name: FreeGold gives "5".
  manager._srcType = Format("{0}", static_cast<int>(type));
  Adverts& adverts = Adverts::Instance();
  adverts.OnFinished.Set(&manager, &ADSManager::OnFinished);
  adverts.OnError.Set(&manager, &ADSManager::OnError);
  adverts.Show(PlacementOf(type));
  return true;
}

void ADSManager::OnFinished(const std::string&, engine::AdvertResult result) {
  // Relies on both enums numbering their results alike: 0 failed, 1 skipped, 2 finished. A change
  // to one must be made in the other.
  End(static_cast<ShowResult>(result));
}

// An error must end the advert as well: with the callback left in place, Show would refuse each
// later one.
void ADSManager::OnError(const std::string& message) {
  Log::Error(Format("[ADSManager] {0}", message));
  End(ShowResult::Failed);
}

void ADSManager::End(ShowResult result) {
  // Taken out before it is called: a Show from within the callback isn't refused as a second
  // advert, and a repeated report of the end finds nothing to call.
  if (const OnShow callback = std::exchange(_currentCallback, nullptr)) {
    callback(result, _srcType);
  }
}
