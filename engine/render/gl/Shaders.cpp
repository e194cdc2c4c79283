/*
 * Builds the GLSL texts for meshes, depth, batches, the sky and blurring. Each function joins the
 * version line, the #define lines for the wanted features and a fixed body, so a feature is chosen
 * when the shader is compiled and not while it draws. A vertex and a fragment text fit together
 * only if the names and types of what passes between them agree. Uniform names are a contract with
 * the code that sets them, as Program ignores an unknown name without an error.
 */
#include "engine/render/gl/Shaders.h"

namespace engine::gl {

namespace {

// GLSL wants the version before anything else, so this leads every text. Its line break lets a
// #define follow.
constexpr const char* HEAD = "#version 330 core\n";

// Place holds the rows of the object's transform. With SKINNED, weights that sum to 0.75 leave
// 0.25 of Place in the blend. Each bone takes three of the 1020 rows, so bone numbers must stay
// below 340; the block's 16320 bytes fit the 16384 that GL guarantees. The shadow gap is zero
// where a surface faces the sun. At 60 degrees from it, level ground moves 2 * 0.87 = 1.73 times
// ShadowGap and a wall 0.87 times. ShadowPosition isn't divided by w, so Sunlight must be a
// parallel projection.
constexpr const char* MESH_VERTEX = R"(
layout(location = 0) in vec3 Position;
layout(location = 1) in vec3 Normal;
layout(location = 2) in vec2 Uv;
layout(location = 3) in vec4 Colour;
layout(location = 4) in vec4 Edges;
layout(location = 5) in uvec4 Bones;
layout(location = 6) in vec4 Weights;

uniform mat4 ViewProjection;
uniform mat4 Sunlight;
uniform vec4 Place[3];
uniform vec4 Tint;
uniform float Thickness;
uniform vec3 SunDirection;
uniform float ShadowGap;
#ifdef SKINNED
layout(std140) uniform Pose { vec4 Rows[1020]; };
#endif

out vec3 WorldPosition;
out vec3 WorldNormal;
out vec2 PictureUv;
out vec4 Paint;
out vec4 EdgeDistance;
out vec3 ShadowPosition;

void main() {
  vec4 x = Place[0];
  vec4 y = Place[1];
  vec4 z = Place[2];
#ifdef SKINNED
  // What no bone moves stays at the object's place.
  float rest = 1.0 - dot(Weights, vec4(1.0));
  x *= rest;
  y *= rest;
  z *= rest;
  for (int i = 0; i < 4; ++i) {
    int row = 3 * int(Bones[i]);
    x += Rows[row] * Weights[i];
    y += Rows[row + 1] * Weights[i];
    z += Rows[row + 2] * Weights[i];
  }
#endif
  vec4 point = vec4(Position + Normal * Thickness, 1.0);
  WorldPosition = vec3(dot(x, point), dot(y, point), dot(z, point));
  WorldNormal = vec3(dot(x.xyz, Normal), dot(y.xyz, Normal), dot(z.xyz, Normal));
  PictureUv = Uv;
  Paint = Colour * Tint;
  EdgeDistance = Edges;
  // The more a surface leans away from the sun, the further it must stand back from the shadows, or it shades itself. The
  // ground does so towards the sun, since else things would darken it on their bright side, too. A wall would reach the
  // light above a ledge that way, and does it along its normal.
  vec3 normal = normalize(WorldNormal);
  vec3 toSun = -SunDirection / max(-dot(normal, SunDirection), 0.5);
  vec3 gap = mix(normal, toSun, max(normal.y, 0.0)) * length(cross(normal, SunDirection));
  vec3 clear = WorldPosition + gap * ShadowGap;
  ShadowPosition = (Sunlight * vec4(clear, 1.0)).xyz * 0.5 + 0.5;
  gl_Position = ViewProjection * vec4(WorldPosition, 1.0);
}
)";

// SHADOWS, GRID and RIM act only inside LIT, while fog reaches unlit surfaces too. Four shadow
// reads are averaged and fade out near the map's border: at 0.46 from its centre a shadow has half
// its strength, and outside the map all is open to the sun. LampPlaces.w is a lamp's reach;
// halfway there its light is down to 0.5 * 0.5 = 0.25. LampCount must not exceed 4. The edge line
// is 0.014 wide up to a distance of about 10.8, then widens, and is gone at 72. FogRange.x must be
// below FogRange.y, or smoothstep is undefined.
constexpr const char* MESH_FRAGMENT = R"(
in vec3 WorldPosition;
in vec3 WorldNormal;
in vec2 PictureUv;
in vec4 Paint;
in vec4 EdgeDistance;
in vec3 ShadowPosition;

uniform sampler2D Picture;
uniform sampler2DShadow Shadow;
uniform vec3 Eye;
uniform vec3 SunDirection;
uniform vec3 SunShine;
uniform vec3 AmbientTop;
uniform vec3 AmbientBottom;
uniform vec3 FogColour;
uniform vec2 FogRange;
uniform vec4 LampPlaces[4];
uniform vec3 LampShines[4];
uniform int LampCount;
uniform vec2 Rim;

out vec4 Result;

#ifdef GRID
float Line(vec2 place) {
  vec2 width = max(fwidth(place), 0.001);
  vec2 near = abs(fract(place - 0.5) - 0.5) / width;
  // Fades where lines would lie closer than pixels.
  return (1.0 - min(min(near.x, near.y), 1.0)) * clamp(0.35 / max(width.x, width.y), 0.0, 1.0);
}
#endif

void main() {
  vec4 colour = Paint * texture(Picture, PictureUv);
  vec3 toEye = Eye - WorldPosition;
  float distance = length(toEye);
#ifdef LIT
  vec3 normal = normalize(WorldNormal);
  float lit = 0.0;
  float facing = -dot(normal, SunDirection);
  if (facing > 0.0) {
    lit = facing;
#ifdef SHADOWS
    vec2 border = abs(ShadowPosition.xy - 0.5);
    float inside = 1.0 - smoothstep(0.42, 0.5, max(border.x, border.y));
    if (inside > 0.0 && ShadowPosition.z < 1.0) {
      vec3 place = vec3(ShadowPosition.xy, ShadowPosition.z - 0.00003);
      float soft = 1.3 / float(textureSize(Shadow, 0).x);
      float open = texture(Shadow, place + vec3(-soft, -soft, 0.0)) + texture(Shadow, place + vec3(soft, -soft, 0.0)) +
                   texture(Shadow, place + vec3(-soft, soft, 0.0)) + texture(Shadow, place + vec3(soft, soft, 0.0));
      lit *= mix(1.0, open * 0.25, inside);
    }
#endif
  }
  // What the sun doesn't reach still gets some of it back from all around, more so on its side.
  vec3 light = mix(AmbientBottom, AmbientTop, normal.y * 0.5 + 0.5) + SunShine * (0.9 * lit + 0.06 + 0.08 * facing);
  for (int i = 0; i < LampCount; ++i) {
    vec3 way = LampPlaces[i].xyz - WorldPosition;
    float far = length(way);
    float fade = max(1.0 - far / LampPlaces[i].w, 0.0);
    light += LampShines[i] * fade * fade * max(dot(normal, way / max(far, 0.001)), 0.0);
  }
#ifdef GRID
  vec3 side = abs(normal);
  vec2 place = side.y > 0.7 ? WorldPosition.xz : side.x > side.z ? WorldPosition.zy : WorldPosition.xy;
  vec2 field = mod(floor(place), 2.0);
  colour.rgb *= field.x == field.y ? 1.0 : 0.97;
  colour.rgb *= 1.0 - 0.08 * Line(place);
#endif
  // A bright line along the edges, never thinner than a pixel, that fades with the distance.
  float edge = min(min(EdgeDistance.x, EdgeDistance.y), min(EdgeDistance.z, EdgeDistance.w));
  float width = max(0.014, distance * 0.0013);
  float shine = (1.0 - smoothstep(0.5 * width, 1.5 * width, edge)) * clamp(1.2 - distance / 60.0, 0.0, 1.0);
  // Small faces would be all line.
  float size = min(EdgeDistance.x + EdgeDistance.z, EdgeDistance.y + EdgeDistance.w);
  shine *= clamp(size / (width * 16.0), 0.15, 1.0);
  colour.rgb += (vec3(1.0) - colour.rgb) * shine * 0.35;
  colour.rgb *= light;
#ifdef RIM
  float rim = pow(1.0 - clamp(dot(normal, toEye / distance), 0.0, 1.0), 3.0 / max(Rim.y, 0.1));
  colour.rgb += vec3(0.55, 0.7, 0.85) * rim * Rim.x * 0.6;
#endif
#endif
  colour.rgb = mix(colour.rgb, FogColour, smoothstep(FogRange.x, FogRange.y, distance) * 0.85);
  Result = colour;
}
)";

// Writes no colour, yet the depth of each fragment is still stored. It reads no inputs, so what
// the vertex stage puts out is simply dropped.
constexpr const char* DEPTH_FRAGMENT = R"(
void main() {}
)";

// There is no transform per object here: positions must already be in the space that
// ViewProjection starts from. ClipFrame holds two rows that turn a position into the flat
// coordinates in which the clip area is measured.
constexpr const char* BATCH_VERTEX = R"(
layout(location = 0) in vec3 Position;
layout(location = 1) in vec2 Uv;
layout(location = 2) in vec4 Colour;

uniform mat4 ViewProjection;
uniform vec4 ClipFrame[2];

out vec2 PictureUv;
out vec4 Paint;
out vec2 ClipPosition;

void main() {
  vec4 point = vec4(Position, 1.0);
  PictureUv = Uv;
  Paint = Colour;
  ClipPosition = vec2(dot(ClipFrame[0], point), dot(ClipFrame[1], point));
  gl_Position = ViewProjection * point;
}
)";

// The noise is centred on zero before it is added, so it doesn't brighten the picture on average,
// and Factors of zero leave the colour as it was. ClipArea holds the low corner in xy and the high
// one in zw. With an area from 0 to 10 and a softness of 2, a point at (1, 5) is 1 inside, so its
// alpha is halved. The tiny lower bound on the softness avoids a division by zero and gives a hard
// edge.
constexpr const char* BATCH_FRAGMENT = R"(
in vec2 PictureUv;
in vec4 Paint;
in vec2 ClipPosition;

uniform sampler2D Picture;
uniform vec4 Tint;
uniform vec4 ClipArea;
uniform vec2 ClipSoftness;
uniform float TimeValue;
uniform vec3 Factors;

out vec4 Result;

#ifdef NOISE
float Noise(vec2 place) {
  return fract(sin(dot(place, vec2(12.9898, 78.233))) * 43758.5453);
}
#endif

void main() {
  vec4 colour = Paint * Tint * texture(Picture, PictureUv);
#ifdef NOISE
  float grain = Noise(floor(PictureUv * 160.0) + floor(TimeValue * 24.0));
  float band = 0.5 + 0.5 * sin(PictureUv.y * 90.0 + TimeValue * 6.0);
  colour.rgb += (grain - 0.5) * Factors.x + (band - 0.5) * Factors.y;
  colour.a *= 1.0 - grain * Factors.z;
#endif
#ifdef CLIPPED
  vec2 inside = min(ClipPosition - ClipArea.xy, ClipArea.zw - ClipPosition);
  if (min(inside.x, inside.y) < 0.0) discard;
  vec2 soft = clamp(inside / max(ClipSoftness, vec2(0.00001)), 0.0, 1.0);
  colour.a *= soft.x * soft.y;
#endif
  Result = colour;
}
)";

// One triangle that covers the screen, without any buffer.
constexpr const char* SCREEN_VERTEX = R"(
out vec2 ScreenUv;

void main() {
  ScreenUv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
  gl_Position = vec4(ScreenUv * 2.0 - 1.0, 1.0, 1.0);
}
)";

// Axes[2] is the view direction at the centre of the screen; the other two are added in full at
// its edges, so their lengths must carry the field of view and the aspect. SunDirection points
// away from the sun, hence the minus. The power of 900 draws the disc and that of 12 the glow: 10
// degrees off the sun the first is almost nothing, the second still about 0.83.
constexpr const char* SKY_FRAGMENT = R"(
in vec2 ScreenUv;
uniform vec3 Axes[3];
uniform vec3 SkyTop;
uniform vec3 SkyHorizon;
uniform vec3 Ground;
uniform vec3 SunDirection;
uniform vec3 SunShine;
out vec4 Result;

void main() {
  vec2 place = ScreenUv * 2.0 - 1.0;
  vec3 way = normalize(Axes[0] * place.x + Axes[1] * place.y + Axes[2]);
  vec3 colour = mix(SkyHorizon, SkyTop, smoothstep(0.0, 0.55, way.y));
  colour = mix(colour, Ground, (1.0 - smoothstep(-0.25, 0.0, way.y)) * 0.6);
  float sun = max(-dot(way, SunDirection), 0.0);
  colour += SunShine * (pow(sun, 900.0) * 1.5 + pow(sun, 12.0) * 0.16);
  Result = vec4(colour, 1.0);
}
)";

// Blurs along Step only, so a full blur takes one pass across and one down. With Step one texel
// long, the offsets fall between texels, and linear filtering makes each read a blend of two: five
// reads cover nine texels. The weights sum to 0.227 + 2 * 0.316 + 2 * 0.0705 = 1, which keeps the
// brightness.
constexpr const char* BLUR_FRAGMENT = R"(
in vec2 ScreenUv;
uniform sampler2D Picture;
uniform vec2 Step;
out vec4 Result;

void main() {
  vec4 sum = texture(Picture, ScreenUv) * 0.227;
  sum += (texture(Picture, ScreenUv + Step * 1.385) + texture(Picture, ScreenUv - Step * 1.385)) * 0.316;
  sum += (texture(Picture, ScreenUv + Step * 3.231) + texture(Picture, ScreenUv - Step * 3.231)) * 0.0705;
  Result = sum;
}
)";

// Returns an empty string for an unwanted feature, so its #ifdef parts drop out.
std::string Define(bool wanted, const char* name) {
  return wanted ? std::string("#define ") + name + "\n" : std::string();
}

}  // namespace

// With skinned, the program has a Pose block, which needs a uniform buffer bound when it draws.
std::string MeshVertexShader(bool skinned) {
  return HEAD + Define(skinned, "SKINNED") + MESH_VERTEX;
}

// Features come from the shader's name, with upper and lower case told apart. "Lit/Grid" gets LIT
// and GRID, a name with "Rim" anywhere gets RIM, and an unknown name is plainly lit.
std::string MeshFragmentShader(const std::string& shader, bool shadows) {
  const bool lit = !shader.starts_with("Unlit");
  return HEAD + Define(lit, "LIT") + Define(shadows, "SHADOWS") +
         Define(shader.find("Rim") != std::string::npos, "RIM") + Define(shader == "Lit/Grid", "GRID") + MESH_FRAGMENT;
}

std::string DepthFragmentShader() {
  // Two plain character pointers can't be added, so one must become a string first.
  return std::string(HEAD) + DEPTH_FRAGMENT;
}

std::string BatchVertexShader() {
  return std::string(HEAD) + BATCH_VERTEX;
}

// Only the exact name "Unlit/Noise" adds noise; any other draws the tinted picture. Without
// clipped, the clip uniforms have no effect.
std::string BatchFragmentShader(const std::string& shader, bool clipped) {
  return HEAD + Define(shader == "Unlit/Noise", "NOISE") + Define(clipped, "CLIPPED") + BATCH_FRAGMENT;
}

// Vertices 0, 1 and 2 land at (-1, -1), (3, -1) and (-1, 3), so the screen lies within the
// triangle and ScreenUv runs from 0 to 1 across it. Its depth is that of the far plane, so a depth
// test of "less" against a cleared buffer would reject it.
std::string ScreenVertexShader() {
  return std::string(HEAD) + SCREEN_VERTEX;
}

// Takes ScreenUv as input, so it is linked with ScreenVertexShader, as is the blur.
std::string SkyFragmentShader() {
  return std::string(HEAD) + SKY_FRAGMENT;
}

std::string BlurFragmentShader() {
  return std::string(HEAD) + BLUR_FRAGMENT;
}

}  // namespace engine::gl
