/*
 * Checks how player options move between the OptionsManager, the stored Settings, the engine and
 * listeners. Setters act on the manager's one state, Save writes it to Settings and Load reads it
 * back. The manager loads on first use, so a test that prepares Settings by hand does so before
 * touching it, or calls Load afterwards.
 */
#include "data/OptionsManager.h"

#include "data/config/Configuration.h"
#include "engine/audio/Audio.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "tests/support/Support.h"

namespace {

using engine::Settings;
using testing::ElementsAre;

class OptionsManagerTest : public test::EngineTest, public engine::EventTarget {
 public:
  // Notes the number of the option and its old value with one decimal, such as "3 0.5".
  void Hear(OptionsManager::OptionFieldType type, const engine::Argument& old) {
    Heard.push_back(Format("{0} {1:0.0}", static_cast<int>(type), old.To<float>()));
  }

 protected:
  std::vector<std::string> Heard;
};

TEST_F(OptionsManagerTest, TellsOnlyRealChanges) {
  OptionsManager::OnOptionChanged().Add(this, &OptionsManagerTest::Hear);
  // 0.5 is the value already in force, so this call is not told. The next one is, with 0.5 as the
  // old value; effects start at 1.0.
  OptionsManager::SetSoundVolumeMusic(0.5f);
  OptionsManager::SetSoundVolumeMusic(0.7f);
  OptionsManager::SetSoundVolumeEffect(0.1f);
  EXPECT_THAT(Heard, ElementsAre("3 0.5", "4 1.0"));
}

TEST_F(OptionsManagerTest, AnUnreadableFlagLeavesTheOthersAlone) {
  Settings::SetText("smute", "perhaps");
  Settings::SetFloat("smu", 0.25f);
  EXPECT_EQ(OptionsManager::SoundVolumeMusic(), 0.25f);
  EXPECT_FALSE(OptionsManager::SoundIsMute());
  EXPECT_EQ(TakeErrors().size(), 1u);

  // Reading ignores case and blanks around the word, while Save writes the one form "True".
  Settings::SetText("smute", " TRUE ");
  OptionsManager::Instance().Load();
  EXPECT_TRUE(engine::Audio::IsPaused());
  OptionsManager::SetSoundVolumeMusic(0.75f);
  OptionsManager::Instance().Save();
  EXPECT_EQ(Settings::GetText("smute"), "True");
  EXPECT_EQ(Settings::GetFloat("smu"), 0.75f);
}

TEST_F(OptionsManagerTest, KeepsThePlayersChoiceWhileABattleForbidsIt) {
  OptionsManager::SetAutoSwitchWeapon(false);
  // The forced value must not reach the stored one: the game reads false for now, but after the
  // Save below and a new Load the player's true is back.
  Configuration::SetCanUserChangeAutoShot(false);
  EXPECT_FALSE(OptionsManager::EnableAutoshot());
  OptionsManager::SetZoomMode(ZoomMode::Hold);
  OptionsManager::SetInvertMouse(true);
  OptionsManager::Instance().Save();
  // The reset changes the options in use and not what was saved, which is why Load can bring back
  // Hold.
  OptionsManager::ResetGameSettings();
  EXPECT_EQ(OptionsManager::ZoomMode(), ZoomMode::Press);

  Configuration::SetCanUserChangeAutoShot(true);
  OptionsManager::Instance().Load();
  EXPECT_TRUE(OptionsManager::EnableAutoshot());
  EXPECT_FALSE(OptionsManager::AutoSwitchWeapon());
  EXPECT_EQ(OptionsManager::ZoomMode(), ZoomMode::Hold);
  EXPECT_TRUE(OptionsManager::InvertMouseY());
  EXPECT_FLOAT_EQ(OptionsManager::MouseSensityX(), 40.47741f);
}

TEST_F(OptionsManagerTest, WithoutFrameRateControlTheGameStaysAt30) {
  OptionsManager::SetFrameRate(60, true);
  OptionsManager::SetAllowFrameRate(false);
  // The wish is remembered though it has no effect yet, so 50 and not the earlier 60 applies once
  // control is allowed again.
  OptionsManager::SetFrameRate(50, true);
  EXPECT_EQ(engine::App::TargetFrameRate(), 30);
  OptionsManager::SetAllowFrameRate(true);
  EXPECT_EQ(engine::App::TargetFrameRate(), 50);
}

TEST_F(OptionsManagerTest, AResetReturnsToTheFirstQuality) {
  engine::App::SetQualityLevel(0);
  // Level 0 is already in force, so nothing is stored. The first real change, to 2, fixes what a
  // reset returns to, and the later 4 doesn't replace it.
  OptionsManager::SetQualityLevelIndex(0);
  EXPECT_FALSE(Settings::Has("qli") || Settings::Has("dqli"));
  OptionsManager::SetQualityLevelIndex(2);
  OptionsManager::SetQualityLevelIndex(4);
  EXPECT_EQ(Settings::GetInt("qli"), 4);
  OptionsManager::SetSoundIsMute(true);
  OptionsManager::ResetMediaSettings();
  EXPECT_EQ(OptionsManager::QualityLevelIndex(), 2);
  EXPECT_FALSE(engine::Audio::IsPaused());
}

}  // namespace
