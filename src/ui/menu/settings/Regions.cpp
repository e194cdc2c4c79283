/*
 * Lists the regions and switches between them, for a window and a settings tab that share
 * FillGrid. Each item keeps the region it was filled with, and a tap on it asks WebUrls for the
 * change. Both lists are filled anew on enabling, so the mark follows the current region.
 */
#include "ui/menu/settings/Regions.h"

#include "boot/Auth.h"
#include "boot/CustomSceneManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/ScrollView.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "ui/framework/widgets/GUIHelper.h"

namespace GameUI {

namespace ChangeRegionWindowUI {

REGISTER(ChangeRegionWindowItemView)

void ChangeRegionWindowItemView::FillGrid(engine::Grid& grid) {
  std::vector<std::string> regions = {"EU", "NA", "SA", "AS", "OC"};
  if (LocalUser::Permission().Tester) {
    regions.emplace_back("DEV");
  }
  GUIHelper::FillComplicatedGUIList<ChangeRegionWindowItemView>(
      grid.Owner(), static_cast<int>(regions.size()), true,
      [&](int index, const engine::Ref<ChangeRegionWindowItemView>& item) {
        item->Owner().SetName(Format("Region_{0}", index));
        item->Fill(regions[index], regions[index] == WebUrls::CurrentRegion());
        // Each item goes behind those filled before it, so the siblings end up in the order of
        // filling.
        item->Owner().MoveToLast();
      });
  grid.Reposition();
}

void ChangeRegionWindowItemView::Fill(const std::string& region, bool selected) {
  _region = region;
  _active->SetActive(selected);
  _inActive->SetActive(!selected);
  for (const engine::Ref<engine::LocalisedLabel>& name : _names) {
    name->SetTerm("Gui/region_" + region);
  }
}

void ChangeRegionWindowItemView::OnClickRegion() {
  constexpr float SHORTEST_PAUSE_SEC = 1;
  // Counted for each item apart, in unscaled time. After a tap taken at 10.0, one at 11.0 is still
  // dropped and one at 11.5 goes through; dropped taps don't lengthen the pause.
  if (engine::Time::UnscaledNow() - _lastClickTime <= SHORTEST_PAUSE_SEC) {
    return;
  }
  _lastClickTime = engine::Time::UnscaledNow();
  engine::Log::Error("Try change:" + _region);
  WebUrls::ChangeRegion(_region);
  // The result is read back: if another region is still current, the log-in and the saved region
  // stay untouched.
  if (WebUrls::CurrentRegion() == _region) {
    Auth::Clear();
    engine::Settings::SetText("uReg", _region);
    WebUrls::SetSessionKey("");
    // Comes last, when the old log-in and session key are gone and the new region is saved.
    CustomSceneManager::Instance().OnRegionChanged();
  }
}

}  // namespace ChangeRegionWindowUI

REGISTER(ChangeRegionWindow)
REGISTER(SettingsRegionTab)

void ChangeRegionWindow::OnEnabled() {
  WindowBase::OnEnabled();
  ChangeRegionWindowUI::ChangeRegionWindowItemView::FillGrid(*_grid);
  _regionLocLabelParams->Set("value", "Gui/region_" + WebUrls::CurrentRegion(), true);
  _scrollView->ResetPosition();
}

void SettingsRegionTab::OnEnabled() {
  ChangeRegionWindowUI::ChangeRegionWindowItemView::FillGrid(*_grid);
  SettingsTab::OnEnabled();
}

}  // namespace GameUI
