/*
 * Tints a glow texture by rarity, fading on screen and switching at once while hidden. At most one
 * fade runs: a new rarity or hiding stops the last.
 */
#include "ui/shop/items/ItemRarityFogTexture.h"

#include "engine/core/Time.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "ui/framework/windows/UIUtils.h"

namespace GameUI {

REGISTER(ItemRarityFogTexture)

void ItemRarityFogTexture::OnCreated() {
  _tex->SetAlpha(0);
}

void ItemRarityFogTexture::SetVisibility(bool visible) {
  Vexil::Utils::ChangeGameObjectActiveState(_mainGO, visible);
  if (!visible) {
    StopRoutine(_fade);
  }
}

void ItemRarityFogTexture::SetRarity(ItemRarityType rarity) {
  StopRoutine(_fade);
  const engine::Colour target = UIUtils::GetFogRarityTexColor(rarity);
  if (Owner().ActiveInHierarchy()) {
    _fade = StartRoutine(FadeTo(target));
  } else {
    _tex->SetColour(target);
  }
}

engine::Routine ItemRarityFogTexture::FadeTo(engine::Colour target) {
  // Starting from the present colour keeps a fade that replaces another from jumping.
  const engine::Colour start = _tex->Colour();
  for (float done = 0; done < 1;) {
    // At speed 2 and frames of 0.25 s this adds 0.5, so two steps reach the target.
    done += engine::Time::Frame() * _colorChangingSpeed;
    _tex->SetColour(Lerp(start, target, std::min(done, 1.0f)));
    co_await engine::NextFrame();
  }
  _tex->SetColour(target);
}

}  // namespace GameUI
