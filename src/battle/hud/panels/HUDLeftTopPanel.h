#pragma once

#include <memory>

#include "battle/hud/BattleTypes.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Object.h"
#include "ui/framework/popups/ComposedPopupsController.h"

namespace GameUI::Battle::HUD {

class HUDChatPanel;
class HUDChatSamplesPanel;
class HUDHealthBars;
class HUDImpactsPanel;
class HUDRadarPanel;

// The corner with the menu button, the radar, health, impacts and the chat. It can stay while the HUD is hidden.
class HUDLeftTopPanel : public engine::Component {
 public:
  void Init(const engine::Ref<FirstLookBattlePlayer>& localPlayer, std::shared_ptr<RoomSettingsResponse> roomSettings,
            std::shared_ptr<BaseGameMode> gameMode);
  void Fill();
  // Closes its popups and the chat.
  void ResetView();

  const engine::Ref<HUDHealthBars>& HealthBars() const { return _healthBars; }
  const engine::Ref<HUDRadarPanel>& Radar() const { return _radarPanel; }
  const engine::Ref<HUDChatPanel>& ChatPanel() const { return _chatPanel; }
  const engine::Ref<HUDChatSamplesPanel>& ChatSamplesPanel() const { return _chatSamplesPanel; }

  // Hiding it closes the menu.
  void SetMenuBtnGOState(bool active);
  // To be seen and touched beside a popup.
  void SetUsePopupsLayer(bool use);
  void ShowImpact(ImpactType it);
  void HideImpact(ImpactType it);

  void OnMenuButtonClick();

 protected:
  void OnPhysicsStep() override;

 private:
  engine::Ref<engine::Object> _menuBtnGO;
  engine::Ref<HUDHealthBars> _healthBars;
  engine::Ref<HUDRadarPanel> _radarPanel;
  engine::Ref<HUDChatPanel> _chatPanel;
  engine::Ref<HUDChatSamplesPanel> _chatSamplesPanel;
  engine::Ref<HUDImpactsPanel> _impactsPanel;

  Additional::ComposedPopupsController _composedPopupCtrl;
  std::shared_ptr<RoomSettingsResponse> _roomSettings;
  std::shared_ptr<BaseGameMode> _gameMode;

  COMPONENT(HUDLeftTopPanel, engine::Component)
  FIELDS(_menuBtnGO, _healthBars, _radarPanel, _chatPanel, _chatSamplesPanel, _impactsPanel)
  METHODS(OnMenuButtonClick)
};

}  // namespace GameUI::Battle::HUD
