/*
 * Checks how clips move an object over a number of frames. The fixture writes a small clip library
 * in which the child Bar stands at x = 0 in one pose and at x = 10 in the other, so Bar's x tells
 * how far a clip or a fade has come. The tests play or queue states, run frames, then read Bar,
 * the states or the recorded events.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/assets/Assets.h"
#include "tests/support/Support.h"

namespace {

using namespace engine;

class TimeListener : public Component {
 public:
  std::vector<float> Heard;
  void Broadcast(float time) { Heard.push_back(time); }
  COMPONENT(TimeListener, Component)
  FIELDS()
  METHODS(Broadcast)
};
REGISTER(TimeListener)

class ClipPlayerTest : public test::EngineTest {
 protected:
  ClipPlayerTest() {
    WriteAsset("Bar.clips", R"({
      "poses": {"Empty": {"Bar": {"at": [0, 0, 0]}}, "Full": {"Bar": {"at": [10, 0, 0]}}},
      "clips": {"Grow": {"keys": [[0, "Empty"], [1, "Full"]]}, "Stay": {"keys": [[0, "Full"], [0.4, "Full"]]},
                "Spin": {"loop": true, "keys": [[0, "Empty"], [0.5, "Empty"]]}}})");
    _object = Object::Create("bar");
    _bar = Object::CreateChild(_object, "Bar");
    _player = _object->Add<ClipPlayer>();
    _player->SetLibrary(Assets::Load<ClipLibrary>("Bar"));
  }
  Ref<Object> _object;
  Ref<Object> _bar;
  Ref<ClipPlayer> _player;
};

TEST_F(ClipPlayerTest, AClipWithoutSpeedIsAPoseSetByItsTime) {
  EXPECT_FALSE(_player->Play("Missing"));
  const Ref<ClipState> state = _player->State("Grow");
  state->Speed = 0;
  EXPECT_TRUE(_player->Play("Grow"));
  // Ends with 0 so that the pose must also go back. Grow lasts 1 s, so a part of 0.5 puts x at 5.
  for (const float part : {0.5f, 1.0f, 0.0f}) {
    state->Time = part * state->Clip()->Length();
    Run(3);
    EXPECT_NEAR(_bar->LocalPosition().x, 10 * part, 1e-4);
  }
}

TEST_F(ClipPlayerTest, AQueuedStateCeasesToExistWhenItHasFinished) {
  const Ref<ClipState> first = _player->CrossFadeQueued("Grow");
  const Ref<ClipState> second = _player->CrossFadeQueued("Stay", 0.2f);
  RunSeconds(0.5f);
  EXPECT_TRUE(first && second);
  EXPECT_EQ(second->Time, 0) << "Waits for the first";
  // Stay begins its 0.2 s fade before Grow ends, at about 0.8 s, and lasts 0.4 s. So it still
  // exists here at 1.02 s and is gone by 1.32 s.
  RunSeconds(0.52f);
  EXPECT_FALSE(first);
  EXPECT_TRUE(second);
  RunSeconds(0.3f);
  EXPECT_FALSE(second);
  EXPECT_FALSE(_player->IsPlaying());
  EXPECT_NEAR(_bar->LocalPosition().x, 10, 1e-4);

  _player->Play("Spin");
  const Ref<ClipState> now = _player->CrossFadeQueued("Stay", 0.2f, ClipStart::AtOnce);
  RunSeconds(0.1f);
  // Half of the 0.2 s fade has passed, so x is midway between Spin's 0 and Stay's 10.
  EXPECT_NEAR(_bar->LocalPosition().x, 5, 0.01);
  now->JumpToEnd();
  Run(2);
  EXPECT_FALSE(now);
}

TEST_F(ClipPlayerTest, AddedEventsCallWithTheirValue) {
  const Ref<TimeListener> listener = _object->Add<TimeListener>();
  _player->Clip("Grow")->AddEvent({0.25f, "Broadcast", 0.25f});
  // Added after the later event, yet heard first: events are called in order of their time.
  _player->Clip("Grow")->AddEvent({0, "Broadcast", 0.0f});
  _player->Play("Grow");
  RunSeconds(2);
  EXPECT_THAT(listener->Heard, testing::ElementsAre(0, 0.25f));
  // A pose that is held at its start passes nothing.
  _player->State("Grow")->Speed = 0;
  _player->Play("Grow");
  Run(3);
  EXPECT_EQ(listener->Heard.size(), 2u);
}

}  // namespace
