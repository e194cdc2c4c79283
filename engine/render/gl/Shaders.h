#pragma once

#include <string>

namespace engine::gl {

// The texts of the programs, in GLSL 3.30. Variants are switched by defines; a name that starts with "Lit" or "Unlit"
// is that of a material's shader.
std::string MeshVertexShader(bool skinned);
std::string MeshFragmentShader(const std::string& shader, bool shadows);
std::string DepthFragmentShader();
std::string BatchVertexShader();
std::string BatchFragmentShader(const std::string& shader, bool clipped);
std::string ScreenVertexShader();
std::string SkyFragmentShader();
std::string BlurFragmentShader();

}  // namespace engine::gl
