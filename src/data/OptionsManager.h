#pragma once

#include "engine/core/Event.h"
#include "engine/reflect/Argument.h"

// How the zoom button works: one press for each change, or zoomed while it is held. HUDWeaponPanel calls it ZoomMode.
NAMED_ENUM(ZoomMode, Press, Hold)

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

  static constexpr float DEFAULT_SENS = 1;
  static constexpr float DEFAULT_FOV = 50;
  static constexpr int DEFAULT_QUALITY_LVL_INDEX = 3;
  static constexpr float DEFAULT_GENERAL_VOLUME = 1;
  static constexpr float DEFAULT_MUSIC_VOLUME = 0.5f;
  static constexpr float DEFAULT_EFFECTS_VOLUME = 1;
  // The ends of the sliders.
  static constexpr float SENSITY_MIN = 0.3f;
  static constexpr float SENSITY_MAX = 1.3f;
  static constexpr float FOV_MIN = 45;
  static constexpr float FOV_MAX = 60;

  static OptionsManager& Instance();
  // What the game begins with on this machine, and a reset returns to. To be told before the first use.
  static void SetDefaultControls(bool autoshot, ::ZoomMode zoomMode);
  // What changed, and its old value. Raised after the new one is stored.
  static engine::Event<OptionFieldType, const engine::Argument&>& OnOptionChanged();

  // ---- sound
  static bool SoundIsMute() { return Instance()._soundIsMute; }
  // Pauses or resumes all sounds.
  static void SetSoundIsMute(bool mute);
  // 0 to 1. The master volume isn't kept across restarts.
  static float SoundVolumeMaster() { return Instance()._soundVolMaster; }
  static void SetSoundVolumeMaster(float volume);
  static float SoundVolumeMusic() { return Instance()._soundVolMusic; }
  static void SetSoundVolumeMusic(float volume);
  static float SoundVolumeEffect() { return Instance()._soundVolEffect; }
  static void SetSoundVolumeEffect(float volume);

  // ---- picture
  // The first level that is ever set is the one that a reset returns to.
  static int QualityLevelIndex();
  static void SetQualityLevelIndex(int level);
  // The one that fits the device: it holds from now on, and a reset leads back to it.
  static void SetDefaultQualityLevelIndex(int level);
  // Without it the game stays at 30 frames a second.
  static bool AllowFrameRate() { return Instance()._allowFrameRate; }
  static void SetAllowFrameRate(bool allow);
  // A scene asks with ovverideInput for the rate that it wants.
  static void SetFrameRate(int fRate, bool ovverideInput);
  static float Fov() { return Instance()._fov; }
  static void SetFov(float fov);
  static bool EnableMapEffects() { return Instance()._enableMapEffects; }
  static void SetEnableMapEffects(bool enable);

  // ---- controls
  // These two are off while the battle doesn't leave the choice to the player.
  static bool EnableAutoshot();
  static void SetEnableAutoshot(bool enable);
  static bool AutoSwitchWeapon();
  static void SetAutoSwitchWeapon(bool enable);
  static bool EnableAutoaim() { return Instance()._enableAutoaim; }
  static void SetEnableAutoaim(bool enable);
  // No longer offered.
  static bool ReturnZoomAfterReloading() { return false; }
  static void SetReturnZoomAfterReloading(bool) {}
  static ::ZoomMode ZoomMode() { return Instance()._zoomMode; }
  static void SetZoomMode(::ZoomMode mode);
  static bool EnableVibration() { return Instance()._enableVibration; }
  static void SetEnableVibration(bool enable);
  static float Sensivity() { return Instance()._sensivity; }
  static void SetSensivity(float sensivity) { Instance()._sensivity = sensivity; }
  static float MouseSensityX() { return Sensivity() * 40.47741f; }
  static bool InvertMouse() { return Instance()._invertMouse; }
  static void SetInvertMouse(bool invert);
  // What the camera follows: the option, unless something else was set.
  static bool InvertMouseY() { return Instance()._invertMouseY; }
  static void SetInvertMouseY(bool invert) { Instance()._invertMouseY = invert; }

  // ---- for developers; not kept
  static bool isBotIsStatic() { return Instance()._isBotIsStatic; }
  static void SetIsBotIsStatic(bool isStatic);
  static bool EnableBadWorldFilter() { return Instance()._enableBadWorldFilter; }
  static void SetEnableBadWorldFilter(bool enable) { Instance()._enableBadWorldFilter = enable; }
  static bool EnableShotAssistFPSDepedned() { return Instance()._enableShotAssistFPSDepended; }
  static void SetEnableShotAssistFPSDepedned(bool enable) { Instance()._enableShotAssistFPSDepended = enable; }
  static bool EnableShotAssistSensityDepended() { return Instance()._enableShotAssistSensityDepended; }
  static void SetEnableShotAssistSensityDepended(bool enable) { Instance()._enableShotAssistSensityDepended = enable; }
  static float ShotAssistPower() { return Instance()._shotAssistPower; }
  static void SetShotAssistPower(float power) { Instance()._shotAssistPower = power; }
  static float ShotAssistRadius() { return Instance()._shotAssistRadius; }
  static void SetShotAssistRadius(float radius) { Instance()._shotAssistRadius = radius; }

  void Save();
  // Goes through the setters, so that listeners hear of it. What can't be read keeps its default.
  void Load();
  // The tabs of the settings window.
  static void ResetGameSettings();
  static void ResetMediaSettings();

 private:
  bool _soundIsMute = false;
  float _soundVolMaster = DEFAULT_GENERAL_VOLUME;
  float _soundVolMusic = DEFAULT_MUSIC_VOLUME;
  float _soundVolEffect = DEFAULT_EFFECTS_VOLUME;
  bool _allowFrameRate = true;
  int _lastInputFrameRate = 0;
  float _fov = DEFAULT_FOV;
  bool _enableMapEffects = true;
  inline static bool _defaultAutoshot = true;
  bool _enableAutoshot = _defaultAutoshot;
  bool _autoSwitchWpn = true;
  bool _enableAutoaim = true;
  inline static ::ZoomMode _defaultZoomMode = ::ZoomMode::Press;
  ::ZoomMode _zoomMode = _defaultZoomMode;
  bool _enableVibration = true;
  float _sensivity = DEFAULT_SENS;
  bool _invertMouse = false;
  bool _invertMouseY = false;
  bool _isBotIsStatic = false;
  bool _enableBadWorldFilter = true;
  bool _enableShotAssistFPSDepended = true;
  bool _enableShotAssistSensityDepended = true;
  float _shotAssistPower = 0.014f;
  float _shotAssistRadius = 0.075f;
};
