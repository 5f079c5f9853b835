#include "platform/base/Object.h"

#include <sched.h>

#include <array>
#include <deque>
#include <mutex>
#include <vector>

#include "platform/base/Immortal.h"

namespace platform {
namespace {

// handle = generation (13 bits) | slot (12 bits) | table (4 bits) | 00
//
// Generations run from 1 to 0x1FFF: neither 0 nor -1 can come out, nor a value from 0x80000000 on, where the
// roots of the registry are. Free slots queue up, so that a value comes back only after all other free slots
// have been through their generations too.
class HandleTable {
public:
  /// The handle without the table's number; 0 when the table is full.
  uint32_t add(const std::shared_ptr<Object>& object) {
    std::unique_lock lock(mutex_);
    uint32_t slot;
    if (free_.size() > kRest || slots_.size() > kLastSlot) {
      if (free_.empty()) return 0;
      slot = free_.front();
      free_.pop_front();
    } else {
      slot = static_cast<uint32_t>(slots_.size());
      slots_.emplace_back();
    }
    slots_[slot].object = object;
    return slots_[slot].generation << 18 | slot << 6;
  }

  std::shared_ptr<Object> find(uint32_t handle) const {
    std::unique_lock lock(mutex_);
    const Slot* slot = at(handle);
    return slot ? slot->object : nullptr;
  }

  std::shared_ptr<Object> remove(uint32_t handle) {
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
  static constexpr uint32_t kLastSlot = 0xFFF;
  static constexpr size_t kRest = 128;  // free slots that rest before the first is used again

  struct Slot {
    std::shared_ptr<Object> object;
    uint32_t generation = 1;
  };

  const Slot* at(uint32_t handle) const {
    size_t slot = handle >> 6 & kLastSlot;
    return slot < slots_.size() && slots_[slot].generation == handle >> 18 ? &slots_[slot] : nullptr;
  }

  alignas(64) mutable std::mutex mutex_;  // guards all below
  std::vector<Slot> slots_;
  std::deque<uint32_t> free_;
};

/// Each processor has a table for what is opened on it. Some handles live for one call only, like the keys
/// that every log test opens; with one table the threads would wait for each other there.
class Handles {
public:
  HANDLE add(const std::shared_ptr<Object>& object) {
    auto first = static_cast<uint32_t>(sched_getcpu());
    for (uint32_t i = 0; i < tables_.size(); ++i) {
      uint32_t number = (first + i) % tables_.size();
      if (uint32_t handle = tables_[number].add(object))
        return reinterpret_cast<HANDLE>(uintptr_t{handle | number << 2});
    }
    return fail<HANDLE>(ERROR_NOT_ENOUGH_MEMORY);
  }
  std::shared_ptr<Object> find(HANDLE handle) { return in(handle, &HandleTable::find); }
  std::shared_ptr<Object> remove(HANDLE handle) { return in(handle, &HandleTable::remove); }

private:
  template <class Call>
  std::shared_ptr<Object> in(HANDLE handle, Call call) {
    auto value = reinterpret_cast<uintptr_t>(handle);
    if (value > 0xFFFFFFFF || value & 3) return nullptr;
    return (tables_[value >> 2 & 0xF].*call)(static_cast<uint32_t>(value));
  }

  std::array<HandleTable, 16> tables_;
};

}  // namespace

HANDLE publish(std::shared_ptr<Object> object) {
  return immortal<Handles>().add(object);
}
std::shared_ptr<Object> findObject(HANDLE handle) {
  return immortal<Handles>().find(handle);
}
std::shared_ptr<Object> withdraw(HANDLE handle) {
  return immortal<Handles>().remove(handle);
}

}  // namespace platform

BOOL WINAPI CloseHandle(HANDLE handle) {
  auto object = platform::findObject(handle);
  if (!object || object->hasOwnEnd() || !platform::withdraw(handle))
    return platform::fail(ERROR_INVALID_HANDLE);
  object->closed();
  return TRUE;
}
