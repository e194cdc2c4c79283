#pragma once

#include <any>
#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "ui/framework/popups/PopupType.h"

namespace engine {
class Panel;
}

namespace GameUI {

// The base of every popup. PopupManager opens it by its type and closes it; whoever opened it fills it, then waits for
// its result:
//
//   const engine::Ref<PromptPopup> popup = PopupManager::Instance()->ShowPopup<PromptPopup>(PopupType::PromptPopup);
//   popup->FillWithLocalization("Popups/titleAttention", "Popups/txtLeaveClan");
//   popup->AddDestroyEventListener(this, &ClanWindow::OnLeaveAnswered);
class PopupInfo : public engine::Component {
 public:
  static constexpr const char* DEFAULT_CLOSING_RESULT = "None";
  // Something else took the popup's place.
  static constexpr const char* INTERRUPTION_CLOSING_RESULT = "Imterruption";

  // (result, data), once, while the popup closes. Any result that the opener doesn't know is a refusal: the back key
  // and a scene change close popups too.
  engine::Event<const std::string&, const std::any&> OnPopupClosed;

  // The subscription ends with the object.
  template <class T, class C, class R>
  void AddDestroyEventListener(T* target, R (C::*method)(const std::string&, const std::any&)) {
    OnPopupClosed.Add(target, method);
  }
  // For a handler that asks by itself whether what it uses still exists.
  void AddDestroyEventListener(std::function<void(const std::string& result, const std::any& data)> handler);

  // Closes it, with the result that was set before. Harmless when it is closed already.
  void Destroy();
  void Destroy(std::string closingResult, std::any data = {});
  void SetClosingResult(std::string result) { _closingResult = std::move(result); }

  PopupType CurrentType() const { return _currentType; }
  // What it asks for while it is open: the shared background, and the blur of the scene behind.
  bool UseBackground() const { return _useBackground; }
  bool UseBlur() const { return _useBlur; }
  PopupPriority Priority() const { return _priority; }
  // It was closed; its object goes at the end of the frame.
  bool IsDestroyed() const { return _isDestroyed; }
  void Enable();
  void Disable();
  std::string ToText() const override;

  // The popup's close button, and the back key for the top popup of the lowest layer. Who overrides it lists it among
  // its METHODS.
  virtual void OnCloseBtnClicked() {}

 protected:
  // It has got the panel of its layer, and the panel is laid out: the place for anchoring to it.
  virtual void OnParentPanelSet(const engine::Ref<engine::Panel>&) {}
  // While it is closed, before the openers hear of it.
  virtual void OnPopupWasDestroyed() {}

  const engine::Ref<engine::Panel>& ParentPanel() const { return _parentPanel; }

 private:
  friend class PopupLayer;
  friend class PopupManager;

  void SetParentPanel(const engine::Ref<engine::Panel>& panel);
  engine::Routine ReportPanelLater();
  void ReportClosed(const std::any& data);

  PopupType _currentType{};
  bool _useBackground = true;
  bool _useBlur = false;
  PopupPriority _priority = PopupPriority::Low;
  bool _isDestroyed = false;
  std::string _closingResult = DEFAULT_CLOSING_RESULT;
  engine::Ref<engine::Panel> _parentPanel;
  engine::RoutineHandle _panelWait;

  COMPONENT(PopupInfo, engine::Component)
  FIELDS(_currentType, _useBackground, _useBlur)
};

}  // namespace GameUI
