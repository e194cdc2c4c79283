#pragma once

#include <memory>

#include "engine/ui/Pictures.h"

class Medal;

namespace GameUI {

// A medal's icon, which glows in the two colours of its rarity.
class MedalTexture : public engine::TextureWidget {
 public:
  // None leaves the picture, without a glow.
  void Fill(const std::shared_ptr<Medal>& medal);
  // 0 to 3.
  void SetTopOrLeftGradientPower(float power);
  void SetBottomOrRightGradientPower(float power);

 protected:
  void AddVertexColours(std::vector<engine::Colour>& colours, const engine::Colour& colour, int x, int y) override;

 private:
  bool _useHorizontalGradient = false;
  float _topOrLeftGradientPower = 0.5f;
  float _bottomOrRightGradientPower = 0.55f;

  COMPONENT(MedalTexture, engine::TextureWidget)
  FIELDS(_useHorizontalGradient, _topOrLeftGradientPower, _bottomOrRightGradientPower)
};

}  // namespace GameUI
