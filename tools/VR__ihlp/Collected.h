#pragma once
#include <vector>

#include "framework/base/Exception.h"

namespace kiv {

/// What an enumeration has found. Its callback brings no context along, so it adds to the one list of its kind that
/// exists; it does so on the client library's worker, while the list's owner waits for the call.
template <class Item>
class Collected {
public:
  Collected() { current_ = this; }
  ~Collected() { current_ = nullptr; }
  Collected(const Collected&) = delete;

  template <class Value>
  static int add(Value value) {
    return guard([&] { current_->items.emplace_back(value); });
  }

  std::vector<Item> items;

private:
  inline static Collected* current_ = nullptr;
};

}  // namespace kiv
