/*
 * Registers the three body part components and gives each concrete one its player: a remote part
 * looks among its parents when it is created, a first-look part returns the one last handed to
 * SetPlayerRef.
 */
#include "battle/units/combat/PlayerBodyParts.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"

namespace WeaponCalculation {

REGISTER(BasePlayerBodyPart)
REGISTER(FirstLookPlayerBodyPart)
REGISTER(ThirdLookPlayerBodyPart)

engine::Ref<Battle::IBattlePlayer> FirstLookPlayerBodyPart::Player() const {
  return _player;
}

engine::Ref<Battle::IBattlePlayer> ThirdLookPlayerBodyPart::Player() const {
  return _player;
}

void ThirdLookPlayerBodyPart::FindThirdLookBattlePlayer() {
  _player = GetInParents<ThirdLookBattlePlayer>();
}

void ThirdLookPlayerBodyPart::OnCreated() {
  FindThirdLookBattlePlayer();
}

}  // namespace WeaponCalculation
