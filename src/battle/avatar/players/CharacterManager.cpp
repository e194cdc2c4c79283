/*
 * Players' bodies come from one group of the object pool, each under a fixed template name. A body
 * is taken, put below its parent and switched on, then prepared for its use; on the way back it is
 * switched off and filed under the same name. When the pool has nothing to give, the callers get
 * none and skip the preparation.
 */
#include "battle/avatar/players/CharacterManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/hud/infopanels/ThirdLookCombatUnitInfoPanel.h"
#include "battle/units/combat/PlayerBodyParts.h"
#include "foundation/PoolWrapper.h"
#include "foundation/Utils.h"

using ObjectRef = engine::Ref<engine::Object>;
using WeaponCalculation::FirstLookPlayerBodyPart;

namespace {

constexpr const char* CALCULATOR = "Fighter_calculator";
constexpr const char* HIT_BODY = "FirstLookFighterAI";
// Shots take what is named like a bone for a player.
constexpr const char* HIT_BODY_IN_USE = "CATRigPelvis";

// None without its template.
ObjectRef Take(const char* name, const ObjectRef& parent) {
  const ObjectRef object = PoolWrapper::Instance().GetObjectInstance(GroupKey::Characters, name);
  if (object) {
    if (parent) {
      // The parent comes before the switching on, so whatever wakes with the body already finds it
      // in its place.
      object->SetParent(parent);
    }
    object->SetActive(true);
  }
  return object;
}

// Accepts none, so a caller may return what was never taken. The name has to be the one used in
// Take, whatever the object is called by now.
void GiveBack(const char* name, const ObjectRef& object) {
  if (object) {
    object->SetActive(false);
    PoolWrapper::Instance().AddObjectToPool(GroupKey::Characters, object, name);
  }
}

}  // namespace

ObjectRef CharacterManager::GetLocalPlayer(const ObjectRef& parent) {
  return Take("FirstLookFighter", parent);
}

ObjectRef CharacterManager::GetLocalPlayerAI(const engine::Ref<FirstLookBattlePlayer>& player) {
  const ObjectRef body = Take(HIT_BODY, player ? ObjectRef(player->Owner()) : nullptr);
  if (body) {
    body->SetName(HIT_BODY_IN_USE);
  }
  if (body && player) {
    body->SetPose(player->Owner().Position(), player->Owner().Rotation());
    // A body from the pool may still point at the player of its last use, so each part is told its
    // player anew.
    for (const engine::Ref<FirstLookPlayerBodyPart>& part : body->GetAllInDescendants<FirstLookPlayerBodyPart>(true)) {
      part->SetPlayerRef(player);
    }
  }
  return body;
}

// Looks among the children for the name that GetLocalPlayerAI gave the body, but files it under
// the name of its template, where the next Take looks for it.
void CharacterManager::ReturnLocalPlayerAI(const FirstLookBattlePlayer& player) {
  GiveBack(HIT_BODY, player.Owner().Child(HIT_BODY_IN_USE));
}

ObjectRef CharacterManager::GetRemotePlayer(int layer, const ObjectRef& parent) {
  const ObjectRef body = Take("ThirdLookFighter", parent);
  if (body) {
    // The layer goes to the whole hierarchy, not just the root, and is set anew on each use
    // because the layer differs between callers.
    Vexil::Utils::SetLayerRecursively(body, layer);
    // It shows once a battle has somebody to tell about.
    if (const auto panel = body->Get<ThirdLookBattlePlayer>()->InfoPanel()) {
      panel->Hide();
    }
  }
  return body;
}

ObjectRef CharacterManager::GetPlayerCalculator(const ObjectRef& parent) {
  return Take(CALCULATOR, parent);
}

void CharacterManager::ReturnPlayerCalculator(const ObjectRef& calculator) {
  GiveBack(CALCULATOR, calculator);
}

ObjectRef CharacterManager::GetRemotePlayerAICalculator() {
  return Take("FighterAI_calculator", nullptr);
}
