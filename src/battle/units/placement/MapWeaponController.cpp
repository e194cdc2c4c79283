/*
 * Carries one turret placement from its start to its answer. StartPlaceTurret() loads a ghost with
 * the model inside, Update() keeps it in front of the player, and EndPlaceTurret() takes the model
 * out, gives it to the pool and tells the handler. The ghost's reference doubles as the sign that
 * a placement runs.
 */
#include "battle/units/placement/MapWeaponController.h"

#include "battle/presentation/loaders/PersonModelLoader.h"
#include "battle/units/kinds/TurretGunView.h"
#include "battle/units/placement/PlacerObject.h"
#include "data/catalogue/Supplies.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"

namespace {

constexpr float GHOST_DISTANCE = 3;

std::string TurretModelName() {
  return KillStreak::GetKillstreakModelnameByType(KillStreakType::Turret);
}

}  // namespace

MapWeaponController::~MapWeaponController() {
  // The handler isn't called here, so this placement ends without an answer.
  if (_currentFirstLookPlacer) {
    engine::Destroy(_currentFirstLookPlacer->Owner());
  }
}

void MapWeaponController::StartPlaceTurret(const engine::Ref<engine::Object>& initiator,
                                           OnEndPlaceTurret onEndPlaceTurretHandler) {
  // Has to happen before the new handler is stored, or the failure of the old placement would be
  // reported to the new one.
  if (IsPlaceInProgress()) {
    EndPlaceTurret(false);
  }
  _onEndPlaceTurretHandler = std::move(onEndPlaceTurretHandler);
  const engine::Ref<PlacerObject> ghost = engine::Clone(engine::Assets::Load<PlacerObject>("Placers/TurretPlacer"));
  const engine::Ref<engine::Object> model =
      PersonModelLoader::LoadKillstreak(TurretModelName(), ghost->Owner(), GameLayers::IGNORE_PHYSICS);
  // Without a model no placement begins: the ghost goes, and the handler hears of the failure
  // before this method returns.
  if (!model) {
    engine::Destroy(ghost->Owner());
    Report(std::nullopt, std::nullopt, false);
    return;
  }
  ghost->Init(model, initiator);
  _currentFirstLookPlacer = ghost;
  // Gives the ghost its first position now instead of at the next physics step.
  Update(initiator);
}

void MapWeaponController::Update(const engine::Ref<engine::Object>& localPlayer) {
  if (_currentFirstLookPlacer) {
    _currentFirstLookPlacer->UpdateTransform(localPlayer->Position() + localPlayer->Forward() * GHOST_DISTANCE,
                                             localPlayer->Rotation());
  }
}

bool MapWeaponController::CanPlaceTurret() const {
  return _currentFirstLookPlacer && _currentFirstLookPlacer->CanPlace();
}

// The success flag is passed on as given. CanPlaceTurret() has to be asked beforehand, since it
// answers false once the ghost is gone.
engine::Ref<TurretGunView> MapWeaponController::EndPlaceTurret(bool success) {
  if (!_currentFirstLookPlacer) {
    engine::Log::Error("Placer is missing");
    Report(std::nullopt, std::nullopt, false);
    return nullptr;
  }
  engine::Log::Info(Format("End place turret {0}", _currentFirstLookPlacer->Owner().Position()));
  // The member is emptied before the ghost is destroyed, so the handler already sees no placement
  // in progress and may start another.
  const engine::Ref<engine::Object> model = std::exchange(_currentFirstLookPlacer, nullptr)->Place();
  const engine::Vec3 position = model->Position();
  const engine::Vec3 rotation = model->Angles();
  // The pose was read above, so nothing the pool does to the model can alter the report. The name
  // is the one it was loaded by.
  PoolWrapper::Instance().AddObjectToPool(GroupKey::ThirdLookKillstreak, model, TurretModelName());
  Report(position, rotation, success);
  return model->GetInDescendants<TurretGunView>(true);
}

void MapWeaponController::Report(const std::optional<engine::Vec3>& position,
                                 const std::optional<engine::Vec3>& rotation, bool success) {
  // Emptied before the call, so a handler runs once, and a new one stored during the call isn't
  // lost.
  if (const OnEndPlaceTurret handler = std::exchange(_onEndPlaceTurretHandler, nullptr)) {
    handler(position, rotation, success);
  }
}
