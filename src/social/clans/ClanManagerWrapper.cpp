/*
 * Runs the player's clan actions through ClansAjaxManager and surrounds them with popups. An
 * action that needs a confirmation starts with ShowPrompt, whose answer leads on to WaitFor; the
 * others go to WaitFor at once. WaitFor sends the request, shows the waiting popup while it runs,
 * and passes one outcome to the handler, whether the request was answered or never went out.
 */
#include "social/clans/ClanManagerWrapper.h"

#include "engine/localisation/Localisation.h"
#include "engine/text/Texts.h"
#include "engine/ui/UI.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/popups/WaitingPopup.h"

using namespace ClansLogic;
using engine::Localisation;
using GameUI::PopupManager;
using GameUI::Popups::PromptPopup;

namespace {

constexpr float LONGEST_WAIT_SEC = 300;

template <class Outcome>
void Call(const std::function<void(Outcome)>& handler, Outcome outcome) {
  // Calling an empty std::function throws, and callers may pass one.
  if (handler) {
    handler(outcome);
  }
}

// Keeps the player waiting for a request. That takes the handler for its answer, and gives the success when it went
// out, or else the outcome itself.
template <class Outcome, class Request>
void WaitFor(Outcome success, const Request& request, std::function<void(Outcome)> handler) {
  // Shared, because the popup and the answer both use the flag after this function has returned.
  const auto isRunning = std::make_shared<bool>(true);
  const auto finish = [isRunning, handler](Outcome outcome) {
    *isRunning = false;
    Call(handler, outcome);
  };
  // The request gets finish before the popup opens, so an answer that comes at once has already
  // cleared the flag. A request that gives anything but success must not call its handler too, or
  // the outcome would be told twice.
  if (const Outcome begun = request(finish); begun == success) {
    GameUI::Popups::WaitingPopup::ShowPopupWhile([isRunning] { return *isRunning; }, LONGEST_WAIT_SEC);
  } else {
    finish(begun);
  }
}

engine::Ref<PromptPopup> ShowPrompt(std::function<void(bool)> onAnswer) {
  const auto popup = PopupManager::Instance()->ShowPopup<PromptPopup>(GameUI::PopupType::PromptPopup);
  // The answer is read when the popup is destroyed, so closing it in any way other than the yes
  // button counts as a no. Callers fill in the texts after this returns.
  popup->AddDestroyEventListener(
      [onAnswer](const std::string& result, const std::any&) { onAnswer(result == PromptPopup::YES_BTN_CLICKED); });
  return popup;
}

void ShowNotice(const std::string& titleTerm, const std::string& textTerm) {
  PopupManager::Instance()->ShowErrorPopup()->FillWithLocalization(titleTerm, textTerm, "Gui/btnOk", false);
}

}  // namespace

void ClanManagerWrapper::ChangeMemberAccessLvl(const AnyClan& clan, const MemberPtr& member,
                                               MemberAccessLevel newAccessLvl, DoneHandler onDoneHandler) {
  // Capturing by reference is enough here: WaitFor calls this lambda before it returns and doesn't
  // keep it.
  const auto request = [&](DoneHandler handler) {
    return ClansAjaxManager::Instance().ChangeMemberAccessLevel(member, clan, newAccessLvl, std::move(handler));
  };
  WaitFor(true, request, std::move(onDoneHandler));
}

void ClanManagerWrapper::RemoveFromClan(const AnyClan& clan, const MemberPtr& member, DoneHandler onDoneHandler) {
  // Captured by value, unlike in ChangeMemberAccessLvl, since the request runs only once the
  // prompt is answered, long after this method has ended.
  const auto request = [clan, member](DoneHandler handler) {
    return ClansAjaxManager::Instance().RemoveMember(member, clan, std::move(handler));
  };
  const engine::Ref<PromptPopup> popup = ShowPrompt([request, onDoneHandler](bool isSure) {
    if (isSure) {
      WaitFor(true, request, onDoneHandler);
    }
  });
  // The member's name goes into the translated text in place of its mark, and is escaped so that
  // markup in it shows as plain characters.
  popup->FillWithText(Localisation::Translate("Clans/doYouReallyWantToExcludeMember_title"),
                      engine::ReplaceAll(Localisation::Translate("Clans/doYouReallyWantToExcludeMember_desc"),
                                         "{[NAME]}", engine::UI::EscapeMarkup(member->Name())));
  popup->FillButtonsWithLocalization("Clans/doYouReallyWantToExcludeMember_confirmBtn",
                                     "Clans/doYouReallyWantToExcludeMember_cancelBtn");
  popup->SetBtnsSprites("BtnRedLeave", "BtnYellowCraft");
}

void ClanManagerWrapper::LeaveClan(const AnyClan& clan, DoneHandler onLeaveRequestProcessed) {
  const engine::Ref<PromptPopup> popup = ShowPrompt([clan, onLeaveRequestProcessed](bool isSure) {
    // A no sends nothing and gives false. As that isn't the success, WaitFor opens no popup and
    // tells the handler false straight away.
    const auto request = [&](DoneHandler handler) {
      if (isSure) {
        ClansAjaxManager::Instance().LeaveClan(clan, std::move(handler));
      }
      return isSure;
    };
    WaitFor(true, request, onLeaveRequestProcessed);
  });
  popup->FillWithLocalization("Clans/txtDoYouWantToLeaveClanTitle", "Clans/txtDoYouWantToLeaveClanDesc");
  popup->FillButtonsWithLocalization("Clans/btnLeaveClan", "Clans/btnDontLeaveClan");
  popup->SetMainBtn(false);
}

// A refusal that the client didn't expect comes from a clan that has changed meanwhile: it is read anew, so that its
// screen shows why.
void ClanManagerWrapper::SendEntranceRequest(const AnyClan& clan,
                                             ClansAjaxManager::StateHandler onEnterTheClanRequestProcessed) {
  const auto request = [&](ClansAjaxManager::StateHandler handler) {
    return ClansAjaxManager::Instance().TryEnterClan(clan, std::move(handler));
  };
  // Outcome is named because a lambda can't be deduced as a std::function. The waiting popup's
  // flag is already cleared when this handler runs, so reading the clan anew below isn't covered
  // by it.
  WaitFor<ClanRequestState>(ClanRequestState::OK, request, [=](ClanRequestState state) {
    if (state != ClanRequestState::OK) {
      ShowRequestState(state);
      // The same check on the client's data would have let the player in, so that data is out of
      // date. When the client too would refuse, there is nothing to read and the handler is told
      // at once.
      if (ClanUtils::CanLocalUserEnterTheClan(clan) == ClanRequestState::OK) {
        // The return keeps the last Call from running as well; the handler hears the state once,
        // after the reading.
        return ClansAjaxManager::Instance().GetClanInfo(clan->ClanID(), [=](const ClanPtr& fresh) {
          // Without an answer the old summary stays, and the handler still gets the first refusal.
          if (fresh != nullptr) {
            clan->UpdateSummary(*fresh);
          }
          Call(onEnterTheClanRequestProcessed, state);
        });
      }
    } else if (clan->ClanAccessType() == ClanAccessType::ByInvite && clan->FounderID() != LocalUser::UserID()) {
      // In a clan by invitation, OK means that the request is on its way, not that the player is
      // in. Its founder is spared this notice.
      ShowNotice("Clans/txtClanEntranceRequestHasBeenSentTitle", "Clans/txtClanEntranceRequestHasBeenSentDesc");
    }
    Call(onEnterTheClanRequestProcessed, state);
  });
}

void ClanManagerWrapper::ShowRequestState(ClanRequestState state) {
  ShowNotice("Clans/requestState_Title", ClanUtils::RequestStateToLocTerm(state));
}
