#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace engine {
class Label;
class LocalisedLabel;
class SpriteWidget;
}  // namespace engine

namespace GameUI {

// The look of the button that asks a guest to bind his account to the phone's platform.
class SaveProgressButton : public engine::Component {
 public:
  void PrepareView(const std::string& iconSpriteName, const std::string& termOn,
                   const engine::Colour& saveProgressLabelColor);

 protected:
  void OnCreated() override;

 private:
  engine::Ref<engine::SpriteWidget> _iconSprite;
  engine::Ref<engine::LocalisedLabel> _textOnLoc;
  engine::Ref<engine::Label> _saveProgressLabel;

  COMPONENT(SaveProgressButton, engine::Component)
  FIELDS(_iconSprite, _textOnLoc, _saveProgressLabel)
};

}  // namespace GameUI
