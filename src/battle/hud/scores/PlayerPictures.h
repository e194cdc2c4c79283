#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Life.h"

// What tables and results show of a player.
namespace GameUI {

// That of his card, else of the default card; none without either.
engine::Ref<engine::Texture> CardTextureOf(int cardID);
// The model of a weapon of the gun game's ladder. One that the catalogue lacks hides the sprite.
void ShowLadderWeapon(engine::SpriteWidget& sprite, int weaponID);
// The local user's place, in the colours of a victory when it is the first. The answer is 0 without a line of his.
int ShowOwnPlace(const GameScore& score, engine::Label& label, engine::SpriteWidget& background);
// Victory, defeat or draw, as a term.
const char* TeamResultTerm(BattleTeam winner, BattleTeam myTeam);

}  // namespace GameUI
