/*
 * Dresses a button that has one icon and one label for its on state and another pair for its off
 * state. On creation both pairs get the same Google Play sprite and term, and PrepareView can
 * later replace them.
 */
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"

// Gives a button the sign and the name of the platform, in both of its states. What it does is its screen's affair.
class SocialPlatformButton : public engine::Component {
 public:
  void PrepareView(const std::string& iconSpriteNameOn, const std::string& iconSpriteNameOff, const std::string& termOn,
                   const std::string& termOff) {
    Prepare(_iconSpriteOn, iconSpriteNameOn, *_textOnLoc, termOn);
    Prepare(_iconSpriteOff, iconSpriteNameOff, *_textOffLoc, termOff);
  }

 protected:
  // The four references have to be set by now, because Prepare uses them without a check.
  void OnCreated() override { PrepareView("IconGoogle", "IconGoogle", "Gui/btnGooglePlay", "Gui/btnGooglePlay"); }

 private:
  static void Prepare(const engine::Ref<engine::SpriteWidget>& icon, const std::string& sprite,
                      engine::LocalisedLabel& label, const std::string& term) {
    // The width is read before the sprite changes and serves for both sides: an icon 64 wide is
    // fitted into 64 by 64, whatever its height was.
    const auto side = static_cast<float>(icon->Width());
    icon->SetSpriteName(sprite);
    Vexil::Utils::FitSprite(icon, {side, side});
    label.SetTerm(term);
  }

  engine::Ref<engine::SpriteWidget> _iconSpriteOn;
  engine::Ref<engine::SpriteWidget> _iconSpriteOff;
  engine::Ref<engine::LocalisedLabel> _textOnLoc;
  engine::Ref<engine::LocalisedLabel> _textOffLoc;

  COMPONENT(SocialPlatformButton, engine::Component)
  FIELDS(_iconSpriteOn, _iconSpriteOff, _textOnLoc, _textOffLoc)
};

REGISTER(SocialPlatformButton)
