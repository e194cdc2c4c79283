#include "progression/RewardRequest.h"

#include "boot/Ajax.h"
#include "boot/WebUrls.h"
#include "data/json/JSONHelper.h"
#include "data/json/UserInfo.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"

namespace {

using GameLogic::JSON::JSON_Inventory;
using GameLogic::JSON::JSON_LocalUserTotalInfo;
using GameLogic::JSON::JSON_Response;
using Record = std::shared_ptr<JSON_LocalUserTotalInfo>;

// None when the server refused it.
Record TakeRecord(const std::string& text) {
  Record record = std::make_shared<JSON_LocalUserTotalInfo>(JSONHelper::ReadAnswer<JSON_LocalUserTotalInfo>(text));
  if (!record->result || !record->info || !record->info->exp) {
    return nullptr;
  }
  LocalUser::ParseRefreshResponse(*record);
  // Loading is silent, but these are on the screen.
  LocalUser::OnVCurAmountChangedEvent();
  LocalUser::OnRCurAmountChangedEvent();
  LocalUser::OnPVPCurAmountChangedEvent();
  LocalUser::OnSeasonPointsAmountChangedEvent();
  return record;
}

void LoadPlayer(const std::function<void(const Record&)>& onEnd) {
  Ajax::RequestAlone(WebUrls::USER_INFO_URL(), [onEnd](const std::string& info) {
    const Record record = TakeRecord(info);
    if (record == nullptr) {
      return onEnd(nullptr);
    }
    Ajax::RequestAlone(WebUrls::USER_INVENTORY(), [onEnd, record](const std::string& text) {
      const auto inventory = JSONHelper::ReadAnswer<JSON_Inventory>(text);
      if (inventory.result) {
        Inventory::Instance().Init(inventory);
      }
      onEnd(inventory.result ? record : nullptr);
    });
  });
}

}  // namespace

std::weak_ptr<void> RewardRequest::Send(const std::string& url, Handler onAnswer) {
  const AjaxRequestPtr request = Ajax::GetRequest(url);
  const auto handler = std::make_shared<Handler>(std::move(onAnswer));
  const auto onEnd = [handler](const std::string& text, AjaxRequest& answered) {
    if (answered.Attempt() == 0 || JSONHelper::ReadAnswer<JSON_Response>(text).result) {
      (*handler)(text, nullptr);
    } else {
      LoadPlayer([handler, text](const Record& record) { (*handler)(text, record.get()); });
    }
  };
  request->OnComplete.Add(&Ajax::Instance(), "answer", onEnd);
  request->OnFail.Add(&Ajax::Instance(), "answer",
                      [onEnd](const std::string&, AjaxRequest& failed) { onEnd({}, failed); });
  return Ajax::Request(request) ? handler : nullptr;
}
