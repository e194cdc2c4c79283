/*
 * Fills the labels of a debug page with identifiers of the player and the device each time it is
 * enabled; later changes show only at the next enabling.
 */
#include "ui/menu/tools/DebugInfo.h"

#include "boot/AuthAndroidV2.h"
#include "engine/core/App.h"
#include "engine/ui/UI.h"
#include "profile/LocalUser.h"

namespace GameUI::Old {

REGISTER(DebugInfo)

void DebugInfo::OnEnabled() {
  TabView::OnEnabled();
  const auto hidden = [](const std::string& token) { return token.empty() ? "not set" : "set"; };
  const AuthAndroidV2& auth = AuthAndroidV2::Instance();
  userIDLabel->SetText(std::to_string(LocalUser::UserID()));
  // A name may hold characters that the label would read as markup, so they are escaped.
  userNameLabel->SetText(engine::UI::EscapeMarkup(LocalUser::Name()));
  didLabel->SetText(AuthAndroidDevice::AndroidId());
  duiLabel->SetText(engine::App::DeviceId());
  reguidLabel->SetText(auth.RegisterUID());
  regtokenLabel->SetText(hidden(auth.RegisterToken()));
  playerIDLabel->SetText(auth.PlayerId());
  googleTokenLabel->SetText(hidden(auth.GoogleToken()));
}

}  // namespace GameUI::Old
