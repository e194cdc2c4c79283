#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/math/Box.h"
#include "engine/text/Format.h"

namespace engine {
class Atlas;
class Camera;
class LodGroup;
class Renderer;
class SpriteWidget;
class TableKey;
class Texture;
class TextureWidget;
class Value;
template <class K, class V>
class Dictionary;
}  // namespace engine
class Weapon;
class Wear;
enum class BattleTeam : std::uint8_t;
enum class WeaponType : std::uint8_t;

namespace Vexil {

// General helpers that everybody calls. It holds no state.
class Utils {
  using Objects = std::vector<engine::Ref<engine::Object>>;
  using ObjectRef = engine::Ref<engine::Object>;
  using NameTest = std::function<bool(const std::string&)>;

 public:
  // ---- objects and components; one that was destroyed counts as none

  // Both change nothing, and answer false, when there is none or it is in that state. Only the own flag counts.
  static bool ChangeGameObjectActiveState(const ObjectRef& object, bool state);
  static bool ChangeComponentEnableState(const engine::Ref<engine::Component>& component, bool state);

  // Depth first, the object itself before its children; none when no name fits.
  static ObjectRef FindTransformRecursively(const ObjectRef& root, const NameTest& fits);
  static ObjectRef FindTransformRecursively(const ObjectRef& root, std::string_view namePart);
  // All that fit below the object, in the same order.
  static Objects FindTransformChilds(const ObjectRef& root, const NameTest& fits);

  // At once, with all below; the first form also takes assets.
  static void DeleteChildsWithNameContainRecursive(const ObjectRef& root, std::string_view namePart);
  static void DeleteChildsWithNameContainRecursive(const ObjectRef& root, const std::function<bool(ObjectRef)>& fits);
  static void SetLayerRecursively(const ObjectRef& root, int layer);

  // "root/child/": ends with a slash.
  static std::string GetTransformPath(const ObjectRef& object);
  // The same, up to the first object, seen from below, whose name doesn't fit.
  static std::string BuildTransformPath(const ObjectRef& object, const NameTest& fits);
  // "root/child"
  static std::string GetFullPath(const ObjectRef& object);
  // Only characters from the slash to the end of ASCII: no blanks, hyphens or full stops.
  static bool LatinStringValidation(std::string_view text);

  // ---- levels of detail, by the names of the renderers: "Body_LOD1" belongs to level 1
  static std::string IdentifyLODName(std::string_view name);
  // -1 without a number after "lod".
  static int ParseNameIntoLODIndex(std::string_view name);
  static std::map<int, std::vector<engine::Ref<engine::Renderer>>> GetLODsMapping(const ObjectRef& root);
  // Level k shows from screenHeights[k] on. None without renderers of any level; throws when a level or its height is
  // missing.
  static engine::Ref<engine::LodGroup> CreateLODGroup(const ObjectRef& root, const std::vector<float>& screenHeights);

  // ---- rotations on their way to other clients: whole degrees, 9 bits for each angle, x in the lowest ones
  // Each angle must lie between 0 and 511.
  static std::int32_t PackRotation(const engine::Vec3& angles);
  static engine::Vec3 UnpackVector3(std::int32_t packed);
  // From the floats under the byte keys 1, 2 and 3; throws BadCast for other types.
  static engine::Vec3 FromHashtable(const engine::Dictionary<engine::TableKey, engine::Value>& table);

  // ---- boxes
  // Flat, without depth.
  static engine::Box ConvertFromWorldToLocalBounds(const engine::Box& world, const ObjectRef& space);
  // From the middle to a face: along the longest, the middle and the shortest side.
  static std::vector<engine::Vec3> GetWorldDirectionsForBoundsSides(const engine::Box& box, bool normalise);

  // ---- points; their height is y
  // The point of this height on the line between two ends.
  static engine::Vec3 HorizontalProject(const engine::Vec3& point, const engine::Vec3& from, const engine::Vec3& to);

  // ---- angles in degrees
  // Back and forth between the two with the game's time.
  static float pingPongSwingAngle(float min, float max, float speed);
  // To a range that may lead through 0.
  static float ClampAngle(float angle, float min, float max);

  // ---- cameras
  // Width and height of what the camera sees at this distance.
  static engine::Vec2 ScreenSizeInWorld(const engine::Ref<engine::Camera>& camera, float distance);
  // The caller destroys the texture.
  static engine::Ref<engine::Texture> ScreenshotByCamera(int width, int height,
                                                         const engine::Ref<engine::Camera>& camera);

  // ---- numbers and versions
  // "1 234 567"; amounts below 1000 and negative ones without a gap.
  static std::string GetMoneyFormattedStr(int money);
  // Compares the numbers in both texts one by one, as many as the shorter one has: 1 when the first is newer, -1 when
  // it is older, else 0. Throws Overflow for a number beyond 32 bits.
  static int CompareVersion(std::string_view version1, std::string_view version2);

  // ---- texts
  // Makes an array the member "items" of an object, since records are read from objects only.
  static std::string WrapJsonArray(std::string_view json);
  // Without everything in square brackets.
  static std::string StripBBCode(std::string_view text);
  static std::string Truncate(std::string_view text, int maxLength);
  static bool DoesStringContainAnyCharacterExceptOfSpaces(std::string_view text);
  // "(1, 2.5, -3)"
  static std::string Vector3ToStringPrecisely(const engine::Vec3& vector);
  // "[a, b]"; "" for an empty list.
  template <class List>
  static std::string ArrayToString(const List& list) {
    std::string text;
    for (const auto& item : list) {
      text += (text.empty() ? "[" : ", ") + engine::TextOf(item);
    }
    return text.empty() ? text : text + "]";
  }
  // Whom an event calls; "null" for none.
  static std::string GetInfo(const engine::HandlerInfo* handler);

  // ---- the device
  static std::string GetDeviceID();
  static int GetSDKInt();

  // ---- pictures and widgets
  // The picture that stands in for missing icons.
  static bool IsStubTexture(const engine::Ref<engine::Texture>& texture);
  // The icon that shows an item best. None without an item; a missing picture is logged.
  static engine::Ref<engine::Texture> ParseTextureForWear(const std::shared_ptr<Wear>& wear);
  static engine::Ref<engine::Texture> ParseTextureForWeapon(const std::shared_ptr<Weapon>& weapon);
  // As large as the box allows, with the proportions of the sprite.
  static void FitSprite(const engine::Ref<engine::SpriteWidget>& sprite, const engine::Vec2& box);
  // On screens wider than 16:9 the background spans the target's width; without a target the first UI root's.
  static void StretchMainBackgroundTex(const engine::Ref<engine::TextureWidget>& texture,
                                       const ObjectRef& anchorTarget = nullptr);
  // The kill feed's sprite for the model name of a weapon or grenade.
  static std::string GetFragSpriteName(std::string_view modelName);

  // ---- nothing in the game calls these. Heights are y, angles degrees.
  static bool IsComponentAlive(const engine::Ref<engine::Component>& component);
  // Also inactive ones, by the names of their objects.
  static std::vector<engine::Ref<engine::Renderer>> FindRenderers(const ObjectRef& root, std::string_view namePart);
  // Only direct children.
  static bool isTransformContainChildWithName(const ObjectRef& object, std::string_view name);
  // The object itself or the nearest one above it with this name.
  static ObjectRef MoveUpWhile(const ObjectRef& object, std::string_view parentName);
  // At once, on the object and its active descendants; without a test all of them.
  template <class T>
  static void DestroyComponents(const ObjectRef& root, const std::function<bool(engine::Ref<T>)>& fits = nullptr) {
    if (root) {
      for (const engine::Ref<T>& component : root->GetAllInDescendants<T>()) {
        if (component && (!fits || fits(component))) {
          engine::DestroyNow(component.template As<engine::Managed>());
        }
      }
    }
  }
  // The names in the tree that LatinStringValidation refuses.
  static std::vector<std::string> getInvalidNames(const ObjectRef& root);
  enum class Space { World, Self };
  // The scale is always the local one.
  static void CopyScaleRotationPosition(const ObjectRef& target, const ObjectRef& source, Space space);
  static int ToArrayIndex(BattleTeam team) { return static_cast<int>(team) - 1; }
  // The corners of a flat box: bottom left, top left, top right, bottom right.
  static std::vector<engine::Vec3> GetBoundsVertices(const engine::Box& box);
  static engine::Box viewportBounds(float size);
  // The point nearest to this one on the line between two ends.
  static engine::Vec3 HeightCalpmedProject(const engine::Vec3& point, const engine::Vec3& from, const engine::Vec3& to);
  static engine::Vec3 ClampVectorByHeight(const engine::Vec3& point, float min, float max);
  // These three sort the caller's points: by height, or by the distance to the height of a point.
  static engine::Vec3 GetHeightUpperVector(std::vector<engine::Vec3>& points);
  static engine::Vec3 GetHeightLowerVector(std::vector<engine::Vec3>& points);
  static engine::Vec3 GetHeightMatchingVector(std::vector<engine::Vec3>& points, const engine::Vec3& point);
  static engine::Quat pingPongSwing(const engine::Quat& rotation, const engine::Vec3& axis, float min, float max,
                                    float speed);
  // The velocity is kept by the caller from frame to frame.
  static engine::Quat SmoothDampQuaternionRotation(const engine::Quat& current, const engine::Quat& target,
                                                   engine::Vec3& velocity, float smoothTime);
  // Looks along the direction, then turns by 90 degrees about the axis.
  static engine::Quat lookRotationAxis(const engine::Vec3& direction, const engine::Vec3& axis);
  // Angles above 180 count as negative.
  static float ClampEulerAngle(float angle, float min, float max);
  static engine::Vec3 ClampEulerRotation(const engine::Vec3& angles, float clampX, float clampY, float clampZ);
  // Starts the ray at the distance of the limit position when the caster looks towards it.
  static engine::Ray RefineRayOrigin(const engine::Ray& ray, const ObjectRef& caster, const engine::Vec3& limit,
                                     float dotThreshold, float frontOffset);
  static std::string ReplacePathSlashes(std::string_view path);
  static std::string Vector2ToStringPrecisely(const engine::Vec2& vector);
  // The language whose texts a player of this one gets.
  static std::string GetRelatedLanguage(std::string_view language);
  // Logs a long text in rows.
  static void CutAndLog(std::string_view text, int maxRowLength);
  template <class Map>
  static auto ConvertDictValuesToArray(const Map& map) {
    std::vector<std::remove_cvref_t<decltype(map.begin()->second)>> values;
    for (const auto& [key, value] : map) {
      values.push_back(value);
    }
    return values;
  }
  // From the last element to the first, each moves to the index that the function wants for it; 0 and indices beyond
  // the list leave it where it is.
  template <class T>
  static void ReorderList(std::vector<T>& list, const std::function<int(const T&)>& wantedIndex) {
    for (std::size_t i = list.size(); i-- > 0;) {
      const int wanted = wantedIndex(list[i]);
      if (wanted >= 1 && wanted < static_cast<int>(list.size())) {
        T element = std::move(list[i]);
        list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
        list.insert(list.begin() + wanted, std::move(element));
      }
    }
  }
  // Below the folder at any depth, without the folder and the extension.
  static std::vector<std::string> GetFilenamesFromDirectory(const std::string& folder, const std::string& extension);
  static std::string GetUserIP();
  static void PrintDeviceIDsInfo();
  static void RemoveAllSpriteBorders(const engine::Ref<engine::Atlas>& atlas);
  // The place of a kit for weapons of this type, as the shop's first one of them tells; 0, and logged, without any.
  static int GetSlotByWeaponType(WeaponType type);
};

}  // namespace Vexil
