#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/reflect/Enum.h"

namespace ClansLogic {
class ClanMember;
}
namespace engine {
class Label;
class LocalisedLabel;
class LocalisedParams;
class SpriteWidget;
class Widget;
}  // namespace engine

namespace GameUI {

class MainMenuHeadItem;
class WindowBase;

// The bar above the windows: back button, title, the player with level and experience, and the balances. The window
// manager lays it out for each window.
class MainMenuHead : public engine::Component {
 public:
  // What it shows. None hides the whole head, Game stands over a battle; NotInited is the window's own choice.
  NAMED_ENUM_IN_CLASS(ViewState, NotInited = -1, None, Main, MainWithBackBtn, BlackMarket, Chests, Game, Clan,
                      ClanRatings, BattleModes, SquadLobby, Friends, BattleRewards, SeasonsPassesShop, Equipment,
                      FragmentBlueprint)

  // The objects that one layout shows. An object may belong to several.
  struct ViewStateData {
    std::vector<engine::Ref<engine::Object>> _objs;
    MainMenuHead::ViewState _viewState = ViewState::None;
    FIELDS(_objs, _viewState)
  };

  void Fill(ViewState viewState);
  void PrepareView(ViewState viewState);
  void SetVisibility(bool visible);
  // Takes the place of the back button's own action until it is cleared with none.
  void SetBackBtnClickHandler(std::function<void()> handler) { _backBtnClickHandler = std::move(handler); }

  // For windows whose title changes while they are shown.
  void UpdateWindowsTitles();
  void FillWindowsNames(const engine::Ref<WindowBase>& curWin);
  // In the colour of the league that so many trophies reach.
  void UpdateCupsPanelColor(int cups);
  void UpdateClanInfo();
  void UpdateNameLabel();
  void OnUserLevelChanged();
  void OnUserExpChanged();

  // ---- the buttons
  void OnBackBtnClicked();
  void OnMoneyPlusButtonClicked();
  void OnGoldPlusButtonClicked();
  void OnShopButtonClicked();
  void OnBcurPlusButtonClicked();
  void OnSettingsBtnClicked();
  void OnHomeBtnClicked();
  void OnInfoBtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override;
  void OnAfterFrame() override;

 private:
  // Adds or removes the subscriptions that last while the head is shown.
  void Listen(bool on);
  void OnVCurChanged();
  void OnRCurChanged();
  void OnPVPCurChanged();
  void OnBCurChanged();
  void OnTrophiesChanged();
  void OnClanMemberChanged(const std::shared_ptr<ClansLogic::ClanMember>& member);
  template <class T>
  void OpenShop();

  engine::Ref<engine::LocalisedLabel> _currentWinNameLocLabel;
  // These two stand beside the title and follow its width.
  engine::Ref<engine::Widget> _prevWinNameLabelWidget;
  engine::Ref<engine::Widget> _backBtnSpriteWidget;
  engine::Ref<engine::SpriteWidget> _expProgressBar;
  engine::Ref<engine::Label> _levelLabel;
  engine::Ref<engine::Label> _playerNameLabel;
  engine::Ref<MainMenuHeadItem> _goldCountItem;  // soft currency
  engine::Ref<MainMenuHeadItem> _gemsCountItem;  // hard currency
  engine::Ref<MainMenuHeadItem> _keysCountItem;
  engine::Ref<MainMenuHeadItem> _cupsCountItem;
  // Second counters, for the layouts where the others are hidden.
  engine::Ref<MainMenuHeadItem> _goldCountItemOnKeys;  // hard currency
  engine::Ref<MainMenuHeadItem> _bcurItem;
  engine::Ref<MainMenuHeadItem> _onlyBcurItem;
  engine::Ref<MainMenuHeadItem> _keysCountItemOnHead;
  engine::Ref<engine::SpriteWidget> _cupsSprite;
  engine::Ref<engine::Label> _cupsLabel;
  engine::Ref<engine::Label> _clanTropiesLabel;
  engine::Ref<engine::LocalisedParams> _clanOnlineLocLabelParams;
  std::vector<ViewStateData> _viewStatesData;

  std::function<void()> _backBtnClickHandler;
  engine::Ref<WindowBase> _curWin;
  int _askToUpdateAnchorFrame = -1000;
  ViewState _currentState = ViewState::Main;

  COMPONENT(MainMenuHead, engine::Component)
  FIELDS(_currentWinNameLocLabel, _prevWinNameLabelWidget, _backBtnSpriteWidget, _expProgressBar, _levelLabel,
         _playerNameLabel, _goldCountItem, _gemsCountItem, _keysCountItem, _cupsCountItem, _goldCountItemOnKeys,
         _bcurItem, _onlyBcurItem, _keysCountItemOnHead, _cupsSprite, _cupsLabel, _clanTropiesLabel,
         _clanOnlineLocLabelParams, _viewStatesData)
  METHODS(OnBackBtnClicked, OnMoneyPlusButtonClicked, OnGoldPlusButtonClicked, OnShopButtonClicked,
          OnBcurPlusButtonClicked, OnSettingsBtnClicked, OnHomeBtnClicked, OnInfoBtnClicked)
};

}  // namespace GameUI
