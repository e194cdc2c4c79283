#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "economy/BankPacks.h"
#include "economy/BankSetPack.h"
#include "engine/core/Event.h"
#include "foundation/Singleton.h"

namespace GameLogic::JSON {
struct JSON_BankItems;
}

// The offers of the bank. A set pack can be bought once; those that the player doesn't have are on offer.
class BankManager : public Singleton<BankManager>, public engine::EventTarget {
 public:
  template <class T>
  using List = std::vector<std::shared_ptr<T>>;
  using SetPackRef = std::shared_ptr<Bank::BankSetPack>;
  // The end of a special offer: of a player, a pack and a level.
  static constexpr const char* SPECIAL_OFFER_END_TIME_PREFS =
      "SpecialOfferEndTime_USER_ID={0}_PACK_ID={1}_TRIGGERED_LVL={2}";

  engine::Event<const SetPackRef&> OnBankSetPackHasBeenBoughtEvent;
  engine::Event<> OnUniqueSetPacksListChangedEvent;
  // The time of special offers began.
  engine::Event<> OnBankSetPackUpdateDuration;

  using Singleton::Init;
  // Replaces all offers by those of the server's answer, and continues the time of special ones. The shop and the
  // player must have loaded. Throws InvalidOperation when the answer is a refusal; then nothing changes.
  void Init(const GameLogic::JSON::JSON_BankItems& json, std::vector<int> boughtSetPacksIDs);
  void Init(std::vector<int> boughtSetPacksIDs, List<BankRCurPack> gemPacks, List<Bank::BankPremium> premiums,
            List<Bank::BankVCurPack> moneyPacks, List<Bank::BankSetPack> setPacks, List<BankBlueprint> blueprints,
            List<BankPVPCurrencyPack> pvpCurrPacks, List<BankSCurrencyPack> sCurrPacks,
            List<BankSeasonPack> bankSeasonPacks, List<BankWeapon> weapons);
  // Asks the server for today's offers. The handler is called once they are there, if it can be reached.
  void Renew(std::function<void()> onEnd);
  // Forgets the set packs and which of them were bought.
  void Clear();
  void UnloadResource();

  // ---- in the server's order
  static const List<BankRCurPack>& RCurPacks() { return Instance()._rCurPacks; }
  static const List<Bank::BankVCurPack>& VCurPacks() { return Instance()._vCurPacks; }
  // ---- by their order
  static const List<Bank::BankSetPack>& AllSetPacks() { return Instance()._allSetPacks; }
  // Those that weren't bought.
  static const List<Bank::BankSetPack>& UniqueSetPacks() { return Instance()._uniqueSetPacks; }
  static const List<Bank::BankPremium>& Premiums() { return Instance()._premiums; }
  static const List<BankPVPCurrencyPack>& PVPCurrencyPacks() { return Instance()._pvpCurrencyPacks; }
  static const List<BankSCurrencyPack>& SCurrencyPacks() { return Instance()._sCurrencyPacks; }
  static const List<BankBlueprint>& Blueprints() { return Instance()._blueprints; }
  static const List<BankSeasonPack>& BankSeasonPacks() { return Instance()._bankSeasonPacks; }
  static const List<BankWeapon>& Weapons() { return Instance()._weapons; }
  const std::vector<int>& BoughtSetPacksIDs() const { return _boughtSetPacksIDs; }

  // The player got it.
  void OnSetPackBuyed(const SetPackRef& pack);

  // The special offers that are due at the player's level. Their time begins.
  List<Bank::BankSetPack> GetAndActivateSpecialOfferSetPack();
  static std::string GetSpecialOfferEndTimePrefsKey(const Bank::BankSetPack& pack, int triggeredLvl);

 private:
  struct Offers;
  bool IsBought(const Bank::BankSetPack& pack) const;
  void UpdateUniquePacksList();
  void DurationManager_OnEnd(const std::shared_ptr<IItemWithDuration>& sender);

  std::vector<int> _boughtSetPacksIDs;
  List<BankRCurPack> _rCurPacks;
  List<Bank::BankVCurPack> _vCurPacks;
  List<Bank::BankSetPack> _allSetPacks;
  List<Bank::BankSetPack> _uniqueSetPacks;
  List<Bank::BankPremium> _premiums;
  List<BankPVPCurrencyPack> _pvpCurrencyPacks;
  List<BankSCurrencyPack> _sCurrencyPacks;
  List<BankBlueprint> _blueprints;
  List<BankSeasonPack> _bankSeasonPacks;
  List<BankWeapon> _weapons;
};
