/*
 * Fills the entries of the clan chat from their records. The Fill methods store the event time, by
 * which the chat list sorts its entries and finds the oldest, and then set the texts and marks. A
 * request view also subscribes to its request's count event, so that the player's own count and
 * the donate button stay current, and it unsubscribes when it is disabled or gets another request.
 */
#include "ui/social/clans/ClanEventViews.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/JexItem.h"
#include "data/config/Configuration.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UI.h"
#include "foundation/Listening.h"
#include "foundation/TimeUtils.h"
#include "foundation/UnixTime.h"
#include "ui/framework/windows/UIUtils.h"

namespace GameUI::Clans {

REGISTER(BaseClanEventView)
REGISTER(ChatMessage)
REGISTER(LocalUserChatMessage)
REGISTER(OtherUserChatMessage)
REGISTER(AddOrRemoveMemberMsg)
REGISTER(MemberAddedMsg)
REGISTER(MemberLeftMsg)
REGISTER(MemberHasBeenRemoved)
REGISTER(BlueprintsExchangeItem)

void ChatMessage::Fill(const ClansLogic::ClanChatMessage& msg, const MemberPtr& sender) {
  _eventTime = msg.MessageTime;
  _sender = sender;
  _nameLabel->SetText(msg.SenderName);
  _msgLabel->SetText(msg.MessageText);
  TimeUtils::SetTimeAgoLocalization(UnixTime::CurrentPHPTime() - msg.MessageTime, _timeLoc, _timeLocParams);
  UpdateSenderState();
}

// Works on the member stored by Fill, so the marks can be redrawn later without the message.
void ChatMessage::UpdateSenderState() {
  _marks.ShowRank(_sender);
  _marks.ShowStatus(_sender);
}

void AddOrRemoveMemberMsg::Show(bool isEntrance, const std::string& name1, const std::string& name2,
                                std::int64_t eventTime) {
  _eventTime = eventTime;
  // The second name is tested first and overrides isEntrance: a removal passes false and two names
  // and gets the text for an exclusion.
  _msgLocLabel->SetTerm(!name2.empty() ? "Clans/txtNameExcludesPlayer"
                        : isEntrance   ? "Clans/txtNameJoinsTheClan"
                                       : "Clans/txtNameIsLeavingClan");
  _msgParams->Set("name", name1);
  _msgParams->Set("name_2", name2);
}

// ---- requests

void BlueprintsExchangeItem::Fill(const ClansLogic::BlueprintRequestPtr& request, const MemberPtr& memberMadeRequest) {
  // Listen acts on the current _request. The old request is therefore left before the assignment
  // and the new one joined after it; otherwise this view would stay subscribed to the old one.
  Listen(false);
  _request = request;
  _eventTime = request->RequestTime();
  Listen(true);

  if (request->IsLocalUserRequest()) {
    _nameLabel->SetText(engine::Localisation::Translate("Clans/txtYou"));
  } else {
    _nameLabel->SetText(memberMadeRequest ? memberMadeRequest->Name() : "null");
  }
  _nameLabel->SetColour(request->IsLocalUserRequest() ? _localUserNameColor : _memberNameColor);

  const JexItem& item = *request->BlueprintModel()->ContainedItem();
  _bpItemLocNameLabel->SetTerm(item.Name());
  UIUtils::SetLabelColorByRarityType(_bpItemNameLabel, &item);
  _bpTexture->SetTexture(item.Ico());

  const int count = request->CurrentCount();
  const int asked = request->MaxCount();
  _progressBarText->SetText(Format("{0}/{1}", count, asked));
  // 3 of 10 fills the bar to 0.3. If nothing was asked for, the bar stays at 0 instead of dividing
  // by zero.
  _progressBar->SetValue(asked > 0 ? static_cast<float>(count) / static_cast<float>(asked) : 0);
  UpdateLocalUserBPCount();
}

void BlueprintsExchangeItem::UpdateLocalUserBPCount() {
  const Blueprint& blueprint = *_request->BlueprintModel();
  _youHaveTextParams->Set("value", Format("[5DCA0E]{0}[-]", blueprint.CurrentCount()));
  const int needed = blueprint.BlueprintsNeededCountToNextNotBuyedUpgrade();
  _youHaveTextParams->Set("value_2", blueprint.IsCrafted() ? Format("[70839f]{0}[-]", needed) : PlainNumber(needed));
  _youHaveTextParams->Get<engine::LocalisedLabel>()->SetTerm(needed > 0 ? "Clans/txtYouGotBpValue"
                                                                        : "Clans/txtYouGotBpValueWithoutNeed");
  // Giving needs another member's request, at least one blueprint in hand and a donation count
  // below the limit. With a limit of 5, the button goes off once 5 have been given.
  _donateBtn->SetIsEnabled(!_request->IsLocalUserRequest() && blueprint.CurrentCount() > 0 &&
                           _request->DonatedByLocalUser() < Configuration::MaxBlueprintDonationCount());
}

void BlueprintsExchangeItem::Listen(bool listens) {
  if (_request) {
    SetListening(listens, _request->OnBlueprintCountChangedEvent, this,
                 &BlueprintsExchangeItem::UpdateLocalUserBPCount);
  }
}

int BlueprintsExchangeItem::CalculateVisibility(float scrollPanelTopY, float scrollPanelBottomY) const {
  const engine::Box bounds = engine::UI::AbsoluteBounds(Owner());
  // An entry that is partly inside counts as seen. For a panel from 0 to 10, bounds of 11 to 13
  // give 1, -3 to -1 give -1, and 9 to 12 give 0.
  return bounds.Lowest().y > scrollPanelTopY ? 1 : bounds.Highest().y < scrollPanelBottomY ? -1 : 0;
}

}  // namespace GameUI::Clans
