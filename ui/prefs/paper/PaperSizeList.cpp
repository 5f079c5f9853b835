/*
 * Fills a list control with the sizes that the product and the medium allow, and turns a click or
 * a key into a change of the settings. The tables give the order of the rows; fill takes over
 * those on offer and keeps the size with its row, so that the way back from row to size needs no
 * table. Both ways of choosing end in choose, which resolves conflicts, asks for the measures of a
 * custom size and remembers the result for the kind of paper. Init comes before all this, as the
 * settings and the list are not owned here.
 */
#include "ui/prefs/paper/PaperSizeList.h"

#include <algorithm>

#include "driver/settings/PaperTable.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/paper/CustomPaperSizeDlg.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/texts.h"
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
    // Left out unless the medium is a photo paper.
    kPhotos,
  };

  const char* option;
  UINT text;
  LONG size;
  // Resource ids of the small pictures. Both are loaded, and the orientation decides which set the
  // list shows.
  UINT landscape, portrait;
  For media = kAllMedia;
};

namespace {

using Row = PaperSizeList::Row;

// On their own because two tables use them: all plain sizes, and the two that are left for the
// second tray and the booklet.
constexpr Row kLetter = {"IDO_PS_LETTER", TXT_LETTER, DMPAPER_LETTER, PIC_LETTER_ICON_LANDSCAPE,
                         PIC_LETTER_ICON},
              kA4 = {"IDO_PS_A4", TXT_A4, DMPAPER_A4, PIC_A4_ICON_LANDSCAPE, PIC_A4_ICON};

constexpr Row kLetterAndA4[] = {kLetter, kA4};

// The order here is the order in the list, and the arrow keys follow it. "Custom size" stays last:
// getLastSize looks for it there, and PaperPropPage takes it off from there.
constexpr Row kPlain[] = {
    kLetter,
    {"IDO_PS_LEGAL", TXT_LEGAL, DMPAPER_LEGAL, PIC_LEGAL_ICON_LANDSCAPE, PIC_LEGAL_ICON},
    {"IDO_PS_EXECUTIVE", TXT_EXECUTIVE, DMPAPER_EXECUTIVE, PIC_EXECUTIVE_ICON_LANDSCAPE, PIC_EXECUTIVE_ICON},
    {"IDO_PS_INDEXCARD", TXT_INDEX_CARD, 257, PIC_INDEX_CARD_ICON_LANDSCAPE, PIC_INDEX_CARD_ICON,
     Row::kCards},
    {"IDO_PS_POSTCARD", TXT_PHOTO_4_BY_6, 258, PIC_4_BY_6_ICON_LANDSCAPE, PIC_4_BY_6_ICON},
    kA4,
    {"IDO_PS_B5", TXT_B5, DMPAPER_B5, PIC_B5_ICON_LANDSCAPE, PIC_B5_ICON},
    {"IDO_PS_A5", TXT_A5, DMPAPER_A5, PIC_A5_ICON_LANDSCAPE, PIC_A5_ICON},
    {"IDO_PS_STATEMENT", TXT_STATEMENT, DMPAPER_STATEMENT, PIC_STATEMENT_ICON_LANDSCAPE, PIC_STATEMENT_ICON},
    {"IDO_PS_A6CARD", TXT_A6, 266, PIC_A6_ICON_LANDSCAPE, PIC_A6_ICON, Row::kCards},
    {"IDO_PS_HAGAKI", TXT_HAGAKI, kHagaki, PIC_HAGAKI_ICON_LANDSCAPE, PIC_HAGAKI_ICON, Row::kCards},
    {"IDO_PS_EKPH11", TXT_PHOTO_PAPER, 293, PIC_A5_ICON_LANDSCAPE, PIC_A5_ICON, Row::kPhotos},
    {"IDO_PS_L", TXT_L, 294, PIC_L_ICON_LANDSCAPE, PIC_L_ICON},
    {"IDO_PS_2L", TXT_2L, 295, PIC_2L_ICON_LANDSCAPE, PIC_2L_ICON},
    {"IDO_PS_312X5", TXT_PHOTO_3_BY_5, 306, PIC_L_ICON_LANDSCAPE, PIC_L_ICON},
    {"IDO_PS_5X7", TXT_PHOTO_5_BY_7, 307, PIC_2L_ICON_LANDSCAPE, PIC_2L_ICON},
    {"IDO_PS_CUSTOMSIZE", TXT_CUSTOM_SIZE, kCustom, PIC_CUSTOM_SIZE_ICON, PIC_CUSTOM_SIZE_ICON},
};

constexpr Row kBanners[] = {
    {"IDO_BS_LETTER", TXT_LETTER_BANNER, kLetterBanner, PIC_LETTER_ICON_LANDSCAPE, PIC_LETTER_ICON},
    {"IDO_BS_A4", TXT_A4_BANNER, kA4Banner, PIC_A4_ICON_LANDSCAPE, PIC_A4_ICON}};

constexpr Row kWithoutBorders[] = {
    {"IDO_E2ES_LETTER", TXT_BORDERLESS_LETTER, kLetterBorderless, PIC_LETTER_ICON_LANDSCAPE, PIC_LETTER_ICON},
    {"IDO_E2ES_LEGAL", TXT_BORDERLESS_LEGAL, 308, PIC_A4_ICON_LANDSCAPE, PIC_A4_ICON},
    {"IDO_E2ES_A4", TXT_BORDERLESS_A4, kA4Borderless, PIC_A4_ICON_LANDSCAPE, PIC_A4_ICON},
    {"IDO_E2ES_A5", TXT_BORDERLESS_A5, 298, PIC_A5_ICON_LANDSCAPE, PIC_A5_ICON},
    {"IDO_E2ES_A6", TXT_BORDERLESS_A6, 299, PIC_A6_ICON_LANDSCAPE, PIC_A6_ICON},
    {"IDO_E2ES_4X6", TXT_BORDERLESS_4_BY_6, kPhotoBorderless, PIC_4_BY_6_ICON_LANDSCAPE, PIC_4_BY_6_ICON},
    {"IDO_E2ES_312X5", TXT_BORDERLESS_3_BY_5, 302, PIC_L_ICON_LANDSCAPE, PIC_L_ICON},
    {"IDO_E2ES_5X7", TXT_BORDERLESS_5_BY_7, 303, PIC_2L_ICON_LANDSCAPE, PIC_2L_ICON},
    {"IDO_E2ES_L", TXT_BORDERLESS_L, 304, PIC_L_ICON_LANDSCAPE, PIC_L_ICON},
    {"IDO_E2ES_2L", TXT_BORDERLESS_2L, 305, PIC_2L_ICON_LANDSCAPE, PIC_2L_ICON},
    {"IDO_E2ES_HAGAKI", TXT_BORDERLESS_HAGAKI, 271, PIC_HAGAKI_ICON_LANDSCAPE, PIC_HAGAKI_ICON},
};

/// They lie as they go into the printer, whichever way the page does.
constexpr Row kEnvelopes[] = {
    {"IDO_ES_634", TXT_ENVELOPE_634, DMPAPER_ENV_PERSONAL, PIC_ENVELOPE_634_ICON, PIC_ENVELOPE_634_ICON},
    {"IDO_ES_NUM9", TXT_ENVELOPE_9, DMPAPER_ENV_9, PIC_ENVELOPE_9_ICON, PIC_ENVELOPE_9_ICON},
    {"IDO_ES_NUM10", TXT_ENVELOPE_10, DMPAPER_ENV_10, PIC_ENVELOPE_10_ICON, PIC_ENVELOPE_10_ICON},
    {"IDO_ES_DL", TXT_ENVELOPE_DL, DMPAPER_ENV_DL, PIC_ENVELOPE_DL_ICON, PIC_ENVELOPE_DL_ICON},
    {"IDO_ES_C5", TXT_ENVELOPE_C5, DMPAPER_ENV_C5, PIC_ENVELOPE_C5_ICON, PIC_ENVELOPE_C5_ICON},
    {"IDO_ES_C6", TXT_ENVELOPE_C6, DMPAPER_ENV_C6, PIC_ENVELOPE_C6_ICON, PIC_ENVELOPE_C6_ICON},
    {"IDO_ES_B5", TXT_ENVELOPE_B5, DMPAPER_ENV_B5, PIC_ENVELOPE_B5_ICON, PIC_ENVELOPE_B5_ICON},
    {"IDO_ES_734", TXT_ENVELOPE_734, DMPAPER_ENV_MONARCH, PIC_ENVELOPE_734_ICON, PIC_ENVELOPE_734_ICON},
    {"IDO_ES_BARONIAL", TXT_ENVELOPE_A2, 264, PIC_ENVELOPE_A2_ICON, PIC_ENVELOPE_A2_ICON},
    {"IDO_ES_CHOKEI3", TXT_CHOKEI_3, 284, PIC_CHOKEI_3_ICON, PIC_CHOKEI_3_ICON},
    {"IDO_ES_CHOKEI4", TXT_CHOKEI_4, 285, PIC_CHOKEI_4_ICON, PIC_CHOKEI_4_ICON},
    {"IDO_ES_CHOKEI40", TXT_CHOKEI_40, 286, PIC_CHOKEI_40_ICON, PIC_CHOKEI_40_ICON},
    {"IDO_ES_KAKUGATA3", TXT_KAKUGATA_3, 287, PIC_KAKUGATA_3_ICON, PIC_KAKUGATA_3_ICON},
    {"IDO_ES_KAKUGATA4", TXT_KAKUGATA_4, 288, PIC_KAKUGATA_4_ICON, PIC_KAKUGATA_4_ICON},
    {"IDO_ES_KAKUGATA5", TXT_KAKUGATA_5, 289, PIC_KAKUGATA_5_ICON, PIC_KAKUGATA_5_ICON},
    {"IDO_ES_KAKUGATA6", TXT_KAKUGATA_6, 290, PIC_KAKUGATA_6_ICON, PIC_KAKUGATA_6_ICON},
    {"IDO_ES_CUSTOMSIZE", TXT_CUSTOM_SIZE, kCustom, PIC_CUSTOM_SIZE_ICON, PIC_CUSTOM_SIZE_ICON},
};

// With option 2 an index card is offered on card stock and not on plain paper, and a row for all
// media is not offered at all. Photo rows need both the option and the medium.
bool isOffered(const Row& row, const PrinterSettings& settings) {
  const LONG media = settings.paper.GetMediaType();
  if (row.media == Row::kPhotos && !isPhotoMedia(media)) return false;
  const DWORD option = preferences().product.getNumber(row.option);
  return option == 1 || (option == 2 && row.media == Row::kCards && media == LCDEVMODE::kCardStock);
}

// The same choice as in fill, for those who need the sizes without a list control.
std::vector<PaperSizeList::Offer> getOffers(std::span<const Row> rows, const PrinterSettings& settings) {
  std::vector<PaperSizeList::Offer> offers;
  for (const Row& row : rows)
    if (isOffered(row, settings)) offers.push_back({row.size, row.text});
  return offers;
}

}  // namespace

// ---- what is in it --------------------------------------------------------------------------------------------

void PaperSizeList::Init(PrinterSettings* settings, CListCtrl* list) {
  // Pointers only: both must live as long as this object is used.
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
  // -1 removes all pictures, so that their numbers start at 0 again along with the rows.
  portrait_.Remove(-1);
  landscape_.Remove(-1);
  // place counts the rows on offer, not those of the table: if Legal is left out, Executive gets
  // row 1 and picture 1. Each row adds one picture to both lists, which keeps the numbers equal.
  for (int place = 0; const Row& row : rows) {
    if (!isOffered(row, *settings_)) continue;
    for (auto [pictures, id] : {std::pair(&portrait_, row.portrait), {&landscape_, row.landscape}}) {
      // May go at the end of the round, since the image list takes a copy of the bitmap.
      CBitmap picture;
      picture.LoadBitmap(id);
      pictures->Add(&picture, kTransparent);
    }
    list_->InsertItem(place, getText(row.text), place);
    // The size itself goes with the row, because after leaving rows out its number no longer leads
    // back to the table.
    list_->SetItemData(place++, static_cast<DWORD_PTR>(row.size));
  }
  // Decided while filling, so a change of orientation shows once the list is filled again.
  list_->SetImageList(settings_->job.GetOrientation() == DMORIENT_PORTRAIT ? &portrait_ : &landscape_,
                      LVSIL_SMALL);
  list_->Invalidate();
}

// ---- choosing -------------------------------------------------------------------------------------------------

void PaperSizeList::SelectCurrent() {
  // Where no row has the current size, the mark stays as it is.
  for (int row = 0; row < list_->GetItemCount(); ++row)
    if (getSize(row) == settings_->paper.GetPaperSize()) return select(row);
}

void PaperSizeList::select(int row) {
  constexpr UINT kChosen = LVIS_SELECTED | LVIS_FOCUSED;
  list_->SetItemState(row, kChosen, kChosen);
  // Set by hand, because the keys count from this mark and selecting a row in code does not move
  // it.
  list_->SetSelectionMark(row);
  list_->EnsureVisible(row, FALSE);
}

void PaperSizeList::OnClick(int row) {
  row < 0 ? SelectCurrent() : choose(row);
}

bool PaperSizeList::takesKey(const MSG& message) {
  // Called before the message is dispatched. True means that it is used up and the list control
  // itself never sees it.
  if (message.hwnd != list_->m_hWnd) return false;
  std::optional<int> row;
  // A letter finds nothing here and comes back as WM_CHAR after translation. Space is used up at
  // this point, so no character follows from it.
  if (message.message == WM_KEYDOWN) row = findByKey(message.wParam);
  if (message.message == WM_CHAR) row = findByLetter(static_cast<char>(message.wParam));
  if (!row) return false;
  // Up in row 0 gives -1: nothing moves, but the key still counts as taken.
  if (*row < 0 || *row >= list_->GetItemCount()) return true;
  select(*row);
  // A key that stays on the current size changes nothing, so Space on a custom size in force does
  // not open its dialog; a click does.
  if (getSize(*row) != settings_->paper.GetPaperSize()) choose(*row);
  return true;
}

// Nothing means that the key is not for the list. A number may lie outside the rows; takesKey
// checks that.
std::optional<int> PaperSizeList::findByKey(WPARAM key) const {
  const int current = list_->GetSelectionMark();
  switch (key) {
    case VK_UP:
    case VK_LEFT:
      return current - 1;
    case VK_DOWN:
    case VK_RIGHT:
      return current + 1;
    case VK_HOME:
    // Page Up goes to the very first row and not one screenful up, just as Page Down goes to the
    // end.
    case VK_PRIOR:
      return 0;
    case VK_END:
    case VK_NEXT:
      return getLastSize();
    case VK_SPACE:
      return std::max(current, 0);  // where the focus is when nothing is marked
  }
  return std::nullopt;
}

int PaperSizeList::findByLetter(char letter) const {
  const char begin[] = {letter, '\0'};
  LVFINDINFOA wanted{};
  wanted.flags = LVFI_PARTIAL | LVFI_WRAP;
  wanted.psz = begin;
  // The search begins after the marked row and wraps round, so pressing a letter again leads on:
  // "l" goes from Letter to Legal.
  int row = list_->FindItem(&wanted, list_->GetSelectionMark());
  // "Custom size" is passed over by searching on from it, round to the top. If that ends there
  // again, no other row fits and the answer is -1.
  if (row > getLastSize()) row = list_->FindItem(&wanted, row);
  return row > getLastSize() ? -1 : row;
}

/// "Custom size" asks for one: only a step down leads there.
int PaperSizeList::getLastSize() const {
  const int last = list_->GetItemCount() - 1;
  // Of nine rows with "Custom size" in row 8 this gives 7. A list of that one row keeps it, and an
  // empty list gives -1.
  return last > 0 && getSize(last) == kCustom ? last - 1 : last;
}

void PaperSizeList::choose(int row) {
  // Lives until the end of the method, so the dialog and the remembering fall within the same
  // change.
  SettingsChange change(*settings_);
  // Read before the new size is set: it is what a cancelled dialog goes back to.
  const LONG before = settings_->paper.GetPaperSize();
  settings_->paper.SetPaperSize(getSize(row));
  settings_->ResolveConflicts();
  // Read from the settings and not from the row, as ResolveConflicts may have put another size in
  // its place.
  if (settings_->paper.GetPaperSize() == kCustom) EditCustomSize(before);
  RememberSize();
}

void PaperSizeList::EditCustomSize(LONG before) {
  if (CustomPaperSizeDlg(*settings_).DoModal() != IDOK) {
    settings_->paper.SetPaperSize(before);
    // The custom size had its conflicts resolved too, so going back takes the same step again.
    settings_->ResolveConflicts();
  }
  // After a cancel the mark still stands on "Custom size" and has to return to the size in force.
  SelectCurrent();
  list_->SetFocus();
}

void PaperSizeList::RememberSize() {
  PaperSettings& paper = settings_->paper;
  // Category 0 is plain paper: an envelope or a banner must not overwrite the size that plain
  // paper comes back with.
  if (!paper.GetPaperCategory()) paper.SetPlainPaperSize(paper.GetPaperSize());
  PaperChooser(*settings_).RememberPaperForCategory();
}

}  // namespace kiv
