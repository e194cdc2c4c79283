#pragma once

#include <memory>

#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "ui/framework/windows/TabView.h"
#include "ui/social/RowList.h"

class AjaxRequest;

namespace GameUI {

// Finds players who can still be asked to be friends.
class FriendsWindowSearchTab : public TabView {
 public:
  enum class ViewState { EmptyAddNewFriends, EmptyAddNewFriendsWithFacebook, EmptyNothingHasBeenFound, NotEmpty };

  // True when the question went out.
  bool Search(const std::string& name);
  void SetTabViewState(ViewState vs);

  void OnFindBtnClicked() { _searchBtn->SetIsEnabled(!Search(_queryInput->Value())); }
  void OnSearchBtnClicked() { Search(_queryInput->Value()); }
  void OnInviteFacebookFriendsBtnClicked();

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnSearchCompleted(const std::string& answer, AjaxRequest& request);
  void OnSearchEnded(const std::string&, AjaxRequest& request);
  // After a failed attempt the player may search anew, and an older request is still tried again.
  bool IsLastSearch(const AjaxRequest& request) const { return _lastSearch.lock().get() == &request; }

  engine::Ref<engine::TextInput> _queryInput;
  engine::Ref<engine::Button> _searchBtn;
  RowList _results;
  engine::Ref<engine::Object> _addNewFriendsNotification;
  engine::Ref<engine::Object> _nothingHasBeenFoundNotification;
  engine::Ref<engine::Object> _inviteFriendsFromFacebookNotification;
  bool _isSearchingComplere = true;
  std::weak_ptr<AjaxRequest> _lastSearch;

  COMPONENT(FriendsWindowSearchTab, TabView)
  FIELDS(_queryInput, _searchBtn, _results, _addNewFriendsNotification, _nothingHasBeenFoundNotification,
         _inviteFriendsFromFacebookNotification)
  METHODS(OnFindBtnClicked, OnSearchBtnClicked, OnInviteFacebookFriendsBtnClicked)
};

}  // namespace GameUI
