#include "engine/input/SdlEvents.h"

#include <SDL.h>

#include "engine/input/Input.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

// What the system reports, without a display.
class SdlEventsTest : public test::EngineTest {
 protected:
  SdlEventsTest() {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    App::SetScreen(800, 600);
    Run();
  }
  ~SdlEventsTest() override { SDL_QuitSubSystem(SDL_INIT_VIDEO); }

  static void PushKey(SDL_Keycode key, Uint32 type = SDL_KEYDOWN) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.sym = key;
    SDL_PushEvent(&event);
  }
};

TEST_F(SdlEventsTest, KeysHaveTheirCodes) {
  const struct {
    SDL_Keycode Sdl;
    int Code;
  } cases[] = {{SDLK_w, 'w'},     {SDLK_ESCAPE, 27},  {SDLK_AC_BACK, 27},   {SDLK_LSHIFT, 304},
               {SDLK_LCTRL, 306}, {SDLK_PAGEUP, 280}, {SDLK_PAGEDOWN, 281}, {SDLK_UP, 273},
               {SDLK_KP_0, 256},  {SDLK_KP_9, 265},   {SDLK_F12, 293}};
  for (const auto& c : cases) {
    PushKey(c.Sdl);
    Run();
    EXPECT_TRUE(Input::KeyDown(static_cast<Key>(c.Code))) << c.Code;
    PushKey(c.Sdl, SDL_KEYUP);
    Run();
    EXPECT_FALSE(Input::KeyHeld(static_cast<Key>(c.Code))) << c.Code;
  }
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
  EXPECT_EQ(Input::GetTouch(0).Position, Vec2(200, 450));
  EXPECT_EQ(Input::GetTouch(0).FingerId, 1);
  event.type = SDL_FINGERUP;
  SDL_PushEvent(&event);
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
