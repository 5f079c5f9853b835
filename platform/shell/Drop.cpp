/*
 * Carries dropped files to a window by message. dropFiles publishes a Drop under a handle and
 * posts that handle as the wParam of WM_DROPFILES; the query functions find the object again by it
 * until DragFinish withdraws it. A handle that finds no Drop gives 0 or FALSE.
 */
#include "platform/shell/Drop.h"

#include "platform/base/Object.h"
#include "platform/include/winuser.h"

using namespace platform;

namespace {

struct Drop : Object {
  const POINT point;
  const std::vector<std::string> paths;

  Drop(POINT point, std::vector<std::string> paths) : point(point), paths(std::move(paths)) {}
  bool hasOwnEnd() const override { return true; }
};

std::shared_ptr<Drop> dropOf(HDROP drop) {
  return find<Drop>(reinterpret_cast<HANDLE>(drop));
}

}  // namespace

bool platform::dropFiles(HWND window, POINT point, std::vector<std::string> paths) {
  if (!(GetWindowLongPtrA(window, GWL_EXSTYLE) & WS_EX_ACCEPTFILES)) return false;
  HANDLE drop = publish(std::make_shared<Drop>(point, std::move(paths)));
  // Without the message nobody learns the handle and nobody could finish it, so it is withdrawn
  // here.
  if (PostMessageA(window, WM_DROPFILES, reinterpret_cast<WPARAM>(drop), 0)) return true;
  withdraw(drop);
  return false;
}

void WINAPI DragAcceptFiles(HWND window, BOOL accepts) {
  const LONG_PTR style = GetWindowLongPtrA(window, GWL_EXSTYLE), flag = WS_EX_ACCEPTFILES;
  SetWindowLongPtrA(window, GWL_EXSTYLE, accepts ? style | flag : style & ~flag);
}

UINT WINAPI DragQueryFileA(HDROP handle, UINT number, LPSTR path, UINT size) {
  auto drop = dropOf(handle);
  if (!drop) return 0;
  // Has to come before the range check, which would answer 0 for this number.
  if (number == 0xFFFFFFFF) return static_cast<UINT>(drop->paths.size());
  if (number >= drop->paths.size()) return 0;
  const std::string& found = drop->paths[number];
  // The length leaves out the terminator, so a caller adds one for the buffer.
  if (!path || size == 0) return static_cast<UINT>(found.size());
  // Cuts what does not fit: "C:\a.txt" with size 4 gives "C:\", the terminator and 3 as the
  // result.
  const size_t length = found.copy(path, size - 1);
  path[length] = '\0';
  return static_cast<UINT>(length);
}

BOOL WINAPI DragQueryPoint(HDROP handle, POINT* point) {
  auto drop = dropOf(handle);
  if (!drop) return FALSE;
  *point = drop->point;
  return TRUE;
}

void WINAPI DragFinish(HDROP handle) {
  if (dropOf(handle)) withdraw(reinterpret_cast<HANDLE>(handle));
}
