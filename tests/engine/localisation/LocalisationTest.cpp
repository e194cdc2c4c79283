/*
 * Checks which text a term gives in the current language, how a change of language is announced
 * and kept, and how gaps and faulty tables are reported. The fixture writes two tables as assets
 * and loads them with Reload, and a test that adds tables must call Reload again. Terms of all
 * tables are merged, while each table has its own list of languages.
 */
#include "engine/localisation/Localisation.h"

#include "engine/assets/Missing.h"
#include "engine/settings/Settings.h"
#include "tests/support/Support.h"

namespace engine {
namespace {

using namespace testing;

class LocalisationTest : public test::EngineTest {
 protected:
  LocalisationTest() {
    Settings::UseFile(Folder() + "settings.json");
    // No language has been chosen yet, so the first Reload goes by this one.
    App::SetLanguage("Russian", "ru_RU");
    WriteAsset("Localisation/Base.json", R"({
      "languages": [{"code": "en", "name": "English"}, {"code": "ru", "name": "Russian"},
                    {"code": "xx", "name": "Unfinished", "disabled": true}, {"code": "pt-BR", "name": "Portuguese"}],
      "terms": {
        "Gui/yes": ["Yes", "Да"],
        "Gui/left": ["{\"a\":\"{[VALUE]}\"} {0}"]
      }})");
    // The languages stand in another order than in Base.json. Texts are matched by the list of
    // their own file, so "Нет" is still the Russian one.
    WriteAsset("Localisation/More.json",
               R"({"languages":[{"code":"ru"},{"code":"en"}],"terms":{"A/no":["Нет","No"]}})");
    Localisation::Reload();
  }
};

TEST_F(LocalisationTest, TranslatesIntoTheChosenLanguage) {
  EXPECT_EQ(Localisation::Language(), "Russian");
  EXPECT_EQ(Localisation::Translate("Gui/yes"), "Да");
  EXPECT_EQ(Localisation::Translate("A/no"), "Нет");
  EXPECT_EQ(Localisation::Translate("Gui/left"), "{\"a\":\"{[VALUE]}\"} {0}");
  // Terms are case-sensitive, and an unknown term is returned as it is.
  EXPECT_EQ(Localisation::Translate("gui/YES"), "gui/YES");
  EXPECT_FALSE(Localisation::HasTerm("gui/YES"));
  std::vector<std::string> terms = Localisation::Terms();
  std::erase_if(terms, [](const std::string& term) {  // the game's own
    return term != "Gui/yes" && term != "Gui/left" && term != "A/no";
  });
  EXPECT_THAT(terms, ElementsAre("Gui/yes", "Gui/left", "A/no"));
  // The disabled language is left out, and More.json adds no second "en" or "ru".
  EXPECT_THAT(Localisation::LanguageCodes(), ElementsAre("en", "ru", "pt-BR"));

  int changes = 0;
  EventTarget owner;
  Localisation::OnLanguageChanged().Add(&owner, "test", [&] { ++changes; });
  // Only this call changes anything. The next one repeats the language, Klingon is in no table and
  // Unfinished is disabled, so the count stays at 1.
  Localisation::SetLanguage("English");
  Localisation::SetLanguage("English");
  Localisation::SetLanguage("Klingon");
  Localisation::SetLanguage("Unfinished");
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(Localisation::Translate("A/no"), "No");
  Localisation::Reload();  // as after a restart
  EXPECT_EQ(Localisation::Language(), "English");
}

TEST_F(LocalisationTest, WhatIsMissingIsToldAndAFallbackShows) {
  std::vector<std::string> missing;
  EventTarget owner;
  Missing::OnMissing().Add(&owner, "test", [&](const std::string& what) { missing.push_back(what); });
  Localisation::SetFallback("Gui/new", "New");
  // This fallback is never shown, as the term has a Russian text.
  Localisation::SetFallback("A/no", "None");
  EXPECT_EQ(Localisation::Translate("Gui/new"), "New");
  EXPECT_EQ(Localisation::Translate("A/no"), "Нет");
  Localisation::Translate("Gui/left");
  // A term that is in no table and a term without a text in the current language are told in
  // different words. The fallback doesn't silence the first.
  EXPECT_THAT(missing, ElementsAre("term Gui/new", "Russian text of Gui/left"));
  EXPECT_FALSE(Localisation::HasTerm("Gui/new"));
}

TEST_F(LocalisationTest, ABrokenTableNamesItsPlaceAndCostsOnlyItself) {
  WriteAsset("Localisation/Bad.json", "{\"terms\":{\n\"a\":[\"b\"}");
  WriteAsset("Localisation/Twice.json", R"({"languages":[{"code":"en"}],"terms":{"Gui/yes":["Yep"],"x":["a","b"]}})");
  Localisation::Reload();
  EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("Bad.json"), HasSubstr("line 2")),
                                        AllOf(HasSubstr("Twice.json"), HasSubstr("Gui/yes")),
                                        AllOf(HasSubstr("Twice.json"), HasSubstr("x has more"))));
  EXPECT_EQ(Localisation::Translate("Gui/yes"), "Да");
}

}  // namespace
}  // namespace engine
