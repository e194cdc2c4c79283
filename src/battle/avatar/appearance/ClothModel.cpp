/*
 * Finds the renderers of a worn piece through its group of levels and uses them to change material
 * or shader, show or hide it, and bring back a remembered material. The group and its LODGroupInfo
 * are looked up on first use and then kept. CacheMaterial has to run before SetMaterial if Revert
 * is to have something to put back. The controller passes the same calls on to a list of such
 * models and picks some of them by wear type or by a part of their name.
 */
#include "battle/avatar/appearance/ClothModel.h"

#include <algorithm>

#include "battle/avatar/appearance/RimSettings.h"
#include "foundation/Utils.h"

REGISTER(ClothModel)

using MaterialRef = engine::Ref<engine::Material>;
using RendererRef = engine::Ref<engine::Renderer>;

engine::Ref<engine::LodGroup> ClothModel::ActiveLODGroup() {
  if (!_activeLODGroup) {
    _activeLODGroup = GetInDescendants<engine::LodGroup>(true);
  }
  return _activeLODGroup;
}

LODGroupInfo* ClothModel::ActiveLODGroupInfo() {
  // ActiveLODGroup() in the condition also fills _activeLODGroup, which the next line reads. The
  // info is built once, so a group that InitLODGroup sets later doesn't reach it.
  if (!_lodGroupInfo && ActiveLODGroup()) {
    _lodGroupInfo.emplace(Owner(), _activeLODGroup);
  }
  return _lodGroupInfo ? &*_lodGroupInfo : nullptr;
}

void ClothModel::InitLODGroup() {
  // Looks on its own object alone, so a group further down, which ActiveLODGroup would accept,
  // doesn't count here.
  _activeLODGroup = Get<engine::LodGroup>();
  if (!_activeLODGroup) {
    _activeLODGroup = Vexil::Utils::CreateLODGroup(Owner(), {1, 0.8f});
  }
}

// Those of the best level first.
std::vector<RendererRef> ClothModel::Renderers() {
  std::vector<RendererRef> renderers;
  if (ActiveLODGroup()) {
    for (const engine::LodLevel& level : _activeLODGroup->Levels()) {
      renderers.insert(renderers.end(), level.Renderers.begin(), level.Renderers.end());
    }
  }
  return renderers;
}

void ClothModel::CacheMaterial() {
  // Not the renderer's own copy, which ends when it gets another material.
  if (const std::vector<RendererRef> renderers = Renderers(); !_cachedDefaultMaterial && !renderers.empty()) {
    const MaterialRef material = renderers.front()->SharedMaterial();
    _cachedDefaultMaterial = material && material->BelongsToRenderer() ? material->Copy() : material;
  }
}

void ClothModel::Revert() {
  if (_cachedDefaultMaterial) {
    SetMaterial(_cachedDefaultMaterial);
  }
}

void ClothModel::SetMaterial(const MaterialRef& material) {
  for (const RendererRef& renderer : Renderers()) {
    renderer->SetMaterial(material);
  }
}

void ClothModel::SetMenuMat(const MaterialRef& material) {
  if (const std::vector<RendererRef> renderers = Renderers(); !renderers.empty()) {
    renderers.front()->SetMaterial(material);
  }
}

void ClothModel::SetShader(const std::string& shader) {
  for (const RendererRef& renderer : Renderers()) {
    renderer->Material()->SetShader(shader);
  }
}

void ClothModel::SetupMaterial(float rimPower, float rimShift) {
  // Goes through the renderers below the object instead of Renderers(), so the rim is set even
  // without a group of levels.
  for (const RendererRef& renderer : GetAllInDescendants<engine::Renderer>(true)) {
    RimSettings::SetupMaterial(renderer->Material(), rimPower, rimShift);
  }
}

void ClothModel::SetVisualState(bool state) {
  if (LODGroupInfo* levels = ActiveLODGroupInfo()) {
    levels->GroupState(state);
  }
}

// ---- several together

std::vector<engine::Ref<ClothModel>> ClothModelController::Present() const {
  std::vector<engine::Ref<ClothModel>> present = _clothModels;
  // Works on a copy, so _clothModels keeps its empty entries and the order of Add, on which
  // SetPartState depends for its first match.
  std::erase(present, nullptr);
  return present;
}

void ClothModelController::Revert() {
  for (const engine::Ref<ClothModel>& model : Present()) {
    model->Revert();
  }
}
void ClothModelController::SetMaterial(const MaterialRef& material) {
  for (const engine::Ref<ClothModel>& model : Present()) {
    model->SetMaterial(material);
  }
}
void ClothModelController::SetShader(const std::string& shader) {
  for (const engine::Ref<ClothModel>& model : Present()) {
    model->SetShader(shader);
  }
}
void ClothModelController::SetActive(bool on) {
  for (const engine::Ref<ClothModel>& model : Present()) {
    model->SetVisualState(on);
  }
}

void ClothModelController::SetPartState(JexWearType wearType, bool state) {
  for (const engine::Ref<ClothModel>& model : Present()) {
    if (model->WearType() == wearType) {
      return model->SetVisualState(state);
    }
  }
}

std::string ClothModelController::GetSecondaryName(std::string_view name) {
  // Cuts off two leading parts: "a_b_hair_c" becomes "b_hair_c", then "hair_c", and the return
  // gives "hair". "a_b" has one mark and gives an empty string. Without a third mark the whole
  // rest counts, so "a_b_hair(Clone)" gives "hair(Clone)".
  for (int skipped = 0; skipped < 2; ++skipped) {
    const std::size_t mark = name.find('_');
    if (mark == std::string_view::npos) {
      return {};
    }
    name.remove_prefix(mark + 1);
  }
  return std::string(name.substr(0, name.find('_')));
}

void ClothModelController::HideHair() {
  for (const engine::Ref<ClothModel>& model : Present()) {
    if (GetSecondaryName(model->SystemName()) == "hair") {
      Vexil::Utils::ChangeComponentEnableState(model->Get<engine::Renderer>(), false);
      model->Owner().SetActive(false);
    }
  }
}

bool ClothModelController::IsMaskHidingHead() const {
  return std::ranges::any_of(Present(), [](const auto& model) { return GetSecondaryName(model->SystemName()) == "H"; });
}
