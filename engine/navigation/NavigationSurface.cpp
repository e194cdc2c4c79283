/*
 * Decides which mesh is the active ground and where it comes from. Enabled surfaces stand in one
 * list, whose last entry answers Ground::Active(). When first asked, a surface loads the baked
 * file of its scene if the mark at its head still matches the scene and its templates, and
 * otherwise bakes from the colliders and links that are loaded. Bake() gives mark and mesh
 * together, and IsCurrent() compares the mark alone.
 */
#include "engine/navigation/NavigationSurface.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/assets/TreeReader.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/json/Node.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/text/Format.h"

namespace engine {

REGISTER(NavigationSurface)
REGISTER(NavigationLink)

namespace {

// The last one counts. Never freed: surfaces may end after everything else.
std::vector<NavigationSurface*>& Surfaces() {
  static std::vector<NavigationSurface*>* surfaces = std::make_unique<std::vector<NavigationSurface*>>().release();
  return *surfaces;
}

constexpr std::uint64_t BAKING = 1;  // grows when meshes come out differently

void AddTo(std::uint64_t& hash, std::string_view text) {
  // FNV-1a, carried on from the hash given, so the order of the texts counts. The cast keeps bytes
  // above 127 from spreading their sign over the upper bits.
  for (const char c : text) {
    hash = (hash ^ static_cast<unsigned char>(c)) * 1099511628211u;
  }
}

// What a node and the templates in it say, as far as they hold ground; "" when none does.
class GroundText {
 public:
  std::string Of(const JsonNode& node, const std::string& path) {
    const std::string own = node.Write();
    const std::string inner = Inside(node, path);
    const bool hasGround = std::ranges::any_of(std::array{"Collider\"", "Collider.", "Collider ", "\"Navigation"},
                                               [&](const char* word) { return own.find(word) != own.npos; });
    return hasGround || !inner.empty() ? own + inner : "";
  }

 private:
  std::string Inside(const JsonNode& node, const std::string& path) {
    std::string text;
    if (const std::unique_ptr<AssetFile> file = TreeReader::FileOf(node, path)) {
      // The empty entry is made before the file is parsed, so a template that holds itself ends
      // here instead of recursing without end. It also means that a file is parsed only once.
      if (_files.emplace(file->Path, "").second) {
        std::uint64_t hash = 0;
        const std::string ground = Of(JsonNode::Parse(file->Bytes), file->Path);
        AddTo(hash, ground);
        // Text without ground leaves the hash at 0, and a "0" would count as ground in Of(), which
        // tests for emptiness.
        _files[file->Path] = ground.empty() ? "" : std::to_string(hash);
      }
      text = _files[file->Path];
    }
    for (const auto& [key, value] : node.Members()) {
      text += key.starts_with('@') ? Inside(value, path) : "";
    }
    for (const JsonNode& child : node["children"].Items()) {
      text += Inside(child, path);
    }
    return text;
  }

  std::map<std::string, std::string> _files;
};

// Begins the file. Roots without ground don't count, unless a link may end on one.
std::string MarkOf(const std::string& scene) {
  std::uint64_t hash = 14695981039346656037u + BAKING;
  const bool hasLinks = scene.find("NavigationLink") != std::string::npos;
  GroundText ground;
  for (const JsonNode& root : (scene.empty() ? JsonNode() : JsonNode::Parse(scene))["roots"].Items()) {
    AddTo(hash, ground.Of(root, "Scenes/") + (hasLinks ? root["position"].Write() : ""));
  }
  // Eight raw bytes whatever the scene, so Mesh() can learn from MarkOf({}) how many to cut off.
  std::string mark(sizeof hash, '\0');
  std::memcpy(mark.data(), &hash, sizeof hash);
  return mark;
}

struct Files {
  explicit Files(const std::string& scene)
      : Scene(Assets::Read("Scenes/" + scene, ".scene")), Baked(Assets::Read("Scenes/" + scene, ".navigation")) {}
  bool Match() const { return Scene != nullptr && Baked != nullptr && Baked->Bytes.starts_with(MarkOf(Scene->Bytes)); }

  std::unique_ptr<AssetFile> Scene;
  std::unique_ptr<AssetFile> Baked;
};

}  // namespace

std::shared_ptr<Ground> Ground::Active() {
  return Surfaces().empty() ? nullptr : Surfaces().back()->Mesh();
}

NavigationSurface::~NavigationSurface() {
  std::erase(Surfaces(), this);
}

// Before any agent is enabled.
void NavigationSurface::OnCreated() {
  Component::OnCreated();
  if (Enabled()) {
    Surfaces().push_back(this);
  }
}

void NavigationSurface::OnEnabled() {
  Component::OnEnabled();
  // OnCreated() may have entered it already. One enabled again after OnDisabled() goes to the end,
  // and so becomes the active one.
  if (std::ranges::find(Surfaces(), this) == Surfaces().end()) {
    Surfaces().push_back(this);
  }
}

void NavigationSurface::OnDisabled() {
  std::erase(Surfaces(), this);
  Component::OnDisabled();
}

std::string NavigationSurface::SceneName() const {
  const Scene* scene = Owner().Root()->InScene();
  return scene == nullptr ? "" : scene->Name();
}

std::shared_ptr<Ground> NavigationSurface::Mesh() {
  if (_made) {
    return _ground;
  }
  // Set before the work: when there is no ground, or baking throws, later calls give none at once
  // instead of baking anew.
  _made = true;
  const std::string scene = SceneName();
  if (!scene.empty()) {
    const Files files(scene);
    if (files.Match()) {
      _ground = Ground::FromBytes(files.Baked->Bytes.substr(MarkOf({}).size()));
    } else if (files.Scene != nullptr) {
      Log::Warning("[NavigationSurface] The scene " + scene + " has changed since its ground was baked", this);
    }
  }
  if (_ground == nullptr) {
    _ground = Ground::FromBytes(BakeMesh());
  }
  return _ground;
}

void NavigationSurface::Rebuild() {
  // Agents that still hold the old mesh keep it alive through their shared pointer. If baking
  // throws, the old one stays in use.
  _ground = Ground::FromBytes(BakeMesh());
  _made = true;
}

std::string NavigationSurface::BakeMesh() const {
  std::vector<Vec3> triangles;
  for (const Ref<Collider>& collider : Object::FindAll<Collider>()) {
    const Ref<RigidBody> body = collider->Body();
    // Bodies that physics moves are left out, since the mesh would not follow them.
    if (!collider->Enabled() || collider->IsTrigger() || !_layers.Has(collider->Owner().Layer()) ||
        (body && !body->IsKinematic())) {
      continue;
    }
    const Vec3 size = collider->WorldBounds().Size();
    // One collider this wide would make Ground::Bake() throw for the whole scene, so it alone is
    // skipped. With cells of 0.15 m the limit is 5000 * 0.15 = 750 m.
    if (const float width = std::max(size.x, size.z); width > Ground::WIDEST * _cellSize) {
      Log::Error(Format("[NavigationSurface] {0} is {1} m wide, and no ground: is its layer right?",
                        collider->Owner().ScenePath(), std::lround(width)),
                 this);
      continue;
    }
    const std::vector<Vec3> surface = collider->Triangles();
    triangles.insert(triangles.end(), surface.begin(), surface.end());
  }
  std::vector<Ground::Link> links;
  for (const Ref<NavigationLink>& link : Object::FindAll<NavigationLink>()) {
    if (link->Enabled() && link->End()) {
      links.push_back(
          {link->Owner().Position(), link->End()->Position(), static_cast<int>(link->Type()), link->BothWays()});
    }
  }
  return Ground::Bake(triangles, links, {_agentRadius, _agentHeight, _climb, _slope, _cellSize});
}

std::string NavigationSurface::Bake() const {
  const std::unique_ptr<AssetFile> scene = Assets::Read("Scenes/" + SceneName(), ".scene");
  // The mark comes from the stored scene file, the mesh from the objects loaded now: the scene
  // must be saved first for the two to agree.
  return MarkOf(scene == nullptr ? "" : scene->Bytes) + BakeMesh();
}

bool NavigationSurface::IsCurrent(const std::string& scene) {
  return Files(scene).Match();
}

void NavigationLink::Set(const Ref<Object>& end, LinkType type, bool bothWays) {
  // A mesh already baked keeps the link as it was until it is baked again.
  _end = end;
  _type = type;
  _bothWays = bothWays;
}

}  // namespace engine
