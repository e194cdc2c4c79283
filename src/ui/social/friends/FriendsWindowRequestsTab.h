#pragma once

#include "ui/framework/windows/TabView.h"
#include "ui/social/RowList.h"

namespace GameUI {

// Those who ask to be the player's friend. A row goes when the server has taken the answer.
class FriendsWindowRequestsTab : public TabView {
 public:
  void Fill();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);

  RowList _list;
  engine::Ref<engine::Object> _emptyState;

  COMPONENT(FriendsWindowRequestsTab, TabView)
  FIELDS(_list, _emptyState)
};

}  // namespace GameUI
