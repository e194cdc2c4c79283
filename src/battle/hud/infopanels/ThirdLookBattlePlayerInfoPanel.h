/*
 * Declares the player's kind of unit panel and the view that holds its name. The panel decides
 * when the name may be seen and the view only carries it out, through one switch for the container
 * and one for the name. Init has to run before the looking callbacks, since it sets both switches
 * to their starting state.
 */
#pragma once

#include "battle/hud/infopanels/ThirdLookCombatUnitInfoPanel.h"
#include "engine/math/Colour.h"

namespace engine {
class ParticleSystem;
class WorldText;
}  // namespace engine

namespace Battle::CombatUnitsInfoView {

struct NameView {
  void SetName(const IBattlePlayer& player, bool isEnemy) const;
  // Tells of the name's own switch only, so it can be true while the container is off.
  bool IsVisible() const { return _userNameGO->ActiveSelf(); }
  void SetNameVisibility(bool visible) const { _userNameGO->SetActive(visible); }
  // Leaves the name's own switch as it was, which is why Init and Hide set both.
  void SetTotalVisibility(bool visible) const { _userNameContainerGO->SetActive(visible); }

  engine::Ref<engine::Object> _userNameContainerGO;
  engine::Ref<engine::Object> _userNameGO;
  engine::Ref<engine::WorldText> _userNameText;
  engine::Ref<engine::Object> _userNameShade;  // behind the name, as wide as it
  // The alpha of either colour has no effect, as SetName puts the text's own in its place.
  engine::Colour _teammateColor = engine::Colour::FromBytes(93, 169, 231);
  engine::Colour _enemyColor = engine::Colour::FromBytes(231, 106, 93);
  FIELDS(_userNameContainerGO, _userNameGO, _userNameText, _userNameShade, _teammateColor, _enemyColor)
};

// The panel of a player: also whether he is blind or heals, and the name of a teammate who is looked at.
class ThirdLookBattlePlayerInfoPanel : public ThirdLookCombatUnitInfoPanel {
 public:
  // Seconds of unbroken looking: one report of looking away sets the count back to 0.
  static constexpr float DELAY_BEFORE_SHOW_USER_NICK = 0.3f;

  void Init(const engine::Ref<BaseThirdLookCombatUnit>& owner, bool isEnemy) override;
  void Hide() override;
  void OnLocalPlayerLookingAtThePlayer(float deltaTime) override;
  void OnLocalPlayerNotLookingAtThePlayer(float deltaTime) override;

  void SetHealBoosterVisibility(bool visible);
  void SetBlindImpactIconVisibility(bool visible) { _blindImpactIcon->SetActive(visible); }

 private:
  NameView _nameView;
  // May be none; SetHealBoosterVisibility then does nothing.
  engine::Ref<engine::ParticleSystem> _healView;
  // Has to be assigned, as Init and Hide reach it without a check.
  engine::Ref<engine::Object> _blindImpactIcon;

  COMPONENT(ThirdLookBattlePlayerInfoPanel, ThirdLookCombatUnitInfoPanel)
  FIELDS(_nameView, _healView, _blindImpactIcon)
};

}  // namespace Battle::CombatUnitsInfoView
