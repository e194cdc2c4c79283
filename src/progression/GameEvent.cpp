/*
 * Confirms events with the web server and gives the player what they bring. Confirm sends the
 * request with the parameters of the event's type; when the answer counts as agreement, it passes
 * the server's request on to the game-logic server, lets OnConfirmed apply the rewards, and then
 * calls the handler. The types differ in their parameters, their rewards and their text. Rewards
 * are added locally only when the player's record wasn't loaded after the confirmation, since
 * otherwise they would count twice.
 */
#include "progression/GameEvent.h"

#include <algorithm>

#include "data/catalogue/Supplies.h"
#include "data/json/JSONHelper.h"
#include "data/json/Progression.h"
#include "economy/ShopManager.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"
#include "platform/ads/ADSManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "progression/GameEventsManager.h"
#include "progression/RewardRequest.h"

using GameEvents::NewLevelEventRewards;
using GameLogic::JSON::JSON_LocalUserTotalInfo;
using RewardItemType = NewLevelEventRewards::RewardItemType;

// ---- all events

std::weak_ptr<void> GameEvent::Confirm(Handler onDone) {
  // The callback holds this pointer, so the event lives until the answer has come, even if the
  // list drops it meanwhile. It also means that the event must be owned by a shared_ptr; otherwise
  // shared_from_this throws.
  const std::shared_ptr<GameEvent> self = shared_from_this();
  const auto onAnswer = [self, onDone](const std::string& text, const JSON_LocalUserTotalInfo* record) {
    const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_SendToGMRequest>(text);
    // The server may have agreed although its answer got lost. Then it doesn't list the event any more.
    const bool isGone = record != nullptr && (!record->evs || std::ranges::find(*record->evs, self->_eventID,
                                                                                &Record::i) == record->evs->end());
    if (!answer.result && !isGone) {
      // Refused takes an answer with text and no record. An empty answer, or a record that still
      // lists the event, gives Unknown, and the manager then keeps the event for another try.
      const bool isRefused = !text.empty() && record == nullptr;
      return onDone(isRefused ? Result::Refused : Result::Unknown,
                    Format("[GameEvent.OnConfirmationError(...)] result={0}, this={1}", text, *self));
    }
    // When the agreement is known only from the record, the answer may hold no request to pass on.
    if (!answer.gmreq.empty()) {
      ConnectionManager::GMNetworkManager().ConfirmSEvent(answer.gmreq);
    }
    // This runs before the handler, so the handler already finds the rewards applied and, for a
    // level, the next event set.
    self->OnConfirmed(isGone);
    onDone(Result::Confirmed, text);
  };
  return RewardRequest::Send(WebUrls::EVENT_CONFIRM() + ConfirmationParameters(), onAnswer);
}

std::string GameEvent::ConfirmationParameters() const {
  return Format("&ei={0}&et={1}", _eventID, static_cast<int>(_type));
}

// Types without a reward of their own, such as GameAddBattleChestEvent, keep this empty version.
void GameEvent::OnConfirmed(bool) {}

std::string GameEvent::ToText() const {
  return Format("[GameEvent] Type={0}, EventID={1}, UserID={2}, IsProcessed={3}", _type, _eventID, _userID,
                _isProcessed);
}

// ---- levels

namespace {

// Looks the item up in the shop's list by the reward's id. An id that isn't found there gives
// nothing, and no error is reported.
template <class Item>
void AddConsumable(const std::vector<std::shared_ptr<Item>>& shopItems,
                   const NewLevelEventRewards::RewardItem& reward) {
  if (const std::shared_ptr<Item> item = ShopManager::Find(shopItems, reward.RealItemID)) {
    Inventory::Instance().AddItem(item, true);
    item->ChangeCount(static_cast<std::int16_t>(reward.Value), true);
  }
}

void ApplyReward(const NewLevelEventRewards::RewardItem& reward) {
  switch (reward.RewardType) {
    case RewardItemType::VCUR:
      return LocalUser::SetVCur(LocalUser::VCur() + reward.Value);
    case RewardItemType::RCUR:
      return LocalUser::SetRCur(LocalUser::RCur() + reward.Value);
    case RewardItemType::PCUR:
      return LocalUser::SetPVPCur(LocalUser::PVPCur() + reward.Value);
    case RewardItemType::BOOSTER:
      return AddConsumable(ShopManager::Instance().Boosters(), reward);
    case RewardItemType::GRENADE:
      return AddConsumable(ShopManager::Instance().Grenades(), reward);
    case RewardItemType::CHEST:
      // One by one, as they are added to those that he has.
      for (int i = 0; i < reward.Value; ++i) {
        Inventory::Instance().AddChest({.cT = static_cast<std::uint32_t>(reward.RealItemID), .cnt = 1});
      }
      return;
    // It changes nothing here, but it is a known type: the return keeps it from being reported as
    // unknown below.
    case RewardItemType::HEALTH:
      return;
  }
  // Reached by values outside the enum's cases, since each case above returns. The reward is
  // skipped and the others of the level are still applied.
  ExceptionAnalytic::Instance().AddException("[GameNewLvlEvent.ApplyReward(...)] Unknown RewardItemType={0}",
                                             reward.RewardType);
}

}  // namespace

GameNewLvlEvent::GameNewLvlEvent(const Record& json) : GameEvent(json) {
  using Data = JSON_LocalUserTotalInfo::JSON_GameEventNewLvlAdditionalData;
  if (const std::optional<Data> data = engine::Json::Read<Data>(json.d)) {
    _level = data->lvl;
  }
}

std::string GameNewLvlEvent::ConfirmationParameters() const {
  // The advert part goes in front, and only when one was watched. Event 7 of type NewLevel (10)
  // sends "&ei=7&et=10" without an advert, and the same text behind "&ads=..." with one.
  const std::string advert =
      _showedAds ? Format("&ads={0}", static_cast<int>(Vexil::ADS::ADSType::LevelUp)) : std::string();
  return advert + GameEvent::ConfirmationParameters();
}

void GameNewLvlEvent::OnConfirmed(bool areRewardsLoaded) {
  // Often his record has set it before, in a battle, where no menu hears of it. He may also have reached a higher one.
  LocalUser::SetLevel(std::max(static_cast<std::int16_t>(_level), LocalUser::Level()));
  GameEventsManager& events = GameEventsManager::Instance();
  const NewLevelEventRewards::RewardData* rewards = events.NewLevelRewards().Get(_level);
  // A level without an entry in the reward table is still confirmed; just the level and the list
  // change then.
  if (rewards != nullptr && !areRewardsLoaded) {
    std::ranges::for_each(rewards->Rewards, &ApplyReward);
  }
  // The event has to leave the list before the next one is looked up. The list is sorted by level,
  // so this event is often at index 0 itself; it would become its own next one, and by holding a
  // pointer to itself would never be freed.
  events.RemoveFromList(shared_from_this());
  // The list now starts with the lowest level that is left. With none left, Get gives none and the
  // cast keeps it so.
  _next = std::dynamic_pointer_cast<GameNewLvlEvent>(events.Get(GameEventType::NewLevel, 0));
}

std::string GameNewLvlEvent::ToText() const {
  return Format("[NewUserLevelData] {0}, Level={1}", GameEvent::ToText(), _level);
}

// ---- chests and daily gifts

std::string GameAddBattleChestEvent::ToText() const {
  return Format("[GameAddBattleChestEvent] {0}", GameEvent::ToText());
}

GameDailyBonusEvent::GameDailyBonusEvent(const GameLogic::JSON::JSON_GameDailyBonusEvent& json)
    : GameEvent(json.uid, json.i, static_cast<GameEventType>(json.et)) {
  // Without the additional data the day and both amounts stay 0, so the confirmation adds nothing.
  if (json.d) {
    _day = json.d->d;
    _vCur = json.d->vcur;
    _rCur = json.d->rcur;
  }
}

void GameDailyBonusEvent::SetDouble(bool isDouble) {
  _isX2 = isDouble;
  _bonusMultyplier = isDouble ? 2 : _bonusMultyplier;
}

std::string GameDailyBonusEvent::ConfirmationParameters() const {
  return Format("{0}&x2={1}", GameEvent::ConfirmationParameters(), _isX2 ? 1 : 0);
}

void GameDailyBonusEvent::OnConfirmed(bool areRewardsLoaded) {
  if (!areRewardsLoaded) {
    // With a VCur of 50 and a multiplier of 2 the player gets 100 more.
    LocalUser::SetVCur(LocalUser::VCur() + _vCur * _bonusMultyplier);
    LocalUser::SetRCur(LocalUser::RCur() + _rCur * _bonusMultyplier);
  }
}

std::string GameDailyBonusEvent::ToText() const {
  return Format("[GameDailyBonusEvent] {0}, Day={1}, VCur={2}, RCur={3}, IsX2={4}, BonusMultyplier={5}",
                GameEvent::ToText(), _day, _vCur, _rCur, _isX2, _bonusMultyplier);
}
