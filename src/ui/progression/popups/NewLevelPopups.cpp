/*
 * Fills the popups that follow a new level: an offer of an advert, the level with its rewards, and
 * the equipment that has become available. RewardsOf supplies the first two, and a level without
 * data counts as one without rewards. NewLevelPopup runs in a circle: ProcessNewLvlData shows an
 * event, OnButtonClicked sends it to be confirmed, and OnEventProcessingDone hands the following
 * event back to ProcessNewLvlData, until there is none and the popup closes.
 */
#include "ui/progression/popups/NewLevelPopups.h"

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/Chests.h"
#include "economy/ShopManager.h"
#include "foundation/Utils.h"
#include "platform/ads/ADSManager.h"
#include "platform/analytics/Analytic.h"
#include "profile/LocalUser.h"
#include "ui/progression/RewardLook.h"
#include "ui/shop/RarityView.h"

using engine::Ref;
using GameEvents::NewLevelEventRewards;

namespace GameUI::Popups {

// A row of the reward list in NewLevelPopup. The value comes in already doubled for an advert, so
// nothing is multiplied here.
class NewLvlPopupRewardScrollItem : public engine::Component {
 public:
  void Fill(const NewLevelEventRewards::RewardItem& ri) {
    _picture.Show(LookOf(ri));
    _countLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(ri.Value));
  }

 private:
  // Empty for what the catalogue lacks.
  static RewardLook LookOf(const NewLevelEventRewards::RewardItem& ri) {
    using enum NewLevelEventRewards::RewardItemType;
    // Works on any list that ShopManager::Find accepts, as boosters and grenades are kept apart.
    // An ID that isn't found gives an empty look.
    const auto iconOf = [&ri](const auto& list) {
      const auto item = ShopManager::Find(list, ri.RealItemID);
      return item != nullptr ? RewardLook{item->Ico()} : RewardLook();
    };
    switch (ri.RewardType) {
      case VCUR:
        return {.Sprite = "IconMoneyContracts"};
      case RCUR:
        return {.Sprite = "IconGoldColorContracts"};
      case PCUR:
        return {.Sprite = "IconKeysContracts"};
      case HEALTH:
        return {.Sprite = "IconHealth"};
      case BOOSTER:
        return iconOf(ShopManager::Instance().Boosters());
      case GRENADE:
        return iconOf(ShopManager::Instance().Grenades());
      case CHEST:
        // A chest that isn't found leaves the switch and ends in the empty look below, as does a
        // type without a case.
        if (const auto chest = RewardLook::FindChest(ri.RealItemID)) {
          return {.Sprite = chest->SpriteName()};
        }
    }
    return {};
  }

  RewardPicture _picture;
  Ref<engine::Label> _countLabel;

  COMPONENT(NewLvlPopupRewardScrollItem, engine::Component)
  FIELDS(_picture, _countLabel)
};

// A tile of NewAvailableEquipmentPopup.
class NewAvailableEquipmentItem : public engine::Component {
 public:
  void Fill(const JexItem& item) {
    _localizeName->SetTerm(item.Name());
    _rarityView->SetRarity(item.RarityType());
    // The ordinary icon stands in where there is no big one.
    _texture->SetTexture(item.IcoBig() ? item.IcoBig() : item.Ico());
    // Wear has a sprite name of its own; for other types the formatted type is the name.
    GUIHelper::SetAndFitSprite(
        _itemType, item.ItemType() == JexItemType::WEAR ? "FAKE_BLUEPRINT_MASK" : Format("{0}", item.ItemType()),
        {36, 26});
  }

 private:
  Ref<engine::TextureWidget> _texture;
  Ref<RarityView> _rarityView;
  Ref<engine::LocalisedLabel> _localizeName;
  Ref<engine::SpriteWidget> _itemType;

  COMPONENT(NewAvailableEquipmentItem, engine::Component)
  FIELDS(_texture, _rarityView, _localizeName, _itemType)
};

REGISTER(NewLevelVideoPopup)
REGISTER(NewLvlPopupRewardScrollItem)
REGISTER(NewLevelPopup)
REGISTER(NewAvailableEquipmentItem)
REGISTER(NewAvailableEquipmentPopup)

namespace {
// Returns a copy, so ProcessNewLvlData can double the values without changing the manager's data.
std::vector<NewLevelEventRewards::RewardItem> RewardsOf(int level) {
  const NewLevelEventRewards::RewardData* data = GameEventsManager::Instance().NewLevelRewards().Get(level);
  return data != nullptr ? data->Rewards : std::vector<NewLevelEventRewards::RewardItem>();
}
}  // namespace

// Adds up the VCUR rewards and leaves out the rest: 500 VCUR, 2 grenades and 100 VCUR make an
// offer of 600.
void NewLevelVideoPopup::Show(int newLevel) {
  _levelLabel->SetText(std::to_string(newLevel));
  int credits = 0;
  for (const NewLevelEventRewards::RewardItem& reward : RewardsOf(newLevel)) {
    credits += reward.RewardType == NewLevelEventRewards::RewardItemType::VCUR ? reward.Value : 0;
  }
  _offerLocParams->Set("VALUE", Vexil::Utils::GetMoneyFormattedStr(credits));
  if (credits == 0) {
    Destroy();  // the advert would bring nothing
  }
}

void NewLevelVideoPopup::OnButtonClicked() {
  using namespace Vexil::ADS;
  // Comes before the advert is asked for, so that a second tap can't ask for another one.
  _confirmBtn->SetIsEnabled(false);
  // The popup may be gone by the time the advert ends, so it is checked before use.
  const auto onShown = [popup = Ref(this)](ShowResult result, const std::string&) {
    if (popup) {
      popup->Destroy(result == ShowResult::Finished ? SHOWED_LEVEL_UP_ADS : DEFAULT_CLOSING_RESULT);
    }
  };
  // With no advert to wait for, the popup closes here and doesn't report SHOWED_LEVEL_UP_ADS.
  if (!ADSManager::HaveAds(ADSType::LevelUp) || !ADSManager::Show(ADSType::LevelUp, onShown)) {
    Destroy();
  }
}

void NewLevelPopup::OnCreated() {
  GameEventsManager::Instance().OnEventProcessingDoneEvent.Add(this, &NewLevelPopup::OnEventProcessingDone);
}

void NewLevelPopup::ProcessNewLvlData(std::shared_ptr<GameNewLvlEvent> newLvl) {
  if (newLvl == nullptr) {
    return Destroy();
  }
  // Kept for OnButtonClicked, which has this same event confirmed.
  _currentNewLvlEvent = std::move(newLvl);
  const int level = _currentNewLvlEvent->Level();
  _player.Fill();
  _levelLabel->SetText(std::to_string(level));
  // Enables the button again, which AwaitAnswer disabled for the level before.
  OfferNext(_confirmBtn);
  std::vector<NewLevelEventRewards::RewardItem> rewards = RewardsOf(level);
  // With a watched advert 500 VCUR become 1000, while 3 grenades stay 3. Without one the factor is
  // 1 for all.
  for (NewLevelEventRewards::RewardItem& reward : rewards) {
    const bool isDoubled = reward.RewardType == NewLevelEventRewards::RewardItemType::VCUR;
    reward.Value *= isDoubled && _currentNewLvlEvent->ShowedAds() ? 2 : 1;
  }
  _rewards.Fill<NewLvlPopupRewardScrollItem>(rewards, [](auto& row, const auto& reward) { row.Fill(reward); });
  _rewards.Reposition();
}

// Needs the event that ProcessNewLvlData has stored.
void NewLevelPopup::OnButtonClicked() {
  AwaitAnswer(_confirmBtn);
  Vexil::Analytic::Analytic::LevelUp(_currentNewLvlEvent->Level());
  GameEventsManager::Instance().Confirm(_currentNewLvlEvent);
}

// Events of other kinds fail the cast and are ignored. The flag and the text aren't looked at, so
// the popup moves on whatever they say.
void NewLevelPopup::OnEventProcessingDone(bool, const std::string&, const GameEventsManager::EventRef& event) {
  if (const auto level = std::dynamic_pointer_cast<GameNewLvlEvent>(event)) {
    ProcessNewLvlData(level->NextNewLvlEvent());
  }
}

namespace {
// Grenades and boosters are used up, and what is lent he may still want to buy.
bool IsOwnedForGood(const JexItem& item) {
  // Null for an item that can't be rented, which then counts as owned once it is bought.
  const auto* rented = dynamic_cast<const JexRentableItem*>(&item);
  return item.IsBuyed() && dynamic_cast<const ConsumableJexItem*>(&item) == nullptr &&
         (rented == nullptr || !rented->IsRentActive());
}
}  // namespace

void NewAvailableEquipmentPopup::Fill(int firstLevel) {
  std::vector<std::shared_ptr<JexItem>> items;
  // The lists may differ in type, hence the pack. The fold goes through them from left to right,
  // so weapons come first and kill streaks last.
  const auto collect = [&items, firstLevel](const auto&... lists) {
    // Both ends of the range belong to it: with firstLevel 5 and a player at level 7, items for 5,
    // 6 and 7 pass, those for 4 and 8 don't.
    const auto isNew = [firstLevel](const auto& item) {
      return item->NeedLvl() >= firstLevel && item->NeedLvl() <= LocalUser::Level() &&
             item->State() != ItemStateType::Disable && item->State() != ItemStateType::Upgrade &&
             !IsOwnedForGood(*item);
    };
    (std::ranges::copy_if(lists, std::back_inserter(items), isNew), ...);
  };
  ShopManager& shop = ShopManager::Instance();
  collect(shop.Weapons(), shop.Wears(), shop.Enhancers(), shop.Grenades(), shop.Boosters(), shop.KillStreaks());
  if (items.empty()) {
    return Destroy();
  }
  _items.Fill<NewAvailableEquipmentItem>(items, [](auto& tile, const auto& item) { tile.Fill(*item); });
  _items.Reposition();
}

}  // namespace GameUI::Popups
