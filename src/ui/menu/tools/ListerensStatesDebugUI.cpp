/*
 * Draws the states of the realtime links as boxes of text. Show creates the object at the first
 * call and returns the same component afterwards, Hide destroys it, and both go by the shared
 * _comp. The lines are built anew at each drawing, so no state is kept here.
 */
#include "ui/menu/tools/ListerensStatesDebugUI.h"

#include "engine/core/App.h"
#include "engine/ui/DebugGui.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"

REGISTER(ListerensStatesDebugUI)

using engine::DebugGui;

engine::Ref<ListerensStatesDebugUI> ListerensStatesDebugUI::Show() {
  if (!_comp) {
    _comp = engine::Object::Create("ListerensStatesDebugUI")->Add<ListerensStatesDebugUI>();
    _comp->Owner().KeepAcrossScenes();
  }
  return _comp;
}

void ListerensStatesDebugUI::Hide() {
  if (_comp) {
    // Destroys the whole object and not just the component, as Show made it for this overlay
    // alone.
    engine::Destroy(engine::Ref<engine::Managed>(_comp->Owner()));
  }
}

std::vector<std::string> ListerensStatesDebugUI::Lines() {
  // Asked before the links are, since they are reached through the manager; without it nothing is
  // drawn.
  if (!ConnectionManager::HasInstance()) {
    return {};
  }
  return {"Logic=" + ConnectionManager::GMNetworkManager().GetOverallStateDescription(),
          "Clan=" + ConnectionManager::ClanNetworkManager().GetOverallStateDescription(),
          "Social=" + ConnectionManager::SocialNetworkManager().GetOverallStateDescription(),
          "Battle=" + ConnectionManager::BattleServerConnectionController().GetOverallStateDescription()};
}

void ListerensStatesDebugUI::OnDebugGui() {
  // The factor grows with the screen's width: 1.2 at 1024 pixels, 2.25 at 1920.
  const engine::GuiLook green(1.2f * static_cast<float>(engine::App::ScreenWidth()) / 1024, {0, 1, 0, 1});
  for (const std::string& line : Lines()) {
    DebugGui::Box(line);
  }
}
