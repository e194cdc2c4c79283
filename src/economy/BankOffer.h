#pragma once

#include <string>

#include "data/Duration.h"
#include "engine/reflect/Enum.h"
#include "engine/render/Texture.h"

// The badge of an offer.
NAMED_ENUM(PopularityType, Simple, Hit, Best, Profitable, Novelty, LastChance, OnlyToday, BlackFriday, Christmas,
           ValentinesDay)

namespace Banners {

enum class BannerType { None, BankSet, BankVCur, BankRCur, BankPremium };
enum class BannerPriority { Low, Normal, High, Important };

// An offer that the lobby can show as a banner.
class IBannerData : public IItemWithDuration {
 public:
  virtual int ItemID() const = 0;
  int HashForDurationManager() const override { return ItemID(); }
  virtual Banners::BannerType BannerType() const = 0;
  virtual Banners::BannerPriority BannerPriority() const { return Banners::BannerPriority::Low; }
  // Empty when the icon is shown.
  virtual std::string BannerSpriteName() const { return {}; }
  virtual engine::Ref<engine::Texture> BannerIco() const = 0;
  // A term.
  virtual std::string BankPackNameTerm() const = 0;
  // Percent.
  virtual int BankPackDiscount() const { return 0; }
  virtual PopularityType BankPackPopularity() const { return PopularityType::Simple; }
};

}  // namespace Banners
