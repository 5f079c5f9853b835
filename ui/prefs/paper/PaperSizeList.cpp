#include "ui/prefs/paper/PaperSizeList.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/paper/CustomPaperSizeDlg.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/quality/Media.h"
#include "ui/util/controls/CTransparentBmp.h"

namespace kiv {
namespace {

constexpr LONG kCustom = DMPAPER_USER;

}  // namespace

/// A product offers a size when the option is 1.
struct PaperSizeList::Row {
  enum For {
    kAllMedia,
    kCards,  // where the option is 2, they are only for card stock
    kPhotos,
  };

  const char* option;
  UINT text;
  LONG size;
  UINT landscape, portrait;
  For media = kAllMedia;
};

namespace {

using Row = PaperSizeList::Row;

constexpr Row kLetter = {"IDO_PS_LETTER", 63, 1, 5079, 5098}, kA4 = {"IDO_PS_A4", 68, 9, 5082, 5099};

constexpr Row kLetterAndA4[] = {kLetter, kA4};

constexpr Row kPlain[] = {
    kLetter,
    {"IDO_PS_LEGAL", 64, 5, 5080, 5097},
    {"IDO_PS_EXECUTIVE", 65, 7, 5086, 5094},
    {"IDO_PS_INDEXCARD", 66, 257, 5088, 5096, Row::kCards},
    {"IDO_PS_POSTCARD", 67, 258, 5089, 5090},
    kA4,
    {"IDO_PS_B5", 69, 13, 5085, 5093},
    {"IDO_PS_A5", 70, 11, 5083, 5091},
    {"IDO_PS_STATEMENT", 97, 6, 5298, 5297},
    {"IDO_PS_A6CARD", 71, 266, 5084, 5092, Row::kCards},
    {"IDO_PS_HAGAKI", 72, 300, 5087, 5095, Row::kCards},
    {"IDO_PS_EKPH11", 429, 293, 5083, 5091, Row::kPhotos},
    {"IDO_PS_L", 453, 294, 5369, 5368},
    {"IDO_PS_2L", 455, 295, 5373, 5370},
    {"IDO_PS_312X5", 498, 306, 5369, 5368},
    {"IDO_PS_5X7", 499, 307, 5373, 5370},
    {"IDO_PS_CUSTOMSIZE", 73, kCustom, 5081, 5081},
};

constexpr Row kBanners[] = {{"IDO_BS_LETTER", 114, 274, 5079, 5098}, {"IDO_BS_A4", 115, 275, 5082, 5099}};

constexpr Row kWithoutBorders[] = {
    {"IDO_E2ES_LETTER", 462, 296, 5079, 5098}, {"IDO_E2ES_LEGAL", 540, 308, 5082, 5099},
    {"IDO_E2ES_A4", 464, 297, 5082, 5099},     {"IDO_E2ES_A5", 466, 298, 5083, 5091},
    {"IDO_E2ES_A6", 468, 299, 5084, 5092},     {"IDO_E2ES_4X6", 472, 301, 5089, 5090},
    {"IDO_E2ES_312X5", 474, 302, 5369, 5368},  {"IDO_E2ES_5X7", 476, 303, 5373, 5370},
    {"IDO_E2ES_L", 478, 304, 5369, 5368},      {"IDO_E2ES_2L", 480, 305, 5373, 5370},
    {"IDO_E2ES_HAGAKI", 470, 271, 5087, 5095},
};

/// They lie as they go into the printer, whichever way the page does.
constexpr Row kEnvelopes[] = {
    {"IDO_ES_634", 74, 38, 5101, 5101},
    {"IDO_ES_NUM9", 75, 19, 5100, 5100},
    {"IDO_ES_NUM10", 76, 20, 5103, 5103},
    {"IDO_ES_DL", 77, 27, 5108, 5108},
    {"IDO_ES_C5", 78, 28, 5106, 5106},
    {"IDO_ES_C6", 79, 31, 5107, 5107},
    {"IDO_ES_B5", 80, 34, 5104, 5104},
    {"IDO_ES_734", 81, 37, 5102, 5102},
    {"IDO_ES_BARONIAL", 82, 264, 5105, 5105},
    {"IDO_ES_CHOKEI3", 403, 284, 5353, 5353},
    {"IDO_ES_CHOKEI4", 405, 285, 5351, 5351},
    {"IDO_ES_CHOKEI40", 407, 286, 5352, 5352},
    {"IDO_ES_KAKUGATA3", 409, 287, 5350, 5350},
    {"IDO_ES_KAKUGATA4", 410, 288, 5354, 5354},
    {"IDO_ES_KAKUGATA5", 413, 289, 5355, 5355},
    {"IDO_ES_KAKUGATA6", 415, 290, 5356, 5356},
    {"IDO_ES_CUSTOMSIZE", 73, kCustom, 5081, 5081},
};

bool isOffered(const Row& row, const PrinterSettings& settings) {
  const LONG media = settings.paper.GetMediaType();
  if (row.media == Row::kPhotos && !isPhotoMedia(media)) return false;
  const DWORD option = preferences().product.getNumber(row.option);
  return option == 1 || (option == 2 && row.media == Row::kCards && media == LCDEVMODE::kCardStock);
}

std::vector<PaperSizeList::Offer> getOffers(std::span<const Row> rows, const PrinterSettings& settings) {
  std::vector<PaperSizeList::Offer> offers;
  for (const Row& row : rows)
    if (isOffered(row, settings)) offers.push_back({row.size, row.text});
  return offers;
}

}  // namespace

// ---- what is in it --------------------------------------------------------------------------------------------

void PaperSizeList::Init(PrinterSettings* settings, CListCtrl* list) {
  settings_ = settings;
  list_ = list;
  for (CImageList* pictures : {&portrait_, &landscape_})
    if (!pictures->GetSafeHandle()) pictures->Create(16, 16, ILC_COLOR24 | ILC_MASK, 0, 8);
}

void PaperSizeList::FillPlainSizes() {
  fill(kPlain);
}
void PaperSizeList::FillBannerSizes() {
  fill(kBanners);
}
void PaperSizeList::FillBorderlessSizes() {
  fill(kWithoutBorders);
}
void PaperSizeList::FillEnvelopeSizes() {
  fill(kEnvelopes);
}
void PaperSizeList::FillLetterA4Sizes() {
  fill(kLetterAndA4);
}

std::vector<PaperSizeList::Offer> PaperSizeList::getPlainOffers(const PrinterSettings& settings) {
  return getOffers(kPlain, settings);
}
std::vector<PaperSizeList::Offer> PaperSizeList::getBorderlessOffers(const PrinterSettings& settings) {
  return getOffers(kWithoutBorders, settings);
}

void PaperSizeList::fill(std::span<const Row> rows) {
  list_->DeleteAllItems();
  portrait_.Remove(-1);
  landscape_.Remove(-1);
  for (int place = 0; const Row& row : rows) {
    if (!isOffered(row, *settings_)) continue;
    for (auto [pictures, id] : {std::pair(&portrait_, row.portrait), {&landscape_, row.landscape}}) {
      CBitmap picture;
      picture.LoadBitmap(id);
      pictures->Add(&picture, kTransparent);
    }
    list_->InsertItem(place, getText(row.text), place);
    list_->SetItemData(place++, static_cast<DWORD_PTR>(row.size));
  }
  list_->SetImageList(settings_->job.GetOrientation() == DMORIENT_PORTRAIT ? &portrait_ : &landscape_,
                      LVSIL_SMALL);
  list_->Invalidate();
}

// ---- choosing -------------------------------------------------------------------------------------------------

void PaperSizeList::SelectCurrent() {
  for (int row = 0; row < list_->GetItemCount(); ++row)
    if (static_cast<LONG>(list_->GetItemData(row)) == settings_->paper.GetPaperSize()) return select(row);
}

void PaperSizeList::select(int row) {
  constexpr UINT kChosen = LVIS_SELECTED | LVIS_FOCUSED;
  list_->SetItemState(row, kChosen, kChosen);
  list_->SetSelectionMark(row);
  list_->EnsureVisible(row, FALSE);
}

void PaperSizeList::OnClick(int row) {
  row < 0 ? SelectCurrent() : choose(row);
}

bool PaperSizeList::takesKey(const MSG& message) {
  const WPARAM key = message.wParam;
  const bool isOurs = message.message == WM_KEYDOWN && message.hwnd == list_->m_hWnd &&
                      (key == VK_UP || key == VK_DOWN || key == VK_PRIOR || key == VK_NEXT);
  if (isOurs) OnKey(static_cast<UINT>(key));
  return isOurs;
}

void PaperSizeList::OnKey(UINT key) {
  const int last = list_->GetItemCount() - 1;
  const int current = list_->GetSelectionMark();
  // No key leads to the last row where that asks for a size.
  const bool hasCustomRow = preferences().product.CompareSetting("IDO_PS_CUSTOMSIZE", 1);
  const int row = key == VK_UP     ? current - 1
                  : key == VK_DOWN ? current + 1
                  : key == VK_NEXT ? std::max(last - hasCustomRow, 0)
                                   : 0;
  if (row < 0 || row > last) return;
  select(row);
  choose(row);
}

void PaperSizeList::choose(int row) {
  SettingsChange change(*settings_);
  const LONG before = settings_->paper.GetPaperSize();
  settings_->paper.SetPaperSize(static_cast<LONG>(list_->GetItemData(row)));
  settings_->ResolveConflicts();
  if (settings_->paper.GetPaperSize() == kCustom) EditCustomSize(before);
  RememberSize();
}

void PaperSizeList::EditCustomSize(LONG before) {
  if (CustomPaperSizeDlg(*settings_).DoModal() != IDOK) {
    settings_->paper.SetPaperSize(before);
    settings_->ResolveConflicts();
  }
  SelectCurrent();
  list_->SetFocus();
}

void PaperSizeList::RememberSize() {
  PaperSettings& paper = settings_->paper;
  if (!paper.GetPaperCategory()) paper.SetPlainPaperSize(paper.GetPaperSize());
  PaperChooser(*settings_).RememberPaperForCategory();
}

}  // namespace kiv
