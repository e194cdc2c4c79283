#pragma once

#include <string>

#include "ui/framework/WindowType.h"
#include "ui/framework/windows/MainMenuHead.h"

namespace GameUI {

// The base of every full-screen window. It stands on the window's root object, which is active while the window is
// shown; the window manager shows and hides it.
class WindowBase : public engine::Component {
 public:
  static constexpr const char* DEFAULT_CLOSING_RESULT = "DefaultClosingResult";

  // (result, the window that takes its place or none), each time it was hidden.
  engine::Event<const std::string&, const engine::Ref<WindowBase>&> OnWindowHidden;

  WindowType Type() const { return _type; }
  // The head that this window wants. It may change its mind before it is shown.
  MainMenuHead::ViewState HeadViewState() const { return _headViewState; }
  void SetHeadViewState(MainMenuHead::ViewState state) { _headViewState = state; }
  // A term, or a finished text.
  virtual std::string WindowTitle() const;
  std::string ToText() const override;

  // Stays for later closings too.
  virtual void SetClosingResult(std::string result) { _closingResult = std::move(result); }
  const std::string& ClosingResult() const { return _closingResult; }

  // It is shown, and the screen is about to be uncovered.
  virtual void OnShowFadingIsDone() {}

  // ---- for the window manager. False when it is in that state already.
  bool Show();
  bool Hide(const engine::Ref<WindowBase>& newWindow);
  // A copy below the parent.
  engine::Ref<WindowBase> Instantiate(const engine::Ref<engine::Object>& parent);

 private:
  WindowType _type = WindowType::None;
  MainMenuHead::ViewState _headViewState = MainMenuHead::ViewState::None;
  std::string _closingResult = DEFAULT_CLOSING_RESULT;

  COMPONENT(WindowBase, engine::Component)
  FIELDS(_type, _headViewState)
};

}  // namespace GameUI
