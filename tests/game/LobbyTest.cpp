#include "tests/support/GameTest.h"
#include "ui/menu/CustomLanguageManager.h"

namespace {

using LobbyTest = test::GameTest;

TEST_F(LobbyTest, Look) {
  Launch();
  Screenshot("Lobby");
  Player.Tap("Lobby/Modes");
  Player.Wait(1);
  Screenshot("Modes");
  Player.Tap("Start");
  Player.WaitForScene("LoadingBattle");
}

}  // namespace
