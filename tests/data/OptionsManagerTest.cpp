#include "data/OptionsManager.h"

#include "engine/audio/Audio.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "tests/support/Support.h"

namespace {

using engine::Settings;
using testing::ElementsAre;

class OptionsManagerTest : public test::EngineTest, public engine::EventTarget {
 public:
  void Hear(OptionsManager::OptionFieldType type, const engine::Argument& old) {
    Heard.push_back(Format("{0} {1:0.0}", static_cast<int>(type), old.To<float>()));
  }

 protected:
  std::vector<std::string> Heard;
};

TEST_F(OptionsManagerTest, TellsOnlyRealChanges) {
  OptionsManager::OnOptionChanged().Add(this, &OptionsManagerTest::Hear);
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

  Settings::SetText("smute", " TRUE ");
  OptionsManager::Instance().Load();
  EXPECT_TRUE(engine::Audio::IsPaused());
  OptionsManager::SetSoundVolumeMusic(0.75f);
  OptionsManager::Instance().Save();
  EXPECT_EQ(Settings::GetText("smute"), "True");
  EXPECT_EQ(Settings::GetFloat("smu"), 0.75f);
}

}  // namespace
