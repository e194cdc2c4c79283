#pragma once

#include <memory>

#include "battle/units/boosters/BattleBooster.h"
#include "engine/core/Component.h"
#include "foundation/PoolWrapper.h"

// The boosters of one player, and the one of them that he uses.
class BoosterController : public engine::Component {
 public:
  using BoosterRef = std::shared_ptr<BattleBooster>;
  using PlayerRef = engine::Ref<Battle::IBattlePlayer>;
  using BoostersData = std::optional<engine::Dictionary<std::int32_t, engine::Table>>;

  engine::Event<const PlayerRef&, const BoosterRef&> OnBoosterHasBeenActivatedEvent;
  // The cooldown is over.
  engine::Event<const PlayerRef&, const BoosterRef&> OnBoosterHasBeenFinishedEvent;

  // For each new kit; its last booster is the current one. One that can't be read is logged and left out.
  void Init(const PlayerRef& owner, const BoostersData& boostersData);
  bool IsInited() const { return _isInited; }
  // Both may be none.
  const BoosterRef& CurrentBooster() const { return _currentBooster; }
  BoosterRef GetBoosterByID(int id) const;
  // Makes the one that the server names the current one, with a model. False when the kit has none of this id.
  bool SelectBooster(int id);

  // Gets the model of the current booster ready, hidden.
  void Spawn();
  void RestartBoosters();
  // Once a frame.
  void CustomUpdate();
  virtual bool CanLaunchBooster() const;
  void LaunchBooster();
  void LaunchBoosterAnimation(std::function<void()> onComplete = nullptr);

  // Both give the models back to their pool.
  virtual void Kill();
  void Hide() { Kill(); }
  // The player goes back to his pool.
  void Clean();
  void DrawDebugGUI() const;

 protected:
  virtual GroupKey PoolGroup() const = 0;
  // None, and logged, without a model.
  virtual engine::Ref<BaseItemViewController> LoadView(const BattleBooster& booster) = 0;
  virtual void InitBooster(BattleBooster& booster);
  // For a model without the right component.
  static void DiscardModel(const engine::Ref<engine::Object>& model, const BattleBooster& booster);

  std::vector<BoosterRef> _boosters;
  PlayerRef _player;

 private:
  void AddBooster(int key, const engine::Table& data);
  void CleanBoosters();

  BoosterRef _currentBooster;
  bool _isInited = false;

  COMPONENT(BoosterController, engine::Component)
  FIELDS()
};
