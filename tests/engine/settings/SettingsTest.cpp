/*
 * Drives the settings store through its public calls and through the real files it leaves on disk.
 * A restart is played by UseFile, which drops the values in memory and loads the file again, so a
 * test sees just what was truly saved. Later tests damage the file, swap the key file beside it,
 * or kill a saving process, and then check what can still be read and what is reported.
 */
#include "engine/settings/Settings.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "engine/settings/SafeFile.h"
#include "tests/support/Support.h"

namespace engine {
namespace {

using namespace testing;

class SettingsTest : public test::EngineTest {
 protected:
  SettingsTest() : _file(Folder() + "settings.json") { Settings::UseFile(_file); }
  std::string _file;
};

TEST_F(SettingsTest, ValuesKeepTheirTypesAcrossRestarts) {
  EXPECT_EQ(Settings::GetInt("i", 3), 3);
  Settings::SetInt("i", 1);
  Settings::SetFloat("f", 1);
  Settings::SetText("t", "1 \"я\"\n");
  Settings::SetText("gone", "x");
  Settings::Delete("gone");
  Settings::Delete("never there");
  Settings::Save();
  // This 2 is never saved, so the 1 read below proves that UseFile takes the file's value and not
  // the one in memory.
  Settings::SetInt("i", 2);
  Settings::UseFile(_file);
  EXPECT_EQ(Settings::GetInt("i"), 1);
  EXPECT_EQ(Settings::GetFloat("f"), 1);
  EXPECT_EQ(Settings::GetText("t"), "1 \"я\"\n");
  // A value asked for as another type counts as absent: "i" holds the integer 1, yet GetFloat
  // returns the fallback 7.
  EXPECT_EQ(Settings::GetFloat("i", 7), 7);
  EXPECT_EQ(Settings::GetInt("f", 7), 7);
  EXPECT_FALSE(Settings::Has("gone"));
}

TEST_F(SettingsTest, ANewKeyIsStoredWhateverItsValue) {
  // Zero is easily taken for "nothing changed" on a key that does not exist yet; Has tells a
  // stored zero from a missing key.
  Settings::SetInt("off", 0);
  Settings::Save();
  Settings::UseFile(_file);
  EXPECT_TRUE(Settings::Has("off"));
}

TEST_F(SettingsTest, TheyAreWrittenInTheBackgroundAndAtQuit) {
  Settings::SetInt("a", 1);
  // No Save is called in this test: the pause has to write the 1, and quitting the 2.
  App::SetPaused(true);
  App::SetPaused(false);
  Settings::UseFile(_file);
  EXPECT_EQ(Settings::GetInt("a"), 1);
  Settings::SetInt("a", 2);
  App::Quit();
  Run();
  Settings::UseFile(_file);
  EXPECT_EQ(Settings::GetInt("a"), 2);
}

TEST_F(SettingsTest, SecretsAreNeverReadableInTheFile) {
  // As an older version left it.
  WriteFile("settings.json", R"({"texts":{"regtoken":"hush-hush","other":"plain"}})");
  Settings::UseFile(_file);
  // The file still holds the plain secret here. Protect must rewrite it by itself, as no Save
  // comes before the file is read below.
  Settings::Protect({"regtoken"});
  EXPECT_EQ(Settings::GetText("regtoken"), "hush-hush");
  EXPECT_THAT(ReadWholeFile(_file), AllOf(HasSubstr("plain"), Not(HasSubstr("hush-hush"))));

  struct stat info;
  for (const std::string& path : {_file, _file + ".key"}) {
    ASSERT_EQ(stat(path.c_str(), &info), 0);
    // The mask drops the file type bits; 0600 lets the owner alone read and write, for the key as
    // well as the settings.
    EXPECT_EQ(info.st_mode & 0777, 0600u) << path;
  }
  Settings::UseFile(_file);
  EXPECT_EQ(Settings::GetText("regtoken"), "hush-hush");

  // Another key opens nothing, and the game starts all the same.
  WriteFile("settings.json.key", std::string(32, 'k'));
  Settings::UseFile(_file);
  EXPECT_EQ(Settings::GetText("regtoken"), "");
  EXPECT_EQ(Settings::GetText("other"), "plain");
  EXPECT_THAT(TakeLog(), Each(Not(HasSubstr("hush"))));
}

TEST_F(SettingsTest, ABrokenFileIsReportedAndKeptBesideTheNewOne) {
  Settings::SetText("regtoken", "hush");
  Settings::Protect({"regtoken"});
  Settings::Save();
  const std::string sound = ReadWholeFile(_file);
  // A text cut off in the middle, an empty one, and an intact one that fails only because its key
  // file is replaced.
  for (const std::string& text : {std::string("{\"texts\":{\"regtoken\":\"hush"), std::string(), sound}) {
    WriteFile("settings.json", text);
    WriteFile("settings.json.key", "another");
    Settings::UseFile(_file);
    EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr(_file + ".broken"), Not(HasSubstr("hush")))));
    Settings::SetInt("a", 1);
    Settings::Save();
    Settings::UseFile(_file);
    EXPECT_EQ(Settings::GetInt("a"), 1);
    // Each round must replace the .broken file of the round before, byte for byte.
    EXPECT_EQ(ReadWholeFile(_file + ".broken"), text);
  }
}

TEST_F(SettingsTest, WhatCantBeWrittenIsNamed) {
  std::filesystem::create_directories(Folder() + "folder/below");
  EXPECT_THAT([this] { ReplaceFile(Folder() + "folder", "text"); },
              ThrowsMessage<InvalidOperation>(AllOf(HasSubstr("/folder"), HasSubstr("Is a directory"))));
  // The message must give the reason of the first failure, not that of a later call on a
  // descriptor that was never opened.
  EXPECT_THAT([] { ReplaceFile("/proc/none", "text"); },
              ThrowsMessage<InvalidOperation>(AllOf(HasSubstr("/proc/none"), Not(HasSubstr("descriptor")))));
}

// The child saves without a pause and tells each number that is safe; whenever it is killed, the file must hold a
// complete set of values that is no older than what it told.
TEST_F(SettingsTest, AKilledProcessLeavesTheLastCompleteSettings) {
  // The bulk makes each save take longer, so that a kill is likelier to land inside one.
  const std::string padding(200'000, 'x');
  int saved = 0;
  for (int round = 0; round < 60; ++round) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t child = fork();
    if (child == 0) {
      // Numbers go on from the last round, so a file left from earlier can't pass for a new one.
      for (int i = saved + 1;; ++i) {
        Settings::SetInt("first", i);
        Settings::SetText("middle", padding + std::to_string(i));
        Settings::SetInt("second", i);
        Settings::Save();
        // Told only after Save has returned, which is what makes the number a promise.
        if (write(ends[1], &i, sizeof i) != sizeof i) {
          _exit(1);
        }
      }
    }
    // Without this the parent would hold a write end itself, and the draining loop below would
    // never see the end of the pipe.
    close(ends[1]);
    int told = 0;
    ASSERT_EQ(read(ends[0], &told, sizeof told), static_cast<ssize_t>(sizeof told));
    // Spreads the kill over 0 to 9999 microseconds: round 47 waits 9917, round 48 wraps round to
    // 128.
    usleep(static_cast<useconds_t>(round * 211 % 10'000));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    for (int next = 0; read(ends[0], &next, sizeof next) == static_cast<ssize_t>(sizeof next);) {
      told = next;
    }
    close(ends[0]);

    Settings::UseFile(_file);
    saved = Settings::GetInt("first");
    // The file may be ahead of the pipe, when the kill falls between saving and telling.
    ASSERT_GE(saved, told);
    ASSERT_EQ(Settings::GetInt("second"), saved);
    ASSERT_EQ(Settings::GetText("middle"), padding + std::to_string(saved));
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

}  // namespace
}  // namespace engine
