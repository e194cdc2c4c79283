#include "engine/core/Frame.h"
#include "engine/input/TouchKeyboard.h"
#include "engine/ui/EventCamera.h"
#include "engine/ui/Look.h"
#include "engine/ui/TouchArea.h"
#include "engine/ui/UI.h"
#include "engine/ui/UIRoot.h"

namespace engine {

// A phone's keyboard shows what is typed and covers the screen meanwhile. Elsewhere this does: return and the tick take
// the text, escape and the cross don't.
class KeyboardScreen : public Component {
 public:
  // Shown as long as a keyboard is open, over everything that takes touches.
  static void Follow();
  void OnTickClicked() { _keyboard->Submit(); }
  void OnCrossClicked() { _keyboard->Cancel(); }

 protected:
  void OnDisabled() override;

 private:
  void Build();

  std::shared_ptr<TouchKeyboard> _keyboard;
  Ref<TextInput> _input;

  COMPONENT(KeyboardScreen, Component)
  FIELDS()
  METHODS(OnTickClicked, OnCrossClicked)
};
REGISTER(KeyboardScreen)

namespace {

Ref<KeyboardScreen> shown;
const FrameHook HOOK(Frame::Stage::Layout, KeyboardScreen::Follow);

}  // namespace

void KeyboardScreen::Follow() {
  const std::shared_ptr<TouchKeyboard> keyboard = TouchKeyboard::Current();
  if (shown && shown->_keyboard != keyboard) {
    Destroy(Ref<Object>(shown->Owner()));
    shown = nullptr;
  }
  if (keyboard == nullptr) {
    return;
  }
  if (!shown) {
    const Ref<EventCamera> camera = EventCamera::Topmost();
    const Ref<UIRoot> root = camera ? camera->GetInParents<UIRoot>() : nullptr;
    if (!root) {
      return;  // there is no screen
    }
    const Ref<Object> object = UI::AddChild(Ref<Object>(root->Owner()));
    object->SetName("Keyboard");
    object->SetLayer(camera->Owner().Layer());
    shown = object->Add<KeyboardScreen>();
    shown->_keyboard = keyboard;
    shown->Build();
  }
  shown->_input->Focus();  // the keyboard gets what is typed, wherever he has clicked
  shown->_input->SetValue(keyboard->Text(), false);
}

void KeyboardScreen::Build() {
  constexpr int ON_TOP = 1 << 20;
  constexpr float WIDTH = 720;
  constexpr float HEIGHT = 3 * Theme::ROW_HEIGHT;
  constexpr float SIDE = Theme::BUTTON_HEIGHT;
  const Ref<Object> object(Owner());
  object->Add<Panel>()->SetSortingLayer(ON_TOP);
  const Ref<SpriteWidget> shade = Look::Box(object, "Shade", {}, Theme::BACKGROUND.WithAlpha(0.92f));
  shade->SetSpriteName("Box");
  shade->AnchorTo(object);
  shade->Owner().Add<TouchArea>();
  Look::Text(object, "Placeholder", {-WIDTH / 2, HEIGHT / 2 + Theme::GAP, WIDTH, Theme::ROW_HEIGHT},
             _keyboard->Placeholder(), Theme::TEXT_SIZE, WidgetPivot::Left, Theme::TEXT_DIM);
  _input = Look::Input(object, "Text", {-WIDTH / 2, -HEIGHT / 2, WIDTH, HEIGHT});
  _input->Label()->SetMaxLines(0);
  _input->SetKind(_keyboard->Secure() ? InputKind::Password : InputKind::Text);
  _input->Focus();
  const auto add = [&](const char* icon, float x, bool main) {
    const Ref<Button> button =
        Look::PushButton(object, icon, {x, -HEIGHT / 2 - SIDE - Theme::GAP, 2 * SIDE, SIDE}, {}, main);
    Look::Icon(Ref<Object>(button->Owner()), "Icon", {-SIDE / 4, -SIDE / 4, SIDE / 2, SIDE / 2}, icon,
               main ? Theme::FIELD : Theme::TEXT);
    return button;
  };
  add("Cross", WIDTH / 2 - 4 * SIDE - Theme::GAP, false)->OnClick.Add(this, &KeyboardScreen::OnCrossClicked);
  add("Tick", WIDTH / 2 - 2 * SIDE, true)->OnClick.Add(this, &KeyboardScreen::OnTickClicked);
}

void KeyboardScreen::OnDisabled() {
  // Nobody could see any more what is typed, as after a change of the scene.
  if (_keyboard != nullptr) {
    _keyboard->Cancel();
  }
  Component::OnDisabled();
}

}  // namespace engine
