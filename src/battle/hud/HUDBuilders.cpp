/*
 * Clones the templates of a HUD into the UI, keeps refs to the components found on the copies, and
 * later shows or hides them by switching the active state of the objects that own them. Most parts
 * hang directly under the given parent; the scores and the extras of each mode hang under the HUD
 * object. That is why a mode's Load runs its base Load first: HUD_GO() and ControlsAndFeed() have
 * nothing to give before it.
 */
#include "battle/hud/HUDBuilders.h"

#include "battle/hud/HUDView.h"
#include "battle/hud/flow/BattleEndingCountdown.h"
#include "battle/hud/markers/HUDControlPointPointerController.h"
#include "battle/hud/messages/InGameMessagesController.h"
#include "battle/hud/modes/HUDGunGamePanels.h"
#include "battle/hud/modes/HUDRoundMessages.h"
#include "battle/hud/panels/HUDLeftTopPanel.h"
#include "battle/hud/panels/HUDOverlays.h"
#include "battle/hud/scores/BaseHUDScores.h"
#include "engine/ui/Panel.h"
#include "foundation/Utils.h"

namespace GameUI::Battle::HUD::Builders {

using engine::Object;
using engine::Ref;
using Vexil::Utils;

namespace {

// The parent must be set, since its layer is read here. The copy and everything below it take that
// layer, whatever the template had, and the scale is put back to one under the new parent.
Ref<Object> Instantiate(const Ref<Object>& source, const Ref<Object>& parent) {
  const Ref<Object> copy = engine::Clone(source, parent);
  copy->SetLocalScale(engine::Vec3::One());
  Utils::SetLayerRecursively(copy, parent->Layer());
  return copy;
}

// Searches the copy and what lies below it, so the owner of the result may be a child and not the
// copy itself.
template <class T>
Ref<T> Make(const Ref<Object>& source, const Ref<Object>& parent) {
  return Instantiate(source, parent)->GetInDescendants<T>(true);
}

// Its panel, if it has one, fills the parent.
template <class T>
Ref<T> MakeFilling(const Ref<Object>& source, const Ref<Object>& parent) {
  const Ref<Object> copy = Instantiate(source, parent);
  if (const Ref<engine::Panel> panel = copy->Get<engine::Panel>()) {
    panel->AnchorTo(parent);
    panel->UpdateAnchors();
  }
  // Looked up on the copy itself, so T has to sit on the root object of the template. The owner of
  // the result is then the whole copy, which Load relies on for _hudGO.
  return copy->Get<T>();
}

// Whether that changed something.
bool SetShown(const Ref<engine::Component>& part, bool shown) {
  // A missing part gives false, just like one already in the wanted state, so callers skip their
  // follow-up in both cases. Hiding a shown panel twice gives true, then false, and its view is
  // reset once.
  return part && Utils::ChangeGameObjectActiveState(part->Owner(), shown);
}

}  // namespace

// Call it once for each builder: a second call would put a second set of copies beside the first.
void HUDBuilderBase::Load(const ObjectRef& parentForGameUIObjects) {
  _hudView = MakeFilling<HUDView>(_templates.HUD, parentForGameUIObjects);
  _hudGO = _hudView->Owner();
  _leftTopPanel = MakeFilling<HUDLeftTopPanel>(_templates.LeftTopPanel, parentForGameUIObjects);
  // Needs _hudGO from above. As a child of the HUD it goes with it, while the parts below are
  // siblings that ShowHUD and HideHUD don't switch.
  _scoresPanel = Make<BaseHUDScores>(_templates.ScoresPanel, _hudGO);
  _messages = MakeFilling<InGameMessagesController>(_templates.MessagesTable, parentForGameUIObjects);
  _countdown = Make<BattleEndingCountdown>(_templates.BattleEndingCountdown, parentForGameUIObjects);
  _blindOverlay = Make<HUDBlindOverlay>(_templates.BlindOverlay, parentForGameUIObjects);
}

// Only valid after Load, as it reads the parts made there. The names must match the objects inside
// the HUD template, and a slash leads to a child of a child.
std::vector<Ref<Object>> HUDBuilderBase::ControlsAndFeed() const {
  return {_messages->Lines(), _leftTopPanel->Owner(), _hudGO->Child("TopRight"), _hudGO->Child("BottomLeft/SecondFire"),
          _hudGO->Child("BottomRight/Aim")};
}

void HUDBuilderBase::ShowHUD() {
  if (SetShown(_hudView, true)) {
    _hudView->OnShown();
    // The left top panel is not part of the HUD object and has its own switch, yet it is filled
    // here, each time the HUD goes from hidden to shown.
    _leftTopPanel->Fill();
  }
}

void HUDBuilderBase::HideHUD() {
  SetShown(_hudView, false);
}

void HUDBuilderBase::ShowHUDTopLeftPanel() {
  SetShown(_leftTopPanel, true);
}

void HUDBuilderBase::HideHUDTopLeftPanel() {
  if (SetShown(_leftTopPanel, false)) {
    _leftTopPanel->ResetView();
  }
}

void HUDBuilderBase::ShowMessagesTable() {
  SetShown(_messages, true);
}

void HUDBuilderBase::HideMessageTable() {
  // This switches the object itself and resets its view. HideInGameMessagesPanel does neither, and
  // its counterpart won't bring back a table that was hidden here.
  if (SetShown(_messages, false)) {
    _messages->ResetView();
  }
}

void HUDBuilderBase::ShowBattleEndingCountdown() {
  SetShown(_countdown, true);
}

void HUDBuilderBase::HideBattleEndingCountdown() {
  if (SetShown(_countdown, false)) {
    _countdown->ResetView();
  }
}

void HUDBuilderBase::ShowInGameMessagesPanel() {
  if (_messages) {
    _messages->SetVisibility(true);
  }
}

void HUDBuilderBase::HideInGameMessagesPanel() {
  if (_messages) {
    _messages->SetVisibility(false);
  }
}

// Before Load this does nothing, and the position is not remembered for later.
void HUDBuilderBase::SetSmallMessagesTablePosition(const engine::Vec3& pos) {
  if (_messages) {
    _messages->SetPosition(pos);
  }
}

void HUDBuilderBase::ResetSmallMessagesTablePositionToDefault() {
  if (_messages) {
    _messages->ResetPositionToDefault();
  }
}

void ControlPointHUDBuilder::Load(const ObjectRef& parentForGameUIObjects) {
  HUDBuilderBase::Load(parentForGameUIObjects);
  _pointPointerCtrl = Make<HUDControlPointPointerController>(_pointUIPointer, HUD_GO());
  _pointPointerCtrl->KeepClearOf(ControlsAndFeed());
}

void PickWeaponModeHUDBuilder::Load(const ObjectRef& parentForGameUIObjects) {
  HUDBuilderBase::Load(parentForGameUIObjects);
  _warmupMsg = Make<HUDWarmupMessage>(_warmupMsgTemplate, HUD_GO());
  _winnerTeamMsg = Make<HUDWinnerTeamMsgPanel>(_winnerTeamMsgTemplate, HUD_GO());
}

void BombHUDBuilder::Load(const ObjectRef& parentForGameUIObjects) {
  // This also makes the warmup and winner messages, after the common parts, so the pointer comes
  // last and can be told what to keep clear of.
  PickWeaponModeHUDBuilder::Load(parentForGameUIObjects);
  _droppedBombPointer = Make<HUDDroppedBombPointer>(_pointerTemplate, HUD_GO());
  _droppedBombPointer->KeepClearOf(ControlsAndFeed());
}

void GunGameHUDBuilder::Load(const ObjectRef& parentForGameUIObjects) {
  HUDBuilderBase::Load(parentForGameUIObjects);
  _msg = Make<HUDGunGameMsgPanel>(_msgTemplate, HUD_GO());
  _infoPanel = Make<HUDGunGameInfoPanel>(_infoPanelTemplate, HUD_GO());
  _becomeLeaderMsg = Make<HUDGunGameBecomeLeaderPanel>(_becomeLeaderMsgTemplate, HUD_GO());
}

}  // namespace GameUI::Battle::HUD::Builders
