/*
 * Declares the window's views, its state and the calls that move it from one to the next. The
 * views are plain structs built on BaseView and held by value, and _currentView points at the one
 * in use. What comes from the scene is named in the FIELDS lists; the clock, the progress, the
 * handlers and the running sequence are not, and start from their defaults. The connector gives
 * its handlers through Init and SetOnUIFakeActionsWillBeDoneHandler, and can ask for the state
 * through CurrentViewState, Progress and IsReadyToLoadBattleScene.
 */
#pragma once

#include <functional>
#include <string>

#include "data/config/GameModeType.h"
#include "data/config/RoomConnectionMode.h"
#include "engine/core/Component.h"
#include "network/realtime/battle/Codes.h"
#include "progression/DailyBestUser.h"

class Map;
namespace engine {
class Label;
class LocalisedLabel;
class LocalisedParams;
class TextureWidget;
}  // namespace engine

namespace GameUI {

// The matchmaking screen. A connector leads it through its views: searching, battle found, waiting for players, and
// loading the map.
class LoadingBattleWindow : public engine::Component {
 public:
  using Handler = std::function<void()>;
  // None is the answer when no view is current, and also the default type of a view that has been
  // given none.
  NAMED_ENUM_IN_CLASS(ViewState, None, Searching, BattleFound, WaitingPlayers, MapLoading)

  // Before its first frame.
  void Init(RoomConnectionMode roomMode, Handler onCancelSearchingBtnClickedHandler,
            Handler onCancelWaitingPlayersBtnClickedHandler);
  // Each of the two cancel buttons belongs to its own view, and its state is kept when that view
  // is hidden and shown again.
  void SetSearchingForRoomCancelBtnState(bool active);
  void SetWaitingPlayersCancelBtnState(bool active);
  // With two new tips. A map that is none has no name.
  void FillMapInfo(const Map* map, GameModeType mode);

  // These four calls switch at once and end a timed sequence that runs, unlike
  // OnBattleFoundSequence.
  void OnSearchingForRoom();
  void OnBattleFound();
  void OnWaitingForPlayers();
  void OnBattleMapLoading();
  // Leaves no view current and also ends a running sequence, whose handler is then not called.
  void HideCurrentState();
  // Gives the type stored in the view, not one worked out from which member it is.
  ViewState CurrentViewState() const { return _currentView != nullptr ? _currentView->_type : ViewState::None; }

  // "Battle found" and then "waiting for players", each for its time. Nothing happens while one of them shows.
  void OnBattleFoundSequence();
  // The same sequence under a second name: it also begins with "battle found".
  void OnWaitingForPlayersSequence() { OnBattleFoundSequence(); }
  // That sequence is over.
  bool IsReadyToLoadBattleScene() const { return _isReadyToLoadBattleScene; }
  // Called at the end of the sequence. It replaces the handler set before, and an empty one means
  // that nobody is told.
  void SetOnUIFakeActionsWillBeDoneHandler(Handler handler) { _onUIFakeActionsWillBeDoneHandler = std::move(handler); }

  // From 0 to 1.
  float Progress() const { return _progress; }
  // Stores the value as it comes, without limiting it, and writes it to both views that show a
  // percentage.
  void SetProgress(float value);

  void OnCancelSearchBtnClicked();
  void OnCancelWaitingPlayersBtnClicked();

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  using ReturnCode = Vexil::Network::Nexar::Battle::ReturnCode;

  // What all views have in common. ShowView and HideCurrentState work on this part alone, so a new
  // view needs nothing more to be switched.
  struct BaseView {
    ViewState _type = ViewState::None;
    engine::Ref<engine::Object> _mainPanel;
    // Read at the end of the battle-found sequence, and there for the waiting view: true hides its
    // panel after its two seconds.
    bool _autoHideByTimer = false;
    FIELDS(_type, _mainPanel, _autoHideByTimer)
  };

  struct SearchingView : BaseView {
    void Restart();
    void CountTime();

    engine::Ref<engine::Object> _cancelBtnGO;
    engine::Ref<engine::LocalisedParams> _averageSearchingTimeParams;
    engine::Ref<engine::Label> _searchingCurrentTimeLabel;
    engine::Ref<engine::Object> _regionContainer;
    engine::Ref<engine::Label> _regionLabel;
    // Seconds since Restart, summed up frame by frame while this view is the current one.
    float _currentTimer = 0;
    FIELDS_WITH(BaseView, _cancelBtnGO, _averageSearchingTimeParams, _searchingCurrentTimeLabel, _regionContainer,
                _regionLabel)
  };

  struct MapLoadingView : BaseView {
    void Fill(const std::string& mapNameLocTerm, const std::string& gameModeLocTerm) const;

    engine::Ref<engine::LocalisedLabel> _mapNameLocLabel;
    engine::Ref<engine::LocalisedLabel> _mapModeLocLabel;
    engine::Ref<engine::Label> _percentLoading;
    engine::Ref<engine::LocalisedLabel> _tipLoc;
    engine::Ref<engine::LocalisedLabel> _tipLoc_2;
    FIELDS_WITH(BaseView, _mapNameLocLabel, _mapModeLocLabel, _percentLoading, _tipLoc, _tipLoc_2)
  };

  // Built on the map loading view, so that Fill and the percentage work the same way in both; it
  // adds just the button.
  struct WaitingPlayersView : MapLoadingView {
    engine::Ref<engine::Object> _cancelBtnGO;
    FIELDS_WITH(MapLoadingView, _cancelBtnGO)
  };

  // One of the best players of the day, with his card, name, clan and one count.
  struct BestPlayerItem {
    void Fill(const Ratings::BestUser* user) const;

    engine::Ref<engine::Object> _panel;
    engine::Ref<engine::TextureWidget> _userCard;
    engine::Ref<engine::Label> _name;
    engine::Ref<engine::Label> _clanTag;
    engine::Ref<engine::Label> _count;
    // Chooses which of the user's counts is shown. With None no count is written.
    Ratings::BestUserType _type = Ratings::BestUserType::None;
    FIELDS(_panel, _userCard, _name, _clanTag, _count, _type)
  };

  // The four items share one panel, which is shown once the ratings are loaded.
  struct BestPlayersView {
    void Fill() const;

    engine::Ref<engine::Object> _panel;
    BestPlayerItem _bestPlayerKills;
    BestPlayerItem _bestPlayerHeadshots;
    BestPlayerItem _bestPlayerDominations;
    BestPlayerItem _bestPlayerAssistant;
    FIELDS(_panel, _bestPlayerKills, _bestPlayerHeadshots, _bestPlayerDominations, _bestPlayerAssistant)
  };

  void ChangeViewState(BaseView& view);
  void ShowView(BaseView& view);
  engine::Routine PlayBattleFoundSequence();
  void SetMilestone(float progress);
  // Adds the mode's digit: 0.5 becomes 54% for a player in Join mode.
  void OnJoinedToLobby(ReturnCode) { SetMilestone(0.5f); }
  void OnJoinedToRoom(ReturnCode, const std::string&) { SetMilestone(0.9f); }

  SearchingView _searchingView;
  BaseView _battleFoundView;
  WaitingPlayersView _waitingPlayersView;
  MapLoadingView _mapLoadingView;
  BestPlayersView _bestPlayersView;
  engine::Ref<engine::LocalisedParams> _versionTextParamManager;
  engine::Ref<engine::LocalisedParams> _serverTextParamManager;
  engine::Ref<engine::TextureWidget> _mainBackgroundTex;
  engine::Ref<engine::Object> _questsPanel;

  // Holds the digit of the mode too, so after a milestone of 0.9 in Create mode it is about 0.91.
  float _progress = 0;
  // False from the start of a battle-found sequence until that sequence has run to its end.
  bool _isReadyToLoadBattleScene = false;
  // Until Init says otherwise, milestones end in the digit 2.
  RoomConnectionMode _roomMode = RoomConnectionMode::Fast;
  // It points into this very object and owns nothing. A copied window would point at the views of
  // the first one.
  BaseView* _currentView = nullptr;  // one of its own
  // Kept so that a change of view from outside can stop the waiting routine.
  engine::RoutineHandle _sequence;
  Handler _onCancelSearchingBtnClickedHandler;
  Handler _onCancelWaitingPlayersBtnClickedHandler;
  Handler _onUIFakeActionsWillBeDoneHandler;

  COMPONENT(LoadingBattleWindow, engine::Component)
  FIELDS(_searchingView, _battleFoundView, _waitingPlayersView, _mapLoadingView, _bestPlayersView,
         _versionTextParamManager, _serverTextParamManager, _mainBackgroundTex, _questsPanel)
  METHODS(OnCancelSearchBtnClicked, OnCancelWaitingPlayersBtnClicked)
};

}  // namespace GameUI
