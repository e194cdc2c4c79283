/*
 * Fills a screen with sample controls when it starts: a slider, a list of languages, a grid of
 * rows and an icon for each default shape. After that, the public methods change the rows, the
 * volume label and the language.
 */
#include "engine/localisation/Localisation.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/PopupList.h"
#include "engine/ui/Shapes.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UI.h"

namespace engine {

// The parts and the shapes on one screen, for those who change their looks: the scene "Gallery".
class Gallery : public Component {
 public:
  void AddRow() {
    const Ref<Object> row = UI::AddChild(_rows->Owner(), _row);
    // The row is already in the grid when it gets its name, and its label shows the same name.
    row->SetName("Row" + std::to_string(_rows->Children().size()));
    row->GetInDescendants<Label>()->SetText(row->Name());
    _rows->Reposition();
  }
  // Rounded to a whole percentage: 0.4 shows as 40.
  void OnVolumeChanged() { _volumeLabel->SetText(std::to_string(std::lround(_volumeSlider->Value() * 100))); }
  void OnLanguageChanged() { Localisation::SetLanguage(_languages->Selected()); }

 protected:
  void OnStarted() override {
    _volumeSlider->SetValue(0.4f);
    for (const std::string& language : Localisation::Languages()) {
      _languages->Add(language);
    }
    // The languages are added first, so that the current one is there to be selected.
    _languages->Select(Localisation::Language(), false);
    for (int i = 0; i < 12; ++i) {
      AddRow();
    }
    for (const IconShape& shape : DefaultShapes()) {
      const Ref<SpriteWidget> icon = UI::AddWidget<SpriteWidget>(_shapes->Owner(), std::string(shape.Name));
      icon->SetSpriteName(icon->Name());
      // All icons are 44 wide and keep their shape's proportions: one of 20 by 10 becomes 44 by
      // 22.
      icon->SetSize(44, 44 * shape.Height / shape.Width);
    }
    _shapes->Reposition();
  }

 private:
  Ref<Label> _volumeLabel;
  Ref<Slider> _volumeSlider;
  Ref<PopupList> _languages;
  Ref<Grid> _rows;
  Ref<Object> _row;
  Ref<Grid> _shapes;

  COMPONENT(Gallery, Component)
  FIELDS(_volumeLabel, _volumeSlider, _languages, _rows, _row, _shapes)
  METHODS(AddRow, OnVolumeChanged, OnLanguageChanged)
};
REGISTER(Gallery)

}  // namespace engine
