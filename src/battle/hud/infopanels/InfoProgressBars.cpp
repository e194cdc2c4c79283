/*
 * Keeps a bar's value apart from its visibility: SetValue passes each value to the virtual
 * OnValueChanged, where a derived bar redraws its shape, while the base handles opacity alone.
 * Show raises the opacity and starts a countdown, which OnFrame waits out before it fades the
 * sprites to nothing. A value set without showing is still passed on.
 */
#include "battle/hud/infopanels/InfoProgressBars.h"

#include "data/config/Configuration.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Sprite.h"

namespace Battle {

using engine::Time;

REGISTER(BaseBattlePlayerInfoProgressBar)
REGISTER(HPProgressBar)
REGISTER(ArmorProgressBar)

void BaseBattlePlayerInfoProgressBar::SetValue(float value, bool show) {
  _value = value;
  OnValueChanged(show);
}

void BaseBattlePlayerInfoProgressBar::OnValueChanged(bool show) {
  if (show) {
    Show();
  }
}

void BaseBattlePlayerInfoProgressBar::Show() {
  if (Owner().ActiveInHierarchy()) {
    _currentDelay = Configuration::PlayerHPAndEnergyProgressBarsFadingDelaySec();
    SetAlpha(_maxAlpha);
  }
}

void BaseBattlePlayerInfoProgressBar::SetZeroAlpha() {
  _currentDelay = 0;
  SetAlpha(0);
}

void BaseBattlePlayerInfoProgressBar::OnFrame() {
  if (_currentAlpha <= 0) {
    return;
  }
  // The fade starts only once the delay is below 0, so even a delay of 0 holds full opacity for
  // another frame.
  if (_currentDelay >= 0) {
    _currentDelay -= Time::Frame();
  } else {
    SetAlpha(std::max(_currentAlpha - Time::Frame() * Configuration::PlayerHPAndEnergyProgressBarsFadingSpeed(), 0.0f));
  }
}

void BaseBattlePlayerInfoProgressBar::SetAlpha(float alpha) {
  _currentAlpha = alpha;
  for (const engine::Ref<engine::SpriteRenderer>& sprite : _sprites) {
    sprite->SetColour(sprite->Colour().WithAlpha(alpha));
  }
}

void HPProgressBar::OnValueChanged(bool show) {
  BaseBattlePlayerInfoProgressBar::OnValueChanged(show);
  const int count = static_cast<int>(_parts.size());
  // With 5 parts, 0.5 gives floor(0.5 * 4) = 2 and lights parts 0 to 2; the last part lights only
  // at 1.
  const int last = engine::FloorToInt(Value() * static_cast<float>(count - 1));
  for (int i = 0; i < count; ++i) {
    _parts[i]->SetEnabled(i <= last);
  }
}

void ArmorProgressBar::OnValueChanged(bool show) {
  // NaN stands for a maximum of 0: it neither shows the bar nor reaches the scale.
  if (!std::isnan(Value())) {
    BaseBattlePlayerInfoProgressBar::OnValueChanged(show);
    const engine::Vec3 scale = _foregroundTr->LocalScale();
    _foregroundTr->SetLocalScale({engine::Clamp01(Value()), scale.y, scale.z});
  }
}

}  // namespace Battle
