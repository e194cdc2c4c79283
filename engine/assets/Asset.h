#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/core/Component.h"

namespace engine {

// Base of textures, sounds, materials, data files and the like: loaded by path and shared, or made by code.
class Asset : public Managed {
 public:
  // The last part of the path.
  std::string Name() const override { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  // "" when made by code.
  const std::string& Path() const { return _path; }
  bool IsAsset() const override { return !_path.empty(); }

 protected:
  Asset() = default;
  // Data assets hear these when they are unloaded.
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  void End(bool later) override;

 public:
  using Self = Asset;
  using Super = Managed;
  static const ClassInfo& StaticClass();
  const ClassInfo& Class() const override { return StaticClass(); }
  FIELDS()

 private:
  friend class ClassInfo;
  friend class Assets;
  std::string _name;
  std::string _path;
  bool _destroyed = false;
};

// An asset that is a file of registered fields: {"type": "SoundConfiguration", "fields": {...}}.
class DataAsset : public Asset {
  COMPONENT(DataAsset, Asset)
  FIELDS()
};

// A file of text: ".txt", ".json" or ".xml".
class TextAsset : public Asset {
 public:
  const std::string& Text() const { return _text; }
  void SetText(std::string text) { _text = std::move(text); }

 private:
  std::string _text;

  COMPONENT(TextAsset, Asset)
  FIELDS(_text)
};

// Hands an asset made by code to the engine, which keeps it until it is destroyed.
Managed& KeepMade(std::unique_ptr<Managed> asset);
template <class T>
Ref<T> Keep(std::unique_ptr<T> asset) {
  return Ref<T>(static_cast<T*>(&KeepMade(std::move(asset))));
}

}  // namespace engine
