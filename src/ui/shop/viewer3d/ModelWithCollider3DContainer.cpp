/*
 * Frames models by turning and shifting a positioning object that hangs between the pivot and the
 * model, and shows booster and killstreak items on it. For those, InitDataModel checks and stores
 * the item, and Instantiate3DModel then builds its menu model or reuses the current one. The model
 * comes back inactive and is shown by enabling the container.
 */
#include "ui/shop/viewer3d/ModelWithCollider3DContainer.h"

#include "battle/presentation/loaders/PersonModelLoader.h"
#include "data/catalogue/JexItem.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/text/Unicode.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Utils.h"

namespace GameUI {

REGISTER(ModelWithCollider3DContainer)
REGISTER(ItemView3DContainer)
REGISTER(BoosterView3DContainer)
REGISTER(KillStreakView3DContainer)

using engine::Vec3;
using Vexil::Utils;

// Must run before the first ResetRotation, which returns to the angles remembered here.
void ModelWithCollider3DContainer::InitContainer(const engine::Ref<engine::Camera>& camera) {
  View3DContainer::InitContainer(camera);
  _startPositioningRotation = _positioningContainer->LocalAngles();
}

void ModelWithCollider3DContainer::ResetRotation() {
  View3DContainer::ResetRotation();
  _positioningContainer->SetLocalAngles(_startPositioningRotation);
}

engine::Routine ModelWithCollider3DContainer::MoveTo(ObjectRef object, Vec3 target, float speed, engine::Curve curve) {
  const Vec3 start = object->Position();
  // The object is tested again after each wait, as it may be destroyed between frames. The last
  // step can take progress past 1, so the exact target is set after the loop.
  for (float progress = 0; object && progress <= 1;) {
    progress += engine::Time::Frame() * speed;
    object->SetPosition(Lerp(start, target, curve.Evaluate(progress)));
    co_await engine::NextFrame();
  }
  if (object) {
    object->SetPosition(target);
  }
}

void ModelWithCollider3DContainer::RotateContainerConsiderBounds(const engine::Box& worldBounds) {
  const Vec3 longest = Utils::GetWorldDirectionsForBoundsSides(worldBounds, true).front();
  const float angle = SignedAngle(longest, _positioningContainer->Right(), _positioningContainer->Up());
  _positioningContainer->SetLocalAngles({0, -angle, 0});
}

void ModelWithCollider3DContainer::CenterContainerModelConsiderBounds(const engine::Box& worldBounds) {
  // The centre is taken into the pivot's space, where this object's position is measured: a centre
  // at (0, 2, 0) there moves it to (0, -2, 0). The middle lands on the pivot if the bounds were
  // measured with this object at local zero.
  _positioningContainer->SetLocalPosition(-_container->PointToLocal(worldBounds.Centre));
}

// ---- boosters and killstreaks

void ItemView3DContainer::InitDataModel(const std::shared_ptr<JexItem>& item) {
  View3DContainer::InitDataModel(item);
  // A null item passes and clears the stored one, so the next Instantiate3DModel logs an error and
  // returns none. A rejected item leaves the stored one as it was.
  if (item && !Shows(*item)) {
    throw engine::BadCast(Format("{0} is no {1}", item->SystemName(), KindName()));
  }
  _item = item;
}

View3DContainer::ObjectRef ItemView3DContainer::Instantiate3DModel(const std::string&, const std::string&) {
  if (!_item) {
    engine::Log::Error(Format("[{0}View3DContainer.Instantiate3DModel(JexItem)] _current{0}Model is null", KindName()));
    return {};
  }
  if (_currentGOTransform && _currentGOTransform->Name() == _item->SystemName()) {
    return _currentGOTransform;
  }
  if (_currentGOTransform) {
    // Only the model goes. Clean destroys children of the pivot and would take the positioning
    // object with it.
    engine::Destroy(_currentGOTransform);
  }
  const std::string path = _item->ResourceMenuModelPath();
  _currentGOTransform = PersonModelLoader::Prepare(engine::Assets::Load<engine::Object>(path), _positioningContainer,
                                                   _positioningContainer->Layer(), true);
  if (!_currentGOTransform) {
    ExceptionAnalytic::Instance().AddException(
        "[{0}View3DContainer.Instantiate3DModel(...)] Cant find {1} model resource at {2}", KindName(),
        engine::ToLower(KindName()), path);
    return {};
  }
  _currentGOTransform->SetActive(false);
  // The name is what the next call compares to decide whether this model can be reused.
  _currentGOTransform->SetName(_item->SystemName());
  ResetRotation();
  return _currentGOTransform;
}

bool BoosterView3DContainer::Shows(const JexItem& item) const {
  return item.ItemType() == JexItemType::BOOSTER;
}

bool KillStreakView3DContainer::Shows(const JexItem& item) const {
  return item.ItemType() == JexItemType::KILLSTREAK;
}

}  // namespace GameUI
