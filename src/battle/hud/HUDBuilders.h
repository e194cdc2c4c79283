/*
 * Declares the builders that turn templates into the live HUD of a battle, one class for each kind
 * of mode on top of a common base. A builder is given its templates when constructed but makes
 * nothing until Load, and its getters hand out empty refs up to then. Load is virtual, so code
 * that holds only the base can load any mode, while the extra parts are reached through the
 * getters of the derived class. The show and hide methods of the base work on the common parts
 * alone.
 */
#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"

namespace GameUI::Battle::HUD {

// Declared only, because the builders merely hold and return refs to them. A file that calls
// methods on these panels has to include their own headers.
class BaseHUDScores;
class BattleEndingCountdown;
class HUDBlindOverlay;
class HUDControlPointPointerController;
class HUDDroppedBombPointer;
class HUDGunGameBecomeLeaderPanel;
class HUDGunGameInfoPanel;
class HUDGunGameMsgPanel;
class HUDLeftTopPanel;
class HUDView;
class HUDWarmupMessage;
class HUDWinnerTeamMsgPanel;
class InGameMessagesController;

namespace Builders {

// What the HUD of every mode is made of.
struct HUDTemplates {
  // All six fields have the same type, so in a list without names their order decides: a swapped
  // pair would compile, and Load would then search the wrong template for its component.
  engine::Ref<engine::Object> HUD;
  engine::Ref<engine::Object> MessagesTable;
  engine::Ref<engine::Object> BattleEndingCountdown;
  engine::Ref<engine::Object> LeftTopPanel;
  engine::Ref<engine::Object> ScoresPanel;
  engine::Ref<engine::Object> BlindOverlay;
};

// Makes the objects of a HUD from their templates, and shows and hides them. They belong to the UI root.
class HUDBuilderBase {
 public:
  using ObjectRef = engine::Ref<engine::Object>;

  // Copies the refs and not the objects behind them, so several builders can share one set of
  // templates.
  explicit HUDBuilderBase(HUDTemplates templates) : _templates(templates) {}
  // Virtual, so that a builder of any mode can be deleted through a pointer to this base.
  virtual ~HUDBuilderBase() = default;

  // An override has to call the version of its base class first, because its own parts are hung
  // under HUD_GO().
  virtual void Load(const ObjectRef& parentForGameUIObjects);

  // This and the getters below return references to members, so a caller that may outlive the
  // builder has to copy the Ref.
  const ObjectRef& HUD_GO() const { return _hudGO; }
  const engine::Ref<HUDView>& HudViewComp() const { return _hudView; }
  const engine::Ref<HUDLeftTopPanel>& LeftTopPanelComp() const { return _leftTopPanel; }
  const engine::Ref<InGameMessagesController>& InGameMessagesCtrlComp() const { return _messages; }
  const engine::Ref<BattleEndingCountdown>& BattleEndingCountdownComp() const { return _countdown; }
  const engine::Ref<HUDBlindOverlay>& BlindOverlay() const { return _blindOverlay; }
  const engine::Ref<BaseHUDScores>& ScoresPanel() const { return _scoresPanel; }

  // Each does nothing when its object is missing or in that state already.
  void ShowHUD();
  void HideHUD();
  void ShowHUDTopLeftPanel();
  void HideHUDTopLeftPanel();
  void ShowMessagesTable();
  void HideMessageTable();
  void ShowBattleEndingCountdown();
  void HideBattleEndingCountdown();
  // By their alpha: the lines run on.
  void ShowInGameMessagesPanel();
  void HideInGameMessagesPanel();
  void SetSmallMessagesTablePosition(const engine::Vec3& pos);
  void ResetSmallMessagesTablePositionToDefault();

 protected:
  // What pointers to places on the map could cover, above all those that wait at the sides.
  std::vector<ObjectRef> ControlsAndFeed() const;

 private:
  HUDTemplates _templates;
  // The owner of _hudView; Load sets the two together.
  ObjectRef _hudGO;
  engine::Ref<HUDView> _hudView;
  engine::Ref<HUDLeftTopPanel> _leftTopPanel;
  engine::Ref<InGameMessagesController> _messages;
  engine::Ref<BattleEndingCountdown> _countdown;
  engine::Ref<HUDBlindOverlay> _blindOverlay;
  // Has no show or hide method of its own, since the panel is a child of the HUD object.
  engine::Ref<BaseHUDScores> _scoresPanel;
};

// The tutorial needs nothing more.
class TutorialHUDBuilder : public HUDBuilderBase {
 public:
  using HUDBuilderBase::HUDBuilderBase;
};

// Adds a controller for the pointers to control points, which Load tells to stay clear of the
// controls and the message lines.
class ControlPointHUDBuilder : public HUDBuilderBase {
 public:
  // The template of the mode comes before the common ones, as in the other builders.
  ControlPointHUDBuilder(const ObjectRef& pointUIPointer, HUDTemplates templates)
      : HUDBuilderBase(templates), _pointUIPointer(pointUIPointer) {}

  void Load(const ObjectRef& parentForGameUIObjects) override;
  const engine::Ref<HUDControlPointPointerController>& PointPointerCtrl() const { return _pointPointerCtrl; }

 private:
  ObjectRef _pointUIPointer;
  engine::Ref<HUDControlPointPointerController> _pointPointerCtrl;
};

// A mode that is played in rounds.
class PickWeaponModeHUDBuilder : public HUDBuilderBase {
 public:
  // The two templates have the same type, so mind the order: Load looks for HUDWarmupMessage in
  // the first and HUDWinnerTeamMsgPanel in the second.
  PickWeaponModeHUDBuilder(const ObjectRef& warmupMsg, const ObjectRef& winnerTeamMsg, HUDTemplates templates)
      : HUDBuilderBase(templates), _warmupMsgTemplate(warmupMsg), _winnerTeamMsgTemplate(winnerTeamMsg) {}

  void Load(const ObjectRef& parentForGameUIObjects) override;
  const engine::Ref<HUDWarmupMessage>& WarmupMsg() const { return _warmupMsg; }
  const engine::Ref<HUDWinnerTeamMsgPanel>& WinnerTeamMsg() const { return _winnerTeamMsg; }

 private:
  ObjectRef _warmupMsgTemplate;
  ObjectRef _winnerTeamMsgTemplate;
  engine::Ref<HUDWarmupMessage> _warmupMsg;
  engine::Ref<HUDWinnerTeamMsgPanel> _winnerTeamMsg;
};

// The same messages of rounds, and a pointer to the bomb.
class BombHUDBuilder : public PickWeaponModeHUDBuilder {
 public:
  BombHUDBuilder(const ObjectRef& warmupMsg, const ObjectRef& winnerTeamMsg, const ObjectRef& droppedBombPointer,
                 HUDTemplates templates)
      : PickWeaponModeHUDBuilder(warmupMsg, winnerTeamMsg, templates), _pointerTemplate(droppedBombPointer) {}

  // Runs through three levels: the common parts, then the messages of rounds, then the pointer.
  void Load(const ObjectRef& parentForGameUIObjects) override;
  const engine::Ref<HUDDroppedBombPointer>& DropppedBombPointer() const { return _droppedBombPointer; }

 private:
  ObjectRef _pointerTemplate;
  engine::Ref<HUDDroppedBombPointer> _droppedBombPointer;
};

// Derives straight from the common base, so it has no warmup or winner message; its three panels
// are children of the HUD object and go with it.
class GunGameHUDBuilder : public HUDBuilderBase {
 public:
  GunGameHUDBuilder(const ObjectRef& gunGameMsg, const ObjectRef& gunGameInfoPanel,
                    const ObjectRef& gunGameBecomeLeaderMsg, HUDTemplates templates)
      : HUDBuilderBase(templates),
        _msgTemplate(gunGameMsg),
        _infoPanelTemplate(gunGameInfoPanel),
        _becomeLeaderMsgTemplate(gunGameBecomeLeaderMsg) {}

  void Load(const ObjectRef& parentForGameUIObjects) override;
  const engine::Ref<HUDGunGameMsgPanel>& GunGameMsg() const { return _msg; }
  const engine::Ref<HUDGunGameInfoPanel>& GunGameInfoPanel() const { return _infoPanel; }
  const engine::Ref<HUDGunGameBecomeLeaderPanel>& GunGameBecomeLeaderMsg() const { return _becomeLeaderMsg; }

 private:
  // Each template is paired with the component that Load finds in its copy: _msgTemplate gives
  // _msg, and so on. A new panel needs both fields, a line in Load and a getter.
  ObjectRef _msgTemplate;
  ObjectRef _infoPanelTemplate;
  ObjectRef _becomeLeaderMsgTemplate;
  engine::Ref<HUDGunGameMsgPanel> _msg;
  engine::Ref<HUDGunGameInfoPanel> _infoPanel;
  engine::Ref<HUDGunGameBecomeLeaderPanel> _becomeLeaderMsg;
};

}  // namespace Builders
}  // namespace GameUI::Battle::HUD
