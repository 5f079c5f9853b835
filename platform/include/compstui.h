#pragma once
// The sheet around the pages of a printer's driver. Who has pages to show gives a function; it may bring others along,
// so that a program's own pages stand beside the driver's:
//
//   CommonPropertySheetUIW(window, pages, parameter, &result)
//     pages(info, parameter)           INIT: adds pages and functions, through info->pfnComPropSheet
//     pages(info, header)              GET_INFO_HEADER: title and buttons; only the first function is asked
//     pages(info, SETRESULT_INFO*)     SET_RESULT: a page has said what became of it
//     pages(info, 0)                   DESTROY: the last call, those that came last first

#include "prsht.h"

using PFNCOMPROPSHEET = LONG_PTR(CALLBACK*)(HANDLE sheet, UINT function, LPARAM first, LPARAM second);

struct PROPSHEETUI_INFO {
  WORD cbSize;
  WORD Version;
  WORD Flags;
  WORD Reason;
  HANDLE hComPropSheet;  // for pfnComPropSheet: this function's place in the sheet
  PFNCOMPROPSHEET pfnComPropSheet;
  LPARAM lParamInit;
  ULONG_PTR UserData;  // the function's own
  ULONG_PTR Result;    // the sheet's, when the first function sets it
};
constexpr WORD PROPSHEETUI_INFO_VERSION = 0x100;
/// Below 0 it fails.
using PFNPROPSHEETUI = LONG(CALLBACK*)(PROPSHEETUI_INFO* info, LPARAM parameter);

constexpr WORD PROPSHEETUI_REASON_INIT = 0;
constexpr WORD PROPSHEETUI_REASON_GET_INFO_HEADER = 1;
constexpr WORD PROPSHEETUI_REASON_DESTROY = 2;
constexpr WORD PROPSHEETUI_REASON_SET_RESULT = 3;

struct PROPSHEETUI_INFO_HEADER {
  WORD cbSize;
  WORD Flags;  // PSUIHDRF_
  LPWSTR pTitle;
  HWND hWndParent;
  HINSTANCE hInst;
  ULONG_PTR IconID;  // the layer's sheets show none
};
constexpr WORD PSUIHDRF_NOAPPLYNOW = 2;
constexpr WORD PSUIHDRF_PROPTITLE = 4;  // "Properties" stands behind the title

/// Goes to the function whose page it is, and on to the one that brought that along as long as the answer is above 0.
struct SETRESULT_INFO {
  WORD cbSize;
  WORD wReserved;
  HANDLE hSetResult;
  ULONG_PTR Result;
};

// What pfnComPropSheet does. It answers 0 or less when it cannot.

constexpr UINT CPSFUNC_ADD_HPROPSHEETPAGE = 0;  // first: the page, which belongs to the sheet from then on
constexpr UINT CPSFUNC_ADD_PFNPROPSHEETUI = 3;  // first: a function; second: its lParamInit
constexpr UINT CPSFUNC_SET_RESULT = 7;  // first: a page, or null for the function itself; second: the result

constexpr LONG CPSUI_CANCEL = 0;
constexpr LONG CPSUI_OK = 1;
constexpr LONG ERR_CPSUI_INVALID_PDATA = -2;
constexpr LONG ERR_CPSUI_NO_PROPSHEETPAGE = -10;

/// Answers 1 after the sheet was closed, one way or the other: `result` says what the first function made of it. Below
/// 0 it was never there.
PLATFORM_API LONG WINAPI CommonPropertySheetUIW(HWND owner, PFNPROPSHEETUI pages, LPARAM parameter,
                                                LPDWORD result);
