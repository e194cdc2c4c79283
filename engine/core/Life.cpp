/*
 * Hands out slots and keys by which references tell whether an object lives without touching it. A
 * slot's state goes from the key to the key without its lowest bit, and then to 0. The destructor
 * writes that 0 before it returns the slot, since the next object may take it at once.
 */
#include "engine/core/Life.h"

#include <memory>
#include <mutex>
#include <vector>

namespace engine {

namespace {

// Slots are handed out in blocks and reused, never freed: a reference may look at its slot at any later time.
class SlotTable {
 public:
  static SlotTable& Instance() {
    static SlotTable* table = new SlotTable;  // outlives every static object
    return *table;
  }

  std::pair<LifeSlot*, std::uint64_t> Take() {
    const std::scoped_lock lock(_mutex);
    if (_free == nullptr) {
      auto& block = _blocks.emplace_back(std::make_unique<LifeSlot[]>(BLOCK));
      for (std::size_t i = 0; i < BLOCK; ++i) {
        block[i].NextFree = _free;
        _free = &block[i];
      }
    }
    LifeSlot* slot = _free;
    _free = slot->NextFree;
    // The first object gets serial 1 and key 3, the second key 5. Dying turns these into 2 and 4,
    // which no living object has as its key.
    const std::uint64_t key = ++_serial << 1 | 1;
    slot->State.store(key, std::memory_order_relaxed);
    return {slot, key};
  }

  void Give(LifeSlot* slot) {
    const std::scoped_lock lock(_mutex);
    slot->NextFree = _free;
    _free = slot;
  }

 private:
  static constexpr std::size_t BLOCK = 1024;
  std::mutex _mutex;
  std::vector<std::unique_ptr<LifeSlot[]>> _blocks;
  LifeSlot* _free = nullptr;
  std::uint64_t _serial = 0;
};

}  // namespace

EventTarget::EventTarget() {
  std::tie(_slot, _key) = SlotTable::Instance().Take();
}

EventTarget::EventTarget(const EventTarget&) : EventTarget() {}

EventTarget::~EventTarget() {
  MarkGone();
  SlotTable::Instance().Give(_slot);
}

void EventTarget::MarkDying() {
  std::uint64_t alive = _key;
  // A state that is already 0 stays 0, so a call after MarkGone revives nothing.
  _slot->State.compare_exchange_strong(alive, _key & ~std::uint64_t{1}, std::memory_order_relaxed);
}

void EventTarget::MarkGone() {
  _slot->State.store(0, std::memory_order_relaxed);
}

}  // namespace engine
