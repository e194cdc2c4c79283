#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

struct FrameHook;

enum class LoadMode { Single, Additive };

// A scene on its way; awaitable.
class SceneOperation : public Wait {
 public:
  // Stops at 0.9 while activation is held.
  float Progress() const { return _progress; }
  bool Done() const { return _done; }
  bool KeepWaiting() override { return !_done; }
  bool AllowActivation() const { return _allow; }
  void SetAllowActivation(bool allow) { _allow = allow; }

 private:
  friend class Scenes;
  float _progress = 0;
  bool _done = false;
  bool _allow = true;
};

// Every load is only requested: the caller goes on in the old scene, the change happens at the end of the frame. The
// last request of a frame wins.
class Scenes {
 public:
  // Unknown name: an error line, and the scene stays.
  static void Load(std::string_view name, LoadMode mode = LoadMode::Single);
  static std::shared_ptr<SceneOperation> LoadAsync(std::string_view name, LoadMode mode = LoadMode::Single);
  static Scene& Active() { return Scene::Active(); }
  static std::vector<Scene*> Loaded() { return Scene::Loaded(); }
  // The files "Scenes/<name>" below the asset roots.
  static bool Exists(std::string_view name);

  // For every load, whoever asked. The old scene's objects are gone when it is raised as unloaded.
  static Event<Scene&, LoadMode>& OnLoaded();
  static Event<Scene&>& OnUnloaded();
  static Event<Scene&, Scene&>& OnActiveChanged();

 private:
  struct Request;
  static std::unique_ptr<Request>& Requested();
  static const FrameHook AT_FRAME_END;
  static void Change();
  static bool ReadRoots(Request& request);
  static void Replace(Scene& next);
};

}  // namespace engine
