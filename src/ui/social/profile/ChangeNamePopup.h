#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/TextInput.h"
#include "profile/ChangeNameManager.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI {
class BigPriceView;
}

namespace GameUI::Popups {

// Asks for a new name: for nothing while the player has a free change, else for its price.
class ChangeNamePopup : public PopupInfo {
 public:
  void ShowState(bool isFree);
  void OnChangeButtonClicked(bool isPaid);
  void OnChangeNameCheck(ChangeNameManager::NameState state, const std::string& name,
                         const std::vector<std::string>& alternameName);
  void InputNameChanged();
  void OnCloseBtnClicked() override { Destroy(); }

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  engine::Routine AwaitAnswer();
  engine::Routine BlockScreenAndShowError();
  // While it shows why the server refused the name.
  void SetBlocked(bool blocked);
  void SetUsable(bool usable);

  engine::Ref<engine::Button> _freeNamePart;
  engine::Ref<engine::Button> _buyNewNamePart;
  engine::Ref<BigPriceView> _price;
  engine::Ref<engine::LocalisedLabel> _changeNameLabel;
  engine::Ref<engine::TextInput> _changeNameInput;
  bool _showsError = false;

  COMPONENT(ChangeNamePopup, PopupInfo)
  FIELDS(_freeNamePart, _buyNewNamePart, _price, _changeNameLabel, _changeNameInput)
  METHODS(OnChangeButtonClicked, InputNameChanged, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
