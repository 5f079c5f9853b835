/*
 * Keeps menus as lists of items behind handles, and lets the system menu decide what people may do
 * to a window. Each menu has its own lock, so several threads can change it. The API functions
 * look up the handle and change the list; enabling or deleting an item also repaints the frames of
 * the top-level windows with that menu. A system menu is made only when GetSystemMenu first asks
 * for it, and until then its commands are allowed.
 */
#include "platform/gui/windows/Menus.h"

#include <algorithm>
#include <utility>

#include "platform/base/LastError.h"
#include "platform/gui/windows/Painting.h"
#include "platform/gui/windows/Tree.h"

namespace platform {

// Answers a copy, so the caller can go through it without the lock.
std::vector<Menu::Item> Menu::items() const {
  LockHold hold(lock_);
  return items_;
}

void Menu::add(Item item) {
  LockHold hold(lock_);
  items_.push_back(std::move(item));
}

std::vector<Menu::Item>::iterator Menu::find(UINT item, UINT how) {
  if (how & MF_BYPOSITION) return item < items_.size() ? items_.begin() + item : items_.end();
  return std::ranges::find(items_, UINT_PTR{item}, &Item::id);
}

int Menu::state(UINT item, UINT how) const {
  // With no bits to change, change() only reads, so the const_cast alters nothing. The mask leaves
  // of `how` just the way to search.
  return const_cast<Menu*>(this)->change(item, how & MF_BYPOSITION, 0);
}

int Menu::change(UINT item, UINT how, UINT bits) {
  LockHold hold(lock_);
  auto found = find(item, how);
  if (found == items_.end()) return -1;
  // Only the bits named in `bits` are taken from `how`. A grey item (1) enabled with `how` 0 and
  // `bits` 3 becomes 0, and the answer is 1.
  UINT next = bits ? (found->state & ~bits) | (how & bits) : found->state;
  return static_cast<int>(std::exchange(found->state, next));
}

bool Menu::remove(UINT item, UINT how) {
  LockHold hold(lock_);
  auto found = find(item, how);
  if (found == items_.end()) return false;
  items_.erase(found);
  return true;
}

bool Menu::isUsable(UINT id) const {
  // An item that has been removed answers -1 and is as unusable as a grey one.
  int now = state(id, MF_BYCOMMAND);
  return now >= 0 && !(now & (MF_GRAYED | MF_DISABLED));
}

bool allowsCommand(HWND handle, UINT command) {
  auto window = findWindow(handle);
  if (!window) return false;
  HMENU menu;
  {
    WindowsHold hold;
    menu = window->top.systemMenu;
  }
  auto found = menu ? std::dynamic_pointer_cast<Menu>(findObject(menu)) : nullptr;
  // A handle that no longer leads to a menu counts as no menu.
  return !found || found->isUsable(command);
}

bool isAtWork(HWND window) {
  HWND cancel = GetDlgItem(window, IDCANCEL);
  // A cancel button that is missing or hidden says nothing; then the menu alone decides.
  return !allowsCommand(window, SC_CLOSE) || (cancel && IsWindowVisible(cancel) && !IsWindowEnabled(cancel));
}

}  // namespace platform

using namespace platform;

namespace {

std::shared_ptr<Menu> menuOf(HMENU handle) {
  auto menu = std::dynamic_pointer_cast<Menu>(findObject(handle));
  return menu ? menu : fail<std::shared_ptr<Menu>>(ERROR_INVALID_MENU_HANDLE);
}

/// The close box shows whether it can be pressed.
void repaintCaptionWith(HMENU menu) {
  WindowsHold hold;
  for (Window* top : windows().topLevels)
    if (top->top.systemMenu == menu) invalidateFrame(*top);
}

HMENU newSystemMenu(DWORD style) {
  auto menu = std::make_shared<Menu>();
  menu->add({MF_STRING | (style & WS_MINIMIZE ? 0u : MF_GRAYED), SC_RESTORE, "&Restore"});
  menu->add({MF_STRING, SC_MOVE, "&Move"});
  if (style & WS_MINIMIZEBOX) menu->add({MF_STRING, SC_MINIMIZE, "Mi&nimize"});
  menu->add({MF_SEPARATOR, 0, ""});
  menu->add({MF_STRING, SC_CLOSE, "&Close\tAlt+F4"});
  return static_cast<HMENU>(publish(menu));
}

}  // namespace

HMENU WINAPI GetSystemMenu(HWND handle, BOOL revert) {
  auto window = findWindow(handle);
  if (!window) return nullptr;
  HMENU old = nullptr, answer = nullptr;
  {
    WindowsHold hold;
    HMENU& menu = window->top.systemMenu;
    if (revert)
      old = std::exchange(menu, nullptr);
    else if (!menu && window->has(WS_SYSMENU))
      menu = newSystemMenu(window->style);
    answer = menu;
    if (revert) invalidateFrame(*window);
  }
  // Destroyed only after the hold on the windows has ended.
  if (old) DestroyMenu(old);
  return answer;
}

BOOL WINAPI EnableMenuItem(HMENU handle, UINT item, UINT how) {
  auto menu = menuOf(handle);
  // -1 means there is no such menu or item, as 0 already means that the item was enabled before.
  if (!menu) return -1;
  int before = menu->change(item, how, MF_GRAYED | MF_DISABLED);
  repaintCaptionWith(handle);
  return before < 0 ? -1 : static_cast<int>(static_cast<UINT>(before) & (MF_GRAYED | MF_DISABLED));
}

DWORD WINAPI CheckMenuItem(HMENU handle, UINT item, UINT how) {
  auto menu = menuOf(handle);
  int before = menu ? menu->change(item, how, MF_CHECKED) : -1;
  return before < 0 ? ~DWORD{0} : static_cast<DWORD>(before) & MF_CHECKED;
}

BOOL WINAPI DeleteMenu(HMENU handle, UINT item, UINT how) {
  auto menu = menuOf(handle);
  if (!menu || !menu->remove(item, how)) return FALSE;
  // Without its "Close" item a window can no longer be closed by people, so the caption may look
  // different.
  repaintCaptionWith(handle);
  return TRUE;
}

HMENU WINAPI CreatePopupMenu() {
  return static_cast<HMENU>(publish(std::make_shared<Menu>()));
}

BOOL WINAPI DestroyMenu(HMENU handle) {
  // menuOf comes first so that a handle of another kind is not closed here.
  return menuOf(handle) && CloseHandle(handle);
}

BOOL WINAPI AppendMenuA(HMENU handle, UINT how, UINT_PTR id, LPCSTR text) {
  auto menu = menuOf(handle);
  if (!menu) return FALSE;
  // A separator, or an item without text, gets an empty string.
  menu->add({how, id, text && !(how & MF_SEPARATOR) ? text : ""});
  return TRUE;
}
