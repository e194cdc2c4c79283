#pragma once

#include <memory>

#include "profile/KillStreakSlot.h"
#include "ui/framework/popups/PopupInfo.h"

class JexItem;

namespace GameUI {

// Opens the popup for the next level of a weapon, a wear or a killstreak; none when the player can't have that yet.
// Either way the item's upgrade no longer counts as new. The slot is that which a killstreak is chosen for.
engine::Ref<PopupInfo> OfferUpgrade(const std::shared_ptr<JexItem>& item,
                                    KillStreakSlot::Slot slot = KillStreakSlot::Slot::None);

}  // namespace GameUI
