/*
 * Runs the editor in which the player arranges the HUD. Init clones the HUD, strips the clone and
 * starts PrepareItems, which a frame later connects the items and restores the stored layout. The
 * items then report their touches here: one item at a time is held, and when dropped it is moved
 * onto the screen, or back to its start if it covers something. _selectedItem outlasts the hold,
 * since the slider and the drawn bounds refer to it. Store and RestoreDefault end a hold first, so
 * that no half-done drag gets into the layout.
 */
#include "battle/hud/layout/HUDConstructor.h"

#include "battle/hud/BaseHUDObject.h"
#include "battle/hud/layout/HUDLayoutConstructorPopup.h"
#include "battle/hud/layout/HUDLayoutDataManager.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Touch.h"
#include "engine/ui/TouchArea.h"
#include "engine/ui/UI.h"
#include "engine/ui/Widget.h"
#include "foundation/Utils.h"

namespace GameHUDLayoutConstruction {

using engine::Box;
using engine::Object;
using engine::Ref;

namespace {

template <class T>
void DeleteAllComponents(const Object& hud) {
  for (const Ref<T>& component : hud.GetAllInDescendants<T>(true)) {
    engine::DestroyNow(component);
  }
}

// Leaves pictures that stay where they are put.
void CleanHUD(const Object& hud) {
  using GameUI::Battle::HUD::BaseHUDObject;
  // Whole objects go first, while the components that mark them still exist. The check skips a
  // part that went with an object destroyed earlier in this loop.
  for (const Ref<BaseHUDObject>& part : hud.GetAllInDescendants<BaseHUDObject>(true)) {
    if (part && part->DestroyObjectAfterComponentDeleting()) {
      engine::DestroyNow(Ref<Object>(part->Owner()));
    }
  }
  DeleteAllComponents<BaseHUDObject>(hud);
  DeleteAllComponents<engine::TouchArea>(hud);
  DeleteAllComponents<engine::Button>(hud);
  DeleteAllComponents<engine::ButtonScaleEffect>(hud);
  DeleteAllComponents<engine::TouchListener>(hud);
  DeleteAllComponents<engine::ClipPlayer>(hud);
  for (const Ref<engine::Widget>& widget : hud.GetAllInDescendants<engine::Widget>(true)) {
    // Anchors are applied once more before they are cleared, so a widget keeps its proper place
    // but is no longer pulled back when moved.
    widget->UpdateAnchors();
    widget->ClearAnchors();
  }
}

}  // namespace

// Only the popup's address is kept, so the popup has to outlive this object.
HUDConstructor::HUDConstructor(HUDLayoutConstructorPopup& constructorWin, float maxScaleMultiplayer,
                               const Ref<ObjectHighlighter>& highlighterTemplate, std::vector<Ref<Object>> fixed)
    : _constructorPopup(&constructorWin),
      _maxScaleMultiplayer(maxScaleMultiplayer),
      _boundsDrawer(highlighterTemplate),
      _fixed(std::move(fixed)) {}

void HUDConstructor::Init(const Ref<Object>& hudTemplate, const Ref<Object>& hudContainer,
                          const Ref<engine::Panel>& mainPanel) {
  _constructorPopup->HideScaleSlider();
  const Ref<Object> hud = engine::Clone(hudTemplate, hudContainer);
  _hudLayout.emplace(hud);
  // Taken from the fresh clone, before cleaning and Restore can change what counts as the default.
  HUDLayoutDataManager::Instance().StoreDefaultLayoutIfNeed(_hudLayout->FormCurrentLayoutJSON());

  const Ref<engine::Panel> panel = hud->Get<engine::Panel>();
  panel->SetSortingLayer(mainPanel->SortingLayer());
  panel->SetDepth(mainPanel->Depth() + 1);
  panel->AnchorTo(mainPanel->Owner());
  panel->UpdateAnchors();
  Vexil::Utils::SetLayerRecursively(hud, hudContainer->Layer());
  CleanHUD(*hud);
  _constructorPopup->StartRoutine(PrepareItems(hud));
}

// Takes its reference by value, as the coroutine goes on after the variables of Init are gone.
engine::Routine HUDConstructor::PrepareItems(Ref<Object> hud) {
  co_await engine::NextFrame();
  _draggableItems = hud->GetAllInDescendants<BaseDraggableItemWithBounds>(true);
  for (const ItemRef& item : _draggableItems) {
    item->Init(this);
    // Comes before Restore, so that the start is the template's place, to which an item on a fixed
    // area is sent back below.
    item->StoreStartPositionAndScale();
  }
  // A layout that can't be read must not lock the player out of making a new one.
  if (!engine::Guarded([this] { _hudLayout->Restore(); })) {
    _hudLayout->RestoreDefault();
  }
  for (const ItemRef& item : _draggableItems) {
    const auto liesOnItem = [&item](const Ref<Object>& fixed) {
      return engine::UI::AbsoluteBounds(fixed).Overlaps(item->Bounds());
    };
    if (std::ranges::any_of(_fixed, liesOnItem)) {  // an older layout may have put it where no finger reaches it
      item->RestoreStartPosition();
      item->RestoreStartScale();
    }
    item->AddCollider();
  }
}

void HUDConstructor::Store() {
  DropHeldItem();
  _hudLayout->Store();
}

void HUDConstructor::RestoreDefault() {
  DropHeldItem();
  _hudLayout->RestoreDefault();
  // Has to come after DropHeldItem, which selects the item that it drops.
  Clean();
}

void HUDConstructor::Clean() {
  // The slider's callback uses _selectedItem, so the slider goes before the selection does.
  _constructorPopup->HideScaleSlider();
  _selectedItem = nullptr;
  _boundsDrawer.Clean();
}

void HUDConstructor::OnPress(BaseDraggableItemWithBounds& item, bool isPressed) {
  // The first finger wins: while one item is held, a press on another changes neither the hold nor
  // the selection.
  if (isPressed && !_heldItem) {
    _heldItem = ItemRef(&item);
  } else if (!isPressed && _heldItem == &item) {
    _heldItem = nullptr;
  }
  if (!_heldItem || _heldItem == &item) {
    _selectedItem = ItemRef(&item);
    ShowScaleSlider();
    Redraw();
  }
}

void HUDConstructor::OnDrag(BaseDraggableItemWithBounds& item, engine::Vec2 delta) {
  if (!(_heldItem == &item)) {
    // The item has already moved when it reports the drag, so taking the delta off again keeps an
    // item that isn't held in its place.
    item.SetPositionAndScale(item.Owner().LocalPosition() - engine::Vec3(delta), item.Owner().LocalScale());
    return;
  }
  _selectedItem = _heldItem;
  _constructorPopup->HideScaleSlider();
  Redraw();
}

void HUDConstructor::OnDragEnd(BaseDraggableItemWithBounds& item) {
  if (_heldItem == &item) {
    DropHeldItem();
    ShowScaleSlider();
    Redraw();
  }
}

void HUDConstructor::DropHeldItem() {
  // The hold is cleared as it is read, so a second call does nothing, such as a Store after the
  // drag has ended.
  if (const ItemRef item = std::exchange(_heldItem, nullptr)) {
    _selectedItem = item;
    item->ReturnToScreen();
    // GetIntersections tests the selected item at its present place, so selecting it and moving it
    // onto the screen both come first; that move may itself push it onto another item.
    if (!GetIntersections().empty()) {
      item->RestoreStartPosition();
    }
  }
}

std::vector<Box> HUDConstructor::GetIntersections() const {
  std::vector<Box> boxes;
  for (const ItemRef& other : _draggableItems) {
    // Hidden items don't block, and an item that may lie on others skips this test altogether.
    if (!_selectedItem->CanStayInIntersections() && other != _selectedItem && other->Owner().ActiveSelf() &&
        other->Bounds().Overlaps(_selectedItem->Bounds())) {
      boxes.push_back(other->Bounds());
    }
  }
  // Fixed areas block even an item that may lie on others.
  for (const Ref<Object>& other : _fixed) {
    if (const Box place = engine::UI::AbsoluteBounds(other); place.Overlaps(_selectedItem->Bounds())) {
      boxes.push_back(place);
    }
  }
  return boxes;
}

float HUDConstructor::GetCurrentScaleValueForItem(const BaseDraggableItemWithBounds& item) const {
  // The reverse of SetScaleMultiplayer: with a maximum of 2, an item at 1.5 times its template's
  // scale gives 1.5 / 2 = 0.75. Only x is read, so the axes have to be scaled alike, and the
  // template's x must not be 0.
  return item.Owner().LocalScale().x / item.InitScale().x / _maxScaleMultiplayer;
}

// Needs a selected item, so callers select one first.
void HUDConstructor::ShowScaleSlider() {
  if (_selectedItem->Interactable()) {
    _constructorPopup->ShowScaleSlider(GetCurrentScaleValueForItem(*_selectedItem),
                                       [this](float progress) { OnScaleSliderProgressChanged(progress); });
  } else {
    _constructorPopup->HideScaleSlider();
  }
}

void HUDConstructor::OnScaleSliderProgressChanged(float progress) {
  // Read before the change, to put the slider back if the new size is refused.
  const float previous = GetCurrentScaleValueForItem(*_selectedItem);
  // Makes the last accepted place and size the new start, so a refused step undoes only itself and
  // not the steps before it.
  _selectedItem->StoreStartPositionAndScale();
  _selectedItem->SetScaleMultiplayer(_maxScaleMultiplayer * progress);
  // Growth may push an edge off the screen, so the item is moved in before it is tested for
  // overlaps.
  _selectedItem->ReturnToScreen();
  // Gathered at the size that was tried, as going back may end the very overlaps that are to be
  // drawn.
  const std::vector<Box> obstacles = GetIntersections();
  if (!obstacles.empty()) {
    _selectedItem->RestoreStartPosition();
    _selectedItem->RestoreStartScale();
    _constructorPopup->SetScaleScrollValue(previous);
  }
  _boundsDrawer.Redraw(_selectedItem->Bounds(), obstacles);  // they tell why it doesn't grow
}

void HUDConstructor::Redraw() {
  _boundsDrawer.Redraw(_selectedItem->Bounds(), GetIntersections());
}

}  // namespace GameHUDLayoutConstruction
