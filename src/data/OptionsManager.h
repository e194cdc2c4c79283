#pragma once

#include "engine/core/Event.h"
#include "engine/reflect/Argument.h"

// The player's options. They change at once, and reach the settings with Save.
class OptionsManager {
 public:
  enum class OptionFieldType {
    None,
    AutoShooting,
    AutoAiming,
    SoundVolumeMusic,
    SoundVolumeEffect,
    Vibration,
    ReturnZoomAfterReloading,
    AutoSwitchWeapon,
    QualityChanged,
    EnableEffectChanged,
    ZoomMode,
    BotModeChanged,
    FovValue,
  };

  static OptionsManager& Instance();
  // What changed, and its old value. Raised after the new one is stored.
  static engine::Event<OptionFieldType, const engine::Argument&>& OnOptionChanged();

  static bool SoundIsMute() { return Instance()._soundIsMute; }
  // Pauses or resumes all sounds.
  static void SetSoundIsMute(bool mute);
  // 0 to 1.
  static float SoundVolumeMusic() { return Instance()._soundVolMusic; }
  static void SetSoundVolumeMusic(float volume);
  static float SoundVolumeEffect() { return Instance()._soundVolEffect; }
  static void SetSoundVolumeEffect(float volume);

  void Save();
  // Goes through the setters, so that listeners hear of it. What can't be read keeps its default.
  void Load();

 private:
  bool _soundIsMute = false;
  float _soundVolMusic = 0.5f;
  float _soundVolEffect = 1;
};
