#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets/Assets.h"
#include "engine/core/Object.h"

// The load of the first-look model of one drop.
class PickWeaponPrefabRequest : public engine::EventTarget {
 public:
  PickWeaponPrefabRequest(int dropID, std::string path);

  // Also when there is no such model.
  engine::Event<> OnCompleted;

  int DropID() const { return _dropID; }
  const std::string& Path() const { return _path; }
  bool IsDone() const { return _load->Done(); }
  engine::Ref<engine::Object> Asset() const { return _load->Asset(); }

 private:
  void OnLoaded();

  int _dropID;
  std::string _path;
  std::shared_ptr<engine::AssetRequest<engine::Object>> _load;
};

// Loads the model of a weapon while the request to pick it travels, so that it is in the pool when the answer comes.
class LocalPlayerPickWeaponRequestController : public engine::EventTarget {
 public:
  // For an answer that came before its model: called once, with the drop and the model. It is also called, without a
  // model, when the load fails or a newer request replaces it: the server has given the weapon.
  std::function<void(int, const engine::Ref<engine::Object>&)> OnCompletePickRequest;

  bool IsNeedRequest(const std::string& modelName) const;
  void RequestPick(int dropID, const std::string& modelName);
  bool IsRequested(int dropID) const { return _currentRequest && _currentRequest->DropID() == dropID; }
  bool IsDone() const { return _currentRequest && _currentRequest->IsDone(); }

 private:
  void OnCurrentRequestComplete();
  void RunDeferredPick(const engine::Ref<engine::Object>& asset);

  std::unique_ptr<PickWeaponPrefabRequest> _currentRequest;
};
