// Damaged files and hostile answers: whatever the bytes, the readers answer or throw, and never crash.
#include <random>

#include "engine/assets/Template.h"
#include "engine/core/Error.h"
#include "engine/json/Json.h"
#include "engine/json/Xml.h"
#include "tests/support/Support.h"

namespace engine {
namespace {

// Makes damaged variants of a text. The seed fixes the sequence of random numbers, so a run in the
// same build goes through the same variants again.
class Mutator {
 public:
  explicit Mutator(unsigned seed) : _random(seed) {}

  std::string Next(const std::string& text) {
    static const std::vector<std::string> PIECES = {"{",  "}",    "[",  "]",     "\"",   ":",
                                                    ",",  "null", "-1", "1e999", "\\u",  "..",
                                                    "/",  "<",    ">",  "&",     "\xff", "99999999999999999999",
                                                    "{}", "[]"};
    std::string result = text;
    // One to four changes, each made to the result of those before it.
    for (std::size_t changes = 1 + Below(4); changes > 0; --changes) {
      // The size itself is a valid place: inserting there appends, and erasing there does nothing.
      const std::size_t place = Below(result.size() + 1);
      switch (Below(5)) {
        case 0:
          result.insert(place, PIECES[Below(PIECES.size())]);
          break;
        case 1:
          result.erase(place, Below(12));
          break;
        case 2:
          // Copies up to 39 characters of the undamaged text, which repeats keys and brackets in
          // odd places.
          result.insert(place, text.substr(Below(text.size()), Below(40)));
          break;
        case 3:
          result.insert(place, 1, static_cast<char>(Below(256)));
          break;
        default: {
          // Another value where one stood: well-formed, yet of the wrong kind.
          const std::size_t colon = result.find(':', place);
          // Without a colon the search starts at npos and finds nothing, so the check of end
          // covers both cases.
          const std::size_t end = result.find_first_of(",}]", colon);
          if (end != std::string::npos) {
            // Picks from places 7 to 9 of PIECES, which are null, -1 and 1e999, so pieces must not
            // be added or moved before them. For example {"a":5} may become {"a":null}.
            result.replace(colon + 1, end - colon - 1, PIECES[7 + Below(3)]);
          }
        }
      }
    }
    return result;
  }

 private:
  // Gives 0 to limit - 1. The check for 0 keeps an empty text from causing a division by zero.
  std::size_t Below(std::size_t limit) { return limit == 0 ? 0 : _random() % limit; }
  std::mt19937 _random;
};

// Contains itself through children, so damaged input can nest records as well as lists and maps.
struct Deep {
  int number = 0;
  std::string text;
  std::vector<std::shared_ptr<Deep>> children;
  OrderedMap<int, std::vector<float>> table;
  FIELDS(number, text, children, table)
};

class MutationTest : public test::EngineTest {
 protected:
  // The switch is shared by all tests, so the destructor must turn it on again, or later tests
  // would find nothing in the log.
  MutationTest() { Log::Enabled = false; }
  ~MutationTest() override { Log::Enabled = true; }

  // Answers how many were read without an exception, so that the test knows it got past the first character.
  template <class F>
  static int Feed(const std::string& text, const F& read) {
    Mutator mutator(7);
    int good = 0;
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(1500);
    constexpr int FEWEST = 2000;  // also on a busy machine
    // Goes on until at least 2000 variants were read and 1.5 s have passed, whichever comes later.
    for (int fed = 0; fed < FEWEST || std::chrono::steady_clock::now() < end; ++fed) {
      try {
        read(mutator.Next(text));
        // Counted only when read returned. An Error is a proper answer to a damaged text, but an
        // exception of another type isn't caught and fails the test.
        ++good;
      } catch (const Error&) {
      }
    }
    return good;
  }
};

TEST_F(MutationTest, Records) {
  EXPECT_GT(Feed(R"({"number":5,"text":"aя\u0041","children":[null,{"table":{"7":[1,2.5]}}],"other":[[{}]]})",
                 [](const std::string& text) {
                   // What was read is written and read once more, so odd values that got through
                   // are tried on the writer too. The record may be null, as when the whole text
                   // is null.
                   if (const auto record = Json::Read<Deep>(text)) {
                     Json::Read<Deep>(Json::Write(*record));
                   }
                 }),
            100);
}

TEST_F(MutationTest, Xml) {
  EXPECT_GT(Feed(R"(<?xml version="1.0"?><map a="1"><!-- x --><w b='&lt;'>t</w><![CDATA[x]]></map>)",
                 [](const std::string& text) { XmlElement::Parse(text); }),
            100);
}

TEST_F(MutationTest, TemplatesAndScenes) {
  // Plate is registered in AssetsTest.cpp. Without that file in the same program its type would be
  // unknown, and the fields below would not be tried.
  WriteAsset("Inner.template", R"({"name":"I","children":[{"name":"L","components":[{"type":"Plate"}]}]})");
  const std::string text =
      R"({"name":"A","layer":3,"position":[1,2,3],"components":[{"type":"Plate","fields":{"Count":1,
    "Mask":3,"Tint":"FF0000","Turn":[1,2,3],"Cost":{"amount":1,"shown":{"ref":"B/../B"}},"Costs":[{"amount":2}],
    "ByKind":{"Plain":{"ref":"/B"}},"Next":{"ref":"B"},"Template":{"asset":"Inner"},
    "OnClick":[{"ref":"B","method":"Press","value":[1,2]}]}}],
    "children":[{"name":"B","template":"Inner","components":[{"type":"Plate"}],"children":[{"name":"L","active":false}]}]})";
  EXPECT_GT(Feed(text, [](const std::string& json) { TemplateReader::ReadTemplate(json, "a"); }), 100);
  // A scene is a list of roots, so the same object is wrapped in one and goes through the other
  // entry point.
  EXPECT_GT(Feed("{\"roots\":[" + text + "]}", [](const std::string& json) { TemplateReader::ReadScene(json, "a"); }),
            100);
}

}  // namespace
}  // namespace engine
