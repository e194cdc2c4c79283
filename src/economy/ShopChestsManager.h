#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <string>

#include "economy/Chests.h"
#include "engine/core/Event.h"

class UserKit;

// What the player does with chests. The server decides what they give. The shop holds it.
class ShopChestsManager : public engine::EventTarget {
 public:
  using ChestType = Chests::ChestType;
  using ChestRef = std::shared_ptr<InventoryChest>;
  // None after a failure.
  using Drops = std::shared_ptr<Chests::ChestResult>;
  using OpenedHandler = std::function<void(const ChestRef&, const Drops&, bool)>;
  using ChestOpeningResult = engine::Event<ChestType, const Drops&, bool>;

  // ---- the server answered; the last argument tells whether it agreed
  engine::Event<const ChestRef&, const Drops&, bool> OnChestOpenedEvent;
  engine::Event<const ChestRef&, bool> OnChestUnlockedEvent;
  // With the gold that it cost.
  engine::Event<const ChestRef&, std::uint32_t, bool> OnChestForceUnlockedEvent;
  engine::Event<const std::shared_ptr<ShopChest>&, const Drops&, bool> OnChestBoughtEvent;
  ChestOpeningResult OnVideoChestOpenedEvent;
  ChestOpeningResult OnFreeGoldChestOpenedEvent;
  ChestOpeningResult OnFreePvpCurChestOpenedEvent;
  ChestOpeningResult OnSubscriptionChestOpenedEvent;
  ChestOpeningResult OnIapPromoOpenedEvent;

  // ---- chests that the player has. These give false when nothing was asked.
  // The handler, which may be empty, hears one answer.
  bool OpenChest(const ChestRef& chest, OpenedHandler onOpened);
  void UnlockChest(const ChestRef& chest);
  // For gold.
  bool ForceUnlockChest(const ChestRef& chest);
  // In gold.
  static std::int16_t CalcForceUnlockGemPrice(float secondsLeft);

  void BuyChest(const std::shared_ptr<ShopChest>& chest);

  // ---- chests for nothing, each after its wait. False while that lasts. The text names the source of the advert that
  // the player saw.
  bool OpenFreeGoldChest(const std::string& adsType);
  bool OpenFreePvpCurChest(const std::string& adsType);
  bool OpenVideoChest(ChestType type, const std::string& adsType);
  bool OpenIapPromo(const std::string& adsType);
  bool OpenSubscriptionChest(ChestType type);
  static bool IsSubscriptionChest(ChestType type);
  // One of these is on its way to the player: an advert for another would be watched for nothing.
  bool IsFreeOneAsked(ChestType type) const { return _askedFree.contains(type); }

  // ---- what the player hasn't seen yet
  struct OpenedChest {
    ChestType Type;
    Drops Content;
  };
  // In the order of the answers, wherever the player was when they came.
  const std::deque<OpenedChest>& Unseen() const { return _unseen; }
  void NoteSeen(const Drops& drops);
  void Clean();

  // Gives the player what dropped. What the tutorial's chest drops goes into the kits, too.
  void AddItemsFromResult(ChestType type, const Drops& result);
  void EquipNeededItemsFromChestResult(const Chests::ChestResult& result, const std::shared_ptr<UserKit>& kit);

 private:
  // The handler hears one answer: a refusal also when none came. False when the same question is still open; then it
  // hears nothing.
  template <class Answer>
  bool Ask(const std::string& endpoint, ChestType type, std::function<void(const Answer&)> onAnswer,
           const std::string& more = {});
  // What the server agreed to give.
  Drops Take(ChestType type, const GameLogic::JSON::JSON_ChestResult& answer);
  bool OpenFree(const std::string& endpoint, ChestType type, const std::string& more, const ChestOpeningResult& event,
                bool isRewardShown);

  std::deque<OpenedChest> _unseen;
  std::set<ChestType> _askedFree;
};
