/*
 * Tests how the popup manager decides which popup is seen. Popups wait in three layers, the
 * highest layer in use hides those below it, and within a layer the newest is on top. The tests
 * close popups from outside, from listeners, from the popups' own steps and by changing the scene,
 * then check what was heard, what is shown and whether the screen is free. A last test mixes all
 * this at random.
 */
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/ui/Panel.h"
#include "tests/ui/framework/popups/PopupTest.h"
#include "ui/framework/popups/ComposedPopupsController.h"

namespace GameUI {

using engine::Ref;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Closes itself from one of its own steps.
class SelfClosingPopup : public PopupInfo {
 public:
  int CloseIn = 0;  // 1 = when it is enabled again, 2 = in a frame, 3 = in a routine, 4 = when it gets its panel
  // Counts steps that still run after the popup was destroyed. It is static, so it outlives the
  // popups and adds up over all of them.
  static inline int StepsAfterwards = 0;

  void CloseInRoutine() { StartRoutine(WaitAndClose()); }

 protected:
  void OnEnabled() override {
    PopupInfo::OnEnabled();
    CloseWhen(1);
  }
  void OnFrame() override { CloseWhen(2); }
  void OnParentPanelSet(const Ref<engine::Panel>&) override { CloseWhen(4); }

 private:
  void CloseWhen(int when) {
    // Looked at before closing, so the step that closes the popup isn't counted itself.
    StepsAfterwards += IsDestroyed() ? 1 : 0;
    if (CloseIn == when) {
      Destroy("self");
    }
  }
  engine::Routine WaitAndClose() {
    co_await engine::NextFrame();
    Destroy("self");
    // Destroying the popup has to end the routine here. If it resumed, the next line would count
    // it.
    co_await engine::NextFrame();
    ++StepsAfterwards;
  }

  COMPONENT(SelfClosingPopup, PopupInfo)
  FIELDS()
};
REGISTER(SelfClosingPopup)

class PopupManagerTest : public PopupTest {
 protected:
  PopupManagerTest() {
    // Puts the self-closing popup in the place of the RateUsPopup template. It asks for blur and
    // for no background, which the blur test relies on.
    WriteAsset("Gui/Prefabs/Popups/RateUsPopup.template", R"({"name": "RateUsPopup", "components": [
      {"type": "SelfClosingPopup", "fields": {"_currentType": "RateUsPopup", "_useBackground": false, "_useBlur": true}}]})");
  }
  static Ref<PopupInfo> Show(PopupType type, PopupPriority priority = PopupPriority::Low, bool duplicates = false) {
    return Manager().ShowPopup(type, priority, duplicates);
  }
};

TEST_F(PopupManagerTest, AHigherLayerHidesTheLowerOnesUntilItIsEmpty) {
  ExpectFree();
  const Ref<PopupInfo> low = Show(PopupType::PromptPopup);
  const Ref<PopupInfo> normal = Show(PopupType::InfoPopup, PopupPriority::Normal);
  const Ref<PopupInfo> critical = Show(PopupType::GameErrorPopup, PopupPriority::Critical);
  EXPECT_TRUE(IsShown(critical) && !IsShown(normal) && !IsShown(low));
  EXPECT_TRUE(IsWindowBlocked());
  EXPECT_TRUE(Manager().Owner().Child("Layers/Background/Shade")->Components()[0]->Enabled());

  EXPECT_TRUE(Manager().DestroyPopup(critical));
  EXPECT_TRUE(IsShown(normal) && !IsShown(low));
  // A popup that is already gone is answered with false, and the others stay as they are.
  EXPECT_FALSE(Manager().DestroyPopup(critical));
  normal->Destroy();
  EXPECT_TRUE(IsShown(low));
  EXPECT_TRUE(IsWindowBlocked());
  low->Destroy();
  ExpectFree();
}

TEST_F(PopupManagerTest, OnlyTheTopOfALayerIsShown) {
  const Ref<PopupInfo> first = Show(PopupType::PromptPopup);
  const Ref<PopupInfo> second = Show(PopupType::InfoPopup);
  Listen(first, "first");
  EXPECT_FALSE(IsShown(first));
  // The lowest layer isn't searched for an open one; the others are.
  EXPECT_FALSE(Show(PopupType::InfoPopup) == second);
  EXPECT_EQ(Manager().GetQueue(PopupPriority::Low).size(), 3u);
  const Ref<PopupInfo> normal = Show(PopupType::InfoPopup, PopupPriority::Normal);
  EXPECT_TRUE(Show(PopupType::InfoPopup) == normal);
  EXPECT_TRUE(Manager().IsContained(PopupType::InfoPopup));
  // A prompt is open, but in the lowest layer, which this question leaves out too. The InfoPopup
  // was found because of the one in the normal layer.
  EXPECT_FALSE(Manager().IsContained(PopupType::PromptPopup));
  normal->Destroy();

  first->Destroy();  // a covered one
  EXPECT_THAT(TakeHeard(), ElementsAre("first:None"));
  EXPECT_TRUE(IsShown(Manager().GetCurrentPopup(PopupPriority::Low)));
}

TEST_F(PopupManagerTest, AMissingTemplateLeavesTheScreenAsItIs) {
  const Ref<PopupInfo> open = Show(PopupType::PromptPopup);
  EXPECT_FALSE(Show(PopupType::WaitingPlayerPopup));
  EXPECT_TRUE(IsShown(open));
  EXPECT_THAT(TakeErrors(),
              ElementsAre("[PopupManager.GetPopupPrefab] Popup prefab with type WaitingPlayerPopup does not "
                          "exist. Path=Gui/Prefabs/Popups/WaitingPlayerPopup"));
}

TEST_F(PopupManagerTest, ListenersMayOpenAndCloseOthers) {
  const Ref<PopupInfo> below = Show(PopupType::PromptPopup);
  const Ref<PopupInfo> popup = Show(PopupType::InfoPopup);
  Listen(below, "below");
  Listen(popup, "popup");
  Ref<PopupInfo> next;
  // Runs after the listener added above, so "popup:done" is already noted when this one starts
  // closing others.
  popup->AddDestroyEventListener([&](const std::string&, const std::any& data) {
    EXPECT_EQ(std::any_cast<int>(data), 7);
    // The popup is already closing, so this call does nothing and "again" is never heard.
    popup->Destroy("again");
    below->Destroy("with it");
    next = Show(PopupType::PromptPopup);
  });
  popup->Destroy("done", 7);
  EXPECT_THAT(TakeHeard(), ElementsAre("popup:done", "below:with it"));
  EXPECT_TRUE(IsShown(next));
  next->Destroy();
  ExpectFree();
}

TEST_F(PopupManagerTest, AFailingListenerBlocksNobody) {
  const Ref<PopupInfo> below = Show(PopupType::PromptPopup);
  const Ref<PopupInfo> popup = Show(PopupType::InfoPopup);
  popup->AddDestroyEventListener([](const std::string&, const std::any&) { throw engine::InvalidOperation("broken"); });
  // The answer is false because a listener threw, yet the popup is gone and the one below is
  // shown.
  EXPECT_FALSE(Manager().DestroyPopup(popup));
  EXPECT_TRUE(IsShown(below));
  Run(2);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Type:InfoPopup ex:broken st:")));

  // This time the standard library throws: any_cast on an empty any raises std::bad_any_cast. It
  // mustn't hold up the closing either.
  below->AddDestroyEventListener([](const std::string&, const std::any&) { std::any_cast<int>(std::any()); });
  below->Destroy();
  ExpectFree();
}

TEST_F(PopupManagerTest, APopupMayCloseItselfInItsOwnSteps) {
  for (int when = 1; when <= 4; ++when) {
    const Ref<SelfClosingPopup> popup = Manager().ShowPopup<SelfClosingPopup>(PopupType::RateUsPopup);
    Listen(popup, std::to_string(when));
    popup->CloseIn = when;
    // CloseIn is set after the popup has opened, so its first enabling is already over. Covering
    // and uncovering it enables it again. The second case needs no help, as the frames below reach
    // it.
    if (when == 1) {
      Show(PopupType::InfoPopup)->Destroy();
    } else if (when == 3) {
      popup->CloseInRoutine();
      Run();
    } else if (when == 4) {
      // The popup has its panel by now. Switching its parent off and on makes it get the panel
      // once more, this time with CloseIn set.
      popup->Owner().Parent()->SetActive(false);
      popup->Owner().Parent()->SetActive(true);
    }
    Run(3);
    EXPECT_THAT(TakeHeard(), ElementsAre(std::to_string(when) + ":self"));
    ExpectFree();
  }
  EXPECT_EQ(SelfClosingPopup::StepsAfterwards, 0);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(PopupManagerTest, ASceneChangeClosesEverythingTopFirst) {
  for (const char* name : {"a", "b", "c"}) {
    Listen(Show(PopupType::PromptPopup), name);
  }
  Listen(Show(PopupType::GameErrorPopup, PopupPriority::Critical), "error");
  // Somebody asks again whenever the answer is no.
  int asked = 0;
  std::function<void()> ask = [&] {
    Show(PopupType::InfoPopup)->AddDestroyEventListener([&](const std::string&, const std::any&) {
      // The first three closings open another popup and the fourth doesn't, so asked ends at 4.
      // Popups opened while the scene change is closing the rest have to be closed as well.
      if (asked++ < 3) {
        ask();
      }
    });
  };
  ask();
  engine::Scenes::Load("Battle");
  Run(2);
  // The layers are emptied from the lowest up, each from its top down. The asking popups have no
  // named listener and so don't appear.
  EXPECT_THAT(TakeHeard(), ElementsAre("c:None", "b:None", "a:None", "error:None"));
  EXPECT_EQ(asked, 4);
  ExpectFree();
}

TEST_F(PopupManagerTest, TheSceneIsBlurredWhileAnyPopupAsksForIt) {
  // Finds the field by its name and writes to the manager's memory as a bool. If the name no
  // longer matched, nothing would be set and the check for an enabled blur would fail.
  for (const engine::FieldInfo& field : PopupManager::StaticClass().Fields(Manager())) {
    if (field.Name == "_enableBlur") {  // the game's own template doesn't use it
      *static_cast<bool*>(field.Of(PopupManager::StaticClass().Memory(Manager()))) = true;
    }
  }
  WriteAsset("Scenes/Blur.scene", R"({"roots": [{"name": "Camera", "components": [{"type": "BlurEffect"}]}]})");
  engine::Scenes::Load("Blur");
  Run(2);
  const Ref<engine::BlurEffect> blur = engine::Object::FindFirst<engine::BlurEffect>();
  EXPECT_FALSE(blur->Enabled());
  const Ref<PopupInfo> first = Show(PopupType::RateUsPopup);
  const Ref<PopupInfo> second = Show(PopupType::RateUsPopup);
  // The second popup still asks for blur, so closing the first mustn't switch it off.
  first->Destroy();
  EXPECT_TRUE(blur->Enabled());
  second->Destroy();
  EXPECT_FALSE(blur->Enabled());
}

TEST_F(PopupManagerTest, ATallPanelIsReportedAFrameLater) {
  engine::App::SetScreen(720, 1280);
  const Ref<SelfClosingPopup> popup = Manager().ShowPopup<SelfClosingPopup>(PopupType::RateUsPopup);
  Listen(popup, "popup");
  // This is set after ShowPopup has returned and still takes effect, which shows that the panel
  // was reported later.
  popup->CloseIn = 4;
  EXPECT_TRUE(Manager().IsAnyPopupOpen());
  Run(3);
  EXPECT_THAT(TakeHeard(), ElementsAre("popup:self"));
}

TEST_F(PopupManagerTest, AViewClosesThePopupsThatItRemembers) {
  Additional::ComposedPopupsController composed;
  std::vector<std::string> heard;
  const auto hear = [&heard](const std::string& name) {
    return [&heard, name](const std::string& result) { heard.push_back(name + ":" + result); };
  };
  const Ref<PopupInfo> info = Show(PopupType::InfoPopup);
  const Ref<PopupInfo> ignored = Show(PopupType::InfoPopup);
  const Ref<PopupInfo> prompt = Show(PopupType::PromptPopup);
  composed.Compose(nullptr, nullptr);
  composed.Compose(info, hear("info"));
  // Another popup of the same type as info. The controller doesn't take it on: its handler stays
  // silent and Dispose leaves it open.
  composed.Compose(ignored, hear("ignored"));
  composed.Compose(prompt, hear("prompt"));
  prompt->Destroy("closed");
  composed.Dispose();
  // A second call finds nothing left to close, so "info:None" is heard once.
  composed.Dispose();
  EXPECT_THAT(heard, ElementsAre("prompt:closed", "info:None"));
  EXPECT_TRUE(IsShown(ignored));
}

// Whatever happens in whatever order: one popup is shown and takes the input, or the screen is free.
TEST_F(PopupManagerTest, RandomUseEndsWithAFreeScreen) {
  // The fixed seed repeats the same sequence, so a failure at step i can be reached again.
  engine::Random::Generator random(7);
  // Gives 0 to sides - 1, which keeps types[roll(6)] within its six entries.
  const auto roll = [&random](int sides) { return random.Range(0, sides); };
  const PopupType types[] = {PopupType::PromptPopup,  PopupType::InfoPopup,   PopupType::GameErrorPopup,
                             PopupType::WaitingPopup, PopupType::RateUsPopup, PopupType::WaitingPlayerPopup};
  const auto layer = [&] { return static_cast<PopupPriority>(roll(3) - 1); };
  std::function<void(int)> act = [&](int depth) {
    switch (roll(8)) {
      case 0:
      case 1:
      case 2:
        // One of the types has no template, so the Ref may be empty. Listeners are added at depths
        // 0 to 2 only, so a chain of popups opened by listeners ends at depth 3.
        if (const Ref<PopupInfo> popup = Show(types[roll(6)], layer(), roll(2) == 0); popup && depth < 3) {
          popup->AddDestroyEventListener([&act, &roll, depth](const std::string&, const std::any&) {
            if (roll(3) == 0) {
              act(depth + 1);
            } else if (roll(10) == 0) {
              throw engine::InvalidOperation("random");
            }
          });
        }
        break;
      case 3:
      case 4:
        if (const Ref<PopupInfo> top = Manager().GetCurrentPopup(layer())) {
          roll(2) == 0 ? top->OnCloseBtnClicked() : top->Destroy();
        }
        break;
      case 5:
        if (roll(10) == 0) {
          engine::Scenes::Load(roll(2) == 0 ? "Windows" : "Battle");
        }
        break;
      case 6:
        if (const auto& queue = Manager().GetQueue(layer()); !queue.empty()) {
          // Keeps a Ref of its own, since Destroy changes the queue it was taken from.
          const Ref<PopupInfo> any = queue[static_cast<std::size_t>(roll(static_cast<int>(queue.size())))];
          any->Destroy();
        }
        break;
      default:
        engine::App::SetPaused(true);
        engine::App::SetPaused(false);
    }
  };
  for (int i = 0; i < 3000; ++i) {
    act(0);
    if (roll(2) == 0) {
      Run();
    }
    int shown = 0;
    for (const PopupPriority priority : {PopupPriority::Low, PopupPriority::Normal, PopupPriority::Critical}) {
      for (const Ref<PopupInfo>& popup : Manager().GetQueue(priority)) {
        shown += IsShown(popup) ? 1 : 0;
      }
    }
    // Checked after every step, also when no frame has run in between.
    ASSERT_EQ(shown > 0, Manager().IsAnyPopupOpen()) << i;
    // The blocker exists only in the Windows scene. In Battle IsWindowBlocked is false even with a
    // popup open, so the comparison would fail there.
    if (engine::Object::FindByName("Windows")) {
      ASSERT_EQ(IsWindowBlocked(), Manager().IsAnyPopupOpen()) << i;
    }
  }
  // Listeners called by the first pass may open new popups, so a second pass follows. The
  // listeners refer to locals of this test, which is why nothing may stay open.
  Manager().DestroyAllPopupsInAllLayers();
  Run(2);
  Manager().DestroyAllPopupsInAllLayers();
  ExpectFree();
}

}  // namespace

}  // namespace GameUI
