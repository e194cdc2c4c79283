/*
 * Sets up one sample of each shared widget when the scene starts, then lets the buttons send
 * messages, move the progress and play the fade. The level selector drives the notification count
 * through an event, and a made-up offer gives the timer something to count. All chat lines, those
 * of the start and those of the buttons, go through AddMessage.
 */
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "foundation/SoundManager.h"
#include "profile/DurationManager.h"
#include "ui/framework/widgets/BaseScrollPanelWithAutoScroll.h"
#include "ui/framework/widgets/CenteredUIGrid.h"
#include "ui/framework/widgets/FloatingProgress.h"
#include "ui/framework/widgets/GUIHelper.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/framework/widgets/TimerPanel.h"
#include "ui/framework/widgets/UIAlphaScaleTweener.h"
#include "ui/framework/widgets/UIToggle.h"
#include "ui/framework/widgets/ValueSelectorWithButtons.h"

namespace GameUI {

// The widgets that all screens share, for those who change their looks: the scene "Widgets".
class WidgetsGallery : public engine::Component {
 public:
  void OnOwnMessageBtnClicked() { AddMessage("You", "Another message of my own.", true); }
  void OnFriendMessageBtnClicked() { AddMessage("Maverick", "A friend has something to say, too.", false); }
  // Jumps between two values on either side of the middle: from the 0.8 of the start, the first
  // press goes to 0.2 and the next one back.
  void OnFillBtnClicked() { _progress->SetFloatingProgressValue(_progress->ProgressValue() > 0.5f ? 0.2f : 0.8f); }
  // Plays forward unless the group can play in reverse.
  void OnFadeBtnClicked() { _fading->Play(!_fading->CanPlayReverse(), false); }

 protected:
  void OnStarted() override {
    SoundManager::Instance().Init();
    (*_modes)[0]->Owner().Child("Caption")->Get<engine::Label>()->SetText("All");
    (*_modes)[1]->Owner().Child("Caption")->Get<engine::Label>()->SetText("Team");
    (*_modes)[2]->Owner().Child("Caption")->Get<engine::Label>()->SetText("Squad");
    // Indices count from 0, so this is "Team".
    _modes->EnableByIndex(1);
    // Subscribed before Init, so that a change reported during Init would reach the count as well.
    _level->OnValueChangedEvent.Add(this, "news", [this](int level) { _news->SetCount(level); });
    _level->Init(7, 0, 12, 1, [](int level) { return "Level " + std::to_string(level); });

    struct Offer : IItemWithDuration {
      // One constant will do, because this scene adds a single offer.
      int HashForDurationManager() const override { return 0; }
    };
    const auto offer = std::make_shared<Offer>();
    // The duration is set before the manager and the timer get the offer, so neither meets it
    // without one.
    offer->SetDuration(::Duration(100));
    DurationManager::Instance().Init();
    DurationManager::Instance().Add(offer);
    _timer->Init(offer);
    _timer->UpdateTimer();

    _progress->SetFloatingProgressValue(0.8f);
    _grid->Reposition();
    AddMessage("Maverick", "New messages stay in view, as long as the last one is seen.", false);
    AddMessage("Hawk", "Scroll up, and only your own bring you back here.", false);
    // Ten more messages, by turns from the friend and from the player, make twelve with the two
    // above; the last is the player's own.
    for (int i = 0; i < 5; ++i) {
      OnFriendMessageBtnClicked();
      OnOwnMessageBtnClicked();
    }
  }

 private:
  void AddMessage(const std::string& player, const std::string& text, bool isOwn) {
    engine::Ref<engine::Object> added;
    // The callback stores the new line's object in a local variable, so it has to run before this
    // call returns: the scrolling below needs that object.
    GUIHelper::FillComplicatedGUIList<engine::Label>(
        _chat->Table()->Owner(), 1, false, [&](int, const engine::Ref<engine::Label>& line) {
          // "You" and "Hi" become "[D48224]You:[-] Hi": the mark encloses the name and the colon
          // but not the message.
          line->SetText((isOwn ? "[D48224]" : "[8FA3BA]") + player + ":[-] " + text);
          added = line->Owner();
        });
    // The new line needs its place in the list before the panel can scroll to it.
    _chat->Reposition(false);
    _chat->ScrollItemToBottom(added, isOwn, true, false);
  }

  engine::Ref<Additional::ComplexUIToggle> _modes;
  engine::Ref<Additional::ValueSelectorWithButtons> _level;
  engine::Ref<SmallNotificationView> _news;
  engine::Ref<Additional::TimerPanel> _timer;
  engine::Ref<FloatingProgress> _progress;
  engine::Ref<UIAlphaScaleTweenersGroup> _fading;
  engine::Ref<CenteredUIGrid> _grid;
  engine::Ref<BaseScrollPanelWithAutoScroll> _chat;

  COMPONENT(WidgetsGallery, engine::Component)
  FIELDS(_modes, _level, _news, _timer, _progress, _fading, _grid, _chat)
  METHODS(OnOwnMessageBtnClicked, OnFriendMessageBtnClicked, OnFillBtnClicked, OnFadeBtnClicked)
};
REGISTER(WidgetsGallery)

}  // namespace GameUI
