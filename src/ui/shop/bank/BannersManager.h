#pragma once

#include <functional>
#include <memory>

#include "economy/BankOffer.h"
#include "engine/core/Component.h"

namespace Bank {
class BankSetPack;
}
namespace engine {
class AlphaTween;
}

namespace Banners {

class BaseBanner;

// Shows the set packs on offer in the lobby, one after the other: only those of the highest priority that has any.
class BannersManager : public engine::Component {
 public:
  static constexpr float ROTATE_TIME_SEC = 20;

  bool HaveAnyBannersToShow() const;
  // It is called when no offer is left.
  void InitCallbacks(std::function<void()> onHaveNoAnyBannersToShowHandler);
  void OnBannerClicked();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnAfterFrame() override;

 private:
  // Unless the shown offer is still among those that take turns.
  void DropStaleBanner();
  void ShowNext();
  void Swap();
  void OnPackBought(const std::shared_ptr<Bank::BankSetPack>&) { DropStaleBanner(); }
  void OnDurationEnd(const std::shared_ptr<IItemWithDuration>&) { DropStaleBanner(); }

  // Forward it fades out.
  engine::Ref<engine::AlphaTween> _alphaTween;
  engine::Ref<engine::Object> _bannersParent;

  std::shared_ptr<IBannerData> _curData;  // shown, or about to be
  engine::Ref<BaseBanner> _curView;
  float _nextRotation = 0;  // real time
  std::function<void()> _onHaveNoAnyBannersToShowHandler;

  COMPONENT(BannersManager, engine::Component)
  FIELDS(_alphaTween, _bannersParent)
  METHODS(OnBannerClicked)
};

}  // namespace Banners
