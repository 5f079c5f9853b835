// The dialog that asks for a disc which has a certain file.

#include <algorithm>

#include "platform/gui/dialogs/Folder.h"
#include "platform/gui/dialogs/SystemDialog.h"
#include "platform/include/fileapi.h"
#include "platform/include/setupapi.h"

namespace platform {
namespace {

// Keeps the order of drives(), which decides where a disc is looked for first.
std::vector<std::string> discDrives() {
  std::vector<std::string> discs = drives();
  std::erase_if(discs, [](const std::string& drive) { return GetDriveTypeA(drive.c_str()) != DRIVE_CDROM; });
  return discs;
}

/// People say that the disc is in, and need not know in which drive.
class DiscDialog : SystemDialog {
public:
  DiscDialog(LPCSTR title, LPCSTR disc, LPCSTR file) : title_(title), disc_(disc), file_(file) {}

  /// Empty when the person has turned back.
  std::string ask(HWND owner, const std::string& place) {
    // Has to be set before plan(), which puts it into the edit field. When the person succeeds,
    // look() has replaced it by the place where the file is.
    place_ = place;
    return run(plan(), owner) ? place_ : "";
  }

private:
  enum Control { kPlace = 100 };

  DialogPlan plan() const {
    constexpr DWORD kLabel = WS_CHILD | WS_VISIBLE, kStop = kLabel | WS_TABSTOP;
    DialogPlan plan;
    plan.title = title_;
    plan.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | DS_CENTER;
    plan.size = {360, 122};
    plan.controls = {
        {"Static",
         "Insert the disc \"" + disc_ + "\", then choose OK.",
         kLabel | SS_NOPREFIX,
         0,
         {12, 12},
         {336, 26}},
        {"Static", "&Look in:", kLabel, 0, {12, 51}, {60, 13}},
        {"Edit", place_, kStop | WS_BORDER | ES_AUTOHSCROLL, 0, {76, 47}, {272, 21}, kPlace},
        {"Button", "OK", kStop | BS_DEFPUSHBUTTON, 0, {192, 87}, {75, 23}, IDOK},
        {"Button", "Cancel", kStop, 0, {273, 87}, {75, 23}, IDCANCEL},
    };
    return plan;
  }

  // Nothing to prepare: the plan already carries the texts of all controls.
  void begin() override {}

  // Only the control's number counts. Other commands, such as those the edit field sends while
  // someone types, are claimed too and do nothing.
  bool take(UINT message, WPARAM wParam, LPARAM) override {
    if (message != WM_COMMAND) return false;
    if (LOWORD(wParam) == IDCANCEL) EndDialog(window_, IDCANCEL);
    if (LOWORD(wParam) == IDOK) look();
    return true;
  }

  // Looks in the typed place first and then in each disc drive, and takes the first that has the
  // file. An empty field leaves just the drives. If none has it, the dialog stays open with the
  // focus in the field, ready for another try.
  void look() {
    char typed[MAX_PATH];
    GetDlgItemTextA(window_, kPlace, typed, sizeof typed);
    std::vector<std::string> places = discDrives();
    if (*typed) places.insert(places.begin(), pathTo("C:\\", typed));
    const auto found = std::ranges::find_if(
        places, [this](const std::string& place) { return isFile(pathTo(place, file_)); });
    if (found != places.end()) {
      place_ = *found;
      EndDialog(window_, IDOK);
      return;
    }
    const std::string sentence = "The disc \"" + disc_ + "\" is not there.";
    MessageBoxA(window_, sentence.c_str(), title_.c_str(), MB_OK | MB_ICONWARNING);
    SetFocus(GetDlgItem(window_, kPlace));
  }

  const std::string title_, disc_, file_;
  std::string place_;
};

}  // namespace
}  // namespace platform

using namespace platform;

// Finds the place of the file, by asking unless IDF_CHECKFIRST is set and the file is already
// there, and then copies it out.
UINT WINAPI SetupPromptForDiskA(HWND parent, LPCSTR title, LPCSTR disc, LPCSTR source, LPCSTR file, LPCSTR,
                                DWORD style, LPSTR found, DWORD size, LPDWORD needed) {
  if (!file) return DPROMPT_CANCEL;
  const std::vector<std::string> discs = discDrives();
  std::string place = source && *source ? source : discs.empty() ? "C:\\" : discs.front();
  if (!(style & IDF_CHECKFIRST) || !isFile(pathTo(place, file)))
    place = DiscDialog(title ? title : "Insert Disc", disc ? disc : "", file).ask(parent, place);
  if (place.empty()) return DPROMPT_CANCEL;
  // Counts the closing zero, so "E:\" needs 4. It is set before the buffer is looked at, so a
  // caller with no buffer or a short one learns the size too.
  if (needed) *needed = static_cast<DWORD>(place.size() + 1);
  if (!found) return DPROMPT_SUCCESS;
  // Equal is too small as well: 3 letters need a size of 4.
  if (size <= place.size()) return DPROMPT_BUFFERTOOSMALL;
  // copy() writes no closing zero but returns the number of letters, which is where the zero goes.
  found[place.copy(found, size)] = '\0';
  return DPROMPT_SUCCESS;
}
