#pragma once

#include <any>
#include <string>

#include "engine/core/Component.h"

namespace engine {
class Label;
class LocalisedLabel;
class LocalisedParams;
class Slider;
}  // namespace engine
namespace Vexil::FirstLoading::LoadManager {
enum class Trouble;
}

namespace GameUI {

// The third scene: shows how far the way to the menu is, and what holds it up. Every restart of the game begins here.
class FirstLoadingMainManager : public engine::Component {
 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  void OnProgressChanged(float progress);
  void LoadManagersComplete();
  // On the first start of certain days after the player came first.
  static void AnalyticRetentionDay();
  // Until the reward of its quest is taken.
  void StartTutorialIfNeeded();
  void OnTutorialOfferClosed(const std::string& result, const std::any& data);
  static void ProcessTutorialSkipping();
  static void ShowTutorialScene();
  static void ShowMenuScene();

  engine::Ref<engine::Slider> _progressBar;
  engine::Ref<engine::Label> _progressPercent;
  engine::Ref<engine::LocalisedParams> _versionTextParamManager;
  engine::Ref<engine::Label> _userIdLabel;
  engine::Ref<engine::LocalisedLabel> _troubleLabel;
  Vexil::FirstLoading::LoadManager::Trouble _trouble{};  // the worst since the last progress

  COMPONENT(FirstLoadingMainManager, engine::Component)
  FIELDS(_progressBar, _progressPercent, _versionTextParamManager, _userIdLabel, _troubleLabel)
};

}  // namespace GameUI
