#pragma once
// How a test or a shell sees and drives the windows of this process. It calls like any process that has messages for
// them, and asks:
//
//   watch                  no answer until a thread comes to rest
//   windows                whether the process is in front, and the windows that can be seen, those in front first
//   look WINDOW            state, what its thread works on (window message), and the window: without texts and rows
//                          while it works
//   picture WINDOW         state width height, and a text for each row: 0xRRGGBB in 32 bits a pixel
//   do INPUT...            puts them where a screen would: kind x y key character wheel time each
//   behind TIME            another process has come to the front at that time

#include <string_view>

#include "platform/base/Inner.h"
#include "platform/sockets/Conversation.h"

namespace platform::screen {

enum class Question : uint32_t { kWatch = 0x100, kWindows, kLook, kPicture, kDo, kBehind };
/// Of a window's thread.
enum class State : uint32_t { kGone, kWorks, kRests };

/// False when it is no question of these. The caller must be trusted.
bool answer(Conversation& caller, std::string_view request);

}  // namespace platform::screen
