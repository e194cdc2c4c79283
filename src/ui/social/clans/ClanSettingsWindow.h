#pragma once

#include "ui/framework/widgets/ValueSelectorWithButtons.h"
#include "ui/framework/windows/WindowBase.h"
#include "ui/social/clans/ClanAccessTypeChooser.h"
#include "ui/social/clans/ClanScreens.h"

namespace GameUI::Clans {

// The texts and the rules of entry of the player's clan. Changed rules are sent when the window is closed.
class ClanSettingsWindow : public WindowBase {
 public:
  void Fill(const AnyClan& clan);
  void OnShowFadingIsDone() override { LeaveUnlessOwnClan(_clan); }

  void OnChangeClanAccessTypeBtnClicked() { _clanAccessChooser->Show(_accessType); }
  void OnChangeNameBtnClicked();
  void OnChangeDescriptionBtnClicked();
  void OnLeaveClanBtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Who may enter, from which level, with how many trophies.
  using Rules = std::tuple<ClansLogic::ClanAccessType, int, int>;

  void Listen(bool listens);
  void UpdateView();
  void FillRules();
  void UpdateChangeClanInfoButtonsStates();
  void OnAccessTypeHasBeenChanged(ClansLogic::ClanAccessType at);
  void SendNewClanAccessOnServer();
  void OnClanRemoved() { LeaveUnlessOwnClan(_clan); }

  engine::Ref<engine::Label> _clanNameLabel;
  engine::Ref<engine::Label> _clanTagLabel;
  engine::Ref<engine::Label> _clanDescLabel;
  std::vector<engine::Ref<engine::Object>> _changeTextBtnGOs;
  engine::Ref<engine::Object> _changeAccessTypeBtnGO;
  engine::Ref<engine::Label> _savingNote;  // tells when the rules are sent
  engine::Ref<ClanAccessTypeChooser> _clanAccessChooser;
  AccessTypeView _accessTypeView;
  engine::Ref<Additional::ValueSelectorWithButtons> _minLevelSelector;
  engine::Ref<Additional::ValueSelectorWithButtons> _minTropiesSelector;
  int _minLevelSelectorStep = 1;
  int _minTropiesSelectorStep = 50;
  int _minLevelSelectorMaxValue = 1000;
  int _minTropiesSelectorMaxValue = 500000;
  AnyClan _clan;
  std::optional<Rules> _savedRules;                                           // as they were when the choice began
  ClansLogic::ClanAccessType _accessType = ClansLogic::ClanAccessType::Open;  // as chosen

  COMPONENT(ClanSettingsWindow, WindowBase)
  FIELDS(_clanNameLabel, _clanTagLabel, _clanDescLabel, _changeTextBtnGOs, _changeAccessTypeBtnGO, _savingNote,
         _clanAccessChooser, _accessTypeView, _minLevelSelector, _minTropiesSelector, _minLevelSelectorStep,
         _minTropiesSelectorStep, _minLevelSelectorMaxValue, _minTropiesSelectorMaxValue)
  METHODS(OnChangeClanAccessTypeBtnClicked, OnChangeNameBtnClicked, OnChangeDescriptionBtnClicked,
          OnLeaveClanBtnClicked)
};

}  // namespace GameUI::Clans
