/*
 * Declares the window with the list of clans, a note for when it is empty, and the buttons for
 * searching and founding.
 */
#pragma once

#include "ui/framework/windows/WindowBase.h"
#include "ui/social/clans/ClanItemView.h"

namespace engine {
class Button;
}

namespace GameUI::Clans {

// The clans with the most trophies.
class ClanTopListWindow : public WindowBase {
 public:
  void FillClans(const std::vector<AnyClan>& clans);
  void OnSearchBtnClicked();
  void OnCreateClanBtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnClanSet();

  RowList _list;
  engine::Ref<engine::Object> _emptyNote;
  engine::Ref<engine::Button> _createClanBtn;
  ClanItemView::ErrorHover _clanActionErrorHover;
  // Kept as a field so that OnClanSet can end the waiting before the list has come.
  PendingAnswer _awaitedList;

  COMPONENT(ClanTopListWindow, WindowBase)
  FIELDS(_list, _emptyNote, _createClanBtn, _clanActionErrorHover)
  METHODS(OnSearchBtnClicked, OnCreateClanBtnClicked)
};

}  // namespace GameUI::Clans
