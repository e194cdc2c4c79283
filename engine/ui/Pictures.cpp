/*
 * Works out the quads with which a picture covers its widget: plain, in nine pieces, tiled or
 * filled in part. A sprite or texture widget chooses the picture and hands its part, borders, size
 * and tint to DrawPicture, which mirrors them and goes on by kind. Setters store a value and mark
 * the widget as changed; the corners are made later, when Draw is called. Corners run from the
 * bottom left to the top left, top right and bottom right, and the code that colours them
 * afterwards relies on that order.
 */
#include "engine/ui/Pictures.h"

#include "engine/assets/Missing.h"
#include "engine/ui/UIRoot.h"

namespace engine {

REGISTER(PictureWidget)
REGISTER(SpriteWidget)
REGISTER(TextureWidget)

namespace {

// A point of the rectangle and of the picture, 0 to 1 each.
struct Canvas {
  Rectangle Place;
  Rectangle Uv;
  std::uint32_t Colour;
  Quads& Out;

  // The same part is used for the place and the picture, so a picture that is filled in part is
  // uncovered and not squeezed.
  void Corner(const Vec2& part) const {
    Out.Corners.push_back({{Place.x + Place.width * part.x, Place.y + Place.height * part.y},
                           {Uv.x + Uv.width * part.x, Uv.y + Uv.height * part.y},
                           Colour});
  }
};

// Where a ray from a point of the unit square leaves it; degrees clockwise from the top.
Vec2 EdgeAt(const Vec2& from, float degrees) {
  const float angle = degrees * 3.14159265f / 180;
  const Vec2 way(std::sin(angle), std::cos(angle));
  // Shortened to the nearer of the two borders the ray heads for. From the middle at 45 degrees
  // both are 0.707 away, which gives the corner (1, 1); at 90 degrees it ends at (1, 0.5).
  float length = 1e9f;
  if (std::abs(way.x) > 1e-6f) {
    length = std::min(length, ((way.x > 0 ? 1 : 0) - from.x) / way.x);
  }
  // A ray along a border may have a tiny part across it from rounding. From (0.5, 0) at -90
  // degrees that could give a length of 0 and hold the ray at its start; so it is ignored.
  if (std::abs(way.y) > 1e-6f) {
    length = std::min(length, ((way.y > 0 ? 1 : 0) - from.y) / way.y);
  }
  return {std::clamp(from.x + way.x * length, 0.0f, 1.0f), std::clamp(from.y + way.y * length, 0.0f, 1.0f)};
}

// The part of the picture that a hand sweeps over.
void Sweep(const Canvas& canvas, const Vec2& from, float start, float end) {
  // Stops are the two ends and the corners of the square between them. From one stop to the next
  // the border is straight, so a triangle fills the part exactly; without a stop at a corner, that
  // corner would be cut off.
  std::vector<float> stops = {start};
  const Vec2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  for (const Vec2& corner : corners) {
    const Vec2 way = corner - from;
    // A corner in which the hand itself sits has no direction.
    if (way.SquaredLength() > 1e-6f) {
      float angle = std::atan2(way.x, way.y) * 180 / 3.14159265f;
      // atan2 gives -180 to 180, so angles before the start go once around: from the middle, the
      // bottom left is at -135 and becomes 225. The small margin keeps a corner right at the start
      // from becoming one at start + 360.
      angle += angle < start - 0.001f ? 360.0f : 0.0f;
      if (angle > start && angle < end) {
        stops.push_back(angle);
      }
    }
  }
  stops.push_back(end);
  std::sort(stops.begin(), stops.end());
  for (std::size_t i = 1; i < stops.size(); ++i) {
    // A triangle as a quad: the first and last corner are the same, so its second half has no
    // area. A full circle from the middle has stops at 0, 45, 135, 225, 315 and 360 and takes
    // five.
    canvas.Corner(from);
    canvas.Corner(EdgeAt(from, stops[i - 1]));
    canvas.Corner(EdgeAt(from, stops[i]));
    canvas.Corner(from);
  }
}

}  // namespace

// ---- how a picture covers its rectangle

void PictureWidget::SetKind(PictureKind kind) {
  _kind = kind;
  MarkChanged();
}

void PictureWidget::SetFillAmount(float amount) {
  // clamp would let a NaN through, and as that differs even from itself, each call would mark the
  // widget as changed.
  amount = std::isnan(amount) ? 0 : std::clamp(amount, 0.0f, 1.0f);
  if (amount != _fillAmount) {
    _fillAmount = amount;
    MarkChanged();
  }
}

void PictureWidget::SetDirection(FillSweep direction) {
  _fillDirection = direction;
  MarkChanged();
}

void PictureWidget::SetMirrored(Mirroring mirrored) {
  _mirrored = mirrored;
  MarkChanged();
}

void PictureWidget::SetGradient(bool gradient) {
  _gradient = gradient;
  MarkChanged();
}

void PictureWidget::SetGradient(const engine::Colour& top, const engine::Colour& bottom) {
  _topColour = top;
  _bottomColour = bottom;
  SetGradient(true);
}

void PictureWidget::AddVertexColours(std::vector<engine::Colour>& colours, const engine::Colour& colour, int /*x*/,
                                     int y) {
  // The gradient is multiplied with the colour, so the widget's own colour and alpha still count.
  colours.push_back(_gradient ? colour * (y > 0 ? _topColour : _bottomColour) : colour);
}

void PictureWidget::DrawPicture(Quads& out, const Source& source) {
  const Rectangle place = LocalRect();
  if (place.width <= 0 || place.height <= 0) {
    return;
  }
  Source from = source;
  if (_mirrored == Mirroring::Horizontally || _mirrored == Mirroring::Both) {
    // Read from the far end with a negative width: 0.2 with a width of 0.3 becomes 0.5 with -0.3.
    // The borders change sides with it, so the drawing below needn't know about mirroring.
    from.Uv = {from.Uv.Right(), from.Uv.y, -from.Uv.width, from.Uv.height};
    std::swap(from.Left, from.Right);
  }
  if (_mirrored == Mirroring::Vertically || _mirrored == Mirroring::Both) {
    from.Uv = {from.Uv.x, from.Uv.Top(), from.Uv.width, -from.Uv.height};
    std::swap(from.Bottom, from.Top);
  }
  const engine::Colour tinted = _colour * source.Tint;
  const std::uint32_t colour = tinted.Packed();
  switch (_kind) {
    case PictureKind::Simple:
      DrawSimple(out, place, from);
      break;
    case PictureKind::Sliced:
      DrawSliced(out, place, from, tinted);
      break;
    case PictureKind::Tiled:
      // Tiles start at the bottom left, and the last ones are cut together with their part of the
      // picture: 40 wide in 100 gives 40, 40 and 20, the last with half of it. Sizes below 1 draw
      // nothing; with 0 the loops would never end.
      for (float y = 0; y < place.height && from.Size.y >= 1; y += from.Size.y) {
        for (float x = 0; x < place.width && from.Size.x >= 1; x += from.Size.x) {
          const float width = std::min(from.Size.x, place.width - x);
          const float height = std::min(from.Size.y, place.height - y);
          out.Add({place.x + x, place.y + y, width, height},
                  {from.Uv.x, from.Uv.y, from.Uv.width * width / from.Size.x, from.Uv.height * height / from.Size.y},
                  colour);
        }
      }
      break;
    case PictureKind::Filled:
      DrawFilled(out, place, from, colour);
      break;
  }
}

void PictureWidget::DrawSimple(Quads& out, const Rectangle& place, const Source& from) {
  const engine::Colour tinted = _colour * from.Tint;
  std::vector<engine::Colour> colours;
  colours.reserve(4);
  // In the order of the quad's corners, since the colours are matched to them by number.
  AddVertexColours(colours, tinted, 0, 0);
  AddVertexColours(colours, tinted, 0, 1);
  AddVertexColours(colours, tinted, 1, 1);
  AddVertexColours(colours, tinted, 1, 0);
  out.Add(place, from.Uv, 0);
  // Corners without a colour of their own keep the 0 they were added with; more than four colours
  // are ignored.
  for (std::size_t i = 0; i < 4 && i < colours.size(); ++i) {
    out.Corners[out.Corners.size() - 4 + i].Colour = colours[i].Packed();
  }
}

void PictureWidget::DrawSliced(Quads& out, const Rectangle& place, const Source& from, const engine::Colour& colour) {
  // Without borders one quad does. The size is tested as well because it is divided by below.
  if (from.Left + from.Right + from.Bottom + from.Top <= 0 || from.Size.x <= 0 || from.Size.y <= 0) {
    out.Add(place, from.Uv, colour.Packed());
    return;
  }
  // Borders that don't fit get smaller together, so that the corners stay round.
  const float shrink = std::min({1.0f, place.width / std::max(1.0f, from.Left + from.Right),
                                 place.height / std::max(1.0f, from.Bottom + from.Top)});
  // Borders of 20 and 20 in a width of 30 shrink by 0.75 to 15 each, which leaves nothing for the
  // middle.
  const float xs[] = {place.x, place.x + from.Left * shrink, place.Right() - from.Right * shrink, place.Right()};
  const float ys[] = {place.y, place.y + from.Bottom * shrink, place.Top() - from.Top * shrink, place.Top()};
  // Borders are in pixels of the picture and aren't shrunk here: 8 of 32 is a quarter of the width
  // of Uv. A border that got smaller on the widget still shows all of its pixels.
  const float us[] = {from.Uv.x, from.Uv.x + from.Uv.width * from.Left / from.Size.x,
                      from.Uv.Right() - from.Uv.width * from.Right / from.Size.x, from.Uv.Right()};
  const float vs[] = {from.Uv.y, from.Uv.y + from.Uv.height * from.Bottom / from.Size.y,
                      from.Uv.Top() - from.Uv.height * from.Top / from.Size.y, from.Uv.Top()};
  const std::uint32_t top = (_gradient ? colour * _topColour : colour).Packed();
  const std::uint32_t bottom = (_gradient ? colour * _bottomColour : colour).Packed();
  for (int y = 0; y < 3; ++y) {
    for (int x = 0; x < 3; ++x) {
      // Leaves out pieces without an area, such as those of a side without a border.
      if (xs[x + 1] > xs[x] && ys[y + 1] > ys[y]) {
        out.Add({xs[x], ys[y], xs[x + 1] - xs[x], ys[y + 1] - ys[y]},
                {us[x], vs[y], us[x + 1] - us[x], vs[y + 1] - vs[y]}, y == 0 ? bottom : top);
        // The gradient runs over the middle row alone: its upper corners have the top colour, and
        // the first and last corner, which are the lower ones, get the bottom colour.
        if (y == 1) {
          out.Corners[out.Corners.size() - 4].Colour = out.Corners.back().Colour = bottom;
        }
      }
    }
  }
}

void PictureWidget::DrawFilled(Quads& out, const Rectangle& place, const Source& from, std::uint32_t colour) {
  if (_fillAmount <= 0) {
    return;
  }
  if (_fillDirection == FillSweep::Horizontal || _fillDirection == FillSweep::Vertical) {
    const bool wide = _fillDirection == FillSweep::Horizontal;
    // Inverted, it fills from the right or the top: an amount of 0.25 covers 0.75 to 1.
    const float start = _fillInverted ? 1 - _fillAmount : 0;
    const Rectangle part = wide ? Rectangle{start, 0, _fillAmount, 1} : Rectangle{0, start, 1, _fillAmount};
    // A sprite with borders is made to be stretched, and its outermost pixels would fade over many.
    const Vec2 edge = from.Left > 0 ? Vec2(from.Uv.width / from.Size.x, from.Uv.height / from.Size.y) : Vec2();
    // Takes one pixel off each side, 1/32 of the width for a picture of 32. In a mirrored one the
    // width and the edge are both negative, so this still goes inwards.
    const Rectangle uv = {from.Uv.x + edge.x, from.Uv.y + edge.y, from.Uv.width - 2 * edge.x,
                          from.Uv.height - 2 * edge.y};
    out.Add({place.x + place.width * part.x, place.y + place.height * part.y, place.width * part.width,
             place.height * part.height},
            {uv.x + uv.width * part.x, uv.y + uv.height * part.y, uv.width * part.width, uv.height * part.height},
            colour);
    return;
  }
  const Canvas canvas{place, from.Uv, colour, out};
  Vec2 middle(0.5f, 0.5f);
  float start = 0;
  float whole = 360;
  // The half circle turns around the middle of the lower edge, from left over the top to right;
  // the quarter around the bottom left corner, from the top to the right.
  if (_fillDirection == FillSweep::HalfCircle) {
    middle = {0.5f, 0};
    start = -90;
    whole = 180;
  } else if (_fillDirection == FillSweep::QuarterCircle) {
    middle = {0, 0};
    whole = 90;
  }
  const float swept = whole * _fillAmount;
  // Inverted, the end stays fixed and the start moves: a quarter of the full circle covers 270 to
  // 360 degrees instead of 0 to 90.
  Sweep(canvas, middle, _fillInverted ? start + whole - swept : start, _fillInverted ? start + whole : start + swept);
}

// ---- sprites

void SpriteWidget::SetAtlas(const Ref<engine::Atlas>& atlas) {
  _atlas = atlas;
  MarkChanged();
}

void SpriteWidget::SetSpriteName(std::string name) {
  if (name != _spriteName) {
    _spriteName = std::move(name);
    MarkChanged();
  }
}

const AtlasSprite* SpriteWidget::Sprite() const {
  // Null when no name is set; callers have to test for it.
  return _spriteName.empty() ? nullptr : UsedAtlas()->Sprite(_spriteName);
}

Vec2 SpriteWidget::NaturalSize() const {
  const AtlasSprite* sprite = Sprite();
  return sprite == nullptr ? Vec2() : Vec2(static_cast<float>(sprite->Width), static_cast<float>(sprite->Height));
}

// Without a sprite the widget keeps the size it has.
void SpriteWidget::TakeNaturalSize() {
  if (const AtlasSprite* sprite = Sprite()) {
    SetSize(sprite->Width, sprite->Height);
  }
}

Ref<engine::Atlas> SpriteWidget::UsedAtlas() const {
  return _atlas ? _atlas : engine::Atlas::Default();
}

// The picture of the whole atlas, so that sprites of one atlas which follow each other can share a
// draw call.
std::shared_ptr<Image> SpriteWidget::Picture() const {
  return _spriteName.empty() ? nullptr : UsedAtlas()->Picture();
}

void SpriteWidget::Draw(Quads& out) {
  const AtlasSprite* sprite = Sprite();
  if (sprite == nullptr) {
    // An empty name means that nothing is to be shown, so just a name that isn't found is
    // reported.
    if (!_spriteName.empty()) {
      Missing::Report("sprite", _spriteName);
    }
    return;
  }
  // Screen pixels in one unit, with which the atlas is told how high the sprite is on the screen:
  // a height of 50 at a PixelSize of 0.5 makes 100. Without a root, a unit counts as a pixel.
  const float pixels = UIRoot::List().empty() ? 1 : 1 / UIRoot::List().front()->PixelSize();
  DrawPicture(out,
              {UsedAtlas()->Uv(*sprite, static_cast<float>(_height) * pixels), static_cast<float>(sprite->BorderLeft),
               static_cast<float>(sprite->BorderRight), static_cast<float>(sprite->BorderBottom),
               static_cast<float>(sprite->BorderTop), NaturalSize(), sprite->Tint});
}

// ---- textures

void TextureWidget::SetTexture(const Ref<engine::Texture>& texture) {
  _texture = texture;
  _picture = texture ? texture->Pixels() : nullptr;
  MarkChanged();
}

Vec2 TextureWidget::NaturalSize() const {
  return _picture == nullptr ? Vec2() : Vec2(static_cast<float>(_picture->Width), static_cast<float>(_picture->Height));
}

void TextureWidget::TakeNaturalSize() {
  if (_picture != nullptr) {
    SetSize(_picture->Width, _picture->Height);
  }
}

void TextureWidget::SetFixedAspect(bool fixed) {
  _fixedAspect = fixed;
  MarkChanged();
}

void TextureWidget::OnFieldsSet() {
  // Fields are set past SetTexture, so the pixels are fetched here, before the base class reacts.
  _picture = _texture ? _texture->Pixels() : nullptr;
  PictureWidget::OnFieldsSet();
}

void TextureWidget::Draw(Quads& out) {
  if (_picture == nullptr) {
    return;
  }
  // The whole picture without borders, so a sliced texture comes out as a single quad.
  DrawPicture(out, {{0, 0, 1, 1}, 0, 0, 0, 0, NaturalSize()});
  const Vec2 natural = NaturalSize();
  // Pulls the finished corners towards the middle, which works for every kind. A picture of 100 by
  // 100 in 200 by 100 has scale 1 and shrinks by (0.5, 1), so it is 100 wide with 50 free on both
  // sides. All corners in out are moved, so it must hold none but this widget's; Panel empties it
  // before drawing.
  if (_fixedAspect && natural.x > 0 && natural.y > 0 && _width > 0 && _height > 0) {
    const Rectangle place = LocalRect();
    const float scale = std::min(place.width / natural.x, place.height / natural.y);
    const Vec2 shrink(natural.x * scale / place.width, natural.y * scale / place.height);
    const Vec2 middle = place.Centre();
    for (Quads::Corner& corner : out.Corners) {
      corner.Position = {middle.x + (corner.Position.x - middle.x) * shrink.x,
                         middle.y + (corner.Position.y - middle.y) * shrink.y};
    }
  }
}

}  // namespace engine
