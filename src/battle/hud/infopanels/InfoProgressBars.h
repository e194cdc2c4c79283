#pragma once

#include <vector>

#include "engine/core/Object.h"

namespace engine {
class SpriteRenderer;
}

namespace Battle {

// A bar over a fighter. It is unseen, but for a flash when he is hurt.
class BaseBattlePlayerInfoProgressBar : public engine::Component {
 public:
  // From 0 to 1.
  float Value() const { return _value; }
  void SetValue(float value, bool show);
  void Show();
  void SetZeroAlpha();

 protected:
  virtual void OnValueChanged(bool show);
  void OnFrame() override;

 private:
  void SetAlpha(float alpha);

  std::vector<engine::Ref<engine::SpriteRenderer>> _sprites;
  float _maxAlpha = 0.5f;

  float _value = 0;
  float _currentAlpha = 0;
  float _currentDelay = 0;  // seconds before it fades

  COMPONENT(BaseBattlePlayerInfoProgressBar, engine::Component)
  FIELDS(_sprites, _maxAlpha)
};

// In segments, of which the first always stays.
class HPProgressBar : public BaseBattlePlayerInfoProgressBar {
 protected:
  void OnValueChanged(bool show) override;

 private:
  std::vector<engine::Ref<engine::SpriteRenderer>> _parts;

  COMPONENT(HPProgressBar, BaseBattlePlayerInfoProgressBar)
  FIELDS(_parts)
};

class ArmorProgressBar : public BaseBattlePlayerInfoProgressBar {
 protected:
  void OnValueChanged(bool show) override;

 private:
  engine::Ref<engine::Object> _foregroundTr;

  COMPONENT(ArmorProgressBar, BaseBattlePlayerInfoProgressBar)
  FIELDS(_foregroundTr)
};

}  // namespace Battle
