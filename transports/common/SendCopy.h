#pragma once
#include <concepts>

#include "framework/base/Data.h"

namespace kiv {

/// For visitors whose data an exchange may consume: the caller's bytes stay as they are, and he learns what became of
/// them.
template <std::invocable<Data&> Write>
void sendCopy(Data* data, Write write) {
  if (!data) return;
  Data sent(*data);
  write(sent);
  data->setStatus(sent.getStatus());
  data->setAttribute(sent.getAttribute());
}

}  // namespace kiv
