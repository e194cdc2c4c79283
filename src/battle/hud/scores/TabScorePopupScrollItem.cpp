#include "battle/hud/scores/TabScorePopupScrollItem.h"

#include "battle/core/score/ScorePlayer.h"
#include "battle/hud/scores/PlayerPictures.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "profile/LocalUser.h"

namespace GameUI {

REGISTER(TabScorePopupScrollItem)
REGISTER(GGTabScorePopupScrollItem)

void TabScorePopupScrollItem::Fill(const std::shared_ptr<ScorePlayer>& scorePlayer) {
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
    if (label) {
      label->SetText(std::to_string(number));
      label->SetColour(colour);
    }
  }
  _nameLabel->SetText(NameText());
  _nameLabel->SetColour(IsOwnRow() && !player.IsDead() ? _ownerNameTextColor : colour);
  _positionLabel->SetText(std::to_string(player.Position()));
  _cardTex->SetTexture(CardTextureOf(player.CardID()));
  _frame->SetActive(!IsOwnRow());
  _frameOwner->SetActive(IsOwnRow());
  _iconDead->SetActive(player.IsDead());
  UpdateFriendButtonView();
}

bool TabScorePopupScrollItem::IsOwnRow() const {
  return _playerData->UserID() == LocalUser::UserID();
}

std::string TabScorePopupScrollItem::NameText() const {
  if (!LocalUser::Permission().Admin) {
    return _playerData->UserName();
  }
  const auto connection = BattleServerConnectionController::Instance();
  const int ownPing = connection ? connection->Ping() : -1;
  return Format("{0}[i_{1}]:[p_{2}]:[l_{3}]", _playerData->UserName(), _playerData->UserID(),
                IsOwnRow() ? ownPing : _playerData->Ping(), _playerData->Level());
}

void TabScorePopupScrollItem::UpdateFriendButtonView() {
  _alreadyFriendIconGO->SetActive(false);
  _iconFriendBtn->Owner().SetActive(!IsOwnRow());
}

void TabScorePopupScrollItem::OnAddToFriendBtnClicked() {
  if (_onAddToFriendBtnClicked) {
    _onAddToFriendBtnClicked(*this);
  }
  _iconFriendBtn->SetIsEnabled(false);
}

void GGTabScorePopupScrollItem::FillStage(int weaponID) {
  ShowLadderWeapon(*_stageSprite, weaponID);
}

}  // namespace GameUI
