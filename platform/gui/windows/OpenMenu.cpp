/*
 * Shows a list of menu items in a window of its own and runs a loop until one is chosen or the
 * menu is left. choose() opens the window, passes each message to the key or mouse handler and
 * destroys the window once isDone_ is set. Both handlers work through select(), which moves the
 * highlight, and take(), which accepts an item. Painting, measuring and hit testing all add up the
 * same row heights, so they must change together.
 */
#include "platform/gui/windows/OpenMenu.h"

#include <algorithm>
#include <mutex>

#include "platform/base/LastError.h"
#include "platform/gui/look/Look.h"
#include "platform/gui/windows/InputLoop.h"
#include "platform/gui/windows/Reach.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr int kFrame = 3;
// 17 on either side of the text; the left one is the column for the check mark, whose width
// paint() repeats.
constexpr int kBesideText = 2 * 17;
constexpr const char* kClass = "#32768";

class OpenMenu {
public:
  explicit OpenMenu(std::vector<Menu::Item> items) : items_(std::move(items)) {}

  UINT choose(POINT corner) {
    open(corner);
    if (!window_) return 0;
    takeInputFor(window_, [this](const MSG& message) {
      // Key messages have numbers below WM_MOUSEFIRST, so one comparison separates the two kinds.
      message.message < WM_MOUSEFIRST ? onKey(message) : onMouse(message);
      return isDone_;
    });
    DestroyWindow(window_);
    return chosen_;
  }

private:
  static LRESULT CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // Creating the window already sends messages, before the pointer to the object is stored. They
    // must not touch it, so everything except WM_PAINT goes to the default.
    if (message != WM_PAINT) return DefWindowProcA(window, message, wParam, lParam);
    return reinterpret_cast<OpenMenu*>(GetWindowLongPtrA(window, GWLP_USERDATA))->paint();
  }
  static bool isInside(HWND window, POINT point) {
    RECT client;
    GetClientRect(window, &client);
    return point.x >= 0 && point.y >= 0 && point.x < client.right && point.y < client.bottom;
  }

  void open(POINT corner) {
    static std::once_flag once;
    std::call_once(once, [] {
      WNDCLASSA kind{};
      kind.lpfnWndProc = procedure;
      kind.hCursor = LoadCursorA(nullptr, IDC_ARROW);
      kind.lpszClassName = kClass;
      RegisterClassA(&kind);
    });
    // As wide as the widest item: a text of 50 gives 50 + 34 + 6 = 90. The height is the sum of
    // the rows and the frame above and below.
    SIZE size{0, 2 * kFrame};
    HDC dc = GetDC(nullptr);
    SelectObject(dc, look::font());
    for (auto& item : items_) {
      size.cx = std::max(size.cx, look::textSize(dc, item.text).cx + kBesideText + 2 * kFrame);
      size.cy += heightOf(item);
    }
    ReleaseDC(nullptr, dc);
    const auto [x, y] = wholeInSight({corner.x, corner.y, corner.x + size.cx, corner.y + size.cy});
    window_ = CreateWindowExA(WS_EX_TOPMOST | WS_EX_NOACTIVATE, kClass, "", WS_POPUP, x, y, size.cx, size.cy,
                              nullptr, nullptr, nullptr, nullptr);
    // Has to come before the window is shown, for paint() is reached through this pointer. The
    // object must outlive the window; choose() destroys the window before it returns.
    SetWindowLongPtrA(window_, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
    ShowWindow(window_, SW_SHOWNOACTIVATE);
  }

  static int heightOf(const Menu::Item& item) {
    return item.state & MF_SEPARATOR ? look::kMenuSeparator : look::kMenuRow;
  }
  static bool isUsable(const Menu::Item& item) {
    return !(item.state & (MF_SEPARATOR | MF_GRAYED | MF_DISABLED));
  }

  LRESULT paint() {
    PAINTSTRUCT paint;
    HDC dc = BeginPaint(window_, &paint);
    HGDIOBJ oldFont = SelectObject(dc, look::font());
    RECT all;
    GetClientRect(window_, &all);
    look::menuFrame(dc, all);
    RECT row{kFrame, kFrame, all.right - kFrame, kFrame};
    // The row starts without height at the upper frame; each round hangs its bottom below its top,
    // and the next top is that bottom.
    for (size_t i = 0; i < items_.size(); ++i, row.top = row.bottom) {
      row.bottom = row.top + heightOf(items_[i]);
      look::States states = (static_cast<int>(i) == selected_ ? look::kSelected : 0) |
                            (isUsable(items_[i]) ? 0 : look::kDisabled);
      if (items_[i].state & MF_SEPARATOR)
        look::menuSeparator(dc, row);
      else
        look::menuItem(dc, row, items_[i].text, states);
      if (items_[i].state & MF_CHECKED)
        look::menuMark(dc, {row.left, row.top, row.left + 17, row.bottom}, DFCS_MENUCHECK, states);
    }
    SelectObject(dc, oldFont);
    EndPaint(window_, &paint);
    return 0;
  }

  /// -1: none.
  int itemAt(POINT point) const {
    int bottom = kFrame;
    if (!isInside(window_, point) || point.y < bottom) return -1;
    // The bottom edge moves down row by row, and the first one below the point decides. On the
    // lower frame no row is left: -1.
    for (size_t i = 0; i < items_.size(); ++i)
      if (point.y < (bottom += heightOf(items_[i]))) return static_cast<int>(i);
    return -1;
  }

  void select(int item) {
    // Separators cannot be highlighted, but greyed items can; take() is what refuses those.
    if (item >= 0 && items_[static_cast<size_t>(item)].state & MF_SEPARATOR) item = -1;
    if (item == selected_) return;
    selected_ = item;
    InvalidateRect(window_, nullptr, FALSE);
  }

  void take(int item) {
    // Without a usable item nothing happens and the menu stays open.
    if (item < 0 || !isUsable(items_[static_cast<size_t>(item)])) return;
    chosen_ = static_cast<UINT>(items_[static_cast<size_t>(item)].id);
    isDone_ = true;
  }

  void step(int way) {
    const int count = static_cast<int>(items_.size());
    // With nothing selected, up shall reach the last item: of 4, (0 - 1 + 4) % 4 = 3. From -1 it
    // would be 2. Down does start from -1 and gives 0.
    int next = selected_ < 0 && way < 0 ? 0 : selected_;
    // At most one round, so a menu of nothing but separators ends the search, and an empty one
    // never divides by its count of 0.
    for (int i = 0; i < count; ++i) {
      next = (next + way + count) % count;
      if (!(items_[static_cast<size_t>(next)].state & MF_SEPARATOR)) return select(next);
    }
  }

  void takeLetter(char letter) {
    for (size_t i = 0; i < items_.size(); ++i) {
      size_t mark = items_[i].text.find('&');
      // Without a mark, npos + 1 wraps to 0 and the first letter of the text counts. The first
      // match decides: if it is greyed, later items with the same letter are not tried.
      if (mark + 1 < items_[i].text.size() && foldCase(items_[i].text[mark + 1]) == foldCase(letter))
        return take(static_cast<int>(i));
    }
  }

  void onMouse(const MSG& message) {
    const POINT point = pointOf(message.lParam);
    const bool isPress = message.message == WM_LBUTTONDOWN || message.message == WM_RBUTTONDOWN;
    // A press outside closes the menu with nothing chosen. A release outside does nothing, as the
    // highlight has just become -1; so letting go of the button that opened the menu need not
    // close it.
    if (isPress && !isInside(window_, point)) isDone_ = true;
    select(itemAt(point));
    if (message.message == WM_LBUTTONUP || message.message == WM_RBUTTONUP) take(selected_);
  }

  void onKey(const MSG& message) {
    // With Alt held, keys come as WM_SYSKEYDOWN; they count just the same.
    if (message.message != WM_KEYDOWN && message.message != WM_SYSKEYDOWN) return;
    switch (message.wParam) {
      case VK_UP:
        return step(-1);
      case VK_DOWN:
        return step(1);
      case VK_RETURN:
        return take(selected_);
      case VK_ESCAPE:
      case VK_MENU:
        isDone_ = true;
        return;
      default:  // the codes of all other keys are those of small letters
        if (message.wParam >= '0' && message.wParam <= 'Z') takeLetter(static_cast<char>(message.wParam));
    }
  }

  const std::vector<Menu::Item> items_;
  HWND window_ = nullptr;
  int selected_ = -1;
  UINT chosen_ = 0;
  bool isDone_ = false;
};

}  // namespace

UINT chooseFrom(const Menu& menu, POINT corner) {
  return OpenMenu(menu.items()).choose(corner);
}

}  // namespace platform

using namespace platform;

BOOL WINAPI TrackPopupMenu(HMENU handle, UINT how, int x, int y, int, HWND owner, const RECT*) {
  auto menu = std::dynamic_pointer_cast<Menu>(findObject(handle));
  if (!menu) return fail(ERROR_INVALID_MENU_HANDLE);
  // Sent, not posted, and before the items are read: what the owner changes in the menu while
  // answering is already shown.
  if (!(how & TPM_NONOTIFY)) SendMessageA(owner, WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(handle), 0);
  UINT chosen = chooseFrom(*menu, {x, y});
  // The choice is either returned or posted to the owner, not both. Without TPM_RETURNCMD the
  // result is TRUE even when nothing was chosen.
  if (how & TPM_RETURNCMD) return static_cast<BOOL>(chosen);
  if (chosen) PostMessageA(owner, WM_COMMAND, chosen, 0);
  return TRUE;
}
