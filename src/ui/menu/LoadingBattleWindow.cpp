/*
 * Shows one view of the search for a battle at a time and keeps a loading percentage beside it.
 * Calls from outside go through ChangeViewState, which stops a running timed sequence and hands
 * over to ShowView, while the sequence itself calls ShowView directly. Both work on _currentView,
 * which also decides whether the search clock runs. The percentage moves with the start of the
 * window and with two connection events, and SetMilestone adds a digit taken from _roomMode, so
 * Init has to come before OnStarted. OnEnabled and OnDisabled add and remove the same two event
 * handlers.
 */
#include "ui/menu/LoadingBattleWindow.h"

#include "data/catalogue/Cards.h"
#include "data/catalogue/Map.h"
#include "data/config/Configuration.h"
#include "economy/AbilityManager.h"
#include "economy/BankManager.h"
#include "economy/ShopManager.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/UI.h"
#include "foundation/PoolWrapper.h"
#include "foundation/Utils.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/LocalUser.h"
#include "progression/AchievementManager.h"
#include "ui/framework/TipsManager.h"
#include "ui/framework/widgets/UISounds.h"

using Vexil::Analytic::Analytic;

namespace GameUI {

REGISTER(LoadingBattleWindow)

namespace {

// How long each view of the sequence stays.
constexpr float VIEW_SECONDS = 2;

// The scene may lack any of its widgets.
void Show(const engine::Ref<engine::Object>& object, bool shown) {
  if (object) {
    object->SetActive(shown);
  }
}
void Write(const engine::Ref<engine::Label>& label, const std::string& text) {
  if (label) {
    label->SetText(text);
  }
}
// Takes a localisation term, where the overload above takes finished text.
void Write(const engine::Ref<engine::LocalisedLabel>& label, const std::string& term) {
  if (label) {
    label->SetTerm(term);
  }
}
void Write(const engine::Ref<engine::LocalisedParams>& text, const std::string& name, const std::string& value) {
  if (text) {
    text->Set(name, value);
  }
}

// A handler may take itself away.
void Call(LoadingBattleWindow::Handler handler) {
  // The parameter is a copy, so the function stays alive while it runs even if it replaces or
  // clears the member it came from.
  if (handler) {
    handler();
  }
}

// About a third of the longest search.
int EstimateSearchingSeconds() {
  const int iterations = Configuration::FindRoomIterationCount();
  const int pause = Configuration::FindRoomIterationTimeout();
  const int attempts = Configuration::RefreshBattleServerAttemptsCount();
  const float timeout = Configuration::TimoutSecForGetBattleServerInfoResponse();
  const float delay = Configuration::DelaySecBeforeBattleServerInfoStartedToUpdate();
  // One full refresh of the server list: every attempt costs its timeout and the delay before it.
  const float refresh = (timeout + delay) * static_cast<float>(attempts);
  // One refresh comes first, then one more and a pause for each iteration. With 2 attempts, a
  // timeout of 4, a delay of 1, 3 iterations and a pause of 2, refresh is 10 and longest is 10 +
  // 30 + 6 = 46.
  const float longest = refresh + refresh * static_cast<float>(iterations) + static_cast<float>(iterations * pause);
  engine::Log::Info(Format(
      "Room searching config:\nMaxSearchingTimeSec={0},\nFindRoomIterationCount={1}, FindRoomIterationTimeout={2},\n"
      "RefreshBattleServerAttemptsCount={3}, TimoutSecForGetBattleServerInfoResponse={4}, "
      "DelaySecBeforeBattleServerInfoStartedToUpdate={5}",
      longest, iterations, pause, attempts, timeout, delay));
  // For a longest search of 46 this gives floor(15.18) = 15, which a random shift then moves by a
  // few seconds, so two searches with the same configuration can show different estimates.
  return engine::ToInt(std::floor(0.33f * longest)) + engine::Random::Range(-5, 6);
}

}  // namespace

// ---- views

void LoadingBattleWindow::SearchingView::Restart() {
  // The region is shown to admins and testers; for other players the container is hidden and the
  // label isn't written.
  const bool knowsRegions = LocalUser::Permission().Admin || LocalUser::Permission().Tester;
  Show(_regionContainer, knowsRegions);
  if (knowsRegions) {
    Write(_regionLabel, engine::Localisation::Translate("Gui/region_" + WebUrls::CurrentRegion()));
  }
  // A new search counts from zero again; CountTime rewrites the label in the next frame that has
  // this view as the current one.
  _currentTimer = 0;
  Write(_averageSearchingTimeParams, "time", std::to_string(EstimateSearchingSeconds()));
}

void LoadingBattleWindow::SearchingView::CountTime() {
  _currentTimer += engine::Time::Frame();
  const int seconds = engine::ToInt(_currentTimer);
  // Minutes wrap at the hour: 75 seconds show as 01:15, and 3725 seconds as 02:05.
  Write(_searchingCurrentTimeLabel, Format("{0:00}:{1:00}", seconds / 60 % 60, seconds % 60));
}

void LoadingBattleWindow::MapLoadingView::Fill(const std::string& mapNameLocTerm,
                                               const std::string& gameModeLocTerm) const {
  // Both tips are drawn from the same category by separate calls, and anew on each Fill.
  Write(_tipLoc, TipsManager::GetTip(TipsManager::Category::LoadingScreen));
  Write(_tipLoc_2, TipsManager::GetTip(TipsManager::Category::LoadingScreen));
  Write(_mapNameLocLabel, mapNameLocTerm);
  Write(_mapModeLocLabel, gameModeLocTerm);
}

void LoadingBattleWindow::BestPlayerItem::Fill(const Ratings::BestUser* user) const {
  // Without a user the whole item is hidden, and the old contents of its widgets stay behind the
  // hidden panel.
  Show(_panel, user != nullptr);
  if (user == nullptr) {
    return;
  }
  const auto& cards = CardList::Instance().Cards();
  // The user carries only the id of his card, so its picture is looked up in the catalogue. An id
  // that isn't found leaves the texture as it was.
  if (const auto card = std::ranges::find(cards, user->CardId, &Card::ItemID); card != cards.end() && _userCard) {
    _userCard->SetTexture((*card)->Ico());
  }
  // Players' names may hold characters that the label would read as markup.
  Write(_name, engine::UI::EscapeMarkup(user->Name));
  // The brackets are added before the escaping, so that they too are shown as text: the tag ABC
  // becomes [ABC] on the screen.
  Write(_clanTag, user->ClanTag.empty() ? "" : engine::UI::EscapeMarkup(Format("[{0}]", user->ClanTag)));
  using enum Ratings::BestUserType;
  const std::pair<Ratings::BestUserType, int> counts[] = {
      {Killer, user->Kills}, {Headshoter, user->Headshot}, {Dominator, user->Domination}, {Assistant, user->Assist}};
  // The item's own _type picks the one counter to show. A type that isn't in the table leaves the
  // count label untouched.
  for (const auto& [type, count] : counts) {
    if (type == _type) {
      Write(_count, std::to_string(count));
    }
  }
}

void LoadingBattleWindow::BestPlayersView::Fill() const {
  const Ratings::DailyBestUser& best = Ratings::DailyBestUser::Instance();
  // The items are filled only from loaded ratings; until then the panel that holds them is hidden
  // below, so their unfilled widgets don't show.
  if (best.Loaded()) {
    _bestPlayerKills.Fill(best.Killer().get());
    _bestPlayerHeadshots.Fill(best.Headshoter().get());
    _bestPlayerDominations.Fill(best.Dominator().get());
    _bestPlayerAssistant.Fill(best.Assistant().get());
  }
  Show(_panel, best.Loaded());
}

// ---- what the connector says

void LoadingBattleWindow::Init(RoomConnectionMode roomMode, Handler onCancelSearchingBtnClickedHandler,
                               Handler onCancelWaitingPlayersBtnClickedHandler) {
  // Both cancel buttons start out visible; the connector can hide either of them later.
  SetSearchingForRoomCancelBtnState(true);
  SetWaitingPlayersCancelBtnState(true);
  _bestPlayersView.Fill();
  // SetMilestone reads this. If it were set after OnStarted, the first percentages would carry the
  // digit of the default mode.
  _roomMode = roomMode;
  _onCancelSearchingBtnClickedHandler = std::move(onCancelSearchingBtnClickedHandler);
  _onCancelWaitingPlayersBtnClickedHandler = std::move(onCancelWaitingPlayersBtnClickedHandler);
}

void LoadingBattleWindow::SetSearchingForRoomCancelBtnState(bool active) {
  Show(_searchingView._cancelBtnGO, active);
}

void LoadingBattleWindow::SetWaitingPlayersCancelBtnState(bool active) {
  Show(_waitingPlayersView._cancelBtnGO, active);
}

void LoadingBattleWindow::FillMapInfo(const Map* map, GameModeType mode) {
  const std::string mapTerm = map != nullptr ? map->NameLocTerm() : "";
  const std::string modeTerm = GameModeTypeUtils::GameModeLocaliaztionTerm(mode);
  // Both views get the same terms, so the names are in place whichever of them comes next. Each
  // call draws its own tips.
  _waitingPlayersView.Fill(mapTerm, modeTerm);
  _mapLoadingView.Fill(mapTerm, modeTerm);
}

void LoadingBattleWindow::OnSearchingForRoom() {
  // The view is switched before the restart, and from then on OnFrame advances its clock.
  ChangeViewState(_searchingView);
  _searchingView.Restart();
}

void LoadingBattleWindow::OnBattleFound() {
  ChangeViewState(_battleFoundView);
}

void LoadingBattleWindow::OnWaitingForPlayers() {
  ChangeViewState(_waitingPlayersView);
}

void LoadingBattleWindow::OnBattleMapLoading() {
  UISounds::PlaySoundByEvent(UISounds::SoundType::RoomFound);
  // The pools are filled while the map is still to be loaded, before the view changes. A group
  // that the wrapper doesn't have is passed over.
  for (const GroupKey key : {GroupKey::WeaponEffects, GroupKey::MapItems}) {
    if (ResourceGroup* group = PoolWrapper::Instance()[key]) {
      group->InitializeContent();
    }
  }
  ChangeViewState(_mapLoadingView);
}

void LoadingBattleWindow::HideCurrentState() {
  // Without this a waiting sequence would go on and bring its next view back.
  StopRoutine(_sequence);
  // The pointer is cleared along with the panel, so CurrentViewState gives None and a battle-found
  // sequence may start again.
  if (const BaseView* view = std::exchange(_currentView, nullptr)) {
    Show(view->_mainPanel, false);
  }
}

// Ends a sequence that runs.
void LoadingBattleWindow::ChangeViewState(BaseView& view) {
  // The sequence must not come through here, as it would stop itself; it uses ShowView.
  StopRoutine(_sequence);
  ShowView(view);
}

void LoadingBattleWindow::ShowView(BaseView& view) {
  // Showing the current view again doesn't hide it first.
  if (_currentView != nullptr && _currentView != &view) {
    Show(_currentView->_mainPanel, false);
  }
  _currentView = &view;
  // The quests go with the searching view alone.
  Show(_questsPanel, &view == &_searchingView);
  Show(view._mainPanel, true);
}

void LoadingBattleWindow::OnBattleFoundSequence() {
  // Both views of the sequence count as being in it, so a second call while it runs starts no
  // second routine. It also does nothing when OnBattleFound or OnWaitingForPlayers has put one of
  // these views up.
  if (_currentView != &_battleFoundView && _currentView != &_waitingPlayersView) {
    // A finished earlier sequence must not count for this one.
    _isReadyToLoadBattleScene = false;
    _sequence = StartRoutine(PlayBattleFoundSequence());
  }
}

engine::Routine LoadingBattleWindow::PlayBattleFoundSequence() {
  ShowView(_battleFoundView);
  co_await engine::Seconds(VIEW_SECONDS);
  ShowView(_waitingPlayersView);
  co_await engine::Seconds(VIEW_SECONDS);
  // Only the panel may go away here. The view stays the current one, so CurrentViewState still
  // gives its type.
  Show(_waitingPlayersView._mainPanel, !_waitingPlayersView._autoHideByTimer);
  // Set before the handler is called, so that a handler that asks IsReadyToLoadBattleScene gets
  // true.
  _isReadyToLoadBattleScene = true;
  Call(_onUIFakeActionsWillBeDoneHandler);
}

// ---- progress

void LoadingBattleWindow::SetProgress(float value) {
  _progress = value;
  // The fraction becomes a whole percentage: 0.53 is written as 53%. Both views are written, so
  // neither shows an old value when it appears.
  const std::string percent = Format("{0:0}%", value * 100);
  Write(_waitingPlayersView._percentLoading, percent);
  Write(_mapLoadingView._percentLoading, percent);
}

// The last digit of the percentage tells support by which way the player came.
void LoadingBattleWindow::SetMilestone(float progress) {
  using enum RoomConnectionMode;
  const int digit = _roomMode == Create   ? 1
                    : _roomMode == Fast   ? 2
                    : _roomMode == Friend ? 3
                    : _roomMode == Join   ? 4
                                          : 0;
  // A milestone of 0.5 in Friend mode gives 0.5 + 0.03, shown as 53%. Milestones are whole tens of
  // a percent, which keeps the last digit free for the mode.
  SetProgress(progress + 0.01f * static_cast<float>(digit));
}

// ---- its life

void LoadingBattleWindow::OnCancelSearchBtnClicked() {
  Call(_onCancelSearchingBtnClickedHandler);
}

void LoadingBattleWindow::OnCancelWaitingPlayersBtnClicked() {
  Call(_onCancelWaitingPlayersBtnClickedHandler);
}

void LoadingBattleWindow::OnEnabled() {
  // The controller may not exist; then the two milestones that depend on its events don't come.
  if (const auto connection = BattleServerConnectionController::Instance()) {
    connection->OnJoinedToLobbyEvent.Add(this, &LoadingBattleWindow::OnJoinedToLobby);
    connection->OnJoinedToRoomEvent.Add(this, &LoadingBattleWindow::OnJoinedToRoom);
  }
  if (_mainBackgroundTex) {
    Vexil::Utils::StretchMainBackgroundTex(_mainBackgroundTex);
  }
  // The first frame is seen for as long as the start takes.
  Write(_versionTextParamManager, "version", engine::App::Version());
  Write(_serverTextParamManager, "name", "searching...");
}

void LoadingBattleWindow::OnStarted() {
  Analytic::AddFirstEntranceEvent(Analytic::FirstEntranceStep::LoadingBattle, "");
  SetMilestone(0);
  // The resources of the menu are let go before memory is reclaimed; the other way round, they
  // would still be held when ReclaimMemory runs.
  AbilityManager::Instance().UnloadResource();
  AchievementManager::Instance().UnloadResource();
  ShopManager::Instance().UnloadResource();
  BankManager::Instance().UnloadResource();
  engine::App::ReclaimMemory();
  Analytic::WeaponStarted();
  Analytic::WearStarted();
  SetMilestone(0.1f);
}

void LoadingBattleWindow::OnFrame() {
  // The clock stands still in the other views.
  if (_currentView == &_searchingView) {
    _searchingView.CountTime();
  }
}

void LoadingBattleWindow::OnDisabled() {
  // Mirrors OnEnabled. A handler left behind would be called on a window that is no longer in use.
  if (const auto connection = BattleServerConnectionController::Instance()) {
    connection->OnJoinedToLobbyEvent.Remove(this, &LoadingBattleWindow::OnJoinedToLobby);
    connection->OnJoinedToRoomEvent.Remove(this, &LoadingBattleWindow::OnJoinedToRoom);
  }
  // The music and the map list are left alone when the whole application is closing.
  if (!engine::App::IsQuitting()) {
    UISounds::StopMusic();
    MapList::Instance().UnloadResource();
  }
}

}  // namespace GameUI
