/*
 * Fills the wears window from two pieces of state, _tabType and _selectedWear. Fill reads both to
 * choose the tab, its list, the collider and the cell to open, so they must be set before it runs.
 * Selecting a cell then tries the wear on the soldier's view, or shows a model of its own on the
 * Others tab. A null _selectedWear with a marked default cell stands for wearing no skin. Tried
 * wears come off when the tab changes and when the window is disabled.
 */
#include "ui/shop/wears/WearsWindow.h"

#include "battle/avatar/appearance/PlayerAppearance.h"
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Wear.h"
#include "economy/BankManager.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/items/EmptyItemCells.h"
#include "ui/shop/upgrades/OfferUpgrade.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/wears/WearViews.h"

namespace GameUI {

REGISTER(WearsWindow)

namespace {

constexpr JexWearType SKINS_TAB = JexWearType::Shirts;

std::shared_ptr<Wear> AsWear(const std::shared_ptr<JexItem>& item) {
  return std::dynamic_pointer_cast<Wear>(item);
}

LocalPlayerView& KitView() {
  return LocalUser::SelectedKit()->View();
}

// Asks Holds rather than comparing WearType(), since the tab of Shirts must also keep Pants.
ShopManager::List<Wear> WearsOf(const WearsTabButton& tab) {
  ShopManager::List<Wear> wears = ShopManager::Instance().Wears();
  std::erase_if(wears, [&tab](const std::shared_ptr<Wear>& wear) { return !tab.Holds(wear->WearType()); });
  return wears;
}

// A blueprint that can't be crafted leads to the black market only if the bank lists none with its
// ID. If the bank does list it, nothing happens.
void Craft(const std::shared_ptr<JexItem>& wear) {
  const std::shared_ptr<Blueprint> blueprint = wear->BlueprintRel();
  if (!blueprint) {
    ExceptionAnalytic::Instance().AddException("[WearsWindow.OnCraftBtnClicked(...)] Blueprint is null.");
  } else if (blueprint->CanBeCrafted()) {
    ShopManager::Instance().CraftBlueprint(blueprint);
  } else if (std::ranges::count(BankManager::Blueprints(), blueprint->ID(), &BankBlueprint::ID) == 0) {
    engine::Log::Warning("Wear Blueprint ID not exist in BankManager.Blueprints");
    WindowsManager::Instance()->Show(WindowType::BlackMarket);
  }
}

}  // namespace

// Both skin types share one tab: Pants becomes SKINS_TAB, so that Fill can find a tab by this
// type. Dropping the selection lets Fill open on what the kit wears.
void WearsWindow::InitWearTypeToSelect(JexWearType type) {
  _tabType = PlayerAppearance::IsJexWearTypeReservedForSkin(type) ? SKINS_TAB : type;
  _selectedWear = nullptr;
}

std::string WearsWindow::WindowTitle() const {
  return engine::Localisation::Translate(Format("GuiWindows/txtWindowName_Wears_{0}", _tabType));
}

void WearsWindow::OnCreated() {
  ItemsListWindowBase::OnCreated();
  _tabs->OnTabClicked.Add(this, &WearsWindow::OnWearTabSelected);
  for (const engine::Ref<WearsTabButton>& tab : _tabs->Tabs<WearsTabButton>()) {
    tab->SetState(!WearsOf(*tab).empty());
  }
}

void WearsWindow::OnDisabled() {
  TakeOffTriedWears();
  ItemsListWindowBase::OnDisabled();
}

ItemActions WearsWindow::Actions() {
  // Equip gets null for the default skin. There is no item to put on then, so the kit loses its
  // skin of the side that the soldier shows.
  return {.Buy = [](const ItemRef& wear) { ShopManager::Instance().BuyWear(AsWear(wear)); },
          .Craft = Craft,
          .Upgrade = [](const ItemRef& item) { OfferUpgrade(item); },
          .Equip = [](const ItemRef& wear) { wear ? Equip(wear) : KitView().Undress(ShownSkinType()); }};
}

void WearsWindow::Listen(bool listens) {
  ItemsListWindowBase::Listen(listens);
  ShopManager& shop = ShopManager::Instance();
  RedrawOn(listens, shop.OnBuyWearRequestDone, shop.OnBlueprintCraftRequestDone);
  RefillOn(listens, shop.UpgradesManager().OnBuyWearUpgradeRequestDone);
}

// The default cells stand outside the list and show whether the kit wears a skin of their type, so
// they are filled again here.
void WearsWindow::Redraw() {
  FillDefaultSkins();
  ItemsListWindowBase::Redraw();
}

// ---- the list

void WearsWindow::OnWearTabSelected(BaseFilterButton& tab) {
  // The stage is cleared before InitWearTypeToSelect, which changes _tabType and with it the
  // answer of StageType().
  TakeOffTriedWears();
  if (Stage()) {
    Stage()->DisableCurrent();
  }
  InitWearTypeToSelect(dynamic_cast<WearsTabButton&>(tab).WearType());
  Fill();
  WindowsManager::Instance()->Head()->UpdateWindowsTitles();
}

void WearsWindow::Fill() {
  for (const engine::Ref<WearsTabButton>& each : _tabs->Tabs<WearsTabButton>()) {
    each->CountNews();
  }
  // A tab of exactly this type has to exist, because the list below is read from it.
  const engine::Ref<WearsTabButton> tab = _tabs->FindTab(&WearsTabButton::WearType, _tabType);
  _tabs->SelectTypeTab(tab);
  _3DViewerWearCollider->SetActive(StageType() == ContainedItemType::Wear);
  _3DViewerCharacterCollider->SetActive(StageType() == ContainedItemType::Character);
  if (const engine::Ref<CharacterView3DContainer> soldier = SoldierFor(JexWearType::None)) {
    soldier->EnableCurrent();
    _tabType == JexWearType::Masks ? soldier->ShowHead() : soldier->ShowAboveShelf();
  }
  FillDefaultSkins();
  FillItemsList(WearsOf(*tab));

  // With nothing selected and a Terror soldier on the skins tab, the type is Pants: the cell of
  // the worn Pants skin opens, or the default Terror skin if the list has no such cell.
  const JexWearType type = _tabType == SKINS_TAB ? ShownSkinType() : _tabType;
  const CellRef cell = FindCell(_selectedWear ? _selectedWear : KitView()[type]);
  if (!cell && _tabType == SKINS_TAB) {
    SelectDefaultSkin(type);
  } else {
    OpenOn(cell);
  }
}

// Unmarks both default cells, so that a default skin and a wear are never marked together.
void WearsWindow::SelectItem(const CellRef& cell) {
  _selectedWear = cell->ItemModel();
  MarkDefaultSkin(JexWearType::None);
  ItemsListWindowBase::SelectItem(cell);
}

void WearsWindow::FillDefaultSkins() {
  const auto fill = [this](EmptyJexItemScrollListItem& cell, JexWearType type) {
    cell.Owner().SetActive(_tabType == SKINS_TAB);
    // The handler copies the type, since it runs on a later tap, when the parameter is gone.
    cell.Fill(DefaultSkinNameTerm(type), !KitView().IsTypeDressed(type),
              [this, type](EmptyJexItemScrollListItem&) { SelectDefaultSkin(type); });
  };
  fill(*_defaultSwatSkinScrollListItem, JexWearType::Shirts);
  fill(*_defaultTerrorSkinScrollListItem, JexWearType::Pants);
}

void WearsWindow::MarkDefaultSkin(JexWearType type) {
  const auto mark = [](EmptyJexItemScrollListItem& cell, bool isSelected) {
    isSelected ? cell.Select() : cell.Deselect();
  };
  mark(*_defaultSwatSkinScrollListItem, type == JexWearType::Shirts);
  mark(*_defaultTerrorSkinScrollListItem, type == JexWearType::Pants);
}

// Takes the mark from the list before it marks a default cell. SoldierFor turns the soldier to the
// side of the type, so the description of null that follows speaks of that same side.
void WearsWindow::SelectDefaultSkin(JexWearType type) {
  _selectedWear = nullptr;
  MarkSelected(nullptr);
  MarkDefaultSkin(type);
  if (const engine::Ref<CharacterView3DContainer> soldier = SoldierFor(type)) {
    soldier->PlayerView()->Undress(type);
  }
  Describe(nullptr);
}

void WearsWindow::SelectEmptyItem() {
  if (_tabType == SKINS_TAB) {
    SelectDefaultSkin(ShownSkinType());
  }
}

// ---- the stage

ContainedItemType WearsWindow::StageType() const {
  return _tabType == JexWearType::Others ? ContainedItemType::Wear : ContainedItemType::Character;
}

// Although const, it may change the side that the soldier shows. The result is empty while the
// stage has no soldier or he has no model, so callers test it.
engine::Ref<CharacterView3DContainer> WearsWindow::SoldierFor(JexWearType type) const {
  const auto soldier = Stage().As<CharacterView3DContainer>();
  if (!soldier || !soldier->CurrentModel()) {
    return {};
  }
  if (PlayerAppearance::IsJexWearTypeReservedForSkin(type)) {
    soldier->SetTeamSkin(PlayerAppearance::GetTeamByWear(type));
  }
  return soldier;
}

void WearsWindow::ShowModel(const ItemRef& item) {
  if (StageType() == ContainedItemType::Wear) {
    ItemsListWindowBase::ShowModel(item);
  } else if (const engine::Ref<CharacterView3DContainer> soldier = SoldierFor(AsWear(item)->WearType())) {
    soldier->PlayerView()->Dress(AsWear(item));
  }
}

// Without a model there is nothing to reset, as when the window closes before the soldier has one.
void WearsWindow::TakeOffTriedWears() const {
  if (const auto soldier = Stage().As<CharacterView3DContainer>(); soldier && soldier->CurrentModel()) {
    soldier->ResetViewToSelectedKit();
  }
}

}  // namespace GameUI
