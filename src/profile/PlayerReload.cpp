#include "profile/PlayerReload.h"

#include "boot/Ajax.h"
#include "boot/WebUrls.h"
#include "data/json/BaseLists.h"
#include "data/json/JSONHelper.h"
#include "data/json/UserInfo.h"
#include "economy/AbilityManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"

using namespace GameLogic::JSON;

namespace {

template <class Answer>
void Ask(const std::string& url, void (*take)(const Answer&)) {
  const Ajax* owner = &Ajax::Instance();
  const AjaxRequestPtr request = Ajax::GetRequest(url);
  request->OnComplete.Add(owner, "reload", [take](const std::string& text, AjaxRequest&) {
    if (const Answer answer = JSONHelper::ReadAnswer<Answer>(text); answer.result) {
      take(answer);
    }
  });
  const AjaxRequestPtr pending = Ajax::Request(request);
  if (pending != request) {
    // Its answer may be older than what happened.
    pending->OnComplete.Add(owner, "reload", [url, take](const std::string&, AjaxRequest&) { Ask(url, take); });
  }
}

void TakeInfo(const JSON_LocalUserTotalInfo& info) {
  LocalUser::ParseRefreshResponse(info);
  // Loading is silent, but these are on the screen.
  LocalUser::OnVCurAmountChangedEvent();
  LocalUser::OnRCurAmountChangedEvent();
  LocalUser::OnPVPCurAmountChangedEvent();
  LocalUser::OnExpChangedEvent();
}

}  // namespace

void PlayerReload::AfterRefusal(const AjaxRequest& request) {
  if (request.Attempt() == 0) {
    return;
  }
  Ask<JSON_LocalUserTotalInfo>(WebUrls::USER_INFO_URL(), &TakeInfo);
  Ask<JSON_Inventory>(WebUrls::USER_INVENTORY(),
                      [](const JSON_Inventory& inventory) { Inventory::Instance().Init(inventory); });
  Ask<JSON_BaseData>(WebUrls::BASE_DATA_URL(), [](const JSON_BaseData& data) {
    AbilityManager::Instance().Init(data.abi.value_or(std::vector<JSON_BaseDataAbility>()));
  });
}
