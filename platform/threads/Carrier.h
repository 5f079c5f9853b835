#pragma once
// The Linux threads on which the threads of programs run.
//
// The client library starts a thread for every call, and a kernel makes and ends threads one at a time, whoever asks:
// sixteen programs got no more calls through than one. So a carrier whose thread has ended stays for a moment, and
// carries the next one.
//
//     made --> carries a thread --> rests --> ends, when no thread has come
//                     ^               |
//                     +---------------+
//
// A thread has its carrier's id. As on Windows, an id comes back only when the handle of its last bearer is closed.
// What areas keep for a thread they let go in their AtThreadEnd: a thread_local is not fresh for the next one.

#include <functional>
#include <memory>
#include <vector>

#include "platform/threads/Thread.h"

namespace platform {

/// Runs the body as that thread, which then ends with its result. False when the system has no room for another.
bool carry(std::shared_ptr<Thread> thread, std::function<DWORD()> body);

/// Lets all that rest now end, and answers their ids: for those who count the threads of the process.
PLATFORM_INNER std::vector<DWORD> dismissCarriers();

}  // namespace platform
