// The dialog that asks for a colour: basic ones to click, and their parts to be typed.

#include <algorithm>
#include <cstdlib>

#include "platform/base/LastError.h"
#include "platform/gui/dialogs/SystemDialog.h"
#include "platform/include/commdlg.h"

namespace platform {
namespace {

// colour_ is the one state: a click on a basic colour sets it and showParts() fills the fields
// from it, while typing runs the other way through takeParts(). Both then have the sample drawn
// again. The caller's struct is held by reference until ask() returns, and its result is written
// only once run() succeeds.
class ColourDialog : SystemDialog {
public:
  // The mask drops the high byte, which is no part of an RGB value. Without CC_RGBINIT the dialog
  // starts with black.
  explicit ColourDialog(CHOOSECOLORA& question)
      : question_(question), colour_(question.Flags & CC_RGBINIT ? question.rgbResult & 0xFFFFFF : 0) {}
  bool ask();

private:
  // serve() tells controls apart by the order of these numbers: cells are 100 to 147, the sample
  // is 200, the fields 201 to 203. Further cells would have to stay below kSample.
  static constexpr int kColumns = 8, kRows = 6, kBasic = 100, kSample = 200, kParts = 201;

  /// Darker from row to row, and greys in the last one.
  static COLORREF basic(int index);
  static DialogPlan plan();
  void begin() override { showParts(); }
  bool take(UINT message, WPARAM wParam, LPARAM lParam) override;
  void serve(int control, int notification);
  void showParts();
  void takeParts();
  void draw(const DRAWITEMSTRUCT& item) const;

  CHOOSECOLORA& question_;
  COLORREF colour_;
  bool isShowing_ = false;  // what the fields report then is no typing
};

// index runs row by row from 0 to 47: 18 is row 2, column 2, plain yellow.
COLORREF ColourDialog::basic(int index) {
  static constexpr COLORREF kHues[kColumns] = {RGB(255, 0, 0), RGB(255, 128, 0), RGB(255, 255, 0),
                                               RGB(0, 255, 0), RGB(0, 255, 255), RGB(0, 128, 255),
                                               RGB(0, 0, 255), RGB(255, 0, 255)};
  const int column = index % kColumns, row = index / kColumns;
  if (row == kRows - 1) {
    // Seven steps from black to white: 0, 36, 72 and so on to 255.
    const int grey = 255 * column / (kColumns - 1);
    return RGB(grey, grey, grey);
  }
  constexpr int kPure = 2;  // lighter ones above that row
  // Rows 0 and 1 mix in white, so a part of 0 becomes 170 and then 85; row 2 keeps the hue; rows 3
  // and 4 darken it, 255 to 191 and to 127.
  auto shade = [&](int part) {
    return row < kPure ? 255 - (255 - part) * (row + 1) / 3 : part * (6 - row) / 4;
  };
  const COLORREF hue = kHues[column];
  return RGB(shade(GetRValue(hue)), shade(GetGValue(hue)), shade(GetBValue(hue)));
}

DialogPlan ColourDialog::plan() {
  constexpr DWORD kLabel = WS_CHILD | WS_VISIBLE, kStop = kLabel | WS_TABSTOP;
  constexpr int kCell = 24;
  DialogPlan plan;
  plan.title = "Colour";
  plan.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | DS_CENTER;
  plan.size = {362, 206};
  // One group: arrows lead through it.
  for (int i = 0; i < kColumns * kRows; ++i)
    plan.controls.push_back({"Button",
                             "",
                             kLabel | BS_OWNERDRAW | (i ? 0 : WS_TABSTOP | WS_GROUP),
                             0,
                             {12 + i % kColumns * kCell, 12 + i / kColumns * kCell},
                             {kCell - 4, kCell - 4},
                             kBasic + i});
  // WS_GROUP here ends the group of cells, or the arrow keys would lead on. Being disabled, the
  // sample takes neither focus nor clicks.
  plan.controls.push_back(
      {"Button", "", kLabel | WS_GROUP | WS_DISABLED | BS_OWNERDRAW, 0, {222, 12}, {128, 44}, kSample});
  const char* parts[] = {"&Red:", "&Green:", "&Blue:"};
  for (int i = 0; i < 3; ++i) {
    // The label comes right before its field, since its underlined letter leads to the control
    // after it.
    plan.controls.push_back({"Static", parts[i], kLabel, 0, {222, 70 + 27 * i}, {60, 13}});
    plan.controls.push_back(
        {"Edit", "", kStop | WS_BORDER | ES_NUMBER, 0, {290, 66 + 27 * i}, {60, 21}, kParts + i});
  }
  plan.controls.push_back({"Button", "OK", kStop | BS_DEFPUSHBUTTON, 0, {194, 171}, {75, 23}, IDOK});
  plan.controls.push_back({"Button", "Cancel", kStop, 0, {275, 171}, {75, 23}, IDCANCEL});
  return plan;
}

bool ColourDialog::ask() {
  if (!run(plan(), question_.hwndOwner)) return false;
  question_.rgbResult = colour_;
  return true;
}

bool ColourDialog::take(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_DRAWITEM) draw(*reinterpret_cast<const DRAWITEMSTRUCT*>(lParam));
  if (message == WM_COMMAND) serve(LOWORD(wParam), HIWORD(wParam));
  return message == WM_DRAWITEM || message == WM_COMMAND;
}

void ColourDialog::serve(int control, int notification) {
  if (control == IDOK || control == IDCANCEL) {
    EndDialog(window_, control);
  } else if (control >= kParts) {
    if (notification == EN_CHANGE && !isShowing_) takeParts();
  } else if (control >= kBasic && control < kSample && notification == BN_CLICKED) {
    colour_ = basic(control - kBasic);
    showParts();
  }
}

void ColourDialog::showParts() {
  // SetDlgItemInt brings EN_CHANGE at once, while the other fields may still hold old parts. The
  // flag keeps serve() from reading that mix back into colour_.
  isShowing_ = true;
  const int parts[] = {GetRValue(colour_), GetGValue(colour_), GetBValue(colour_)};
  for (int i = 0; i < 3; ++i) SetDlgItemInt(window_, kParts + i, static_cast<UINT>(parts[i]), FALSE);
  isShowing_ = false;
  InvalidateRect(GetDlgItem(window_, kSample), nullptr, TRUE);
}

// 300 counts as 255 and an empty field as 0.
void ColourDialog::takeParts() {
  auto part = [this](int index) {
    char text[16] = "";
    GetDlgItemTextA(window_, kParts + index, text, sizeof text);
    return static_cast<int>(std::min(std::strtoul(text, nullptr, 10), 255ul));
  };
  colour_ = RGB(part(0), part(1), part(2));
  InvalidateRect(GetDlgItem(window_, kSample), nullptr, TRUE);
}

void ColourDialog::draw(const DRAWITEMSTRUCT& item) const {
  const int control = static_cast<int>(item.CtlID);
  RECT area = item.rcItem;
  // The cells and the sample are the owner-drawn controls of the plan, so an id other than kSample
  // gives a valid index.
  HBRUSH brush = CreateSolidBrush(control == kSample ? colour_ : basic(control - kBasic));
  FillRect(item.hDC, &area, brush);
  DeleteObject(brush);
  DrawEdge(item.hDC, &area, EDGE_SUNKEN, BF_RECT);
  // Three pixels in, so that the focus mark stays clear of the sunken edge.
  area = {area.left + 3, area.top + 3, area.right - 3, area.bottom - 3};
  if (item.itemState & ODS_FOCUS) DrawFocusRect(item.hDC, &area);
}

}  // namespace
}  // namespace platform

// Null, or a struct that is too short, is refused before the dialog reads any other field.
BOOL WINAPI ChooseColorA(CHOOSECOLORA* question) {
  if (!question || question->lStructSize < sizeof *question) return FALSE;
  return platform::ColourDialog(*question).ask();
}
