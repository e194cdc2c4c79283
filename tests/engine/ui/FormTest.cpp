/*
 * Builds whole forms out of nothing but a component's declared fields and methods, and checks that
 * the result is usable. BuildTemplate makes the widgets and fills the references, Open puts the
 * form on the screen and runs a frame, and Faults looks for widgets that overlap or stick out. The
 * components here are made to be awkward: fields that share an object, types that refer to each
 * other, and far more widgets than a usual window has.
 */
#include "engine/ui/Anchor.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Look.h"
#include "engine/ui/Touch.h"
#include "engine/ui/Tween.h"
#include "tests/engine/ui/Screen.h"
#include "tests/support/Templates.h"

namespace engine {

// Each handler adds a word to Heard, so one string tells which buttons worked and in what order.
// Close and Share have no button field: their buttons can only come from the METHODS list.
class SmallPopup : public Component {
 public:
  void OnYesBtnClicked() { Heard += "yes "; }
  void OnNoBtnClicked() { Heard += "no "; }
  void OnCloseBtnClicked() { Heard += "close "; }
  void OnShareClicked() { Heard += "share "; }
  std::string Heard;

  // Both title references are to end up on one object, which carries the text and its translation.
  Ref<LocalisedLabel> TitleLoc;
  Ref<Label> Title;
  Ref<Label> Message;
  Ref<Button> Yes;
  Ref<Button> No;
  Ref<LocalisedLabel> YesText;

  COMPONENT(SmallPopup, Component)
  FIELDS(FIELD_AS(TitleLoc, "_titleLocLabel"), FIELD_AS(Title, "_titleLabel"), FIELD_AS(Message, "_msgLabel"),
         FIELD_AS(Yes, "_yesBtn"), FIELD_AS(No, "_noButton"), FIELD_AS(YesText, "_yesBtnLocLabel"))
  METHODS(OnYesBtnClicked, OnNoBtnClicked, OnCloseBtnClicked, OnShareClicked)
};
REGISTER(SmallPopup)

class LoopEnd;
// Refers to LoopEnd, which refers back; a builder that followed every reference would never
// finish.
class LoopStart : public Component {
 public:
  Ref<LoopEnd> End;

  COMPONENT(LoopStart, Component)
  FIELDS(End)
};

class LoopEnd : public Component {
 public:
  Ref<LoopStart> Start;
  Ref<Label> Text;

  COMPONENT(LoopEnd, Component)
  FIELDS(Start, Text)
};
REGISTER(LoopStart)
REGISTER(LoopEnd)

class LargeWindow : public Component {
 public:
  // Shows that fields inside a struct, and that struct inside an array, are filled like direct
  // ones.
  struct Pair {
    Ref<Label> Name;
    Ref<SpriteWidget> Icon;
    FIELDS(Name, Icon)
  };
  std::array<Ref<Label>, 24> Values;
  std::array<Ref<Button>, 9> Buttons;
  std::array<Pair, 4> Pairs;
  Ref<SmallPopup> Inner;
  // A field of the window's own type, which has to stay empty.
  Ref<LargeWindow> Self_;
  Ref<Slider> Volume;
  Ref<TextInput> Name;
  Ref<PopupList> Choice;
  Ref<ScrollView> List;
  Ref<Panel> ListPanel;
  Ref<Grid> Rows;
  Ref<SpriteWidget> Background;
  Ref<Object> LockedObj;
  Ref<Object> Holder;
  Ref<AlphaTween> Fade;
  Ref<Anchor> Loading;
  // An asset and not a part of the form, so nothing is built for it.
  Ref<Texture> Asset;

  COMPONENT(LargeWindow, Component)
  FIELDS(Values, Buttons, Pairs, Inner, Self_, Volume, Name, Choice, FIELD_AS(List, "_scrollView"),
         FIELD_AS(ListPanel, "_scrollPanel"), Rows, Background, LockedObj, Holder, Fade, Loading, Asset)
};
REGISTER(LargeWindow)

namespace {

class FormTest : public test::ScreenTest {
 protected:
  template <class T>
  Ref<T> Open() {
    const Ref<T> opened = UI::AddChild(Ref<Object>(Screen->Owner()), test::BuildTemplate<T>());
    Run();
    return opened;
  }

  // Every pair of widgets that covers each other, and what lies outside of the form.
  static std::vector<std::string> Faults(const Object& form) {
    std::vector<std::string> faults;
    // Everything is measured in the form's own coordinates, so its position on the screen doesn't
    // matter.
    const Rectangle whole = form.Get<Widget>()->LocalRect();
    std::vector<std::pair<std::string, Rectangle>> known;
    for (int i = 0; i < form.ChildCount(); ++i) {
      const Ref<Object> child = form.Child(i);
      const Box box = UI::RelativeBounds(Ref<Object>(const_cast<Object&>(form)), child);
      const Rectangle place{box.Lowest().x, box.Lowest().y, box.Size().x, box.Size().y};
      if (place.width < 1 || place.width >= whole.width) {  // a mere holder, or a background
        continue;
      }
      if (place.x < whole.x || place.Right() > whole.Right() || place.y < whole.y || place.Top() > whole.Top()) {
        faults.push_back(child->Name() + " leaves the form");
      }
      for (const auto& [name, other] : known) {
        // Two ranges overlap when each starts before the other ends. Half a unit is forgiven: 0 to
        // 100 beside 100 to 200 is fine, while a second one from 99 is a fault.
        if (place.x < other.Right() - 0.5f && other.x < place.Right() - 0.5f && place.y < other.Top() - 0.5f &&
            other.y < place.Top() - 0.5f) {
          faults.push_back(child->Name() + " covers " + name);
        }
      }
      // Added after the comparison, so that no widget is held against itself and each pair is
      // tested once.
      known.emplace_back(child->Name(), place);
      // Only direct children are compared, so a popup inside the form is checked as a form of its
      // own.
      if (child->Get<SmallPopup>()) {
        const std::vector<std::string> inner = Faults(*child);
        faults.insert(faults.end(), inner.begin(), inner.end());
      }
    }
    return faults;
  }
};

TEST_F(FormTest, APopupNeedsThreeLines) {
  const Ref<SmallPopup> popup = Open<SmallPopup>();
  const Ref<Object> form = popup->Owner().Child("Form");
  EXPECT_THAT(Faults(*form), testing::IsEmpty());
  EXPECT_EQ(&popup->Title->Owner(), &popup->TitleLoc->Owner());
  // The shared object is named after the field listed first.
  EXPECT_EQ(popup->Title->Name(), "_titleLocLabel");
  EXPECT_EQ(popup->YesText->Owner().Parent(), &popup->Yes->Owner());
  EXPECT_EQ(popup->No->Owner().Child("Caption")->Get<Label>()->Text(), "No");
  // The new term must show in the button's caption, as the reference points into the button.
  popup->YesText->SetTerm("Buy it");
  EXPECT_EQ(popup->Yes->Owner().Child("Caption")->Get<Label>()->Text(), "Buy it");

  // Each button is found under the finger and calls its method.
  for (const Ref<Button>& button : popup->Owner().GetAllInDescendants<Button>()) {
    // World units become pixels from the middle of the screen, 360 to a unit.
    const Vec3 at = button->Get<Widget>()->WorldCentre() * 360;
    Touches::Down(0, Pixel(at.x, at.y));
    Touches::Up(0, Pixel(at.x, at.y));
  }
  // Buttons with a field come first, then those made for the remaining methods.
  EXPECT_EQ(popup->Heard, "yes no close share ");
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(FormTest, ComponentsThatNeedEachOtherComeToAnEnd) {
  const Ref<LoopStart> start = Open<LoopStart>();
  ASSERT_TRUE(start->End);
  EXPECT_TRUE(start->End->Text);
  // The chain is cut where it would return to a type already being built.
  EXPECT_FALSE(start->End->Start);
}

TEST_F(FormTest, NamesAreReadable) {
  // A leading underscore goes, and a new word starts at a capital, a digit or an underscore. A run
  // of capitals is not divided, so PVPScore stays whole.
  const std::pair<const char*, const char*> cases[] = {{"_winsCount", "Wins count"},
                                                       {"Values12", "Values 12"},
                                                       {"Pairs1Name", "Pairs 1 name"},
                                                       {"userID", "User ID"},
                                                       {"PVPScore", "PVPScore"},
                                                       {"old_name", "Old name"},
                                                       {"é", "é"}};
  for (const auto& [name, text] : cases) {
    EXPECT_EQ(Look::Readable(name), text);
  }
}

TEST_F(FormTest, ALargeWindowFitsOnTheScreen) {
  const Ref<LargeWindow> window = Open<LargeWindow>();
  const Ref<Object> form = window->Owner().Child("Form");
  EXPECT_THAT(Faults(*form), testing::IsEmpty());
  const Box box = UI::AbsoluteBounds(form);
  // The screen is 2 units high and, at 16:9, about 3.56 wide.
  EXPECT_LE(box.Size().y, 2.0f);
  EXPECT_LE(box.Size().x, 2 * 16.0f / 9);

  // The last element of each array stands for the rest.
  EXPECT_TRUE(window->Values[23]);
  EXPECT_TRUE(window->Buttons[8]);
  EXPECT_TRUE(window->Pairs[3].Icon);
  EXPECT_TRUE(window->Inner->Title);
  EXPECT_FALSE(window->Self_);  // would never end
  EXPECT_FALSE(window->Asset);
  // The panel field must get the scroll view's own panel, not a second one.
  EXPECT_EQ(window->List->Panel(), window->ListPanel);
  EXPECT_TRUE(window->Rows->Owner().IsChildOf(Ref<Object>(window->List->Owner())));
  EXPECT_TRUE(window->Volume && window->Name && window->Choice && window->Holder && window->LockedObj);
  // Tweens and loading signs are built switched off, for the code to start when needed.
  EXPECT_FALSE(window->Fade->Enabled());
  EXPECT_FALSE(window->Loading->Enabled());
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

}  // namespace

}  // namespace engine
