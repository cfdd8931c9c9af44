/*
 * Gives each Tracked thing a slot together with the slot's current age. Expiring raises the age,
 * so tokens with the old one read as dead while the slot is reused.
 */
#include "host/base/Ref.h"

#include <deque>
#include <mutex>
#include <vector>

namespace host {
namespace {

struct Slots {
  std::mutex lock;
  // A deque never moves its elements as it grows; tokens point at them.
  std::deque<LifeSlot> all;
  std::vector<LifeSlot*> free;
};

// Never destroyed: things may still expire while the process exits.
Slots& TheSlots() {
  static Slots* slots = new Slots;
  return *slots;
}

}  // namespace

Tracked::Tracked() {
  Slots& slots = TheSlots();
  std::lock_guard guard(slots.lock);
  LifeSlot* slot;
  if (slots.free.empty()) {
    slot = &slots.all.emplace_back();
    slot->index = uint32_t(slots.all.size() - 1);
  } else {
    slot = slots.free.back();
    slots.free.pop_back();
  }
  life_ = {slot, slot->age.load(std::memory_order_relaxed)};
}

void Tracked::Expire() {
  // The destructor comes here again after an early Expire; a second pass would free the slot
  // twice.
  if (!life_.Alive()) return;
  Slots& slots = TheSlots();
  std::lock_guard guard(slots.lock);
  auto* slot = const_cast<LifeSlot*>(life_.slot);
  slot->age.store(life_.age + 1, std::memory_order_relaxed);
  slots.free.push_back(slot);
}

}  // namespace host
