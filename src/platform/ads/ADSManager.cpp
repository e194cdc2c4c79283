/*
 * Picks a source for an advert and sees to it that one advert plays at a time. Show stores the
 * callback and starts the source; the source's OnShow event leads to OnSourceShown, which frees
 * the manager and passes the result on. Each question about available adverts first renews the
 * period's counters if their time is over.
 */
#include "platform/ads/ADSManager.h"

#include "boot/CustomSceneManager.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/UnixTime.h"
#include "platform/ads/ADSOrvel.h"
#include "platform/ads/ADSSetting.h"

using engine::Log;
using namespace Vexil::ADS;

ADSManager::ADSManager() {
  // With a limit of zero no source is created, and HaveAds is then false for every type.
  if (Configuration::AdsOrvelMaxCount() > 0) {
    _sources.push_back(std::make_unique<ADSOrvel>());
  }
  for (const auto& source : _sources) {
    source->OnShow.Add(this, &ADSManager::OnSourceShown);
  }
  CustomSceneManager::OnRestart.Add(this, &ADSManager::OnRestart);
}

void ADSManager::Initialize() {
  ADSOrvel::Initialize();
}

void ADSManager::RefreshTimeout() {
  // The comparison is strict: with a timeout of 1000, the counters are cleared at 1001 but not yet
  // at 1000.
  if (ADSSetting::AdsTimeout() < UnixTime::CurrentPHPTime()) {
    Log::Info("[ADSManager] RefreshTimeout start");
    std::ranges::for_each(_sources, &ADSSource::ClearCounter);
    ADSSetting::RefreshTimer();
  }
  Log::Info(Format("RefreshTImeout ADSSetting.AdsTimeout[{0}] < UnixTime.CurrentTime[{1}]", ADSSetting::AdsTimeout(),
                   UnixTime::CurrentPHPTime()));
}

ADSSource* ADSManager::SelectSource(ADSType type) const {
  const auto found = std::ranges::find_if(_sources, [type](const auto& source) { return source->HaveAds(type); });
  return found == _sources.end() ? nullptr : found->get();
}

bool ADSManager::HaveAds(ADSType type) {
  Instance().RefreshTimeout();
  return Instance().SelectSource(type) != nullptr;
}

bool ADSManager::Show(ADSType type, OnShow callback) {
  ADSManager& manager = Instance();
  if (manager._inProgress) {
    Log::Error("[ADSManager] ADS now is showed");
    return false;
  }
  // Also refreshes the period, so the selection below works with current counters.
  if (!HaveAds(type)) {
    Log::Error("[ADSManager] ADS not have");
    return false;
  }
  ADSSource* source = manager.SelectSource(type);
  // The sources are asked a second time here, and their answer may have changed since HaveAds.
  if (source == nullptr) {
    ExceptionAnalytic::Instance().AddException("[ADS] SRC is null type:{0} HaveAds:{1} srv.cnt:{2} now:{3}", type,
                                               HaveAds(type), manager._sources.size(), engine::Time::RealNow());
    return false;
  }
  // Set before, in case that the source reports the end at once.
  manager._inProgress = true;
  manager._currentCallback = std::move(callback);
  if (!source->Show(type)) {
    // Undone because no end will be reported for this advert; otherwise every later Show would be
    // refused.
    manager._inProgress = false;
    manager._currentCallback = nullptr;
    return false;
  }
  return true;
}

// The callback may start the next advert.
void ADSManager::OnSourceShown(ShowResult result, const std::string& srcType) {
  _inProgress = false;
  // The member is emptied before the call, so a callback stored by a new Show isn't lost.
  if (const OnShow callback = std::exchange(_currentCallback, nullptr)) {
    callback(result, srcType);
  }
}

// The advert goes on, but who began it is gone, and the player isn't loaded.
void ADSManager::OnRestart() {
  // _inProgress stays set, so Show refuses a new advert until the source reports the end of the
  // old one.
  _currentCallback = nullptr;
}

std::string ADSManager::DebugStrng() {
  std::string text = Format("[ADSManager] Sources:{0}\n", Instance()._sources.size());
  for (const auto& source : Instance()._sources) {
    // Asks about VideoChest alone; a source without one may still have adverts for other types.
    text += Format("{0} Have:{1}\n", *source, source->HaveAds(ADSType::VideoChest));
  }
  return text;
}
