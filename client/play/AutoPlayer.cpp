/*
 * Turns steps such as a tap, a drag or a held key into input for the engine, and runs the frames
 * that they take. Sight finds things by name, and InputQueue takes the input. Waiting rests on
 * Await and movement over time on Spread; both run their frames through RunFrames, which throws
 * StepFailed once the game has ended. A finger stays in _fingers from Press to Lift under the name
 * it was pressed by, so Slide and Lift need that same name.
 */
#include "client/play/AutoPlayer.h"

#include <filesystem>

#include "client/play/Sight.h"
#include "engine/core/App.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/render/Screen.h"
#include "engine/text/Format.h"
#include "engine/ui/ScrollView.h"

namespace client {

using namespace engine;

namespace {

// A finger that rests so long before it is lifted throws no list.
constexpr float REST_SECONDS = 0.2f;

std::string Quoted(std::string_view text) {
  return "\"" + std::string(text) + "\"";
}

Key KeyNamed(const std::string& name) {
  static const std::map<std::string, Key> KEYS = {
      {"space", Key::Space},     {"escape", Key::Escape},     {"return", Key::Return}, {"tab", Key::Tab},
      {"shift", Key::LeftShift}, {"ctrl", Key::LeftCtrl},     {"alt", Key::LeftAlt},   {"backspace", Key::Backspace},
      {"up", Key::Up},           {"down", Key::Down},         {"left", Key::Left},     {"right", Key::Right},
      {"pageup", Key::PageUp},   {"pagedown", Key::PageDown}, {"mouse0", Key::Mouse0}, {"mouse1", Key::Mouse1},
      {"mouse2", Key::Mouse2}};
  // A single character needs no entry in the table; KeyOf takes it below.
  if (name.size() != 1 && !KEYS.contains(name)) {
    throw StepFailed("There is no key " + Quoted(name));
  }
  return name.size() == 1 ? KeyOf(name[0]) : KEYS.at(name);
}

}  // namespace

void AutoPlayer::RunFrames(int count) {
  for (int i = 0; i < count; ++i) {
    if (App::HasQuit()) {
      throw StepFailed("The game has ended");
    }
    _runFrame();
  }
}

// The condition is tested before the time, so one that holds already costs no frame, and one that
// comes true in the last frame still counts.
bool AutoPlayer::Await(const std::function<bool()>& holds, float seconds) {
  for (float left = seconds; !holds(); left -= Time::UnscaledFrame()) {
    if (left <= 0) {
      return false;
    }
    RunFrames(1);
  }
  return true;
}

void AutoPlayer::Spread(float seconds, const std::function<void(float)>& step) {
  for (float left = 1; left > 0;) {
    // The last part is cut to what is left, so the parts add up to the whole: 0.25 s in frames of
    // 0.1 s gives 0.4, 0.4 and 0.2. The least of 0.001 s lets the loop end even if frames take no
    // time, and 0 seconds puts everything into one frame.
    const float part = seconds <= 0 ? 1 : std::min(left, std::max(Time::UnscaledFrame(), 0.001f) / seconds);
    step(part);
    left -= part;
    RunFrames(1);
  }
}

// ---- fingers

// What still glides would slip from under the finger.
Vec2 AutoPlayer::Reach(std::string_view what) {
  std::optional<Vec2> pixel;
  const auto rests = [&] {
    // The first look has nothing to compare with, so at least one frame passes before a thing
    // counts as resting.
    const std::optional<Vec2> before = std::exchange(pixel, Sight::Locate(what));
    return before && pixel && Distance(*before, *pixel) < 1;
  };
  // What can be reached but never rests is touched where it was last seen; only what can't be
  // reached at the end fails.
  if (!Await(rests, PATIENCE) && !pixel) {
    throw StepFailed(Quoted(what) + " " + Sight::ObstacleOf(what));
  }
  return *pixel;
}

AutoPlayer::Finger& AutoPlayer::FingerOn(std::string_view what) {
  const auto found = _fingers.find(what);
  if (found == _fingers.end()) {
    throw StepFailed("No finger is on " + Quoted(what));
  }
  return found->second;
}

void AutoPlayer::Press(std::string_view what) {
  if (_fingers.contains(what)) {
    throw StepFailed("A finger is on " + Quoted(what) + " already");
  }
  // Ids start again at 1 when no finger is down. Otherwise they go on rising: if 1 is lifted while
  // 2 stays, the next is 3 and can't clash with 2.
  _lastFinger = _fingers.empty() ? 1 : _lastFinger + 1;
  const Finger finger{_lastFinger, Reach(what)};
  _fingers.emplace(what, finger);
  InputQueue::FingerDown(finger.Id, finger.Pixel);
  RunFrames(2);
}

void AutoPlayer::Slide(std::string_view what, const Vec2& way, float seconds) {
  // The reference holds while frames run, as a map leaves its other entries in place; the new
  // pixel is thus kept for the next Slide and for Lift.
  Finger& finger = FingerOn(what);
  Spread(seconds, [&](float part) {
    finger.Pixel += way * part;
    InputQueue::FingerMoved(finger.Id, finger.Pixel);
  });
}

void AutoPlayer::Lift(std::string_view what) {
  // A copy, since the entry is erased before its id and pixel are used.
  const Finger finger = FingerOn(what);
  _fingers.erase(std::string(what));
  InputQueue::FingerUp(finger.Id, finger.Pixel);
  // Not through RunFrames, which would throw if the press had already ended the game.
  _runFrame();  // which may end the game
}

void AutoPlayer::Tap(std::string_view what) {
  Press(what);
  Lift(what);
}

void AutoPlayer::Drag(std::string_view what, const Vec2& way, float seconds) {
  Press(what);
  Slide(what, way, seconds);
  // Without this rest the list would glide on after the finger is lifted.
  Wait(REST_SECONDS);
  Lift(what);
}

void AutoPlayer::ScrollTo(std::string_view what) {
  constexpr int MOST_DRAGS = 60;
  constexpr float LONGEST_WAY = 240;
  Ref<Object> row;
  const auto isInList = [&] {
    for (const Ref<Object>& object : Sight::Matches(what)) {
      // Keeps the first active match that lies in a list, also over later frames; matches outside
      // lists are passed over.
      row = !row && object->ActiveInHierarchy() && object->GetInParents<ScrollView>() ? object : row;
    }
    return row && Sight::PixelOf(*row);
  };
  WaitUntil(isInList, Quoted(what) + " stands in a list");
  const Ref<ScrollView> list = row->GetInParents<ScrollView>();
  for (int drag = 0; drag < MOST_DRAGS && !list->Panel()->Shows(row->Position()); ++drag) {
    const Vec2 middle = Sight::PixelOf(list->Owner()).value();
    const Vec2 way = middle - Sight::PixelOf(*row).value();
    // The finger goes the way that the row has to go to the middle, at most 240 pixels at a time:
    // a row 600 pixels below is pulled up by 240, then measured again.
    Drag(Format("{0},{1}", middle.x, middle.y), way * std::min(1.0f, LONGEST_WAY / way.Length()), 0.1f);
  }
  // If the drags were not enough, this is what fails.
  WaitFor(what);
}

// ---- keyboard and mouse

void AutoPlayer::Type(std::string_view text) {
  InputQueue::Type(text);
  RunFrames(2);
}

void AutoPlayer::SetKeys(std::string_view keys, bool down) {
  std::istringstream names{std::string(keys)};
  for (std::string name; names >> name;) {
    const Key key = KeyNamed(name);
    // Mouse buttons stand at the end of the keys and are counted from Mouse0, which is button 0.
    if (key >= Key::Mouse0) {
      InputQueue::MouseButton(static_cast<int>(key) - static_cast<int>(Key::Mouse0), down);
    } else {
      InputQueue::SetKey(key, down);
    }
  }
  // One frame for all the names together, so "shift w" goes down in the same frame.
  RunFrames(1);
}

void AutoPlayer::Hold(std::string_view keys, float seconds) {
  SetKeys(keys, true);
  // With 0 seconds this runs no frame, but the keys are still down for the one that SetKeys runs.
  Wait(seconds);
  SetKeys(keys, false);
}

void AutoPlayer::MoveMouse(const Vec2& way, float seconds) {
  Spread(seconds, [&](float part) {
    // A locked cursor stays where it is, and only the movement is told.
    InputQueue::MouseMoved(Input::PointerPosition() + (App::CursorLocked() ? Vec2() : way * part), way * part);
  });
}

// ---- eyes

bool AutoPlayer::Sees(std::string_view what) {
  return static_cast<bool>(Sight::Find(what));
}

bool AutoPlayer::CanTap(std::string_view what) {
  return Sight::Locate(what).has_value();
}

std::string AutoPlayer::Read(std::string_view what) {
  WaitFor(what);
  // No frame runs between the end of the wait and this second look, so it finds what the wait
  // found.
  return Sight::TextOf(*Sight::Find(what));
}

void AutoPlayer::WaitForText(std::string_view what, const std::string& text) {
  const auto showsIt = [&] {
    const engine::Ref<engine::Object> shown = Sight::Find(what);
    // The whole text must be equal; a part of it isn't enough.
    return shown && Sight::TextOf(*shown) == text;
  };
  WaitUntil(showsIt, std::string(what) + " shows " + text);
}

void AutoPlayer::Wait(float seconds) {
  // The condition never holds, so only time ends this. The millisecond taken off keeps a tiny rest
  // from rounding from costing one more frame.
  Await([] { return false; }, seconds - 0.001f);
}

void AutoPlayer::WaitUntil(const std::function<bool()>& holds, std::string_view description, float seconds) {
  if (!Await(holds, seconds)) {
    throw StepFailed(Format("Waited {0} s in vain until {1}", seconds, std::string(description)));
  }
}

void AutoPlayer::WaitFor(std::string_view what, float seconds) {
  WaitUntil([what] { return Sees(what); }, Quoted(what) + " is seen", seconds);
}

void AutoPlayer::WaitUntilGone(std::string_view what, float seconds) {
  // What hasn't appeared yet counts as gone too, and then this returns at once.
  WaitUntil([what] { return !Sees(what); }, Quoted(what) + " is gone", seconds);
}

void AutoPlayer::GoToLobby(float seconds) {
  static constexpr std::array WAYS_ON = {"BattleResultsPopup/Decline",
                                         "BattleResultsPopup/Continue",
                                         "DailyRewardPopup/Take",
                                         "SeasonPassRewardPopup/Continue",
                                         "NewLeaguePopup/Continue",
                                         "NewLevelVideoPopup/Close",
                                         "NewLevelPopup/Take",
                                         "NewAvailableEquipmentPopup/Continue",
                                         "RateUsPopup/Later",
                                         "NewMedalPopup/Continue",
                                         "CompleteAchievmentsPopup/Close",
                                         "SeasonLevelUpPopup/Close",
                                         "SpecialOfferPopup/Close",
                                         "OnlyTodayBankSetPopup/Close",
                                         "ChestOpening/Take",
                                         "RewardPopup/Ok"};
  constexpr float GLANCE = 0.25f;
  // Longer than the menu takes to look for news again.
  constexpr float QUIET = 1.25f;
  // The lobby must be free at five glances in a row, 5 * 0.25 = 1.25 s; a popup that covers it
  // sets the count back to 0.
  for (float free = 0, end = engine::Time::Now() + seconds; free < QUIET; Wait(GLANCE)) {
    if (engine::Time::Now() > end) {
      throw StepFailed("Waited in vain until the lobby is free");
    }
    free = CanTap("Lobby/Battle") || CanTap("Squad/Leave") ? free + GLANCE : 0;
    // A way on is sought only while the lobby isn't free. The first in the list that a finger
    // reaches is tapped; if there is none, the next glance looks again.
    if (const auto way = free > 0 ? WAYS_ON.end() : std::ranges::find_if(WAYS_ON, CanTap); way != WAYS_ON.end()) {
      Tap(*way);
    }
  }
}

void AutoPlayer::WaitForScene(std::string_view name, float seconds) {
  WaitUntil([name] { return Scene::Active().Name() == name; }, "the scene is " + Quoted(name), seconds);
}

// Without a screen only this one frame is drawn.
void AutoPlayer::Screenshot(const std::string& file) {
  // Asked before a screen is opened, so that only one opened here is closed again.
  const bool opens = Screen::Current() == Screen::Kind::None;
  if (opens &&
      Screen::Open(Screen::Kind::Offscreen, App::ScreenWidth(), App::ScreenHeight(), {}) == Screen::Kind::None) {
    throw StepFailed("Nothing can be drawn here");
  }
  // The picture needs a frame drawn after the screen was opened.
  RunFrames(1);
  const std::shared_ptr<Image> picture = Screen::Capture();
  if (opens) {
    Screen::Close();
  }
  // A bare file name has no parent folder to create; made absolute, it has the current one.
  std::filesystem::create_directories(std::filesystem::absolute(file).parent_path());
  Screen::SavePng(*picture, file);
}

}  // namespace client
