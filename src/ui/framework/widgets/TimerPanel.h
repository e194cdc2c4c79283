#pragma once

#include <functional>
#include <memory>

#include "engine/core/Component.h"

class IItemWithDuration;
namespace engine {
class LocalisedLabel;
class LocalisedParams;
}  // namespace engine

namespace GameUI::Additional {

// Shows how long an item still lasts, and says when it is over.
class TimerPanel : public engine::Component {
 public:
  using Item = std::shared_ptr<IItemWithDuration>;

  void InitCallbacks(std::function<void()> onEndHandler) { _onEndHandler = std::move(onEndHandler); }
  // Also called with its own item whenever the panel is enabled.
  virtual void Init(const Item& item) { _item = item; }
  virtual void UpdateTimer();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  virtual void DurationManager_OnTick(const Item& sender);
  virtual void DurationManager_OnEnd(const Item& sender);

  const Item& TimedItem() const { return _item; }
  const engine::Ref<engine::LocalisedParams>& TimerParams() const { return _timerParams; }

 private:
  bool IsMine(const Item& sender) const;

  engine::Ref<engine::LocalisedLabel> _timerLocLabel;
  engine::Ref<engine::LocalisedParams> _timerParams;
  Item _item;
  std::function<void()> _onEndHandler;

  COMPONENT(TimerPanel, engine::Component)
  FIELDS(_timerLocLabel, _timerParams)
};

// The turning hand of a clock.
class TimerClockView : public engine::Component {
 public:
  void SetState(bool active);

 protected:
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _arrowTr;
  float _rotSpeed = 1;  // degrees for each second

  COMPONENT(TimerClockView, engine::Component)
  FIELDS(_arrowTr, _rotSpeed)
};

}  // namespace GameUI::Additional
