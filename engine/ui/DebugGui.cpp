/*
 * Lays out and draws developer widgets while they are being called, without keeping any widget
 * objects. Each call takes a place in the innermost open group and appends quads to the vertex and
 * index lists in Gui(). A frame hook adds the console, hands the lists to one batch and starts new
 * ones. Rectangles that take touches go the same way, from NextTouchable to Touchable, which
 * TakesTouch reads. Groups must be closed in the reverse order of their opening.
 */
#include "engine/ui/DebugGui.h"

#include "engine/core/App.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/render/Batch.h"
#include "engine/text/Unicode.h"
#include "engine/ui/EventCamera.h"
#include "engine/ui/Font.h"
#include "engine/ui/Ink.h"
#include "engine/ui/Theme.h"

namespace engine {

REGISTER(GuiSkin)

namespace {

constexpr float PADDING = 6;
constexpr int TOPMOST = 1 << 30;

// A row or column that grows with what is put into it. Pixels, y down.
struct Group {
  float X;
  float Y;
  float Width;
  bool Across;
  // Length is what is used up along the group, gaps included; Thickness is the largest extent
  // across it.
  float Length = 0;
  float Thickness = 0;
  std::ptrdiff_t Box = -1;  // where its vertices belong, before those of the content; -1 = none
};

struct State {
  std::vector<Group> Groups;
  Colour Tint = Colour::White();
  float Scale = 1;  // pixels for a unit of what is laid out
  // What takes touches in this frame and, since they come first, in the next one.
  std::vector<Rectangle> Touchable;
  std::vector<Rectangle> NextTouchable;
  Vec3 Middle;  // of the screen, for the camera that shows it all
  // What this frame's callbacks draw; it is seen with the next one.
  std::vector<Batch::Vertex> Vertices;
  std::vector<std::uint32_t> Indices;
  std::shared_ptr<Batch> Drawn = std::make_shared<Batch>();
  // Whether Drawn is in Batches now, so that it is added and removed in turn.
  bool Shown = false;
  bool Console = false;
  std::vector<std::pair<std::string, LogType>> Lines;
};
State& Gui() {
  static State state;
  return state;
}

// The width of the widest line and the height of all lines. An empty text is still one line high,
// and a line break at the end adds a line.
Vec2 Measure(const std::string& text, int size) {
  const Ref<Font> font = Font::Default();
  Vec2 result(0, font->LineHeight(size));
  float width = 0;
  for (std::size_t i = 0; i < text.size();) {
    const char32_t letter = NextCodePoint(text, i);
    if (letter == '\n') {
      width = 0;
      result.y += font->LineHeight(size);
    } else {
      width += font->Advance(letter, size);
      result.x = std::max(result.x, width);
    }
  }
  return result;
}

// Pixels of the screen as places under the camera of the widgets.
void AddQuad(const Rectangle& place, const Rectangle& uv, const Colour& colour) {
  State& gui = Gui();
  // The screen is 2 units high, so at 720 pixels one pixel is 1/360 unit. The corner below is the
  // top left one, 1 above the middle.
  const float size = 2 / static_cast<float>(std::max(1, App::ScreenHeight()));
  const Vec3 corner = gui.Middle + Vec3(-static_cast<float>(App::ScreenWidth()) * size / 2, 1, 0);
  const std::uint32_t first = static_cast<std::uint32_t>(gui.Vertices.size());
  const std::uint32_t packed = (colour * gui.Tint).Packed();
  const auto add = [&](float x, float y, float u, float v) {
    // Layout has y down and the world has y up, hence the minus. Scale turns layout units into
    // pixels, size turns pixels into world units.
    gui.Vertices.push_back({corner + Vec3(x, -y, 0) * (gui.Scale * size), {u, v}, packed});
  };
  add(place.x, place.Top(), uv.x, uv.y);
  add(place.x, place.y, uv.x, uv.Top());
  add(place.Right(), place.y, uv.Right(), uv.Top());
  add(place.Right(), place.Top(), uv.Right(), uv.y);
  // Two triangles over four vertices in a row. End relies on each quad having this same pattern.
  for (const std::uint32_t i : {0u, 1u, 2u, 0u, 2u, 3u}) {
    gui.Indices.push_back(first + i);
  }
}

void AddBox(const Rectangle& place, const Colour& colour) {
  const Rectangle uv = Ink::Uv(Ink::Shape("Box", 24));
  // A rectangle without size in the middle of the shape: all four corners read the same point,
  // which gives a plain colour.
  AddQuad(place, {uv.x + uv.width / 2, uv.y + uv.height / 2, 0, 0}, colour);
}

void AddText(const std::string& text, const Rectangle& place, const GuiStyle& style) {
  const Ref<Font> font = Font::Default();
  const Vec2 size = Measure(text, style.FontSize);
  const Vec2 pivot = PivotPlace(style.Alignment);
  // The pivot shares out the spare room: a text 40 wide in a place 100 wide starts 30 further
  // right at a pivot of 0.5. The block is aligned as a whole, so its lines all start at the same
  // left edge.
  const float left = place.x + (place.width - size.x) * pivot.x;
  float pen = left;
  float base = place.y + (place.height - size.y) * (1 - pivot.y) + font->Ascent(style.FontSize);
  for (std::size_t i = 0; i < text.size();) {
    const char32_t letter = NextCodePoint(text, i);
    if (letter == '\n') {
      pen = left;
      base += font->LineHeight(style.FontSize);
      continue;
    }
    const Ink::Glyph& glyph = Ink::Letter(*font, letter, style.FontSize);
    if (glyph.Width > 0) {
      // Only the drawn place is rounded. The pen keeps its fraction, so the error doesn't add up
      // along a line.
      AddQuad({std::round(pen) + static_cast<float>(glyph.Left),
               std::round(base) - static_cast<float>(glyph.Bottom + glyph.Height), static_cast<float>(glyph.Width),
               static_cast<float>(glyph.Height)},
              Ink::Uv(glyph), style.Colour);
    }
    pen += font->Advance(letter, style.FontSize);
  }
}

Group& Top() {
  // The hook empties the groups, so the outermost one is made again when first needed. The
  // returned reference doesn't survive a push to Groups.
  if (Gui().Groups.empty()) {
    Gui().Groups.push_back({0, 0, static_cast<float>(App::ScreenWidth()), false});
  }
  return Gui().Groups.back();
}

// The next place in the present group.
Rectangle Take(float width, float height) {
  Group& group = Top();
  const Rectangle place = group.Across ? Rectangle{group.X + group.Length, group.Y, width, height}
                                       : Rectangle{group.X, group.Y + group.Length, width, height};
  // A gap of 2 follows each piece: two buttons 30 high in a column lie at 0 and 32 and leave a
  // Length of 64.
  group.Length += (group.Across ? width : height) + 2;
  group.Thickness = std::max(group.Thickness, group.Across ? height : width);
  return place;
}

void Begin(bool across, const GuiStyle& style) {
  // The inner group starts where the outer one's next piece would go. The outer one grows only in
  // End, when the size is known.
  const Group& outer = Top();
  Group inner{outer.Across ? outer.X + outer.Length : outer.X, outer.Across ? outer.Y : outer.Y + outer.Length,
              outer.Width, across};
  if (style.HasBox) {
    inner.X += PADDING;
    inner.Y += PADDING;
    inner.Width -= 2 * PADDING;
    inner.Box = std::ssize(Gui().Vertices);
  }
  Gui().Groups.push_back(inner);
}

void End() {
  // The outermost group stays, so an End too many does nothing.
  if (Gui().Groups.size() > 1) {
    const Group group = Gui().Groups.back();
    Gui().Groups.pop_back();
    const bool boxed = group.Box >= 0;
    const Vec2 size =
        Vec2(group.Across ? group.Length : group.Thickness, group.Across ? group.Thickness : group.Length) +
        (boxed ? Vec2(2 * PADDING, 2 * PADDING) : Vec2());
    const Rectangle place = Take(size.x, size.y);
    if (boxed) {
      AddBox(place, Theme::PANEL);
      std::vector<Batch::Vertex>& vertices = Gui().Vertices;
      // The box's size is known only after its content, so its four vertices come last and are
      // moved in front to be drawn behind. The indices can stay: with Box at 8 and content in 8 to
      // 15, the box goes from 16-19 to 8-11, the content moves to 12-19, and each group of four is
      // still one quad.
      std::rotate(vertices.begin() + group.Box, vertices.end() - 4, vertices.end());
    }
  }
}

void TakeTouches(const Rectangle& place) {
  const float scale = Gui().Scale;
  // Kept in screen pixels, because the scale may be another one when a touch is tested.
  Gui().NextTouchable.push_back({place.x * scale, place.y * scale, place.width * scale, place.height * scale});
}

// What is open keeps its place on the screen.
void SetScale(float scale) {
  // Makes sure that the outermost group exists, so that it is converted too.
  Top();
  // Old scale over new: going from 1 to 2, an X of 100 becomes 50, which is still pixel 100. The
  // scale must not be 0.
  const float factor = std::exchange(Gui().Scale, scale) / scale;
  for (Group& group : Gui().Groups) {
    for (float* length : {&group.X, &group.Y, &group.Width, &group.Length, &group.Thickness}) {
      *length *= factor;
    }
  }
}

void DrawConsole() {
  const float width = static_cast<float>(App::ScreenWidth());
  const float height = static_cast<float>(App::ScreenHeight()) / 2;
  TakeTouches({0, 0, width, height});
  AddBox({0, 0, width, height}, Theme::BACKGROUND.WithAlpha(0.85f));
  const int size = 14 * App::ScreenHeight() / 720;
  const float line = Font::Default()->LineHeight(size);
  float y = height - line - PADDING;
  const auto& lines = Gui().Lines;
  // From the newest line at the bottom upwards, until the upper edge is reached. The test comes
  // before the decrement, so the unsigned index ends the loop at 0.
  for (std::size_t i = lines.size(); i-- > 0 && y > 0; y -= line) {
    const Colour colour = lines[i].second == LogType::Log ? Theme::TEXT : Theme::ACCENT;
    AddText(lines[i].first, {PADDING, y, width, line}, {WidgetPivot::TopLeft, colour, size});
  }
  constexpr float BUTTON_WIDTH = 100;
  const float scale = static_cast<float>(App::ScreenHeight()) / 720;
  const GuiLook look(scale, Colour::White());
  // The area is given in scaled units: a screen of 1920 by 1080 has a scale of 1.5 and is 1280
  // units wide, so the button starts at 1174.
  DebugGui::BeginArea({width / scale - BUTTON_WIDTH - PADDING, PADDING, BUTTON_WIDTH, height});
  Gui().Console = !DebugGui::Button("Close", BUTTON_WIDTH);
  DebugGui::EndArea();
}

void KeepLine(const std::string& text, const std::string&, LogType type) {
  // Keeps the first line, at most 300 bytes; without a line break find gives the largest value and
  // 300 wins. The list is changed on the main thread, whichever thread logs.
  PostToMainThread([line = text.substr(0, std::min<std::size_t>(text.find('\n'), 300)), type] {
    constexpr std::size_t MOST = 200;
    auto& lines = Gui().Lines;
    lines.emplace_back(line, type);
    if (lines.size() > MOST) {
      lines.erase(lines.begin());
    }
  });
}

const FrameHook show(Frame::Stage::DebugGui, [] {
  State& gui = Gui();
  gui.Groups.clear();
  const Ref<EventCamera> camera = EventCamera::Topmost();
  // Set before the console is drawn, since AddQuad places everything around it.
  gui.Middle = camera ? camera->Owner().Position() : Vec3();
  if (gui.Console) {
    DrawConsole();
  }
  gui.Touchable = std::exchange(gui.NextTouchable, {});
  // An empty list still goes on while the batch is shown, so that it gets removed below.
  if (gui.Indices.empty() && !gui.Shown) {
    return;
  }
  gui.Drawn->Vertices.swap(gui.Vertices);
  gui.Drawn->Indices.swap(gui.Indices);
  gui.Vertices.clear();
  gui.Indices.clear();
  const bool seen = !gui.Drawn->Indices.empty();
  if (seen != gui.Shown) {
    gui.Shown = seen;
    seen ? Batches::Add(gui.Drawn) : Batches::Remove(gui.Drawn);
  }
  gui.Drawn->Picture = Ink::Picture();
  gui.Drawn->Order = TOPMOST;
  gui.Drawn->Layer = camera ? camera->Owner().Layer() : 0;
  ++gui.Drawn->Revision;
});

}  // namespace

void DebugGui::BeginArea(const Rectangle& area) {
  Top();
  // An area has a fixed place: it neither takes room in the group around it nor makes that group
  // grow when it ends.
  Gui().Groups.push_back({area.x, area.y, area.width, false});
}
void DebugGui::EndArea() {
  if (Gui().Groups.size() > 1) {
    Gui().Groups.pop_back();
  }
}
void DebugGui::BeginHorizontal(const GuiStyle& style) {
  Begin(true, style);
}
void DebugGui::EndHorizontal() {
  End();
}
void DebugGui::BeginVertical(const GuiStyle& style) {
  Begin(false, style);
}
void DebugGui::EndVertical() {
  End();
}
void DebugGui::Space(float pixels) {
  Top().Length += pixels;
}

void DebugGui::Box(const std::string& text) {
  const GuiStyle style;
  const Vec2 size = Measure(text, style.FontSize);
  const Rectangle place = Take(size.x + 2 * PADDING, size.y + 2 * PADDING);
  AddBox(place, Theme::PANEL);
  AddText(text, {place.x + PADDING, place.y + PADDING, size.x, size.y}, style);
}

void DebugGui::Label(const std::string& text, const GuiStyle& style) {
  const Vec2 size = Measure(text, style.FontSize);
  const Group& group = Top();
  // In a column a label is at least as wide as the group, which gives its alignment room to work;
  // in a row it takes only its own width.
  AddText(text, Take(group.Across ? size.x : std::max(size.x, group.Width), size.y), style);
}

bool DebugGui::Button(const std::string& text, float width, float height) {
  const GuiStyle style{WidgetPivot::Center, Theme::TEXT, 16};
  const Vec2 size = Measure(text, style.FontSize);
  const Rectangle place = Take(width > 0 ? width : size.x + 4 * PADDING, height > 0 ? height : size.y + 2 * PADDING);
  TakeTouches(place);
  const Vec2 pointer = Input::PointerPosition();
  const Vec2 fromTop(pointer.x, static_cast<float>(App::ScreenHeight()) - pointer.y);
  // The pointer counts from the bottom in pixels, the place from the top in layout units, so y is
  // flipped and the scale divided out.
  const bool over = place.Contains(fromTop * (1 / Gui().Scale));
  AddBox(place, over && Input::PointerHeld() ? Theme::ACCENT : Theme::BUTTON);
  AddText(text, place, style);
  return over && Input::PointerUp();
}

bool DebugGui::TakesTouch(const Vec2& pixel) {
  const Vec2 fromTop(pixel.x, static_cast<float>(App::ScreenHeight()) - pixel.y);
  return std::ranges::any_of(Gui().Touchable, [&](const Rectangle& place) { return place.Contains(fromTop); });
}

// Scale and tint replace those of an outer look and aren't multiplied with them. Nested looks must
// end in reverse order to restore the right values.
GuiLook::GuiLook(float scale, const Colour& tint)
    : _scaleBefore(Gui().Scale), _tintBefore(std::exchange(Gui().Tint, tint)) {
  SetScale(scale);
}
GuiLook::~GuiLook() {
  SetScale(_scaleBefore);
  Gui().Tint = _tintBefore;
}

void DebugConsole::Show(bool show) {
  Gui().Console = show;
  // Removing it first keeps a single registration however often this is called; otherwise each
  // line would be kept several times.
  Log::OnMessage().Remove(KeepLine);
  Log::OnMessage().Add(KeepLine);
}
bool DebugConsole::IsShown() {
  return Gui().Console;
}

}  // namespace engine
