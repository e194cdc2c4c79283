/*
 * Lists the medals that the player can put into one of two slots, and remembers what he taps. Fill
 * serves both the opening and the change of slot: it gathers the medals for the slot and marks the
 * tile of the current one. A tap moves the mark and stores the medal as that slot's choice, and
 * the choices are kept apart, so they outlast a switch between the slots. A tile also has an info
 * button, which is the source for the medal hover.
 */
#include "ui/progression/medals/MedalsWindow.h"

#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "profile/NewlyAddedItemsManager.h"
#include "progression/Achievement.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/progression/medals/MedalInfoHover.h"

using engine::Ref;

namespace GameUI {

// Opens the hover. The default medals have none.
class MedalRewardInfoBtn : public engine::Component, public MedalHoverSource {
 public:
  void Init(const Medal& medal) {
    // Looked up anew by item id, without a slot. Where that finds nothing the button is hidden,
    // and no hover can be asked for.
    _medal = MedalsList::Instance().GetMedal(medal.ItemID(), MedalSlotNumber::None);
    Owner().SetActive(_medal != nullptr);
  }
  std::shared_ptr<Medal> HoverMedal() const override { return _medal; }

 private:
  std::shared_ptr<Medal> _medal;

  COMPONENT(MedalRewardInfoBtn, engine::Component)
  FIELDS()
};

class MedalScrollViewItem : public engine::Component {
 public:
  void InitCallbacks(std::function<void(MedalScrollViewItem&)> handler) { _onItemClickedHandler = std::move(handler); }

  // A new one is marked this once.
  void Fill(const std::shared_ptr<Medal>& medal, MedalSlotNumber slot) {
    _medal = medal;
    _tex->Fill(medal);
    // The order matters: default medals share one text, a medal from an achievement goes by the
    // achievement's name, and only the rest use their own.
    _nameLocLabel->SetTerm(MedalsList::IsDefault(medal)    ? "Medals/txtNoMedal"
                           : medal->ConnectedAchievement() ? medal->ConnectedAchievement()->Name()
                                                           : medal->Name());
    _slotParams->Set("value", std::to_string(static_cast<int>(slot)));
    _infoBtn->Init(*medal);
    // The badge is set before the medal is reported as inspected, so that it still shows during
    // this visit.
    _newNotification->SetCount(medal->IsNewlyAdded() ? 1 : 0);
    if (medal->IsNewlyAdded()) {
      NewlyAddedItemsManager::OnNewItemInspected(medal);
    }
  }

  const std::shared_ptr<Medal>& ItemModel() const { return _medal; }
  void SetSelectedState(bool selected) { _selectedState->SetActive(selected); }

  void OnItemClicked() {
    _newNotification->SetCount(0);
    _onItemClickedHandler(*this);
  }

 private:
  Ref<MedalTexture> _tex;
  Ref<engine::LocalisedLabel> _nameLocLabel;
  Ref<engine::Object> _selectedState;
  Ref<engine::LocalisedParams> _slotParams;
  Ref<SmallNotificationView> _newNotification;
  Ref<MedalRewardInfoBtn> _infoBtn;
  std::shared_ptr<Medal> _medal;
  std::function<void(MedalScrollViewItem&)> _onItemClickedHandler;

  COMPONENT(MedalScrollViewItem, engine::Component)
  FIELDS(_tex, _nameLocLabel, _selectedState, _slotParams, _newNotification, _infoBtn)
  METHODS(OnItemClicked)
};

REGISTER(MedalRewardInfoBtn)
REGISTER(MedalScrollViewItem)
REGISTER(MedalsWindow)

void MedalsWindow::OnEnabled() {
  WindowBase::OnEnabled();
  // Builds the list again for the slot shown last, which takes in medals bought since the window
  // was last open.
  Fill(_selectedSlot);
}

void MedalsWindow::Fill(MedalSlotNumber slot) {
  // Comes first, because Choice() below picks its entry by _selectedSlot.
  _selectedSlot = slot;
  _slot1.SetSelectedState(slot == MedalSlotNumber::First);
  _slot2.SetSelectedState(slot == MedalSlotNumber::Second);
  // A medal tapped for this slot outranks the one in the profile; otherwise a switch to the other
  // slot and back would mark the old one again.
  const std::shared_ptr<JexItem> marked = Choice() != nullptr ? Choice() : LocalUser::MedalSlot()[slot];
  std::vector<std::shared_ptr<Medal>> medals;
  std::ranges::copy_if(MedalsList::Instance().Medals(), std::back_inserter(medals), [slot](const auto& medal) {
    // Bought medals are listed for either slot, one that isn't bought only if it is this slot's
    // default.
    return medal->IsBuyed() || MedalsList::DefaultSlotOf(medal) == slot;
  });
  _list.Fill<MedalScrollViewItem>(medals, [&](MedalScrollViewItem& tile, const std::shared_ptr<Medal>& medal) {
    // Compared by item id, since the profile's item needn't be the same object as the one in the
    // list. With nothing to mark, no tile is selected.
    const bool isMarked = marked != nullptr && marked->ItemID() == medal->ItemID();
    tile.InitCallbacks(std::bind_front(&MedalsWindow::OnMedalItemClicked, this));
    tile.Fill(medal, slot);
    tile.SetSelectedState(isMarked);
    // Kept so that the next tap can take the mark off this tile.
    if (isMarked) {
      _selectedMedalView = tile;
    }
  });
  _list.Rewind();
}

void MedalsWindow::OnMedalItemClicked(MedalScrollViewItem& clicked) {
  if (_selectedMedalView) {
    _selectedMedalView->SetSelectedState(false);
  }
  _selectedMedalView = clicked;
  // Writes entry 1 for the second slot and entry 0 otherwise; the other slot's choice stays as it
  // is.
  Choice() = clicked.ItemModel();
  clicked.SetSelectedState(true);
}

}  // namespace GameUI
