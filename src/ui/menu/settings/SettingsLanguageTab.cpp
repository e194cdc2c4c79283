/*
 * Fills a grid with one row for each language that the localisation offers, and switches the
 * language when a row is tapped. The rows are filled again each time the tab is enabled, and the
 * row of the current language is kept in _selectedItem. A tap goes from the row to the tab, which
 * clears the old row's highlight, keeps the new row and sets the language; then the row highlights
 * itself.
 */
#include "ui/menu/settings/SettingsLanguageTab.h"

#include "boot/CustomSceneManager.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/Grid.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "ui/framework/widgets/GUIHelper.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/menu/CustomLanguageManager.h"

namespace GameUI {

REGISTER(SettingsLanguageTabItem)
REGISTER(SettingsLanguageTab)

void SettingsLanguageTabItem::Fill(const std::string& lang, bool isSelected) {
  _language = lang;
  // An empty name is only reported: the row stays in the list and its selected state is still set
  // below.
  if (lang.empty()) {
    ExceptionAnalytic::Instance().AddException("[SettingLanguageTabItem] Language is null or empty");
  } else {
    _langLoc->SetTerm("Lang/" + lang);
  }
  SetSelectedState(isSelected);
}

void SettingsLanguageTabItem::SetSelectedState(bool isSelected) {
  _backgroundSprite->SetSpriteName(isSelected ? "BgGreenLanguage" : "BgWhiteFrameEmpty");
  _labelLang->SetColour(isSelected ? _activeTextColor : _inactiveTextColor);
}

void SettingsLanguageTabItem::OnItemClicked() {
  if (_onClicked) {
    _onClicked(*this);
    // Has to follow the callback, in which the tab clears the row selected before. If that is this
    // same row, the other order would leave it without its highlight.
    SetSelectedState(true);
  }
}

void SettingsLanguageTab::OnEnabled() {
  const bool knowsRegions = LocalUser::Permission().Admin || LocalUser::Permission().Tester;
  _changeRegionBtn->SetActive(knowsRegions && CustomSceneManager::IsCurrentSceneIsMenu());  // only it has the window
  _regionLabelContainer->SetActive(knowsRegions);
  _regionLabelParams->Set("value", "Gui/region_" + WebUrls::CurrentRegion(), true);

  const std::vector<std::string> languages = engine::Localisation::Languages();
  GUIHelper::FillComplicatedGUIList<SettingsLanguageTabItem>(
      _languageGrid->Owner(), static_cast<int>(languages.size()), true,
      [&](int index, const engine::Ref<SettingsLanguageTabItem>& item) {
        const bool isSelected = languages[index] == CustomLanguageManager::CurrentLanguage();
        item->InitCallbacks(std::bind_front(&SettingsLanguageTab::OnItemClicked, this));
        item->Fill(languages[index], isSelected);
        // Each row goes to the end in turn, so the rows stand in the order of the languages list.
        item->Owner().MoveToLast();
        if (isSelected) {
          _selectedItem = item;
        }
      });
  // The base arranges the content and scrolls to its top, so it runs after the rows are filled.
  SettingsTab::OnEnabled();
}

void SettingsLanguageTab::OnItemClicked(SettingsLanguageTabItem& item) {
  if (_selectedItem) {
    _selectedItem->SetSelectedState(false);
  }
  _selectedItem = item;
  CustomLanguageManager::SetCurrentLanguage(item.Language());
}

void SettingsLanguageTab::OnChangeRegionBtnClicked() {
  WindowsManager::Instance()->Show(WindowType::ChangeRegion);
}

}  // namespace GameUI
