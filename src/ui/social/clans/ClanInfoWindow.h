#pragma once

#include "ui/framework/windows/WindowBase.h"
#include "ui/social/clans/BaseClanInfoPanel.h"

namespace engine {
class Button;
}

namespace GameUI::Clans {

// Any clan, as the web server tells it at each showing, with the button that asks to enter.
class ClanInfoWindow : public WindowBase {
 public:
  static void Open(const AnyClan& clan);

  void Init(const AnyClan& clan);
  std::string WindowTitle() const override;
  // None when the server didn't tell.
  void Fill(const ClanPtr& info);
  void OnEnterTheClanBtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void UpdateApplyButton();
  void OnClanSet();

  engine::Ref<engine::Button> _applyBtn;
  engine::Ref<engine::LocalisedLabel> _applyBtnLocLabel;
  engine::Ref<Common::BaseClanInfoPanel> _clanInfo;
  AnyClan _clan;
  ClanPtr _clanExtended;
  bool _alreadySentRequest = false;

  COMPONENT(ClanInfoWindow, WindowBase)
  FIELDS(_applyBtn, _applyBtnLocLabel, _clanInfo)
  METHODS(OnEnterTheClanBtnClicked)
};

}  // namespace GameUI::Clans
