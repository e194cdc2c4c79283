/*
 * Adds a player's name, blindness icon and healing effect to the panel of a combat unit. Each
 * override runs the base version first and then sets its own parts. The name has two switches: its
 * container, which Init turns on for teammates alone, and the name itself, which a long enough
 * look turns on and looking away turns off at once.
 */
#include "battle/hud/infopanels/ThirdLookBattlePlayerInfoPanel.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/hud/infopanels/InfoProgressBars.h"
#include "battle/units/combat/BaseThirdLookCombatUnit.h"
#include "engine/render/Particles.h"
#include "engine/render/WorldText.h"
#include "engine/text/Format.h"

namespace Battle::CombatUnitsInfoView {

REGISTER(ThirdLookBattlePlayerInfoPanel)

void NameView::SetName(const IBattlePlayer& player, bool isEnemy) const {
  _userNameText->SetText(player.ClanTag().empty() ? player.UserName()
                                                  : Format("[{0}] {1}", player.ClanTag(), player.UserName()));
  // Only the tint depends on the side; the alpha that the text has now is kept.
  _userNameText->SetColour((isEnemy ? _enemyColor : _teammateColor).WithAlpha(_userNameText->Colour().a));
  const engine::Vec3 shade = _userNameShade->LocalScale();
  // Read after SetText, so that the width belongs to the new name. One text size is added as a
  // margin: a width of 90 at size 20 gives 110.
  _userNameShade->SetLocalScale({_userNameText->Width() + _userNameText->Size(), shade.y, shade.z});
}

void ThirdLookBattlePlayerInfoPanel::Init(const engine::Ref<BaseThirdLookCombatUnit>& owner, bool isEnemy) {
  ThirdLookCombatUnitInfoPanel::Init(owner, isEnemy);
  const BattlePlayerRef player = owner.As<IBattlePlayer>();
  if (player) {
    _nameView.SetName(*player, isEnemy);
  }
  // An owner that is no player has no name set, so its container stays off too.
  _nameView.SetTotalVisibility(player && !isEnemy);
  _nameView.SetNameVisibility(false);
  SetBlindImpactIconVisibility(false);
}

void ThirdLookBattlePlayerInfoPanel::Hide() {
  ThirdLookCombatUnitInfoPanel::Hide();
  _nameView.SetNameVisibility(false);
  _nameView.SetTotalVisibility(false);
  SetBlindImpactIconVisibility(false);
  SetHealBoosterVisibility(false);
}

void ThirdLookBattlePlayerInfoPanel::OnLocalPlayerLookingAtThePlayer(float deltaTime) {
  ThirdLookCombatUnitInfoPanel::OnLocalPlayerLookingAtThePlayer(deltaTime);
  // The base call must come first, as it adds this frame's time to the count read here.
  _nameView.SetNameVisibility(FollowedByLocalPlayerSec() > DELAY_BEFORE_SHOW_USER_NICK);
}

void ThirdLookBattlePlayerInfoPanel::OnLocalPlayerNotLookingAtThePlayer(float deltaTime) {
  ThirdLookCombatUnitInfoPanel::OnLocalPlayerNotLookingAtThePlayer(deltaTime);
  _nameView.SetNameVisibility(false);
}

void ThirdLookBattlePlayerInfoPanel::SetHealBoosterVisibility(bool visible) {
  // An effect already in the wanted state is left alone, so repeated calls don't restart it.
  if (!_healView || _healView->IsPlaying() == visible) {
    return;
  }
  _healView->StopAndClear();
  if (visible) {
    _healView->Play();
  }
}

}  // namespace Battle::CombatUnitsInfoView
