#pragma once
#include "platform/base/Object.h"
#include "platform/gui/windows/Window.h"

namespace platform {

/// Any thread may change its items: workers grey the "Close" of a window that waits for them.
class Menu : public Object {
public:
  struct Item {
    UINT state;  // MF_
    UINT_PTR id;
    std::string text;
  };

  std::vector<Item> items() const;
  void add(Item item);
  /// The state of an item, by its id or, with MF_BYPOSITION, its place; -1 when it is not there.
  int state(UINT item, UINT how) const;
  /// Changes some bits of its state and answers it as it was before, or -1.
  int change(UINT item, UINT how, UINT bits);
  bool remove(UINT item, UINT how);
  bool isUsable(UINT id) const;

private:
  std::vector<Item>::iterator find(UINT item, UINT how) NEEDS_LOCK(lock_);

  mutable Lock lock_;
  std::vector<Item> items_ GUARDED_BY(lock_);
};

/// Whether the window's system menu still lets people do that: SC_CLOSE, SC_MOVE ... Without a menu everything goes.
bool allowsCommand(HWND window, UINT command);
/// What people cannot close or cancel now must end first. Some dialogs have no such button, or never show it.
bool isAtWork(HWND window);

}  // namespace platform
