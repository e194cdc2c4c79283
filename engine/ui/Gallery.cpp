/*
 * Fills one demo screen with sample widgets. When it starts, the component writes sample values
 * into widgets it reaches through its reference fields, hooks the slider and the language list to
 * their handlers, adds twelve rows to the table and builds a sheet of icons from code. It doesn't
 * test these references, so they must be set by then. Clicks afterwards come back through the
 * handlers named in METHODS.
 */
#include "engine/core/Time.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Look.h"
#include "engine/ui/Shapes.h"
#include "engine/ui/Tween.h"
#include "engine/ui/UI.h"

namespace engine {

// A member of the list below: a form within a form.
class GalleryCard : public Component {
 public:
  void OnGreetBtnClicked() { _countLabel->SetText(std::to_string(++_count)); }

 private:
  Ref<Label> _countLabel;
  Ref<SpriteWidget> _avatarSprite;
  Ref<Button> _greetBtn;
  // Not in FIELDS, unlike the widgets; it counts from 0, so the first click shows "1".
  int _count = 0;

  COMPONENT(GalleryCard, Component)
  FIELDS(_countLabel, _avatarSprite, _greetBtn)
  METHODS(OnGreetBtnClicked)
};
REGISTER(GalleryCard)

// Every kind of widget on one screen, for those who change their looks: the scene "Gallery". The form on the left fills
// itself, the rest is made here.
class Gallery : public Component {
 public:
  void OnAddBtnClicked() { AddRow(); }
  // The button hides itself, so it takes another one to bring it back.
  void OnHideBtnClicked() { _hideBtn->Owner().SetActive(false); }
  void OnShowBtnClicked() { _hideBtn->Owner().SetActive(true); }
  // A slider value of 0.4 is shown as "40 %".
  void OnVolumeChanged() { _volumeLabel->SetText(std::to_string(std::lround(_volumeSlider->Value() * 100)) + " %"); }
  void OnLanguageChanged() { Localisation::SetLanguage(_languageList->Selected()); }

 protected:
  void OnStarted() override {
    _titleLabel->SetText("Gallery");
    _messageLabel->SetText(
        "[F2A93B]Markup[-], [s]old price[/s], Кириллица and a text that is long enough to be broken "
        "into several lines.");
    // Hooked up before the value is set: if the slider reports that change, the label already
    // shows it.
    _volumeSlider->OnChange.Add(this, &Gallery::OnVolumeChanged);
    _volumeSlider->SetValue(0.4f);
    _nameInput->SetPlaceholder("Your name...");
    for (const std::string& language : Localisation::Languages()) {
      _languageList->Add(language);
    }
    // Selected before the handler is added, so that showing the current language doesn't set it
    // again.
    _languageList->Select(Localisation::Language(), false);
    _languageList->OnChange.Add(this, &Gallery::OnLanguageChanged);
    _greetingLocLabel->SetTerm("Gallery/Greeting");
    for (int i = 0; i < 12; ++i) {
      AddRow();
    }
    _scrollView->ResetPosition();
    ShowShapes();
  }

 private:
  void AddRow() {
    const Ref<Object> content(_table->Owner());
    _table->SetPadding({0, 2});
    // Counted before the new row exists: with twelve children the next one is "Row13".
    const int number = content->ChildCount() + 1;
    const Ref<SpriteWidget> row = Look::Box(content, "Row" + std::to_string(number), {0, 0, 350, 40}, Theme::SUB_PANEL);
    row->Owner().Add<TouchArea>();
    row->Owner().Add<DragScrollItem>();
    Look::Text(Ref<Object>(row->Owner()), "Name", {-165, -20, 330, 40}, "Row " + std::to_string(number));
    // The row must have its place before the scroll bars are brought up to date with the content.
    _table->Reposition();
    _scrollView->UpdateScrollBars();
  }

  void ShowShapes() {
    const Ref<Object> sheet(Look::Box(Ref<Object>(Owner()), "Shapes", {0, 0, 380, 560}, Theme::PANEL)->Owner());
    sheet->SetLocalPosition({620, 0, 0});
    float x = -175;
    float y = 225;
    for (const IconShape& shape : DefaultShapes()) {
      const float width = shape.Width > shape.Height ? 80 : 40;
      // Narrow shapes step by 45, so eight fit into a line: the eighth starts at 140 and ends
      // exactly at 180. Of the wide ones, four fit. Ten lines stay clear of the samples at the
      // bottom; an eleventh, at -235, would run into them.
      if (x + width > 180) {
        x = -175;
        y -= 46;
      }
      Look::Icon(sheet, std::string(shape.Name), {x, y, width, 40}, std::string(shape.Name));
      x += width + 5;
    }
    const Ref<SpriteWidget> item = Look::Box(sheet, "Item", {-40, -265, 80, 40}, Theme::ACCENT);
    item->Owner().Add<TouchArea>();
    item->Owner().Add<DragItem>();
    Look::Text(Ref<Object>(item->Owner()), "Text", {-40, -20, 80, 40}, "Drag", Theme::SMALL_SIZE, WidgetPivot::Center);
    const Ref<SpriteWidget> clock = Look::Icon(sheet, "Clock", {-160, -265, 40, 40}, "Circle", Theme::ACCENT);
    clock->SetKind(PictureKind::Filled);
    clock->SetDirection(FillSweep::FullCircle);
    clock->SetFillAmount(0.7f);
    const Ref<SpriteWidget> spinner = Look::Icon(sheet, "Spinner2", {110, -265, 40, 40}, "Spinner", Theme::TEXT_DIM);
    const Ref<RotationTween> turn = spinner->Owner().Add<RotationTween>();
    // A full turn ends on the same picture as 0, so a loop from there shows no jump.
    turn->SetTo({0, 0, -360});
    turn->SetStyle(TweenStyle::Loop);
  }

  Ref<Label> _titleLabel;
  Ref<Label> _messageLabel;
  Ref<LocalisedLabel> _greetingLocLabel;
  Ref<Label> _volumeLabel;
  Ref<Slider> _volumeSlider;
  Ref<TextInput> _nameInput;
  Ref<PopupList> _languageList;
  Ref<GalleryCard> _card;
  Ref<ScrollView> _scrollView;
  Ref<TableLayout> _table;
  Ref<Button> _addBtn;
  Ref<Button> _hideBtn;
  Ref<Button> _showBtn;
  Ref<Button> _closeBtn;

  // OnVolumeChanged and OnLanguageChanged aren't listed as methods, since OnStarted adds them by
  // pointer.
  COMPONENT(Gallery, Component)
  FIELDS(_titleLabel, _messageLabel, _greetingLocLabel, _volumeLabel, _volumeSlider, _nameInput, _languageList, _card,
         _scrollView, _table, _addBtn, _hideBtn, _showBtn, _closeBtn)
  METHODS(OnAddBtnClicked, OnHideBtnClicked, OnShowBtnClicked)
};
REGISTER(Gallery)

}  // namespace engine
