#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "foundation/Singleton.h"
#include "platform/ads/ADSSource.h"

// Adverts that reward who watches them, so many in a period. Its sources start from the player's record: ask it only
// when that is loaded.
class ADSManager : public Singleton<ADSManager>, public engine::EventTarget {
 public:
  using Sources = std::vector<std::unique_ptr<Vexil::ADS::ADSSource>>;
  // How it ended, and what the web server must be told of it. Not called once the game has started anew.
  using OnShow = std::function<void(Vexil::ADS::ShowResult result, const std::string& srcType)>;

  ADSManager();

  // Starts the service, not the manager.
  static void Initialize();
  static bool HaveAds(Vexil::ADS::ADSType type);
  // One at a time. False when none can be shown: the callback then hears nothing.
  static bool Show(Vexil::ADS::ADSType type, OnShow callback);
  static std::string DebugStrng();

  // The first that has an advert plays it.
  const Sources& AllSources() const { return _sources; }

 private:
  void RefreshTimeout();
  Vexil::ADS::ADSSource* SelectSource(Vexil::ADS::ADSType type) const;
  void OnSourceShown(Vexil::ADS::ShowResult result, const std::string& srcType);
  void OnRestart();

  Sources _sources;
  bool _inProgress = false;
  OnShow _currentCallback;
};
