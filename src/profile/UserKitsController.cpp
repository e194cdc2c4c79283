#include "profile/UserKitsController.h"

#include <algorithm>

#include "data/json/UserInfo.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"

using UserKits = GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserKits;

namespace {

// The kits that the player bought. Each list names them all, but one alone would do.
template <class Record>
void CollectSlotIDs(const std::optional<std::vector<Record>>& list, const char* key, std::vector<int>& slotIDs) {
  if (!list) {
    throw engine::InvalidOperation(
        Format("[LocalUser.CollectBoughtKitsSlotIDs(...)] kits.{0} is null! UserID={1}", key, LocalUser::UserID()));
  }
  for (const Record& record : *list) {
    if (std::ranges::find(slotIDs, record.sid) == slotIDs.end()) {
      slotIDs.push_back(record.sid);
    }
  }
}

std::vector<int> CollectBoughtKitsSlotIDs(const UserKits& kits) {
  std::vector<int> slotIDs;
  CollectSlotIDs(kits.we, "we", slotIDs);
  CollectSlotIDs(kits.wr, "wr", slotIDs);
  CollectSlotIDs(kits.gr, "gr", slotIDs);
  CollectSlotIDs(kits.bo, "bo", slotIDs);
  CollectSlotIDs(kits.ks, "ks", slotIDs);
  return slotIDs;
}

template <class Record>
const Record& RecordOf(int slot, const std::optional<std::vector<Record>>& list) {
  const auto found = std::ranges::find(*list, slot, &Record::sid);
  if (found == list->end()) {
    throw engine::InvalidOperation(Format("A part of the bought kit {0} is missing", slot));
  }
  return *found;
}

UserKit::Items ItemsOf(int slot, const UserKits& kits) {
  const UserKits::JSON_Weapon& we = RecordOf(slot, kits.we);
  const UserKits::JSON_Wear& wr = RecordOf(slot, kits.wr);
  const UserKits::JSON_Grenade& gr = RecordOf(slot, kits.gr);
  const UserKits::JSON_Booster& bo = RecordOf(slot, kits.bo);
  const UserKits::JSON_KillStreak& ks = RecordOf(slot, kits.ks);
  return {{we.s1, we.s2, we.s3, we.s4, we.s5, we.s6, we.s7},
          {wr.ha, wr.he, wr.ma, wr.gl, wr.sh, wr.pa, wr.bo, wr.ba, wr.ot},
          {gr.s1, gr.s2, gr.s3},
          {bo.s1, bo.s2},
          {ks.s1, ks.s2, ks.s3}};
}

}  // namespace

UserKitsController::UserKitsController(const GameLogic::JSON::JSON_LocalUserTotalInfo& json) {
  if (!json.ukit) {
    throw engine::InvalidOperation(
        Format("[LocalUser.Init(...)] jsonData.ukit is null! UserID={0}", LocalUser::UserID()));
  }
  const std::vector<int> bought = CollectBoughtKitsSlotIDs(*json.ukit);
  int count = DEFAULT_SLOTS_COUNT;
  if (LocalUser::Permission().Admin) {
    count = std::max(count, static_cast<int>(bought.size()));
  }
  for (int slot = 1; slot <= count; ++slot) {
    const bool isBought = std::ranges::find(bought, slot) != bought.end();
    _kits.push_back(isBought ? std::make_shared<UserKit>(slot, ItemsOf(slot, *json.ukit))
                             : std::make_shared<UserKit>(slot));
  }
}

UserKitsController::KitRef UserKitsController::operator[](int slot) const {
  if (slot < 1 || slot > KitsCount()) {
    engine::Log::Error(
        Format("[UserKitsController.this_get] Unknown kit slot={0}. UserID={1}", slot, LocalUser::UserID()));
    return nullptr;
  }
  return _kits[static_cast<std::size_t>(slot - 1)];
}

namespace {
UserKitsController::KitRef Bought(const UserKitsController::KitRef& kit) {
  return kit == nullptr || kit->IsEmpty() ? nullptr : kit;
}
}  // namespace

UserKitsController::KitRef UserKitsController::DefaultKit() const {
  return Bought((*this)[DEFAULT_KIT_SLOT_ID]);
}
UserKitsController::KitRef UserKitsController::SelectedKit() const {
  return Bought((*this)[_selectedSlot]);
}

void UserKitsController::SetKit(int slot, const KitRef& kit) {
  for (int number = KitsCount() + 1; number <= slot; ++number) {
    _kits.push_back(std::make_shared<UserKit>(number));
  }
  _kits.at(static_cast<std::size_t>(slot - 1)) = kit;
}

void UserKitsController::SelectKit(int slot) {
  if (slot < 1 || slot > KitsCount()) {
    ExceptionAnalytic::Instance().AddException("[UserKitsController.SelectKit(...)] Unknown kit slot={0}. UserID={1}",
                                               slot, LocalUser::UserID());
    slot = DEFAULT_KIT_SLOT_ID;
  }
  _selectedSlot = slot;
  OnSelectedUserKitChangedEvent();
}
