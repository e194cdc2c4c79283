#pragma once

#include <string>

#include "engine/render/Texture.h"

// A picture that is loaded when somebody wants to show it, and again after it was unloaded.
class Icon {
 public:
  Icon() = default;
  explicit Icon(std::string path) : _path(std::move(path)) {}

  const std::string& Path() const { return _path; }
  // None when there is no such picture.
  engine::Ref<engine::Texture> Get() const;
  // The error icon when there is none; the path is then not tried again.
  engine::Ref<engine::Texture> GetOrErrorIcon() const;
  // As a file of its own.
  bool Exists() const;
  void Unload();

 private:
  std::string _path;
  mutable engine::Ref<engine::Texture> _texture;
};
