/*
 * Leads the player through the terms and the question about ads, then sets defaults for the device
 * and loads the sign-in scene. A question whose answer is already in the settings is skipped, and
 * both the popups and the stored answers lead to OnConsentsKnown. The scene load starts only
 * there, so the game stays on this scene until both answers exist.
 */
#include "boot/FirstLoadingPerfomanceManager.h"

#include "boot/AndroidPreloadSceneLoader.h"
#include "boot/CustomSceneManager.h"
#include "data/OptionsManager.h"
#include "data/config/Configuration.h"
#include "data/config/StaticAndConstItems.h"
#include "engine/core/App.h"
#include "engine/settings/Settings.h"
#include "foundation/TimeUtils.h"
#include "platform/ads/ADSManager.h"
#include "platform/analytics/Analytic.h"
#include "ui/menu/DebugConsole.h"
#include "ui/menu/DebugLogsCollector.h"

REGISTER(FirstLoadingPerfomanceManager)

using engine::Settings;
using Vexil::Analytic::Analytic;

namespace {

constexpr const char* AGREE_TERMS = StaticAndConstItems::PPK_AGREE_TERMS;
constexpr const char* AGREE_GDPR = StaticAndConstItems::PPK_ADS_GDPR;

// Up to so much memory, in MB, a device gets the quality of that index.
constexpr int QUALITY_MEMORY[] = {1180, 2048, 3072};
constexpr int FREE_FRAME_RATE_MEMORY = 1536;

}  // namespace

void FirstLoadingPerfomanceManager::OnCreated() {
  // The scene service itself starts only behind the consents: after a long pause it would lead past them.
  CustomSceneManager::SetTargetFramerate(SceneNames::FirstLoadingPerfomance);
  Analytic::AddFirstEntranceEvent(Analytic::FirstEntranceStep::PreLoadScene, "Awake");
}

void FirstLoadingPerfomanceManager::OnEnabled() {
  DebugConsole::Instance().Init();
  DebugLogsCollector::Instance().Start();
}

void FirstLoadingPerfomanceManager::OnStarted() {
  if (Settings::Has(AGREE_TERMS)) {
    CheckGDPR();
  } else {
    TermsPopup->SetActive(true);
  }
  ADSManager::Initialize();
}

void FirstLoadingPerfomanceManager::OnClickAgree() {
  Settings::SetInt(AGREE_TERMS, 1);
  TermsPopup->SetActive(false);
  CheckGDPR();
}

void FirstLoadingPerfomanceManager::CheckGDPR() {
  // The presence of the key is tested and not its value, since a refusal is stored as 0 and must
  // skip the popup just as a consent does.
  if (Settings::Has(AGREE_GDPR)) {
    OnConsentsKnown(Settings::GetInt(AGREE_GDPR) == 1);
  } else {
    AdsGDPRPopup->SetActive(true);
  }
}

void FirstLoadingPerfomanceManager::OnClickGDPR_Yes() {
  Settings::SetInt(AGREE_GDPR, 1);
  OnConsentsKnown(true);
}

void FirstLoadingPerfomanceManager::OnClickGDPR_No() {
  Settings::SetInt(AGREE_GDPR, 0);
  OnConsentsKnown(false);
}

void FirstLoadingPerfomanceManager::OnConsentsKnown(bool areAdsPersonal) {
  AdsGDPRPopup->SetActive(false);
  // A game that is killed a moment later doesn't ask again.
  Settings::Save();
  Configuration::SetAdsEnableGDPR(areAdsPersonal);
  TimeUtils::InitThaiCalendarCrashFix();
  ChooseQuality();
  StartRoutine(LoadNextScene());
}

void FirstLoadingPerfomanceManager::ChooseQuality() {
  const int memory = engine::App::SystemMemoryMb();
  // Each default is set only while its key is missing, so a value already in the settings survives
  // the next start.
  if (!Settings::Has("aframrate")) {
    OptionsManager::SetAllowFrameRate(memory > FREE_FRAME_RATE_MEMORY);
  }
  if (!Settings::Has("qli")) {
    int quality = 0;
    for (const int limit : QUALITY_MEMORY) {
      // Each limit that is exceeded adds one to the index: 1180 MB gives 0, 2000 MB gives 1 and
      // 4096 MB gives 3. A device exactly at a limit stays below it.
      quality += memory > limit;
    }
    OptionsManager::SetDefaultQualityLevelIndex(quality);
  }
}

engine::Routine FirstLoadingPerfomanceManager::LoadNextScene() {
  const std::shared_ptr<engine::SceneOperation> loading = engine::Scenes::LoadAsync(SceneNames::FirstLoadingAuth);
  loading->SetAllowActivation(false);
  while (loading->Progress() < 0.9f) {
    co_await engine::NextFrame();
  }
  // Reported while activation is still held back, so the event is sent before this scene can be
  // replaced.
  Analytic::AddFirstEntranceEvent(Analytic::FirstEntranceStep::PreLoadScene, "Complete");
  loading->SetAllowActivation(true);
  // The instance used here doesn't outlive the next scene's start: FirstLoadingAuthManager
  // disposes of it in its OnCreated.
  AndroidPreloadSceneLoader::Instance().TryFix();
  CustomSceneManager::Instance().SetTargetFramerate(SceneNames::FirstLoadingAuth);
}
