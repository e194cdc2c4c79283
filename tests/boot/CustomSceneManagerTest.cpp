#include "boot/CustomSceneManager.h"

#include "tests/support/Support.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class CustomSceneManagerTest : public test::EngineTest, public engine::EventTarget {
 protected:
  CustomSceneManagerTest() {
    for (const char* name : {"Menu", "FirstLoadingMain", "FirstLoadingPerfomance", "Port"}) {
      WriteAsset(std::string("Scenes/") + name + ".scene", R"({"roots": []})");
    }
    _service.OnSceneChange.Add(this, &CustomSceneManagerTest::NoteChange);
    _service.OnSceneFullyLoaded.Add(this, &CustomSceneManagerTest::NoteLoaded);
  }
  void NoteChange(const std::string& name) { _heard.push_back("to " + name); }
  void NoteLoaded(const std::string& name) { _heard.push_back("in " + name); }
  CustomSceneManager::LoadedHandler Handler() {
    return [this](engine::Scene& scene) { _heard.push_back("handler " + scene.Name()); };
  }
  std::vector<std::string> Take() { return std::exchange(_heard, {}); }

  CustomSceneManager& _service = CustomSceneManager::Instance();
  std::vector<std::string> _heard;
};

TEST_F(CustomSceneManagerTest, LoadsAreToldBeforeAndAfter) {
  _service.LoadScene("Port", Handler());
  EXPECT_THAT(Take(), ElementsAre("to Port"));
  // An empty name changes nothing, not even who waits for the load.
  _service.LoadScene("");
  EXPECT_EQ(_service.LoadSceneAsync(""), nullptr);
  Run();
  EXPECT_THAT(Take(), ElementsAre("handler Port", "in Port"));
  EXPECT_TRUE(CustomSceneManager::IsCurrentSceneIsGame());

  // A scene beside the active one is nobody's.
  engine::Scenes::Load("Menu", engine::LoadMode::Additive);
  Run();
  EXPECT_THAT(Take(), ElementsAre("in Menu"));

  _service.LoadSceneAsync("Menu")->SetAllowActivation(false);
  Run(20);
  EXPECT_THAT(Take(), ElementsAre("to Menu"));
}

TEST_F(CustomSceneManagerTest, ARestartLoadsFromTheBeginning) {
  _service.RestartGame(false, "test");
  _service.RestartGame(true, "test");
  Run();
  EXPECT_THAT(Take(), ElementsAre("to FirstLoadingMain", "to FirstLoadingPerfomance", "in FirstLoadingPerfomance"));
  EXPECT_FALSE(CustomSceneManager::IsCurrentSceneIsGame());
  Run(5);
  EXPECT_THAT(Take(), IsEmpty());
}

}  // namespace
