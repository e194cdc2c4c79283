#pragma once

#include <array>
#include <limits>
#include <string>
#include <vector>

#include "foundation/ComponentSingleton.h"

// An overlay with frame time, memory and the ping of the battle server. It starts hidden, and measures only while it is
// shown.
class FPSDisplay : public ComponentSingleton<FPSDisplay> {
 public:
  void InitializeSingleton() override;
  void Enable() { Owner().SetActive(true); }
  void Disable() { Owner().SetActive(false); }
  bool IsEnabled() const { return Owner().ActiveSelf(); }

  // Milliseconds.
  void AddPing(int ping);
  // A second row with the mean and the lowest rates.
  bool NeedToCalculateAdditionalFPSData() const { return _needToCalculateAdditionalFPSData; }
  void SetNeedToCalculateAdditionalFPSData(bool need);
  // That row begins anew.
  void Reset();

  // What it shows.
  std::array<std::string, 4> FirstRow() const { return {_strFps, _strStatic, _strGCMemory, _strPing}; }

 protected:
  void OnFrame() override;
  void OnAfterFrame() override;
  void OnDebugGui() override;
  void OnDisabled() override { Reset(); }

 private:
  class Statistics {
   public:
    void Add(float fps);
    std::string ToText() const;

   private:
    static constexpr std::size_t MOST_FRAMES = 15000;
    static constexpr int FRAMES_TO_SKIP_BEFORE_UPDATE_LOW_FPS = 120;

    double _totalFps = 0;
    std::size_t _framesCount = 0;
    float _minFps = std::numeric_limits<float>::max();
    std::vector<float> _lastFrames;  // a ring
    std::array<float, 3> _lowFps{};
  };

  float _deltaTime = 0;  // smoothed; 0 before the first frame
  int _shownFrames = 0;
  std::array<int, 5> _pings{};  // oldest first
  std::size_t _pingCounter = 0;
  bool _needToCalculateAdditionalFPSData = false;
  Statistics _statistics;
  std::string _strFps;
  std::string _strStatic;
  std::string _strGCMemory;
  std::string _strPing;
  std::string _strFPSAdditionalInfo;

  COMPONENT(FPSDisplay, engine::Component)
  FIELDS()
};
