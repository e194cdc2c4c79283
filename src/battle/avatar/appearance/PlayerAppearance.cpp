/*
 * Keeps a player's body, side, skin and headwear in step while assets arrive late and bodies are
 * reused. Init collects the skin models, drops old accessories and starts loads for the wears;
 * each finished load checks its number before it touches the body. ChangeTeam hides the old skin,
 * picks the new one and shows it, and Show puts the accessories on again. The shared state is
 * _currentSkin, which Hide empties, and _isVisible, which decides whether things put on are also
 * shown. InitSkins must come first, since the skin calls find their models in _skins.
 */
#include "battle/avatar/appearance/PlayerAppearance.h"

#include <algorithm>

#include "battle/avatar/appearance/RimSettings.h"
#include "data/catalogue/Wear.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "foundation/Utils.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/PlayerView.h"

REGISTER(PlayerAppearance)

using engine::Log;
using AccessoryRef = engine::Ref<BaseAccessoryModel>;

namespace {

// Shared by all characters; each SetCurrentTeam overwrites it.
BattleTeam lastUsedTeam = BattleTeam::None;

bool IsForTheHead(const AccessoryRef& accessory) {
  const JexWearType type = accessory ? accessory->WearType() : JexWearType::None;
  return type == JexWearType::Hats || type == JexWearType::Masks || type == JexWearType::Heads;
}

// Loads go on while the model is hidden or waits in the pool.
void StartLoad(engine::Routine load) {
  // The routine belongs to the connection manager and not to this component, so it can outlast the
  // body. That is why the load routines are static, hold a Ref to it and test that after waiting.
  ConnectionManager::Instance().StartRoutine(std::move(load));
}

void Discard(const AccessoryRef& accessory) {
  accessory->OnDetach();
  engine::DestroyNow(accessory->Owner());
}

}  // namespace

SkinType PlayerAppearance::GetSkinByWear(JexWearType wearType) {
  return wearType == JexWearType::Shirts  ? SkinType::Swat
         : wearType == JexWearType::Pants ? SkinType::Terror
                                          : SkinType::none;
}

JexWearType PlayerAppearance::GetWearByTeamSkin(SkinType skin) {
  return skin == SkinType::Swat     ? JexWearType::Shirts
         : skin == SkinType::Terror ? JexWearType::Pants
                                    : JexWearType::None;
}

BattleTeam PlayerAppearance::LastUsedTeam() {
  return lastUsedTeam;
}

// ---- setting up

void PlayerAppearance::Init(const WearData& wears) {
  // The order matters: InitWear needs the models that InitSkins collects, and InitAccessory has to
  // cancel the old loads before InitWear numbers new ones.
  InitSkins(true);
  InitAccessory();
  InitWear(wears);
}

void PlayerAppearance::InitSkins(bool simplifyShader) {
  _skins.clear();
  for (const engine::Ref<SkinModel>& model : GetAllInDescendants<SkinModel>(true)) {
    // All bodies start switched off; Show switches on the chosen one.
    model->Owner().SetActive(false);
    // Before anybody changes it: the next wearer of this body starts from it again.
    model->CacheSkin();
    _skins[model->Skin()] = model;
    if (const auto renderer = model->GetInDescendants<engine::Renderer>(true); renderer && simplifyShader) {
      renderer->Material()->SetFloat("_DiffuseOnly", 1);
    }
  }
}

void PlayerAppearance::InitAccessory() {
  CleanAccessories();
}

// The resets come before the requests because each reset raises the side's number; done
// afterwards, they would cancel the loads just started.
void PlayerAppearance::InitWear(const WearData& wears) {
  // Also without data: he must not keep the skins of the body's last wearer.
  ResetSkinToDefault(SkinType::Swat);
  ResetSkinToDefault(SkinType::Terror);
  for (const KitWear& wear : ReadWears(wears).value_or(std::vector<KitWear>())) {
    if (wear.Type == JexWearType::Hats || wear.Type == JexWearType::Masks) {
      AddAccessory(wear.SystemName);
    } else if (IsJexWearTypeReservedForSkin(wear.Type)) {
      AddSkinAsset({wear.SystemName, GetSkinByWear(wear.Type), nullptr});
    }
  }
}

void PlayerAppearance::OnDestroyed() {
  // A hat that was shot off hangs below nothing of this body.
  for (const AccessoryRef& accessory : _accessories) {
    if (accessory && accessory->PhysicsModel()) {
      engine::Destroy(accessory->PhysicsModel()->Owner());
    }
  }
}

// ---- side and visibility

void PlayerAppearance::SetCurrentTeam(BattleTeam team) {
  _currentTeam = lastUsedTeam = team;
}

void PlayerAppearance::ChangeTeam(BattleTeam team) {
  SetCurrentTeam(team);
  // Hide must come before ChangeSkin: it works on _currentSkin, and the old model would stay
  // visible once that points to the new one. As Hide also empties it, a side without a model
  // leaves nothing shown.
  Hide();
  ChangeSkin(GetTeamSkin(team));
  Show();
}

void PlayerAppearance::ChangeSkin(SkinType skin) {
  if (const engine::Ref<SkinModel> model = Skin(skin)) {
    _currentSkin = model;
  }
  // Also after a failed lookup, when the skin from before, if there is one, just gets its rim
  // again.
  SetupMaterial();
}

void PlayerAppearance::Show() {
  _isVisible = true;
  if (_currentSkin) {
    _currentSkin->Owner().SetActive(true);
    _currentSkin->Show();
    ShowAdditionOfDefaultSkin(true);
    ApplyCurrentAccessories();
  }
}

void PlayerAppearance::Hide() {
  _isVisible = false;
  if (const engine::Ref<SkinModel> skin = std::exchange(_currentSkin, nullptr)) {
    skin->Hide();
    // Called directly, as ShowAdditionOfDefaultSkin does nothing once _isVisible is false.
    skin->SetAdditionVisualState(false);
  }
  HideAccessories();
}

void PlayerAppearance::ShowAdditionOfDefaultSkin(bool shown) {
  // IsCurrentSkinDefault is true only with a current skin, so the pointer needs no test of its
  // own. Without a PlayerView it is false, and the addition is left as it is.
  if (_isVisible && IsCurrentSkinDefault()) {
    _currentSkin->SetAdditionVisualState(shown);
  }
}

void PlayerAppearance::Kill(PlayerHitZone hitZone, const engine::Vec3& shotImpulse) {
  const auto hat = std::ranges::find_if(
      _accessories, [](const AccessoryRef& accessory) { return IsForTheHead(accessory) && accessory->PhysicsModel(); });
  // A 60th of the shot's impulse plus a fixed push upwards: an impulse of 600 to the side becomes
  // 10 to the side and 45 up.
  if (hitZone == PlayerHitZone::HEAD && hat != _accessories.end()) {
    (*hat)->PhysicsModel()->Detach(shotImpulse / 60 + engine::Vec3::Up() * 45);
  }
}

// ---- skins

engine::Ref<SkinModel> PlayerAppearance::Skin(SkinType type) const {
  return ValueOr(_skins, type);
}

void PlayerAppearance::CacheSkin(SkinType type) {
  CacheSkinMesh(type);
  CacheSkinMaterial(type);
}
void PlayerAppearance::CacheSkinMesh(SkinType type) {
  if (const engine::Ref<SkinModel> model = Skin(type)) {
    model->CacheSkinMesh();
  }
}
void PlayerAppearance::CacheSkinMaterial(SkinType type) {
  if (const engine::Ref<SkinModel> model = Skin(type)) {
    model->CacheMaterial();
  }
}

void PlayerAppearance::ResetSkinToDefault(SkinType type) {
  // Makes any load still under way for this side outdated, so that it can't cover the default
  // again.
  ++_skinRequests[type];
  if (const engine::Ref<SkinModel> model = Skin(type)) {
    model->Revert();
    SetupMaterial();
  }
}

void PlayerAppearance::Revert() {
  for (const auto& [type, model] : _skins) {
    ResetSkinToDefault(type);
  }
}

void PlayerAppearance::AddSkinAsset(const SkinLoadInfo& loadInfo) {
  // Each request takes the side's next number. If a first one gets 5 and a second 6, the first
  // finds 6 on its return and is dropped, whichever finishes first.
  StartLoad(LoadSkin(this, loadInfo, ++_skinRequests[loadInfo.skinType]));
}

engine::Routine PlayerAppearance::LoadSkin(engine::Ref<PlayerAppearance> self, SkinLoadInfo loadInfo, int request) {
  const auto load = engine::Assets::LoadAsync<PlayerSkinAsset>("CharacterSkins/" + loadInfo.systemName);
  co_await load;
  if (self && self->_skinRequests[loadInfo.skinType] == request) {
    self->OnLoadSkin(loadInfo, load->Asset());
  }
}

void PlayerAppearance::OnLoadSkin(const SkinLoadInfo& loadInfo, const engine::Ref<PlayerSkinAsset>& asset) {
  if (const engine::Ref<SkinModel> model = Skin(loadInfo.skinType)) {
    model->SetAdditionVisualState(false);
  }
  if (asset) {
    // A material in the request goes before the asset's own.
    AttachSkin(loadInfo.skinType, asset->Skin(), loadInfo.mat ? loadInfo.mat : asset->BattleSkinMaterial());
  }
}

void PlayerAppearance::AttachSkin(SkinType type, const engine::Ref<PlayerSkinAsset>& skinAsset) {
  if (skinAsset) {
    AttachSkin(type, skinAsset->Skin(), skinAsset->BattleSkinMaterial());
  }
}

void PlayerAppearance::AttachSkin(SkinType type, const SkinInfo& skinInfo, const MaterialRef& mat) {
  if (const engine::Ref<SkinModel> model = Skin(type)) {
    model->AttachSkin(skinInfo);
    model->SetMaterial(mat);
    // The rim values are set on the material, so a new material needs them again.
    SetupMaterial();
  }
}

void PlayerAppearance::SetMenuMaterial(SkinType type, const MaterialRef& mat) {
  if (const engine::Ref<SkinModel> model = Skin(type)) {
    model->SetMenuMat(mat);
  }
}

bool PlayerAppearance::IsCurrentSkinDefault() const {
  // Tests _playerView itself, so that a character without one doesn't log the error of
  // IsSkinDefault each time.
  return _playerView && _currentSkin && IsSkinDefault(_currentSkin->Skin());
}

bool PlayerAppearance::IsSkinDefault(SkinType type) const {
  if (!_playerView) {
    Log::Error(Format("PlayerAppearance [IsSkinDefault(SkinType)] Error! _playerView is null! skinType={0}", type));
    return false;
  }
  const PlayerView::WearRef wear = (*_playerView)[GetWearByTeamSkin(type)];
  // No wear in that place, or one with the ID 0, means that nothing of his own is worn there.
  return !wear || wear->ItemID() == 0;
}

// ---- the light on the rim

void PlayerAppearance::SetupMaterial() {
  const RimSettings rim = RimSettings::ForCharacters();
  SetupMaterialRim(rim.RimPower, rim.RimShift);
}

void PlayerAppearance::SetupMaterialRim(float power, float shift) {
  if (_currentSkin) {
    _currentSkin->SetupMaterial(power, shift);
    SetupAdditionMaterial(power, shift);
  }
}

void PlayerAppearance::SetupAdditionMaterial(float power, float shift) {
  const engine::Ref<engine::Object> addition = _currentSkin ? _currentSkin->Addition() : nullptr;
  if (const engine::Ref<engine::Renderer> renderer = addition ? addition->Get<engine::Renderer>() : nullptr) {
    RimSettings::SetupMaterial(renderer->Material(), power, shift);
  }
}

// ---- accessories

void PlayerAppearance::AddAccessory(const std::string& systemName) {
  StartLoad(LoadAccessory(this, systemName, ++_accessoryRequests));
}

engine::Routine PlayerAppearance::LoadAccessory(engine::Ref<PlayerAppearance> self, std::string systemName,
                                                int request) {
  const std::string path = "Accessories/" + systemName;
  const auto load = engine::Assets::LoadAsync<BaseAccessoryModel>(path);
  co_await load;
  // Numbers start at 1 and the marks at 0, so without any cleaning each load passes. If all are
  // cleaned after request 3, the mark is 3: loads 1 to 3 are dropped and 4 is kept. The type is
  // known only from the loaded asset, so the mark for it can't be tested earlier.
  const auto wasCleaned = [&](JexWearType type) { return request <= self->_cleanedAfterRequest[type]; };
  if (!self || wasCleaned(JexWearType::None) || (load->Asset() && wasCleaned(load->Asset()->WearType()))) {
    co_return;
  }
  if (!load->Asset()) {
    Log::Error(Format("Accessory model not found: {0} at path: {1}", systemName, path));
  }
  // A failed load is passed on as none, so that listeners of OnAddAccessory hear of it too.
  self->OnLoadAccessory(load->Asset() ? engine::Clone(load->Asset(), self->Owner()) : nullptr);
}

void PlayerAppearance::OnLoadAccessory(const AccessoryRef& model) {
  if (model) {
    Vexil::Utils::SetLayerRecursively(model->Owner(), Owner().Layer());
    // Hidden at first; PutOn shows it only if the body is visible.
    model->Hide();
    _accessories.push_back(model);
  }
  OnAddAccessory(model);
  ApplyCurrentAccessories();
}

void PlayerAppearance::ApplyCurrentAccessories() {
  // Hide empties _currentSkin, so an accessory that arrives on a hidden body picks the side's skin
  // here again, without showing it.
  if (!_currentSkin) {
    ChangeSkin(GetTeamSkin(_currentTeam));
  }
  if (!_currentSkin) {
    return;
  }
  if (_accessories.empty()) {
    ShowAdditionOfDefaultSkin(true);
  }
  for (const AccessoryRef& accessory : _accessories) {
    if (IsForTheHead(accessory)) {
      PutOn(accessory);
    } else if (accessory) {
      Log::Error(IsJexWearTypeReservedForSkin(accessory->WearType()) ? "attach skin" : "Unhandled accessory type");
    }
  }
}

void PlayerAppearance::PutOn(const AccessoryRef& accessory) {
  // A type without a slot of its own goes to the first slot, so _headSlots must have at least one
  // entry: at(0) throws on an empty list.
  const auto fitting = std::ranges::find(_headSlots, accessory->WearType(), &SkinSlot::type);
  (fitting != _headSlots.end() ? *fitting : _headSlots.at(0)).Attach(accessory);
  if (_isVisible) {
    // The default skin's addition gives way to an accessory that replaces it.
    ShowAdditionOfDefaultSkin(!accessory->ReplaceDefault());
    accessory->Show();
  }
}

void PlayerAppearance::HideAccessories() {
  for (const AccessoryRef& accessory : _accessories) {
    if (accessory) {
      accessory->Hide();
    }
  }
}

void PlayerAppearance::CleanAccessory(JexWearType wearType) {
  // Marks loads as well as models: hats requested up to now are dropped on arrival when hats are
  // cleaned, while a mask still under way is kept.
  _cleanedAfterRequest[wearType] = _accessoryRequests;
  for (const AccessoryRef& accessory : _accessories) {
    if (accessory && accessory->WearType() == wearType) {
      Discard(accessory);
    }
  }
  std::erase(_accessories, nullptr);
}

void PlayerAppearance::CleanAccessories() {
  _cleanedAfterRequest[JexWearType::None] = _accessoryRequests;
  // The list is emptied before the first model is destroyed, so nothing called on the way finds a
  // dying one in it.
  for (const AccessoryRef& accessory : std::exchange(_accessories, {})) {
    if (accessory) {
      Discard(accessory);
    } else {
      Log::Error("Accessory model is null but you are trying to Destroy it!");
    }
  }
  // With no accessory left to replace it, the addition may be seen again.
  ShowAdditionOfDefaultSkin(true);
}

std::optional<std::string> PlayerAppearance::GetAccessoryNameThatAlreadyApply(JexWearType wearType) const {
  for (const AccessoryRef& accessory : _accessories) {
    if (accessory && accessory->WearType() == wearType) {
      const std::string name = accessory->SystemName();
      // "cap(Clone)" gives "cap"; a name without the ending is returned whole.
      return name.substr(0, name.find("(Clone)"));
    }
  }
  return std::nullopt;
}
