/*
 * Helpers for pictures in the interface: they recognise the stub texture, fit a sprite into a box,
 * clear an atlas's borders, widen a background on wide screens and name the sprite for a kill.
 * Those that take a widget or an atlas change it in place.
 */
#include <unordered_map>

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/UIRoot.h"
#include "foundation/Utils.h"

namespace Vexil {

// An empty reference is not a stub, so callers that must have a picture need a check of their own.
bool Utils::IsStubTexture(const engine::Ref<engine::Texture>& texture) {
  return texture && texture->Name() == "errorIcon";
}

void Utils::FitSprite(const engine::Ref<engine::SpriteWidget>& sprite, const engine::Vec2& box) {
  const engine::AtlasSprite* picture = sprite->Sprite();
  if (picture == nullptr) {
    engine::Log::Error(Format("[FitSprite] spriteData is null. SpriteName={0}", sprite->SpriteName()));
    return;
  }
  const float width = static_cast<float>(picture->Width);
  const float height = static_cast<float>(picture->Height);
  // The full width of the box is tried first, and the full height if that is too tall. In a box of
  // 100 by 100, a picture of 200 by 100 becomes 100 by 50, and one of 100 by 200 first gets a
  // height of 200, then becomes 50 by 100.
  engine::Vec2 size(box.x, height / width * box.x);
  if (size.y > box.y) {
    size = {width / height * box.y, box.y};
  }
  sprite->SetSize(engine::ToInt(size.x), engine::ToInt(size.y));
}

void Utils::RemoveAllSpriteBorders(const engine::Ref<engine::Atlas>& atlas) {
  // Taken by reference, so the atlas itself changes, for all widgets that draw from it.
  for (auto& [name, sprite] : atlas->Sprites()) {
    sprite.BorderLeft = sprite.BorderRight = sprite.BorderTop = sprite.BorderBottom = 0;
  }
}

void Utils::StretchMainBackgroundTex(const engine::Ref<engine::TextureWidget>& texture, const ObjectRef& anchorTarget) {
  ObjectRef target = anchorTarget;
  if (!target && texture->GetInParents<engine::UIRoot>() && !engine::UIRoot::List().empty()) {
    target = engine::UIRoot::List().front()->Owner();
  }
  // Width over height in hundredths: 2400 by 1080 gives 222 and is stretched, 1024 by 768 gives
  // 133 and is left as it is.
  const int hundredths =
      engine::ToInt(engine::Div(100.0f * engine::App::ScreenWidth(), 1.0f * engine::App::ScreenHeight()));
  if (hundredths <= 177 || !target) {
    return;
  }
  texture->SetAspect(engine::AspectMode::ByWidth);
  texture->SetAnchor(engine::AnchorSide::Left, target, -4);
  texture->SetAnchor(engine::AnchorSide::Right, target, 4);
  // With both sides anchored the width is given, and the height follows from the aspect. Anchors
  // at the top and bottom would fix the height as well.
  texture->SetAnchor(engine::AnchorSide::Top, nullptr);
  texture->SetAnchor(engine::AnchorSide::Bottom, nullptr);
  texture->ResetAndUpdateAnchors();
}

std::string Utils::GetFragSpriteName(std::string_view modelName) {
  // Models that share the sprite of another one.
  static const std::unordered_map<std::string_view, std::string_view> sprites{
      {"MK2", "Grenade"},
      {"M26", "Grenade"},
      {"M14", "Grenade"},
      {"M61", "Grenade"},
      {"M61_Legendary", "Grenade"},
      {"M67", "Grenade"},
      {"M67_NewYear", "Grenade"},
      {"M18Toxic", "Grenade"},
      {"Halloween", "Grenade"},
      {"GG_M134B02", "GG_M134"},
      {"GG_M134B03", "GG_M134"},
      {"GL_Milkor_A", "GL_Milkor"},
      {"HG_GlockB01_S", "HG_Glock_S"},
      {"MG_AK47B06", "MG_AK47"},
      {"MG_AK47B07", "MG_AK47"},
      {"MG_AK47B08", "MG_AK47"},
      {"MG_AUG2_O", "MG_AUG1_O"},
      {"MG_AUG3_O", "MG_AUG1_O"},
      {"MG_AUG4_O", "MG_AUG1_O"},
      {"MG_M4_O", "MG_M4"},
      {"MG_UMP45D_O", "MG_UMP45D2_O"},
      {"MG_UMP45VKKS_O", "MG_UMP45D2_O"},
      {"OHCA_Candy2", "OHCA_Candy"},
      {"RL_RPG7B02", "RL_RPG7"},
      {"SR_ArcticB01", "SR_Arctic"},
      {"SR_SteyrB01", "SR_Steyr"},
      {"SR_Wildcat2", "SR_Wildcat1"},
  };
  // The table is read once per name, so an entry must lead straight to the final sprite. "M67"
  // gives "kill_Grenade"; an unlisted name just gets the prefix.
  const auto found = sprites.find(modelName);
  return "kill_" + std::string(found == sprites.end() ? modelName : found->second);
}

}  // namespace Vexil
