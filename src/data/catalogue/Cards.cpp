/*
 * Turns the server's records of cards, flags and medals into sorted lists, finds entries by id or
 * code and releases their icons on request. Init has to run before the look-ups of its list.
 * Medals are also tied to the achievements that award them, so AchievementManager must have its
 * list before MedalsList::Init runs.
 */
#include "data/catalogue/Cards.h"

#include <algorithm>

#include "data/json/BaseLists.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "progression/AchievementManager.h"

namespace {

// In the order that the server gave them.
template <class T, class Record>
std::vector<std::shared_ptr<T>> MakeSorted(const std::vector<Record>& records) {
  std::vector<std::shared_ptr<T>> items;
  for (const Record& record : records) {
    items.push_back(std::make_shared<T>(record));
  }
  // Stable, so records with equal order keep their sequence: orders 2, 1, 1 come out as the
  // second, the third and the first record.
  std::ranges::stable_sort(items, {}, &T::Order);
  return items;
}

}  // namespace

Card::Card(const GameLogic::JSON::JSON_Card& json) : JexItem(json, json.i, json.ord) {
  // Cards of one rarity share a name.
  SetTerms(Format("Card/{0}_name", static_cast<int>(RarityType())), {}, {});
  SetIcons(Format("Gui/Icons/Card/{0}", ItemID()));
}

std::string Card::ToText() const {
  return Format("[Card] ItemID={0} IsEnabled={1} Order={2} RarityType={3} _icoFileName={4}", ItemID(), IsEnabled(),
                Order(), RarityType(), IconPath());
}

void CardList::Init(const std::vector<GameLogic::JSON::JSON_Card>& json) {
  _cards = MakeSorted<Card>(json);
  // The card with the lowest order becomes the default. An empty list leaves the previous default
  // in place, as there is no front to read.
  if (!_cards.empty()) {
    _defaultCard = _cards.front();
  }
}
std::shared_ptr<Card> CardList::GetCard(int cardID) const {
  return FindBy(_cards, cardID, &JexItem::ItemID);
}
void CardList::UnloadResource() {
  std::ranges::for_each(_cards, &Card::UnloadIcons);
}

// The icon goes by the id, while the code is what LanguageFlags compares with the game's
// languages.
Flag::Flag(const GameLogic::JSON::JSON_Flag& json)
    : _id(json.i), _enabled(json.ena), _order(json.ord), _code(json.c), _ico(Format("Gui/Icons/Flags/{0}", json.i)) {}

std::string Flag::ToText() const {
  return Format("[Flag] ID={0} Enabled={1} Order={2} _icoFileName={3}", _id, _enabled, _order, _ico.Path());
}

void FlagList::Init(const std::vector<GameLogic::JSON::JSON_Flag>& json) {
  _flags = MakeSorted<Flag>(json);
  // The collected language flags come from the old list; emptying them makes LanguageFlags collect
  // anew.
  _languageFlags.clear();
}
// Collected at the first call and kept until the next Init. A language without a flag is left out,
// and if none is found the search is repeated at each call. The result refers to the kept list,
// whose contents Init clears.
const std::vector<std::shared_ptr<Flag>>& FlagList::LanguageFlags() {
  if (_languageFlags.empty()) {
    for (const std::string& code : engine::Localisation::LanguageCodes()) {
      const auto flag = std::ranges::find(_flags, code, &Flag::Code);
      if (flag != _flags.end()) {
        _languageFlags.push_back(*flag);
      }
    }
    // They were gathered in the order of the languages, so they need sorting by their own.
    std::ranges::stable_sort(_languageFlags, {}, &Flag::Order);
  }
  return _languageFlags;
}
void FlagList::UnloadResource() {
  std::ranges::for_each(_flags, &Flag::UnloadIcon);
}

// All medals share one name term, and the icon is found by the system name instead of the id.
Medal::Medal(const GameLogic::JSON::JSON_Medal& json) : JexItem(json, json.i, json.ord) {
  SetTerms("Gui/txtMedal", {}, {});
  SetIcons("Gui/Icons/Medals/" + SystemName());
}

// The reward's type is checked along with its number, since another kind of reward may have a
// number equal to this medal's id. On false an earlier link stays.
bool Medal::TryUpdateConnectedAchievementReference(const std::shared_ptr<Achievement>& achievement) {
  if (achievement == nullptr || achievement->RType() != Achievement::RewardType::ACHIEVEMENT_REWARD_MEDAL ||
      achievement->Reward() != ItemID()) {
    return false;
  }
  _achievement = achievement;
  return true;
}

std::string Medal::ToText() const {
  return Format("[Medal] ItemID={0}, State={1}, Order={2}, SystemName={3}, Rarity={4}\nConnectedAchievement={5}",
                ItemID(), State(), Order(), SystemName(), RarityType(), _achievement ? _achievement->SystemName() : "");
}

void MedalsList::Init(const std::vector<GameLogic::JSON::JSON_Medal>& json) {
  _medals = MakeSorted<Medal>(json);
  for (const std::shared_ptr<Medal>& medal : _medals) {
    for (const auto& [id, achievement] : AchievementManager::Instance().BaseAchievementsList()) {
      if (medal->TryUpdateConnectedAchievementReference(achievement)) {
        // The first achievement that awards the medal wins; a medal that none awards stays without
        // a link.
        break;
      }
    }
  }
}

// For a default id the slot decides, not the id: the first slot's default asked for with
// MedalSlotNumber::Second gives the second slot's medal, and with None it gives null.
std::shared_ptr<Medal> MedalsList::GetMedal(int medalID, MedalSlotNumber slot) const {
  return IsDefault(medalID) ? GetDefaultMedal(slot) : FindBy(_medals, medalID, &JexItem::ItemID);
}
std::shared_ptr<Medal> MedalsList::GetDefaultMedal(MedalSlotNumber slot) const {
  switch (slot) {
    case MedalSlotNumber::First:
      return FindBy(_medals, DEFAULT_FIRST_SLOT_MEDAL_ID, &JexItem::ItemID);
    case MedalSlotNumber::Second:
      return FindBy(_medals, DEFAULT_SECOND_SLOT_MEDAL_ID, &JexItem::ItemID);
    default:
      return nullptr;
  }
}

bool MedalsList::IsDefault(int medalID) {
  return medalID == DEFAULT_FIRST_SLOT_MEDAL_ID || medalID == DEFAULT_SECOND_SLOT_MEDAL_ID;
}
MedalSlotNumber MedalsList::DefaultSlotOf(const std::shared_ptr<Medal>& medal) {
  if (medal == nullptr || !IsDefault(medal->ItemID())) {
    return MedalSlotNumber::None;
  }
  // Only the two default ids get this far, so one comparison tells them apart.
  return medal->ItemID() == DEFAULT_FIRST_SLOT_MEDAL_ID ? MedalSlotNumber::First : MedalSlotNumber::Second;
}
void MedalsList::UnloadResource() {
  std::ranges::for_each(_medals, &Medal::UnloadIcons);
}
