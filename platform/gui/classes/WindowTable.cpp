/*
 * Finds the CWnd object for a window handle, and makes wrappers and system menus for those who
 * ask. bind and release set and clear a window's own object; forget drops the whole entry with
 * what it owns. entries_ is touched under lock_ throughout, whereas windows are queried and
 * forgotten entries destroyed outside it.
 */
#include "platform/gui/classes/WindowTable.h"

#include <vector>

#include "platform/base/Immortal.h"

WindowTable& WindowTable::get() {
  return platform::immortal<WindowTable>();
}

CWnd* WindowTable::objectOf(HWND window) {
  platform::LockHold hold(lock_);
  auto found = entries_.find(window);
  return found == entries_.end() ? nullptr : found->second.object;
}

CWnd* WindowTable::wrapperOf(HWND window) {
  if (!window) return nullptr;
  // Called before the lock is taken, because sweep takes it itself.
  sweep();
  platform::LockHold hold(lock_);
  Entry& entry = entries_[window];
  // The window's own object goes first, but an earlier wrapper stays in the entry, so pointers
  // handed out before the window was subclassed remain valid.
  if (entry.object) return entry.object;
  if (!entry.wrapper) {
    entry.wrapper = std::make_unique<CWnd>();
    entry.wrapper->m_hWnd = window;
  }
  return entry.wrapper.get();
}

CMenu* WindowTable::systemMenuOf(HWND window) {
  HMENU menu = GetSystemMenu(window, FALSE);
  if (!menu) return nullptr;
  platform::LockHold hold(lock_);
  Entry& entry = entries_[window];
  if (!entry.systemMenu) entry.systemMenu = std::make_unique<CMenu>();
  // Set at each call: the CMenu object is reused, while the window's menu may have been replaced
  // by a revert.
  entry.systemMenu->m_hMenu = menu;
  return entry.systemMenu.get();
}

void WindowTable::bind(CWnd& object, HWND window) {
  platform::LockHold hold(lock_);
  entries_[window].object = &object;
  object.m_hWnd = window;
}

void WindowTable::release(CWnd& object) {
  platform::LockHold hold(lock_);
  // The entry itself stays, with its wrapper and menu, until the window is forgotten.
  if (auto found = entries_.find(object.m_hWnd); found != entries_.end()) found->second.object = nullptr;
  object.m_hWnd = nullptr;
}

void WindowTable::forget(HWND window) {
  // Declared before the lock and so destroyed after it is released: the destructors of wrapper and
  // menu run without it.
  std::unordered_map<HWND, Entry>::node_type gone;
  platform::LockHold hold(lock_);
  gone = entries_.extract(window);
}

// Nobody says when a window goes that has no object of its own. So the dead are looked for whenever there are twice as
// many entries as the last time; windows are asked without the lock.
void WindowTable::sweep() {
  std::vector<HWND> windows;
  {
    platform::LockHold hold(lock_);
    if (entries_.size() < sweepAt_) return;
    for (auto& [window, entry] : entries_)
      if (!entry.object) windows.push_back(window);
    // The first sweep comes at 64 entries and sets the next for 128, counted before the dead are
    // taken out.
    sweepAt_ = 2 * entries_.size();
  }
  // Strikes out the living, so that the list is left with the dead.
  std::erase_if(windows, IsWindow);
  for (HWND window : windows) forget(window);
}
