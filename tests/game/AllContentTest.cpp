/*
 * Walks the game's content on disk and fails on what is broken in it: files that do not load,
 * empty references, unknown terms and pictures, letters too faint for their plate, keys or names
 * that stand twice. The fixture sets up the client and reads which fields may stay empty;
 * templates and scenes then go through Check, while the other tests read files or source code as
 * plain text. What loading writes to the log counts as well, so several tests end by taking it.
 * Paths are relative, so the tests must run where content, src and tests lie.
 */
#include <filesystem>
#include <fstream>
#include <regex>

#include "battle/bots/state_machine/AIControllerAsset.h"
#include "client/Setup.h"
#include "engine/animation/AnimatorGraph.h"
#include "engine/assets/Styles.h"
#include "engine/assets/Template.h"
#include "engine/audio/AudioClip.h"
#include "engine/json/Node.h"
#include "engine/localisation/Localisation.h"
#include "engine/render/Mesh.h"
#include "engine/settings/SafeFile.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "tests/support/Support.h"

namespace {

using namespace engine;
using testing::IsEmpty;
namespace fs = std::filesystem;

// By their paths among the assets.
std::map<std::string, std::string> FilesWith(const std::string& extension) {
  std::map<std::string, std::string> files;
  for (const fs::directory_entry& file : fs::recursive_directory_iterator("content")) {
    if (file.path().extension() == extension) {
      // "content/Gui/Windows/Shop.template" becomes "Gui/Windows/Shop", the form that Assets::Load
      // takes. Files that differ only in their extension cannot clash, since one call gathers a
      // single extension.
      files[file.path().lexically_relative("content").replace_extension().string()] = ReadWholeFile(file.path());
    }
  }
  return files;
}

template <class T>
void ExpectAll(const std::string& extension) {
  for (const auto& [path, text] : FilesWith(extension)) {
    EXPECT_TRUE(Assets::Load<T>(path)) << path << extension;
  }
}

// From 1 for the same brightness to 21 for black on white.
float Contrast(const Colour& a, const Colour& b) {
  // Undoes the sRGB curve of each part before weighing them, then adds 0.05, which also keeps the
  // division below from a zero. White gives 1 + 0.05 and black 0.05, so their contrast is 1.05 /
  // 0.05 = 21. Alpha plays no part, so callers have to sort out see-through colours themselves.
  const auto brightness = [](const Colour& colour) {
    const auto linear = [](float part) {
      return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(colour.r) + 0.7152f * linear(colour.g) + 0.0722f * linear(colour.b) + 0.05f;
  };
  return std::max(brightness(a), brightness(b)) / std::min(brightness(a), brightness(b));
}

// The set is new for each node, so only keys of the same object clash: {"a": 1, "a": 2} fails,
// {"a": {"x": 1}, "b": {"x": 2}} passes. This needs Members() to hand out repeated keys rather
// than merge them.
void ExpectEachKeyOnce(const std::string& path, const JsonNode& node) {
  std::set<std::string> keys;
  for (const auto& [key, value] : node.Members()) {
    EXPECT_TRUE(keys.insert(key).second) << path << ": \"" << key << "\" stands twice in one place";
    ExpectEachKeyOnce(path, value);
  }
  // Objects inside of lists are reached only through here; anything but a list gives an empty
  // vector and ends the descent.
  for (const JsonNode& item : node.IsArray() ? node.Items() : std::vector<JsonNode>()) {
    ExpectEachKeyOnce(path, item);
  }
}

// Such as {[LEVEL]} and {0}.
std::set<std::string> ValuesIn(const std::string& text) {
  // A set forgets order and repetition, so "{0} of {1}" and "{1}: {0}, {0}" count as the same
  // values. Empty braces and braces around several words do not match.
  static const std::regex value(R"(\{\[?\w+\]?\})");
  return {std::sregex_token_iterator(text.begin(), text.end(), value), std::sregex_token_iterator()};
}

class AllContentTest : public test::EngineTest {
 protected:
  AllContentTest() {
    client::SetUp("content");
    for (const fs::directory_entry& file : fs::directory_iterator("tests/content/Optional")) {
      std::ifstream words(file.path());
      for (std::string line; std::getline(words, line);) {
        // A # starts a remark up to the end of the line. Without one, find gives npos and substr
        // keeps the whole line. The rest is split at blanks, so a line may hold several names.
        std::istringstream fields(line.substr(0, line.find('#')));
        _optional.insert(std::istream_iterator<std::string>(fields), {});
      }
    }
  }

  // Runs all checks on one loaded tree. The path serves only for the messages, and a failure does
  // not stop the checks after it.
  void Check(const std::string& path, const Object& root) {
    for (const TemplateReader::EmptyReference& empty : TemplateReader::EmptyReferences(root)) {
      const std::string field = empty.Holder->Class().Name() + "." + empty.Field;
      // The order matters: a field enters _told only when it is not optional, and insert tells
      // whether it is new there. One forgotten field of a class used in a hundred templates thus
      // fails once, not a hundred times.
      if (!IsOptional(empty) && _told.insert(field).second) {
        ADD_FAILURE() << field << " is empty, first in " << path << " at " << empty.Holder->Owner().ScenePath()
                      << ": fill it, or list it in a file of tests/content/Optional";
      }
    }
    for (const Ref<LocalisedLabel>& label : root.GetAllInDescendants<LocalisedLabel>(true)) {
      EXPECT_TRUE(label->Term().empty() || Localisation::HasTerm(label->Term())) << path << ": term " << label->Term();
    }
    for (const Ref<SpriteWidget>& sprite : root.GetAllInDescendants<SpriteWidget>(true)) {
      EXPECT_TRUE(sprite->SpriteName().empty() || sprite->Sprite()) << path << ": sprite " << sprite->SpriteName();
    }
    CheckLetters(path, root);
  }

  // What is written on buttons, badges and ribbons stands out from their whole plate.
  void CheckLetters(const std::string& path, const Object& root) {
    for (const Ref<Label>& label : root.GetAllInDescendants<Label>(true)) {
      // The search starts above the label's own object, so a picture on that object is not taken
      // for the plate.
      const Ref<Object> above = label->Owner().Parent();
      const Ref<SpriteWidget> plate = above ? above->GetInParents<SpriteWidget>() : nullptr;
      const AtlasSprite* sprite = plate ? plate->Sprite() : nullptr;
      // A sprite is there only if a plate is, so testing it first also guards the uses of plate
      // behind it.
      const bool isSign =
          sprite != nullptr && (plate->Get<Button>() || sprite->Name == "Slant" || sprite->Name == "Circle");
      // Clear stands for "no sign here", so the alpha test below skips labels without a plate
      // together with those on see-through ones, where what lies behind would show.
      const Colour colour = isSign ? plate->Colour() * sprite->Tint : Colour::Clear();
      if (colour.a < 0.9f || colour == Colour::White()) {  // the white ones get their colour from the code
        continue;
      }
      // A gradient has to pass at both of its ends; without one, the same flat colour is compared
      // twice. For white letters 4.5 means that the plate's brightness, with its 0.05, is at most
      // 1.05 / 4.5, about 0.23.
      for (const Colour& end : {plate->TopColour(), plate->BottomColour()}) {
        EXPECT_GE(Contrast(label->Colour(), plate->HasGradient() ? colour * end : colour), 4.5f)
            << path << ": " << label->Owner().ScenePath();
      }
    }
  }

 private:
  // The engine's own components do without their references.
  bool IsOptional(const TemplateReader::EmptyReference& empty) const {
    // Climbs from the holder's class to its bases, so an entry for a base class covers whatever
    // derives from it.
    for (const ClassInfo* type = &empty.Holder->Class(); type != nullptr; type = type->Super()) {
      // Fields are asked of an instance, so one is made just for that. A class for which New gives
      // null can still be excused by the lists.
      const std::unique_ptr<Managed> sample(type->New());
      // Under the Itanium ABI of GCC and Clang, type names inside namespace engine begin with
      // "N6engine", 6 being the length of the word. Other compilers spell type names differently,
      // and this test would then find no class of the engine.
      const bool isOfEngine = std::string_view(type->Type().name()).starts_with("N6engine") && sample != nullptr &&
                              std::ranges::any_of(type->Fields(*sample), [&](const FieldInfo& field) {
                                // A reference deeper inside a field is named with dots; only the
                                // part before the first dot is a field of the class itself.
                                return field.Name == empty.Field.substr(0, empty.Field.find('.'));
                              });
      if (isOfEngine || _optional.contains(type->Name() + "." + empty.Field)) {
        return true;
      }
    }
    return false;
  }

  // Entries read "Class.Field", with the field's full dotted name.
  std::set<std::string> _optional;
  // Lives as long as the fixture, so a field is told once per test, across all its files.
  std::set<std::string> _told;
};

// What stands inside of other files is checked there, since those may complete it.
TEST_F(AllContentTest, EveryTemplateAndSceneIsWhole) {
  const std::map<std::string, std::string> templates = FilesWith(".template");
  const std::map<std::string, std::string> scenes = FilesWith(".scene");
  // One long text of all templates and scenes, so that a single search tells whether any of them
  // uses a given template.
  std::string all;
  for (const auto* files : {&templates, &scenes}) {
    for (const auto& [path, text] : *files) {
      all += text;
    }
  }
  for (const auto& [path, text] : templates) {
    // Skips shared parts and whatever another file names as its template. The search is for the
    // exact spelling, with one blank after the colon; a file written otherwise would not count as
    // a user, and its template would be checked alone.
    if (path.find("/Parts/") == path.npos && all.find("\"template\": \"" + path + "\"") == all.npos) {
      const Ref<Object> root = Assets::Load<Object>(path);
      EXPECT_TRUE(root) << path;
      if (root) {
        Check(path, *root);
      }
    }
  }
  for (const auto& [path, text] : scenes) {
    for (const std::unique_ptr<Object>& root : TemplateReader::ReadScene(text, path)) {
      Check(path, *root);
    }
  }
  // Most of them are loaded by now.
  ExpectAll<DataAsset>(".data");
  ExpectAll<Mesh>(".mesh");
  ExpectAll<ClipLibrary>(".clips");
  ExpectAll<AnimatorGraph>(".graph");
  ExpectAll<AudioClip>(".sound");
  ExpectAll<BattlePlayerAI::AIControllerAsset>(".mind");
  // Loading can succeed and still complain, so the log has to be empty too. It is taken last to
  // cover everything loaded above.
  EXPECT_THAT(TakeLog(), IsEmpty());
}

// The code chooses their plates, by the currency: gold is written in gold, all else in white.
TEST_F(AllContentTest, PricesStandOutFromTheirPlates) {
  const Colour gold = *Styles::FindColour("Gold");
  for (const char* name : {"BgAzureInfoTable", "BgGreenInfoTableFragments", "BgBlackMood", "BgBlueBtnShopFull",
                           "BtnYellowCraft", "BtnPurpleBMarket", "BgYellowInfoTable", "BtnOrangeBMarket"}) {
    const bool isForGold =
        std::string_view(name) == "BgYellowInfoTable" || std::string_view(name) == "BtnOrangeBMarket";
    // Only the sprite's own tint is compared, as no label or plate is loaded here.
    EXPECT_GE(Contrast(isForGold ? gold : Colour::White(), Atlas::Default()->Sprite(name)->Tint), 4.5f) << name;
  }
}

TEST_F(AllContentTest, EverySharedPartAndPictureLoads) {
  for (const std::string& path : Assets::PathsIn("Gui/Parts")) {
    EXPECT_TRUE(Assets::Load<Object>(path)) << path;
  }
  for (const auto& [path, text] : FilesWith(".picture")) {
    EXPECT_TRUE(Assets::Load<Texture>(path)) << path;
  }
  // Parts loaded on their own may miss what their users supply, so messages with these words are
  // let through and any other fails. An empty log passes as well.
  EXPECT_THAT(TakeLog(), testing::Each(testing::HasSubstr("here or above"))) << "Only their users have those";
}

TEST_F(AllContentTest, EveryTermStandsOnce) {
  Localisation::Reload();
  EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(AllContentTest, EveryTextIsThereInEachLanguageWithTheSameValues) {
  for (const auto& [path, text] : FilesWith(".json")) {
    // Other .json files become an empty node, so the loop below has no terms to visit for them.
    const JsonNode table = path.starts_with("Localisation/") ? JsonNode::Parse(text) : JsonNode();
    for (const auto& [term, texts] : table["terms"].Members()) {
      // The first language is the measure for the others: a text is empty in all of them or in
      // none, and holds the same values, in whatever order the grammar wants.
      EXPECT_EQ(texts.Count(), table["languages"].Count()) << path << ": " << term;
      for (const JsonNode& one : texts.Items()) {
        EXPECT_EQ(one.ToText().empty(), texts[0].ToText().empty()) << path << ": " << term;
        EXPECT_EQ(ValuesIn(one.ToText()), ValuesIn(texts[0].ToText())) << path << ": " << term;
      }
    }
  }
}

TEST_F(AllContentTest, NoKeyStandsTwice) {
  for (const fs::directory_entry& file : fs::recursive_directory_iterator("content")) {
    const std::string text = file.is_regular_file() ? ReadWholeFile(file.path()) : "";
    // Goes by the content and not by the extension, so each file that begins with an object is
    // parsed, whatever it is called. Folders give an empty text and drop out here.
    if (text.starts_with('{')) {
      ExpectEachKeyOnce(file.path(), JsonNode::Parse(text));
    }
  }
}

// Who copies one and forgets the name inside opens the other one.
TEST_F(AllContentTest, EveryCopyHasANameOfItsOwnInside) {
  const std::string models = "Gui/Prefabs/Menu3DModels/Weapons";
  for (const std::string& folder : {std::string("Gui/Windows"), std::string("Gui/Prefabs/Popups"),
                                    std::string("Weapons/Prefabs"), std::string("Weapons/FirstLookPrefabs"), models}) {
    std::map<std::string, std::string> owners;
    for (const std::string& path : Assets::PathsIn(folder)) {
      const std::unique_ptr<AssetFile> file = Assets::Read(path, ".template");
      const JsonNode node = file == nullptr ? JsonNode() : JsonNode::Parse(file->Bytes);
      // Where the name stands depends on the kind: models of weapons name the template of their
      // first child, others their type, and those without a type the style of their model. Files
      // with no text there are passed over.
      const JsonNode name = folder == models   ? node["children"][0]["template"]
                            : node.Has("type") ? node["type"]
                                               : node["@Model"]["style"];
      if (name.IsText()) {
        // emplace leaves the first owner in place and returns it, so the message can name both
        // files. The map is made anew for each folder, so the same name in two folders is fine.
        const auto [owner, isNew] = owners.emplace(name.ToText(), path);
        EXPECT_TRUE(isNew) << "Both " << owner->second << " and " << path << " say " << name.ToText() << " inside";
      }
    }
    // Without this, a wrong folder or a changed layout of the files would leave nothing to
    // compare, and the test would pass.
    EXPECT_GT(owners.size(), 4u) << folder;
  }
}

// Only what it names in full, or the beginning of it.
TEST_F(AllContentTest, EveryTermThatTheCodeShowsIsThere) {
  // Takes a quoted text only if a comma or a closing bracket follows, which leaves out pieces
  // joined with +. The delimiter "re" is needed because the pattern itself contains )", which
  // would end a plain raw string.
  const std::regex text(R"re("([^"{}]+)"(?=\s*[,)]))re");
  const std::vector<std::string> terms = Localisation::Terms();
  int found = 0;
  for (const fs::directory_entry& file : fs::recursive_directory_iterator("src")) {
    if (file.path().extension() != ".cpp") {
      continue;
    }
    const std::string code = ReadWholeFile(file.path());
    for (const std::string call : {"SetTerm(", "Translate(", "FillWithLocalization("}) {
      for (std::size_t at = code.find(call); at != code.npos; at = code.find(call, at + 1)) {
        // Takes everything up to the next semicolon, across lines and nested calls. With
        // "SetTerm(" at 10 and the semicolon at 40, that is 40 - 10 - 8 = 22 characters from 18
        // on.
        const std::string arguments = code.substr(at + call.size(), code.find(';', at) - at - call.size());
        for (std::sregex_iterator named(arguments.begin(), arguments.end(), text), end; named != end; ++named) {
          const std::string term = named->str(1);
          // A text right behind the bracket is a term in any case; later ones count only with a
          // slash, so that other arguments are not taken for terms.
          if (named->position() == 0 || term.find('/') != term.npos) {
            ++found;
            EXPECT_TRUE(std::ranges::any_of(terms, [&term](const auto& known) { return known.starts_with(term); }))
                << file.path() << ": " << term;
          }
        }
      }
    }
  }
  // Guards the search itself: if the calls were renamed, nothing would be found and nothing could
  // fail.
  EXPECT_GT(found, 100);
}

}  // namespace
