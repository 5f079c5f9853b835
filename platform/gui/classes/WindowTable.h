#pragma once
// The windows that objects know: each one's own object, and what was made for windows without.

#include <memory>
#include <unordered_map>

#include "platform/base/Lock.h"
#include "platform/include/afxwin/window.h"

class WindowTable {
public:
  static WindowTable& get();

  /// Its own object, or null.
  CWnd* objectOf(HWND window);
  /// That, or one that lives as long as the window.
  CWnd* wrapperOf(HWND window);
  CMenu* systemMenuOf(HWND window);

  /// The object gets the window's messages from now on.
  void bind(CWnd& object, HWND window);
  /// And no longer.
  void release(CWnd& object);
  /// The window is gone, and with it all that was made for it.
  void forget(HWND window);

private:
  struct Entry {
    CWnd* object = nullptr;
    std::unique_ptr<CWnd> wrapper;
    std::unique_ptr<CMenu> systemMenu;
  };
  void sweep();

  platform::Lock lock_;
  std::unordered_map<HWND, Entry> entries_ GUARDED_BY(lock_);
  size_t sweepAt_ GUARDED_BY(lock_) = 64;
};
