#pragma once

#include <string>
#include <vector>

#include "ui/framework/windows/WindowBase.h"
#include "ui/menu/settings/SettingsTab.h"

namespace engine {
class Grid;
}

namespace GameUI {

namespace ChangeRegionWindowUI {

// A region. A tap forgets the log-in and starts the game anew on that region's web server.
class ChangeRegionWindowItemView : public engine::Component {
 public:
  // One for each region that the player may choose.
  static void FillGrid(engine::Grid& grid);

  void Fill(const std::string& region, bool selected);
  void OnClickRegion();

 private:
  engine::Ref<engine::Object> _active;
  engine::Ref<engine::Object> _inActive;
  std::vector<engine::Ref<engine::LocalisedLabel>> _names;

  std::string _region;
  float _lastClickTime = 0;

  COMPONENT(ChangeRegionWindowItemView, engine::Component)
  FIELDS(_active, _inActive, _names)
  METHODS(OnClickRegion)
};

}  // namespace ChangeRegionWindowUI

class ChangeRegionWindow : public WindowBase {
 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::Grid> _grid;
  engine::Ref<engine::ScrollView> _scrollView;
  engine::Ref<engine::LocalisedParams> _regionLocLabelParams;

  COMPONENT(ChangeRegionWindow, WindowBase)
  FIELDS(_grid, _scrollView, _regionLocLabelParams)
};

class SettingsRegionTab : public SettingsTab {
 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::Grid> _grid;

  COMPONENT(SettingsRegionTab, SettingsTab)
  FIELDS(_grid)
};

}  // namespace GameUI
