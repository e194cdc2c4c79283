/*
 * Keeps one shared Achievement for each id and derives from that map the medal families and the
 * lists of active and completed simple achievements. The base list has to be loaded first, since
 * progress from the player's record or the game-logic server only touches achievements already in
 * the map; both ways end by rebuilding the lists. A reward is asked for over the web, applied by
 * one handler and reported to the caller by another. The lists share the map's objects, so a
 * changed achievement shows everywhere, but moves between lists only at a rebuild.
 */
#include "progression/AchievementManager.h"

#include <algorithm>

#include "data/json/BaseLists.h"
#include "data/json/JSONHelper.h"
#include "data/json/Progression.h"
#include "economy/Chests.h"
#include "economy/ShopManager.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMCodes.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "progression/AchievementHelper.h"
#include "progression/SavedNumber.h"

using engine::Log;
using engine::Settings;
using enum Achievement::RewardType;

// ---- loading

void AchievementManager::InitBaseList(const std::vector<GameLogic::JSON::JSON_AchievementBase>& json) {
  // Checked before anything is cleared, so an empty list leaves the former achievements in place.
  if (json.empty()) {
    throw engine::InvalidOperation("[AchievementManager] InitBaseList json is null or empty");
  }
  _achievements.clear();
  _lastBattleDone.clear();  // a restart came before the menu could show them
  for (const GameLogic::JSON::JSON_AchievementBase& record : json) {
    if (_achievements.contains(record.id)) {
      throw engine::InvalidOperation(Format("[AchievementManager] Two achievements have the id {0}", record.id));
    }
    // The lists that the menus read are not built here; that waits for the player's progress, or
    // for Update.
    _achievements[record.id] = std::make_shared<Achievement>(record);
  }
}

void AchievementManager::Init() {
  AchievementHelper::Instance().LoadAchievements();
}

// Some records name the code in place of the id.
AchievementManager::AchievementRef AchievementManager::FindForRecord(int id) const {
  // The id wins. Only when no achievement has it are the codes searched, in the map's order, and
  // the first match is taken.
  auto found = _achievements.find(id);
  if (found == _achievements.end()) {
    found = std::ranges::find_if(_achievements, [id](const auto& known) { return known.second->CodeID() == id; });
  }
  return found == _achievements.end() ? nullptr : found->second;
}

void AchievementManager::MergeUsersAchievementProgressesIntoBaseList(
    const std::vector<GameLogic::JSON::JSON_BaseDataAchievement>& jsonData) {
  for (const GameLogic::JSON::JSON_BaseDataAchievement& record : jsonData) {
    if (const AchievementRef achievement = FindForRecord(record.i)) {
      achievement->SetProgress(record.v, record.c);
      achievement->SetHasTakenReward(record.r);
    }
  }
  // Once, after the whole loop, because the simple lists depend on the taken rewards set above.
  // Records that match no achievement have been skipped.
  PrepareAchievementStructures();
}

void AchievementManager::Update(const engine::Table& progress) {
  using Vexil::Network::Nexar::GM::TarskAchievementKey;
  for (const auto& [id, value] : progress) {
    // A key that isn't an int, an unknown id and a value that isn't a table are all skipped, and
    // the rest of the update still counts.
    const auto found = id.Is<int>() ? _achievements.find(id.Get<int>()) : _achievements.end();
    if (found == _achievements.end() || !value.Is<engine::Table>()) {
      continue;
    }
    const engine::Table& entry = value.Get<engine::Table>();
    const engine::Value& complete = entry.At(TarskAchievementKey::Complete);
    const bool isCompleted = complete.Is<bool>() && complete.Get<bool>();
    // Has to be read before SetProgress stores the new state. Only the step from not completed to
    // completed is reported to analytics and to the platform; a later table that says the same
    // again reports nothing.
    const bool isNew = isCompleted && !found->second->IsCompleted();
    found->second->SetProgress(SavedNumber(entry, TarskAchievementKey::Value), isCompleted);
    if (isNew) {
      Vexil::Analytic::Analytic::CompleteAchievement(found->first);
      AchievementHelper::Instance().UnlockPlatformAchievement(found->first);
    }
  }
  PrepareAchievementStructures();
}

void AchievementManager::UnloadResource() {
  for (const auto& [id, achievement] : _achievements) {
    achievement->UnloadIcon();
  }
}

// ---- lists

void AchievementManager::PrepareAchievementStructures() {
  CollectMedalsAchievementsByLevels();
  CollectSimpleAchievements();
}

void AchievementManager::CollectMedalsAchievementsByLevels() {
  // Rebuilt from nothing each time, so a second call doesn't add the same achievements twice.
  _medals.clear();
  for (const auto& [id, achievement] : _achievements) {
    if (achievement->RType() != ACHIEVEMENT_REWARD_MEDAL) {
      continue;
    }
    // The first achievement with a CodeSubID creates its family here, so no family in the map is
    // empty.
    List& family = _medals[achievement->CodeSubID()];
    // Within a family each CodeID appears once. With codes 1, 2, 2 the third is logged and left
    // out of the family, but it stays in the base list.
    if (std::ranges::count(family, achievement->CodeID(), &Achievement::CodeID) != 0) {
      Log::Error(Format("[AchievementsManager.CollectMedalsAchievementsByLevels] Duplicate of {0}:{1}!", id,
                        achievement->CodeID()));
    } else {
      family.push_back(achievement);
    }
  }
  for (auto& [code, family] : _medals) {
    std::ranges::sort(family, {}, &Achievement::Grade);
  }
}

void AchievementManager::CollectSimpleAchievements() {
  _simpleActive.clear();
  _simpleComplete.clear();
  for (const auto& [id, achievement] : _achievements) {
    if (achievement->RType() == ACHIEVEMENT_REWARD_MEDAL) {
      continue;
    }
    // An achievement whose reward waits to be taken is still an active one. Some land in neither
    // list: for example one that is disabled and has no reward taken.
    if (achievement->Enabled() && !achievement->HasTakenReward()) {
      _simpleActive.push_back(achievement);
    } else if (achievement->IsCompleted() && achievement->HasTakenReward()) {
      _simpleComplete.push_back(achievement);
    }
  }
}

// ---- rewards

void AchievementManager::GetAchievementReward(const AchievementRef& ach, std::function<void(bool)> onResponseHandler) {
  // The caller hears false at once and no request is sent, so a handler may run before this method
  // returns.
  if (ach == nullptr || !ach->IsCompleted()) {
    Log::Error(Format(
        "[AchievementManager.ApplyAchievementReward] Achievement is null or isn't completed! ID={0}, IsCompleted={1}",
        ach ? std::to_string(ach->ID()) : "", ach ? "False" : ""));
    if (onResponseHandler) {
      onResponseHandler(false);
    }
    return;
  }
  // Runs after success and after failure alike. It doesn't read the answer itself but looks at the
  // flag that OnAchievementsRewardTaken sets; without the flag, the decision goes through
  // PlayerReload first. The flag is read again inside tell, so a reload that changes it meanwhile
  // is taken into account.
  const auto onEnd = [ach, handler = std::move(onResponseHandler)](const std::string&, AjaxRequest& ended) {
    const auto tell = [ach, handler](const auto&...) {
      if (handler) {
        handler(ach->HasTakenReward());
      }
    };
    ach->HasTakenReward() ? tell() : PlayerReload::IfRepeated(ended, tell);
  };
  // The achievement travels as the request's tag, from which OnAchievementsRewardTaken gets it
  // back.
  const AjaxRequestPtr request =
      Ajax::GetRequest(Format("{0}&id={1}", WebUrls::GET_ACHIEVEMENT_REWARD_URL(), ach->ID()), ach);
  // Added to the new request and not to the pending one. If Ajax::Request hands back a request
  // already under way, that one has this handler from its own call, and a second would only repeat
  // the work.
  request->OnComplete.Add(this, &AchievementManager::OnAchievementsRewardTaken);
  // Who asks twice waits for the same answer.
  const AjaxRequestPtr pending = Ajax::Request(request);
  pending->OnComplete.Add(this, "end", onEnd);
  pending->OnFail.Add(this, "end", onEnd);
}

void AchievementManager::OnAchievementsRewardTaken(const std::string& jsonRes, AjaxRequest& request) {
  const auto answer = JSONHelper::ReadAnswer<GameLogic::JSON::JSON_AchievementReward>(jsonRes);
  const AchievementRef& ach = request.Tag<AchievementRef>();
  // The server agrees as often as it is asked, and gives once.
  if (!answer.result || ach->HasTakenReward()) {
    return;
  }
  ConnectionManager::GMNetworkManager().CompleteAchievement(answer.gmreq);
  // Set before the lists are rebuilt, since this flag moves a simple achievement from the active
  // to the completed list, and before the event, so that listeners see the final state. Medal
  // families don't depend on it and needn't be rebuilt.
  ach->SetHasTakenReward(true);
  CollectSimpleAchievements();
  ApplyAchievementReward(*ach);
  OnAchievementRewardTaken(ach);
}

void AchievementManager::ApplyAchievementReward(const Achievement& ach) {
  // Reward means something different for each type: an amount to add for the currencies, a chest
  // type for a chest, and for a medal the value that the inventory takes.
  switch (ach.RType()) {
    case ACHIEVEMENT_REWARD_VCUR:
      return LocalUser::SetVCur(LocalUser::VCur() + ach.Reward());
    case ACHIEVEMENT_REWARD_RCUR:
      return LocalUser::SetRCur(LocalUser::RCur() + ach.Reward());
    case ACHIEVEMENT_REWARD_CHEST_TYPE: {
      const auto type = static_cast<Chests::ChestType>(ach.Reward());
      // A chest type that the shop doesn't list is reported and not put into the inventory.
      if (std::ranges::count(ShopManager::Instance().Chests(), type, &ShopChest::Type) == 0) {
        return ExceptionAnalytic::Instance().AddException(
            "[AchievementManager.ProcessAndAddReward(...)] Cant find chest by ID. ChestType={0}", type);
      }
      GameLogic::JSON::JSON_InventoryChest chest;
      chest.cT = static_cast<std::uint32_t>(ach.Reward());
      chest.cnt = 1;
      return Inventory::Instance().AddChest(chest);
    }
    case ACHIEVEMENT_REWARD_MEDAL:
      return Inventory::Instance().AddMedal(ach.Reward(), true);
    default:
      ExceptionAnalytic::Instance().AddException(
          "[AchievementManager.ProcessAndAddReward(...)] Cant process achievement reward type. Achievement={0}", ach);
  }
}

// ---- news for the player

namespace {

int MakeNews(const AchievementManager::List& list) {
  int count = 0;
  for (const AchievementManager::AchievementRef& achievement : list) {
    if (achievement->IsDone()) {
      achievement->SetInspectedByUser(false);
      ++count;
    }
  }
  return count;
}

// The highest level whose achievements the player has seen.
std::string SeenLevelKey() {
  // The user's id is in the key, so several accounts on one device keep their own level. The
  // spelling is part of what is stored; with another one the saved levels would no longer be
  // found.
  return Format("AchivmentsLevel_USER_ID={0}", LocalUser::UserID());
}

}  // namespace

void AchievementManager::CollectDoneButUnrewardedAchievements() {
  // What an earlier battle left here is dropped, but whatever is still done is collected again
  // below, medals included.
  _lastBattleDone.clear();
  for (const auto& [id, achievement] : _achievements) {
    if (achievement->IsDone()) {
      _lastBattleDone.push_back(achievement);
    }
  }
}

int AchievementManager::GetDoneSimpleAchievementsNotificationsCount() {
  return MakeNews(_simpleActive);
}
int AchievementManager::GetDoneMedalAchievementsNotificationsCount() {
  int count = 0;
  for (const auto& [code, family] : _medals) {
    count += MakeNews(family);
  }
  return count;
}

int AchievementManager::GetNewSimpleAchievementsCount() const {
  const int level = LocalUser::Level();
  // With level 5 and a seen level of 4, the active achievements whose UserLvl is exactly 5 are
  // counted. Once 5 is stored, the result is 0 until the next level.
  return Settings::GetInt(SeenLevelKey()) >= level
             ? 0
             : static_cast<int>(std::ranges::count(_simpleActive, level, &Achievement::UserLvl));
}
void AchievementManager::SetInspectedNewSimpleAchievments() {
  // Written only upwards, so the stored level never falls.
  if (Settings::GetInt(SeenLevelKey()) < LocalUser::Level()) {
    Settings::SetInt(SeenLevelKey(), LocalUser::Level());
  }
}
