/*
 * Answers the common property sheet for two sheets, a document's settings and the printer itself,
 * and can show either. The sheet calls the same function again for each reason: INIT makes an
 * object and leaves it in UserData, SET_RESULT settles the result, and DESTROY frees the object.
 * The header that the sheet was opened with comes along in lParamInit at every call.
 */
#include "ui/driver/sheets/Sheets.h"

#include <winspool.h>

#include <memory>

#include "driver/settings/ConvertDevMode.h"
#include "driver/settings/DriverFiles.h"
#include "framework/base/StringBuilder.h"
#include "framework/libraries/OutsideLibrary.h"
#include "ui/driver/PrinterInfo.h"
#include "ui/driver/sheets/DevicePage.h"
#include "ui/driver/sheets/SummaryPage.h"

namespace kiv {
namespace {

constexpr LONG kDone = 1, kFailed = -1;

template <class State>
State* stateOf(const PROPSHEETUI_INFO& sheet) {
  return reinterpret_cast<State*>(sheet.UserData);
}

bool addPage(const PROPSHEETUI_INFO& sheet, HPROPSHEETPAGE page) {
  // A page that could not be made arrives here as null and counts as not added.
  return page && sheet.pfnComPropSheet(sheet.hComPropSheet, CPSFUNC_ADD_HPROPSHEETPAGE,
                                       reinterpret_cast<LPARAM>(page), 0) > 0;
}

void describe(LPARAM parameter, WORD flags, LPWSTR title) {
  constexpr ULONG_PTR kPrinterIcon = 64063;
  auto& header = *reinterpret_cast<PROPSHEETUI_INFO_HEADER*>(parameter);
  header.Flags = flags;
  header.pTitle = title;
  // The icon comes from the driver's own module, not from the library of texts that has the pages.
  header.hInst = DriverFiles::own().module;
  header.IconID = kPrinterIcon;
}

/// Nobody is asked.
LONG changeSettings(DOCUMENTPROPERTYHEADER& header) {
  header.cbOut = sizeof(DriverDevMode);
  // Without a mode or a place for the output this is only a question for the size, and the printer
  // is not opened for it.
  if (!header.fMode || !header.pdmOut) return sizeof(DriverDevMode);
  const DriverDevMode record = GetPrinterDevMode(PrinterInfo(header.hPrinter), header.pdmIn);
  if (header.fMode & (DM_UPDATE | DM_COPY))
    WriteOutputDevMode(record, header.pdmIn, *header.pdmOut, header.cbOut);
  return kDone;
}

}  // namespace

LONG serveDocumentSheet(PROPSHEETUI_INFO* sheet, LPARAM parameter) {
  // Without a sheet, `parameter` is the header itself; with one, the header is in lParamInit.
  if (!sheet) return changeSettings(*reinterpret_cast<DOCUMENTPROPERTYHEADER*>(parameter));
  auto& header = *reinterpret_cast<DOCUMENTPROPERTYHEADER*>(sheet->lParamInit);
  auto* state = stateOf<SheetState>(*sheet);
  switch (sheet->Reason) {
    case PROPSHEETUI_REASON_INIT: {
      auto made = std::make_unique<SheetState>(header.hPrinter, header.pdmIn);
      // Without permission accept() leaves isAccepted false, so OK then ends like Cancel and
      // nothing is written.
      made->mayChange = !(header.fMode & DM_NOPERMISSION);
      // This makes the sheet call back with SET_RESULT. accept() sets isAccepted before it calls
      // this, since that case reads it.
      made->tellAccepted = [sheet] {
        sheet->pfnComPropSheet(sheet->hComPropSheet, CPSFUNC_SET_RESULT, 0, CPSUI_OK);
      };
      if (!addPage(*sheet, makeSummaryPage(*made))) sheet->Result = CPSUI_CANCEL;
      // From here on UserData owns the object, until DESTROY. The page was given a reference to
      // it, which still holds: release() does not move the object.
      sheet->UserData = reinterpret_cast<ULONG_PTR>(made.release());
      return kDone;
    }
    case PROPSHEETUI_REASON_GET_INFO_HEADER:
      describe(parameter, PSUIHDRF_PROPTITLE, header.pszPrinterName);
      return kDone;
    case PROPSHEETUI_REASON_SET_RESULT:
      if (!state) return kFailed;
      // Done at each SET_RESULT, so Apply hands over the settings while the sheet stays open. The
      // mode must ask for output and there must be a place for it.
      if (state->isAccepted && header.fMode & (DM_UPDATE | DM_COPY) && header.pdmOut)
        WriteOutputDevMode(state->record, header.pdmIn, *header.pdmOut, header.cbOut);
      sheet->Result = state->isAccepted ? CPSUI_OK : CPSUI_CANCEL;
      return kDone;
    case PROPSHEETUI_REASON_DESTROY:
      sheet->UserData = 0;
      delete state;
      return kDone;
    default:
      return kFailed;
  }
}

LONG serveDeviceSheet(PROPSHEETUI_INFO* sheet, LPARAM parameter) {
  if (!sheet) return kFailed;
  auto& header = *reinterpret_cast<DEVICEPROPERTYHEADER*>(sheet->lParamInit);
  switch (sheet->Reason) {
    case PROPSHEETUI_REASON_INIT: {
      auto printer = std::make_unique<PrinterInfo>(header.hPrinter);
      addPage(*sheet, makeDevicePage(*printer));
      // The page has the address of this object, so it must live until DESTROY.
      sheet->UserData = reinterpret_cast<ULONG_PTR>(printer.release());
      // Stands as the result if no SET_RESULT follows.
      sheet->Result = CPSUI_CANCEL;
      return kDone;
    }
    case PROPSHEETUI_REASON_GET_INFO_HEADER:
      describe(parameter, PSUIHDRF_PROPTITLE | PSUIHDRF_NOAPPLYNOW, header.pszPrinterName);
      return kDone;
    case PROPSHEETUI_REASON_SET_RESULT:
      // This sheet keeps no settings, so it passes on the result it is told.
      sheet->Result = reinterpret_cast<const SETRESULT_INFO*>(parameter)->Result;
      return kDone;
    case PROPSHEETUI_REASON_DESTROY:
      delete stateOf<PrinterInfo>(*sheet);
      sheet->UserData = 0;
      return kDone;
    default:
      return kFailed;
  }
}

LONG showSheet(HWND owner, PFNPROPSHEETUI pages, LPARAM header) {
  // Stays loaded until this function returns, which is after the sheet has closed.
  const OutsideLibrary library("compstui.dll");
  auto* show = library.find<LONG(HWND, PFNPROPSHEETUI, LPARAM, LPDWORD)>("CommonPropertySheetUIW");
  DWORD result = 0;
  if (!show || show(owner, pages, header, &result) <= 0) return kFailed;
  // CPSUI_CANCEL is 0 and CPSUI_OK is 1, so a cancelled sheet is not below 0 and differs from
  // kFailed.
  return static_cast<LONG>(result);
}

}  // namespace kiv
