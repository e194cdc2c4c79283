/*
 * Shows a refusal text in a hover that can keep to a place on the screen, and hides it again on a
 * later click. The controller turns a request state into text, activates its own object and passes
 * the text to the hover. The hover notes the frame in which it was filled, and the click handler
 * compares that frame with the current one, so the click that was refused doesn't hide its own
 * message.
 */
#include "ui/social/clans/ClanActionErrorHover.h"

#include "engine/core/Time.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"

namespace GameUI::Additional {

REGISTER(ClanActionErrorHover)
REGISTER(ClanActionErrorHoverCtrl)

void ClanActionErrorHover::Fill(const std::string& msgText) {
  _textLabel->SetText(msgText);
  _filledInFrame = engine::Time::FrameCount();
  Enable();
}

bool ClanActionErrorHover::IsJustFilled() const {
  return _filledInFrame == engine::Time::FrameCount();
}

void ClanActionErrorHover::StayAt(const engine::Ref<engine::Object>& place) {
  _place = place;
  OnAfterFrame();
}

void ClanActionErrorHover::OnAfterFrame() {
  if (_place) {
    Owner().SetPosition(_place->Position());
  }
}

void ClanActionErrorHoverCtrl::OnSomeObjectClicked(engine::Ref<engine::Object> go) {
  if (const auto hover = Hover().As<ClanActionErrorHover>(); hover && !hover->IsJustFilled()) {
    HideHover(go);
  }
}

void ClanActionErrorHoverCtrl::ShowHover(ClansLogic::ClanRequestState rState, const std::string& culprits) {
  std::string text = engine::Localisation::Translate(ClansLogic::ClanUtils::RequestStateToLocTerm(rState));
  // Without culprits, a text that ends in the placeholder is cut at its first line break: "Bad
  // name\n{[VALUE]}" becomes "Bad name". Without a line break the whole text stays, and the
  // placeholder is then replaced by nothing.
  if (culprits.empty() && text.ends_with("{[VALUE]}")) {
    text = text.substr(0, text.find('\n'));  // the line that would name them
  }
  ShowHover(engine::ReplaceAll(text, "{[VALUE]}", culprits));
}

void ClanActionErrorHoverCtrl::ShowHover(const std::string& text) {
  if (const auto hover = Hover().As<ClanActionErrorHover>()) {
    Owner().SetActive(true);
    hover->Fill(text);
  }
}

void ClanActionErrorHoverCtrl::TotalHideHover() {
  Hover()->Disable();
  Owner().SetActive(false);
}

}  // namespace GameUI::Additional
