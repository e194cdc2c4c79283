#pragma once

#include "social/clans/ClanUtils.h"
#include "ui/framework/windows/UIHover.h"

namespace GameUI::Additional {

// Tells why something was refused, beside the field or button concerned.
class ClanActionErrorHover : public UIHover {
 public:
  void Fill(const std::string& msgText);
  bool IsJustFilled() const;
  // From now on it stands there, wherever that is scrolled to.
  void StayAt(const engine::Ref<engine::Object>& place);

 protected:
  void OnAfterFrame() override;

 private:
  engine::Ref<engine::Label> _textLabel;
  int _filledInFrame = -1;
  engine::Ref<engine::Object> _place;

  COMPONENT(ClanActionErrorHover, UIHover)
  FIELDS(_textLabel)
};

class ClanActionErrorHoverCtrl : public UIHoverController {
 public:
  using UIHoverController::ShowHover;
  // The culprits are the characters that a name or a tag may not hold.
  void ShowHover(ClansLogic::ClanRequestState rState, const std::string& culprits = {});
  void ShowHover(const std::string& text);
  void TotalHideHover();

 protected:
  // Any click hides it but the one that was refused.
  void OnSomeObjectClicked(engine::Ref<engine::Object> go) override;

  COMPONENT(ClanActionErrorHoverCtrl, UIHoverController)
  FIELDS()
};

}  // namespace GameUI::Additional
