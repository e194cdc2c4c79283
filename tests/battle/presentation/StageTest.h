#pragma once

#include "battle/presentation/effects/BattleEffectManager.h"
#include "engine/assets/Template.h"
#include "engine/audio/Audio.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"
#include "foundation/SoundManager.h"
#include "tests/support/Support.h"

namespace test {

// The game's content with its pools and sounds, but no battle. An error line that a test doesn't take fails it.
class StageTest : public EngineTest, public engine::EventTarget {
 protected:
  using ObjectRef = engine::Ref<engine::Object>;

  StageTest() {
    GameLayers::SetUp();
    engine::App::SetQualityLevel(3);
    PoolWrapper::Instance().Init();
    SoundManager::Instance().Init();
    engine::Audio::OnPlayed().Add(this, "ear",
                                  [this](auto&, engine::AudioClip& clip, float) { Heard.push_back(clip.Path()); });
  }
  void TearDown() override { EXPECT_THAT(TakeErrors(), testing::IsEmpty()); }

  static ObjectRef Make(const std::string& json) {
    return engine::Clone(engine::Keep(engine::TemplateReader::ReadTemplate(json, "Test.template")));
  }
  static WeaponsEffectsPool::WeaponEffectsPool& Effects() {
    return BattleEffectManager::Instance().WeaponEffectsPool();
  }
  // The seconds that it took; fails after ten.
  static float RunUntil(const std::function<bool()>& holds) {
    int frames = 0;
    for (; !holds() && frames < 500; ++frames) {
      Run();
    }
    EXPECT_TRUE(holds());
    return static_cast<float>(frames) * 0.02f;
  }

  std::vector<std::string> Heard;  // the paths of clips
};

}  // namespace test
