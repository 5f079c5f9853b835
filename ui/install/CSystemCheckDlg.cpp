/*
 * Asks the caller for one record per check, grades its value against three limits, and shows a
 * picture, a help link and a line of text for each. The table kChecks drives the loop: a check's
 * place in it is also its offset from the first question number and from the first picture, link
 * and line control. The worst grade picks the summary and decides whether the user may continue.
 */
#include "ui/install/CSystemCheckDlg.h"

#include <algorithm>
#include <cstring>

namespace kiv {
namespace {

using Record = dialog::SystemCheckRecord;

/// How a value compares with what is needed, from good to bad; the pictures stand in this order.
enum Status { kFine, kNotRecommended, kBelowMinimum, kUnfit };

// The limits are tested from the lowest up, and a value equal to a limit meets it. With required
// 100, minimum 200 and recommended 300, a value of 99 is unfit, 100 is below the minimum, 200 is
// not recommended and 300 is fine.
Status statusOf(const Record& record) {
  if (record.value < record.required) return kUnfit;
  if (record.value < record.minimum) return kBelowMinimum;
  return record.value < record.recommended ? kNotRecommended : kFine;
}

template <class... Value>
CString format(UINT text, Value... values) {
  CString result;
  result.Format(getText(text), values...);
  return result;
}

/// The value, and the recommended one behind it where it is less.
CString describe(const Record& record, UINT fine, UINT notFine) {
  return statusOf(record) == kFine ? format(fine, record.value)
                                   : format(notFine, record.value, record.recommended);
}

CString describeWindows(const Record& record) {
  // The text may fill its array without a null, hence the bounded length.
  const CString name(record.text, static_cast<int>(strnlen(record.text, sizeof record.text)));
  return format(statusOf(record) == kUnfit ? IDS_WINDOWS_UNFIT : IDS_WINDOWS_FINE,
                (name.IsEmpty() ? getText(IDS_UNKNOWN) : name).GetString());
}

CString describeMemory(const Record& record) {
  constexpr int kGigabyte = 1024;
  if (statusOf(record) != kFine)
    return format(IDS_LITTLE_MEMORY, double(record.value), double(record.recommended));
  if (record.value < kGigabyte) return format(IDS_MEGABYTES, record.value);
  return format(IDS_GIGABYTES, double(record.value / kGigabyte));
}

CString describeProcessor(const Record& record) {
  return describe(record, IDS_MEGAHERTZ, IDS_FEW_MEGAHERTZ);
}

CString describeDisk(const Record& record) {
  return describe(record, IDS_MEGABYTES, IDS_FEW_MEGABYTES);
}

constexpr struct {
  CString (*describe)(const Record& record);
  DWORD topic;
} kChecks[] = {{describeWindows, 224}, {describeMemory, 225}, {describeProcessor, 225}, {describeDisk, 225}};

}  // namespace

void CSystemCheckDlg::prepare() {
  CInstallDialog::prepare();
  setTitle(IDS_SYSTEM_TITLE);
  setLabel(IDC_SYSTEM_TEXT, IDS_SYSTEM_TEXT);
  setLabel(IDC_SYSTEM_HEADING, IDS_SYSTEM_HEADING, true);
  Status worst = kFine;
  for (int check = 0; check < std::ssize(kChecks); ++check) {
    // A record that the callback leaves untouched stays zero and grades as fine, since 0 is not
    // less than 0; the line for Windows then says that it is unknown.
    Record found{}, *record = &found;
    ask(dialog::kCheckSystem + check, &record);
    const Status status = statusOf(found);
    worst = std::max(worst, status);
    setPicture(IDC_CHECK_PICTURES + check, IDB_CHECKED + status);
    addHelpLink(IDC_CHECK_LINKS + check, IDS_CHECK_LINKS + static_cast<UINT>(check), kChecks[check].topic);
    setLabel(IDC_CHECK_LINES + check, kChecks[check].describe(found));
  }
  setLabel(IDC_CHECK_SUMMARY, worst == kUnfit          ? IDS_SYSTEM_UNFIT
                              : worst == kBelowMinimum ? IDS_SYSTEM_SLOW
                                                       : IDS_SYSTEM_FINE);
  // Only an unfit value blocks the way; a slow computer gets a different summary but may go on.
  enable(IDC_CONTINUE, worst != kUnfit);
}

}  // namespace kiv
