#pragma once
#include <algorithm>
#include <string>

#include "framework/base/Data.h"

namespace kiv {

// How the exports answer texts and bytes: the length is what the value needs, also when the buffer is too
// small for it. Then the code is 122 and the buffer stays as it is.

inline int fillBuffer(BYTE* buffer, LONG size, LONG& length, const void* bytes, size_t count) {
  length = static_cast<LONG>(count);
  if (size < length) return ERROR_INSUFFICIENT_BUFFER;
  std::copy_n(static_cast<const BYTE*>(bytes), count, buffer);
  return ERROR_SUCCESS;
}

inline int fillBuffer(BYTE* buffer, LONG size, LONG& length, const Data& data) {
  return fillBuffer(buffer, size, length, data.data(), data.size());
}

/// With its NUL.
template <class Character>
int fillBuffer(Character* buffer, LONG size, LONG& length, const std::basic_string<Character>& text) {
  return fillBuffer(reinterpret_cast<BYTE*>(buffer), size, length, text.c_str(),
                    (text.size() + 1) * sizeof(Character));
}

/// Gets the reply of a device: `exchange` fills it, or answers a code.
template <std::invocable<Data&> Exchange>
int fillFromDevice(BYTE* buffer, LONG size, LONG& length, LONG replySize, Exchange exchange) {
  length = 0;
  Data reply(static_cast<size_t>(replySize), 0xFF);
  int code = exchange(reply);
  return code == ERROR_SUCCESS ? fillBuffer(buffer, size, length, reply) : code;
}

}  // namespace kiv
