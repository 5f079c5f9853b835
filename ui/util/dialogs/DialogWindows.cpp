/*
 * Marks dialogs of this process with a text and raises those that carry a wanted one.
 * SetUserDefinedData puts the address of a record into the window and keeps the record itself in a
 * guarded map; FindDlgWindow walks the top-level windows and looks each dialog up there. A
 * window's number is only compared with the address of its record and never followed as a pointer.
 */
#include "ui/util/dialogs/DialogWindows.h"

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "framework/base/Guarded.h"
#include "ui/util/registry/CSpy.h"

namespace kiv {
namespace {

// Only windows that are known here are compared: the number of another one may be anything, also an address in another
// process.
using Records = std::map<HWND, std::unique_ptr<UserDataHeader>>;
Guarded<Records>& records() {
  static Guarded<Records> records;
  return records;
}

LONG_PTR numberOf(HWND window) {
  return GetWindowLongPtrA(window, GWLP_USERDATA);
}

// With room for 7 characters, a longer name that begins alike still differs after it has been cut.
bool isDialog(HWND window) {
  char name[8] = "";
  GetClassNameA(window, name, sizeof name);
  return name == std::string("#32770");
}

struct Search {
  CSpy spy;
  const std::string wanted;

  void look(HWND window) {
    if (!window || !isDialog(window)) return;
    const LONG_PTR number = numberOf(window);
    if (!number) return;
    // The text leaves the map as a copy, because a later marking may free the record.
    const std::optional<std::string> text = records().change([&](Records& known) {
      auto found = known.find(window);
      bool isOurs = found != known.end() && reinterpret_cast<LONG_PTR>(found->second.get()) == number;
      return isOurs ? std::optional<std::string>(found->second->szUserData) : std::nullopt;
    });
    if (!text) return;
    spy.trace("EnumWindowsProc, pClassHdr->szUserData: %s", text->c_str());
    spy.trace("EnumWindowsProc, lParam->szUserData: %s", wanted.c_str());
    if (*text != wanted) return;
    BringWindowToTop(window);
    FlashWindow(window, TRUE);
  }
};

}  // namespace

BOOL SetUserDefinedData(HWND window, const char* text) {
  auto record = std::make_unique<UserDataHeader>(UserDataHeader{window, 0, GWLP_USERDATA, ""});
  std::string(text).copy(record->szUserData, kMostUserData - 1);
  // The call answers the previous number, which is 0 for a window not yet marked. Only the last
  // error tells that from a failure, so it is cleared first.
  SetLastError(ERROR_SUCCESS);
  if (!SetWindowLongPtrA(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(record.get())) &&
      GetLastError() != ERROR_SUCCESS)
    return FALSE;
  records().change([&](Records& known) {
    std::erase_if(known, [](auto& entry) { return !IsWindow(entry.first); });
    // The window already holds the new address when this frees the older record.
    known[window] = std::move(record);
  });
  return TRUE;
}

BOOL FindDlgWindow(const UserDataHeader* wanted) {
  // Without a terminator, find answers npos and the text keeps its 259 characters.
  std::string text(wanted->szUserData, kMostUserData - 1);
  text.resize(std::min(text.find('\0'), text.size()));
  Search search{{}, text};
  search.spy.trace("FindDlgWindow: %s", search.wanted.c_str());
  return EnumWindows(
      [](HWND window, LPARAM parameter) -> BOOL {
        reinterpret_cast<Search*>(parameter)->look(window);
        return TRUE;
      },
      reinterpret_cast<LPARAM>(&search));
}

}  // namespace kiv
