#pragma once

#include <string>

#include "engine/core/Life.h"

namespace engine {

class ClassInfo;

// What a Ref can hold and Destroy can end: objects, components and assets.
class Managed : public EventTarget {
 public:
  Managed();
  ~Managed() override;

  virtual const ClassInfo& Class() const = 0;
  virtual std::string Name() const = 0;
  virtual std::string ToText() const { return Name(); }
  // Unique for the run.
  int InstanceId() const { return _id; }
  // Loaded from a file and shared by all who asked for it, or part of such a template.
  virtual bool IsAsset() const { return false; }

 protected:
  // Ends it now or, when later is set, at the end of the frame. Called by Destroy and DestroyNow.
  friend void Destroy(const Ref<Managed>& target, float seconds);
  friend void DestroyNow(const Ref<Managed>& target, bool allowAssets);
  virtual void End(bool later) = 0;

 private:
  int _id;
};

// Ends an object with all below it, a component, or an asset made by code. It is disabled at once and reads as none;
// until the end of the frame its fields stay readable, then it is gone.
void Destroy(const Ref<Managed>& target, float seconds = 0);
// The same, but gone before it returns. A loaded asset only with allowAssets.
void DestroyNow(const Ref<Managed>& target, bool allowAssets = false);

}  // namespace engine
