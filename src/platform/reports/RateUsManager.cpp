/*
 * Sends the player to the game's store page, one proxy per store. Google Play needs just the
 * package id, AppGallery also its own id from the deployment, and the App Store a whole page
 * address.
 */
#include "platform/reports/RateUsManager.h"

#include "engine/core/App.h"
#include "network/web/Deployment.h"
#include "platform/android/AndroidNativeController.h"

using engine::App;

namespace AndroidNativePlugins::RateUs {

void AndroidRateUsProxy::OpenRatePage() {
  AndroidNativeController::Instance().PackagesManagerProxy().RedirectToPlayMarket(App::PackageId());
}

void HuaweiRateUsProxy::OpenRatePage() {
  AndroidNativeController::Instance().PackagesManagerProxy().RedirectToHuaweiAppGallery(
      App::PackageId(), Deployment::Current().AppGalleryId);
}

void IOSRateUsProxy::OpenRatePage() {
  App::OpenUrl(Deployment::Current().AppStorePage);
}

}  // namespace AndroidNativePlugins::RateUs
