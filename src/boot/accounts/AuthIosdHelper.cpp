/*
 * Chooses the way to sign in by what AuthIos has stored: a player without a registration is asked,
 * a guest is warned, a Game Center player is signed in there, and others go on at once. The Game
 * Center path runs through SignInAtGameCenter, OnAuthFinished and OnSignature, each started by the
 * answer to the one before. Popups and platform answer later, so the outcome often comes long
 * after AuthorizeLite has returned.
 */
#include "boot/accounts/AuthIosdHelper.h"

#include "boot/AuthIos.h"
#include "boot/accounts/LogInIOSPopup.h"
#include "engine/core/Log.h"
#include "engine/services/GamePlatform.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

REGISTER(AuthIosdHelper)

using engine::GamePlatform;
using engine::Log;
using GameUI::Popups::LogInIOSPopup;

void AuthIosdHelper::AuthorizeLite() {
  // The base method isn't called, which leaves the deadline at 0 and keeps OnFrame from ever
  // timing out.
  AuthIos& auth = AuthIos::Instance();
  // One half of a registration is worth nothing without the other, so both are cleared before the
  // player chooses anew.
  if (auth.RegisterUID().empty() || auth.RegisterToken().empty()) {
    auth.Clear();
    AskHow();
  } else if (auth.UsedLoginType() == AuthIos::LoginType::Guest) {
    ShowWarning();
  } else if (auth.UsedLoginType() == AuthIos::LoginType::GameCenter) {
    SignInAtGameCenter();
  } else {
    ThrowOk();
  }
}

void AuthIosdHelper::AskHow() {
  const auto popup = GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::LogInIOSPopup);
  popup->OnPopupClosed.Add(this, "choice", [this](const std::string& choice, const std::any&) {
    if (choice == LogInIOSPopup::GAME_CENTER_BTN_CLICKED) {
      SignInAtGameCenter();
    } else if (choice == LogInIOSPopup::FB_BTN_CLICKED) {
      // Only the choice is noted here; this helper doesn't contact Facebook itself.
      AuthIos::Instance().SetUsedLoginType(AuthIos::LoginType::Facebook);
      ThrowOk();
    } else {
      // Closing the popup in some other way also makes the player a guest.
      AuthIos::Instance().SetUsedLoginType(AuthIos::LoginType::Guest);
      ShowWarning();
    }
  });
}

void AuthIosdHelper::SignInAtGameCenter() {
  GamePlatform& platform = GamePlatform::Instance();
  platform.Initialise(false, nullptr);
  platform.Authenticate([self = engine::Ref<AuthIosdHelper>(this)](bool success) {
    if (self) {
      self->OnAuthFinished(success);
    }
  });
}

void AuthIosdHelper::OnAuthFinished(bool success) {
  if (!success) {
    Log::Error("[AuthIosdHelper] The player isn't signed in at Game Center");
    // A failed sign-in ends with ThrowOk once the warning is closed, while a missing signature
    // further on ends with ThrowError.
    ShowWarning();
    return;
  }
  GamePlatform::Instance().RequestIdentity([self = engine::Ref<AuthIosdHelper>(this)](const auto& signature) {
    if (self) {
      self->OnSignature(signature);
    }
  });
}

void AuthIosdHelper::OnSignature(const std::optional<engine::IdentitySignature>& signature) {
  const std::optional<engine::PlatformUser> player = GamePlatform::Instance().User();
  // Nothing is stored unless both parts are there, so this helper doesn't record GameCenter as the
  // login type without an identity to go with it.
  if (!signature || !player) {
    ThrowError("Cannot get signature");
    return;
  }
  AuthIos& auth = AuthIos::Instance();
  auth.SetPlayerId(player->Id);
  auth.SetPlayerName(player->Name);
  auth.SetGameCenterIdentity(AuthIos::Identity::Of(*signature));
  auth.SetUsedLoginType(AuthIos::LoginType::GameCenter);
  ThrowOk();
}

void AuthIosdHelper::ShowWarning() {
  const auto popup = GameUI::PopupManager::Instance()->ShowErrorPopup();
  popup->FillWithLocalization("IOSNativePopups/OFFER_TO_LOGIN_TP_GC_TITLE", "IOSNativePopups/OFFER_TO_LOGIN_TP_GC_DESC",
                              "Gui/btnOk", false);
  // The outcome waits until the popup is closed. FirstLoadingAuthManager holds the next scene back
  // until then, so the player has time to read.
  popup->OnPopupClosed.Add(this, "read", [this](const std::string&, const std::any&) { ThrowOk(); });
}
