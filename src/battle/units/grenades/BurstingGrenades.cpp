/*
 * Holds the two grenades that act at the moment they blow: one hits players and damageable units
 * in its radius, the other blinds players who face it with a clear line of sight. The base class
 * flies them and calls the hooks here: ViewClass to check the model, OnPrepared once it is bound,
 * ShowBlow for the effect. CalculateTargets only builds the list of targets and changes nothing.
 */
#include "battle/units/grenades/BurstingGrenades.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/unit_effects/WhizzbangManager.h"
#include "battle/units/grenades/GrenadeBattleUnitViews.h"
#include "battle/weapons/BattleGrenade.h"
#include "data/OptionsManager.h"
#include "engine/math/Scalars.h"

namespace {

// Width over height. The real screen is not asked.
constexpr float DEFAULT_SCREEN_ASPECT = 2;

// Nobody's own body hides a flash from him.
int SightMaskOf(const BattleUnitBase::PlayerRef& player) {
  // Clears the bit of the player's own layer: layer 33 clears bit 1, as % binds before the shift.
  // A player who is no ThirdLookBattlePlayer keeps the full mask.
  const auto remote = player.As<ThirdLookBattlePlayer>();
  return FlashbangGrenadeBattleUnitView::CastMask() & (remote ? ~(1 << remote->LayerID() % 32) : ~0);
}

}  // namespace

// ---- explosive

bool ExplosiveGrenadeBattleUnit::Spins(const BattleGrenade& grenade) {
  return grenade.GType() == ::GrenadeType::Explosive &&
         grenade.MovementType() == BattleGrenade::MovementTypes::PositionAndRotation;
}

const engine::ClassInfo& ExplosiveGrenadeBattleUnit::ViewClass() const {
  return Spins(*_grenade) ? ExplosiveGrenadeBattleUnitViewWithRotation::StaticClass()
                          : ExplosiveGrenadeBattleUnitView::StaticClass();
}

void ExplosiveGrenadeBattleUnit::OnPrepared() {
  View()->AddUIPointer();
}

void ExplosiveGrenadeBattleUnit::ShowBlow(const engine::Vec3& blowPos) {
  View()->RemoveUIPointer();
  // Only a tumbling model is switched off; others stay active after the blow.
  if (Spins(*_grenade)) {
    View()->Owner().SetActive(false);
  }
  BattleEffectManager::Instance().WhizzbangManager().LaunchGrenadeExplosion(blowPos, _blowNormal,
                                                                            _grenade->SystemName());
}

std::vector<BattleUnitShotTarget> ExplosiveGrenadeBattleUnit::CalculateTargets(const engine::Vec3& blowPoint) const {
  return TargetsAround(blowPoint).AddPlayers(BlowTargets::Edge::Out).AddDamageableUnits().List();
}

std::shared_ptr<BattleUnitBase> ExplosiveGrenadeBattleUnit::TurnIntoControllable(
    const BattleUnitsCreationData& creationData) {
  return ControllableFormOf(*this, creationData);
}

// ---- flashbang

float FlashbangGrenadeBattleUnit::MinDotForFullBlind() {
  // Half the vertical angle, widened by the aspect, gives half the horizontal one. With a field of
  // view of 60 degrees: tan 30 is 0.577, doubled 1.155, whose arc is about 49 degrees, so the
  // cosine is about 0.65. It is taken once, when the unit is made; a later change of the option
  // does not reach it.
  return std::cos(std::atan(DEFAULT_SCREEN_ASPECT * std::tan(OptionsManager::Fov() * engine::RADIANS / 2)));
}

const engine::ClassInfo& FlashbangGrenadeBattleUnit::ViewClass() const {
  return FlashbangGrenadeBattleUnitView::StaticClass();
}

void FlashbangGrenadeBattleUnit::OnPrepared() {
  View()->AddUIPointer();
}

void FlashbangGrenadeBattleUnit::ShowBlow(const engine::Vec3& blowPos) {
  View()->RemoveUIPointer();
  View()->Owner().SetActive(false);
  BattleEffectManager::Instance().WhizzbangManager().LaunchFlashbangExplosion(blowPos, _blowNormal);
}

std::uint8_t FlashbangGrenadeBattleUnit::BlindToHitZone(float facing) const {
  // With a limit of 0.65, a facing of 0.8 gives 32 and 0.3 gives 16. Exactly 0, a grenade square
  // to the side, does not blind.
  return facing > _minDotForFullBlind ? FULLY_BLINDED : facing > 0 ? PARTLY_BLINDED : 0;
}

std::vector<BattleUnitShotTarget> FlashbangGrenadeBattleUnit::CalculateTargets(const engine::Vec3& blowPoint) const {
  std::vector<BattleUnitShotTarget> targets;
  for (const PlayerRef& player : TargetsAround(blowPoint).PlayersInReach(BlowTargets::Edge::In)) {
    const engine::Vec3 eye = player->Owner().Position() + BlowTargets::EYE_OFFSET;
    // Both directions are normalised, so the product is the cosine that BlindToHitZone expects. It
    // is measured from the eye, not from the player's position.
    const std::uint8_t zone = BlindToHitZone(Dot(player->ViewDirection().Normalised(), (blowPoint - eye).Normalised()));
    // The sight test comes last, so it is made only for players who face the grenade.
    if (zone != 0 && FlashbangGrenadeBattleUnitView::IsInSight(eye, blowPoint, SightMaskOf(player))) {
      targets.emplace_back(player->ActorID(), ShotTargetType::PLAYER, zone);
    }
  }
  return targets;
}

std::shared_ptr<BattleUnitBase> FlashbangGrenadeBattleUnit::TurnIntoControllable(
    const BattleUnitsCreationData& creationData) {
  return ControllableFormOf(*this, creationData);
}
