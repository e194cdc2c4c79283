#include "engine/scenes/Scenes.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

std::string PathOf(std::string_view name) {
  return "Scenes/" + std::string(name);
}

// A failing handler doesn't keep the change from going on.
template <class... Args>
void Raise(const Event<Args...>& event, std::type_identity_t<Args>... args) {
  Guarded([&] { event(args...); });
}

}  // namespace

struct Scenes::Request {
  std::string Name;
  LoadMode Mode;
  std::shared_ptr<SceneOperation> Operation;
  std::vector<std::unique_ptr<Object>> Roots;  // built, and waiting for their activation
};

std::unique_ptr<Scenes::Request>& Scenes::Requested() {
  static std::unique_ptr<Request> request;
  return request;
}

const FrameHook Scenes::AT_FRAME_END(Frame::Stage::SceneChange, Change);

bool Scenes::Exists(std::string_view name) {
  return Assets::Has(PathOf(name));
}

void Scenes::Load(std::string_view name, LoadMode mode) {
  LoadAsync(name, mode);
}

std::shared_ptr<SceneOperation> Scenes::LoadAsync(std::string_view name, LoadMode mode) {
  auto operation = std::make_shared<SceneOperation>();
  if (Exists(name)) {
    // A request that this one replaces never activates and never notifies.
    Requested() = std::make_unique<Request>(Request{std::string(name), mode, operation, {}});
  } else {
    Log::Error("There is no scene " + std::string(name));
    operation->_done = true;
  }
  return operation;
}

void Scenes::Change() {
  if (Requested() == nullptr) {
    return;
  }
  // Reading comes first: a scene that can't be read costs nothing of the old one.
  if (Requested()->Operation->_progress == 0 && !ReadRoots(*Requested())) {
    const std::unique_ptr<Request> failed = std::move(Requested());
    failed->Operation->_done = true;
    return;
  }
  if (!Requested()->Operation->AllowActivation()) {
    return;
  }
  // Taken out first: handlers may ask for the next scene.
  const std::unique_ptr<Request> request = std::move(Requested());
  Scene& scene = Scene::Open(request->Name);
  if (request->Mode == LoadMode::Single) {
    Replace(scene);
  }
  scene.Adopt(std::move(request->Roots));
  request->Operation->_progress = 1;
  request->Operation->_done = true;
  Raise(OnLoaded(), scene, request->Mode);
}

bool Scenes::ReadRoots(Request& request) {
  const std::unique_ptr<AssetFile> file = Assets::Read(PathOf(request.Name), ".scene");
  if (file == nullptr) {
    Log::Error("There is no scene " + request.Name);
    return false;
  }
  try {
    request.Roots = TemplateReader::ReadScene(file->Bytes, file->FullPath);
  } catch (const std::exception& error) {
    Log::Error(file->FullPath + ": " + error.what());
    return false;
  }
  request.Operation->_progress = 0.9f;
  return true;
}

// The old scenes are gone when they are named to the handlers, so these get stand-ins of the same name.
void Scenes::Replace(Scene& next) {
  Scene active(Scene::Active().Name());
  for (Scene* old : Scene::Loaded()) {
    if (old != &next) {
      Scene gone(old->Name());
      Scene::Close(*old);
      Scene::MakeActive(next);  // what handlers make now belongs there
      Raise(OnUnloaded(), gone);
    }
  }
  Raise(OnActiveChanged(), active, next);
}

Event<Scene&, LoadMode>& Scenes::OnLoaded() {
  static Event<Scene&, LoadMode> event;
  return event;
}
Event<Scene&>& Scenes::OnUnloaded() {
  static Event<Scene&> event;
  return event;
}
Event<Scene&, Scene&>& Scenes::OnActiveChanged() {
  static Event<Scene&, Scene&> event;
  return event;
}

}  // namespace engine
