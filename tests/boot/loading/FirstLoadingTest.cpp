#include "boot/Auth.h"
#include "boot/AuthAndroidV2.h"
#include "boot/CustomSceneManager.h"
#include "boot/loading/LoadManagers.h"
#include "boot/loading/MainLoadManager.h"
#include "engine/localisation/Localisation.h"
#include "engine/settings/Settings.h"
#include "engine/ui/Label.h"
#include "foundation/GameLayers.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "tests/boot/WebTest.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/popups/PopupManager.h"

namespace Vexil::FirstLoading::LoadManager {

namespace {

using engine::Object;
using engine::Ref;
using engine::Settings;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The whole client from its first scene on, beside a server of its own.
class FirstLoadingTest : public test::WebTest {
 protected:
  FirstLoadingTest() {
    GameLayers::SetUp();
    engine::App::SetScreen(1280, 720);
    engine::Localisation::SetLanguage("English");
    Settings::DeleteAll();
    Settings::SetInt("AgreeTerms", 1);
    Settings::SetInt("AgreeGDPR", 0);
  }
  ~FirstLoadingTest() override {
    MainLoadManager::Instance().Stop();
    engine::DestroyNow(Ref<engine::Managed>(GameUI::GlobalUIFader::Instance().Owner()));
    if (GameUI::PopupManager::HasInstance()) {
      engine::DestroyNow(Ref<engine::Managed>(GameUI::PopupManager::Instance()->Owner()));
    }
  }

  static void Launch() { engine::Scenes::Load("FirstLoadingPerfomance"); }
  static std::string Scene() { return engine::Scenes::Active().Name(); }
  static bool ReachesMenu() {
    return Await([] { return Scene() == "Menu"; });
  }
  // The text of a label that the player sees; empty for a hidden one.
  static std::string Shown(const std::string& path) {
    const Ref<Object> root = Object::FindByName("UI Root");
    const Ref<Object> object = root ? root->Child("Screen/" + path) : nullptr;
    return object && object->ActiveInHierarchy() ? object->Get<engine::Label>()->PrintedText() : std::string();
  }
  static GameUI::PopupType Popup() {
    const auto popup = GameUI::PopupManager::Instance()->GetCurrentPopup(GameUI::PopupPriority::Critical);
    return popup ? popup->CurrentType() : GameUI::PopupType();
  }
  // The steps that began since the last call.
  std::vector<std::string> TakeSteps() {
    std::vector<std::string> steps;
    for (const std::string& line : TakeLog()) {
      const std::string mark = "[MainLoadManager.StartLoadManager] STARTED ";
      if (line.starts_with(mark)) {
        steps.push_back(line.substr(mark.size(), line.find("LoadManager!") - mark.size()));
      }
    }
    return steps;
  }
};

TEST_F(FirstLoadingTest, LaunchLeadsToTheMenuAsTheSamePlayer) {
  Launch();
  ASSERT_TRUE(Await([] { return Shown("UserId") != ""; }));
  EXPECT_EQ(Shown("Percent"), "47%");
  EXPECT_EQ(Shown("Trouble"), "");
  const int player = LocalUser::UserID();
  EXPECT_EQ(Shown("UserId"), "ID: " + std::to_string(player));
  ASSERT_TRUE(ReachesMenu());
  RunSeconds(1);
  EXPECT_THAT(TakeSteps(),
              ElementsAre("CheckInternet", "UserCheckRegion", "Auth", "NetworkTypeChecker", "BaseJson", "Firebase",
                          "Assemblage", "LocalUser", "Shop", "BaseData", "Bank", "Inventory", "Clan", "Achievement",
                          "Ability", "Pool", "EndData"));
  EXPECT_EQ(Shown("MainMenuHead/Left/Player/Name"), LocalUser::Name());
  EXPECT_FALSE(Inventory::Instance().Weapons().empty());

  Launch();
  Run(3);
  ASSERT_TRUE(ReachesMenu());
  EXPECT_EQ(LocalUser::UserID(), player);
}

}  // namespace

}  // namespace Vexil::FirstLoading::LoadManager
