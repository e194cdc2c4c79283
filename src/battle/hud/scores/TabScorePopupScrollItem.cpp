/*
 * Shows one player's line of the score table and keeps its friend button current. Fill stores the
 * player first, because the name text, the own-row test and the friend button read the stored
 * pointer and take no argument. Between enabling and disabling, the row listens for friend
 * requests that arrive or are withdrawn, and renews only the button when one concerns its player.
 * A click goes to the callback given in Init and then locks the button.
 */
#include "battle/hud/scores/TabScorePopupScrollItem.h"

#include "battle/core/score/ScorePlayer.h"
#include "battle/hud/scores/PlayerPictures.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "foundation/Listening.h"
#include "foundation/Utils.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"

namespace GameUI {

REGISTER(TabScorePopupScrollItem)
REGISTER(GGTabScorePopupScrollItem)

void TabScorePopupScrollItem::Fill(const std::shared_ptr<ScorePlayer>& scorePlayer) {
  // Stored even when null, so that a hidden row forgets its former player and
  // OnFriendRequestChanged passes it over.
  _playerData = scorePlayer;
  if (!scorePlayer) {
    Owner().SetActive(false);
    return;
  }
  const ScorePlayer& player = *scorePlayer;
  const engine::Colour& colour = player.IsDead() ? _deadTextColor : _normalTextColor;
  const std::pair<const engine::Ref<engine::Label>&, int> numbers[] = {{_pointsLabel, player.Points()},
                                                                       {_killsLabel, player.Kills()},
                                                                       {_assistLabel, player.Assists()},
                                                                       {_deathsLabel, player.Deaths()}};
  for (const auto& [label, number] : numbers) {
    // Each of these four labels may be left unset, and its number is then skipped. The name and
    // position labels below have to be set.
    if (label) {
      label->SetText(Vexil::Utils::GetMoneyFormattedStr(number));
      label->SetColour(colour);
    }
  }
  _nameLabel->SetText(NameText());
  // Death outranks ownership: the own row has its special name colour only while the player lives,
  // and turns to the dead colour like the others.
  _nameLabel->SetColour(IsOwnRow() && !player.IsDead() ? _ownerNameTextColor : colour);
  _positionLabel->SetText(std::to_string(player.Position()));
  _cardTex->SetTexture(CardTextureOf(player.CardID()));
  _frame->SetActive(!IsOwnRow());
  _frameOwner->SetActive(IsOwnRow());
  _iconDead->SetActive(player.IsDead());
  UpdateFriendButtonView();
}

bool TabScorePopupScrollItem::IsOwnRow() const {
  return _playerData != nullptr && _playerData->UserID() == LocalUser::UserID();
}

std::string TabScorePopupScrollItem::NameText() const {
  // Needs a stored player. An admin sees more than the name: for "Bob" with ID 7, ping 40 and
  // level 12 the text is "Bob[i_7]:[p_40]:[l_12]". The own ping comes from the battle connection,
  // or is -1 without one; other pings come from the score.
  if (!LocalUser::Permission().Admin) {
    return _playerData->UserName();
  }
  const auto connection = BattleServerConnectionController::Instance();
  const int ownPing = connection ? connection->Ping() : -1;
  return Format("{0}[i_{1}]:[p_{2}]:[l_{3}]", _playerData->UserName(), _playerData->UserID(),
                IsOwnRow() ? ownPing : _playerData->Ping(), _playerData->Level());
}

void TabScorePopupScrollItem::UpdateFriendButtonView() {
  const FriendsManager& friends = FriendsManager::Instance();
  const bool isFriend = friends.IsFriend(_playerData->UserID());
  _alreadyFriendIconGO->SetActive(isFriend);
  // Hiding and disabling are separate: a stranger to whom no request can be sent still shows the
  // button, but greyed against clicks.
  _iconFriendBtn->Owner().SetActive(!IsOwnRow() && !isFriend);
  _iconFriendBtn->SetIsEnabled(friends.CanSendFriendRequest(_playerData->UserID()));
}

void TabScorePopupScrollItem::Listen(bool listens) {
  // Disabling can happen after the connection manager is gone, and then there is nothing to leave.
  // Enabling goes on without asking.
  if (listens || ConnectionManager::HasInstance()) {
    SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
    for (auto* event : {&link.OnInboxFriendRequestReceivedEvent, &link.OnInboxFriendRequestCanceledEvent}) {
      SetListening(listens, *event, this, &TabScorePopupScrollItem::OnFriendRequestChanged);
    }
  }
}

void TabScorePopupScrollItem::OnFriendRequestChanged(const Friends::InboxRequestPtr& request) {
  if (_playerData != nullptr && _playerData->UserID() == request->UserID()) {
    UpdateFriendButtonView();
  }
}

void TabScorePopupScrollItem::OnAddToFriendBtnClicked() {
  if (_onAddToFriendBtnClicked) {
    _onAddToFriendBtnClicked(*this);
  }
  // Comes after the callback, so the button ends up locked even if the callback renewed it. The
  // next UpdateFriendButtonView decides afresh.
  _iconFriendBtn->SetIsEnabled(false);
}

void GGTabScorePopupScrollItem::FillStage(int weaponID) {
  ShowLadderWeapon(*_stageSprite, weaponID);
}

}  // namespace GameUI
