/*
 * Offers a chest in return for an advert, and asks for that chest once the advert has been watched
 * to its end. IsOnOffer is the static test for callers who want to know whether to show the popup
 * at all. On each enabling the popup looks again at the wait and the supply of adverts, and sets
 * its button by them.
 */
#include "ui/shop/bank/FreeCurPopup.h"

#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "platform/ads/ADSManager.h"
#include "ui/shop/chests/ChestLooks.h"

namespace GameUI::Popups {

REGISTER(FreeCurPopup)

using engine::Log;
using Vexil::ADS::ADSType;
using Vexil::ADS::ShowResult;

bool FreeCurPopup::IsOnOffer() {
  const auto isForAdverts = [](const std::shared_ptr<ShopChest>& chest) {
    return chest->Type() == Chests::ChestType::CHEST_TYPE_ADS_T10 && chest->Enabled();
  };
  // An empty chest list gives no offer either, since none_of is true for it.
  if (std::ranges::none_of(ShopManager::Instance().Chests(), isForAdverts)) {
    Log::Info("[ShowFreeCurPopup] Free pvpCur chest Null or disbaled !");
  } else if (IsChestUnlocking()) {
    Log::Info("[ShowFreeCurPopup] Free pvpCur chest unlocking in progress!");
  } else if (!ADSManager::HaveAds(ADSType::FreePvpCur)) {
    Log::Info("[ShowFreeCurPopup] Have no ads for free pvpCur!");
  } else {
    return true;
  }
  return false;
}

bool FreeCurPopup::IsChestUnlocking() {
  constexpr auto KEYS = Chests::ChestType::CHEST_TYPE_ADS_T10;
  const auto chest = ChestLooks::FindOwned(KEYS);
  // One second left already counts as ready: at 2 the chest is still unlocking, at 1 it is not.
  return ShopManager::Instance().ChestsManager().IsFreeOneAsked(KEYS) || (chest && chest->UnlockingTotalSecLeft() > 1);
}

void FreeCurPopup::OnEnabled() {
  SetFreeCurState(IsChestUnlocking(), ADSManager::HaveAds(ADSType::FreePvpCur));
}

void FreeCurPopup::SetFreeCurState(bool isUnlockingInProgress, bool haveAds) {
  if (isUnlockingInProgress) {
    Log::Info("[SetFreeCurState] Free pvpCur chest unlocking in progress!");
  }
  if (!haveAds) {
    Log::Info("[SetFreeCurState] Have no ads for free pvpCur!");
  }
  _getBtnGo->SetActive(haveAds && !isUnlockingInProgress);
}

void FreeCurPopup::OnOpenFreeCurChestBtnClicked() {
  // The popup may be gone when the advert ends, so the callback holds a Ref to it. The chest is
  // asked for outside the test of that Ref, so the reward does not depend on the popup.
  const auto onShown = [self = engine::Ref(this)](ShowResult result, const std::string& srcType) {
    Log::Info(Format("OnFreeCurAdsHasBeenShown show ads result:{0} srcType:{1}", result, srcType));
    if (result == ShowResult::Finished) {
      ShopManager::Instance().ChestsManager().OpenFreePvpCurChest(srcType);
    }
    if (self) {
      self->Destroy();
    }
  };
  if (ADSManager::Show(ADSType::FreePvpCur, onShown)) {
    Log::Info("[ADSManager] free pvpCur return true");
  }
}

}  // namespace GameUI::Popups
