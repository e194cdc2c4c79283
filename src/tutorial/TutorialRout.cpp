/*
 * Reads a list of poses with scales from a JSON asset and answers lookups by index, and builds
 * such a list from objects. DataCount and the getters share one parsed copy, which From doesn't
 * touch.
 */
#include "tutorial/TutorialRout.h"

#include "engine/assets/Assets.h"
#include "engine/json/Json.h"

namespace Tutorial {

namespace {

// The static is filled on the first call and then kept, so later changes to the asset aren't seen.
// If Read gives no value, the route is empty and DataCount returns 0.
const auto& Entries() {
  static const RoutConfigData ROUTE =
      engine::Json::Read<RoutConfigData>(engine::Assets::Load<engine::TextAsset>("TutorialConfig/config")->Text())
          .value_or(RoutConfigData());
  return ROUTE.data;
}

// An index outside the list throws std::out_of_range, and so does a negative one, which turns into
// a huge unsigned number.
AdditionalOrientationData Entry(int index) {
  return Entries().at(index).value_or(AdditionalOrientationData("", {}, {}));
}

}  // namespace

RoutConfigData RoutConfigData::From(const std::vector<engine::Ref<engine::Object>>& places) {
  RoutConfigData route;
  for (const engine::Ref<engine::Object>& place : places) {
    AdditionalOrientationData entry(place->Name(), place->Position(), place->Rotation());
    entry.sclX = place->LocalScale().x;
    entry.sclY = place->LocalScale().y;
    entry.sclZ = place->LocalScale().z;
    route.data.emplace_back(entry);
  }
  return route;
}

int TutorialRout::DataCount() {
  return static_cast<int>(Entries().size());
}

engine::Vec3 TutorialRout::GetPosition(int index) {
  return Entry(index).CreatePosition();
}

engine::Quat TutorialRout::GetOrientation(int index) {
  return Entry(index).CreateOrientation();
}

engine::Vec3 TutorialRout::GetScale(int index) {
  const AdditionalOrientationData entry = Entry(index);
  return {entry.sclX, entry.sclY, entry.sclZ};
}

}  // namespace Tutorial
