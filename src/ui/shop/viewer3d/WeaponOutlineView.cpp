/*
 * Gives the meshes of a weapon's model colliders and notes their shared materials, so that one
 * piece can wear the outline material and get its own back later. The pieces have to be set up
 * before an outline is asked for, because the search goes through the list made then.
 */
#include "ui/shop/viewer3d/WeaponOutlineView.h"

#include "engine/assets/Assets.h"
#include "engine/physics/Collider.h"

namespace GameUI {

REGISTER(WeaponOutlineView)

void WeaponOutlineView::OnCreated() {
  _outlineMaterial = engine::Assets::Load<engine::Material>("ObjectOutline");
}

void WeaponOutlineView::Setup(std::string systemName) {
  _systemName = std::move(systemName);
  SetupWeapon();
}

void WeaponOutlineView::SetupWeapon() {
  for (const auto& renderer : GetAllInDescendants<engine::MeshRenderer>(true)) {
    renderer->Owner().Add<engine::MeshCollider>();
    _pieces.push_back({renderer, renderer->SharedMaterial()});
  }
}

void WeaponOutlineView::OutlineSelectedPart(std::string_view collName) {
  DeselectOutlinedPart();
  // Searched from the back: of several pieces with one name, the last added is outlined. An
  // unknown name leaves none outlined.
  const auto piece = std::find_if(_pieces.rbegin(), _pieces.rend(),
                                  [&](const Piece& one) { return one.Renderer->Name() == collName; });
  if (piece != _pieces.rend()) {
    piece->Renderer->SetMaterial(_outlineMaterial);
    const engine::Ref<engine::Material> outlined = piece->Renderer->Material();
    outlined->SetFloat("_Outline", 0.025f);
    outlined->SetMainTexture(piece->OwnMaterial ? piece->OwnMaterial->MainTexture() : nullptr);
  }
}

void WeaponOutlineView::DeselectOutlinedPart() {
  for (const Piece& piece : _pieces) {
    piece.Renderer->SetMaterial(piece.OwnMaterial);
  }
}

}  // namespace GameUI
