/*
 * Declares menu steps that can be chained, each waiting for one thing: an open window, a closed
 * popup, an answer to a purchase or a click. The shared base starts them through Begin, and each
 * answers ConditionalUpdate with true until its own condition is met. Most conditions are flags
 * set by a callback; the window steps ask the windows manager instead. The flags are never set
 * back, so a step object serves for one run.
 */
#pragma once

#include <any>
#include <memory>

#include "tutorial/menu/BaseMenuTutorialStep.h"
#include "ui/framework/popups/PopupInfo.h"
#include "ui/framework/windows/WindowBase.h"

class Weapon;
class WeaponUpgrade;

// Further steps that a tutorial in the menu can be made of. The one for new players has none of them.
namespace Tutorial::Menu {

// Press the button that opens a window.
class OpenSomeWindowStep : public BaseMenuTutorialStep {
 protected:
  // Protected, so a window step is made through a derived class that fixes the button, the window
  // and the edge.
  OpenSomeWindowStep(const engine::Ref<MenuTutorialUI>& tutorUI, const engine::Ref<TutorRefCollector>& refCollector,
                     TutorGOType tutorGOType, GameUI::WindowType winType, const TutorialArrow::Edge& arrowEdge)
      : BaseMenuTutorialStep(tutorUI, refCollector),
        _tutorGOType(tutorGOType),
        _winType(winType),
        _arrowEdge(arrowEdge) {}

 private:
  // Passes no click handler and leaves the copied button's other handlers in place, so it is the
  // button's own action that has to open the window.
  void Begin() override { LeadTo(_tutorGOType, _arrowEdge); }
  bool ConditionalUpdate() override;
  void OnBeforeForceSkipWillBeActivated() override;

  TutorGOType _tutorGOType;
  // Serves twice: as the type the active window must have for the step to end, and as the window
  // shown when the step is skipped.
  GameUI::WindowType _winType;
  TutorialArrow::Edge _arrowEdge;
};

// Adds only the choice of button, window and edge; the waiting and the skipping are the base's.
class OpenEquipmentWindowStep : public OpenSomeWindowStep {
 public:
  OpenEquipmentWindowStep(const engine::Ref<MenuTutorialUI>& tutorUI,
                          const engine::Ref<TutorRefCollector>& refCollector)
      : OpenSomeWindowStep(tutorUI, refCollector, TutorGOType::OpenEquipmentWindowButton, GameUI::WindowType::Equipment,
                           TutorialArrow::TOP) {}

 private:
  std::string StepLocKey() const override { return "OpenEquipmentWindow"; }
};

class OpenMainWeaponsWindowStep : public OpenSomeWindowStep {
 public:
  OpenMainWeaponsWindowStep(const engine::Ref<MenuTutorialUI>& tutorUI,
                            const engine::Ref<TutorRefCollector>& refCollector)
      : OpenSomeWindowStep(tutorUI, refCollector, TutorGOType::OpenMainWeaponsWindowButton, GameUI::WindowType::Weapons,
                           TutorialArrow::RIGHT) {}

  // An empty term makes the message panel hide its description label, so only the title shows.
  std::string DescTerm() const override { return ""; }

 private:
  std::string StepLocKey() const override { return "OpenMainWeaponsWindow"; }
};

// What the two steps about the upgrade of the main weapon share.
class BaseWeaponUpgradeStep : public BaseMenuTutorialStep {
 public:
  using BaseMenuTutorialStep::BaseMenuTutorialStep;

  std::string DescTerm() const override { return ""; }

 protected:
  // None, and the step is skipped, when it can't be upgraded.
  std::shared_ptr<Weapon> WeaponToUpgrade(bool mustBeOwned);
};

// Open the popup of that upgrade; done when it has closed.
class OpenWeaponUpgradePopupStep : public BaseWeaponUpgradeStep {
 public:
  using BaseWeaponUpgradeStep::BaseWeaponUpgradeStep;

  // The controller waits this second before it awaits the step, so Begin looks for the button only
  // afterwards.
  float DelayBeforeStepStarting() const override { return 1; }

 private:
  std::string StepLocKey() const override { return "OpenWeaponsUpgradeWindow"; }
  void Begin() override;
  void OpenPopup();
  // Looks at neither argument: however the popup was closed, the step is over.
  void OnPopupClosed(const std::string&, const std::any&) { _isPopupProcessed = true; }
  bool ConditionalUpdate() override { return !_isPopupProcessed; }
  void OnBeforeForceSkipWillBeActivated() override;

  // Empty until the click has opened the popup, which is why the skip tests it before destroying.
  engine::Ref<GameUI::PopupInfo> _upgradePopup;
  bool _isPopupProcessed = false;
};

// Waits for the answer to the purchase of that upgrade, which it sends or leaves to the player.
class UpgradeWeaponStep : public BaseWeaponUpgradeStep {
 public:
  UpgradeWeaponStep(const engine::Ref<MenuTutorialUI>& tutorUI, const engine::Ref<TutorRefCollector>& refCollector,
                    bool sendUpgradeRequest)
      : BaseWeaponUpgradeStep(tutorUI, refCollector), _sendUpgradeRequest(sendUpgradeRequest) {}

 private:
  using Upgrade = std::shared_ptr<WeaponUpgrade>;

  std::string StepLocKey() const override { return "UpgradeWeapon"; }
  void Begin() override;
  // Set by any answer, whatever its arguments say, so the flag means that the waiting is over and
  // not that the weapon is better.
  void OnAnswer(bool, const Upgrade&, const Upgrade&) { _weaponHasBeenUpgraded = true; }
  bool ConditionalUpdate() override { return !_weaponHasBeenUpgraded; }
  void OnCompleteHandler() override;

  // If true, Begin sends the purchase and hides the overlay, as the player has nothing to press.
  // If false, it shows the arrow and the player makes the purchase; either way the step ends with
  // the answer.
  bool _sendUpgradeRequest;
  bool _weaponHasBeenUpgraded = false;
};

// Press the lobby's battle button.
class PressInBattleBtnStep : public BaseMenuTutorialStep {
 public:
  using BaseMenuTutorialStep::BaseMenuTutorialStep;

 private:
  std::string StepLocKey() const override { return "PressInBattleBtn"; }
  void Begin() override;
  bool ConditionalUpdate() override { return !_fastBattleBtnHasBeenClicked; }
  // Replaces the base's clean-up with nothing, so the step doesn't hide the description and the
  // arrow when it completes.
  void OnCompleteHandler() override {}

  bool _fastBattleBtnHasBeenClicked = false;
};

// Read a popup.
class ShowMessagePopupStep : public BaseMenuTutorialStep {
 public:
  ShowMessagePopupStep(const engine::Ref<MenuTutorialUI>& tutorUI, const engine::Ref<TutorRefCollector>& refCollector,
                       std::string titleLocTerm, std::string descLocTerm, std::string okBtnLocTerm)
      : BaseMenuTutorialStep(tutorUI, refCollector),
        _titleLocTerm(std::move(titleLocTerm)),
        _descLocTerm(std::move(descLocTerm)),
        _okBtnLocTerm(std::move(okBtnLocTerm)) {}

 private:
  // The popup's texts come from the constructor, so the step has no key of its own.
  std::string StepLocKey() const override { return ""; }
  void Begin() override;
  void OnPopupClosed(const std::string&, const std::any&) { _closeBtnHasBeenClicked = true; }
  bool ConditionalUpdate() override { return !_closeBtnHasBeenClicked; }

  // The three terms are kept from construction until Begin hands them to the popup.
  std::string _titleLocTerm;
  std::string _descLocTerm;
  std::string _okBtnLocTerm;
  bool _closeBtnHasBeenClicked = false;
};

}  // namespace Tutorial::Menu
