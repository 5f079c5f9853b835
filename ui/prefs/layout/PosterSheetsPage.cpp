/*
 * Shows a poster as a grid of toggle buttons and keeps which of its sheets are to be printed. The
 * size picks one of three grids, which fixes the template, the button ids and the pictures for the
 * life of the page. Clicks, keys and the owner's own choices end in select, the one place that
 * changes selected_, shows it on the buttons and calls onChange_. The owner can select sheets
 * before the window exists; OnInitDialog shows them then.
 */
#include "ui/prefs/layout/PosterSheetsPage.h"

#include <algorithm>
#include <span>

#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"

namespace kiv {
namespace {

// Order matters in the tables below: entry i belongs to sheet i + 1 and to the button firstButton
// + i.
struct Pictures {
  UINT printed, leftOut;
};
constexpr Pictures k2By2[] = {{PIC_SHEET_1_OF_4, PIC_LEFT_OUT_1_OF_4},
                              {PIC_SHEET_2_OF_4, PIC_LEFT_OUT_2_OF_4},
                              {PIC_SHEET_3_OF_4, PIC_LEFT_OUT_3_OF_4},
                              {PIC_SHEET_4_OF_4, PIC_LEFT_OUT_4_OF_4}};
constexpr Pictures k3By3[] = {
    {PIC_SHEET_1_OF_9, PIC_LEFT_OUT_1_OF_9}, {PIC_SHEET_2_OF_9, PIC_LEFT_OUT_2_OF_9},
    {PIC_SHEET_3_OF_9, PIC_LEFT_OUT_3_OF_9}, {PIC_SHEET_4_OF_9, PIC_LEFT_OUT_4_OF_9},
    {PIC_SHEET_5_OF_9, PIC_LEFT_OUT_5_OF_9}, {PIC_SHEET_6_OF_9, PIC_LEFT_OUT_6_OF_9},
    {PIC_SHEET_7_OF_9, PIC_LEFT_OUT_7_OF_9}, {PIC_SHEET_8_OF_9, PIC_LEFT_OUT_8_OF_9},
    {PIC_SHEET_9_OF_9, PIC_LEFT_OUT_9_OF_9}};
constexpr Pictures k4By4[] = {
    {PIC_SHEET_1_OF_16, PIC_LEFT_OUT_1_OF_16},   {PIC_SHEET_2_OF_16, PIC_LEFT_OUT_2_OF_16},
    {PIC_SHEET_3_OF_16, PIC_LEFT_OUT_3_OF_16},   {PIC_SHEET_4_OF_16, PIC_LEFT_OUT_4_OF_16},
    {PIC_SHEET_5_OF_16, PIC_LEFT_OUT_5_OF_16},   {PIC_SHEET_6_OF_16, PIC_LEFT_OUT_6_OF_16},
    {PIC_SHEET_7_OF_16, PIC_LEFT_OUT_7_OF_16},   {PIC_SHEET_8_OF_16, PIC_LEFT_OUT_8_OF_16},
    {PIC_SHEET_9_OF_16, PIC_LEFT_OUT_9_OF_16},   {PIC_SHEET_10_OF_16, PIC_LEFT_OUT_10_OF_16},
    {PIC_SHEET_11_OF_16, PIC_LEFT_OUT_11_OF_16}, {PIC_SHEET_12_OF_16, PIC_LEFT_OUT_12_OF_16},
    {PIC_SHEET_13_OF_16, PIC_LEFT_OUT_13_OF_16}, {PIC_SHEET_14_OF_16, PIC_LEFT_OUT_14_OF_16},
    {PIC_SHEET_15_OF_16, PIC_LEFT_OUT_15_OF_16}, {PIC_SHEET_16_OF_16, PIC_LEFT_OUT_16_OF_16}};

}  // namespace

// The number of pictures is also the number of sheets, so 3 by 3 has 9 buttons, whose ids must
// follow firstButton without a gap.
struct PosterSheetsPage::Grid {
  LONG size;
  UINT templateId;
  int firstButton;
  std::span<const Pictures> pictures;
};

const PosterSheetsPage::Grid& PosterSheetsPage::gridFor(LONG size) {
  static constexpr Grid kGrids[] = {{2, 5221, IDC_SHEETS_2_BY_2, k2By2},
                                    {3, 5222, IDC_SHEETS_3_BY_3, k3By3},
                                    {4, 5223, IDC_SHEETS_4_BY_4, k4By4}};
  // Size 0 finds nothing and gets the grid of 2; the constructor then sees 2 != 0 and leaves
  // canChoose_ false.
  const auto found = std::ranges::find(kGrids, size, &Grid::size);
  return found == std::end(kGrids) ? kGrids[0] : *found;
}

IMPLEMENT_DYNAMIC(PosterSheetsPage, CPropertyPage)

BEGIN_MESSAGE_MAP(PosterSheetsPage, CPropertyPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_SHEETS_2_BY_2, IDC_SHEETS_4_BY_4 + 15, &PosterSheetsPage::OnSheet)
END_MESSAGE_MAP()

PosterSheetsPage::PosterSheetsPage(LONG size, std::function<void()> onChange)
    : CPropertyPage(gridFor(size).templateId),
      grid_(gridFor(size)),
      canChoose_(grid_.size == size),
      onChange_(std::move(onChange)) {}

BOOL PosterSheetsPage::OnInitDialog() {
  CPropertyPage::OnInitDialog();
  for (size_t i = 0; i < grid_.pictures.size(); ++i) {
    COwnButton& button = buttons_[i];
    button.SubclassDlgItem(static_cast<UINT>(grid_.firstButton) + i, this);
    button.Initialize(grid_.pictures[i].printed, grid_.pictures[i].leftOut, kTransparent, 0);
    button.SetToggleMode(TRUE);
    button.EnableWindow(canChoose_);
  }
  showSheets();
  return TRUE;
}

void PosterSheetsPage::select(const Sheets& sheets) {
  if (!canChoose_) return;
  // Cleared first, since only the grid's own sheets are copied: a 2 by 2 poster keeps entries 4 to
  // 15 at 0.
  selected_ = {};
  std::copy_n(sheets.begin(), grid_.pictures.size(), selected_.begin());
  // Before the window exists there are no buttons to show, and the owner isn't told.
  if (!m_hWnd) return;
  showSheets();
  onChange_();
}

void PosterSheetsPage::selectAll(bool areSelected) {
  Sheets all;
  all.fill(areSelected);
  select(all);
}

void PosterSheetsPage::showSheets() {
  for (size_t i = 0; i < grid_.pictures.size(); ++i) {
    // The state is set from selected_ even after a click. Any value but 1 counts as left out.
    selected_[i] == 1 ? buttons_[i].RaiseButton() : buttons_[i].LowerButton();
    buttons_[i].Invalidate();
  }
}

void PosterSheetsPage::OnSheet(UINT control) {
  // An id below firstButton wraps round to a huge number, so the one comparison below catches both
  // sides.
  const size_t place = control - static_cast<UINT>(grid_.firstButton);
  if (place >= grid_.pictures.size()) return;  // any program can send the number of another grid's button
  Sheets sheets = selected_;
  LONG& sheet = sheets[place];
  sheet = sheet != 1;
  select(sheets);
}

/// Enter chooses a sheet as Space does: OK comes after all of them.
BOOL PosterSheetsPage::PreTranslateMessage(MSG* message) {
  const int control = ::GetDlgCtrlID(message->hwnd) - grid_.firstButton;
  const bool isOnSheet = control >= 0 && control < std::ssize(grid_.pictures);
  if (message->message != WM_KEYDOWN || message->wParam != VK_RETURN || !isOnSheet)
    return CPropertyPage::PreTranslateMessage(message);
  ::SendMessageA(message->hwnd, BM_CLICK, 0, 0);
  // Swallowed, so that the key doesn't also press the default button.
  return TRUE;
}

}  // namespace kiv
