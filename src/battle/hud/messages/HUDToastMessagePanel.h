#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/hud/BaseHUDObject.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/math/Colour.h"

namespace GameUI::Battle::HUD {

// A short announcement. Its tween shows and hides it; one that comes while the HUD is hidden is dropped.
class HUDToastMessagePanel : public BaseHUDObject {
 public:
  NAMED_ENUM_IN_CLASS(MessageType, None, RadarIsReady, AntiRadarIsReady, RocketLauncherIsReady, HandGunShieldIsReady,
                      EnemyIsUsingRadar, EnemyIsUsingAntiRadar, TeammateIsUsingRadar, TeammateIsUsingAntiRadar,
                      TurretIsReady, BombHasBeenPickedUp, BombHasBeenPlanted, JuggernautIsReady, FlamerIsReady,
                      RCarIsReady, GrenadeLauncherIsReady, HelicopterIsReady, KillstreakMustWait)

  void Init(std::shared_ptr<BaseGameMode> gm) { _gameMode = std::move(gm); }
  // With force, both happen at once.
  void Show(MessageType msgType, bool force);
  void Hide(bool force);
  float Duration() const;
  void SetDuration(float seconds);

  void ShowKillStreakReadyMsg(KillStreakType ksT);
  void ShowKillStreakUsageMsg(KillStreakType ksT, bool usedByTeammate);
  void ShowKillStreakMustWaitMsg(const std::string& reason);
  // That one is ready or must wait is no news once one was launched.
  void HideOwnKillStreakMsg();
  void ShowBombPickedUpMsg() { Show(MessageType::BombHasBeenPickedUp, false); }
  void ShowBombHasBeenPlantedMsg();

  // A second line, until the next message.
  void ShowAdditionalMsg(const std::string& text);
  void HideAdditionalMsg() { _additionalMsgPanel->SetActive(false); }

 protected:
  // One that is cut short doesn't come back with the HUD.
  void OnDisabled() override { Hide(true); }

 private:
  struct MessageData {
    MessageType _msgType = MessageType::None;
    std::string _iconSpriteName;
    std::string _backgroundSpriteName;  // empty = no background
    std::string _locTerm;
    engine::Colour _msgTextColor = engine::Colour::Black();
    engine::Colour _iconColor = engine::Colour::White();
    engine::Colour _backgroundColor = engine::Colour::FromBytes(243, 204, 51);
    FIELDS(_msgType, _iconSpriteName, _backgroundSpriteName, _locTerm, _msgTextColor, _iconColor, _backgroundColor)
  };

  void Fill(const MessageData& data);

  engine::Ref<engine::LocalisedLabel> _msgLocLabel;
  engine::Ref<engine::Label> _msgLabel;
  engine::Ref<engine::Label> _additionalMsgLabel;
  engine::Ref<engine::SpriteWidget> _icon;
  engine::Ref<engine::SpriteWidget> _backgroundSprite;
  engine::Ref<engine::AlphaTween> _alphaTween;
  engine::Ref<engine::Object> _additionalMsgPanel;
  std::vector<MessageData> _msgData;
  engine::Vec2 _iconSize{64, 64};

  std::shared_ptr<BaseGameMode> _gameMode;
  bool _isOfOwnKillStreak = false;

  COMPONENT(HUDToastMessagePanel, BaseHUDObject)
  FIELDS(_msgLocLabel, _msgLabel, _additionalMsgLabel, _icon, _backgroundSprite, _alphaTween, _additionalMsgPanel,
         _msgData, _iconSize)
};

}  // namespace GameUI::Battle::HUD
