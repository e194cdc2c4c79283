/*
 * Draws views with OpenGL: first the shadow map, then solid items, the sky, transparent items and
 * at last the blur. Views without a target go to a screen buffer, which may hold several samples a
 * point; Present resolves it and hands it on to be shown. Programs are made on first use and kept
 * by key, while _store supplies buffers, textures and targets. The methods share the GL state, so
 * those that change culling, depth or blending for a while put it back for the next item.
 */
#include "engine/render/gl/GlDevice.h"

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/render/Material.h"
#include "engine/render/gl/Shaders.h"

namespace engine::gl {

namespace {

// What the player's quality levels show: shadows from a map of this size, and so many samples of each point.
struct Quality {
  // 0 draws no shadows.
  int ShadowSize;
  // 0 means an ordinary buffer without multisampling.
  int Samples;
};
constexpr Quality QUALITIES[] = {{0, 0}, {1024, 0}, {1024, 2}, {2048, 4}};

const Quality& CurrentQuality() {
  // Levels past the end of the table get its last row.
  return QUALITIES[std::min<std::size_t>(static_cast<std::size_t>(App::QualityLevel()), std::size(QUALITIES) - 1)];
}

constexpr float SHADOW_REACH = 32;  // metres around the middle of the view
constexpr float SHADOW_GAP = 2;     // points of the map by which surfaces stand back from it
// Room for 340 bones of three rows with 16 bytes each, 16320 bytes in all. That stays below the
// 16384 that OpenGL guarantees for a uniform block. It must change together with MOST_BONES.
constexpr GLsizeiptr POSE_BYTES = 1020 * 16;
constexpr std::size_t MOST_BONES = 340;

Matrix Rigid(const Vec3& position, const Quat& rotation) {
  return Matrix::Pose(position, rotation, Vec3::One());
}

// Whether the processor draws, for want of a graphics card.
bool IsSoftware(std::string_view driver) {
  return driver.starts_with("llvmpipe") || driver.starts_with("softpipe") || driver.starts_with("SWR");
}

}  // namespace

GlDevice::GlDevice(std::function<void(int, int)> show) : _show(std::move(show)) {
  const std::string driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  App::SetMemory(App::SystemMemoryMb(), App::GraphicsMemoryMb(), driver);
  // Smooth edges would take a processor longer than all the rest.
  if (!IsSoftware(driver)) {
    glGetIntegerv(GL_MAX_SAMPLES, &_mostSamples);
  }
  // Triangles that run clockwise on the screen are front faces; all culling here counts on it.
  glFrontFace(GL_CW);
  // The core profile draws nothing without a vertex array, even when the shader reads no vertex
  // data, as for the sky and the blur.
  glGenVertexArrays(1, &_empty);
  glGenBuffers(1, &_pose);
  glBindBuffer(GL_UNIFORM_BUFFER, _pose);
  glBufferData(GL_UNIFORM_BUFFER, POSE_BYTES, nullptr, GL_STREAM_DRAW);
  // Point 0 is where Find connects the Pose block of each program that has one. The binding is to
  // the buffer's name, so SetPose can renew the storage without binding it again.
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, _pose);

  glGenTextures(1, &_shadowMap);
  glBindTexture(GL_TEXTURE_2D, _shadowMap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  // Reading the map answers a comparison with the given depth instead of the depth itself, and
  // linear filtering then softens the edge between lit and dark.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
  glGenFramebuffers(1, &_shadowFrame);
  glBindFramebuffer(GL_FRAMEBUFFER, _shadowFrame);
  // The texture has no storage yet; ResizeShadows gives it some before the first shadows are
  // drawn.
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _shadowMap, 0);
  // There is no colour attachment, and OpenGL 3.3 takes the frame as complete only when no colour
  // buffer is named for drawing or reading.
  glDrawBuffer(GL_NONE);
  glReadBuffer(GL_NONE);
  ResizeScreen();
}

// The context in which these were made must still be current.
GlDevice::~GlDevice() {
  glDeleteFramebuffers(1, &_screen);
  glDeleteFramebuffers(1, &_shadowFrame);
  glDeleteRenderbuffers(1, &_screenColour);
  glDeleteRenderbuffers(1, &_screenDepth);
  glDeleteTextures(1, &_shadowMap);
  glDeleteBuffers(1, &_pose);
  glDeleteVertexArrays(1, &_empty);
}

// Called by each Draw and Present, so a new window size or quality level takes effect without a
// notice. When nothing has changed it returns at once; otherwise the old picture is lost and the
// buffers start black.
void GlDevice::ResizeScreen() {
  const int width = std::max(App::ScreenWidth(), 1);
  const int height = std::max(App::ScreenHeight(), 1);
  // The quality level asks, but the driver's limit decides: 4 wanted and 2 possible give 2.
  const int samples = std::min(_mostSamples, CurrentQuality().Samples);
  if (width == _width && height == _height && samples == _samples) {
    return;
  }
  _width = width;
  _height = height;
  _samples = samples;
  if (_screen == 0) {
    glGenFramebuffers(1, &_screen);
    glGenRenderbuffers(1, &_screenColour);
    glGenRenderbuffers(1, &_screenDepth);
  }
  glBindRenderbuffer(GL_RENDERBUFFER, _screenColour);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, _samples, GL_RGBA8, width, height);
  glBindRenderbuffer(GL_RENDERBUFFER, _screenDepth);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, _samples, GL_DEPTH_COMPONENT24, width, height);
  glBindFramebuffer(GL_FRAMEBUFFER, _screen);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _screenColour);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _screenDepth);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  // A new image object, because the store finds the resolved target by it, and that target must
  // have the new size.
  _shown = std::make_shared<Image>();
  _shown->Width = width;
  _shown->Height = height;
}

// Leaves the finished picture of the screen bound for reading, which Present, Read and Blur rely
// on. Without multisampling that is the screen buffer itself, else a plain copy of it.
void GlDevice::Resolve() {
  if (_samples == 0) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _screen);
    return;
  }
  // Asked for before the frames are bound, since making a target binds it.
  const GLuint shown = _store.Target(_shown).Frame;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _screen);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, shown);
  // Source and destination have the same size because OpenGL 3.3 can't scale while it resolves
  // samples.
  glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, shown);
}

void GlDevice::Present() {
  // If the size has changed since the last Draw, this shows one black frame of the new size.
  ResizeScreen();
  Resolve();
  _show(_width, _height);
  _store.Sweep();
}

// Without a target the screen is read. The area is taken as it is, so the caller must keep it
// inside the picture, as RenderTarget::Read does. Rows come from the bottom, the same order as in
// Image.
std::vector<std::uint8_t> GlDevice::Read(const std::shared_ptr<Image>& target, int x, int y, int width, int height) {
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4);
  if (target != nullptr) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _store.Target(target).Frame);
  } else {
    Resolve();
  }
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

// The key must name everything that make depends on, because make runs only when the key is new.
// The program is in use on return, so the caller can set its values straight away.
Program& GlDevice::Find(const std::string& key, const std::function<std::unique_ptr<Program>()>& make) {
  std::unique_ptr<Program>& program = _programs[key];
  if (program == nullptr) {
    program = make();
    program->Use();
    // Texture units 0 and 1, as DrawMesh binds them. A program keeps its values, so once is
    // enough.
    program->Set("Picture", 0);
    program->Set("Shadow", 1);
    const GLuint block = glGetUniformBlockIndex(program->Id(), "Pose");
    if (block != GL_INVALID_INDEX) {
      glUniformBlockBinding(program->Id(), block, 0);
    }
  }
  program->Use();
  return *program;
}

GlDevice::Frame GlDevice::Begin(const View& view) {
  Frame frame{_screen, _width, _height};
  if (view.Target != nullptr) {
    frame = {_store.Target(view.Target).Frame, view.Target->Width, view.Target->Height};
  }
  glBindFramebuffer(GL_FRAMEBUFFER, frame.Id);
  glViewport(0, 0, frame.Width, frame.Height);
  // Clearing the depth obeys this mask, so it must be on first.
  glDepthMask(GL_TRUE);
  if (view.Clear == ClearMode::Colour) {
    const Colour& c = view.Background;
    glClearColor(c.r, c.g, c.b, c.a);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  // For a sky only the depth is cleared here; DrawSky paints the colour later, where no solid item
  // stands.
  if (view.Clear != ClearMode::Nothing) {
    glClear(GL_DEPTH_BUFFER_BIT);
  }
  return frame;
}

void GlDevice::Draw(const View& view, const DrawList& list) {
  ResizeScreen();
  // Programs hold the values of the last view, so each must get those of this one on its first
  // use.
  _prepared.clear();
  _viewProjection = view.Lens * Projection(view.Eye.Inverse());
  // Before Begin, since it binds its own frame and viewport. It also decides _shadows, by which
  // the mesh programs are chosen.
  DrawShadows(view, list);
  const Frame frame = Begin(view);
  glEnable(GL_CULL_FACE);
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glDisable(GL_BLEND);
  const auto draw = [&](const DrawItem& item) {
    // Skipped here but not in DrawShadows, so an item out of view still throws its shadow into it.
    if (!item.Seen) {
      return;
    }
    const bool additive = item.Additive || (item.Paint != nullptr && item.Paint->Shader() == "Unlit/Additive");
    // Adding leaves the alpha of the target as it was. Ordinary blending builds it up, so 0.5 over
    // 0.5 gives 0.75.
    additive ? glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE)
             : glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    item.Triangles != nullptr ? DrawBatch(item) : DrawMesh(view, list, item);
  };
  const auto isSolid = [](const DrawItem& item) { return !item.Transparent; };
  // The list must come with the solid items first: everything from the first transparent one on is
  // blended and writes no depth.
  const auto transparent = std::find_if_not(list.Items.begin(), list.Items.end(), isSolid);
  std::for_each(list.Items.begin(), transparent, draw);
  // Only where nothing solid stands.
  glDepthMask(GL_FALSE);
  // After the solid items, so that hidden sky costs little, and before the transparent ones, which
  // need it behind them to blend with.
  if (view.Clear == ClearMode::Sky) {
    DrawSky(view);
  }
  glEnable(GL_BLEND);
  std::for_each(transparent, list.Items.end(), draw);
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
  if (view.Blur > 0) {
    Blur(frame, view.Blur);
  }
}

void GlDevice::SetPose(const DrawList& list, const DrawItem& item) {
  // Kept between calls to save an allocation for each item.
  static thread_local std::vector<float> rows;
  rows.clear();
  // Bones past the 340th are left out, as the buffer has no room for them.
  const std::size_t count = std::min<std::size_t>(item.BoneCount, MOST_BONES);
  for (std::size_t i = item.FirstBone; i < item.FirstBone + count; ++i) {
    const Matrix& m = list.Bones[i];
    // The matrix by rows, 12 floats for each bone. The fourth row would be 0, 0, 0, 1 and is left
    // out.
    rows.insert(rows.end(), {m.AxisX.x, m.AxisY.x, m.AxisZ.x, m.Origin.x, m.AxisX.y, m.AxisY.y, m.AxisZ.y, m.Origin.y,
                             m.AxisX.z, m.AxisY.z, m.AxisZ.z, m.Origin.z});
  }
  glBindBuffer(GL_UNIFORM_BUFFER, _pose);
  // Fresh storage for each item: earlier draws may still be waiting to read the old poses, and
  // writing over them would make the driver wait.
  glBufferData(GL_UNIFORM_BUFFER, POSE_BYTES, nullptr, GL_STREAM_DRAW);
  glBufferSubData(GL_UNIFORM_BUFFER, 0, static_cast<GLsizeiptr>(rows.size() * sizeof(float)), rows.data());
}

void GlDevice::ResizeShadows(int size) {
  if (size != _shadowSize) {
    _shadowSize = size;
    glBindTexture(GL_TEXTURE_2D, _shadowMap);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, size, size, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr);
  }
}

void GlDevice::DrawShadows(const View& view, const DrawList& list) {
  const auto casts = [](const DrawItem& item) { return item.CastsShadow; };
  const int size = CurrentQuality().ShadowSize;
  // MeshProgram reads this later for the shader variant and the gap. Without casters the map isn't
  // touched and the meshes use programs without shadows.
  _shadows = size > 0 && std::any_of(list.Items.begin(), list.Items.end(), casts);
  if (!_shadows) {
    return;
  }
  ResizeShadows(size);
  glBindFramebuffer(GL_FRAMEBUFFER, _shadowFrame);
  glViewport(0, 0, size, size);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  // Moves in whole points of the map, so that edges don't crawl while the camera moves.
  const Quat sun = Quat::LookAlong(view.SunDirection);
  // The map is centred 22.4 metres ahead of the eye, as what lies behind it needs few shadows. The
  // inverse turns the place into the sun's own axes, where x and y run along the map.
  const Vec3 middle = sun.Inverse() * (view.Eye.Origin + view.Eye.AxisZ * (SHADOW_REACH * 0.7f));
  // 64 metres over 1024 points make 0.0625 metres a point.
  const float point = 2 * SHADOW_REACH / static_cast<float>(size);
  // At 0.0625 a point, 10.1 becomes 10.0625. The depth along the light needs no snapping, as it
  // doesn't move the points.
  const Vec3 snapped(std::floor(middle.x / point) * point, std::floor(middle.y / point) * point, middle.z);
  constexpr float DEPTH = 90;
  // The sun's eye stands 90 metres back from the middle and sees 180 deep, so things up to 90
  // metres before or behind the middle are in the map.
  _sunlight = Projection::Orthographic(SHADOW_REACH, 1, 0, 2 * DEPTH) *
              Projection(Rigid(sun * (snapped - Vec3(0, 0, DEPTH)), sun).Inverse());

  glEnable(GL_DEPTH_TEST);
  glDisable(GL_BLEND);
  glEnable(GL_CULL_FACE);
  glEnable(GL_POLYGON_OFFSET_FILL);
  // Pushes the stored depth a little away from the light, else surfaces would shade themselves in
  // stripes.
  glPolygonOffset(1.5f, 2);
  for (const DrawItem& item : list.Items) {
    // Batches have no mesh and so throw no shadow.
    if (!item.CastsShadow || item.Transparent || item.Mesh == nullptr) {
      continue;
    }
    const bool skinned = item.BoneCount > 0;
    Program& program = Find(skinned ? "shadow skinned" : "shadow", [skinned] {
      return std::make_unique<Program>(MeshVertexShader(skinned), DepthFragmentShader());
    });
    program.Set("ViewProjection", _sunlight);
    program.SetRows("Place", item.Place, 3);
    if (skinned) {
      SetPose(list, item);
    }
    const Buffers& buffers = _store.Of(item.Mesh);
    glBindVertexArray(buffers.Array);
    glDrawElements(GL_TRIANGLES, buffers.Count, GL_UNSIGNED_INT, nullptr);
  }
  // Left on, it would shift the depth of the meshes drawn next.
  glDisable(GL_POLYGON_OFFSET_FILL);
}

void GlDevice::DrawSky(const View& view) {
  Program& program = Find("sky", [] { return std::make_unique<Program>(ScreenVertexShader(), SkyFragmentShader()); });
  // From the middle of the view to its right and upper borders.
  const Projection back = view.Lens.Inverse();
  const Vec3 corner = back.Point({1, 1, 1});
  // Scales the corner to a depth of 1: (80, 45, 100) gives 0.8 to the right and 0.45 up. The lower
  // bound keeps the division away from zero.
  const Vec3 way = corner / std::max(corner.z, 0.001f);
  program.Set("Axes[0]", view.Eye.AxisX * way.x);
  program.Set("Axes[1]", view.Eye.AxisY * way.y);
  program.Set("Axes[2]", view.Eye.AxisZ);
  program.SetRgb("SkyTop", view.SkyTop);
  program.SetRgb("SkyHorizon", view.SkyHorizon);
  program.SetRgb("Ground", view.Ground);
  program.Set("SunDirection", view.SunDirection);
  program.SetRgb("SunShine", view.SunShine);
  glDisable(GL_CULL_FACE);
  glBindVertexArray(_empty);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  glEnable(GL_CULL_FACE);
}

Program& GlDevice::MeshProgram(const View& view, const std::string& shader, bool skinned) {
  // Each mix of shader, skinning and shadows is a program of its own, with keys such as "Lit
  // skinned shadowed".
  Program& program = Find(shader + (skinned ? " skinned" : "") + (_shadows ? " shadowed" : ""), [&] {
    return std::make_unique<Program>(MeshVertexShader(skinned), MeshFragmentShader(shader, _shadows));
  });
  // What follows is the same for the whole view, so it is set once for each program and view.
  // Values of single items belong in DrawMesh instead.
  if (std::find(_prepared.begin(), _prepared.end(), &program) != _prepared.end()) {
    return program;
  }
  _prepared.push_back(&program);
  program.Set("ViewProjection", _viewProjection);
  program.Set("Sunlight", _sunlight);
  program.Set("Eye", view.Eye.Origin);
  program.Set("SunDirection", view.SunDirection);
  // Two points of the map in metres: 0.125 for 1024 points, 0.0625 for 2048.
  program.Set("ShadowGap", _shadows ? SHADOW_GAP * 2 * SHADOW_REACH / static_cast<float>(_shadowSize) : 0);
  program.SetRgb("SunShine", view.SunShine);
  program.SetRgb("AmbientTop", view.AmbientTop);
  program.SetRgb("AmbientBottom", view.AmbientBottom);
  program.SetRgb("FogColour", view.SkyHorizon);
  program.Set("FogRange", Vec2(view.FogStart, view.FogEnd));
  int lamps = 0;
  for (const LampLight& lamp : view.Lamps) {
    // Lamps without a range take no index, so the used places stay without holes: ranges of 5, 0
    // and 8 fill [0] and [1], and LampCount is 2.
    if (lamp.Range > 0) {
      const std::string place = "[" + std::to_string(lamps++) + "]";
      program.Set(("LampPlaces" + place).c_str(), lamp.Position.x, lamp.Position.y, lamp.Position.z, lamp.Range);
      program.SetRgb(("LampShines" + place).c_str(), lamp.Shine);
    }
  }
  program.Set("LampCount", lamps);
  return program;
}

void GlDevice::DrawMesh(const View& view, const DrawList& list, const DrawItem& item) {
  static const std::string plain = "Lit";
  const bool skinned = item.BoneCount > 0;
  Program& program = MeshProgram(view, item.Paint != nullptr ? item.Paint->Shader() : plain, skinned);
  Colour tint = item.Tint;
  std::shared_ptr<Image> picture;
  float outline = 0;
  if (item.Paint != nullptr) {
    tint = tint * item.Paint->MainColour();
    if (const Ref<Texture> texture = item.Paint->MainTexture()) {
      picture = texture->Pixels();
    }
    program.Set("Rim", Vec2(item.Paint->GetFloat("_RimPower"), item.Paint->GetFloat("_RimShift")));
    outline = item.Paint->GetFloat("_Outline");
  }
  program.SetRows("Place", item.Place, 3);
  program.Set("Tint", tint);
  // Set back for each item, since an outline drawn before leaves its thickness in the program.
  program.Set("Thickness", 0.0f);
  if (skinned) {
    SetPose(list, item);
  }
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, _shadowMap);
  // Unit 0 stays the active one, for the picture and for what is bound later.
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, _store.Texture(picture, true));
  const Buffers& buffers = _store.Of(item.Mesh);
  glBindVertexArray(buffers.Array);
  glDrawElements(GL_TRIANGLES, buffers.Count, GL_UNSIGNED_INT, nullptr);
  if (outline > 0) {
    // The mesh again, thicker and from the inside.
    program.Set("Thickness", outline);
    program.Set("Tint", Colour(0.1f, 0.1f, 0.12f));
    // With the front faces culled, only the inner side of the thicker mesh is drawn. The depth
    // test hides it behind the mesh itself, so that just a rim around it remains.
    glCullFace(GL_FRONT);
    glDrawElements(GL_TRIANGLES, buffers.Count, GL_UNSIGNED_INT, nullptr);
    // Culling back faces is what the next items expect.
    glCullFace(GL_BACK);
  }
}

void GlDevice::DrawBatch(const DrawItem& item) {
  const Batch& batch = *item.Triangles;
  // Every shader but the noise is drawn as "Unlit", also the additive one, whose difference lies
  // in the blending that Draw has set.
  const std::string kind =
      item.Paint != nullptr && item.Paint->Shader() == "Unlit/Noise" ? item.Paint->Shader() : "Unlit";
  Program& program = Find("batch " + kind + (batch.Clipped ? " clipped" : ""), [&] {
    return std::make_unique<Program>(BatchVertexShader(), BatchFragmentShader(kind, batch.Clipped));
  });
  // No Place is set: the vertices of a batch are already in the world.
  program.Set("ViewProjection", _viewProjection);
  program.Set("Tint", item.Paint != nullptr ? item.Tint * item.Paint->MainColour() : item.Tint);
  if (batch.Clipped) {
    const Rectangle& area = batch.ClipArea;
    // The inverse takes a point from the world into the frame of the clip area; two rows are
    // enough, as only x and y are compared.
    program.SetRows("ClipFrame", batch.ClipFrame.Inverse(), 2);
    program.Set("ClipArea", area.x, area.y, area.Right(), area.Top());
    program.Set("ClipSoftness", batch.ClipSoftness);
  }
  if (item.Paint != nullptr && kind == "Unlit/Noise") {
    program.Set("TimeValue", item.Paint->GetFloat("_TimeValue"));
    program.Set("Factors", Vec3(item.Paint->GetFloat("_Factor1"), item.Paint->GetFloat("_Factor2"),
                                item.Paint->GetFloat("_Factor3")));
  }
  // Batches that don't test depth show through everything drawn before them.
  batch.TestDepth ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
  // Flat pictures and text are to be seen from behind too.
  glDisable(GL_CULL_FACE);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, _store.Texture(batch.Picture, false));
  const Buffers& buffers = _store.Of(item.Triangles);
  glBindVertexArray(buffers.Array);
  glDrawElements(GL_TRIANGLES, buffers.Count, GL_UNSIGNED_INT, nullptr);
  // Back to what meshes need, whatever this batch has asked for.
  glEnable(GL_CULL_FACE);
  glEnable(GL_DEPTH_TEST);
}

void GlDevice::Blur(const Frame& frame, float strength) {
  // At a quarter of the size it is soft and cheap.
  const int width = std::max(frame.Width / 4, 1);
  const int height = std::max(frame.Height / 4, 1);
  for (std::shared_ptr<Image>& image : _small) {
    // The two small images are kept while the size holds; a frame of 1920 by 1080 needs 480 by
    // 270.
    if (image == nullptr || image->Width != width || image->Height != height) {
      image = std::make_shared<Image>();
      image->Width = width;
      image->Height = height;
    }
  }
  // Made first, since making one binds it.
  const Surface& first = _store.Target(_small[0]);
  const Surface& second = _store.Target(_small[1]);
  // The screen may hold several samples a point, which can't be scaled down in one blit, so it is
  // resolved first.
  if (frame.Id == _screen) {
    Resolve();
  } else {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame.Id);
  }
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, first.Frame);
  glBlitFramebuffer(0, 0, frame.Width, frame.Height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);

  Program& program = Find("blur", [] { return std::make_unique<Program>(ScreenVertexShader(), BlurFragmentShader()); });
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glBindVertexArray(_empty);
  glActiveTexture(GL_TEXTURE0);
  // Reads one picture and writes another. The two must differ, since a texture can't be read while
  // it is drawn to.
  const auto pass = [&](const Surface& from, GLuint to, int toWidth, int toHeight, const Vec2& step) {
    glBindFramebuffer(GL_FRAMEBUFFER, to);
    glViewport(0, 0, toWidth, toHeight);
    glBindTexture(GL_TEXTURE_2D, from.Texture);
    program.Set("Step", step);
    glDrawArrays(GL_TRIANGLES, 0, 3);
  };
  // A step of one point of the small picture is 1 / width in texture coordinates, so strength
  // counts in such points.
  const Vec2 across(strength / static_cast<float>(width), 0);
  const Vec2 up(0, strength / static_cast<float>(height));
  // Each round blurs sideways into the second picture and upwards back into the first, which costs
  // far less than a square of samples. The second round reaches wider, and the result ends in the
  // first picture.
  for (const float wider : {0.4f, 0.9f}) {
    pass(first, second.Frame, width, height, across * wider);
    pass(second, first.Frame, width, height, up * wider);
  }
  // With no step the samples don't spread, so this pass only enlarges the result onto the whole
  // frame.
  pass(first, frame.Id, frame.Width, frame.Height, {});
}

}  // namespace engine::gl
