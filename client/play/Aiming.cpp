/*
 * Measures how far the local player's camera must turn to face an object, and sends mouse
 * movements until little of that turn is left or something awaited is seen. Each frame starts from
 * a new measurement, so what one movement misses goes into the next.
 */
#include "client/play/Aiming.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/hud/BattleUIManager.h"
#include "client/play/Sight.h"
#include "engine/render/Camera.h"

namespace client {

namespace {

// Less than the whole turn at the highest sensitivity.
constexpr float PIXELS_PER_DEGREE = 3;
constexpr float IN_THE_SIGHTS = 0.5f;  // degrees

// x is the angle from +z towards +x, y the one above the horizon: (1, 0, 1) gives (45, 0).
engine::Vec2 Bearing(const engine::Vec3& way) {
  return engine::Vec2(std::atan2(way.x, way.z), std::atan2(way.y, std::hypot(way.x, way.z))) * engine::DEGREES;
}

}  // namespace

engine::Vec2 Aiming::TurnTo(std::string_view name) {
  const auto ui = GameUI::Battle::BattleUIManager::Instance();
  const std::vector<engine::Ref<engine::Object>> found = Sight::Matches(name);
  if (!ui || !ui->IsReady() || found.empty()) {
    throw StepFailed("There is no \"" + std::string(name) + "\" to aim at");
  }
  const engine::Object& eye = ui->HUD()->LocalPlayer()->Camera()->Owner();
  const engine::Vec2 now = Bearing(eye.Forward());
  const engine::Vec2 wanted = Bearing(found.front()->Position() - eye.Position());
  // Headings wrap round, so they need AngleDifference; heights stay within -90 to 90 and subtract
  // plainly.
  return {engine::AngleDifference(now.x, wanted.x), wanted.y - now.y};
}

void Aiming::WithMouse(AutoPlayer& player, std::string_view name, std::string_view untilSeen) {
  const auto isDone = [&] {
    const engine::Vec2 turn = TurnTo(name);
    // With something to wait for, the angle no longer ends the aiming.
    if (untilSeen.empty() ? turn.Length() < IN_THE_SIGHTS : AutoPlayer::Sees(untilSeen)) {
      return true;
    }
    engine::InputQueue::MouseMoved(engine::Input::PointerPosition(), turn * PIXELS_PER_DEGREE);
    return false;
  };
  player.WaitUntil(isDone, "aiming at \"" + std::string(name) + "\" is done", 6 * AutoPlayer::PATIENCE);
}

}  // namespace client
