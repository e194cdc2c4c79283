/*
 * Holds the back end in use, at first the plain Device, and helpers for sorting and bounding what
 * is drawn. Passing null to Use brings the plain one back, so Current has a device to return.
 */
#include "engine/render/Device.h"

#include "engine/render/Material.h"

namespace engine {

namespace {

std::unique_ptr<Device>& Used() {
  static auto& device = *new std::unique_ptr<Device>(std::make_unique<Device>());
  return device;
}

}  // namespace

bool IsTransparent(const Material* paint, const Colour& tint) {
  return tint.a < 1 || (paint != nullptr && (paint->MainColour().a < 1 || paint->Shader().starts_with("Unlit/")));
}

Box BoxInWorld(const Box& box, const Matrix& place) {
  const auto reach = [](const Vec3& v) { return Vec3(std::abs(v.x), std::abs(v.y), std::abs(v.z)); };
  // Sums what each turned axis adds: a cube of extents 1 turned by 45 degrees about y reaches 0.71
  // + 0.71 = 1.41 along x.
  return {place.Point(box.Centre),
          reach(place.AxisX) * box.Extents.x + reach(place.AxisY) * box.Extents.y + reach(place.AxisZ) * box.Extents.z};
}

Device& Device::Current() {
  return *Used();
}

void Device::Use(std::unique_ptr<Device> device) {
  Used() = device != nullptr ? std::move(device) : std::make_unique<Device>();
}

std::vector<std::uint8_t> Device::Read(const std::shared_ptr<Image>&, int, int, int width, int height) {
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4);
  // Sets each fourth byte, the alpha, so the zeroed pixels are opaque black.
  for (std::size_t i = 3; i < pixels.size(); i += 4) {
    pixels[i] = 255;
  }
  return pixels;
}

}  // namespace engine
