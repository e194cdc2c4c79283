/*
 * Preloads the first-look model of a weapon, puts a copy in the pool and then answers whoever
 * waits in OnCompletePickRequest. A finished load travels from OnLoaded through OnCompleted to
 * OnCurrentRequestComplete, which ends in RunDeferredPick. One request is held at a time, and it
 * stays after it is done, so IsRequested and IsDone still answer for it.
 */
#include "battle/weapons/drops/LocalPlayerPickWeaponRequestController.h"

#include <utility>

#include "engine/core/Log.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/PoolWrapper.h"

using engine::Ref;

PickWeaponPrefabRequest::PickWeaponPrefabRequest(int dropID, std::string path)
    : _dropID(dropID), _path(std::move(path)), _load(engine::Assets::LoadAsync<engine::Object>(_path)) {
  _load->OnDone.Add(this, &PickWeaponPrefabRequest::OnLoaded);
}

void PickWeaponPrefabRequest::OnLoaded() {
  if (!Asset()) {
    ExceptionAnalytic::Instance().AddException("PickWeaponPrefabRequest asset is null " + _path);
  }
  OnCompleted();
}

bool LocalPlayerPickWeaponRequestController::IsNeedRequest(const std::string& modelName) const {
  return PoolWrapper::Instance().CountInPool(GroupKey::FirstLookWeapon, modelName) == 0;
}

void LocalPlayerPickWeaponRequestController::RequestPick(int dropID, const std::string& modelName) {
  if (_currentRequest) {
    // The old request must still be in place here, because the deferred pick is told its drop ID.
    // Replaced first, it would report the new drop instead.
    RunDeferredPick(nullptr);
  }
  _currentRequest = std::make_unique<PickWeaponPrefabRequest>(dropID, "Weapons/FirstLookPrefabs/" + modelName);
  _currentRequest->OnCompleted.Add(this, &LocalPlayerPickWeaponRequestController::OnCurrentRequestComplete);
}

void LocalPlayerPickWeaponRequestController::OnCurrentRequestComplete() {
  const Ref<engine::Object> asset = _currentRequest->Asset();
  if (asset) {
    engine::Log::Info("OnCurrentRequestComplete " + asset->Name() + " " + _currentRequest->Path());
    const Ref<engine::Object> copy = engine::Clone(asset);
    // The copy takes the asset's exact name, whatever name Clone leaves on it.
    copy->SetName(asset->Name());
    PoolWrapper::Instance().AddObjectToPool(GroupKey::FirstLookWeapon, copy);
  }
  RunDeferredPick(asset);
}

void LocalPlayerPickWeaponRequestController::RunDeferredPick(const Ref<engine::Object>& asset) {
  // The callback is emptied before it runs, so it can't run twice for one pick, and a new one set
  // from inside it is kept.
  if (const auto pick = std::exchange(OnCompletePickRequest, nullptr)) {
    pick(_currentRequest->DropID(), asset);
  }
}
