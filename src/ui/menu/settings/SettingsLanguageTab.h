/*
 * Declares the row and the page that together offer a list of languages. A row holds its language
 * and reports a tap through the callback that the page gave it; the page remembers the selected
 * row, so that it can clear the highlight when another is picked.
 */
#pragma once

#include <functional>
#include <string>

#include "ui/menu/settings/SettingsTab.h"

namespace engine {
class Grid;
class LocalisedLabel;
class LocalisedParams;
}  // namespace engine

namespace GameUI {

class SettingsLanguageTabItem : public engine::Component {
 public:
  using Handler = std::function<void(SettingsLanguageTabItem&)>;

  const std::string& Language() const { return _language; }
  // Without a handler OnItemClicked ignores the tap, so this belongs to the filling of each row.
  void InitCallbacks(Handler onClicked) { _onClicked = std::move(onClicked); }
  void Fill(const std::string& lang, bool isSelected);
  // Changes only the background and the text colour; the language itself is set by the tab.
  void SetSelectedState(bool isSelected);
  void OnItemClicked();

 private:
  engine::Ref<engine::SpriteWidget> _backgroundSprite;
  engine::Ref<engine::Label> _labelLang;
  engine::Ref<engine::LocalisedLabel> _langLoc;
  engine::Colour _activeTextColor = engine::Colour::FromBytes(0, 0, 0);
  engine::Colour _inactiveTextColor = engine::Colour::FromBytes(0x92, 0xB4, 0xB5);

  std::string _language;
  Handler _onClicked;

  COMPONENT(SettingsLanguageTabItem, engine::Component)
  FIELDS(_backgroundSprite, _labelLang, _langLoc, _activeTextColor, _inactiveTextColor)
  METHODS(OnItemClicked)
};

// Offers the languages that the content has; to administrators and testers also the way to another region.
class SettingsLanguageTab : public SettingsTab {
 public:
  void OnChangeRegionBtnClicked();

 protected:
  void OnEnabled() override;

 private:
  void OnItemClicked(SettingsLanguageTabItem& item);

  engine::Ref<engine::Grid> _languageGrid;
  engine::Ref<engine::LocalisedParams> _regionLabelParams;
  engine::Ref<engine::Object> _changeRegionBtn;
  engine::Ref<engine::Object> _regionLabelContainer;

  // Set in OnEnabled by the row that matches the current language, later by each tap;
  // OnItemClicked allows for its being empty.
  engine::Ref<SettingsLanguageTabItem> _selectedItem;

  COMPONENT(SettingsLanguageTab, SettingsTab)
  FIELDS(_languageGrid, _regionLabelParams, _changeRegionBtn, _regionLabelContainer)
  METHODS(OnChangeRegionBtnClicked)
};

}  // namespace GameUI
