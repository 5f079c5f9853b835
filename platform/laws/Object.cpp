#include "platform/laws/Object.h"

#include <deque>
#include <mutex>
#include <shared_mutex>
#include <vector>

#include "platform/laws/Immortal.h"

namespace platform {
namespace {

// handle = generation (13 bits) | slot (16 bits) | 00
//
// Generations run from 1 to 0x1FFF: neither 0 nor -1 can come out, nor a value from 0x80000000 on, where the
// roots of the registry are. Free slots queue up, so that a value comes back only after all other free slots
// have been through their generations too.
class HandleTable {
public:
  HANDLE add(std::shared_ptr<Object> object) {
    std::unique_lock lock(mutex_);
    uint32_t slot;
    if (free_.size() > kRest || slots_.size() > kLastSlot) {
      if (free_.empty()) return fail<HANDLE>(ERROR_NOT_ENOUGH_MEMORY);
      slot = free_.front();
      free_.pop_front();
    } else {
      slot = static_cast<uint32_t>(slots_.size());
      slots_.emplace_back();
    }
    slots_[slot].object = std::move(object);
    return reinterpret_cast<HANDLE>(static_cast<uintptr_t>(slots_[slot].generation << 18 | slot << 2));
  }

  std::shared_ptr<Object> find(HANDLE handle) const {
    std::shared_lock lock(mutex_);
    const Slot* slot = at(handle);
    return slot ? slot->object : nullptr;
  }

  std::shared_ptr<Object> remove(HANDLE handle) {
    std::unique_lock lock(mutex_);
    auto* slot = const_cast<Slot*>(at(handle));
    if (!slot || !slot->object) return nullptr;
    auto object = std::move(slot->object);
    slot->generation = slot->generation == kLastGeneration ? 1 : slot->generation + 1;
    free_.push_back(static_cast<uint32_t>(slot - slots_.data()));
    return object;
  }

private:
  static constexpr uint32_t kLastGeneration = 0x1FFF;
  static constexpr uint32_t kLastSlot = 0xFFFF;
  static constexpr size_t kRest = 128;  // free slots that rest before the first is used again

  struct Slot {
    std::shared_ptr<Object> object;
    uint32_t generation = 1;
  };

  const Slot* at(HANDLE handle) const {
    auto value = reinterpret_cast<uintptr_t>(handle);
    size_t slot = value >> 2 & kLastSlot;
    if (value > 0xFFFFFFFF || value & 3 || slot >= slots_.size()) return nullptr;
    return slots_[slot].generation == value >> 18 ? &slots_[slot] : nullptr;
  }

  mutable std::shared_mutex mutex_;  // guards all below
  std::vector<Slot> slots_;
  std::deque<uint32_t> free_;
};

}  // namespace

HANDLE publish(std::shared_ptr<Object> object) {
  return immortal<HandleTable>().add(std::move(object));
}
std::shared_ptr<Object> findObject(HANDLE handle) {
  return immortal<HandleTable>().find(handle);
}

}  // namespace platform

BOOL WINAPI CloseHandle(HANDLE handle) {
  auto object = platform::immortal<platform::HandleTable>().remove(handle);
  if (!object) return platform::fail(ERROR_INVALID_HANDLE);
  object->closed();
  return TRUE;
}
