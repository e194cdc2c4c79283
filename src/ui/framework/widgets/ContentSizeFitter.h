#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "engine/math/Box.h"

namespace engine {
class Widget;
}

// Makes a widget as high as the content below this object. The game itself doesn't use it: engine::Stack does the job.
class ContentSizeFitter : public engine::Component {
 public:
  void Fit();
  void Fit(const engine::Ref<engine::Widget>& widget);
  // After this frame was drawn.
  void FitOnFrameEnd(std::function<void()> callback = nullptr);
  // How much the content grew until the last fit.
  engine::Vec2 difference() const;

 protected:
  void OnCreated() override;

 private:
  bool HasWidget() const;
  engine::Routine WaitAndFit(std::function<void()> callback);
  // For call lists, which know neither overloads nor callbacks.
  void FitNow() { Fit(); }
  void FitLater() { FitOnFrameEnd(); }

  engine::Ref<engine::Widget> widgetToFit;
  int offset = 0;  // added to the height
  engine::Box origin;
  engine::Box current;

  COMPONENT(ContentSizeFitter, engine::Component)
  FIELDS(widgetToFit, offset)
  METHODS(FIELD_AS(FitNow, "Fit"), FIELD_AS(FitLater, "FitOnFrameEnd"))
};
