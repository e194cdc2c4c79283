#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"

namespace GameUI {

// One of several pages of which one is shown at a time.
class TabViewBase : public engine::Component {
 public:
  virtual void SetState(bool active) { SetContentState(active); }
  void SetContentState(bool active);

 private:
  engine::Ref<engine::Object> _content;

  COMPONENT(TabViewBase, engine::Component)
  FIELDS(_content)
};

// A page with its button.
class TabView : public TabViewBase {
 public:
  void SetState(bool active) override;
  virtual void SetSpriteState(const engine::Ref<engine::SpriteWidget>& sprite, bool active);

 private:
  engine::Ref<engine::Label> _textLabel;
  engine::Colour _activeTextColor = engine::Colour::White();
  engine::Colour _inactiveTextColor = engine::Colour::FromBytes(198, 199, 204);
  engine::Ref<engine::SpriteWidget> _selectorSprite;

  COMPONENT(TabView, TabViewBase)
  FIELDS(_textLabel, _activeTextColor, _inactiveTextColor, _selectorSprite)
};

}  // namespace GameUI
