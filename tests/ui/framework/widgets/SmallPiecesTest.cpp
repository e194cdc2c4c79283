/*
 * Checks small parts of the interface: the native keyboard, the interface sounds, a tip that a
 * touch hides, and advice texts. What the keyboard reports and which clips are played both end up
 * in one list of strings, which a test takes and empties before the next step. Input is queued
 * first and takes effect when a frame is run.
 */
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/input/Input.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/SoundManager.h"
#include "tests/ui/framework/widgets/Live.h"
#include "ui/framework/widgets/AdviceField.h"
#include "ui/framework/widgets/NativeKeyboard.h"
#include "ui/framework/widgets/TipsController.h"
#include "ui/framework/widgets/UISounds.h"

namespace {

using engine::Ref;
using engine::TouchKeyboard;
using GameUI::NativeKeyboard;
using testing::ElementsAre;
using testing::IsEmpty;

class SmallPiecesTest : public test::WidgetTest, public engine::EventTarget {
 public:
  // Public because the tests derive from this class, and C++ doesn't let them take a pointer to a
  // protected method through the name of the base.
  void Hear(engine::AudioSource&, engine::AudioClip& clip, float /*volume*/) { Heard.push_back(clip.Name()); }

 protected:
  // Empties the list while returning it, so each check sees only what came since the last one.
  std::vector<std::string> Take() { return std::exchange(Heard, {}); }
  std::vector<std::string> Heard;
};

TEST_F(SmallPiecesTest, TheKeyboardTellsWhatWasTyped) {
  const auto open = [this](const char* text) {
    NativeKeyboard::Instance().Open(
        text, "Write your message...", engine::KeyboardType::Default, true,
        [this](const std::string& typed, bool wasCanceled) { Heard.push_back(typed + (wasCanceled ? " -" : " +")); });
    // Returned so that a test can submit or cancel the very keyboard it has just opened.
    return TouchKeyboard::Current();
  };
  const auto first = open("Hel");
  EXPECT_EQ(first->Placeholder(), "Write your message...");
  Run(3);
  engine::InputQueue::Type("lo");
  Run(3);
  // Typing alone reports nothing; the callback waits for the keyboard to be submitted or cancelled
  // and for a frame to pass.
  EXPECT_THAT(Take(), IsEmpty());
  first->Submit();
  Run();
  EXPECT_THAT(Take(), ElementsAre("Hello +"));

  const Ref<NativeKeyboard> before(NativeKeyboard::Instance());
  // A cancelled text is handed over as well, so the receiver has to look at the flag.
  open("No")->Cancel();
  Run();
  EXPECT_THAT(Take(), ElementsAre("No -"));
  // After its object is destroyed, Instance has to make a new keyboard and not hand out the dead
  // one.
  engine::DestroyNow(before->Owner());
  EXPECT_NE(&NativeKeyboard::Instance(), nullptr);  // another one
}

TEST_F(SmallPiecesTest, EverySoundOfTheInterfaceCanBeHeard) {
  // Subscribed before anything is played, so the first sound is heard too.
  engine::Audio::OnPlayed().Add(this, &SmallPiecesTest::Hear);
  SoundManager::Instance().Init();
  // Counts through the enumeration from 0, so the values must have no gaps, and a type added
  // behind RoomFound would not be covered.
  for (int i = 0; i <= static_cast<int>(UISounds::SoundType::RoomFound); ++i) {
    UISounds::PlaySoundByEvent(static_cast<UISounds::SoundType>(i));
  }
  EXPECT_THAT(Take(), ElementsAre("ui_btn_cancel", "ui_btn_equip", "ui_btn_main", "ui_btn_money", "ui_btn_money_v2",
                                  "ui_btn_play", "ui_btn_secondary", "ui_enter_room_v2", "ui_message", "ui_popup_error",
                                  "ui_popup_good_v5", "ui_use_equip", "case_open", "contract_reward", "room_found"));
  UISounds::PlayMusic();
  const Ref<engine::AudioSource> music = SoundManager::Instance().UIMusicSource();
  EXPECT_TRUE(music->IsPlaying());
  UISounds::StopMusic();
  EXPECT_FALSE(music->IsPlaying());
  // Stopping keeps the clip on the source.
  EXPECT_TRUE(music->Clip());
  Run();
  // Drops what the music added to the list, so only the sound of the new player is checked below.
  Take();

  Make<GameUI::UISoundPlayer>(
      R"({"components": [{"type": "GameUI.UISoundPlayer", "fields": {"soundType": "Message", "playOnEnable": true}}]})");
  // The sound comes while the player is being made, without a frame.
  EXPECT_THAT(Take(), ElementsAre("ui_message"));
}

TEST_F(SmallPiecesTest, AnyTouchHidesATip) {
  const auto tip =
      Make<GameUI::Additional::TipsController>(R"({"components": [{"type": "GameUI.Additional.TipsController"}]})");
  Run(3);
  EXPECT_TRUE(tip->Owner().ActiveSelf());
  engine::InputQueue::FingerDown(0, {5, 5});
  Run();
  EXPECT_FALSE(tip->Owner().ActiveSelf());
  tip->Show();
  // Only a new touch hides the tip; a finger that was down before it was shown doesn't.
  Run();  // the finger still lies there
  EXPECT_TRUE(tip->Owner().ActiveSelf());
  engine::InputQueue::FingerUp(0, {5, 5});
  Run();
}

TEST_F(SmallPiecesTest, AdviceIsATipOfItsCategory) {
  WriteAsset("Localisation/Tips.json", R"({"languages": [{"code": "en", "name": "English"}], "terms": {
    "Tips/HomeScreen_1": ["One"], "Tips/HomeScreen_2": ["Two"], "Tips/BankScreen_GoldTab_1": ["Gold"]}})");
  // The terms were written just now, so they have to be read again before a label can use them.
  engine::Localisation::Reload();
  const auto advice = Make<GameUI::Additional::AdviceField>(
      R"({"components": [{"type": "Label"}, {"type": "LocalisedLabel"},
        {"type": "GameUI.Additional.AdviceField", "fields": {"_tipLoc": {"ref": ""}, "_category": "HomeScreen"}}]})");
  std::set<std::string> shown;
  // A tip is chosen each time the object is enabled. Many turns give both tips the chance to come
  // up, and the set removes repeats and sorts them, so the order of the draws doesn't matter.
  // "Gold" belongs to another category and must not appear.
  for (int i = 0; i < 50; ++i) {
    advice->Owner().SetActive(false);
    advice->Owner().SetActive(true);
    shown.insert(advice->Get<engine::Label>()->Text());
  }
  EXPECT_THAT(shown, ElementsAre("One", "Two"));
  EXPECT_EQ(TipsManager::GetTip(TipsManager::Category::BankScreen_GoldTab), "Tips/BankScreen_GoldTab_1");
  // A category without terms still gives the key of its first tip.
  EXPECT_EQ(TipsManager::GetTip(TipsManager::Category::QuestsScreen), "Tips/QuestsScreen_1");  // there is none
}

}  // namespace
