/*
 * Builds the queue of loading steps and defines many of them. Small classes differ in where their
 * data comes from: what is already in memory, a list from DataCacheManager or an answer of the web
 * server. They pass it to a free function or lambda, which fills the singletons that the game
 * reads later. Other steps wait for a callback of some service. Lambdas that wait for an answer
 * hold only a weak pointer to their step, so a late answer can't complete a step that was dropped
 * with its queue.
 */
#include "boot/loading/LoadManagers.h"

#include "boot/loading/AuthLoadManager.h"
#include "boot/loading/CheckInternetLoadManager.h"
#include "boot/loading/UserCheckRegionLoadManager.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Map.h"
#include "data/config/Configuration.h"
#include "data/json/Bank.h"
#include "data/json/Inventory.h"
#include "economy/AbilityManager.h"
#include "economy/AssemblageManager.h"
#include "economy/BankManager.h"
#include "economy/ShopManager.h"
#include "engine/core/Time.h"
#include "engine/json/Json.h"
#include "engine/scenes/Scenes.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/PoolWrapper.h"
#include "foundation/Utils.h"
#include "network/realtime/ServerConfigManager.h"
#include "network/web/Ajax.h"
#include "network/web/DataCacheManager.h"
#include "network/web/WebUrls.h"
#include "platform/FirebaseAppWrapper.h"
#include "platform/NetworkTypeChecker.h"
#include "platform/notifications/PushNotificationsWrapper.h"
#include "profile/BaseData.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "progression/AchievementManager.h"
#include "progression/DailyBestUser.h"
#include "progression/DailyQuestsManager.h"
#include "progression/GameEventsManager.h"
#include "progression/LeaderboardsHelper.h"
#include "progression/LeagueManager.h"
#include "progression/SeasonsManager.h"
#include "progression/StatisticManager.h"
#include "social/clans/Clan.h"
#include "social/clans/ClansAjaxManager.h"

namespace Vexil::FirstLoading::LoadManager {

namespace {

using engine::Json;
using Text = const std::string&;

// ---- steps that hand something over

// What earlier steps have brought.
class PlainLoadManager : public BaseLoadManager {
 public:
  PlainLoadManager(LoadManagerType type, void (*work)()) : BaseLoadManager(type), _work(work) {}

 protected:
  // The work runs within Load itself, as there is no answer to wait for. MainLoadManager is ready
  // for a step that is over before its Load returns.
  void OnLoad() override { Finish(_work); }

 private:
  void (*const _work)();
};

// A list of the catalogue.
class ListLoadManager : public BaseLoadManager {
 public:
  ListLoadManager(LoadManagerType type, CacheType list, void (*work)(Text))
      : BaseLoadManager(type), _list(list), _work(work) {}

 protected:
  void OnLoad() override {
    // The callback tells the cache by its return value how the text fared: true when the step is
    // gone by now, since nobody has tried the text, otherwise whatever Finish returns.
    DataCacheManager::Instance().Get(_list, [weak = weak_from_this()](Text text) {
      const auto self = std::static_pointer_cast<ListLoadManager>(weak.lock());
      return self == nullptr || self->Finish([&] { self->_work(text); });
    });
  }

 private:
  const CacheType _list;
  void (*const _work)(Text);
};

// The web server's answer about the player.
class AnswerLoadManager : public BaseLoadManager {
 public:
  AnswerLoadManager(LoadManagerType type, std::string (*url)(), void (*work)(Text))
      : BaseLoadManager(type), _url(url), _work(work) {}

 protected:
  void OnLoad() override {
    // The address is a function and is called here, not when the queue is made. At that time the
    // region step hasn't yet called WebUrls::ChangeRegion.
    const AjaxRequestPtr request = Ajax::GetRequest(_url());
    request->OnComplete.Add(this, &AnswerLoadManager::OnAnswer);
    request->OnFail.Add(this, &AnswerLoadManager::OnNoAnswer);
    Ajax::Request(request);
  }

 private:
  void OnAnswer(Text text, AjaxRequest&) {
    Finish([&] { _work(text); });
  }
  // No answer at all leads to AgainLoad, while an answer that can't be used makes the work throw
  // inside Finish.
  void OnNoAnswer(Text, AjaxRequest&) { AgainLoad(); }

  std::string (*const _url)();
  void (*const _work)(Text);
};

// His record. What the last run knew of his quests outlives a restart, and a session that has ended could no longer
// take their reward.
class LocalUserLoadManager : public AnswerLoadManager {
 public:
  LocalUserLoadManager()
      : AnswerLoadManager(LoadManagerType::LocalUser, WebUrls::USER_INFO_EXTENDED_URL,
                          [](Text text) { ::LocalUser::Init(text); }) {}

 protected:
  // The past day's reward is settled before the record is asked for. While that day is still open
  // the step reports an error and comes through here again, until the attempts or the time run
  // out; then the record is requested regardless.
  void OnLoad() override {
    // Set by the first attempt and kept by the later ones, so that PATIENCE covers all attempts
    // together and doesn't start again with each.
    _begunAt = _begunAt.value_or(engine::Time::RealNow());
    using Quests::DailyQuestsManager;
    DailyQuestsManager::Instance().TakeRewardOfPastDay([weak = weak_from_this()](DailyQuestsManager::PastDay day) {
      if (const auto self = std::static_pointer_cast<LocalUserLoadManager>(weak.lock())) {
        // A server that answers all but this must not keep him from the game.
        const bool isLastAttempt =
            self->Attempt() + 1 == MAX_ERRORS || engine::Time::RealNow() - *self->_begunAt > PATIENCE;
        // With a first attempt at 20 s, an answer of Open at 50 s is an error, as only 30 s have
        // passed. At 81 s it is 61 s, more than PATIENCE, and the record is requested although the
        // day is open. The same happens earlier if Attempt() + 1 has reached MAX_ERRORS.
        day != DailyQuestsManager::PastDay::Open || isLastAttempt ? self->AnswerLoadManager::OnLoad()
                                                                  : self->Error("The past day's reward isn't answered");
      }
    });
  }

 private:
  static constexpr float PATIENCE = 60;  // seconds, when a request may take three times as long to fail

  std::optional<float> _begunAt;
};

// ---- what they hand over

void ReadRewards(GameLogic::JSON::JSON_NewLvlReward& level) {
  if (level.i.empty()) {
    return;
  }
  // The exception ends here, so one level with unreadable rewards is reported while the other
  // levels and the lists after them are still taken.
  try {
    level.rewardsData = Json::Read<GameLogic::JSON::JSON_NewLvlEventRewardsData>(Utils::WrapJsonArray(level.i));
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[BaseJsonLoadManager.OnBaseLists(...)] Exception! Msg={0}, itemsJson={1}, StackTrace={2}", error.Message(),
        level.i, error.StackTrace());
  }
}

void UseBaseLists(Text text) {
  auto lists = Json::Read<GameLogic::JSON::JSON_ShopBase>(text);
  // Checked before anything is handed over, so a refused answer leaves all managers as they were.
  if (!lists || !lists->result) {
    throw engine::InvalidOperation("[BaseJsonLoadManager] OnBaseLists response is null or false");
  }
  // Achievements, abilities, quests and maps are initialised even when their list is missing, then
  // with an empty one. The other lists are passed on only if they came, and otherwise their owners
  // aren't called.
  AchievementManager::Instance().InitBaseList(
      lists->ach.value_or(std::vector<GameLogic::JSON::JSON_AchievementBase>()));
  AbilityManager::Instance().InitBaseList(lists->abil.value_or(std::vector<GameLogic::JSON::JSON_AbilityBase>()));
  Quests::DailyQuestsManager::Instance().InitBaseList(
      lists->dquest.value_or(std::vector<GameLogic::JSON::JSON_QuestBase>()));
  if (lists->fl) {
    FlagList::Instance().Init(*lists->fl);
  }
  if (lists->cd) {
    CardList::Instance().Init(*lists->cd);
  }
  if (lists->md) {
    MedalsList::Instance().Init(*lists->md);
  }
  if (lists->sea) {
    Seasons::SeasonsManager::Instance().Init(*lists->sea);
  }
  auto maps = lists->maps.value_or(std::vector<GameLogic::JSON::JSON_MapBase>());
  for (GameLogic::JSON::JSON_MapBase& map : maps) {
    // Both sides must agree: a map stays enabled if the server enables it and this build has a
    // scene of that name. One that the server has switched off is never switched on here.
    map.ena = map.ena && engine::Scenes::Exists(map.n);  // newer clients may have more
  }
  MapList::Instance().InitBaseList(maps);
  // From here on the server's settings count.
  if (lists->cnf) {
    Configuration::Update(*lists->cnf);
  }
  if (lists->nlvlr) {
    // ReadRewards writes into the elements of this list, so it has to run before Init receives
    // them.
    std::ranges::for_each(*lists->nlvlr, ReadRewards);
    GameEventsManager::Instance().NewLevelRewards().Init(*lists->nlvlr);
  }
  if (lists->ls) {
    LeagueManager::Instance().Init(*lists->ls);
  } else {
    // Missing leagues are reported but don't fail the step, since the other lists are already in
    // use by now.
    ExceptionAnalytic::Instance().AddException("[BaseJsonLoadManager.OnBaseLists(...)] Leagues data is null");
  }
}

void UseBaseData(Text text) {
  const auto data = Json::Read<GameLogic::JSON::JSON_BaseData>(text);
  // A null answer and a refused one throw with different texts, which tells them apart in the
  // reports. In both cases BaseData isn't touched.
  if (!data) {
    throw engine::InvalidOperation("[BaseDataJsonLoadManager] OnLoadItems result is null");
  }
  if (!data->result) {
    throw engine::InvalidOperation("[BaseDataJsonLoadManager] OnLoadItems result is false");
  }
  BaseData::Instance().Init(*data);
}

void UseInventory(Text text) {
  // An answer that reads as null is no error here, unlike in UseBaseData; the inventory then
  // starts from a default JSON_Inventory.
  Inventory::Instance().Init(
      Json::Read<GameLogic::JSON::JSON_Inventory>(text).value_or(GameLogic::JSON::JSON_Inventory()));
}

void UseBank(Text text) {
  // The packs already bought come from BaseData, so this step must stand behind the BaseData step
  // in the queue. As with the inventory, a null answer becomes an empty default.
  BankManager::Instance().Init(
      Json::Read<GameLogic::JSON::JSON_BankItems>(text).value_or(GameLogic::JSON::JSON_BankItems()),
      BaseData::Instance().BoughtBankPacksIDs());
}

void MergeAchievements() {
  // Two earlier steps meet here: the base list came with UseBaseLists, the player's progress with
  // UseBaseData. If either ran later, the merge would lack one of its sides.
  AchievementManager::Instance().Init();
  AchievementManager::Instance().MergeUsersAchievementProgressesIntoBaseList(BaseData::Instance().UserAchievements());
}

// Runs as the last step, when the lists, the player's data and the pool have been through their
// own steps.
void StartRemainingServices() {
  StatisticManager::Instance().Init();
  LeaderboardsHelper::Init();
  DurationManager::Instance().Init();
  Ratings::DailyBestUser::Instance().Init();
}

// ---- steps that wait for something else

// Whether the realtime servers are reached over IPv4 or over IPv6.
class NetworkTypeCheckerLoadManager : public BaseLoadManager {
 public:
  NetworkTypeCheckerLoadManager() : BaseLoadManager(LoadManagerType::NetworkTypeChecker) {}

 protected:
  void OnLoad() override {
    const auto server = Network::Config::ServerConfigManager::Instance().GetAnyServer();
    // Without a server there is nothing to probe. The step completes and leaves the checker alone,
    // so that the queue doesn't stand still.
    if (server == nullptr) {
      Complete();
      return;
    }
    auto& checker = NetworkTypeChecker::Checker::Instance();
    // The callback is handed over before Try, so a result can't come while nobody listens. It
    // ignores its argument: the step waits for the end of the check, whatever the outcome.
    checker.Init(server->HostV4(), server->HostV6(), std::to_string(server->UdpPort()), "PING",
                 [weak = weak_from_this()](auto) {
                   if (const auto self = std::static_pointer_cast<NetworkTypeCheckerLoadManager>(weak.lock())) {
                     self->Complete();
                   }
                 });
    checker.Try();
  }
};

// Analytics and push messages. The game goes on without them.
class FirebaseLoadManager : public BaseLoadManager {
 public:
  FirebaseLoadManager() : BaseLoadManager(LoadManagerType::Firebase) {}

 protected:
  void OnLoad() override {
    try {
      FirebaseAppWrapper::Instance().Init([weak = weak_from_this()](bool success) {
        if (const auto self = std::static_pointer_cast<FirebaseLoadManager>(weak.lock())) {
          // A failed start only turns these analytics off; push messages are set up and the step
          // completes all the same.
          Configuration::SetEnableFirebaseAnalytic(success);
          PushNotificationsWrapper::Instance().Init();
          self->Complete();
        }
      });
    } catch (const engine::Error& error) {
      engine::Log::Error(Format("EXCEPTION! [FirebaseLoadManager.Load]\nMessage:\n{0},\nStackTrace:\n{1}",
                                error.Message(), error.StackTrace()));
      ExceptionAnalytic::Instance().AddException("[FirebaseLoadManager.Load] Msg={0}", error.Message());
      // An Init that has thrown may never call back. Without this call the queue would wait until
      // the waiter restarts the game.
      Complete();
    }
  }
};

// Who the others in the player's clan are. Without an answer the game goes on, and finds the clan later.
class ClanLoadManager : public BaseLoadManager {
 public:
  ClanLoadManager() : BaseLoadManager(LoadManagerType::Clan) {}

 protected:
  void OnLoad() override {
    // A player without a clan takes the same way as one whose clan didn't answer: UseClan with
    // null, which ends in RemoveClan.
    if (LocalUser::Clan() == nullptr) {
      UseClan(nullptr);
      return;
    }
    const int clanID = LocalUser::Clan()->ClanID();
    ClansAjaxManager::Instance().GetClanInfo(clanID, [clanID, weak = weak_from_this()](const ClanRef& clan) {
      // This stands before the look at self, so the later search is arranged even when the step
      // has been dropped. The number comes from the capture, because LocalUser may have no clan
      // any more when the answer arrives.
      if (clan == nullptr) {
        ClansAjaxManager::EnterLater(clanID);
      }
      if (const auto self = std::static_pointer_cast<ClanLoadManager>(weak.lock())) {
        self->UseClan(clan);
      }
    });
  }

 private:
  using ClanRef = std::shared_ptr<ClansLogic::ClanExtended>;

  void UseClan(const ClanRef& clan) {
    Finish([&clan] { clan == nullptr ? LocalUser::RemoveClan(false) : LocalUser::SetClan(clan, false); });
  }
};

// The soldiers that battles take from the pool.
class PoolLoadManager : public BaseLoadManager {
 public:
  PoolLoadManager() : BaseLoadManager(LoadManagerType::Pool) {}

 protected:
  void OnLoad() override {
    PoolWrapper::Instance().Init();
    ResourceGroup& characters = *PoolWrapper::Instance()[GroupKey::Characters];
    // Taking the listener off first keeps a repeated load of this step from being told twice and
    // completing twice. It must be back on before InitializeContent, or a group that is ready at
    // once would finish unheard.
    characters.OnLoadAll.Remove(this, &PoolLoadManager::OnLoadPoolCharacters);
    characters.OnLoadAll.Add(this, &PoolLoadManager::OnLoadPoolCharacters);
    characters.InitializeContent();
  }

 private:
  void OnLoadPoolCharacters() {
    // The pool outlives this step, so the listener is taken off before a later load of the group
    // could reach it again.
    PoolWrapper::Instance()[GroupKey::Characters]->OnLoadAll.Remove(this, &PoolLoadManager::OnLoadPoolCharacters);
    Complete();
  }
};

}  // namespace

// Makes new steps at each call, so a run that starts over inherits no attempts or start times. The
// order carries the dependencies: the region before the requests, LocalUser before Clan, BaseJson
// and BaseData before Achievement, BaseData before Bank and Ability. A step that is moved must
// stay behind those whose data it reads. Inside, the enumerators hide classes of the same name,
// which is why the class is written ::BaseData.
std::deque<std::shared_ptr<BaseLoadManager>> MakeLoadManagers() {
  using enum LoadManagerType;
  return {
      std::make_shared<CheckInternetLoadManager>(),
      std::make_shared<UserCheckRegionLoadManager>(),
      std::make_shared<AuthLoadManager>(),
      std::make_shared<NetworkTypeCheckerLoadManager>(),
      std::make_shared<ListLoadManager>(BaseJson, CacheType::Base, UseBaseLists),
      std::make_shared<FirebaseLoadManager>(),
      std::make_shared<ListLoadManager>(Assemblage, CacheType::Assemblage,
                                        [](Text text) { AssemblageManager::Instance().Init(text); }),
      std::make_shared<LocalUserLoadManager>(),
      std::make_shared<ListLoadManager>(Shop, CacheType::Shop, [](Text text) { ShopManager::Instance().Init(text); }),
      std::make_shared<AnswerLoadManager>(LoadManagerType::BaseData, WebUrls::BASE_DATA_URL, UseBaseData),
      std::make_shared<ListLoadManager>(Bank, CacheType::Bank, UseBank),
      std::make_shared<AnswerLoadManager>(LoadManagerType::Inventory, WebUrls::USER_INVENTORY, UseInventory),
      std::make_shared<ClanLoadManager>(),
      std::make_shared<PlainLoadManager>(Achievement, MergeAchievements),
      std::make_shared<PlainLoadManager>(Ability,
                                         [] { AbilityManager::Instance().Init(::BaseData::Instance().Abilities()); }),
      std::make_shared<PoolLoadManager>(),
      std::make_shared<PlainLoadManager>(EndData, StartRemainingServices),
  };
}

}  // namespace Vexil::FirstLoading::LoadManager
