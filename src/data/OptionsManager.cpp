#include "data/OptionsManager.h"

#include <mutex>

#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "engine/text/Unicode.h"

using engine::Settings;

OptionsManager& OptionsManager::Instance() {
  static std::recursive_mutex sync;
  static std::unique_ptr<OptionsManager> instance;
  const std::scoped_lock lock(sync);
  if (instance == nullptr) {
    // Known before it loads, since the setters ask for it.
    instance = std::make_unique<OptionsManager>();
    instance->Load();
  }
  return *instance;
}
engine::Event<OptionsManager::OptionFieldType, const engine::Argument&>& OptionsManager::OnOptionChanged() {
  static engine::Event<OptionFieldType, const engine::Argument&> event;
  return event;
}

void OptionsManager::SetSoundIsMute(bool mute) {
  Instance()._soundIsMute = mute;
  engine::Audio::PauseAll(mute);
}

namespace {
void ChangeVolume(float& volume, float value, OptionsManager::OptionFieldType type) {
  if (!engine::Approximately(volume, value)) {
    const float old = std::exchange(volume, value);
    OptionsManager::OnOptionChanged()(type, old);
  }
}
}  // namespace

void OptionsManager::SetSoundVolumeMusic(float volume) {
  ChangeVolume(Instance()._soundVolMusic, volume, OptionFieldType::SoundVolumeMusic);
}
void OptionsManager::SetSoundVolumeEffect(float volume) {
  ChangeVolume(Instance()._soundVolEffect, volume, OptionFieldType::SoundVolumeEffect);
}

void OptionsManager::Save() {
  Settings::SetText("smute", Format("{0}", _soundIsMute));
  Settings::SetFloat("smu", _soundVolMusic);
  Settings::SetFloat("sme", _soundVolEffect);
  Settings::Save();
}
void OptionsManager::Load() {
  if (Settings::Has("smute")) {
    const std::string flag = engine::ToLower(engine::Trim(Settings::GetText("smute")));
    if (flag == "true" || flag == "false") {
      SetSoundIsMute(flag == "true");
    } else {
      engine::Log::Error("[OptionsManager.Load] The flag smute can't be read");
    }
  }
  if (Settings::Has("smu")) {
    SetSoundVolumeMusic(Settings::GetFloat("smu"));
  }
  if (Settings::Has("sme")) {
    SetSoundVolumeEffect(Settings::GetFloat("sme"));
  }
}
