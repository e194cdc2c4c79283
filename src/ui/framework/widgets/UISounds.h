#pragma once

#include <string>

#include "engine/core/Component.h"

// The sounds of the interface and the music of the menu.
class UISounds {
 public:
  NAMED_ENUM_IN_CLASS(SoundType, BtnCancel, BtnEquip, BtnMain, BtnMoney, BtnMoney_second, BtnPlay, BtnSecondary,
                      EnterRoom_second, Message, PopupError, PopupGood_fifth, UseEquip, ShowCaseItem, GetQuestReward,
                      RoomFound)

  // For the sound service: "UI Sounds/ui_btn_main"
  static std::string GetSoundByType(SoundType soundType);
  static void PlaySoundByEvent(SoundType type);
  static void PlayMusic();
  static void StopMusic();
};

namespace GameUI {

// Buttons of templates call Play.
class UISoundPlayer : public engine::Component {
 public:
  void Play() { UISounds::PlaySoundByEvent(soundType); }

 protected:
  void OnEnabled() override;

 private:
  UISounds::SoundType soundType = UISounds::SoundType::BtnMain;
  bool playOnEnable = false;

  COMPONENT(UISoundPlayer, engine::Component)
  FIELDS(soundType, playOnEnable)
  METHODS(Play)
};

}  // namespace GameUI
