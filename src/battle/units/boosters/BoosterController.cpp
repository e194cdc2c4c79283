/*
 * Builds a player's boosters from the kit's tables, keeps one of them current and reports its
 * launch and the end of a cooldown through events. Init has to come first and drops the previous
 * kit. A booster outlives its view: LoadView of a derived class supplies one when it is needed,
 * and CleanBoosters gives it to the pool and leaves the booster in the list.
 */
#include "battle/units/boosters/BoosterController.h"

#include <algorithm>

#include "battle/presentation/item_views/BaseItemViewController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/DebugGui.h"
#include "foundation/Lookup.h"

using engine::Log;

REGISTER(BoosterController)

void BoosterController::Init(const PlayerRef& owner, const BoostersData& boostersData) {
  // Has to run before the owner is stored, because it clears _player as well.
  Clean();
  _player = owner;
  if (boostersData) {
    for (const auto& [key, data] : *boostersData) {
      AddBooster(key, data);
    }
  }
  _isInited = true;
}

void BoosterController::AddBooster(int key, const engine::Table& data) {
  if (data.IsEmpty()) {
    Log::Error(Format("BoosterData id:{0} is null", key));
    return;
  }
  try {
    // The constructor throws before anything is added, so a bad table changes neither the list nor
    // the current booster. The callback gets a plain reference, hence the search by ID for the
    // shared one that listeners receive.
    _currentBooster = _boosters.emplace_back(std::make_shared<BattleBooster>(data, [this](BattleBooster& booster) {
      OnBoosterHasBeenFinishedEvent(_player, GetBoosterByID(booster.ID()));
    }));
  } catch (const engine::Error& error) {
    Log::Error(Format("BoosterData id:{0} can't be read: {1}", key, error.what()));
  }
}

BoosterController::BoosterRef BoosterController::GetBoosterByID(int id) const {
  return FindBy(_boosters, id, &BattleBooster::ID);
}

bool BoosterController::SelectBooster(int id) {
  const BoosterRef booster = GetBoosterByID(id);
  if (booster && booster != _currentBooster) {
    _currentBooster = booster;
    // The qualified call passes over the override: FirstLookBoosterController would restart the
    // booster there, and a mere selection would end its cooldown.
    BoosterController::InitBooster(*booster);
  }
  return booster != nullptr;
}

void BoosterController::Spawn() {
  if (_currentBooster) {
    InitBooster(*_currentBooster);
  }
}

void BoosterController::InitBooster(BattleBooster& booster) {
  if (!booster.BoosterView()) {
    booster.SetView(LoadView(booster));
  }
  // Asked again because LoadView may have returned none.
  if (booster.BoosterView()) {
    booster.BoosterView()->Hide();
  }
}

void BoosterController::DiscardModel(const engine::Ref<engine::Object>& model, const BattleBooster& booster) {
  Log::Error(Format("BOOSTER{0} VIEW IS NULL", booster.Type()));
  engine::Destroy(model);
}

void BoosterController::RestartBoosters() {
  for (const BoosterRef& booster : _boosters) {
    booster->Reload();
  }
}

void BoosterController::CustomUpdate() {
  for (const BoosterRef& booster : _boosters) {
    booster->CustomUpdate();
  }
}

bool BoosterController::CanLaunchBooster() const {
  return _currentBooster && _currentBooster->CanLaunch();
}

void BoosterController::LaunchBooster() {
  if (_currentBooster && _currentBooster->Launch()) {
    OnBoosterHasBeenActivatedEvent(_player, _currentBooster);
  }
}

// Without a booster or a view onComplete isn't called here. FirstLookBoosterController then gets
// its end from Process.
void BoosterController::LaunchBoosterAnimation(std::function<void()> onComplete) {
  if (!_currentBooster) {
    Log::Error("JXR-502 _CurrentBooster is null");
  } else if (!_currentBooster->BoosterView()) {
    Log::Error("JXR-502 _CurrentBooster.BoosterView is null");
  } else {
    _currentBooster->BoosterView()->Launch(std::move(onComplete));
  }
}

void BoosterController::Kill() {
  CleanBoosters();
}

void BoosterController::CleanBoosters() {
  for (const BoosterRef& booster : _boosters) {
    if (const engine::Ref<BaseItemViewController> view = booster->BoosterView()) {
      view->Hide();
      PoolWrapper::Instance().AddObjectToPool(PoolGroup(), view->Owner(), booster->ModelName());
      // The model now belongs to the pool. With the view forgotten, the next InitBooster loads one
      // instead of using a model that may serve another player.
      booster->SetView(nullptr);
    }
  }
}

void BoosterController::Clean() {
  // Goes before the list is cleared, since the views can be reached only through their boosters.
  CleanBoosters();
  _boosters.clear();
  _currentBooster = nullptr;
  _player = nullptr;
  _isInited = false;
}

void BoosterController::DrawDebugGUI() const {
  engine::DebugGui::Label("Booster controller info");
  if (const auto view = _currentBooster ? _currentBooster->BoosterView() : nullptr) {
    engine::DebugGui::Label(Format("Booster {0} visual state[{1}], EventSystem state[{2}]", _currentBooster->Type(),
                                   view->VisualState(), view->EventSystemState()));
  }
}
