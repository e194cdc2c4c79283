/*
 * Turns a sound type into a path and has SoundManager play it on the source for effects, while the
 * music loops on a source of its own. Playing and stopping fetch the manager through Sounds(),
 * which sets it up when a source is lacking. UISoundPlayer is a component that plays its one sound
 * on request or on being enabled.
 */
#include "ui/framework/widgets/UISounds.h"

#include <array>
#include <string_view>

#include "foundation/SoundManager.h"

namespace {

constexpr std::string_view FOLDER_PATH = "UI Sounds/";

// In the order of UISounds::SoundType.
constexpr std::array<std::string_view, 15> FILES{
    "ui_btn_cancel",    "ui_btn_equip",     "ui_btn_main",      "ui_btn_money",    "ui_btn_money_v2",
    "ui_btn_play",      "ui_btn_secondary", "ui_enter_room_v2", "ui_message",      "ui_popup_error",
    "ui_popup_good_v5", "ui_use_equip",     "case_open",        "contract_reward", "room_found"};

// The first screens make sounds before the game has loaded.
SoundManager& Sounds() {
  SoundManager& sounds = SoundManager::Instance();
  if (!sounds.UIEffectsSource() || !sounds.UIMusicSource()) {
    sounds.Init();
  }
  return sounds;
}

}  // namespace

std::string UISounds::GetSoundByType(SoundType soundType) {
  // The enum value is the index: BtnMoney_second is 4 and gives "UI Sounds/ui_btn_money_v2". A
  // value past the table makes at() throw.
  return std::string(FOLDER_PATH).append(FILES.at(static_cast<std::size_t>(soundType)));
}

void UISounds::PlaySoundByEvent(SoundType type) {
  SoundManager& sounds = Sounds();
  sounds.PlayEffect(sounds.UIEffectsSource(), GetSoundByType(type), AudioPlayMode::Play, 1);
}

void UISounds::PlayMusic() {
  SoundManager& sounds = Sounds();
  sounds.PlayMusic(sounds.UIMusicSource(), std::string(FOLDER_PATH) + "MusicTheme", AudioPlayMode::PlayLoop);
}

void UISounds::StopMusic() {
  SoundManager& sounds = Sounds();
  sounds.StopCurrentSound(sounds.UIMusicSource());
}

namespace GameUI {

REGISTER(UISoundPlayer)

void UISoundPlayer::OnEnabled() {
  if (playOnEnable) {
    Play();
  }
}

}  // namespace GameUI
