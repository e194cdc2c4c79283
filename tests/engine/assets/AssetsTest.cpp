/*
 * Covers how assets are found, loaded, cached, unloaded and read from JSON. The Plate classes are
 * made for these tests: their fields cover many kinds of value, and templates written by
 * WriteAsset fill them by name. Most tests write files, load them and compare the result, then
 * take the log to see that faults were told, or that nothing was. Since a loaded asset is kept, a
 * file that is written again shows its new content only after the asset has been unloaded.
 */
#include "engine/assets/Assets.h"

#include "engine/assets/Missing.h"
#include "engine/assets/Template.h"
#include "engine/core/Layers.h"
#include "engine/math/Colour.h"
#include "engine/reflect/CallList.h"
#include "tests/support/Support.h"

namespace engine {

// The names are part of the file format here: templates write "Golden" both as a value and as the
// key of a map.
NAMED_ENUM(PlateKind, Plain, Golden)

struct PlateCost {
  // The default stays when a file leaves the amount out, as the second entry of Costs in
  // T.template does.
  int amount = 1;
  Ref<Object> shown;
  FIELDS(amount, shown)
};

class PlateData : public DataAsset {
 public:
  int Size = 1;
  Ref<TextAsset> Notes;
  std::vector<std::string> Heard;
  void OnDisabled() override { Heard.emplace_back("disabled"); }

 private:
  COMPONENT(PlateData, DataAsset)
  FIELDS(Size, Notes)
};

// Next has the type of the base class, yet a reference in a template may find a Plate for it, as
// the tests do with Body/Title.
class PlateBase : public Component {
 public:
  Ref<PlateBase> Next;

 private:
  COMPONENT(PlateBase, Component)
  FIELDS(Next)
};

// Inherits Next from PlateBase, and a template sets it among the fields of Plate like its own.
// Through TemplateReader::Extra it is also handed its component's JSON node, for keys that are not
// fields.
class Plate : public PlateBase, public TemplateReader::Extra {
 public:
  // The default differs from the values that the templates give, so a Count that couldn't be read
  // can be told from one that was.
  int Count = 4;
  float Rate = 0;
  std::string Text = "old";
  PlateKind Kind = PlateKind::Plain;
  LayerMask Mask;
  Colour Tint;
  Vec2 Offset;
  Vec3 Place;
  Quat Turn;
  PlateCost Cost;
  std::vector<PlateCost> Costs;
  OrderedMap<PlateKind, Ref<Object>> ByKind;
  std::vector<Ref<Object>> Objects;
  Ref<TextAsset> Notes;
  Ref<PlateData> Data;
  Ref<Plate> Template;
  CallList OnClick;
  // Not listed in FIELDS; it only counts what Press was given, so that a test can see which object
  // a call reached.
  int Pressed = 0;
  std::string ExtraText;

  void Press(int times) { Pressed += times; }
  // Takes the key "more", which stands beside "fields" in the component's node. Without it, or
  // when it isn't text, ExtraText becomes empty.
  void ReadExtra(const JsonNode& node) override { ExtraText = node["more"].IsText() ? node["more"].ToText() : ""; }

 private:
  COMPONENT(Plate, PlateBase)
  FIELDS(Count, Rate, Text, Kind, Mask, Tint, Offset, Place, Turn, Cost, Costs, ByKind, Objects, Notes, Data, Template,
         OnClick)
  METHODS(Press)
};

REGISTER(PlateBase)
REGISTER(Plate)
REGISTER(PlateData)

namespace {

using namespace testing;

class AssetsTest : public test::EngineTest {
 protected:
  // Templates in these tests name the layers "UI" and "Popups", and a name that isn't set is a
  // fault when a template is read.
  AssetsTest() {
    Layers::SetName(5, "UI");
    Layers::SetName(12, "Popups");
  }
};

TEST_F(AssetsTest, FindsFilesByPathWithoutRegardToCase) {
  WriteAsset("Gui/Icons/error Icon (1).txt", "hello");
  WriteAsset("Gui/Icons/b.txt", "b");
  WriteAsset("Gui/Icons/Deep/c.txt", "c");
  const Ref<TextAsset> text = Assets::Load<TextAsset>("GUI/icons/Error icon (1)");
  ASSERT_TRUE(text);
  EXPECT_EQ(text->Text(), "hello");
  // The name keeps the spelling of the file, not that of the path it was asked for by.
  EXPECT_EQ(text->Name(), "error Icon (1)");
  EXPECT_EQ(Assets::Load<TextAsset>("Gui/Icons/error Icon (1)"), text);
  // Two, not three: c.txt lies in a folder below, and LoadAll doesn't go down into it.
  EXPECT_EQ(Assets::LoadAll<TextAsset>("gui/icons").size(), 2u);
  EXPECT_TRUE(Assets::LoadAll<TextAsset>("gui/none").empty());
  // A folder, and a file of another type than the one asked for, give null without a word in the
  // log.
  EXPECT_FALSE(Assets::Load<TextAsset>("Gui/Icons"));
  EXPECT_FALSE(Assets::Load<Object>("Gui/Icons/b"));
  EXPECT_FALSE(Assets::Load<PlateData>("Gui/Icons/b"));
  EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(AssetsTest, RefusesPathsThatLeadElsewhereWithOneWarning) {
  WriteAsset("a/b.txt", "b");
  // The last path would lead back to a file that exists, but is refused all the same. Each path
  // must give exactly one line in the log, and the one that ends in a line break must not bring
  // that break into it.
  for (const std::string path : {"../a/b", "/etc/passwd", "a\\b", "c:a", "a/b\n", "a/../a/b"}) {
    EXPECT_FALSE(Assets::Load<TextAsset>(path));
    EXPECT_THAT(TakeLog(), ElementsAre(Not(HasSubstr("\n")))) << path;
  }
}

TEST_F(AssetsTest, AnUnloadedAssetIsReadAgain) {
  WriteAsset("a.data", R"({"type":"PlateData","fields":{"Size":3,"Notes":{"asset":"n"}}})");
  WriteAsset("n.txt", "note");
  const Ref<PlateData> data = Assets::Load<PlateData>("a");
  ASSERT_TRUE(data);
  EXPECT_EQ(data->Notes->Text(), "note");

  // The copy has its own Size but shares the Notes asset. Unlike the loaded asset, it can be
  // destroyed by Destroy.
  const Ref<DataAsset> copy = Assets::CloneData(data);
  copy.Cast<PlateData>()->Size = 9;
  EXPECT_EQ(data->Size, 3);
  EXPECT_EQ(copy.Cast<PlateData>()->Notes, data->Notes);
  Destroy(copy);
  EXPECT_FALSE(copy);

  Destroy(data);
  EXPECT_TRUE(data) << "only code may unload it";
  // The loaded asset is still handed out with its Size of 3. Only after Unload is the file read
  // again, giving 5.
  WriteAsset("a.data", R"({"type":"PlateData","fields":{"Size":5}})");
  EXPECT_EQ(Assets::Load<PlateData>("a")->Size, 3);
  Assets::Unload(data);
  EXPECT_FALSE(data);
  EXPECT_EQ(Assets::Load<PlateData>("a")->Size, 5);
  Run();
  // The old reference doesn't move on to the newly loaded asset: it stays empty, and using it
  // throws.
  EXPECT_THROW(data->Size = 1, NullReference);
}

TEST_F(AssetsTest, ARequestEndsInALaterFrame) {
  WriteAsset("n.txt", "note");
  const auto request = Assets::LoadAsync<TextAsset>("n");
  // Nobody holds this request, and the frame that ends the others must cope with that.
  Assets::LoadAsync<TextAsset>("n");  // dropped
  const auto missing = Assets::LoadAsync<TextAsset>("m");
  EXPECT_FALSE(request->Done());
  Run();
  EXPECT_TRUE(request->Done());
  EXPECT_EQ(request->Asset()->Text(), "note");
  // A request for a missing asset is done as well; only its empty Asset tells that it failed.
  EXPECT_TRUE(missing->Done());
  EXPECT_FALSE(missing->Asset());
}

TEST_F(AssetsTest, ATemplateSaysEverything) {
  WriteAsset("n.txt", "note");
  WriteAsset("d.data", R"({"type":"PlateData"})");
  WriteAsset("Other.template", R"({"components":[{"type":"Plate"}]})");
  // A reference path starts at the object that holds the component: "." is that object and ".."
  // its parent, so "../.." leads from Title to the root. A leading slash starts at the template's
  // root. One call of OnClick names its component and gives its value as text, the other does
  // neither.
  WriteAsset("T.template", R"({"name":"ignored","tag":"BattleUnit","layer":"Popups","components":[
      {"type":"Plate","enabled":false,"more":"extra","fields":{
        "Count":7,"Rate":0.5,"Text":"new","Kind":"Golden","Mask":["UI","Popups"],"Tint":"FF0000","Offset":[1,2],
        "Place":{"x":1,"y":2,"z":3},"Turn":[0,90,0],"Cost":{"amount":5,"shown":{"ref":"Body"}},
        "Costs":[{"amount":2},{"shown":{"ref":"Body/Title"}}],"ByKind":{"Golden":{"ref":"."}},
        "Objects":[{"ref":"/Body"},null],"Notes":{"asset":"n"},"Data":{"asset":"d"},"Template":{"asset":"Other"},
        "Next":{"ref":"Body/Title"},
        "OnClick":[{"ref":"Body/Title","method":"Press","value":2},{"ref":"Body/Title","component":"Plate","method":"Press","value":"3"}]}}],
      "children":[{"name":"Body","active":false,"position":[1,2,3],"rotation":[10,20,30],"scale":[2,2,2],"layer":5,
        "children":[{"name":"Title","components":[{"type":"Plate","fields":{"Next":{"ref":"../.."}}}]}]}]})");
  const Ref<Plate> plate = Assets::Load<Plate>("T");
  ASSERT_TRUE(plate);
  EXPECT_THAT(TakeLog(), IsEmpty());
  const Object& root = plate->Owner();
  // The file's name wins over the "name" that the root gives.
  EXPECT_EQ(root.Name(), "T");
  EXPECT_EQ(root.Tag(), "BattleUnit");
  EXPECT_EQ(root.Layer(), 12);
  EXPECT_FALSE(plate->Enabled());
  const Ref<Object> body = root.Child("Body");
  EXPECT_FALSE(body->ActiveSelf());
  EXPECT_EQ(body->LocalPosition(), Vec3(1, 2, 3));
  EXPECT_EQ(body->LocalAngles(), Vec3(10, 20, 30));
  EXPECT_EQ(body->LocalScale(), Vec3(2, 2, 2));
  const Ref<Plate> title = body->Child("Title")->Get<Plate>();
  EXPECT_EQ(title->Owner().Layer(), 5);

  EXPECT_EQ(plate->Count, 7);
  EXPECT_EQ(plate->Text, "new");
  EXPECT_EQ(plate->Kind, PlateKind::Golden);
  // One bit for each named layer: 1 << 5 is 32 and 1 << 12 is 4096, together 4128.
  EXPECT_EQ(plate->Mask.Bits, 1u << 5 | 1u << 12);
  EXPECT_EQ(plate->Tint, Colour(1, 0, 0));
  EXPECT_EQ(plate->Offset, Vec2(1, 2));
  EXPECT_EQ(plate->Place, Vec3(1, 2, 3));
  EXPECT_EQ(plate->Turn, Quat::FromAngles(0, 90, 0));
  EXPECT_EQ(plate->Cost.shown, body);
  EXPECT_EQ(plate->Costs.at(1).shown, body->Child("Title"));
  EXPECT_EQ(plate->ByKind.at(PlateKind::Golden), Ref<const Object>(root));
  EXPECT_EQ(plate->Objects.at(0), body);
  EXPECT_EQ(plate->Notes->Text(), "note");
  EXPECT_TRUE(plate->Data);
  EXPECT_EQ(plate->Template->Owner().Name(), "Other");
  EXPECT_EQ(plate->Next, title);
  EXPECT_EQ(title->Next, plate);
  EXPECT_EQ(plate->ExtraText, "extra");

  const Ref<Plate> copy = Clone(plate);
  // References within the template lead to the copy's own objects after cloning. So both calls,
  // with 2 and "3", reach the copy's Title and add up to 5, while the original's stays at 0.
  copy->OnClick();
  EXPECT_EQ(copy->Next.Cast<Plate>()->Pressed, 5);
  EXPECT_EQ(title->Pressed, 0);
}

TEST_F(AssetsTest, ATemplateInsideAnotherCanBeOverridden) {
  WriteAsset("Button.template",
             R"({"layer":5,"components":[{"type":"Plate","fields":{"Count":1,"Text":"yes","Next":{"ref":"/Label"}}}],
      "children":[{"name":"Label","components":[{"type":"Plate"}]}]})");
  WriteAsset("Window.template", R"({"children":[{"template":"Button"},
      {"name":"No","template":"Button","layer":12,"components":[{"type":"Plate","fields":{"Text":"no"}}],
       "@Label":{"position":[5,0,0]},"children":[{"name":"Icon"}]}]})");
  const Ref<Object> window = Assets::Load<Object>("Window");
  ASSERT_TRUE(window);
  // A child that gives no name of its own takes that of its template.
  EXPECT_EQ(window->Child("Button")->Get<Plate>()->Text, "yes");
  const Ref<Object> no = window->Child("No");
  // A component of a type that the inner template already has changes that component instead of
  // adding a second one. Text is replaced, and Count, which isn't mentioned, stays 1.
  EXPECT_EQ(no->GetAll<Plate>().size(), 1u);
  EXPECT_EQ(no->Get<Plate>()->Text, "no");
  EXPECT_EQ(no->Get<Plate>()->Count, 1);
  // The leading slash in Button's reference means the root of Button, not of Window, so each use
  // of the template finds its own Label.
  EXPECT_EQ(no->Get<Plate>()->Next, no->Child("Label")->Get<Plate>());
  // Label comes from the template and Icon from the user of it: children are added, not replaced.
  EXPECT_EQ(no->ChildCount(), 2);
  EXPECT_EQ(no->Child("Label")->LocalPosition(), Vec3(5, 0, 0));
  // Label has no layer of its own, so it takes the 12 that replaced Button's 5.
  EXPECT_EQ(no->Child("Label")->Layer(), 12);
  EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(AssetsTest, FaultsNameFileObjectAndFieldAndTheRestIsRead) {
  WriteAsset("Loop.template", R"({"children":[{"template":"Loop"},{"template":"Loop"}]})");
  WriteAsset("Bad.template",
             R"({"flavour":1,"position":"up","rotation":90,"scale":[1,2],"layer":"Nowhere",
      "components":[{"type":"Nothing"},{"type":"PlateBase","field":{}},{"type":"Plate","fields":{
      "Count":"x","Unknown":1,"Cost":{"amount":2,"amuont":3},"Next":{"ref":"Body/None"},"Notes":{"asset":"none"},
      "Costs":[{"amount":"few"}],"OnClick":[{"ref":".","method":"Jump"}],"Template":{"ref":"Body"},"Text":"fine"}}],
      "children":[{"name":"Body"},5]})");
  const Ref<Plate> plate = Assets::Load<Plate>("Bad");
  ASSERT_TRUE(plate) << "one fault doesn't cost the rest";
  EXPECT_EQ(plate->Text, "fine");
  EXPECT_EQ(plate->Cost.amount, 2);
  // The value "x" is refused, so the field keeps the default from the class.
  EXPECT_EQ(plate->Count, 4);
  const std::vector<std::string> errors = TakeErrors();
  EXPECT_THAT(errors, Each(HasSubstr("Bad.template: ")));
  // The matchers and the errors must pair off one to one, so a fault that is told twice, or one
  // more than expected, fails the test too.
  EXPECT_THAT(errors, UnorderedElementsAre(HasSubstr("flavour"), HasSubstr("position"), HasSubstr("[1,2]"),
                                           AllOf(HasSubstr("rotation"), HasSubstr("90")), HasSubstr("Nowhere"),
                                           HasSubstr("Nothing"), HasSubstr("\"field\""), HasSubstr("children"),
                                           HasSubstr("Plate.Count has a value of the wrong type: \"x\""),
                                           HasSubstr("Plate.Unknown"), HasSubstr("Plate.Cost.amuont"),
                                           HasSubstr("Body/None"), AllOf(HasSubstr("Plate.Notes"), HasSubstr("none")),
                                           HasSubstr("Plate.Costs[0].amount can't be read from \"few\""),
                                           AllOf(HasSubstr("Plate.OnClick"), HasSubstr("Jump")),
                                           AllOf(HasSubstr("Plate.Template"), HasSubstr("class"))));

  // A template that contains itself still loads; the inner uses are told as errors instead of
  // being followed without end.
  EXPECT_TRUE(Assets::Load<Object>("Loop"));
  EXPECT_THAT(TakeErrors(), Each(AllOf(HasSubstr("Loop.template"), HasSubstr("contains itself"))));

  WriteAsset("Broken.template", "{\n\"name\": }");
  EXPECT_FALSE(Assets::Load<Object>("Broken"));
  // A second try fails again but adds no second error. The failure isn't final either: once the
  // file holds {}, it loads.
  EXPECT_FALSE(Assets::Load<Object>("Broken"));
  EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("Broken.template"), HasSubstr("line 2"))));
  WriteAsset("Broken.template", "{}");
  EXPECT_TRUE(Assets::Load<Object>("Broken"));
}

TEST_F(AssetsTest, WhatAStyleOrADataAssetSaysWrongIsTheirs) {
  WriteAsset("Styles/Odd.styles", R"({"styles":{"Odd":{"flavour":1,"class":"Plate","fields":{"Count":"x"},
      "children":[{"template":"Inner"}]}}})");
  WriteAsset("Inner.template", R"({"taste":1})");
  WriteAsset("T.template", R"({"style":"Odd"})");
  EXPECT_TRUE(Assets::Load<Plate>("T"));
  // The order counts: the fault in the field comes last, so fields are read after the children.
  // The fault in Inner is told under Inner's own name, though it was reached through the style.
  EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("T.template, style Odd: "), HasSubstr("flavour")),
                                        AllOf(HasSubstr("Inner.template: "), HasSubstr("taste")),
                                        AllOf(HasSubstr("T.template, style Odd: "), HasSubstr("Plate.Count"))));

  WriteAsset("d.data", R"({"type":"PlateData","field":{"Size":3}})");
  // Stricter than a template: an unknown key beside "type" costs the whole data asset.
  EXPECT_FALSE(Assets::Load<PlateData>("d"));
  EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("d.data: "), HasSubstr("\"field\""))));
}

TEST_F(AssetsTest, TheLogTellsOnceWhatIsMissing) {
  // Without this call a missing asset leaves no line in the log, as the test of paths above
  // expects.
  Missing::TellLog();
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(Assets::Load<TextAsset>("Nowhere/Nothing"));
  }
  EXPECT_THAT(TakeLog(), ElementsAre("Missing asset Nowhere/Nothing"));
}

TEST_F(AssetsTest, ListsReferencesThatNothingFills) {
  WriteAsset("T.template", R"({"children":[{"name":"A","components":[{"type":"PlateBase"}]},
      {"name":"B","components":[{"type":"PlateBase","fields":{"Next":{"ref":"../A"}}}]}]})");
  const auto empty = TemplateReader::EmptyReferences(*Assets::Load<Object>("T"));
  ASSERT_EQ(empty.size(), 1u);
  // Only A is listed, since B's Next leads to A.
  EXPECT_EQ(empty[0].Holder->Name() + "." + empty[0].Field, "A.Next");
}

}  // namespace
}  // namespace engine
