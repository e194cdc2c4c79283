/*
 * Hides a sprite's fill amount or a slider's value behind one pair of calls, with the widget
 * itself holding the progress, so a change made to it elsewhere is seen here too.
 */
#pragma once

#include "engine/ui/Slider.h"

// One progress, 0 to 1, whatever widget shows it.
class BaseProgressController {
 public:
  // Lets a controller be deleted through a pointer to this base.
  virtual ~BaseProgressController() = default;
  virtual float Progress() const = 0;
  // Both controllers below pass the value on as it is, without clamping it.
  virtual void SetProgress(float progress) = 0;
};

class SpriteProgressController : public BaseProgressController {
 public:
  explicit SpriteProgressController(engine::Ref<engine::SpriteWidget> sprite) : m_sprite(std::move(sprite)) {}
  float Progress() const override { return m_sprite->FillAmount(); }
  void SetProgress(float progress) override { m_sprite->SetFillAmount(progress); }

 private:
  engine::Ref<engine::SpriteWidget> m_sprite;
};

class SliderProgressController : public BaseProgressController {
 public:
  explicit SliderProgressController(engine::Ref<engine::Slider> slider) : m_slider(std::move(slider)) {}
  float Progress() const override { return m_slider->Value(); }
  void SetProgress(float progress) override { m_slider->SetValue(progress); }

 private:
  engine::Ref<engine::Slider> m_slider;
};
