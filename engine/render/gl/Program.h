#pragma once

#include <epoxy/gl.h>

#include <string>
#include <unordered_map>

#include "engine/math/Colour.h"
#include "engine/math/Projection.h"

namespace engine::gl {

// A linked program with its uniforms by name. A name that the program doesn't use is ignored.
class Program {
 public:
  // Throws Error with the compiler's text.
  Program(const std::string& vertex, const std::string& fragment);
  ~Program();
  Program(const Program&) = delete;
  Program& operator=(const Program&) = delete;

  void Use() const { glUseProgram(_id); }
  GLuint Id() const { return _id; }

  void Set(const char* name, int value) { glUniform1i(Place(name), value); }
  void Set(const char* name, float value) { glUniform1f(Place(name), value); }
  void Set(const char* name, const Vec2& v) { glUniform2f(Place(name), v.x, v.y); }
  void Set(const char* name, const Vec3& v) { glUniform3f(Place(name), v.x, v.y, v.z); }
  void SetRgb(const char* name, const Colour& c) { glUniform3f(Place(name), c.r, c.g, c.b); }
  void Set(const char* name, const Colour& c) { glUniform4f(Place(name), c.r, c.g, c.b, c.a); }
  void Set(const char* name, float x, float y, float z, float w) { glUniform4f(Place(name), x, y, z, w); }
  void Set(const char* name, const Projection& p) { glUniformMatrix4fv(Place(name), 1, GL_FALSE, p.Cells.data()); }
  // The upper rows of a transform.
  void SetRows(const char* name, const Matrix& matrix, int count);

 private:
  GLint Place(const char* name);

  GLuint _id = 0;
  std::unordered_map<std::string, GLint> _places;
};

}  // namespace engine::gl
