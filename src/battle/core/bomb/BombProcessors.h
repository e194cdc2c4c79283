#pragma once

#include "battle/avatar/players/IControllerProcessor.h"
#include "engine/core/Event.h"

class BombViewController;

// Times the local player's plant or defusal. Its end only gives him his weapons back: the server says what became of
// the bomb.
class BaseBombProcessor : public engine::EventTarget, public IControllerProcessor {
 public:
  // From 0; it goes on beyond 1.
  engine::Event<float> OnProgressUpdate;

  void OnSetProcessor() override {}
  void OnChangeProcessor(std::function<void()> completeChangeProcessor) override;
  virtual void OnCompleteProcessor() {}
  void Launch(std::int64_t launchTime, std::int64_t processTime, std::function<void()> onComplete) override;
  void Abort() override { _onComplete = nullptr; }
  bool Process(std::int64_t timeNow) override;
  virtual void ForceHideView() { _onComplete = nullptr; }

 private:
  std::int64_t _launchTime = 0;
  std::int64_t _processTimePeriod = 30'000'000;  // ticks
  std::function<void()> _onComplete;
};

// A defusal shows nothing, and lets go of the hands at once.
class BasefirstLookDefuseProcessor : public BaseBombProcessor {};

// A plant shows the bomb in the hands.
class BaseFirstLookDeployProcessor : public BaseBombProcessor {
 public:
  explicit BaseFirstLookDeployProcessor(const engine::Ref<BombViewController>& bombView) : _view(bombView) {}

  void OnSetProcessor() override;
  void OnChangeProcessor(std::function<void()> completeChangeProcessor) override;
  void OnCompleteProcessor() override;
  void ForceHideView() override;

 private:
  engine::Ref<BombViewController> _view;
};
