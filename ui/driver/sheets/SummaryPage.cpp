#include "ui/driver/sheets/SummaryPage.h"

#include <winuser.h>

#include <algorithm>

#include "driver/settings/DriverFiles.h"
#include "framework/base/Exception.h"
#include "ui/driver/StringLibrary.h"
#include "ui/driver/sheets/Summary.h"
#include "ui/driver/strings/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/util/controls/CTransparentBmp.h"
#include "ui/util/services/Help.h"

namespace kiv {
namespace {

enum class Look { kValue, kLabel, kHeading, kTitle };

/// What the page writes itself. Values change with the settings; the rest is one of the preferences' texts.
constexpr struct {
  int control, text;
  Look look;
} kTexts[] = {
    {IDC_TITLE, TXT_SUMMARY_HEADING, Look::kTitle},
    {IDC_EXPLANATION, TXT_SUMMARY_TEXT, Look::kValue},
    {IDC_CHANGE_TEXT, TXT_CHANGE_TEXT, Look::kValue},
    {IDC_QUALITY_HEADING, TXT_QUALITY_TAB, Look::kHeading},
    {IDC_PAPER_HEADING, TXT_PAPER_TAB, Look::kHeading},
    {IDC_LAYOUT_HEADING, TXT_LAYOUT_TAB, Look::kHeading},
    {IDC_QUALITY_LABEL, TXT_QUALITY_LABEL, Look::kLabel},
    {IDC_COLLATION_LABEL, TXT_COLLATION_LABEL, Look::kLabel},
    {IDC_MEDIA_LABEL, TXT_MEDIA_LABEL, Look::kLabel},
    {IDC_PAPER_LABEL, TXT_SIZE_LABEL, Look::kLabel},
    {IDC_ORIENTATION_LABEL, TXT_ORIENTATION_LABEL, Look::kLabel},
    {IDC_LAYOUT_LABEL, TXT_LAYOUT_LABEL, Look::kLabel},
    {IDC_DUPLEX_LABEL, TXT_DUPLEX, Look::kLabel},
    {IDC_QUALITY, 0, Look::kValue},
    {IDC_COLLATION, 0, Look::kValue},
    {IDC_MEDIA, 0, Look::kValue},
    {IDC_PAPER, 0, Look::kValue},
    {IDC_ORIENTATION, 0, Look::kValue},
    {IDC_LAYOUT, 0, Look::kValue},
    {IDC_DUPLEX, 0, Look::kValue},
};
constexpr int kPictures[] = {IDC_QUALITY_PICTURE, IDC_PRINTER_PICTURE, IDC_PAPER_PICTURE, IDC_LAYOUT_PICTURE};

// Of the driver's help file.
constexpr DWORD_PTR kButtonTopic = 67, kPageTopic = 68;
constexpr DWORD kPopups[] = {IDC_WHITE_AREA,           74, IDC_CHANGE, 72, IDC_HIDDEN_PICTURE, 74,
                             IDC_OTHER_HIDDEN_PICTURE, 74, 0,          0};

class SummaryPage {
public:
  SummaryPage(HWND window, SheetState& state) : window_(window), sheet_(GetParent(window)), state_(state) {}

  void begin() {
    const bool isFirst = !SendMessageA(sheet_, PSM_INDEXTOHWND, 0, 0);
    const bool isAutomatic = isFirst && state_.mayChange && state_.preferences;
    if (isAutomatic) state_.edit();
    for (auto [button, text] : {std::pair{IDC_CHANGE, TXT_CHANGE}, {IDC_SUMMARY_HELP, TXT_HELP}})
      SetDlgItemTextA(window_, button, state_.preferences.LoadPrpString(text).c_str());
    EnableWindow(GetDlgItem(window_, IDC_CHANGE), state_.mayChange);
    describe();
    if (!isAutomatic) return;
    SetWindowPos(sheet_, HWND_BOTTOM, -10, -10, 10, 10, SWP_HIDEWINDOW);
    PostMessageA(sheet_, WM_COMMAND, IDOK, 0);
  }

  void change() {
    if (!state_.edit()) return;
    describe();
    InvalidateRect(window_, nullptr, TRUE);
    SendMessageA(sheet_, PSM_CHANGED, reinterpret_cast<WPARAM>(window_), 0);
  }

  void paint() const {
    PAINTSTRUCT paint;
    const HDC context = BeginPaint(window_, &paint);
    const RECT white = placeOf(IDC_WHITE_AREA);
    FillRect(context, &white, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
    SetBkMode(context, TRANSPARENT);
    for (const auto& row : kTexts) write(context, row.control, row.look);
    CDC dc;
    dc.Attach(context);
    for (const int control : kPictures) draw(dc, control);
    dc.Detach();
    EndPaint(window_, &paint);
  }

  void showHelp(DWORD_PTR topic) const {
    QnlWinHelp(window_, DriverFiles::own().path("DRV.HLP").c_str(), HELP_CONTEXT, topic, "");
  }
  void showPopup(const HELPINFO& asked) const {
    for (size_t i = 0; kPopups[i]; i += 2)
      if (kPopups[i] == static_cast<DWORD>(asked.iCtrlId))
        WinHelpA(static_cast<HWND>(asked.hItemHandle), DriverFiles::own().path("DRV.HLP").c_str(),
                 HELP_WM_HELP, reinterpret_cast<ULONG_PTR>(kPopups));
  }

private:
  /// The texts stand in the page's hidden controls, which also say where they are to be painted.
  void describe() {
    DEVMODEW& general = state_.record.general;
    if (general.dmMediaType == LCDEVMODE::kDetectedPaper && !state_.record.sensingBins.isPresent) {
      general.dmMediaType = LCDEVMODE::kPlainPaper;
      state_.record.preferences.dmAutoMedia = 0;
    }
    for (const auto& row : kTexts) {
      const int text = row.text ? row.text : getSummaryText(row.control, state_.record);
      const bool isMissing = !text || (row.control == IDC_DUPLEX_LABEL && !state_.record.hasDuplex);
      SetDlgItemTextA(window_, row.control, isMissing ? "" : state_.preferences.LoadPrpString(text).c_str());
    }
  }

  RECT placeOf(int control) const {
    RECT place{};
    GetWindowRect(GetDlgItem(window_, control), &place);
    MapWindowPoints(nullptr, window_, reinterpret_cast<LPPOINT>(&place), 2);
    return place;
  }

  void write(HDC context, int control, Look look) const {
    char text[256] = "";
    GetDlgItemTextA(window_, control, text, sizeof text);
    RECT place = placeOf(control);
    constexpr COLORREF kDarkBlue = 0x7F0000;
    SetTextColor(context, look == Look::kHeading ? kDarkBlue
                          : look == Look::kLabel ? GetSysColor(COLOR_BTNSHADOW)
                                                 : RGB(0, 0, 0));
    LOGFONTA description{};
    description.lfHeight =
        -(StringLibrary::getNumber(IDR_FONT_SIZE, 8) * GetDeviceCaps(context, LOGPIXELSY) + 36) / 72;
    description.lfWeight = look == Look::kHeading || look == Look::kTitle ? FW_BOLD : FW_NORMAL;
    description.lfUnderline = look == Look::kLabel;
    description.lfCharSet = static_cast<BYTE>(StringLibrary::getNumber(IDR_FONT_CHARSET, 0));
    StringLibrary::getText(IDS_FONT).copy(description.lfFaceName, sizeof description.lfFaceName - 1);
    const HFONT font = CreateFontIndirectA(&description);
    const HGDIOBJ before = SelectObject(context, font);
    DrawTextA(context, text, -1, &place, DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
    SelectObject(context, before);
    DeleteObject(font);
  }

  void draw(CDC& dc, int control) const {
    const int number = getSummaryPicture(control, state_.record);
    const HMODULE library = state_.preferences.pictures();
    if (!number || !library) return;
    const RECT place = placeOf(control);
    CTransparentBmp picture;
    if (picture.LoadTransparent(library, static_cast<UINT>(number), kTransparent, nullptr))
      picture.TransBlt(&dc, place.left, place.top + 6, 0, 0);
  }

  const HWND window_, sheet_;
  SheetState& state_;
};

INT_PTR serve(SummaryPage& page, HWND window, UINT message, WPARAM wParam, LPARAM lParam, SheetState& state) {
  switch (message) {
    case WM_PAINT:
      page.paint();
      return TRUE;
    case WM_COMMAND:
      if (HIWORD(wParam) != BN_CLICKED) return FALSE;
      if (LOWORD(wParam) == IDC_CHANGE) page.change();
      if (LOWORD(wParam) == IDC_SUMMARY_HELP) page.showHelp(kButtonTopic);
      return TRUE;
    case WM_NOTIFY:
      switch (reinterpret_cast<const NMHDR*>(lParam)->code) {
        case PSN_APPLY:
          state.accept();
          SetWindowLongPtrA(window, DWLP_MSGRESULT, PSNRET_NOERROR);
          return TRUE;
        case PSN_HELP:
          page.showHelp(kPageTopic);
          return TRUE;
      }
      return FALSE;
    case WM_HELP:
      page.showPopup(*reinterpret_cast<const HELPINFO*>(lParam));
      return TRUE;
    default:
      return FALSE;
  }
}

INT_PTR CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_INITDIALOG)
    SetWindowLongPtrA(window, DWLP_USER, reinterpret_cast<PROPSHEETPAGEA*>(lParam)->lParam);
  auto* state = reinterpret_cast<SheetState*>(GetWindowLongPtrA(window, DWLP_USER));
  if (!state) return FALSE;
  SummaryPage page(window, *state);
  INT_PTR answer = FALSE;
  guard([&] {
    if (message == WM_INITDIALOG)
      page.begin(), answer = TRUE;
    else
      answer = serve(page, window, message, wParam, lParam, *state);
  });
  return answer;
}

}  // namespace

HPROPSHEETPAGE makeSummaryPage(SheetState& state) {
  constexpr size_t kLongest = 31;
  std::string title = state.preferences.LoadPrpString(TXT_SUMMARY_TITLE).substr(0, kLongest);
  if (title.empty()) title = StringLibrary::getText(IDS_SETTINGS_TITLE);
  PROPSHEETPAGEA page{};
  page.dwSize = sizeof page;
  page.dwFlags = PSP_USETITLE | PSP_HASHELP;
  page.hInstance = StringLibrary::handle();
  page.pszTemplate = MAKEINTRESOURCEA(IDD_SUMMARY);
  page.pszTitle = title.c_str();
  page.pfnDlgProc = procedure;
  page.lParam = reinterpret_cast<LPARAM>(&state);
  return CreatePropertySheetPageA(&page);
}

}  // namespace kiv
