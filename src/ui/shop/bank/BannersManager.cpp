/*
 * Takes the offers of the highest priority in turn. OnAfterFrame calls ShowNext when the time has
 * come; that picks the next offer and starts the fade-out, whose end calls Swap to replace the
 * view and fade in again. Enabling, a purchase or the end of a duration only makes the rotation
 * due at once if the current offer has dropped out, so each change of banner takes the same path.
 */
#include "ui/shop/bank/BannersManager.h"

#include "economy/BankManager.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/Tween.h"
#include "engine/ui/UI.h"
#include "profile/DurationManager.h"
#include "ui/shop/bank/Banners.h"
#include "ui/shop/bank/ShopTabs.h"

namespace Banners {

REGISTER(BannersManager)

namespace {

// Asked anew each time, so that it follows purchases, the player's level and the ends of offers.
std::vector<DataRef> OffersInTurn() {
  std::map<BannerPriority, std::vector<DataRef>> queue;
  for (const auto& pack : GameUI::Shop::PacksTab::PacksOnOffer()) {
    queue[pack->BannerPriority()].push_back(pack);
  }
  // The map is sorted by priority, so its last entry is the highest: with packs at priorities 1
  // and 3, only those at 3 are returned, in the order of PacksOnOffer.
  return queue.empty() ? std::vector<DataRef>() : queue.rbegin()->second;
}

std::string TemplateOf(BannerType type) {
  // Indexed by the value of BannerType, so the order must follow the enum, and a new type needs a
  // name here.
  constexpr const char* NAMES[] = {"None", "BankSet", "BankVCur", "BankRCur", "BankPremium"};
  return Format("Gui/Prefabs/Items/Banners/{0}", NAMES[static_cast<std::size_t>(type)]);
}

}  // namespace

bool BannersManager::HaveAnyBannersToShow() const {
  return !OffersInTurn().empty();
}

void BannersManager::InitCallbacks(std::function<void()> onHaveNoAnyBannersToShowHandler) {
  _onHaveNoAnyBannersToShowHandler = std::move(onHaveNoAnyBannersToShowHandler);
}

void BannersManager::OnCreated() {
  BankManager::Instance().OnBankSetPackHasBeenBoughtEvent.Add(this, &BannersManager::OnPackBought);
  DurationManager::Instance().OnEnd.Add(this, &BannersManager::OnDurationEnd);
  _alphaTween->OnFinished.Add(this, &BannersManager::Swap);
}

void BannersManager::OnEnabled() {
  DropStaleBanner();
}

void BannersManager::OnAfterFrame() {
  if (engine::Time::UnscaledNow() >= _nextRotation) {
    ShowNext();
  }
}

void BannersManager::DropStaleBanner() {
  // After the frame, when the bank's lists are in order again.
  if (const std::vector<DataRef> offers = OffersInTurn(); std::ranges::count(offers, _curData) == 0) {
    // Zero is already past, so the next OnAfterFrame moves on without waiting out the 20 seconds.
    _nextRotation = 0;
  }
}

void BannersManager::ShowNext() {
  _nextRotation = engine::Time::UnscaledNow() + ROTATE_TIME_SEC;
  const std::vector<DataRef> offers = OffersInTurn();
  auto next = std::ranges::find(offers, _curData);
  // With offers A, B and C, C is followed by A, and an offer that is gone also leads to A. The
  // first test keeps next + 1 from being formed at the end of the list.
  next = next == offers.end() || next + 1 == offers.end() ? offers.begin() : next + 1;
  const DataRef offer = offers.empty() ? nullptr : *next;
  // exchange stores the new offer and returns the old one, so a lone offer that follows itself
  // doesn't fade.
  if (std::exchange(_curData, offer) != offer) {
    _alphaTween->PlayForward();
  }
  if (!offer && _onHaveNoAnyBannersToShowHandler) {
    _onHaveNoAnyBannersToShowHandler();
  }
}

void BannersManager::Swap() {
  // The tween also reports the end of the fade-in. Without this test that would swap again and
  // fade in without end.
  if (!_alphaTween->IsForward()) {
    return;
  }
  if (_curView) {
    // The old view goes before the check for a new offer, so no banner is left over when the
    // offers run out.
    engine::Destroy(_curView->Owner());
  }
  if (!_curData) {
    return;
  }
  const std::string path = TemplateOf(_curData->BannerType());
  if (const auto source = engine::Assets::Load<BaseBanner>(path)) {
    _curView = engine::UI::AddChild(_bannersParent, source->Owner())->Get<BaseBanner>();
    _curView->Fill(_curData);
  } else {
    engine::Log::Error(Format("[BannersManager] Cant find banner by path: {0}", path));
  }
  _alphaTween->PlayReverse();
}

void BannersManager::OnBannerClicked() {
  if (_curView) {
    _curView->OnClick();
  }
}

}  // namespace Banners
