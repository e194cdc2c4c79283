/*
 * Copies meshes, batches and pictures into OpenGL objects when they are first asked for, and again
 * when their revision changes. Of and Texture look a source up by its address and let Renew decide
 * about the upload. Target makes a texture with a framebuffer to draw into, which Texture then
 * hands out as it is. The map entries own the objects, so dropping or replacing an entry deletes
 * them, and the context has to be current for that too.
 */
#include "engine/render/gl/Store.h"

namespace engine::gl {

namespace {

// One vertex as it lies in the buffer. The defaults serve for lists that a mesh leaves empty: the
// colour is then white, as four bytes of 255 are read as 1.0 each.
struct MeshVertex {
  Vec3 Position;
  Vec3 Normal;
  Vec2 Uv;
  std::uint32_t Colour = 0xFFFFFFFF;
  std::array<float, 4> Edges{1000, 1000, 1000, 1000};
  std::array<std::uint8_t, 4> Bones{};
  std::array<float, 4> Weights{};
};

// Describes an attribute of the vertex array and vertex buffer bound at the moment, so it has to
// come after Upload.
void Attribute(GLuint place, GLint size, GLenum type, bool normalised, std::size_t stride, std::size_t offset) {
  glEnableVertexAttribArray(place);
  glVertexAttribPointer(place, size, type, normalised ? GL_TRUE : GL_FALSE, static_cast<GLsizei>(stride),
                        reinterpret_cast<const void*>(offset));
}

// Leaves the vertex array and the vertex buffer bound for the Attribute calls that follow. The
// array is bound first because it records the binding of the index buffer.
template <class Vertex>
void Upload(Buffers& buffers, const std::vector<Vertex>& vertices, const std::vector<std::uint32_t>& indices) {
  glBindVertexArray(buffers.Array);
  glBindBuffer(GL_ARRAY_BUFFER, buffers.Vertices);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(Vertex)), vertices.data(),
               GL_DYNAMIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers.Indices);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(std::uint32_t)), indices.data(),
               GL_DYNAMIC_DRAW);
  buffers.Count = static_cast<GLsizei>(indices.size());
}

}  // namespace

// The delete calls ignore the name 0, so a plain picture, which has neither Frame nor Depth, needs
// no test.
Surface::~Surface() {
  glDeleteTextures(1, &Texture);
  glDeleteFramebuffers(1, &Frame);
  glDeleteRenderbuffers(1, &Depth);
}

Buffers::Buffers() {
  glGenVertexArrays(1, &Array);
  glGenBuffers(1, &Vertices);
  glGenBuffers(1, &Indices);
}

Buffers::~Buffers() {
  glDeleteVertexArrays(1, &Array);
  glDeleteBuffers(1, &Vertices);
  glDeleteBuffers(1, &Indices);
}

Store::Store() : _white(std::make_shared<Image>()) {
  _white->Width = _white->Height = 1;
  _white->Pixels.assign(4, 255);
}

// Sets entry whatever it answers, so Made can be used in both cases. The new revision is noted at
// once: a caller that gets true has to upload, as the next call will answer false.
template <class T, class Source>
bool Store::Renew(std::unordered_map<const void*, Entry<T>>& map, const std::shared_ptr<Source>& source,
                  Entry<T>*& entry) {
  entry = &map[source.get()];
  // Another source may have taken the place of one that is gone.
  if (entry->Made == nullptr || entry->Source.expired()) {
    entry->Source = source;
    entry->Made = std::make_unique<T>();
  } else if (entry->Revision == source->Revision) {
    return false;
  }
  entry->Revision = source->Revision;
  return true;
}

Buffers& Store::Of(const std::shared_ptr<MeshData>& mesh) {
  Entry<Buffers>* entry = nullptr;
  if (!Renew(_buffers, mesh, entry)) {
    return *entry->Made;
  }
  std::vector<MeshVertex> vertices(mesh->Vertices.size());
  // Normals, Uvs, Colours, Edges and Weights may be empty. One that isn't needs an item for every
  // vertex, since all are read with the same index.
  for (std::size_t i = 0; i < vertices.size(); ++i) {
    MeshVertex& vertex = vertices[i];
    vertex.Position = mesh->Vertices[i];
    vertex.Normal = mesh->Normals.empty() ? Vec3::Up() : mesh->Normals[i];
    vertex.Uv = mesh->Uvs.empty() ? Vec2() : mesh->Uvs[i];
    vertex.Colour = mesh->Colours.empty() ? vertex.Colour : mesh->Colours[i];
    vertex.Edges = mesh->Edges.empty() ? vertex.Edges : mesh->Edges[i];
    if (!mesh->Weights.empty()) {
      vertex.Weights = mesh->Weights[i].Weights;
      for (std::size_t bone = 0; bone < 4; ++bone) {
        // The number has to fit a byte: 300 becomes 255 and -1 becomes 0, where a bare cast would
        // wrap them to 44 and 255.
        vertex.Bones[bone] = static_cast<std::uint8_t>(std::clamp(mesh->Weights[i].Bones[bone], 0, 255));
      }
    }
  }
  Upload(*entry->Made, vertices, mesh->Triangles);
  constexpr std::size_t STRIDE = sizeof(MeshVertex);
  Attribute(0, 3, GL_FLOAT, false, STRIDE, offsetof(MeshVertex, Position));
  Attribute(1, 3, GL_FLOAT, false, STRIDE, offsetof(MeshVertex, Normal));
  Attribute(2, 2, GL_FLOAT, false, STRIDE, offsetof(MeshVertex, Uv));
  Attribute(3, 4, GL_UNSIGNED_BYTE, true, STRIDE, offsetof(MeshVertex, Colour));
  Attribute(4, 4, GL_FLOAT, false, STRIDE, offsetof(MeshVertex, Edges));
  // Bone numbers reach the shader as integers; glVertexAttribPointer would turn them into floats.
  glEnableVertexAttribArray(5);
  glVertexAttribIPointer(5, 4, GL_UNSIGNED_BYTE, STRIDE, reinterpret_cast<const void*>(offsetof(MeshVertex, Bones)));
  Attribute(6, 4, GL_FLOAT, false, STRIDE, offsetof(MeshVertex, Weights));
  return *entry->Made;
}

// Shares the map with the meshes, but not the meaning of the places: 1 is the Uv here and the
// normal there.
Buffers& Store::Of(const std::shared_ptr<Batch>& batch) {
  Entry<Buffers>* entry = nullptr;
  if (Renew(_buffers, batch, entry)) {
    Upload(*entry->Made, batch->Vertices, batch->Indices);
    constexpr std::size_t STRIDE = sizeof(Batch::Vertex);
    Attribute(0, 3, GL_FLOAT, false, STRIDE, offsetof(Batch::Vertex, Position));
    Attribute(1, 2, GL_FLOAT, false, STRIDE, offsetof(Batch::Vertex, Uv));
    Attribute(2, 4, GL_UNSIGNED_BYTE, true, STRIDE, offsetof(Batch::Vertex, Colour));
  }
  return *entry->Made;
}

GLuint Store::Texture(const std::shared_ptr<Image>& source, bool levels) {
  const std::shared_ptr<Image>& image = source != nullptr && source->Width > 0 ? source : _white;
  // A target is answered before Renew is asked, which could otherwise call for an upload of the
  // image's pixels over what was drawn.
  const auto known = _surfaces.find(image.get());
  if (known != _surfaces.end() && known->second.Made->Frame != 0 && !known->second.Source.expired()) {
    return known->second.Made->Texture;
  }
  Entry<Surface>* entry = nullptr;
  const bool renew = Renew(_surfaces, image, entry);
  Surface& surface = *entry->Made;
  if (renew) {
    if (surface.Texture == 0) {
      glGenTextures(1, &surface.Texture);
    }
    glBindTexture(GL_TEXTURE_2D, surface.Texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, image->Width, image->Height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 image->Pixels.empty() ? nullptr : image->Pixels.data());
    const GLint filter = image->Smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, levels ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, levels ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    // The upload fills level 0 only, so smaller levels from an earlier revision no longer match
    // and have to be built again.
    surface.HasLevels = false;
  }
  // Stands outside the upload so that a picture first used without levels still gets them when
  // they are asked for later. One that isn't smooth keeps GL_NEAREST and gets none.
  if (levels && !surface.HasLevels && image->Smooth) {
    glBindTexture(GL_TEXTURE_2D, surface.Texture);
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    surface.HasLevels = true;
  }
  return surface.Texture;
}

Surface& Store::Target(const std::shared_ptr<Image>& image) {
  Entry<Surface>& entry = _surfaces[image.get()];
  // An entry that Texture made has no Frame. It is replaced as a whole, and the texture name given
  // out for it before is deleted.
  if (entry.Made == nullptr || entry.Source.expired() || entry.Made->Frame == 0) {
    entry.Source = image;
    entry.Made = std::make_unique<Surface>();
    Surface& surface = *entry.Made;
    glGenTextures(1, &surface.Texture);
    glBindTexture(GL_TEXTURE_2D, surface.Texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, image->Width, image->Height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glGenRenderbuffers(1, &surface.Depth);
    glBindRenderbuffer(GL_RENDERBUFFER, surface.Depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, image->Width, image->Height);
    glGenFramebuffers(1, &surface.Frame);
    glBindFramebuffer(GL_FRAMEBUFFER, surface.Frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, surface.Texture, 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, surface.Depth);
    // Storage made from null has undefined content, so the colour starts as opaque black. The
    // depth is not cleared here, and the new framebuffer stays bound.
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  return *entry.Made;
}

void Store::Sweep() {
  // The entries hold their sources weakly and so don't keep them alive. The white picture stays,
  // as the store itself owns it.
  const auto gone = [](const auto& item) { return item.second.Source.expired(); };
  std::erase_if(_buffers, gone);
  std::erase_if(_surfaces, gone);
}

}  // namespace engine::gl
