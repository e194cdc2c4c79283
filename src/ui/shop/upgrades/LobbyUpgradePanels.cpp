/*
 * Drives two panels that lead the player to upgrades: one recommends an item, the other follows a
 * killstreak upgrade in progress. The recommendation keeps its item until a click, then opens the
 * upgrade popup and reports through a handler how it closed. The killstreak panel redraws its
 * countdown on the duration manager's ticks, and its button opens the killstreak window, followed
 * by the upgrade offer.
 */
#include "ui/shop/upgrades/LobbyUpgradePanels.h"

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Wear.h"
#include "economy/BaseUpgrade.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/DurationManager.h"
#include "profile/LocalUser.h"
#include "profile/UserKitsController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/supplies/KillStreaksWindow.h"
#include "ui/shop/upgrades/OfferUpgrade.h"
#include "ui/shop/upgrades/UpgradePanels.h"
#include "ui/shop/upgrades/UpgradePopup.h"

namespace GameUI {

REGISTER(UpgradeRecomendationPanel)
REGISTER(KillstreakUpgradePanel)

void UpgradeRecomendationPanel::FillAsUpgrade(std::shared_ptr<IUpgradableJexItem> item,
                                              std::function<void(bool)> onDoneHandler) {
  _onDoneHandler = std::move(onDoneHandler);
  // An item with no next upgrade counts as none. The stored pointer thus implies that Upgrade()
  // was present at filling, which the lines below rely on.
  _jexUpgItem = item && item->Upgrade() ? std::move(item) : nullptr;
  SetPanelTotalState(_jexUpgItem != nullptr);
  if (_jexUpgItem) {
    const JexItem& shown = _jexUpgItem->Item();
    // Ranks count from 0, so rank 1 is shown as level 2.
    const std::string level = std::to_string(_jexUpgItem->Upgrade()->Rank() + 1);
    _upgDescLocLabel->SetTerm(Format("Gui/upgRecom_{0}", shown.ItemType()));
    _upgDescLocParams->Set("NAME", shown.Name(), true);
    _upgDescLocParams->Set("NEXT_LVL", level);
    _upgradeItemLoc->SetTerm(shown.Name());
    _upgradeItemLevel->SetText(level);
  }
}

void UpgradeRecomendationPanel::OnPanelClicked() {
  if (!_jexUpgItem) {
    return Refuse("_jexItem is null");
  }
  const auto wear = std::dynamic_pointer_cast<Wear>(_jexUpgItem);
  if (!wear) {
    return Refuse(Format("Unknown JexItemType={0}", _jexUpgItem->Item().ItemType()));
  }
  if (wear->WearType() != JexWearType::Others) {
    return Refuse(Format("Unsupported JexWearType={0}, JexItemType={1}", wear->WearType(), wear->ItemType()));
  }
  // No popup means that the next level can't be had yet. The panel then stays as it is and the
  // handler isn't called.
  if (const engine::Ref<PopupInfo> popup = OfferUpgrade(wear)) {
    wear->Upgrade()->SetNewlyAvailable(false);
    // The handler is looked up when the popup closes, not when it opens, so a refill in between
    // puts the newer one in charge.
    const auto onClosed = [self = engine::Ref<UpgradeRecomendationPanel>(this)](const std::string& result,
                                                                                const std::any&) {
      // A copy: it fills this panel anew.
      if (const std::function<void(bool)> handler = self ? self->_onDoneHandler : nullptr) {
        // Any other result, such as a plain dismissal, reports false.
        handler(result == Popups::UpgradePopup::UPG_BTN_HAS_BEEN_CLICKED);
      }
    };
    popup->AddDestroyEventListener(onClosed);
  }
}

// Hides the panel as well as recording the reason, so a recommendation that can't be followed
// isn't clicked again.
void UpgradeRecomendationPanel::Refuse(const std::string& reason) {
  SetPanelTotalState(false);
  ExceptionAnalytic::Instance().AddException("[UpgradeRecommendationPanel] " + reason);
}

// ---- the killstreak

void KillstreakUpgradePanel::Show(std::shared_ptr<BaseUpgrade> upgrade) {
  // The upgrade must not be null: it is read at once here, and again by the button. It is stored
  // before the panel is activated, so a tick finds the new one.
  _upgrade = std::move(upgrade);
  Owner().SetActive(true);
  _nameLoc->SetTerm(_upgrade->SourceShopItem()->Name());
  _lvlLabel->SetText(std::to_string(_upgrade->Rank() + 1));
  _timeLabel->SetText(TimeLeftText(*_upgrade));
}

void KillstreakUpgradePanel::OnEnabled() {
  DurationManager::Instance().OnTick.Add(this, &KillstreakUpgradePanel::OnTick);
}

void KillstreakUpgradePanel::OnDisabled() {
  if (DurationManager::HasInstance()) {
    DurationManager::Instance().OnTick.Remove(this, &KillstreakUpgradePanel::OnTick);
  }
}

void KillstreakUpgradePanel::OnTick(const std::shared_ptr<IItemWithDuration>& sender) {
  if (IsTickOf(_upgrade, sender)) {
    _timeLabel->SetText(TimeLeftText(*_upgrade));
    // The panel hides itself once the upgrade is no longer in progress, whether the wait ran out
    // or was cut short.
    Owner().SetActive(_upgrade->IsInProgress());
  }
}

void KillstreakUpgradePanel::OnForceUpgradeBtnClicked() {
  using Slot = KillStreakSlot::Slot;
  const Slot used = LocalUser::KitsCtrl()->GetKillStreakUpgradeEquippedSlot(_upgrade->UpgradeID());
  // The window needs a definite slot, so a killstreak that isn't equipped is offered for First.
  const Slot slot = used == Slot::None ? Slot::First : used;
  const auto killstreak = std::dynamic_pointer_cast<KillStreak>(_upgrade->SourceShopItem());
  // Killstreak and slot are captured by value, so the callback doesn't depend on this panel, whose
  // upgrade may have been replaced by then.
  const auto offerFinish = [killstreak, slot](const engine::Ref<WindowBase>&) {
    if (killstreak->IsBuyed()) {  // unless the wait has ended meanwhile
      OfferUpgrade(killstreak, slot);
    }
  };
  WindowsManager::Instance()
      ->Show(WindowType::KillStreaks, offerFinish)
      .Cast<KillStreaksWindow>()
      ->Init(slot, killstreak);
}

}  // namespace GameUI
