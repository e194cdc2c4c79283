/*
 * Measures a plant or defusal against a clock in ticks and, for a plant, shows and hides the bomb
 * in the hands as well. Launch stores the start, the period and a callback; repeated Process calls
 * then report progress, and the callback runs once the period has passed.
 */
#include "battle/core/bomb/BombProcessors.h"

#include "battle/core/bomb/BombViewController.h"

namespace {
constexpr std::int64_t TICKS_PER_MILLISECOND = 10'000;
}

void BaseBombProcessor::OnChangeProcessor(std::function<void()> completeChangeProcessor) {
  if (completeChangeProcessor) {
    completeChangeProcessor();
  }
}

void BaseBombProcessor::Launch(std::int64_t launchTime, std::int64_t processTime, std::function<void()> onComplete) {
  _launchTime = launchTime;
  // The period comes in milliseconds and is kept in ticks, the unit of timeNow: 3,000 becomes
  // 30,000,000.
  _processTimePeriod = processTime * TICKS_PER_MILLISECOND;
  _onComplete = std::move(onComplete);
}

bool BaseBombProcessor::Process(std::int64_t timeNow) {
  const std::int64_t passed = timeNow - _launchTime;
  const bool isRunning = passed < _processTimePeriod;
  if (!isRunning && _onComplete) {
    // Emptied before the call, so that later Process calls cannot repeat it.
    std::exchange(_onComplete, nullptr)();
  }
  const double period = static_cast<double>(_processTimePeriod);
  OnProgressUpdate(period > 0 ? static_cast<float>(static_cast<double>(passed) / period) : 1);
  return isRunning;
}

void BaseFirstLookDeployProcessor::OnSetProcessor() {
  _view->Show();
}

void BaseFirstLookDeployProcessor::OnChangeProcessor(std::function<void()> completeChangeProcessor) {
  _view->Hide(std::move(completeChangeProcessor));
}

void BaseFirstLookDeployProcessor::OnCompleteProcessor() {
  _view->Hide(nullptr);
}

void BaseFirstLookDeployProcessor::ForceHideView() {
  BaseBombProcessor::ForceHideView();
  _view->SetActive(false);
}
