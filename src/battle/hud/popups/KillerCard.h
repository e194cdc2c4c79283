/*
 * Declares the card that presents the killer in the death popup. Fill is its one entry: it writes
 * the texts, then passes the killer on to the profile, to the health subscription and to the
 * damage source. Later changes of his health come in through the event handler, without another
 * Fill.
 */
#pragma once

#include "battle/core/BattleFwd.h"
#include "battle/hud/BattleTypes.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Component.h"

class JexItem;
class PersonalScoreManager;
namespace GameUI {
class MedalTexture;
class WeaponSlotView;
}  // namespace GameUI

namespace GameUI::Popups {

// The killer's name, medals and card, what he killed with, how the two stand, and what is left of him right now.
class KillerCard : public engine::Component {
 public:
  // May be called repeatedly; each call replaces what the last one showed, including whose health
  // is followed.
  void Fill(const IBattlePlayersList& players, const PersonalScoreManager& personalScores, const FragKill& frag);

 private:
  void FillProfile(const BattlePlayerRef& killer, const FragKill& frag) const;
  void Follow(const BattlePlayerRef& killer);
  // Serves both the health and the energy event and rewrites both labels each time. The flag is
  // there for the event's signature and isn't used.
  void OnHealthOrArmorChanged(::Battle::BaseCombatUnit& killer, bool changedByDamage);
  void FillDamageSource(const BattlePlayerRef& killer, const FragKill& frag) const;
  void FillWeapon(const BattlePlayerRef& killer, const FragKill& frag) const;
  void FillBattleUnit(const FragKill& frag) const;
  void FillKillStreak(KillStreakType type) const;
  // Weapons pass their upgrade rank; kill streaks and grenades keep the default level of 0.
  void FillItem(const JexItem& item, const engine::Ref<engine::Texture>& picture, int level = 0) const;

  engine::Ref<engine::LocalisedLabel> _headline;
  engine::Ref<engine::Label> _killerNameLabel;
  engine::Ref<engine::Label> _killerIDLabel;
  engine::Ref<engine::Label> _killerHealthLabel;
  engine::Ref<engine::Label> _killerArmorLabel;
  engine::Ref<engine::Object> _cardEmptyStateGO;
  engine::Ref<engine::TextureWidget> _cardTex;
  engine::Ref<MedalTexture> _medal_1_Tex;
  engine::Ref<MedalTexture> _medal_2_Tex;
  engine::Ref<WeaponSlotView> _killerWeaponSlotView;
  engine::Ref<engine::Object> _tallyGO;
  engine::Ref<engine::Label> _localPlayerFragsCountLabel;
  engine::Ref<engine::Label> _opponentFragsCountLabel;

  // The player whose events are subscribed to, or empty if he wasn't found. It must change through
  // Follow alone, or the old subscription is never removed.
  BattlePlayerRef _killer;

  COMPONENT(KillerCard, engine::Component)
  FIELDS(_headline, _killerNameLabel, _killerIDLabel, _killerHealthLabel, _killerArmorLabel, _cardEmptyStateGO,
         _cardTex, _medal_1_Tex, _medal_2_Tex, _killerWeaponSlotView, _tallyGO, _localPlayerFragsCountLabel,
         _opponentFragsCountLabel)
};

}  // namespace GameUI::Popups
