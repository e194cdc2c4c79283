/*
 * Turns the places and scales of a HUD's movable items into a JSON array and back. The items are
 * gathered once, when the layout is built, and entries find them by name. Restoring the player's
 * layout first applies the stored text, then sends items that overlap back to their default
 * places, in passes, since one that goes home may land on another. The texts themselves are kept
 * by HUDLayoutDataManager.
 */
#include "battle/hud/layout/HUDLayout.h"

#include <algorithm>

#include "battle/hud/layout/DraggableItemWithBounds.h"
#include "battle/hud/layout/HUDLayoutDataManager.h"
#include "engine/json/Node.h"
#include "engine/json/Writer.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/ui/UI.h"

namespace GameHUDLayoutConstruction {

using engine::JsonNode;
using engine::Ref;
using engine::Vec3;

namespace {

void WriteVector3(engine::JsonWriter& json, std::string_view key, const Vec3& vector) {
  json.Key(key).Object();
  json.Member("x", Format("{0}", vector.x)).Member("y", Format("{0}", vector.y)).Member("z", Format("{0}", vector.z));
  json.End();
}

// Some devices wrote a comma before the decimals.
float ParseComponent(const JsonNode& node) {
  // A component may be a text or a bare number: "-120,5" becomes "-120.5", and a plain 80 is
  // written out as text first. What still doesn't parse counts as 1.
  const std::string text = node.IsText() ? engine::ReplaceAll(node.ToText(), ",", ".") : node.Write();
  return engine::Parse<float>(text).value_or(1);
}

Vec3 ParseVector3(const JsonNode& node) {
  return {ParseComponent(node["x"]), ParseComponent(node["y"]), ParseComponent(node["z"])};
}

// Without its children, which differ between the editor and a battle.
engine::Box PlaceOf(const Ref<BaseDraggableItemWithBounds>& item) {
  const Ref<engine::Object> object(item->Owner());
  return engine::UI::RelativeBounds(object->Root(), object, true, false);
}

}  // namespace

HUDLayout::HUDLayout(const Ref<engine::Object>& hud)
    : _draggableItems(hud->GetAllInDescendants<BaseDraggableItemWithBounds>(true)) {}

std::string HUDLayout::FormCurrentLayoutJSON() const {
  engine::JsonWriter json;
  json.Array();
  for (const Ref<BaseDraggableItemWithBounds>& item : _draggableItems) {
    // Empty references are skipped, and so are items that neither follow another nor can be
    // touched. For a follower, the place and scale are those of the item it follows, but the name
    // stays its own, since SetViewData searches by it.
    if (item && (item->FollowedItem() || item->Interactable())) {
      const engine::Object& placed = (item->FollowedItem() ? item->FollowedItem() : item)->Owner();
      json.Object().Member("name", item->Name());
      WriteVector3(json, "position", placed.LocalPosition());
      WriteVector3(json, "scale", placed.LocalScale());
      json.End();
    }
  }
  return json.End().Text();
}

void HUDLayout::Store() const {
  HUDLayoutDataManager::Instance().Store(FormCurrentLayoutJSON());
}

void HUDLayout::Restore(const std::string& layoutJSON, std::string_view only) const {
  if (layoutJSON.empty()) {
    return;
  }
  const JsonNode layout = JsonNode::Parse(layoutJSON);
  // Checked before the first entry is applied, so a text whose outermost value isn't an array
  // moves nothing.
  if (!layout.IsArray()) {
    throw engine::ParseError("A HUD layout is an array");
  }
  for (const JsonNode& entry : layout.Items()) {
    if (const std::string name = entry["name"].ToText(); only.empty() || name == only) {
      SetViewData(name, ParseVector3(entry["position"]), ParseVector3(entry["scale"]));
    }
  }
}

// The number of passes is limited to the number of items, because default places that overlap each
// other would otherwise keep the loop going forever. With 8 items there are at most 8 passes,
// fewer once a pass finds no overlap.
void HUDLayout::Restore() const {
  Restore(HUDLayoutDataManager::Instance().GetUserLayoutJSON());
  // Who goes home may meet the next one there.
  for (std::size_t i = 0; i < _draggableItems.size() && SendHomeWhatOverlaps(); ++i) {
  }
}

// Places are measured anew for each pair, so an item sent home early in the pass is seen at its
// new place by those after it. Of two that overlap, the earlier in the list goes first, and the
// later stays if that has cleared the overlap. Without a default text the answer is false, which
// ends the passes.
bool HUDLayout::SendHomeWhatOverlaps() const {
  const std::string home = HUDLayoutDataManager::Instance().GetDefaultLayoutJSON();
  bool hasFound = false;
  for (const Ref<BaseDraggableItemWithBounds>& item : _draggableItems) {
    const auto isBelow = [&](const Ref<BaseDraggableItemWithBounds>& other) {
      return !item->MayMeet(*other) && PlaceOf(other).Overlaps(PlaceOf(item));
    };
    if (!home.empty() && std::ranges::any_of(_draggableItems, isBelow)) {
      Restore(home, item->Name());
      hasFound = true;
    }
  }
  return hasFound;
}

void HUDLayout::RestoreDefault() const {
  Restore(HUDLayoutDataManager::Instance().GetDefaultLayoutJSON());
}

// FormCurrentLayoutJSON leaves out items that can't be touched and follow none, so a text meant to
// hold them has to be formed before this call.
void HUDLayout::DisableDragAbility() const {
  for (const Ref<BaseDraggableItemWithBounds>& item : _draggableItems) {
    item->SetInteractable(false);
    item->SetEnabled(false);
  }
}

// Only the first item of that name is changed, and an unknown name is ignored. ReturnToScreen
// comes last because it has to judge the new position and scale.
void HUDLayout::SetViewData(const std::string& name, const Vec3& position, const Vec3& scale) const {
  for (const Ref<BaseDraggableItemWithBounds>& item : _draggableItems) {
    if (item && item->Name() == name) {
      item->SetPositionAndScale(position, scale);
      item->ReturnToScreen();
      return;
    }
  }
}

}  // namespace GameHUDLayoutConstruction
