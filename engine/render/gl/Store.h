#pragma once

#include <epoxy/gl.h>

#include <cstdint>
#include <memory>
#include <unordered_map>

#include "engine/render/Batch.h"
#include "engine/render/Mesh.h"

namespace engine::gl {

// A picture or a target on the graphics card.
struct Surface {
  GLuint Texture = 0;
  GLuint Frame = 0;  // targets only
  GLuint Depth = 0;
  bool HasLevels = false;
  Surface() = default;
  Surface(const Surface&) = delete;
  Surface& operator=(const Surface&) = delete;
  ~Surface();
};

// Vertices on the graphics card.
struct Buffers {
  GLuint Array = 0;
  GLuint Vertices = 0;
  GLuint Indices = 0;
  GLsizei Count = 0;
  Buffers();
  Buffers(const Buffers&) = delete;
  Buffers& operator=(const Buffers&) = delete;
  ~Buffers();
};

// Keeps what was uploaded as long as its source lives and its revision stays.
class Store {
 public:
  Store();
  Buffers& Of(const std::shared_ptr<MeshData>& mesh);
  Buffers& Of(const std::shared_ptr<Batch>& batch);
  // None gives a white one. Levels are smaller copies for what is seen from afar.
  GLuint Texture(const std::shared_ptr<Image>& image, bool levels);
  // Made at the first drawing into it.
  Surface& Target(const std::shared_ptr<Image>& image);
  void Release(const std::shared_ptr<Image>& image) { _surfaces.erase(image.get()); }
  // Frees what belongs to nothing any more.
  void Sweep();

 private:
  template <class T>
  struct Entry {
    std::weak_ptr<const void> Source;
    std::uint32_t Revision = 0;
    std::unique_ptr<T> Made;
  };
  // Answers whether it must be uploaded.
  template <class T, class Source>
  static bool Renew(std::unordered_map<const void*, Entry<T>>& map, const std::shared_ptr<Source>& source,
                    Entry<T>*& entry);

  std::unordered_map<const void*, Entry<Buffers>> _buffers;
  std::unordered_map<const void*, Entry<Surface>> _surfaces;
  std::shared_ptr<Image> _white;
};

}  // namespace engine::gl
