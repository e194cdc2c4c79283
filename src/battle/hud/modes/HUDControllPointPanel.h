#pragma once

#include <map>
#include <string>

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

// The badge of one control point: its sign, and segments that light up as it is taken. The sign and each segment have a
// child for each side, named by its number; 0 is nobody.
// The game itself doesn't use it: HUDControlPointPointer does the job.
class CPMSignatureController : public BaseHUDObject {
 public:
  std::string sign() const { return Name(); }
  int localProgress() const { return _localProgress; }
  // One that is off hides itself again when it is shown.
  bool enableState() const { return _enableState; }
  void SetEnableState(bool state) { _enableState = state; }

  void SetSignColor(int team);
  void SetSegsColor(int team);
  void SetProgress(float normalizedProgress, int team);

 protected:
  void OnEnabled() override { Owner().SetActive(_enableState); }

 private:
  engine::Ref<engine::Object> signs;
  engine::Ref<engine::Object> segs;
  bool _enableState = false;
  int _localProgress = 0;

  COMPONENT(CPMSignatureController, BaseHUDObject)
  FIELDS(signs, segs, _enableState)
};

// The badges below it, by their signs. Unknown signs are ignored.
// The game itself doesn't use it: HUDControlPointPointerController does the job.
class HUDControllPointPanel : public BaseHUDObject {
 public:
  // Also before the panel has found its badges.
  void ChangePointState(const std::string& sign, bool state);
  void SetPointSegmentsTeam(const std::string& sign, int team);
  void SetPointProgress(int team, const std::string& sign, float progress);
  void SetPointTeam(const std::string& sign, int team);

 protected:
  void OnCreated() override;

 private:
  engine::Ref<CPMSignatureController> Find(const std::string& sign) const;

  std::map<std::string, engine::Ref<CPMSignatureController>> _controllers;
  std::map<std::string, bool> _startStates;

  COMPONENT(HUDControllPointPanel, BaseHUDObject)
  FIELDS()
};

}  // namespace GameUI::Battle::HUD
