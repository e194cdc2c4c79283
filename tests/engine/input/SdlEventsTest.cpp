/*
 * Checks how SDL events become key codes, typed text, touches, window changes and the quit state.
 * The tests put hand-made events on SDL's own queue, and Run lets the engine take them up, after
 * which Input, App or SDL itself is asked for the result. Physical keys decide what the game sees
 * as pressed, while typed text follows the letter of the keyboard layout. Text input, the locked
 * cursor and full screen are state that SDL and the engine share, so they are checked after a
 * frame has brought both together.
 */
#include "engine/input/SdlEvents.h"

#include <SDL.h>

#include <cstring>

#include "engine/input/Input.h"
#include "engine/input/TouchKeyboard.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

// What the system reports, without a display.
class SdlEventsTest : public test::EngineTest {
 protected:
  // The hint must come before the video subsystem starts, since SDL chooses its driver then. The
  // screen of 800 by 600 is what finger positions are scaled to.
  SdlEventsTest() {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    App::SetScreen(800, 600);
    Run();
  }
  // SDL counts the starts of a subsystem, so each SDL_InitSubSystem needs this counterpart.
  ~SdlEventsTest() override { SDL_QuitSubSystem(SDL_INIT_VIDEO); }

  // The scancode says which physical key it is, the letter what it types in the current layout.
  // With letter 0 a key only counts as pressed and types nothing. SDL_PushEvent copies the event,
  // so a local one is enough.
  static void PushKey(SDL_Scancode place, Uint32 type = SDL_KEYDOWN, SDL_Keycode letter = 0, Uint16 held = 0) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.scancode = place;
    event.key.keysym.sym = letter;
    event.key.keysym.mod = held;
    SDL_PushEvent(&event);
  }
  static void PushText(const char* text, Uint32 type = SDL_TEXTINPUT) {
    SDL_Event event{};
    event.type = type;
    // SDL 2 keeps both texts in arrays of 32 bytes, so a text must fit there with its terminator.
    std::strcpy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, text);
    SDL_PushEvent(&event);
  }
  static void PushFocus(SDL_WindowEventID change) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = static_cast<Uint8>(change);
    SDL_PushEvent(&event);
  }
};

TEST_F(SdlEventsTest, KeysHaveTheirCodes) {
  const struct {
    SDL_Scancode Sdl;
    int Code;
  } cases[] = {{SDL_SCANCODE_W, 'w'},      {SDL_SCANCODE_1, '1'},        {SDL_SCANCODE_0, '0'},
               {SDL_SCANCODE_RETURN, 13},  {SDL_SCANCODE_TAB, 9},        {SDL_SCANCODE_SPACE, 32},
               {SDL_SCANCODE_SLASH, '/'},  {SDL_SCANCODE_ESCAPE, 27},    {SDL_SCANCODE_AC_BACK, 27},
               {SDL_SCANCODE_LSHIFT, 304}, {SDL_SCANCODE_LCTRL, 306},    {SDL_SCANCODE_PAGEUP, 280},
               {SDL_SCANCODE_UP, 273},     {SDL_SCANCODE_PAGEDOWN, 281}, {SDL_SCANCODE_KP_0, 256},
               {SDL_SCANCODE_KP_9, 265},   {SDL_SCANCODE_KP_ENTER, 271}, {SDL_SCANCODE_F12, 293}};
  // Each key is let go before the next one goes down. Escape and the Back key share the code 27,
  // so a key left down would blur the case after it.
  for (const auto& c : cases) {
    PushKey(c.Sdl);
    Run();
    EXPECT_TRUE(Input::KeyDown(static_cast<Key>(c.Code))) << c.Code;
    PushKey(c.Sdl, SDL_KEYUP);
    Run();
    EXPECT_FALSE(Input::KeyHeld(static_cast<Key>(c.Code))) << c.Code;
  }
}

TEST_F(SdlEventsTest, AKeyStaysTheSameWhenTheLanguageChanges) {
  PushKey(SDL_SCANCODE_W, SDL_KEYDOWN, 0x446);  // a Russian keyboard has another letter there
  Run();
  EXPECT_TRUE(Input::KeyDown(KeyOf('w')));
  // The layout has changed while the key was down, so the release carries another letter than the
  // press. If letters decided, the key would stay held for good.
  PushKey(SDL_SCANCODE_W, SDL_KEYUP, SDLK_w);
  Run();
  EXPECT_FALSE(Input::KeyHeld(KeyOf('w')));
  // What ends a text goes by what the key types.
  PushKey(SDL_SCANCODE_CAPSLOCK, SDL_KEYDOWN, SDLK_ESCAPE);
  Run();
  EXPECT_EQ(Input::TypedText(), "\x1b");
}

TEST_F(SdlEventsTest, ShiftChangesWhatTabAndReturnType) {
  for (const Uint16 held : {KMOD_NONE, KMOD_LSHIFT}) {
    PushKey(SDL_SCANCODE_TAB, SDL_KEYDOWN, SDLK_TAB, held);
    PushKey(SDL_SCANCODE_RETURN, SDL_KEYDOWN, SDLK_RETURN, held);
  }
  Run();
  // The first round, without Shift, types \t and \n, the second types \f and \v.
  EXPECT_EQ(Input::TypedText(), "\t\n\f\v");
}

// An input method would take the keys that he plays with.
TEST_F(SdlEventsTest, LettersAreTextOnlyWhileOneWrites) {
  EXPECT_FALSE(SDL_IsTextInputActive());
  Input::SetWriting(true);
  Run();
  EXPECT_TRUE(SDL_IsTextInputActive());
  Input::SetWriting(false);
  Run();
  EXPECT_FALSE(SDL_IsTextInputActive());

  // An open keyboard switches text input on by itself, without SetWriting.
  const auto keyboard = TouchKeyboard::Open("");
  Run();
  EXPECT_TRUE(SDL_IsTextInputActive());
  keyboard->Cancel();
  Run();
  EXPECT_FALSE(SDL_IsTextInputActive());
}

TEST_F(SdlEventsTest, AWordComesBeforeTheKeyThatEndsIt) {
  // D goes down here and its release is never pushed. The last check of the test depends on that.
  PushKey(SDL_SCANCODE_D);
  Run();
  Input::SetWriting(true);
  Run();
  // A word that is still being composed shows as unfinished text and isn't typed yet.
  PushText("vie", SDL_TEXTEDITING);
  Run();
  EXPECT_EQ(Input::UnfinishedText(), "vie");
  EXPECT_EQ(Input::TypedText(), "");

  // As an input method tells it.
  PushKey(SDL_SCANCODE_RETURN, SDL_KEYDOWN, SDLK_RETURN);
  PushKey(SDL_SCANCODE_RETURN, SDL_KEYUP, SDLK_RETURN);
  PushText("viê");
  PushText("", SDL_TEXTEDITING);
  // Who types fast has the next letter in the same frame.
  PushKey(SDL_SCANCODE_W, SDL_KEYDOWN, SDLK_w);
  PushText("w");
  PushKey(SDL_SCANCODE_TAB, SDL_KEYDOWN, SDLK_TAB);
  Run();
  // The word viê moves ahead of the Return that was reported before it, because that Return ended
  // it. The w belongs to a key pressed after Return and stays behind it.
  EXPECT_EQ(Input::TypedText(), "viê\nw\t");
  EXPECT_EQ(Input::UnfinishedText(), "");

  // It may have kept to itself that a key went up.
  Input::SetWriting(false);
  Run();
  EXPECT_FALSE(Input::KeyHeld(KeyOf('d')));
}

TEST_F(SdlEventsTest, AKeyIsLetGoAtOnceHoweverLongItWasHeld) {
  for (int report = 0; report < 5; ++report) {  // in one slow frame
    PushKey(SDL_SCANCODE_W);
  }
  Run();
  EXPECT_TRUE(Input::KeyHeld(KeyOf('w')));
  // A further down report for a held key is no new press, so the release works in this same frame.
  // If each report counted as a press, they would be spread over frames and the key would seem
  // held long after it was let go.
  PushKey(SDL_SCANCODE_W);
  PushKey(SDL_SCANCODE_W, SDL_KEYUP);
  Run();
  EXPECT_FALSE(Input::KeyHeld(KeyOf('w')));
}

TEST_F(SdlEventsTest, F11CoversTheScreenAndGivesItBack) {
  SDL_Window* window = SDL_CreateWindow("", 0, 0, 320, 180, 0);
  for (const bool isFull : {true, false}) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    // The event names its window, and that is the one to be switched.
    event.key.windowID = SDL_GetWindowID(window);
    event.key.keysym.scancode = SDL_SCANCODE_F11;
    SDL_PushEvent(&event);
    // The same event again, now as a repeat. If it switched too, the window would be back where it
    // started before the check.
    event.key.repeat = 1;  // it is held
    SDL_PushEvent(&event);
    Run();
    EXPECT_EQ((SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN) != 0, isFull);
  }
  SDL_DestroyWindow(window);
}

TEST_F(SdlEventsTest, ThePointerIsCaughtOnlyWithTheFocus) {
  App::SetCursorLocked(true);
  PushKey(SDL_SCANCODE_W);
  InputQueue::FingerDown(1, {10, 10});
  Run();
  PushFocus(SDL_WINDOWEVENT_FOCUS_LOST);
  Run();
  EXPECT_FALSE(App::CursorLocked());
  // Without the focus this request has no effect yet. When the focus returns, the cursor is locked
  // with no further call.
  App::SetCursorLocked(true);  // the game goes on and asks for it in each frame
  Run();
  EXPECT_FALSE(App::CursorLocked());
  EXPECT_FALSE(Input::KeyHeld(KeyOf('w')));
  EXPECT_EQ(Input::TouchCount(), 0);
  PushFocus(SDL_WINDOWEVENT_FOCUS_GAINED);
  Run();
  EXPECT_TRUE(App::CursorLocked());
}

TEST_F(SdlEventsTest, FingersCountFromTheBottomLeft) {
  SDL_Event event{};
  event.type = SDL_FINGERDOWN;
  event.tfinger.fingerId = 1234567890123;
  event.tfinger.x = 0.25f;
  event.tfinger.y = 0.25f;
  SDL_PushEvent(&event);
  Run();
  ASSERT_EQ(Input::TouchCount(), 1);
  // SDL gives fractions of the window counted from the top left. Here x is 0.25 * 800 = 200 and y
  // is (1 - 0.25) * 600 = 450.
  EXPECT_EQ(Input::GetTouch(0).Position, Vec2(200, 450));
  // The long id of SDL comes out as a small number, and the release with the same long id must
  // find the same touch.
  EXPECT_EQ(Input::GetTouch(0).FingerId, 1);
  event.type = SDL_FINGERUP;
  SDL_PushEvent(&event);
  // One frame shows the finger as ended, the next is without it.
  Run(2);
  EXPECT_EQ(Input::TouchCount(), 0);
}

TEST_F(SdlEventsTest, ClosingTheWindowQuits) {
  SDL_Event event{};
  event.type = SDL_QUIT;
  SDL_PushEvent(&event);
  Run();
  EXPECT_TRUE(App::HasQuit());
}

}  // namespace
