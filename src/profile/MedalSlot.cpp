#include "profile/MedalSlot.h"

#include "boot/Ajax.h"
#include "boot/WebUrls.h"
#include "data/catalogue/Cards.h"
#include "data/json/JSONHelper.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"

void MedalSlot::Init(int mID1, int mID2) {
  InitSlotsDict({mID1, mID2});
  FollowInventory();
}

MedalSlot::ItemRef MedalSlot::operator[](Slot slot) const {
  const ItemRef medal = BaseSlot::operator[](static_cast<int>(slot));
  return medal != nullptr ? medal
                          : MedalsList::Instance().GetDefaultMedal(slot == Slot::First ? Slot::First : Slot::Second);
}

bool MedalSlot::IsSetToAnySlot(const Medal& medal) const {
  const auto holds = [this, &medal](Slot slot) {
    const ItemRef held = (*this)[slot];
    return held != nullptr && held->ItemID() == medal.ItemID();
  };
  return holds(Slot::First) || holds(Slot::Second);
}

int MedalSlot::GetSlotID(int slot) const {
  const ItemRef medal = GetSlotItemModel(slot);
  if (medal == nullptr) {
    return 0;
  }
  if (!medal->IsBuyed() && !MedalsList::IsDefault(medal)) {
    engine::Log::Error(
        Format("[MedalSlot.GetSlotID(slot={0})] Error! Item is not buyed, it must not be there! 0 will be returned "
               "instead of item ID! ItemID={1}, ItemType={2}",
               slot, medal->ItemID(), medal->ItemType()));
    return 0;
  }
  return medal->ItemID();
}

bool LocalMedalSlot::SetMedals(const ItemRef& m1, const ItemRef& m2) {
  const auto chosen = [](const ItemRef& medal) {
    return medal != nullptr && medal->IsBuyed() && !MedalsList::IsDefault(medal) ? medal : nullptr;
  };
  const ItemRef first = chosen(m1);
  const ItemRef second = chosen(m2);
  bool isFirstChanged = false;
  bool isSecondChanged = false;
  Set(1, first, isFirstChanged);
  Set(2, second, isSecondChanged);
  if (!isFirstChanged && !isSecondChanged) {
    return false;
  }
  SendMedalsSetting(first, second);
  return true;
}

void LocalMedalSlot::SendMedalsSetting(const ItemRef& m1, const ItemRef& m2) {
  const auto id = [](const ItemRef& medal) { return medal == nullptr ? 0 : medal->ItemID(); };
  Ajax::Request(Format("{0}&mid1={1}&mid2={2}", WebUrls::USER_CHANGE_MEDALS_URL(), id(m1), id(m2)), this,
                &LocalMedalSlot::OnMedalsSetResponse);
}

void LocalMedalSlot::OnMedalsSetResponse(const std::string& result, AjaxRequest&) {
  const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_SendToGMRequest>(result);
  if (answer.result) {
    ConnectionManager::GMNetworkManager().SetMedals(answer.gmreq);
  } else {
    engine::Log::Error(Format("[LocalMedalSlot.OnMedalsSetResponse] ERROR! result={0}", result));
  }
}
