/*
 * Brings the local objects in line with what the server has stored for the player. Load goes
 * through Try, which first settles the reward of the past day, then LoadOnce, which asks for the
 * user info, the inventory and the base data one after the other. If that fails, the handler hears
 * none and one background routine, kept in the shared handle "later", tries again with growing
 * pauses. LoadBlueprints stands apart and corrects blueprint counts only.
 */
#include "profile/PlayerReload.h"

#include "data/catalogue/Blueprint.h"
#include "data/json/BaseLists.h"
#include "data/json/JSONHelper.h"
#include "data/json/UserInfo.h"
#include "economy/AbilityManager.h"
#include "economy/BankManager.h"
#include "economy/BankSetPack.h"
#include "economy/ShopManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "profile/BaseData.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKitsController.h"
#include "progression/AchievementManager.h"
#include "progression/DailyQuestsManager.h"
#include "social/clans/ClansAjaxManager.h"

using namespace GameLogic::JSON;

namespace {

// What is the player's is only true if nothing was changed while the answer was on its way. Goes on in any case.
template <class Answer>
void Ask(const std::string& url, std::function<void(const Answer&)> take) {
  // The answer that is read here is a temporary and lives only while "take" runs, so a handler
  // that needs it later has to copy it.
  Ajax::RequestAlone(url, [take](const std::string& text) { take(JSONHelper::ReadAnswer<Answer>(text)); });
}

bool TakeInfo(const JSON_LocalUserTotalInfo& info) {
  // Checked before anything is applied, so an incomplete record leaves LocalUser as it was.
  if (!info.result || !info.info || !info.info->exp) {
    return false;
  }
  LocalUser::Reload(info);
  return true;
}

void TakeBaseData(const JSON_BaseData& data) {
  BaseData& base = BaseData::Instance();
  base.Init(data);
  AbilityManager::Instance().Init(base.Abilities());
  AchievementManager::Instance().MergeUsersAchievementProgressesIntoBaseList(base.UserAchievements());
  // Goes over a copy of the list, so the loop stays valid even if OnSetPackBuyed alters the list
  // it came from.
  for (const auto& pack : std::vector(BankManager::UniqueSetPacks())) {
    if (std::ranges::count(base.BoughtBankPacksIDs(), pack->ItemID()) != 0) {
      BankManager::Instance().OnSetPackBuyed(pack);
    }
  }
}

void LoadOnce(const PlayerReload::Handler& onEnd) {
  // The short reading may leave out the clan, which then looks like none.
  Ask<JSON_LocalUserTotalInfo>(WebUrls::USER_INFO_EXTENDED_URL(), [onEnd](const JSON_LocalUserTotalInfo& info) {
    if (!TakeInfo(info)) {
      return onEnd(nullptr);
    }
    // The record is captured by value, because the reference ends with this callback while two
    // more requests follow.
    Ask<JSON_Inventory>(WebUrls::USER_INVENTORY(), [onEnd, info](const JSON_Inventory& inventory) {
      if (!inventory.result) {
        return onEnd(nullptr);
      }
      Inventory::Instance().Init(inventory);
      // Raised by hand once the inventory is filled, so that those who show the selected kit look
      // at it again.
      if (LocalUser::KitsCtrl() != nullptr) {
        LocalUser::KitsCtrl()->OnSelectedUserKitChangedEvent();
      }
      Ask<JSON_BaseData>(WebUrls::BASE_DATA_URL(), [onEnd, info](const JSON_BaseData& data) {
        // Base data that can't be read doesn't count as a failure: the handler still gets the
        // record, and the old base data stays.
        if (data.result) {
          TakeBaseData(data);
        }
        onEnd(&info);
      });
    });
  });
}

void Try(const PlayerReload::Handler& onEnd) {
  using Quests::DailyQuestsManager;
  // While the past day is still open nothing is loaded at all, and the attempt counts as failed.
  DailyQuestsManager::Instance().TakeRewardOfPastDay([onEnd](DailyQuestsManager::PastDay day) {
    day == DailyQuestsManager::PastDay::Open ? onEnd(nullptr) : LoadOnce(onEnd);
  });
}

engine::RoutineHandle later;

// However long the server can't be reached, but less and less often.
engine::Routine LoadLater() {
  constexpr float LONGEST_PAUSE = 60;  // seconds
  const auto mayAsk = [] { return !Quests::DailyQuestsManager::Instance().IsInBattleOfPastDay(); };
  // The pauses are 10, 20, 40 and then 60 seconds for good, since doubling 40 gives 80, which is
  // cut to 60.
  for (float pause = 10;; pause = std::min(2 * pause, LONGEST_PAUSE)) {
    co_await engine::Until(mayAsk);
    co_await engine::Seconds(pause);
    // Shared with the callback, which may run after Try has returned. It has no value while the
    // attempt is under way, then true or false.
    const auto isLoaded = std::make_shared<std::optional<bool>>();
    // Calls Try and not Load, so a failed attempt doesn't start a second routine beside this one.
    Try([isLoaded](const JSON_LocalUserTotalInfo* record) {
      *isLoaded = record != nullptr;
      ClansAjaxManager::Follow(record, [] {});
    });
    const auto hasEnded = [isLoaded] { return isLoaded->has_value(); };
    co_await engine::Until(hasEnded);
    if (**isLoaded) {
      co_return;
    }
  }
}

}  // namespace

void PlayerReload::IfRepeated(const AjaxRequest& request, Handler onEnd) {
  // Attempts count from 0, so anything else means that the request was repeated.
  if (request.Attempt() != 0) {
    Load(std::move(onEnd));
  } else if (onEnd) {
    onEnd(nullptr);
  }
}

void PlayerReload::Load(Handler onEnd) {
  Try([onEnd = std::move(onEnd)](const JSON_LocalUserTotalInfo* record) {
    // The handler still hears none for this failure. What the routine loads afterwards isn't
    // reported to it.
    if (record == nullptr && !later) {
      later = Ajax::Instance().StartRoutine(LoadLater());
    }
    if (onEnd) {
      onEnd(record);
    }
  });
}

bool PlayerReload::IsDue() {
  return later.IsRunning();
}

void PlayerReload::LoadBlueprints() {
  Ask<JSON_Inventory>(WebUrls::USER_INVENTORY(), [](const JSON_Inventory& inventory) {
    if (!inventory.data) {
      return;
    }
    for (const JSON_InventoryBlueprint& record : inventory.data->bp) {
      const std::shared_ptr<Blueprint> blueprint = ShopManager::Instance().GetBlueprintByID(record.id);
      if (blueprint != nullptr && blueprint->CurrentCount() != record.cnt) {
        // AddBlueprint takes a difference: with 3 here and 5 on the server it adds 2, with 1 on
        // the server it adds -2.
        Inventory::Instance().AddBlueprint(record.id, record.cnt - blueprint->CurrentCount());
      }
    }
  });
}
