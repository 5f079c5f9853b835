/*
 * Turns numbers that people read off a printed page into the centre's alignment record, and sends
 * that record to the host. A concrete page describes its boxes with setFields(), which has to run
 * before AlignmentEntry::OnInitDialog(), because limits and ranges are set from fields_ there.
 * fields_ and values_ run in parallel: index i means the same box in both. On Continue, send()
 * reads the boxes into values_, lets the virtual store() copy them into the record, and then calls
 * the host.
 */
#include "ui/status/wizard/pages/AlignmentEntry.h"

#include <algorithm>

#include "ui/status/resources/installation.h"
#include "ui/util/controls/CGUIInkDisplay.h"

namespace kiv {

BEGIN_MESSAGE_MAP(AlignmentEntry, AlignmentStep)
  ON_CONTROL_RANGE(EN_KILLFOCUS, IDC_ALIGN_VALUE_1, IDC_ALIGN_VALUE_2, &AlignmentEntry::OnLeaveField)
END_MESSAGE_MAP()

void AlignmentEntry::setFields(std::vector<Field> fields, const ALIGNINFO& align) {
  fields_ = std::move(fields);
  values_.clear();
  for (const Field& field : fields_) {
    const DWORD value = align.*field.value;
    // The comparison is unsigned, so a stored -1 counts as far too high and becomes the usual
    // value. With highest 15 and usual 8, a stored 16 gives 8, while 15 stays.
    values_.push_back(value > static_cast<DWORD>(field.highest) ? field.usual : static_cast<int>(value));
  }
}

BOOL AlignmentEntry::OnInitDialog() {
  constexpr WPARAM kDigits = 2;
  const BOOL result = AlignmentStep::OnInitDialog();
  setLabel(IDC_INSTALL_TITLE, IDS_ALIGN_TITLE, true);
  setLabel(IDC_ALIGN_TEXT, IDS_ALIGN_TEXT);
  setLabel(IDC_ALIGN_QUESTION, IDS_ALIGN_QUESTION);
  setLabel(IDC_ALIGN_HINT, IDS_ALIGN_HINT);
  setPicture(IDC_ALIGN_PAGE, IDB_ALIGN_PAGE);
  for (const Field& field : fields_) {
    // Two digits still let people type 99 or -9, which is why correct() has to handle both ends of
    // the range.
    SendDlgItemMessage(field.edit, EM_LIMITTEXT, kDigits);
    SendDlgItemMessage(field.arrows, UDM_SETRANGE32, 0, field.highest);
  }
  return result;
}

void AlignmentEntry::DoDataExchange(CDataExchange* exchange) {
  AlignmentStep::DoDataExchange(exchange);
  for (size_t i = 0; i < fields_.size(); ++i) {
    DDX_Text(exchange, fields_[i].edit, values_[i]);
    // MFC wants the check right after the exchange of the same box, since a failure puts the focus
    // on the box exchanged last. It also makes UpdateData() return FALSE, so send() stores
    // nothing.
    DDV_MinMaxInt(exchange, values_[i], 0, fields_[i].highest);
  }
}

void AlignmentEntry::OnLeaveField(UINT control) {
  auto field = std::ranges::find(fields_, static_cast<int>(control), &Field::edit);
  for (; field != fields_.end(); ++field) correct(*field);
}

void AlignmentEntry::correct(const Field& field) {
  CString text;
  GetDlgItemText(field.edit, text);
  // atoi() gives 0 for an empty text, so emptiness is tested by itself and first. With highest 20
  // and usual 10, "" becomes 10, "-3" and "00" become 0, and "21" becomes 20.
  const int number = std::atoi(text);
  if (text.IsEmpty())
    SetDlgItemInt(field.edit, static_cast<UINT>(field.usual));
  else if (number < 0 || text == "00")
    SetDlgItemInt(field.edit, 0);
  else if (number > field.highest)
    SetDlgItemInt(field.edit, static_cast<UINT>(field.highest));
}

bool AlignmentEntry::send() {
  CTSATabDlg& centre = this->centre();  // the host may end it, and the page's window with it
  // The printer is asked first; while it is not ready the boxes are not even read, and the page
  // stays as it is.
  if (!centre.CheckPrinterReady() || !UpdateData()) return false;
  store(centre.align);
  centre.DoCallback(CBSendAlignment, &centre.align);
  return !centre.hasEnded();
}

void AlignmentEntry::store(ALIGNINFO& align) const {
  for (size_t i = 0; i < fields_.size(); ++i) align.*fields_[i].value = static_cast<DWORD>(values_[i]);
}

// ---- a photo cartridge and another one --------------------------------------------------------------------------

CInstallBackendPhotoCartPage2::CInstallBackendPhotoCartPage2(const ALIGNINFO& align)
    : AlignmentEntry(IDD_ALIGN_PHOTO) {
  // Each row gives the box, its arrows, the highest number, the usual number and the member of the
  // record. The second box goes to 15 and not to 30, so its usual number is 8.
  setFields({{IDC_ALIGN_VALUE_1, IDC_ALIGN_ARROWS_1, 30, 15, &ALIGNINFO::iAlign7},
             {IDC_ALIGN_VALUE_2, IDC_ALIGN_ARROWS_2, 15, 8, &ALIGNINFO::iAlign8},
             {IDC_ALIGN_VALUE_3, IDC_ALIGN_ARROWS_3, 30, 15, &ALIGNINFO::iAlign9},
             {IDC_ALIGN_VALUE_4, IDC_ALIGN_ARROWS_4, 30, 15, &ALIGNINFO::iAlign10}},
            align);
}

BOOL CInstallBackendPhotoCartPage2::OnInitDialog() {
  const BOOL result = AlignmentEntry::OnInitDialog();
  if (!isTwoStep()) setPicture(IDC_ALIGN_CARTRIDGE, IDB_ALIGN_PHOTO);
  return result;
}

// ---- a cartridge alone --------------------------------------------------------------------------------------------

CInstallBackendSingleCartPage2::CInstallBackendSingleCartPage2() : AlignmentEntry(IDD_ALIGN_SINGLE) {}

BOOL CInstallBackendSingleCartPage2::OnInitDialog() {
  CGUIInkDisplay cartridges;
  cartridges.SetInkInfo(&centre().ink, nullptr);
  auto idAt = [&](CGUIInkDisplay::CartPosition position) {
    return cartridges.GetCartID(CGUIInkDisplay::kLogical, position);
  };
  const bool hasPlaceForTwo = centre().ink.InkStyle == INKINFO::kTwoCartridges;
  const int first = idAt(CGUIInkDisplay::kCartridge1);
  // The second cartridge decides only where there is place for two and the first is missing;
  // otherwise the first one does.
  isBlack_ = cartridges.IsItBlack(
      hasPlaceForTwo && cartridges.IsItMissing(first) ? idAt(CGUIInkDisplay::kCartridge2) : first);
  // This depends on the cartridges found when the page opens, and must precede the base call,
  // which reads fields_. The range is 0 to 20 around 10 with place for two, else 0 to 14 around 7.
  setFields({{IDC_ALIGN_VALUE_1, IDC_ALIGN_ARROWS_1, hasPlaceForTwo ? 20 : 14, hasPlaceForTwo ? 10 : 7,
              isBlack_ ? &ALIGNINFO::iAlign3 : &ALIGNINFO::iAlign4}},
            centre().align);
  const BOOL result = AlignmentEntry::OnInitDialog();
  if (!isTwoStep()) setPicture(IDC_ALIGN_CARTRIDGE, isBlack_ ? IDB_ALIGN_BLACK : IDB_ALIGN_COLOUR);
  return result;
}

void CInstallBackendSingleCartPage2::store(ALIGNINFO& align) const {
  AlignmentEntry::store(align);
  // The one number goes into two members: iAlign3 and iAlign5 for black, iAlign4 and iAlign6
  // otherwise. The base send() calls this before the host gets the record, so both arrive
  // together.
  align.*(isBlack_ ? &ALIGNINFO::iAlign5 : &ALIGNINFO::iAlign6) = static_cast<DWORD>(values_[0]);
}

bool CInstallBackendSingleCartPage2::send() {
  CTSATabDlg& centre = this->centre();
  if (!AlignmentEntry::send()) return false;
  // The session is closed only after the alignment has gone out and the centre still lives. This
  // call may end the centre too, hence the second question below.
  centre.DoCallback(CBCloseSession);
  return !centre.hasEnded();
}

}  // namespace kiv
