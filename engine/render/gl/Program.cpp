/*
 * Turns a pair of shader texts into a linked GL program and gives access to its uniforms by name.
 * The constructor compiles both stages, links them and throws Error with the driver's log if a
 * step fails. The setters find a location through Place and upload to whichever program is in use,
 * so Use must come before them.
 */
#include "engine/render/gl/Program.h"

#include "engine/core/Error.h"

namespace engine::gl {

namespace {

GLuint Compile(GLenum kind, const std::string& text) {
  const GLuint shader = glCreateShader(kind);
  const char* start = text.c_str();
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good == 0) {
    // The driver cuts a longer log to this size and ends it with a zero. It must be read before
    // the shader is deleted.
    std::array<char, 2000> log{};
    glGetShaderInfoLog(shader, static_cast<GLsizei>(log.size()), nullptr, log.data());
    glDeleteShader(shader);
    throw Error(std::string("A shader can't be compiled: ") + log.data());
  }
  return shader;
}

}  // namespace

Program::Program(const std::string& vertex, const std::string& fragment) {
  const GLuint first = Compile(GL_VERTEX_SHADER, vertex);
  const GLuint second = Compile(GL_FRAGMENT_SHADER, fragment);
  _id = glCreateProgram();
  glAttachShader(_id, first);
  glAttachShader(_id, second);
  glLinkProgram(_id);
  // An attached shader is only marked here and goes away together with the program.
  glDeleteShader(first);
  glDeleteShader(second);
  GLint good = 0;
  glGetProgramiv(_id, GL_LINK_STATUS, &good);
  if (good == 0) {
    std::array<char, 2000> log{};
    glGetProgramInfoLog(_id, static_cast<GLsizei>(log.size()), nullptr, log.data());
    // A constructor that throws gets no destructor call, so the program is deleted here.
    glDeleteProgram(_id);
    throw Error(std::string("A shader can't be linked: ") + log.data());
  }
}

Program::~Program() {
  glDeleteProgram(_id);
}

// Asks the driver once per name. A missing name is kept as -1, which glUniform calls silently
// ignore.
GLint Program::Place(const char* name) {
  const auto [entry, isNew] = _places.try_emplace(name, -1);
  if (isNew) {
    entry->second = glGetUniformLocation(_id, name);
  }
  return entry->second;
}

// Lays the matrix out as rows with the origin in the fourth column, so a dot product with (point,
// 1) gives one coordinate. The array holds three rows, so count must not exceed 3.
void Program::SetRows(const char* name, const Matrix& m, int count) {
  const std::array<float, 12> rows{m.AxisX.x, m.AxisY.x,  m.AxisZ.x, m.Origin.x, m.AxisX.y, m.AxisY.y,
                                   m.AxisZ.y, m.Origin.y, m.AxisX.z, m.AxisY.z,  m.AxisZ.z, m.Origin.z};
  glUniform4fv(Place(name), count, rows.data());
}

}  // namespace engine::gl
