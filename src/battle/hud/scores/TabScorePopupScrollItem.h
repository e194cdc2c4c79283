/*
 * Declares a row that displays one player of the score, and a variant that adds a ladder weapon.
 * Init hands over the click callback and Fill the player; Fill may be called again at any time to
 * reuse the row for someone else. The row shares ownership of its player, so the data outlives a
 * change in the score until the next Fill.
 */
#pragma once

#include <functional>
#include <memory>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Component.h"
#include "engine/math/Colour.h"
#include "social/friends/Friend.h"

class ScorePlayer;

namespace GameUI {

// One player's row of the score table.
class TabScorePopupScrollItem : public engine::Component {
 public:
  using Action = std::function<void(TabScorePopupScrollItem&)>;

  // May be left out: a click without a callback still locks the button.
  void Init(Action onAddToFriendBtnClicked) { _onAddToFriendBtnClicked = std::move(onAddToFriendBtnClicked); }
  // None hides the row.
  void Fill(const std::shared_ptr<ScorePlayer>& scorePlayer);
  // Null before the first Fill and after a Fill with none, so a click handler that is given the
  // row can find its player here.
  const std::shared_ptr<ScorePlayer>& PlayerData() const { return _playerData; }
  bool IsOwnRow() const;
  void OnAddToFriendBtnClicked();

 protected:
  // Paired with OnDisabled: each subscription made here is taken back there, so the events don't
  // keep calling a row that is switched off.
  void OnEnabled() override { Listen(true); }
  void OnDisabled() override { Listen(false); }

 private:
  void Listen(bool listens);
  void OnFriendRequestChanged(const Friends::InboxRequestPtr& request);
  std::string NameText() const;
  void UpdateFriendButtonView();

  engine::Ref<engine::Label> _positionLabel;
  engine::Ref<engine::Label> _nameLabel;
  engine::Ref<engine::Label> _pointsLabel;
  engine::Ref<engine::Label> _killsLabel;
  engine::Ref<engine::Label> _assistLabel;
  engine::Ref<engine::Label> _deathsLabel;
  engine::Colour _normalTextColor{1, 1, 1, 1};
  engine::Colour _ownerNameTextColor{0, 0, 0, 1};
  engine::Colour _deadTextColor{0.5f, 0.5f, 0.5f, 1};
  engine::Ref<engine::Button> _iconFriendBtn;
  // Never visible together with the friend button, since a friend hides the button; on the own row
  // both can be absent.
  engine::Ref<engine::Object> _alreadyFriendIconGO;
  engine::Ref<engine::Object> _iconDead;
  // Exactly one of _frame and _frameOwner is active after a Fill with a player.
  engine::Ref<engine::Object> _frame;
  engine::Ref<engine::Object> _frameOwner;
  engine::Ref<engine::TextureWidget> _cardTex;

  std::shared_ptr<ScorePlayer> _playerData;
  Action _onAddToFriendBtnClicked;

  COMPONENT(TabScorePopupScrollItem, engine::Component)
  FIELDS(_positionLabel, _nameLabel, _pointsLabel, _killsLabel, _assistLabel, _deathsLabel, _normalTextColor,
         _ownerNameTextColor, _deadTextColor, _iconFriendBtn, _alreadyFriendIconGO, _iconDead, _frame, _frameOwner,
         _cardTex)
  METHODS(OnAddToFriendBtnClicked)
};

// With the weapon that he has reached on the ladder.
class GGTabScorePopupScrollItem : public TabScorePopupScrollItem {
 public:
  // Separate from Fill, which knows nothing of weapons, so a change of weapon needs its own call.
  void FillStage(int weaponID);

 private:
  engine::Ref<engine::SpriteWidget> _stageSprite;

  COMPONENT(GGTabScorePopupScrollItem, TabScorePopupScrollItem)
  FIELDS(_stageSprite)
};

}  // namespace GameUI
