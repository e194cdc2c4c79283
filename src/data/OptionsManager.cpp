/*
 * Holds the player's options in one shared instance, applies them to the sound and picture engines
 * and tells listeners of changes. The first call of Instance creates the object and loads the
 * stored settings through the same static setters that the game uses later. Setters change the
 * instance at once, and those that go through Change raise OnOptionChanged. Save writes the values
 * under the keys that Load reads; only the quality level is put into the settings as soon as it
 * changes. The quality level has no field here, since the engine keeps it.
 */
#include "data/OptionsManager.h"

#include <mutex>
#include <utility>

#include "data/config/Configuration.h"
#include "engine/audio/Audio.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/math/Scalars.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "engine/text/Unicode.h"

using engine::Settings;

OptionsManager& OptionsManager::Instance() {
  // Recursive because Load runs under this lock and its setters call Instance again on the same
  // thread; a plain mutex would block there.
  static std::recursive_mutex sync;
  static std::unique_ptr<OptionsManager> instance;
  const std::scoped_lock lock(sync);
  if (instance == nullptr) {
    // Known before it loads, since the setters ask for it.
    instance = std::make_unique<OptionsManager>();
    // The pointer is already set, so the nested calls of Instance return this object and don't
    // create a second one.
    instance->Load();
  }
  return *instance;
}
// The member initializers read these two, so they reach objects made afterwards: the shared
// instance, and the fresh one from which ResetGameSettings takes its values.
void OptionsManager::SetDefaultControls(bool autoshot, ::ZoomMode zoomMode) {
  _defaultAutoshot = autoshot;
  _defaultZoomMode = zoomMode;
}
engine::Event<OptionsManager::OptionFieldType, const engine::Argument&>& OptionsManager::OnOptionChanged() {
  static engine::Event<OptionFieldType, const engine::Argument&> event;
  return event;
}

namespace {

using Field = OptionsManager::OptionFieldType;

// Doesn't compare, so a listener is also told when the same value is set again. A setter that
// should stay silent then has to check first, as SetFov does.
template <class T>
void Change(T& option, T value, Field field) {
  const T old = std::exchange(option, value);
  OptionsManager::OnOptionChanged()(field, old);
}
void ChangeVolume(float& volume, float value, Field field) {
  // A difference within rounding error is dropped: the old value stays and nobody is told.
  if (!engine::Approximately(volume, value)) {
    Change(volume, value, field);
  }
}

}  // namespace

void OptionsManager::SetSoundIsMute(bool mute) {
  Instance()._soundIsMute = mute;
  engine::Audio::PauseAll(mute);
}
void OptionsManager::SetSoundVolumeMaster(float volume) {
  engine::Audio::SetVolume(volume);
  // Keeps what the engine reports after the change, not what was asked for, so that both agree.
  Instance()._soundVolMaster = engine::Audio::Volume();
}
void OptionsManager::SetSoundVolumeMusic(float volume) {
  ChangeVolume(Instance()._soundVolMusic, volume, Field::SoundVolumeMusic);
}
void OptionsManager::SetSoundVolumeEffect(float volume) {
  ChangeVolume(Instance()._soundVolEffect, volume, Field::SoundVolumeEffect);
}

int OptionsManager::QualityLevelIndex() {
  return engine::App::QualityLevel();
}
void OptionsManager::SetDefaultQualityLevelIndex(int level) {
  SetQualityLevelIndex(level);
  // Both keys are written here because SetQualityLevelIndex returns early when the level already
  // holds, and because it never replaces an existing dqli.
  Settings::SetInt("qli", engine::App::QualityLevel());
  Settings::SetInt("dqli", engine::App::QualityLevel());
}
void OptionsManager::SetQualityLevelIndex(int level) {
  const int old = engine::App::QualityLevel();
  if (level == old) {
    return;
  }
  engine::Log::Info(Format("[OptionManager] SetQualityLevel: {0}", level));
  engine::App::SetQualityLevel(level);
  Settings::SetInt("qli", engine::App::QualityLevel());
  // Only the first change fills dqli. If level 2 is set first and 5 later, qli becomes 5 while
  // dqli stays 2, and ResetMediaSettings goes back to 2.
  if (!Settings::Has("dqli")) {
    Settings::SetInt("dqli", engine::App::QualityLevel());
  }
  OnOptionChanged()(Field::QualityChanged, old);
}

// SetFrameRate reaches the engine only while the flag is on. So the flag goes up before the
// remembered rate is applied, and goes down after the 30 is; in the other order neither rate would
// arrive. Both calls pass false to leave the remembered rate alone.
void OptionsManager::SetAllowFrameRate(bool allow) {
  OptionsManager& options = Instance();
  if (allow) {
    options._allowFrameRate = true;
    SetFrameRate(options._lastInputFrameRate, false);
  } else {
    SetFrameRate(30, false);
    options._allowFrameRate = false;
  }
}
// A rate asked for while the flag is off is still remembered. If a scene asks for 60 then, the
// engine stays at 30, and SetAllowFrameRate(true) applies the 60 later.
void OptionsManager::SetFrameRate(int fRate, bool ovverideInput) {
  OptionsManager& options = Instance();
  if (ovverideInput) {
    options._lastInputFrameRate = fRate;
  }
  if (options._allowFrameRate) {
    engine::App::SetTargetFrameRate(fRate);
  }
  engine::Log::Info(Format("[OptionManager.SetFrameRate] value={0}, Application.targetFrameRate={1}. Scene={2}", fRate,
                           engine::App::TargetFrameRate(), engine::Scene::Active().Name()));
}

void OptionsManager::SetFov(float fov) {
  if (fov != Fov()) {
    Change(Instance()._fov, fov, Field::FovValue);
  }
}
void OptionsManager::SetEnableMapEffects(bool enable) {
  if (enable != EnableMapEffects()) {
    Change(Instance()._enableMapEffects, enable, Field::EnableEffectChanged);
  }
}

// The configuration hides the choice but doesn't change it: the field keeps what the player set,
// and Save writes the field.
bool OptionsManager::EnableAutoshot() {
  return Configuration::CanUserChangeAutoShot() && Instance()._enableAutoshot;
}
void OptionsManager::SetEnableAutoshot(bool enable) {
  Change(Instance()._enableAutoshot, enable, Field::AutoShooting);
}
bool OptionsManager::AutoSwitchWeapon() {
  return Configuration::CanUserChangeWeaponAutoSwitch() && Instance()._autoSwitchWpn;
}
void OptionsManager::SetAutoSwitchWeapon(bool enable) {
  Change(Instance()._autoSwitchWpn, enable, Field::AutoSwitchWeapon);
}
void OptionsManager::SetEnableAutoaim(bool enable) {
  Change(Instance()._enableAutoaim, enable, Field::AutoAiming);
}
void OptionsManager::SetZoomMode(::ZoomMode mode) {
  Change(Instance()._zoomMode, mode, Field::ZoomMode);
}
void OptionsManager::SetEnableVibration(bool enable) {
  Change(Instance()._enableVibration, enable, Field::Vibration);
}
void OptionsManager::SetInvertMouse(bool invert) {
  Instance()._invertMouse = invert;
  // Changing the option also replaces a direction that was set for the camera alone.
  SetInvertMouseY(invert);
}
void OptionsManager::SetIsBotIsStatic(bool isStatic) {
  Change(Instance()._isBotIsStatic, isStatic, Field::BotModeChanged);
}

// The two flags that LoadText reads are written as text, the others as 0 or 1. A key or form
// changed here must change in Load too.
void OptionsManager::Save() {
  Settings::SetText("smute", Format("{0}", _soundIsMute));
  Settings::SetFloat("smu", _soundVolMusic);
  Settings::SetFloat("sme", _soundVolEffect);
  Settings::SetInt("qli", engine::App::QualityLevel());
  Settings::SetInt("aframrate", _allowFrameRate);
  // The player's own choices, whatever the last battle allowed.
  Settings::SetInt("uautosh", _enableAutoshot);
  Settings::SetInt("autoSwitchWpn", _autoSwitchWpn);
  Settings::SetInt("uautoaim", _enableAutoaim);
  // ReturnZoomAfterReloading is fixed to false, so an older stored choice is overwritten with 0.
  Settings::SetInt("rZoomAfterReload", 0);
  Settings::SetInt("zoomMode", static_cast<int>(_zoomMode));
  Settings::SetInt("vibrEffect", _enableVibration);
  Settings::SetFloat("cmsensity2", _sensivity);
  Settings::SetText("cminvert", Format("{0}", _invertMouse));
  Settings::SetFloat("camfov", _fov);
  Settings::Save();
}

namespace {

// Without the key the setter isn't called, so the default stays and no listener hears of it. Case
// and outer spaces don't matter: " True " is read as true.
void LoadText(const char* key, void (*set)(bool)) {
  if (!Settings::Has(key)) {
    return;
  }
  const std::string flag = engine::ToLower(engine::Trim(Settings::GetText(key)));
  if (flag == "true" || flag == "false") {
    set(flag == "true");
  } else {
    engine::Log::Error(Format("[OptionsManager.Load] The flag {0} can't be read", key));
  }
}
// Only 1 means true; a stored 0 or 2 turns the option off.
void LoadFlag(const char* key, void (*set)(bool)) {
  if (Settings::Has(key)) {
    set(Settings::GetInt(key) == 1);
  }
}
void LoadNumber(const char* key, void (*set)(float), float current) {
  if (Settings::Has(key)) {
    set(Settings::GetFloat(key, current));
  }
}

}  // namespace

// The static setters write to the shared instance, not to this object. That is the same object as
// long as Load is called on what Instance returns.
void OptionsManager::Load() {
  LoadText("smute", SetSoundIsMute);
  LoadNumber("smu", SetSoundVolumeMusic, _soundVolMusic);
  LoadNumber("sme", SetSoundVolumeEffect, _soundVolEffect);
  if (Settings::Has("qli")) {
    SetQualityLevelIndex(Settings::GetInt("qli", engine::App::QualityLevel()));
  }
  LoadFlag("aframrate", SetAllowFrameRate);
  LoadFlag("uautosh", SetEnableAutoshot);
  LoadFlag("uautoaim", SetEnableAutoaim);
  if (Settings::Has("zoomMode")) {
    // Save stores the enum's number, so Hold has to remain 1. Any other number is taken as Press.
    SetZoomMode(Settings::GetInt("zoomMode") == 1 ? ::ZoomMode::Hold : ::ZoomMode::Press);
  }
  LoadFlag("autoSwitchWpn", SetAutoSwitchWeapon);
  LoadFlag("vibrEffect", SetEnableVibration);
  LoadNumber("cmsensity2", SetSensivity, _sensivity);
  LoadText("cminvert", SetInvertMouse);
  LoadNumber("camfov", SetFov, _fov);
}

void OptionsManager::ResetGameSettings() {
  // A fresh object carries the defaults in its member initializers. It reads no settings, since
  // loading is done by Instance and not by the constructor.
  const OptionsManager defaults;
  SetSensivity(defaults._sensivity);
  SetEnableAutoaim(defaults._enableAutoaim);
  SetEnableAutoshot(defaults._enableAutoshot);
  SetZoomMode(defaults._zoomMode);
  SetAutoSwitchWeapon(defaults._autoSwitchWpn);
  SetEnableVibration(defaults._enableVibration);
}
void OptionsManager::ResetMediaSettings() {
  // DEFAULT_QUALITY_LVL_INDEX serves only while no dqli has been stored.
  SetQualityLevelIndex(Settings::GetInt("dqli", DEFAULT_QUALITY_LVL_INDEX));
  SetSoundVolumeMaster(DEFAULT_GENERAL_VOLUME);
  SetSoundVolumeMusic(DEFAULT_MUSIC_VOLUME);
  SetSoundVolumeEffect(DEFAULT_EFFECTS_VOLUME);
  SetSoundIsMute(false);
  // Also brings back the rate that a scene last asked for.
  SetAllowFrameRate(true);
  SetFov(DEFAULT_FOV);
}
