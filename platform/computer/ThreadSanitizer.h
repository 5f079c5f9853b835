#pragma once

/// It holds a lock of its own while it touches memory for a program. So a page that has been cut off, whose touch
/// raises a signal, stops the program there.
#if defined(__SANITIZE_THREAD__)
constexpr bool kHasThreadSanitizer = true;
#elif defined(__has_feature)
constexpr bool kHasThreadSanitizer = __has_feature(thread_sanitizer);
#else
constexpr bool kHasThreadSanitizer = false;
#endif
