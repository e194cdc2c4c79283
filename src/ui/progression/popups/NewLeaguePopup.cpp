/*
 * Shows the player's league, worked out from his trophies, next to the emblem of the league below
 * it, while tweens and a music clip play. Starting the clip lowers the menu's music, and StopMusic
 * undoes that. It is reached both from a touch and from disabling the popup, so it has to bear
 * being called twice.
 */
#include "engine/assets/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/input/Input.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Tween.h"
#include "foundation/SoundManager.h"
#include "profile/LocalUser.h"
#include "progression/LeagueManager.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/progression/popups/PlayerPlate.h"

using engine::Ref;

namespace GameUI::Popups {

// The old league's emblem gives way to the new one, to a fanfare. A touch cuts that short.
class NewLeaguePopup : public PopupInfo {
 public:
  void OnConfirmBtnClicked() { Destroy(); }

 protected:
  void OnEnabled() override {
    Fill();
    _isPlaying = true;
  }

  // The sound's source is enabled after the popup.
  void OnStarted() override { PlayMusic(); }

  void OnDisabled() override { StopMusic(); }

  void OnFrame() override {
    // The flag lets only the first touch through; later ones leave the tweens and the sound alone.
    if (_isPlaying && (engine::Input::TouchCount() > 0 || engine::Input::PointerDown())) {
      _isPlaying = false;
      for (const Ref<engine::Tween>& tween : _animation) {
        // Jumps to the tween's end before stopping it, or the emblems would freeze halfway.
        tween->Sample(1, true);
        tween->Stop();
      }
      StopMusic();
    }
  }

 private:
  void Fill() {
    _player.Fill();
    const LeagueManager& leagues = LeagueManager::Instance();
    const std::shared_ptr<League> league = leagues.CalculateLeague(LocalUser::Trophies());
    // Without a league the emblems, name and tint stay as they are, but the popup still opens.
    if (league == nullptr) {
      return;
    }
    _leagueTex->SetTexture(league->Ico());
    _leagueNameLoc->SetTerm(league->NameTerm());
    for (const Ref<engine::Widget>& widget : _tinted) {
      // Each widget keeps its own alpha and takes only the hue from the league.
      widget->SetColour(LeagueManager::GetLeagueColor(league).WithAlpha(widget->Alpha()));
    }
    // The lowest league has none before it, and the lookup's null then leads to the icon for no
    // league.
    const std::shared_ptr<League> previous = leagues.GetLeagueByItsIndex(league->Index() - 1);
    _prevLeagueTex->SetTexture(previous != nullptr ? previous->Ico() : NoLeagueIcon());
  }

  static Ref<engine::Texture> NoLeagueIcon() {
    // If the icon can't be loaded, that is logged and the general error icon is used.
    if (const auto icon = engine::Assets::Load<engine::Texture>("Gui/Icons/Leagues/0")) {
      return icon;
    }
    engine::Log::Error("Error! Cant find texture for league with index = 0");
    return engine::Assets::Load<engine::Texture>("Gui/Icons/errorIcon");
  }

  // The menu's music plays at half its volume meanwhile.
  void PlayMusic() {
    SoundManager& sounds = SoundManager::Instance();
    _loweredMusic = sounds.UIMusicSource();
    if (_loweredMusic) {
      // The volume is noted before it is halved: 0.8 goes down to 0.4, and StopMusic sets 0.8
      // again.
      _mainMusicVolume = _loweredMusic->Volume();
      _loweredMusic->SetVolume(_mainMusicVolume / 2);
    }
    sounds.PlayMusic(_audioSource, _clipName);
  }

  void StopMusic() {
    _audioSource->Stop();
    // The exchange empties the field, so a second call finds nothing to restore and can't
    // overwrite a volume set in the meantime. It also covers a popup disabled before its music
    // began.
    if (const Ref<engine::AudioSource> music = std::exchange(_loweredMusic, nullptr)) {
      music->SetVolume(_mainMusicVolume);
    }
  }

  PlayerPlate _player;
  Ref<engine::TextureWidget> _prevLeagueTex;
  Ref<engine::TextureWidget> _leagueTex;
  Ref<engine::LocalisedLabel> _leagueNameLoc;
  std::vector<Ref<engine::Widget>> _tinted;  // in the league's colour
  std::vector<Ref<engine::Tween>> _animation;
  Ref<engine::AudioSource> _audioSource;
  std::string _clipName;
  bool _isPlaying = false;
  Ref<engine::AudioSource> _loweredMusic;
  // Means something only while _loweredMusic is set.
  float _mainMusicVolume = 1;

  COMPONENT(NewLeaguePopup, PopupInfo)
  FIELDS(_player, _prevLeagueTex, _leagueTex, _leagueNameLoc, _tinted, _animation, _audioSource, _clipName)
  METHODS(OnConfirmBtnClicked)
};

REGISTER(NewLeaguePopup)

}  // namespace GameUI::Popups
