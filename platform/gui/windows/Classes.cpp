#include "platform/gui/windows/Classes.h"

#include <algorithm>
#include <map>

#include "platform/base/Immortal.h"
#include "platform/base/LastError.h"
#include "platform/gui/controls/Controls.h"
#include "platform/gui/dialogs/Dialog.h"
#include "platform/gui/windows/Tree.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

/// By name, folded, and the module that has registered it: two brands of one library bring classes of the same name,
/// each with a procedure that goes with its module.
struct Classes : std::map<std::pair<std::string, HINSTANCE>, std::shared_ptr<const WindowClass>> {
  iterator find(const char* name, HINSTANCE module) {
    std::string folded = foldCase(std::string_view(name ? name : ""));
    if (auto own = map::find({folded, module}); own != end()) return own;
    auto first = lower_bound({folded, nullptr});
    return first != end() && first->first.first == folded ? first : end();
  }
};

/// Guarded by the windows' lock, like the classes themselves.
Classes& classes() {
  return immortal<Classes>();
}

}  // namespace

std::shared_ptr<const WindowClass> findClass(const char* name, HINSTANCE module) {
  static std::once_flag once;
  std::call_once(once, [] {
    registerControls();
    registerDialogClass();
  });
  WindowsHold hold;
  auto found = classes().find(name, module);
  return found == classes().end() ? nullptr : found->second;
}

}  // namespace platform

using namespace platform;

ATOM WINAPI RegisterClassA(const WNDCLASSA* given) {
  if (!given || !given->lpszClassName || !given->lpfnWndProc || given->cbWndExtra < 0)
    return fail<ATOM>(ERROR_INVALID_PARAMETER);
  static ATOM last = 0xC000;
  std::string name = foldCase(std::string_view(given->lpszClassName));
  WindowsHold hold;
  auto& entry = classes()[{name, given->hInstance}];
  if (entry) return fail<ATOM>(ERROR_CLASS_ALREADY_EXISTS);
  entry = std::make_shared<WindowClass>(WindowClass{given->lpszClassName, *given, ++last});
  return last;
}

ATOM WINAPI RegisterClassExA(const WNDCLASSEXA* given) {
  if (!given) return fail<ATOM>(ERROR_INVALID_PARAMETER);
  WNDCLASSA plain{given->style,        given->lpfnWndProc,  given->cbClsExtra, given->cbWndExtra,
                  given->hInstance,    given->hIcon,        given->hCursor,    given->hbrBackground,
                  given->lpszMenuName, given->lpszClassName};
  return RegisterClassA(&plain);
}

BOOL WINAPI UnregisterClassA(LPCSTR name, HINSTANCE module) {
  WindowsHold hold;
  auto found = classes().find(name, module);
  if (found == classes().end()) return fail(ERROR_CLASS_DOES_NOT_EXIST);
  auto isOfClass = [&](auto& entry) { return entry.second->kind == found->second; };
  if (std::ranges::any_of(windows().byHandle, isOfClass)) return fail(ERROR_CLASS_HAS_WINDOWS);
  classes().erase(found);
  return TRUE;
}

BOOL WINAPI GetClassInfoA(HINSTANCE module, LPCSTR name, LPWNDCLASSA answer) {
  auto found = findClass(name, module);
  if (!found || !answer) return fail(ERROR_CLASS_DOES_NOT_EXIST);
  *answer = found->given;
  answer->lpszClassName = name;
  answer->lpszMenuName = nullptr;
  return TRUE;
}

int WINAPI GetClassNameA(HWND handle, LPSTR buffer, int size) {
  auto window = findWindow(handle);
  return window ? copyText(window->kind->name, buffer, size) : 0;
}
