#pragma once
#include <atomic>
#include <memory>
#include <string>

#include "platform/include/winuser.h"

namespace platform {

class MessageQueue;

/// handle = process (15 bits) | window (16 bits)     the process's number names its socket in run/windows/, both begin
///                                                   at 1
///
/// A handle comes back only after 65535 more windows of its process, and 32767 more processes.
struct Window {
  HWND handle;
  DWORD thread;
  std::shared_ptr<MessageQueue> queue;  // of that thread
  WNDPROC procedure;
  std::string className, title;
  std::atomic<bool> isVisible = false;
  std::atomic<bool> isGone = false;

  /// On the window's thread. The procedure may destroy the window, and run loops of its own.
  LRESULT call(UINT message, WPARAM wParam, LPARAM lParam);
};

/// One of this process; null when it is gone, with the last error.
std::shared_ptr<Window> findWindow(HWND handle);
/// They are gone without a message.
void forgetWindowsOf(DWORD thread);

// What Foreign.cpp brings from other processes, and takes to them; each works on the windows of this process alone.
HWND findOwnWindow(const char* className, const char* title);
void broadcastToOwn(UINT message, WPARAM wParam, LPARAM lParam);
LRESULT sendToOwn(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
bool postToOwn(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

}  // namespace platform
