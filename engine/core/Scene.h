#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Object.h"

namespace engine {

// The roots of one loaded scene, or those that are kept across all.
class Scene {
 public:
  explicit Scene(std::string name) : _name(std::move(name)) {}

  const std::string& Name() const { return _name; }
  // In order, inactive ones too.
  std::vector<Ref<Object>> Roots() const;

  // The scene that new objects go to.
  static Scene& Active();
  // Objects that outlive every scene.
  static Scene& Kept();
  // Without the kept ones.
  static std::vector<Scene*> Loaded();

  // ---- for the scene loader, between frames
  static Scene& Open(std::string name);
  static void MakeActive(Scene& scene);
  // Ends all objects of it. The scene itself is gone with the call.
  static void Close(Scene& scene);
  // Roots that were built inactive; they are activated together, in two passes.
  void Adopt(std::vector<std::unique_ptr<Object>> roots);

 private:
  friend class Object;
  friend class Lifecycle;
  friend class ObjectFactory;
  friend std::vector<Object*> AllRoots();

  std::string _name;
  std::vector<std::unique_ptr<Object>> _roots;
};

// Builds objects outside of any scene: templates, and scenes before they open.
class ObjectFactory {
 public:
  // A root without a scene. As an asset it is a template: never active, only cloned.
  static std::unique_ptr<Object> NewRoot(std::string name, bool asset);
  static Object& NewChild(Object& parent, std::string name);
  static Component& AddComponent(Object& object, const ClassInfo& type);
  // Without any callback.
  static void SetActiveSelf(Object& object, bool active) { object._activeSelf = active; }
  static void SetEnabled(Component& component, bool enabled);
  // Tells all components below that their fields are set. Once, after the whole tree stands.
  static void Finish(Object& root);
  // A copy of a template, not yet in a scene.
  static std::unique_ptr<Object> Copy(const Object& source, bool asset = false);
  static void CopyFields(Managed& to, const Managed& from);
  static Managed& Clone(const Managed& source, const Placement& placement);
};

}  // namespace engine
