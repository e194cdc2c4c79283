#pragma once

#include <vector>

#include "engine/core/Component.h"

namespace engine {
class Grid;
class Label;
class Panel;
class ScrollView;
class TableLayout;
class Widget;
}  // namespace engine

namespace GameUI::Additional {

// The button of a tab. It is as wide as its caption.
class TabTextButton : public engine::Component {
 public:
  void UpdateSize();

 protected:
  void OnEnabled() override;
  void OnAuthoring() override;

 private:
  engine::Ref<engine::Label> _label;
  engine::Ref<engine::Widget> _mainWidget;

  COMPONENT(TabTextButton, engine::Component)
  FIELDS(_label, _mainWidget)
};

// A bar of such buttons. It is laid out anew when the language changes, or at its next showing.
class TabTextButtonController : public engine::Component {
 public:
  // All below it.
  void FindButtons();
  // Measures the buttons, then lays them out.
  void UpdateView();
  void Reposition();

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnAuthoring() override { FindButtons(); }

 private:
  void OnLanguageChanged();

  engine::Ref<engine::ScrollView> _scrollView;
  engine::Ref<engine::Panel> _scrollViewPanel;
  engine::Ref<engine::TableLayout> _table;
  engine::Ref<engine::Grid> _grid;
  std::vector<engine::Ref<TabTextButton>> _btns;
  bool _needUpdateOnEnable = true;
  bool _needRepositionOnEnable = false;

  COMPONENT(TabTextButtonController, engine::Component)
  FIELDS(_scrollView, _scrollViewPanel, _table, _grid, _btns)
};

}  // namespace GameUI::Additional
