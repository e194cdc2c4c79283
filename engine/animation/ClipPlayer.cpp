/*
 * Plays clips of a library by name and fades them over one another. A hook steps the enabled
 * players in the Animate stage: a step moves the times on, calls the clips' methods, starts a
 * waiting clip when its turn comes, shows the pose and only then drops what has ended. _playing
 * runs from the lowest clip to the topmost, and _lasting keeps the states that are found again by
 * name.
 */
#include "engine/animation/ClipPlayer.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Frame.h"
#include "engine/core/Time.h"

namespace engine {

REGISTER(ClipPlayer)

namespace {

std::vector<Ref<ClipPlayer>>& Live() {
  static std::vector<Ref<ClipPlayer>> players;
  return players;
}

const FrameHook animate(Frame::Stage::Animate, [] {
  // By index and with the size asked anew, since a step may enable players and so lengthen the
  // list. OnDisabled only empties a place, which keeps the others where they are until the loop is
  // over.
  for (std::size_t i = 0; i < Live().size(); ++i) {
    if (const Ref<ClipPlayer> player = Live()[i]) {
      player->Step(Time::Frame());
    }
  }
  std::erase_if(Live(), [](const Ref<ClipPlayer>& player) { return !player; });
});

}  // namespace

void ClipPlayer::OnEnabled() {
  Live().push_back(Ref<ClipPlayer>(this));
}

void ClipPlayer::OnDisabled() {
  std::replace(Live().begin(), Live().end(), Ref<ClipPlayer>(this), Ref<ClipPlayer>());
}

void ClipPlayer::SetLibrary(const Ref<ClipLibrary>& library) {
  Stop();
  _library = library;
  // These states and the rig belong to the old library's clips; ShowPose binds a new rig when it
  // next needs one.
  _lasting.clear();
  _rig = nullptr;
}

std::shared_ptr<AnimationClip> ClipPlayer::Clip(std::string_view name) const {
  return _library ? _library->Find(name) : nullptr;
}

Ref<ClipState> ClipPlayer::State(std::string_view name) {
  for (const std::shared_ptr<ClipState>& state : _lasting) {
    if (state->Clip()->Name() == name) {
      return state.get();
    }
  }
  std::shared_ptr<AnimationClip> clip = Clip(name);
  return clip == nullptr ? nullptr : _lasting.emplace_back(std::make_shared<ClipState>(std::move(clip))).get();
}

bool ClipPlayer::Play(std::string_view name) {
  const Ref<ClipState> wanted = State(name);
  _waiting.clear();
  // An unknown name stops the others too. The wanted clip goes on from the Time that its state
  // holds.
  _playing.clear();
  std::copy_if(_lasting.begin(), _lasting.end(), std::back_inserter(_playing),
               [&](const std::shared_ptr<ClipState>& state) { return wanted == state.get(); });
  return static_cast<bool>(wanted);
}

void ClipPlayer::Stop() {
  _waiting.clear();
  for (const std::shared_ptr<ClipState>& state : std::exchange(_playing, {})) {
    state->Time = 0;
  }
}

Ref<ClipState> ClipPlayer::CrossFadeQueued(std::string_view name, float fade, ClipStart mode) {
  std::shared_ptr<AnimationClip> clip = Clip(name);
  if (clip == nullptr) {
    return {};
  }
  auto state = std::make_shared<ClipState>(std::move(clip));
  state->_fade = fade;
  state->_weight = _playing.empty() ? 1 : 0;
  const bool waits = mode == ClipStart::AfterOthers && !_playing.empty();
  return (waits ? _waiting : _playing).emplace_back(std::move(state)).get();
}

void ClipPlayer::Step(float seconds) {
  const auto isNearEnd = [](const std::shared_ptr<ClipState>& state, float rest) {
    // A looping clip never counts as ending. One of 2 s that doesn't loop lets a waiting clip with
    // a fade of 0.3 s begin at 1.7 s.
    return !state->_clip->Loops() && state->Speed > 0 && state->Time + rest >= state->_clip->Length();
  };
  // A copy: the methods that clips call may stop and start others.
  for (const std::shared_ptr<ClipState>& state : States(_playing)) {
    const float from = state->Time;
    state->Time += seconds * state->Speed;
    state->_weight = state->_fade > 0 ? std::min(state->_weight + seconds / state->_fade, 1.0f) : 1;
    if (state->Time > from) {
      // Begins just before 0, so that a call at the very start of the clip is made.
      state->_clip->FireEvents(Owner(), from > 0 ? from : -1e-6, state->Time);
    }
  }
  if (!_waiting.empty() && std::all_of(_playing.begin(), _playing.end(), [&](const std::shared_ptr<ClipState>& state) {
        return isNearEnd(state, _waiting.front()->_fade);
      })) {
    _playing.push_back(std::move(_waiting.front()));
    _waiting.erase(_waiting.begin());
  }
  ShowPose();
  const auto covering = std::find_if(_playing.rbegin(), _playing.rend(),
                                     [](const std::shared_ptr<ClipState>& state) { return state->_weight >= 1; });
  // Of three clips with the middle one at full weight, covered is 1 and the lowest goes; with none
  // at full weight it is 0.
  const std::ptrdiff_t covered = std::max<std::ptrdiff_t>(_playing.rend() - covering - 1, 0);
  std::ptrdiff_t place = 0;
  std::erase_if(_playing, [&](const std::shared_ptr<ClipState>& state) {
    const bool ends = place++ < covered || isNearEnd(state, 0);
    // A lasting state must begin anew when it is played again.
    state->Time = ends ? 0 : state->Time;
    return ends;
  });
}

void ClipPlayer::ShowPose() {
  if (_playing.empty()) {
    return;
  }
  if (_rig == nullptr) {
    _bones = BoneTable();
    // All clips are numbered before binding, so the rig covers the bones of any clip played later.
    for (const std::shared_ptr<AnimationClip>& clip : _library->Clips()) {
      _bones.NumbersOf(*clip);
    }
    _rig = std::make_unique<Rig>();
    _rig->Bind(Owner(), _bones);
  }
  Pose pose = _rig->Rest();
  const std::vector<char> everywhere(_bones.Names().size(), 1);
  for (const std::shared_ptr<ClipState>& state : _playing) {
    const AnimationClip& clip = *state->_clip;
    Pose top(_bones.Names().size());
    top.Add(clip, _bones.NumbersOf(clip), clip.Loops() ? std::fmod(state->Time, clip.Length()) : state->Time, 1,
            _rig->Rest());
    top.Finish();
    pose.Cover(top, state->_weight, everywhere);
  }
  _rig->Apply(pose);
}

}  // namespace engine
