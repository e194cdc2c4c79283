#pragma once

#include <map>
#include <memory>
#include <optional>

#include "battle/core/BattleFwd.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Event.h"
#include "engine/core/Routine.h"

class Booster;
class Grenade;

namespace GameUI::Battle {

// Buys grenades and boosters during a battle, one purchase at a time, and counts those that the player has used.
class InGameConsumableItemsManager : public engine::EventTarget {
 public:
  engine::Event<> OnRequestStartedEvent;
  // The battle server has the new stock, or the purchase came to nothing.
  engine::Event<> OnRequestDoneEvent;

  InGameConsumableItemsManager(const engine::Ref<BattleManager>& battleMngr,
                               const engine::Ref<GameGlobalRoutineHost>& globalRoutineHost)
      : _battleMngr(battleMngr), _globalRoutineHost(globalRoutineHost) {}

  void Subscribe();
  void Unsubscribe();
  void Clean();

  bool IsRequestActive() const { return _isRequestActive; }
  // In this battle; 0 for none.
  int GetUsedGrenadesCount(const std::shared_ptr<Grenade>& grenade) const;
  int GetBoostersUsedCount(const std::shared_ptr<Booster>& booster) const;

  // Both ask the player first.
  void BuyGrenadeBtnClicked(const std::shared_ptr<Grenade>& grenade);
  void BuyBoosterBtnClicked(const std::shared_ptr<Booster>& booster);

 private:
  // Buy is the shop's method for this kind of item.
  template <class Item, class Buy>
  void Offer(const std::shared_ptr<Item>& item, Buy buy);
  void FinishRequestIn(float seconds);
  engine::Routine FinishRequest(float seconds);

  template <class Item>
  void OnShopAnswered(const std::shared_ptr<Item>& item, bool isBought);
  void OnRefreshingUserKitsDone();
  void OnPlayerUsedBooster(const BattlePlayerRef& player, const std::shared_ptr<BattleBooster>& booster,
                           std::optional<std::int16_t> usedCount);
  void OnThrowGrenadeResponse(GrenadeSlotNumber slot, std::int16_t grenadeID, std::int16_t usedCount);

  engine::Ref<BattleManager> _battleMngr;
  engine::Ref<GameGlobalRoutineHost> _globalRoutineHost;
  bool _isRequestActive = false;
  std::map<int, int> _usedGrenadeCount;  // by item id
  std::map<int, int> _boosterUsedCounts;
  engine::RoutineHandle _waitRoutine;
};

}  // namespace GameUI::Battle
