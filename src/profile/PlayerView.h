#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Event.h"
#include "profile/ChangeSender.h"

class Assemblage;
class Wear;

// What a character wears: one piece of each type. A copy has the same wears, and nobody who listens.
class PlayerView : public engine::EventTarget {
 public:
  using WearRef = std::shared_ptr<Wear>;
  using WearList = std::vector<WearRef>;
  // All types, in the order of the places.
  static constexpr std::array SLOTS = {JexWearType::Hats,   JexWearType::Heads,     JexWearType::Masks,
                                       JexWearType::Gloves, JexWearType::Shirts,    JexWearType::Pants,
                                       JexWearType::Boots,  JexWearType::Backpacks, JexWearType::Others};
  static constexpr int SlotsCount = static_cast<int>(SLOTS.size());
  using IDs = std::array<int, SLOTS.size()>;

  // What is new, and what was there before.
  engine::Event<const WearRef&, const WearRef&> OnWearDressed;
  engine::Event<const WearList&, const WearList&> OnWearsDressed;
  engine::Event<const WearRef&> OnWearUndressed;
  engine::Event<const std::shared_ptr<Assemblage>&> OnAssemblageDressed;
  engine::Event<const std::shared_ptr<Assemblage>&> OnAssemblageUndressed;

  PlayerView() = default;
  // By id, in the order of the places. The wears themselves are still unknown.
  explicit PlayerView(const IDs& wearIDs);

  // None for an empty place and for the type None.
  WearRef operator[](JexWearType type) const;
  // In the order of the places, none for the empty ones.
  WearList Wears() const;
  bool IsDressed(const Wear& wear) const;
  bool IsTypeDressed(JexWearType type) const;
  // What the servers are told: 0 for an empty place and for a wear that the player doesn't own.
  int GetWearID(JexWearType type) const;

  void Dress(const WearRef& newWear);
  void Dress(const WearList& newWears);
  // Only what is on.
  void Undress(const WearRef& wear);
  void Undress(JexWearType type) { Undress((*this)[type]); }
  void DressAssemblage(const std::shared_ptr<Assemblage>& assemblage);
  // Empties the places of all its types, whatever they hold.
  void UndressAssemblage(const std::shared_ptr<Assemblage>& assemblage);

  // ---- without events
  // False for the type None.
  bool SetWear(JexWearType type, const WearRef& wear, bool& haveBeenChanged);
  bool SetWearID(JexWearType type, int id);
  void Reset();

  std::string ToText() const;

 protected:
  struct SlotData {
    int WearID = 0;  // 0 = empty
    WearRef Wear;
  };
  // Null for the type None.
  const SlotData* Find(JexWearType type) const;
  // After each change by the player, before its event.
  virtual void OnChanged() {}

 private:
  bool SetWearsOf(const Assemblage& assemblage, bool isOn);

  std::array<SlotData, SLOTS.size()> _wears;
};

// What the character wears with a kit of the player: each change goes to the servers at once, as a whole.
class LocalPlayerView : public PlayerView {
 public:
  LocalPlayerView(int userKitSlot, const IDs& wearIDs);
  // The kit's number.
  int UserKitSlot() const { return _userKitSlot; }
  // As the server knows it; nothing is sent.
  void Load(const IDs& wearIDs);

 protected:
  void OnChanged() override { _sender.Send(); }

 private:
  void OnLoadUserInventory();

  int _userKitSlot;
  ChangeSender _sender;
};
