/*
 * Checks what the client arranges before play: the engine's layer names and collision rules, and
 * the control defaults for a desk. The options live in the OptionsManager singleton, so each step
 * of the second test builds on the one before.
 */
#include "client/Setup.h"

#include "client/DeskControls.h"
#include "data/OptionsManager.h"
#include "engine/core/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/settings/Settings.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"

class SetupTest : public test::EngineTest {};

TEST_F(SetupTest, TheEngineKnowsTheGamesLayers) {
  using engine::Physics;
  client::SetUp("content");
  EXPECT_EQ(engine::Layers::NameOf(GameLayers::AI_RESERVE_8), "AIReserve8");
  EXPECT_EQ(Physics::DefaultMask(), ~(1 << GameLayers::IGNORE_RAYCAST));
  EXPECT_TRUE(Physics::Collides(GameLayers::AI_RESERVE_1, GameLayers::DEFAULT));
  EXPECT_FALSE(Physics::Collides(GameLayers::IGNORE_PHYSICS, GameLayers::IGNORE_RAYCAST));
}

TEST_F(SetupTest, AMouseAimsWhileItsButtonIsHeldUntilThePlayerChoosesOtherwise) {
  client::DeskControls::SetDefaultOptions();
  EXPECT_FALSE(OptionsManager::EnableAutoshot());
  EXPECT_EQ(OptionsManager::ZoomMode(), ZoomMode::Hold);
  OptionsManager::SetZoomMode(ZoomMode::Press);
  OptionsManager::Instance().Save();
  // Putting the defaults back before Load proves that the saved Press wins over them.
  client::DeskControls::SetDefaultOptions();
  OptionsManager::Instance().Load();
  EXPECT_EQ(OptionsManager::ZoomMode(), ZoomMode::Press);

  OptionsManager::SetEnableAutoshot(true);
  // The reset returns to the desk defaults, so the autoshot switch and the saved Press are both
  // dropped.
  OptionsManager::ResetGameSettings();
  EXPECT_FALSE(OptionsManager::EnableAutoshot()) << "as the game began";
  EXPECT_EQ(OptionsManager::ZoomMode(), ZoomMode::Hold);
}
