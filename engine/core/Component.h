#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Managed.h"
#include "engine/core/Routine.h"
#include "engine/reflect/ClassInfo.h"

namespace engine {

class Collider;
class Object;
struct Collision;
struct ControllerContact;

// Behaviour of an engine object. Its registered fields are set before any callback runs; what ordinary methods need
// belongs in the constructor, since they are also called on objects that were never active.
class Component : public Managed {
 public:
  Component();
  ~Component() override;

  // Throws InvalidOperation for a component that was made without an object.
  Object& Owner() const;
  bool HasOwner() const { return _owner != nullptr; }
  std::string Name() const override;
  bool IsAsset() const override;

  // The component's own switch. A disabled one gets no steps or touches; its routines and direct calls go on.
  bool Enabled() const { return _enabled; }
  void SetEnabled(bool enabled);
  bool ActiveAndEnabled() const { return _live; }

  // The same look-ups as on the object.
  template <class T>
  Ref<T> Get() const;
  template <class T>
  Ref<T> GetInDescendants(bool inactive = false) const;
  template <class T>
  std::vector<Ref<T>> GetAllInDescendants(bool inactive = false) const;
  template <class T>
  Ref<T> GetInParents() const;

  // The first stretch runs inside the call. On an inactive object: an error line and an empty handle.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutine(const RoutineHandle& routine);
  void StopAllRoutines();

  // Calls a registered method of this component later; lives on while the object is inactive.
  void CallLater(std::string method, float seconds);
  void CancelCalls(std::string_view method);

 protected:
  // Once, at the first activation.
  virtual void OnCreated() {}
  // Every change of "active in the hierarchy and enabled".
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}
  // Once, before the first step of any kind.
  virtual void OnStarted() {}
  virtual void OnPhysicsStep() {}
  virtual void OnFrame() {}
  virtual void OnAfterFrame() {}
  virtual void OnDebugGui() {}
  virtual void OnTriggerEnter(Collider&) {}
  virtual void OnCollisionEnter(const Collision&) {}
  virtual void OnCollisionStay(const Collision&) {}
  virtual void OnCollisionExit(const Collision&) {}
  virtual void OnControllerContact(const ControllerContact&) {}
  // True = to the background.
  virtual void OnPaused(bool) {}
  virtual void OnFocused(bool) {}
  virtual void OnQuit() {}
  // Only if OnCreated ran; singletons may be gone.
  virtual void OnDestroyed() {}
  // A template tool or a test calls it when it first adds the component; never at run time.
  virtual void OnAuthoring() {}

  // For the engine's own components: a template or a copy has set the fields. Also on objects that are never active.
  virtual void OnFieldsSet() {}
  // The pose of the object or of one above it changed: once, until the pose is read again. Only after WatchPose; must
  // not touch the hierarchy.
  virtual void OnPoseChanged() {}
  void WatchPose();

  void End(bool later) override;

 public:
  using Self = Component;
  using Super = Managed;
  static const ClassInfo& StaticClass();
  const ClassInfo& Class() const override { return StaticClass(); }
  FIELDS()

 private:
  friend class ClassInfo;
  friend class Object;
  friend class ObjectFactory;
  friend class Lifecycle;
  friend class Routines;
  friend class PhysicsCallbacks;

  // Small, so that what every step asks lies beside the class's table and the members of the derived class.
  bool _live = false;  // OnEnabled ran, OnDisabled not yet
  bool _started = false;
  bool _enabled : 1 = true;
  bool _created : 1 = false;
  bool _ending : 1 = false;
  bool _ended : 1 = false;
  bool _watchesPose : 1 = false;
  unsigned char _inSteps = 0;  // the lists of steps that hold it
  Object* _owner = nullptr;
  std::unique_ptr<std::vector<std::shared_ptr<RoutineState>>> _routines;  // none before the first
};

}  // namespace engine

#include "engine/core/Object.h"
