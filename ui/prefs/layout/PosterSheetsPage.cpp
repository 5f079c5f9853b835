#include "ui/prefs/layout/PosterSheetsPage.h"

#include <algorithm>
#include <span>

#include "ui/prefs/resources/resource.h"

namespace kiv {
namespace {

struct Pictures {
  UINT printed, leftOut;
};
constexpr Pictures k2By2[] = {{5224, 5228}, {5225, 5229}, {5226, 5230}, {5227, 5231}};
constexpr Pictures k3By3[] = {{5240, 5241}, {5233, 5242}, {5234, 5243}, {5235, 5244}, {5236, 5245},
                              {5237, 5246}, {5238, 5247}, {5239, 5248}, {5232, 5249}};
constexpr Pictures k4By4[] = {{5277, 5251}, {5252, 5253}, {5254, 5255}, {5256, 5257},
                              {5258, 5259}, {5260, 5261}, {5262, 5263}, {5264, 5265},
                              {5267, 5268}, {5269, 5270}, {5272, 5273}, {5274, 5275},
                              {5276, 5271}, {5282, 5279}, {5280, 5281}, {5250, 5278}};

}  // namespace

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
  selected_ = {};
  std::copy_n(sheets.begin(), grid_.pictures.size(), selected_.begin());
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
    selected_[i] == 1 ? buttons_[i].RaiseButton() : buttons_[i].LowerButton();
    buttons_[i].Invalidate();
  }
}

void PosterSheetsPage::OnSheet(UINT control) {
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
  return TRUE;
}

}  // namespace kiv
