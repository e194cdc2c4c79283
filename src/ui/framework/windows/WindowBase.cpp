/*
 * Switches a window's root object on and off and reports each hiding to the listeners. The active
 * flag of that object is the only record of being shown, so Show and Hide test it first and change
 * nothing when the window is already in the wanted state.
 */
#include "ui/framework/windows/WindowBase.h"

#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"

namespace GameUI {

REGISTER(WindowBase)

std::string WindowBase::WindowTitle() const {
  return engine::Localisation::Translate(Format("GuiWindows/txtWindowName_{0}", _type));
}

std::string WindowBase::ToText() const {
  return Format("[WindowBase] Type={0}", _type);
}

bool WindowBase::Show() {
  if (Owner().ActiveSelf()) {
    engine::Log::Error(Format("Window {0} already have been enabled", _type));
    return false;
  }
  Owner().SetActive(true);
  return true;
}

bool WindowBase::Hide(const engine::Ref<WindowBase>& newWindow) {
  if (!Owner().ActiveSelf()) {
    return false;
  }
  Owner().SetActive(false);
  // Raised after the object is switched off, so listeners find the window already hidden.
  OnWindowHidden(_closingResult, newWindow);
  return true;
}

engine::Ref<WindowBase> WindowBase::Instantiate(const engine::Ref<engine::Object>& parent) {
  return engine::Clone(engine::Ref<WindowBase>(this), parent);
}

}  // namespace GameUI
