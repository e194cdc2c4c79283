#include "ui/progression/achievements/CompleteAchievementsPopup.h"

#include "economy/ShopManager.h"
#include "foundation/Listening.h"
#include "profile/Inventory.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/progression/RewardPopup.h"
#include "ui/shop/chests/ChestOpeningWindow.h"

using engine::Ref;

namespace GameUI::Popups {

REGISTER(CompleteAchievementsPopup)

void CompleteAchievementsPopup::Fill() {
  AchievementManager::List& active = AchievementManager::Instance().SimpleActiveAchievements();
  std::ranges::sort(active, {}, &Achievement::CodeID);
  AchievementManager::List done;
  std::ranges::copy_if(active, std::back_inserter(done), &Achievement::IsDone);
  _list.Fill<QuestsUI::CompleteAchievementsItemView>(done, [this](auto& view, const auto& ach) {
    view.InitCallbacks(std::bind_front(&CompleteAchievementsPopup::OnRewardTaken, this));
    view.Fill(ach, false);
    ach->SetInspectedByUser(true);
  });
  _list.Reposition();
}

// The back key also reaches it while it stands aside.
void CompleteAchievementsPopup::OnCloseBtnClicked() {
  if (!_isAside) {
    Destroy();
  }
}

void CompleteAchievementsPopup::OnRewardTaken(QuestsUI::AchievementItemView& view) {
  const Achievement& ach = *view.AchievementModel();
  view.Owner().SetActive(false);
  _list.Grid->Reposition();
  if (const auto currency = view.RewardCurrency()) {
    const auto popup =
        PopupManager::Instance()->ShowPopup<RewardPopup>(PopupType::RewardPopup, PopupPriority::Low, true);
    popup->FillWithBackground(ach.Reward(), *currency);
    popup->OnPopupClosed.Add(this, "", [this](const std::string&, const std::any&) { DestroyIfAllTaken(); });
  } else if (ach.RType() != Achievement::RewardType::ACHIEVEMENT_REWARD_CHEST_TYPE) {
    engine::Log::Error(Format("[CompleteAchievementsPopup] Unknown reward type={0}", ach.RType()));
  } else if (!OpenChest(static_cast<Chests::ChestType>(ach.Reward()))) {
    DestroyIfAllTaken();
  }
}

bool CompleteAchievementsPopup::OpenChest(Chests::ChestType type) {
  const auto& chests = Inventory::Instance().Chests();
  const auto chest = std::ranges::find(chests, type, &InventoryChest::Type);
  const auto onOpened = [popup = Ref(this), type](const auto&, const ShopChestsManager::Drops& drops, bool success) {
    // One that comes while another lies open is shown by the menu, as all that nobody has seen.
    if (popup && !popup->_isAside && success && drops != nullptr && !drops->Items.empty()) {
      popup->ShowDrops(type, drops);
    } else if (popup) {
      popup->DestroyIfAllTaken();
    }
  };
  return chest != chests.end() && ShopManager::Instance().ChestsManager().OpenChest(*chest, onOpened);
}

// The popup steps aside for the window, and comes back after it.
void CompleteAchievementsPopup::ShowDrops(Chests::ChestType type, const ShopChestsManager::Drops& drops) {
  const Ref<WindowsManager> windows = WindowsManager::Instance();
  StepAside(true);
  const auto window =
      windows->ShowInstantly(WindowType::ChestOpening, MainMenuHead::ViewState::None).Cast<ChestOpeningWindow>();
  SetListening(true, window->OnWindowHidden, this, &CompleteAchievementsPopup::OnDropsHidden);
  window->Fill(type, drops, true, true);
  window->OverrideOnGetSupplyChestRewardBtnClicked([windows] { windows->HideActiveWindow(false, nullptr, true); });
}

void CompleteAchievementsPopup::OnDropsHidden(const std::string&, const Ref<WindowBase>&) {
  if (_isAside) {
    StepAside(false);
    DestroyIfAllTaken();
  }
}

void CompleteAchievementsPopup::StepAside(bool aside) {
  _isAside = aside;
  PopupManager& popups = *PopupManager::Instance();
  SetRedrawing(aside, this, &CompleteAchievementsPopup::MakeRoom, popups.OnPopupOpen, popups.OnPopupClose);
  MakeRoom();
}

// Another popup that comes meanwhile, such as an error, is shown over the window.
void CompleteAchievementsPopup::MakeRoom() {
  PopupManager& popups = *PopupManager::Instance();
  const bool isRoomFree = _isAside && popups.GetCurrentPopup(PopupPriority::Low) == this &&
                          !popups.GetCurrentPopup(PopupPriority::Normal) &&
                          !popups.GetCurrentPopup(PopupPriority::Critical);
  popups.SetLayersParentActiveState(!isRoomFree);
  if (const Ref<WindowsManager> windows = WindowsManager::Instance()) {
    windows->Block(!isRoomFree);
  }
}

void CompleteAchievementsPopup::OnPopupWasDestroyed() {
  if (_isAside) {
    StepAside(false);  // the layers outlive the scene
  }
}

// Not while a chest lies open: the lobby would take its place, and he would never see what it held.
void CompleteAchievementsPopup::DestroyIfAllTaken() {
  if (_isAside) {
    return;
  }
  if (AchievementManager::Instance().GetDoneSimpleAchievementsNotificationsCount() < 1) {
    Destroy();
  } else if (_list.Grid->Children().empty()) {
    Fill();  // what a chest held has completed others
  }
}

}  // namespace GameUI::Popups
