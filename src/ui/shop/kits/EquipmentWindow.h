/*
 * Declares the equipment window, whose public handlers answer its buttons and whose private part
 * keeps the kits, the soldier and the switch of sides in step. Its life goes through three
 * overrides: the panel gets its callback on creation, and events and soldier are switched on when
 * the window is enabled and off when it is disabled. In between, Fill redraws when one of those
 * events comes.
 */
#pragma once

#include "network/realtime/battle/BattleTeam.h"
#include "ui/framework/windows/WindowBase.h"

namespace GameUI {

class KitSlotsViewPanel;
class UIKitViewItem;

// The player's kits, and the soldier as the selected one has him. Each slot opens the window that changes it.
class EquipmentWindow : public WindowBase {
 public:
  void OnFirstWpnSlotBtnClicked();
  void OnSecondWpnSlotBtnClicked();
  void OnThirdWpnSlotBtnClicked();
  void OnChangeMaskBtnClicked();
  void OnChangeArmorBtnClicked();
  void OnChangeSkinBtnClicked();
  void OnChangeExplosiveGrenadeBtnClicked();
  void OnChangeTacticalGrenadeBtnClicked();
  void OnChangeBoosterBtnClicked();
  void OnChangeKillStreak1SlotBtnClicked();
  void OnChangeKillStreak2SlotBtnClicked();

  // Both go through ShowSide, so that the soldier, the skin button and the two panels change
  // together.
  void OnChangeCharacterViewToCTBtnClicked() { ShowSide(BattleTeam::Swat); }
  void OnChangeCharacterViewToTBtnClicked() { ShowSide(BattleTeam::Terror); }
  void OnBattleBtnClicked();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool on);
  void Fill();
  void ShowSide(BattleTeam team);
  // Touches just the two panels, while ShowSide also dresses the soldier.
  void SetChangeViewButtonsState(BattleTeam team);
  void OnKitItemClicked(UIKitViewItem& view);

  // Draws the kits and their slots, and reports clicks to OnKitItemClicked.
  engine::Ref<KitSlotsViewPanel> _kitSlotPanel;
  // Shown while the soldier is of that side.
  engine::Ref<engine::Object> _changeViewToTPanel;
  engine::Ref<engine::Object> _chageViewToCTPanel;
  int LevelToShowBattleModes = 5;  // below it the button joins any battle

  COMPONENT(EquipmentWindow, WindowBase)
  FIELDS(_kitSlotPanel, _changeViewToTPanel, _chageViewToCTPanel, LevelToShowBattleModes)
  METHODS(OnFirstWpnSlotBtnClicked, OnSecondWpnSlotBtnClicked, OnThirdWpnSlotBtnClicked, OnChangeMaskBtnClicked,
          OnChangeArmorBtnClicked, OnChangeSkinBtnClicked, OnChangeExplosiveGrenadeBtnClicked,
          OnChangeTacticalGrenadeBtnClicked, OnChangeBoosterBtnClicked, OnChangeKillStreak1SlotBtnClicked,
          OnChangeKillStreak2SlotBtnClicked, OnChangeCharacterViewToCTBtnClicked, OnChangeCharacterViewToTBtnClicked,
          OnBattleBtnClicked)
};

}  // namespace GameUI
