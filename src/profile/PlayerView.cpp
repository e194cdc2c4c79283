#include "profile/PlayerView.h"

PlayerView::PlayerView(const GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserKits::JSON_Wear& json) {
  const int ids[] = {json.ha, json.ma, json.gl, json.sh, json.pa, json.bo, json.ba, json.ot, json.he};
  for (std::size_t i = 0; i < _places.size(); ++i) {
    _places[i].WearID = ids[i];
  }
}

std::shared_ptr<Wear> PlayerView::operator[](JexWearType type) const {
  const std::size_t index = static_cast<std::size_t>(type) - 1;
  return index < _places.size() ? _places[index].Wear : nullptr;
}

bool PlayerView::IsDressed(const Wear& wear) const {
  const std::shared_ptr<Wear> worn = (*this)[wear.WearType()];
  return worn != nullptr && worn->ItemID() == wear.ItemID();
}

void PlayerView::SyncWithInventory(const std::vector<std::shared_ptr<Wear>>& wears) {
  for (const std::shared_ptr<Wear>& wear : wears) {
    const std::size_t index = static_cast<std::size_t>(wear->WearType()) - 1;
    if (index < _places.size() && _places[index].WearID != 0 && _places[index].WearID == wear->ItemID()) {
      _places[index].Wear = wear;
    }
  }
}
