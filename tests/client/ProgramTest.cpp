#include "client/Program.h"

#include <cstdlib>
#include <filesystem>

#include "tests/support/Support.h"

// Where a player's files lie when he starts the game.
class ProgramTest : public test::EngineTest {
 protected:
  // One frame, in a process of its own. Who reads its output ends first, as when Ctrl+C ends a whole pipe.
  void Play() {
    const std::string tests = std::filesystem::read_symlink("/proc/self/exe");
    const std::string command = "XDG_DATA_HOME=" + Folder() + " " + tests + " --client --headless --verbose --frames 1";
    ASSERT_EQ(pclose(popen(command.c_str(), "r")), 0);
  }
  bool Has(const std::string& path) const { return std::filesystem::exists(Folder() + path); }
};

TEST_F(ProgramTest, WhoPlayedBeforeTheGameHadANameKeepsHisFiles) {
  WriteFile("game/save", "of another program");
  Play();
  EXPECT_TRUE(Has("shooter/client.log"));
  EXPECT_TRUE(Has("game/save"));

  std::filesystem::remove_all(Folder() + "shooter");
  WriteFile("game/client.log", "");
  WriteFile("game/device", "his account");
  Play();
  EXPECT_TRUE(Has("shooter/device"));
  EXPECT_FALSE(Has("game"));

  WriteFile("game/client.log", "");
  Play();
  EXPECT_TRUE(Has("shooter/device")) << "only once";
  EXPECT_TRUE(Has("game"));
}
