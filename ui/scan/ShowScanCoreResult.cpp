/*
 * Finds the name of a code by a search through the table for its kind of call. The names are the
 * enumerators themselves, turned into text, so a new row needs no change here.
 */
#include "ui/scan/ShowScanCoreResult.h"

#include <afxwin.h>

#include <algorithm>
#include <span>

namespace kiv {
namespace {

struct Name {
  int code;
  const char* text;
};

#define RESULT_NAME(name, code) {code, #name},
constexpr Name kScanNames[] = {SCAN_RESULTS(RESULT_NAME)};
constexpr Name kSendNames[] = {SEND_RESULTS(RESULT_NAME)};
#undef RESULT_NAME

}  // namespace

const char* nameOfResult(int code, ResultsOf table) {
  if (table == ResultsOf::kSending) {
    // Has to precede the search, which would find the name without the space at its end.
    if (code == SCANCORE_IMAGESIZE_BIG4GB) return "SCANCORE_IMAGESIZE_BIG4GB ";
    // These fill gaps in the table; a code beyond it, such as -24, gets an empty text.
    if ((code <= -2 && code >= -4) || (code <= -17 && code >= -19)) return "Unknown Error";
  }
  std::span<const Name> names = kScanNames;
  if (table == ResultsOf::kSending) names = kSendNames;
  auto name = std::ranges::find(names, code, &Name::code);
  return name == names.end() ? "" : name->text;
}

void ShowScanCoreResult(int code, ResultsOf table) {
  AfxMessageBox(nameOfResult(code, table));
}

}  // namespace kiv
