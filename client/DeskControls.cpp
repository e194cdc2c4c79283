#include "client/DeskControls.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/HUDView.h"
#include "battle/hud/chat/HUDChatWindows.h"
#include "battle/hud/controls/HUDWeaponPanel.h"
#include "battle/hud/input/TRInput.h"
#include "battle/hud/panels/HUDLeftTopPanel.h"
#include "battle/hud/popups/GameMenuPopup.h"
#include "battle/hud/popups/RespawnPopup.h"
#include "battle/hud/popups/TabScorePopup.h"
#include "battle/hud/scores/BaseHUDScores.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/OptionsManager.h"
#include "engine/assets/Assets.h"
#include "engine/core/App.h"
#include "engine/core/Frame.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Touch.h"
#include "engine/ui/TouchArea.h"
#include "ui/framework/popups/PopupManager.h"

namespace client {

namespace {

using engine::Input;
using engine::Key;
using engine::KeyOf;
using engine::Object;
using engine::Ref;
using engine::Touches;
using GameUI::Battle::BattleUIManager;
using GameUI::Battle::HUDManager;

constexpr const char* HELP = R"(The keys of a battle:

  mouse               look                     W A S D, arrows     move; with Shift slowly
  left button         fire                     Space               jump
  right button        aim                      Ctrl, C             crouch
  R                   reload                   V                   stab who is close
  1 2 3               main gun, sidearm, knife Q                   the other gun
  wheel               main gun, sidearm        Space, when dead    back into the battle
  4 5                 killstreaks              G, H                first and second grenade
  X, 8                heal                     B                   drop the bomb
  F                   pick up, place a turret; held: plant, defuse
  Tab, held           score table              Enter, Z            chat, ready-made phrases
  M                   menu                     Alt, held           frees the pointer
  F11                 full screen, also in the menu

)";

// No device has fingers with such numbers.
constexpr int FIRST_FINGER = 1000;

struct Binding {
  Key Pressed;
  const char* Control;  // below the HUD or the panel beside it
  bool IsHeld = false;  // else a tap, at once
};

std::vector<Binding> Bindings() {
  return {{TRInput::Fire1, "BottomRight/Fire", true},
          {TRInput::Zoom, "BottomRight/Aim", true},
          {TRInput::Jump, "BottomRight/Jump", true},
          {TRInput::Crouch, "BottomRight/Crouch"},
          {KeyOf('c'), "BottomRight/Crouch"},
          {TRInput::Reload, "BottomRight/Reload"},
          {KeyOf('v'), "BottomRight/KnifeAttack"},
          {TRInput::CallTechnic, "BottomRight/Plant", true},
          {TRInput::CallTechnic, "BottomRight/PlaceTurret"},
          {TRInput::Fire1, "BottomRight/PlaceTurret"},
          {TRInput::CallTechnic, "BottomRight/PickUp"},
          {KeyOf('b'), "BottomRight/DropBomb"},
          {KeyOf('m'), "Menu"},
          {KeyOf('z'), "OpenPhrases"}};
}

// What needs free hands. The HUD's buttons only go round the weapons: the keys of a slot ask for it themselves.
struct HandBinding {
  Key Pressed;
  const char* Control;
  int Slot = 0;
};

std::vector<HandBinding> HandBindings() {
  return {{TRInput::QuickChange, "TopRight/Weapon"},
          {TRInput::Weapon1, "TopRight/Weapon", 1},
          {TRInput::Weapon2, "TopRight/Weapon", 2},
          {TRInput::Weapon3, "TopRight/Knife", 3},
          {KeyOf('g'), "BottomRight/ExplosiveGrenade"},
          {KeyOf('h'), "BottomRight/TacticalGrenade"},
          {KeyOf('x'), "BottomRight/Booster"},
          {TRInput::Enhancer1, "BottomRight/Booster"},
          {TRInput::Weapon4, "TopRight/Killstreaks/Slots/Killstreak1"},
          {TRInput::Weapon5, "TopRight/Killstreaks/Slots/Killstreak2"}};
}

// Where a finger reaches what takes touches on or below the object; none when it doesn't.
std::optional<engine::Vec2> PixelOf(const Ref<Object>& control) {
  const Ref<engine::TouchArea> area = control ? control->GetInDescendants<engine::TouchArea>() : nullptr;
  if (!area) {
    return std::nullopt;
  }
  const engine::Vec2 pixel = BattleUIManager::Instance()->CurrentUICamera()->WorldToScreen(area->WorldBounds().Centre);
  return Touches::ObjectAt(pixel).Get() == &area->Owner() ? std::optional(pixel) : std::nullopt;
}

// A key means its own control, also right after another press.
void Tap(const Ref<Object>& control) {
  Touches::HearSecondTap();
  if (const std::optional<engine::Vec2> pixel = PixelOf(control)) {
    Touches::Down(FIRST_FINGER, *pixel);
    Touches::Up(FIRST_FINGER, *pixel);
  }
}

class Desk {
 public:
  void Step();

 private:
  static bool HasControl(const HUDManager& hud);
  static Ref<Object> Find(const HUDManager& hud, const char* control);
  void LiftFingers();
  void PressControls(const HUDManager& hud);
  void PullTrigger(const HUDManager& hud);
  void UseHands(const HUDManager& hud);
  void ShowKeys(const HUDManager& hud);
  static void PressScreenBetweenLives();
  static void ShowScoreTable(const HUDManager& hud);
  void Chat(const HUDManager& hud);

  std::vector<Key> _held;
  std::optional<HandBinding> _next;  // waits for free hands
  float _nextUntil = 0;              // game time
  Key _last{};
  float _lastUntil = 0;
  Ref<Object> _labelled;
  bool _walksWithKeys = false;
  bool _pullsTrigger = false;
  bool _hasWritten = false;
  bool _wasInBattle = false;
};

void Desk::Step() {
  const Ref<BattleUIManager> ui = BattleUIManager::Instance();
  const bool isInBattle = ui && ui->IsReady() && ui->HUD()->View();
  LiftFingers();
  if (isInBattle) {
    const std::shared_ptr<HUDManager> hud = ui->HUD();
    const auto openMenu = GameUI::PopupManager::Instance()
                              ->GetCurrentPopup(GameUI::PopupPriority::Low)
                              .As<GameUI::Popups::GameMenuPopup>();
    Chat(*hud);
    PressControls(*hud);
    PullTrigger(*hud);
    UseHands(*hud);
    ShowKeys(*hud);
    PressScreenBetweenLives();
    ShowScoreTable(*hud);
    if (openMenu && Input::KeyDown(KeyOf('m'))) {  // the key that opened it closes it, too
      Tap(openMenu->Owner().Child("Frame/Body/Resume"));
    }
    engine::App::SetCursorLocked(HasControl(*hud) && !Input::KeyHeld(Key::LeftAlt));
  } else if (_wasInBattle) {
    engine::App::SetCursorLocked(false);
  }
  _wasInBattle = isInBattle;
}

bool Desk::HasControl(const HUDManager& hud) {
  return hud.HudGO()->ActiveInHierarchy() && !hud.LocalPlayer()->IsDead() &&
         !BattleUIManager::Instance()->IsControlBlocked() &&
         !hud.LeftTopPanel()->ChatSamplesPanel()->ActiveAndEnabled();
}

Ref<Object> Desk::Find(const HUDManager& hud, const char* control) {
  const Ref<Object> found = hud.HudGO()->Child(control);
  return found ? found : hud.LeftTopPanel()->Owner().Child(control);
}

void Desk::LiftFingers() {
  for (const Key key : std::vector(_held)) {
    if (!Input::KeyHeld(key)) {
      std::erase(_held, key);
      Touches::Cancel(FIRST_FINGER + static_cast<int>(key));
    }
  }
}

// Of the controls of one key the first that can be reached counts. A free pointer is a finger by itself.
void Desk::PressControls(const HUDManager& hud) {
  for (const Binding& binding : Bindings()) {
    const bool isOfMouse = binding.Pressed >= Key::Mouse0;
    if (!Input::KeyDown(binding.Pressed) || (isOfMouse && !engine::App::CursorLocked()) ||
        std::ranges::count(_held, binding.Pressed) > 0) {
      continue;
    }
    const Ref<Object> control = Find(hud, binding.Control);
    if (const std::optional<engine::Vec2> pixel = PixelOf(control)) {
      _held.push_back(binding.Pressed);
      if (binding.IsHeld) {
        Touches::Down(FIRST_FINGER + static_cast<int>(binding.Pressed), *pixel);
      } else {
        Tap(control);
      }
    }
  }
}

// After a switch or a rising sight, no rocket and no shot through a scope goes off without a new press.
bool FiresOn(const HUDManager& hud) {
  const auto& weapon = hud.LocalPlayer()->WeaponController()->CurrentWeapon();
  return weapon && weapon->Type() != WeaponType::ROCKET_LAUNCHER && weapon->Type() != WeaponType::SNIPER_RIFLE;
}

// While the weapon also fires by itself, its buttons are hidden, but their place isn't.
void Desk::PullTrigger(const HUDManager& hud) {
  const Ref<Object> place = Find(hud, "BottomRight/Fire");
  const Ref<engine::TouchArea> button = place->GetInDescendants<engine::TouchArea>();
  const bool isHidden = place->ActiveInHierarchy() && !button;
  const bool wasPulled = _pullsTrigger;
  _pullsTrigger = Input::KeyHeld(TRInput::Fire1) && isHidden && HasControl(hud) &&
                  (wasPulled || (Input::KeyDown(TRInput::Fire1) && engine::App::CursorLocked()));
  ShotController& shots = *hud.LocalPlayer()->ShotController();
  if (_pullsTrigger != wasPulled) {
    shots.SetIsShooting(_pullsTrigger);
  }

  // A switch of weapons and a rising sight let go of the trigger: who still holds the mouse pulls it again. It rests
  // while a key waits for free hands, since a knife that stabs on would never free them.
  const bool holdsButton =
      button && Touches::PressedBy(FIRST_FINGER + static_cast<int>(TRInput::Fire1)).Get() == &button->Owner();
  if ((_pullsTrigger || holdsButton) && FiresOn(hud)) {
    shots.SetIsShooting(!_next);
  }
}

// Hands that still draw, throw or heal do the next thing after that, but none that was asked for long ago, and not the
// same once more for who presses twice. The wheel knows the two guns, so that a quick turn by several notches ends at
// the right one.
void Desk::UseHands(const HUDManager& hud) {
  constexpr float PATIENCE = 2;
  const float now = engine::Time::Now();
  const float wheel = engine::App::CursorLocked() ? Input::Axis("Mouse ScrollWheel") : 0;
  const int turnedTo = wheel > 0 ? 1 : wheel < 0 ? 2 : -1;
  for (const HandBinding& binding : HandBindings()) {
    if (Input::KeyDown(binding.Pressed) || binding.Slot == turnedTo) {
      _next = binding;
      _nextUntil = now + PATIENCE;
    }
  }
  if (!HasControl(hud) || now > _nextUntil) {
    _next.reset();
  }
  if (!_next) {
    return;
  }
  if (!hud.LocalPlayer()->ShotController()->AreHandsFree()) {
    if (_next->Pressed == _last && now < _lastUntil) {
      _next.reset();
    }
    return;
  }
  const HandBinding binding = *std::exchange(_next, std::nullopt);
  const auto& held = hud.LocalPlayer()->WeaponController()->CurrentWeapon();
  if (held && held->SlotIndex() == binding.Slot - 1) {
    return;  // to draw it again would take the sight down and break off its reload
  }
  _last = binding.Pressed;
  _lastUntil = now + PATIENCE;
  const Ref<Object> control = Find(hud, binding.Control);
  if (binding.Slot == 0) {
    Tap(control);
  } else if (PixelOf(control)) {
    hud.WeaponPanel()->ChangeWeapon(binding.Slot);
  }
}

// None for the mouse, and for Ctrl, which has a letter beside it.
std::string CaptionOf(Key key) {
  const int code = static_cast<int>(key);
  return key == Key::Return  ? "\u23ce"
         : key == Key::Space ? "\u2423"
         : code < 128        ? std::string(1, static_cast<char>(std::toupper(code)))
                             : std::string();
}

// Who walks with keys sees on each control which one presses it.
void Desk::ShowKeys(const HUDManager& hud) {
  _walksWithKeys |= Input::Axis("Horizontal") != 0 || Input::Axis("Vertical") != 0;
  if (!_walksWithKeys || _labelled == hud.HudGO()) {
    return;
  }
  _labelled = hud.HudGO();
  const Ref<Object> cap = engine::Assets::Load<Object>("Gui/Battle/KeyCap");
  std::vector<Binding> bindings = Bindings();
  for (const HandBinding& binding : HandBindings()) {
    bindings.push_back({binding.Pressed, binding.Control});
  }
  bindings.push_back({TRInput::EnterChat, "OpenChat"});
  for (const Binding& binding : bindings) {
    const std::string caption = CaptionOf(binding.Pressed);
    const Ref<Object> control = Find(hud, binding.Control);
    if (caption.empty() || !control) {
      continue;
    }
    for (const Ref<engine::TouchArea>& button : control->GetAllInDescendants<engine::TouchArea>(true)) {
      if (button->Owner().Child("KeyCap(Clone)")) {
        continue;
      }
      const engine::Vec2 corner = button->Get<engine::Widget>()->LocalSize() * 0.5f - engine::Vec2(12, 12);
      const Ref<Object> copy = engine::Clone(cap, Ref<Object>(button->Owner()));
      copy->SetLocalPosition({-corner.x, corner.y, 0});
      copy->GetInDescendants<engine::Label>(true)->SetText(caption);
    }
  }
}

void Desk::PressScreenBetweenLives() {
  const Ref<GameUI::PopupInfo> popup = GameUI::PopupManager::Instance()->GetCurrentPopup(GameUI::PopupPriority::Low);
  if (!popup.As<GameUI::Popups::SpectatorPopup>()) {
    return;
  }
  if (Input::KeyDown(TRInput::Jump)) {
    Tap(popup->Owner().Child("Fight"));
  }
  if (Input::KeyDown(KeyOf('m'))) {
    Tap(popup->Owner().Child("Menu"));
  }
}

// Who waits for his next life has the score on his own screen.
void Desk::ShowScoreTable(const HUDManager& hud) {
  if (Input::KeyDown(Key::Tab)) {
    const Ref<GameUI::PopupInfo> popup = GameUI::PopupManager::Instance()->GetCurrentPopup(GameUI::PopupPriority::Low);
    const Ref<GameUI::Battle::HUD::BaseHUDScores> scores =
        popup ? popup->GetInDescendants<GameUI::Battle::HUD::BaseHUDScores>() : hud.View()->Scores();
    Tap(scores ? Ref<Object>(scores->Owner()) : nullptr);
  }
  // Escape as it goes up: as it goes down it would ask whether to leave the battle.
  if (Input::KeyUp(Key::Tab) || Input::KeyUp(Key::Escape)) {
    const auto top = GameUI::PopupManager::Instance()->GetCurrentPopup(GameUI::PopupPriority::Normal);
    if (top.As<GameUI::Popups::TabScorePopup>()) {
      top->OnCloseBtnClicked();
    }
  }
}

// While the chat is open, its line gets all that is typed, wherever he clicks. It takes and leaves the keyboard a frame
// late: it must not get the key that opens it, and must get the one that ends it.
void Desk::Chat(const HUDManager& hud) {
  const Ref<GameUI::Battle::HUD::HUDChatPanel> chat = hud.LeftTopPanel()->ChatPanel();
  const Ref<engine::TextInput> line = chat->GetInDescendants<engine::TextInput>(true);
  if (std::exchange(_hasWritten, false)) {
    chat->ResetView();
  } else if (line->HasFocus()) {
    _hasWritten = Input::TypedText().find_first_of("\n\x1b") != std::string::npos;
  } else if (line->ActiveAndEnabled() && !engine::TextInput::Focused()) {
    line->Focus();
  } else if (Input::KeyDown(TRInput::EnterChat)) {
    Tap(Find(hud, "OpenChat"));
  }
}

const engine::FrameHook STEP(engine::Frame::Stage::Touch, [] {
  static Desk desk;
  desk.Step();
});

}  // namespace

void DeskControls::SetDefaultOptions() {
  OptionsManager::SetDefaultControls(false, ZoomMode::Hold);
}

std::string DeskControls::Help() {
  return HELP;
}

}  // namespace client
