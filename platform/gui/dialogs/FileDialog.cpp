// The dialogs that ask for a file: a folder, what lies in it, a name, and which kinds of files are shown.

#include <algorithm>
#include <cstring>

#include "platform/base/LastError.h"
#include "platform/gui/dialogs/Folder.h"
#include "platform/gui/dialogs/SystemDialog.h"
#include "platform/include/commdlg.h"

namespace platform {
namespace {

constexpr size_t kDriveLength = 3;  // "C:\"

// Kept for each thread, so CommDlgExtendedError tells a caller about its own last dialog.
thread_local DWORD lastError = 0;

// Shows one folder at a time: enter() changes to it and fills the list of places, fill() the list
// of names, and open() decides whether a name leads to another folder or ends the dialog. The
// answer is written into the caller's structure, which must outlive the dialog.
class FileDialog : SystemDialog {
public:
  FileDialog(OPENFILENAMEA& question, bool isSaving);
  bool ask() { return run(plan(), question_.hwndOwner); }

private:
  // The Open button has the number of OK, so the usual handling of Enter and of the default button
  // reaches it.
  enum Control { kOpen = IDOK, kFolder = 100, kUp, kList, kName, kKind };

  DialogPlan plan() const;
  void begin() override;
  bool take(UINT message, WPARAM wParam, LPARAM lParam) override;
  void serve(int control, int notification);

  void enter(const std::string& folder);
  void fill();
  void choose();
  void open();
  void expectName();
  bool accepts(const std::string& path);
  std::string withExtension(const std::string& path) const;
  bool answer(const std::string& path);

  /// Empties a list and fills it with these.
  void show(Control list, UINT empty, UINT add, const std::vector<std::string>& rows) const;
  std::string chosenName() const;
  LRESULT send(int control, UINT message, WPARAM wParam = 0, const char* text = nullptr) const {
    return SendDlgItemMessageA(window_, control, message, wParam, reinterpret_cast<LPARAM>(text));
  }
  int ask(const std::string& text, UINT type) const {
    return MessageBoxA(window_, text.c_str(), title().c_str(), type);
  }
  std::string title() const {
    return question_.lpstrTitle ? question_.lpstrTitle : isSaving_ ? "Save As" : "Open";
  }

  OPENFILENAMEA& question_;
  bool isSaving_;
  std::string folder_;
  std::vector<std::pair<std::string, std::string>> kinds_;  // texts and their patterns
  // A row's number in a list is its index here, so these change only together with the list.
  std::vector<std::string> places_, names_;  // rows of the two lists; folders end in a backslash
};

FileDialog::FileDialog(OPENFILENAMEA& question, bool isSaving) : question_(question), isSaving_(isSaving) {
  // The filter is a chain of pairs, text and patterns, each closed by a zero, and an empty text
  // ends it. "Lists (*.lst)\0*.lst\0\0" gives one pair.
  for (LPCSTR text = question.lpstrFilter; text && *text;) {
    LPCSTR patterns = text + strlen(text) + 1;
    kinds_.emplace_back(text, patterns);
    text = patterns + strlen(patterns) + 1;
  }
  if (kinds_.empty()) kinds_.emplace_back("All files (*.*)", "*.*");
}

DialogPlan FileDialog::plan() const {
  constexpr DWORD kLabel = WS_CHILD | WS_VISIBLE, kStop = kLabel | WS_TABSTOP;
  DialogPlan plan;
  plan.title = title();
  plan.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | DS_CENTER;
  plan.size = {426, 282};
  plan.controls = {
      {"Static", "File &name:", kLabel, 0, {12, 219}, {74, 13}},
      {"Edit", "", kStop | WS_BORDER | ES_AUTOHSCROLL, 0, {88, 215}, {238, 21}, kName},
      {"Static", "Files of &type:", kLabel, 0, {12, 248}, {74, 13}},
      {"ComboBox", "", kStop | CBS_DROPDOWNLIST, 0, {88, 244}, {238, 100}, kKind},
      {"Button", isSaving_ ? "&Save" : "&Open", kStop | BS_DEFPUSHBUTTON, 0, {339, 214}, {75, 23}, kOpen},
      {"Button", "Cancel", kStop, 0, {339, 243}, {75, 23}, IDCANCEL},
      {"Static", isSaving_ ? "Save &in:" : "Look &in:", kLabel, 0, {12, 16}, {74, 13}},
      {"ComboBox", "", kStop | CBS_DROPDOWNLIST, 0, {88, 12}, {238, 150}, kFolder},
      {"Button", "&Up", kStop, 0, {339, 11}, {75, 23}, kUp},
      {"ListBox", "", kStop | WS_BORDER | LBS_NOTIFY | LBS_NOINTEGRALHEIGHT, 0, {12, 43}, {402, 162}, kList},
  };
  return plan;
}

bool FileDialog::take(UINT message, WPARAM wParam, LPARAM) {
  if (message == WM_COMMAND) serve(LOWORD(wParam), HIWORD(wParam));
  return message == WM_COMMAND;
}

void FileDialog::begin() {
  for (auto& kind : kinds_) send(kKind, CB_ADDSTRING, 0, kind.first.c_str());
  // The caller counts from 1: 2 chooses row 1. Both 0 and a number past the end choose the first
  // row.
  size_t chosen = question_.nFilterIndex ? question_.nFilterIndex - 1 : 0;
  // A kind must be selected before enter() is called below, because fill() uses the selected row
  // as an index.
  send(kKind, CB_SETCURSEL, chosen < kinds_.size() ? chosen : 0);

  std::string offered = question_.lpstrFile ? question_.lpstrFile : "";
  size_t slash = offered.rfind('\\');
  std::string folder = question_.lpstrInitialDir ? question_.lpstrInitialDir : "C:\\";
  // A folder in the proposed name wins over the initial folder.
  if (slash != std::string::npos) folder = offered.substr(0, slash + 1);
  // Without a backslash slash is npos, and npos + 1 is 0, so the whole text is the name.
  SetDlgItemTextA(window_, kName, offered.substr(slash + 1).c_str());
  folder = pathTo("C:\\", folder);
  // A folder that does not exist is replaced by C:\, so the dialog starts with something to show.
  enter(isFolder(folder) ? folder : "C:\\");
}

void FileDialog::serve(int control, int notification) {
  switch (control) {
    case kOpen:
      open();
      break;
    case IDCANCEL:
      EndDialog(window_, IDCANCEL);
      break;
    case kUp:
      enter(pathTo(folder_, ".."));
      break;
    case kFolder:
      // The text is copied because enter() assigns places_ anew while it still reads its argument.
      if (notification == CBN_SELCHANGE)
        enter(std::string(places_[static_cast<size_t>(send(kFolder, CB_GETCURSEL))]));
      break;
    case kKind:
      if (notification == CBN_SELCHANGE) fill();
      break;
    case kList:
      if (notification == LBN_SELCHANGE) choose();
      if (notification == LBN_DBLCLK) open();
      break;
  }
}

void FileDialog::show(Control list, UINT empty, UINT add, const std::vector<std::string>& rows) const {
  send(list, empty);
  // The lists are made without a sorting style, so the rows keep the order of the vector and their
  // numbers fit its indices.
  for (auto& row : rows) send(list, add, 0, row.c_str());
}

/// The list of folders leads back along the way to this one, and to the other drives.
void FileDialog::enter(const std::string& folder) {
  folder_ = folder;
  places_ = drives();
  auto here = std::ranges::find(places_, folder.substr(0, kDriveLength));
  // Adds one row for each step below the drive. For "C:\Lists\Old" end goes from 3 to 8 and adds
  // "C:\Lists", then to 12 and adds the whole path. Each row goes behind the one before, and here
  // ends on the folder itself, which is selected below.
  for (size_t end = kDriveLength; here != places_.end() && end < folder.size(); ++end) {
    end = std::min(folder.find('\\', end), folder.size());
    here = places_.insert(here + 1, folder.substr(0, end));
  }
  show(kFolder, CB_RESETCONTENT, CB_ADDSTRING, places_);
  send(kFolder, CB_SETCURSEL, static_cast<WPARAM>(here - places_.begin()));
  // A drive has nothing above it.
  EnableWindow(GetDlgItem(window_, kUp), folder.size() > kDriveLength);
  fill();
}

void FileDialog::fill() {
  Folder folder = Folder::read(folder_, kinds_[static_cast<size_t>(send(kKind, CB_GETCURSEL))].second);
  names_.clear();
  // The backslash is what tells a folder from a file in choose().
  for (auto& name : folder.folders) names_.push_back(name + "\\");
  names_.insert(names_.end(), folder.files.begin(), folder.files.end());
  show(kList, LB_RESETCONTENT, LB_ADDSTRING, names_);
}

std::string FileDialog::chosenName() const {
  LRESULT row = send(kList, LB_GETCURSEL);
  // LB_GETCURSEL answers with a negative number when no row is selected.
  return row < 0 ? "" : names_[static_cast<size_t>(row)];
}

void FileDialog::choose() {
  std::string name = chosenName();
  // A folder leaves the name field alone, so a proposed name survives the way through the folders.
  if (!name.ends_with('\\')) SetDlgItemTextA(window_, kName, name.c_str());
}

void FileDialog::open() {
  char typed[MAX_PATH];
  GetDlgItemTextA(window_, kName, typed, sizeof typed);
  // A row counts only while the list has the focus, as after a double click or Enter there. From
  // anywhere else the name field decides, and choose() has already put a chosen file into it.
  const std::string row = GetFocus() == GetDlgItem(window_, kList) ? chosenName() : "";
  std::string name = row.empty() ? typed : row;
  if (name.empty()) return;
  std::string path = pathTo(folder_, name);
  // Checked before the extension is added; otherwise "Old" would be looked for as "Old.lst" and
  // never be entered.
  if (isFolder(path)) {
    if (row.empty()) expectName();
    return enter(path);
  }
  path = withExtension(path);
  // When answer() fails it has already ended the dialog with IDCANCEL, so IDOK must not follow.
  if (accepts(path) && answer(path)) EndDialog(window_, IDOK);
}

/// In the folder that was typed. One that was chosen in the list leaves the name as it is.
void FileDialog::expectName() {
  SetDlgItemTextA(window_, kName, "");
  SetFocus(GetDlgItem(window_, kName));
}

std::string FileDialog::withExtension(const std::string& path) const {
  LPCSTR extension = question_.lpstrDefExt;
  // The search starts at the last backslash, so a dot in a folder's name does not count:
  // "C:\a.b\office" still gets its extension.
  if (!extension || !*extension || path.find('.', path.rfind('\\')) != std::string::npos) return path;
  // The caller may give "lst" or ".lst"; both make "office.lst".
  return path + (*extension == '.' ? "" : ".") + extension;
}

// The checks go from the name to its folder to the file, and the first that fails explains itself
// and leaves the dialog open.
bool FileDialog::accepts(const std::string& path) {
  if (!isPossible(path)) {
    ask("A name cannot have any of these letters:\n< > : \" | ? *", MB_ICONWARNING);
    return false;
  }
  if (!isFolder(pathTo(path, ".."))) {
    ask("There is no such folder:\n" + path, MB_ICONWARNING);
    return false;
  }
  if (question_.Flags & OFN_FILEMUSTEXIST && !isFile(path)) {
    ask("There is no such file:\n" + path, MB_ICONWARNING);
    return false;
  }
  // Asks only when saving over a file that exists and the caller wants the question. No is the
  // default button, so a hasty Enter replaces nothing.
  return !(isSaving_ && question_.Flags & OFN_OVERWRITEPROMPT && isFile(path)) ||
         ask(path + "\nis there already. Do you want to replace it?",
             MB_YESNO | MB_ICONWARNING | MB_DEFBUTTON2) == IDYES;
}

bool FileDialog::answer(const std::string& path) {
  question_.nFilterIndex = static_cast<DWORD>(send(kKind, CB_GETCURSEL)) + 1;
  // In "C:\Lists\notes.txt" the name starts at 9 and the extension at 15. With several dots the
  // last one counts, and without a dot the extension is 0.
  question_.nFileOffset = static_cast<WORD>(path.rfind('\\') + 1);
  size_t dot = path.find('.', question_.nFileOffset);
  question_.nFileExtension = dot == std::string::npos ? 0 : static_cast<WORD>(path.rfind('.') + 1);
  // Equal is too long as well, since the closing zero needs room. The dialog then ends as if
  // cancelled, and lastError tells the difference.
  if (path.size() >= question_.nMaxFile) {
    lastError = FNERR_BUFFERTOOSMALL;
    EndDialog(window_, IDCANCEL);
    return false;
  }
  strcpy(question_.lpstrFile, path.c_str());
  std::string name = path.substr(question_.nFileOffset);
  // A title that does not fit is left out without failing the dialog, since the full path has been
  // handed over.
  if (question_.lpstrFileTitle && name.size() < question_.nMaxFileTitle)
    strcpy(question_.lpstrFileTitle, name.c_str());
  return true;
}

BOOL askForFile(OPENFILENAMEA* question, bool isSaving) {
  // Set on each call, so a 0 after FALSE means that the person has turned back. A missing or too
  // small structure is refused before any other field is read.
  lastError = !question || question->lStructSize < OPENFILENAME_SIZE_VERSION_400 ? CDERR_STRUCTSIZE : 0;
  return !lastError && FileDialog(*question, isSaving).ask();
}

}  // namespace
}  // namespace platform

using namespace platform;

BOOL WINAPI GetOpenFileNameA(LPOPENFILENAMEA question) {
  return askForFile(question, false);
}

BOOL WINAPI GetSaveFileNameA(LPOPENFILENAMEA question) {
  return askForFile(question, true);
}

DWORD WINAPI CommDlgExtendedError() {
  return lastError;
}
