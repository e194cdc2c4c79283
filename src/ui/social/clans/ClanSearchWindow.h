/*
 * Declares the window in which a player looks for a clan, with one tab for the search form and its
 * results, another for entrance requests, and a button for founding a clan. The searching tab gets
 * its two callbacks through Init and keeps them beside the clans and the chosen access type. The
 * window reaches that tab through _searchingTab, and its own Clean does nothing but pass the call
 * on to it.
 */
#pragma once

#include "ui/framework/widgets/UIToggle.h"
#include "ui/framework/widgets/ValueSelectorWithButtons.h"
#include "ui/framework/windows/TabsWindowBase.h"
#include "ui/social/clans/ClanAccessTypeChooser.h"
#include "ui/social/clans/ClanItemView.h"

namespace engine {
class TextInput;
}

namespace GameUI::Clans {

// The search's form and its result, which both stay while the window is closed.
class ClanSearchingTab : public TabView {
 public:
  // Both callbacks are taken by value and moved into the fields, so a second call replaces the
  // first pair.
  void Init(ClanItemView::Handler onItemClicked, std::function<void()> onAnswer) {
    _onItemClicked = std::move(onItemClicked);
    _onAnswer = std::move(onAnswer);
  }
  void Search(const std::string& query, int minTropies, ClansLogic::ClanAccessType at);
  void Clean();

  void OnSearchBtnClicked();
  void OnClearInputBtnClicked();
  // The chooser is handed the type held now, which is Open until something changes it.
  void OnChangeClanAccessTypeBtnClicked() { _accessTypeChooser->Show(_accessType); }
  // As far as the filter lets them through.
  void FillClansList();

 protected:
  void OnEnabled() override;

 private:
  void OnAccessTypeHasBeenChanged(ClansLogic::ClanAccessType at);

  RowList _list;
  engine::Ref<engine::Object> _emptyNote;
  engine::Ref<engine::TextInput> _input;
  engine::Ref<Additional::UIToggle> _canJoinToggle;
  engine::Ref<Additional::ValueSelectorWithButtons> _minTropiesCountSelector;
  int _minTropiesSelectorStep = 50;
  // The maximum is 10000 steps of 50, and the default below is a single step.
  int _minTropiesSelectorMaxValue = 500000;
  int _minTropiesDefaulValue = 50;
  engine::Ref<ClanAccessTypeChooser> _accessTypeChooser;
  AccessTypeView _accessTypeView;
  ClansLogic::ClanAccessType _accessType = ClansLogic::ClanAccessType::Open;
  ClanItemView::Handler _onItemClicked;
  std::function<void()> _onAnswer;
  std::vector<AnyClan> _clans;
  bool _firstOpening = true;

  COMPONENT(ClanSearchingTab, TabView)
  FIELDS(_list, _emptyNote, _input, _canJoinToggle, _minTropiesCountSelector, _minTropiesSelectorStep,
         _minTropiesSelectorMaxValue, _minTropiesDefaulValue, _accessTypeChooser, _accessTypeView)
  METHODS(OnSearchBtnClicked, OnClearInputBtnClicked, OnChangeClanAccessTypeBtnClicked, FillClansList)
};

// Tells what becomes of a request.
class ClanEnterRequestsTab : public TabView {
  COMPONENT(ClanEnterRequestsTab, TabView)
  FIELDS()
};

// Where a player without a clan finds one, or founds his own.
class ClanSearchWindow : public TabsWindowBase {
 public:
  // _searchingTab is used without a check, so it must be set by then; ClanTopListWindow calls this
  // right after showing the window.
  void Clean() { _searchingTab->Clean(); }
  void OnCreateClanBtnClicked();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnClanSet();
  void UpdateCreateButton();

  engine::Ref<ClanSearchingTab> _searchingTab;
  engine::Ref<engine::Button> _createClanBtn;

  COMPONENT(ClanSearchWindow, TabsWindowBase)
  FIELDS(_searchingTab, _createClanBtn)
  METHODS(OnCreateClanBtnClicked)
};

}  // namespace GameUI::Clans
