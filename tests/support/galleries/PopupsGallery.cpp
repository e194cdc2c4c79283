/*
 * Opens the shared popups with sample content, one handler to a popup. Most go through
 * PopupManager, while the waiting popup and the fader have entry points of their own. At the start
 * it either stacks three popups or calls the handler that _first names, so a scene can open
 * directly on the popup it is about.
 */
#include "boot/SwitchAccountPopups.h"
#include "engine/core/Time.h"
#include "social/clans/Clan.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/popups/InfoPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/popups/WaitingPopup.h"

namespace GameUI::Popups {

// Every popup that all screens share, for those who change their looks: the scene "Popups". It begins with one popup in
// each layer; closing the upper ones shows those below.
class PopupsGallery : public engine::Component {
 public:
  void OnInfoBtnClicked() {
    const auto popup = Manager().ShowPopup<InfoPopup>(PopupType::InfoPopup);
    popup->FillWithText("Information", "A notice with one button.");
  }
  void OnPromptBtnClicked() { Manager().ShowNoMoneyPopup(ShopCost::Currency::VCur, false, nullptr); }
  void OnErrorBtnClicked() {
    Manager().ShowErrorPopup()->FilltWithText("Error", "This message closes itself after five seconds.", true);
  }
  void OnWaitingBtnClicked() {
    // The end is fixed once and copied into the condition, which therefore needs nothing of this
    // method later. Opened at 10 seconds, the popup has its condition until 13.
    const float end = engine::Time::Now() + 3;
    WaitingPopup::ShowPopupWhile([end] { return engine::Time::Now() < end; }, 300);
  }
  void OnPurchaseBtnClicked() {
    Manager().ShowPurchaseConfirmationPopup("Night Hawk", ShopCost(0, 1250), ItemRarityType::Legendary, false, nullptr);
  }
  void OnConnectBtnClicked() { Manager().ShowConnectSwitchAccountPopup("Maverick", 27, nullptr, {}); }
  void OnDisconnectBtnClicked() { Manager().ShowDisconnectAccountPopup(nullptr); }
  void OnClanBtnClicked() {
    GameLogic::JSON::JSON_Clan json;
    json.n = "Northern Wolves";
    // The clan ends with this method, so the popup has to take what it needs from the pointer
    // during the call.
    const ClansLogic::Clan clan(json);
    Manager().ShowExcludedFromClanWarningPopup(&clan);
  }
  void OnLogInBtnClicked() { Manager().ShowPopup(PopupType::LogInIOSPopup); }
  void OnUpdateBtnClicked() { Manager().ShowPopup(PopupType::UpdateGamePopup); }
  void OnLeaveBtnClicked() { Manager().ShowPopup(PopupType::LeaveBattlePopup); }
  void OnFadeBtnClicked() {
    // The way back starts from the callback of the fade; nothing else in this class lifts it.
    GlobalUIFader::Instance().Fade([] { GlobalUIFader::Instance().Unfade(); });
  }

 protected:
  void OnStarted() override {
    if (_first.empty()) {
      // The question comes first and the error last, since each later text speaks of the popup
      // below it.
      OnPromptBtnClicked();
      Manager()
          .ShowPopup<InfoPopup>(PopupType::InfoPopup, PopupPriority::Normal)
          ->FillWithText("Normal", "It hides the question below.");
      Manager().ShowErrorPopup()->FilltWithText("Critical", "It hides the notice below.", false);
    } else {
      // "Info" becomes "OnInfoBtnClicked". The handler is found by this text, so renaming one also
      // means changing the scenes that name it, and a new one has to keep to the same pattern.
      engine::CallByName(engine::Ref<engine::Object>(Owner()), "On" + _first + "BtnClicked");
    }
  }

 private:
  // The manager has to exist before this component starts, as OnStarted already uses it.
  static PopupManager& Manager() { return *PopupManager::Instance(); }

  std::string _first;  // the popup to begin with: "Purchase"; empty = one in each layer

  COMPONENT(PopupsGallery, engine::Component)
  FIELDS(_first)
  METHODS(OnInfoBtnClicked, OnPromptBtnClicked, OnErrorBtnClicked, OnWaitingBtnClicked, OnPurchaseBtnClicked,
          OnConnectBtnClicked, OnDisconnectBtnClicked, OnClanBtnClicked, OnLogInBtnClicked, OnUpdateBtnClicked,
          OnLeaveBtnClicked, OnFadeBtnClicked)
};
REGISTER(PopupsGallery)

}  // namespace GameUI::Popups
