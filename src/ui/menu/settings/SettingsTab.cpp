/*
 * Gives the settings pages what they share: enabling a page arranges its content and scrolls to
 * the top, and Listen ties a toggle or a choice to a handler.
 */
#include "ui/menu/settings/SettingsTab.h"

#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "ui/framework/widgets/UIToggle.h"

namespace GameUI {

REGISTER(SettingsTab)

void SettingsTab::OnEnabled() {
  TabView::OnEnabled();
  _scrollView->GetInDescendants<engine::Arranger>()->Reposition();
  _scrollView->ResetPosition();
}

void SettingsTab::Listen(const Toggle& toggle, std::function<void(bool)> handler) {
  toggle->OnStateToggled.Add(this, "option", [handler = std::move(handler)](const Toggle&, bool on) { handler(on); });
}

void SettingsTab::Listen(const Choice& choice, std::function<void(int)> handler) {
  // The event's second number is dropped; the handler gets only the first.
  choice->OnToggleIndexChanged.Add(this, "option", [handler = std::move(handler)](int index, int) { handler(index); });
}

}  // namespace GameUI
