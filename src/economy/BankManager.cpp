#include "economy/BankManager.h"

#include <algorithm>

void BankManager::OnSetPackBuyed(const SetPackRef& pack) {
  SyncUniqueSetPacksListWithBoughtList(pack);
  OnBankSetPackHasBeenBoughtEvent(pack);
}

void BankManager::SyncUniqueSetPacksListWithBoughtList(const SetPackRef& newBoughtPack) {
  if (std::ranges::find(_boughtSetPacksIDs, newBoughtPack->ItemID()) != _boughtSetPacksIDs.end()) {
    return;
  }
  _boughtSetPacksIDs.push_back(newBoughtPack->ItemID());
  std::erase(_uniqueSetPacks, newBoughtPack);
  OnUniqueSetPacksListChangedEvent();
}
