#include "profile/PlayerReload.h"

#include "data/json/BaseLists.h"
#include "data/json/JSONHelper.h"
#include "data/json/UserInfo.h"
#include "economy/AbilityManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"

using namespace GameLogic::JSON;

namespace {

// What is the player's is only true if nothing was changed while the answer was on its way. Goes on in any case.
template <class Answer>
void Ask(const std::string& url, std::function<void(const Answer&)> take) {
  Ajax::RequestAlone(url, [take](const std::string& text) { take(JSONHelper::ReadAnswer<Answer>(text)); });
}

bool TakeInfo(const JSON_LocalUserTotalInfo& info) {
  if (!info.result || !info.info || !info.info->exp) {
    return false;
  }
  LocalUser::ParseRefreshResponse(info);
  // Loading is silent, but these are on the screen.
  LocalUser::OnVCurAmountChangedEvent();
  LocalUser::OnRCurAmountChangedEvent();
  LocalUser::OnPVPCurAmountChangedEvent();
  LocalUser::OnSeasonPointsAmountChangedEvent();
  LocalUser::OnExpChangedEvent();
  return true;
}

}  // namespace

void PlayerReload::AfterRefusal(const AjaxRequest& request) {
  if (request.Attempt() != 0) {
    Load([](const JSON_LocalUserTotalInfo*) {});
  }
}

void PlayerReload::Load(Handler onEnd) {
  Ask<JSON_LocalUserTotalInfo>(WebUrls::USER_INFO_URL(), [onEnd](const JSON_LocalUserTotalInfo& info) {
    if (!TakeInfo(info)) {
      return onEnd(nullptr);
    }
    Ask<JSON_Inventory>(WebUrls::USER_INVENTORY(), [onEnd, info](const JSON_Inventory& inventory) {
      if (!inventory.result) {
        return onEnd(nullptr);
      }
      Inventory::Instance().Init(inventory);
      Ask<JSON_BaseData>(WebUrls::BASE_DATA_URL(), [onEnd, info](const JSON_BaseData& data) {
        if (data.result) {
          AbilityManager::Instance().Init(data.abi.value_or(std::vector<JSON_BaseDataAbility>()));
        }
        onEnd(&info);
      });
    });
  });
}
