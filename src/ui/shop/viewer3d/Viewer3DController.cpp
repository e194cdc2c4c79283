/*
 * Matches the stage's containers with the drag areas of the windows by the kind of item that each
 * of them reports. On creation the containers get the camera first; then each area receives the
 * container of its kind as the handler of its drags. After that, callers come in through the
 * static instance and ask for a container by kind. Every such lookup searches the same list, so
 * the order of its entries decides which one answers.
 */
#include "ui/shop/viewer3d/Viewer3DController.h"

#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/Viewer3DDragController.h"
#include "ui/shop/viewer3d/WeaponView3DContainer.h"

namespace GameUI {

REGISTER(Viewer3DController)

using engine::Log;
using engine::Ref;

namespace {
Ref<Viewer3DController> instance;
}

Ref<Viewer3DController> Viewer3DController::Instance() {
  return instance;
}

void Viewer3DController::OnCreated() {
  instance = this;
  for (const Ref<View3DContainer>& container : _containers) {
    // The lookup gives the first entry of a kind. A second container of that kind therefore fails
    // this comparison, is logged and doesn't get the camera.
    if (GetContainer(container->ItemType()) == container) {
      container->InitContainer(_camera);
    } else {
      Log::Error(Format("[Viewer3DController] _containersBindDict already have key {0}", container->ItemType()));
    }
  }
  for (const auto& area : _windowsContainer->GetAllInDescendants<Viewer3DDragController>(true)) {
    if (const Ref<View3DContainer> container = GetContainer(area->ItemType())) {
      area->InitCallbacksInterface(container);
    } else {
      Log::Error(Format("[Viewer3DController] Cant find bind data for {0}", area->ItemType()));
    }
  }
}

Ref<View3DContainer> Viewer3DController::GetContainer(ContainedItemType type) const {
  return FindBy(_containers, type, [](const auto& container) { return container->ItemType(); });
}

// GetContainer is silent about a miss, while this one logs it. The caller still receives the empty
// reference and has to check it.
Ref<View3DContainer> Viewer3DController::operator[](ContainedItemType type) const {
  const Ref<View3DContainer> container = GetContainer(type);
  if (!container) {
    Log::Error(Format("[Viewer3DController] There is no container with type {0} in _containersBindDict.", type));
  }
  return container;
}

Ref<CharacterView3DContainer> Viewer3DController::Character() const {
  return (*this)[ContainedItemType::Character].As<CharacterView3DContainer>();
}

Ref<WeaponView3DContainer> Viewer3DController::Weapon() const {
  return (*this)[ContainedItemType::Weapon].As<WeaponView3DContainer>();
}

void Viewer3DController::Dispose() {
  for (const Ref<View3DContainer>& container : _containers) {
    container->Dispose();
  }
}

}  // namespace GameUI
