#pragma once

#include "engine/ui/Atlas.h"
#include "engine/ui/Widget.h"

namespace engine {

NAMED_ENUM(PictureKind, Simple, Sliced, Tiled, Filled)
// Linear from a side, or radial: clockwise from the top.
NAMED_ENUM(FillSweep, Horizontal, Vertical, QuarterCircle, HalfCircle, FullCircle)
NAMED_ENUM(Mirroring, None, Horizontally, Vertically, Both)

// What sprites and textures share: the ways in which a picture covers a rectangle.
class PictureWidget : public Widget {
 public:
  PictureKind Kind() const { return _kind; }
  void SetKind(PictureKind kind);
  // 0 to 1; of the filled kind.
  float FillAmount() const { return _fillAmount; }
  void SetFillAmount(float amount);
  FillSweep Direction() const { return _fillDirection; }
  void SetDirection(FillSweep direction);
  bool FillInverted() const { return _fillInverted; }
  Mirroring Mirrored() const { return _mirrored; }
  void SetMirrored(Mirroring mirrored);

  // A second and third colour, from top to bottom.
  bool HasGradient() const { return _gradient; }
  void SetGradient(bool gradient);
  void SetGradient(const engine::Colour& top, const engine::Colour& bottom);
  const engine::Colour& TopColour() const { return _topColour; }
  const engine::Colour& BottomColour() const { return _bottomColour; }

 protected:
  // Adds the colour of the vertex at column x and row y, counted from the bottom left, of the simple kind: 0 or 1 each.
  virtual void AddVertexColours(std::vector<engine::Colour>& colours, const engine::Colour& colour, int x, int y);

  // The whole picture as parts of the texture, its borders in units, and its natural size in units.
  struct Source {
    Rectangle Uv;
    float Left = 0;
    float Right = 0;
    float Bottom = 0;
    float Top = 0;
    Vec2 Size;
    engine::Colour Tint{1, 1, 1, 1};
  };
  void DrawPicture(Quads& out, const Source& source);

 private:
  void DrawSimple(Quads& out, const Rectangle& place, const Source& from);
  void DrawSliced(Quads& out, const Rectangle& place, const Source& from, const engine::Colour& colour);
  void DrawFilled(Quads& out, const Rectangle& place, const Source& from, std::uint32_t colour);

  PictureKind _kind = PictureKind::Simple;
  float _fillAmount = 1;
  FillSweep _fillDirection = FillSweep::Horizontal;
  bool _fillInverted = false;
  Mirroring _mirrored = Mirroring::None;
  bool _gradient = false;
  engine::Colour _topColour{1, 1, 1, 1};
  engine::Colour _bottomColour{1, 1, 1, 1};

  COMPONENT(PictureWidget, Widget)
  FIELDS(FIELD_AS(_kind, "Kind"), FIELD_AS(_fillAmount, "FillAmount"), FIELD_AS(_fillDirection, "FillDirection"),
         FIELD_AS(_fillInverted, "FillInverted"), FIELD_AS(_mirrored, "Mirrored"), FIELD_AS(_gradient, "Gradient"),
         FIELD_AS(_topColour, "TopColour"), FIELD_AS(_bottomColour, "BottomColour"))
};

// Shows a named picture of an atlas. An unknown name draws nothing, but is kept.
class SpriteWidget : public PictureWidget {
 public:
  // None = the default atlas.
  const Ref<engine::Atlas>& Atlas() const { return _atlas; }
  void SetAtlas(const Ref<engine::Atlas>& atlas);
  const std::string& SpriteName() const { return _spriteName; }
  void SetSpriteName(std::string name);
  // None for an unknown name.
  const AtlasSprite* Sprite() const;
  // In units; zero for an unknown name.
  Vec2 NaturalSize() const;
  void TakeNaturalSize();

 protected:
  void Draw(Quads& out) override;
  std::shared_ptr<Image> Picture() const override;

 private:
  Ref<engine::Atlas> UsedAtlas() const;

  Ref<engine::Atlas> _atlas;
  std::string _spriteName;

  COMPONENT(SpriteWidget, PictureWidget)
  FIELDS(FIELD_AS(_atlas, "Atlas"), FIELD_AS(_spriteName, "SpriteName"))
};

// Shows a texture of its own.
class TextureWidget : public PictureWidget {
 public:
  // None draws nothing. It goes on being shown after it was unloaded.
  const Ref<engine::Texture>& Texture() const { return _texture; }
  void SetTexture(const Ref<engine::Texture>& texture);
  Vec2 NaturalSize() const;
  void TakeNaturalSize();
  // Kept inside the widget's size with the texture's own proportions.
  bool FixedAspect() const { return _fixedAspect; }
  void SetFixedAspect(bool fixed);

 protected:
  void Draw(Quads& out) override;
  std::shared_ptr<Image> Picture() const override { return _picture; }
  void OnFieldsSet() override;

 private:
  Ref<engine::Texture> _texture;
  std::shared_ptr<Image> _picture;
  bool _fixedAspect = false;

  COMPONENT(TextureWidget, PictureWidget)
  FIELDS(FIELD_AS(_texture, "Texture"), FIELD_AS(_fixedAspect, "FixedAspect"))
};

}  // namespace engine
