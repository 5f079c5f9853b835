#pragma once
// Property sheets: a dialog whose pages, dialogs themselves, lie behind tabs above one row of buttons.
//
//   +-7 px-----------------------------+
//   | [Page 1][Page 2]                 |    tab control 12320: as large as the largest page, and 8 x 29 px more
//   | +------------------------------+ |
//   | | page                         | |    its window is made when it is first shown
//   | +------------------------------+ |
//   |        [OK] [Cancel] [Apply] [Help]   75 x 23 px, 6 apart: ids 1, 2, 12321, 9
//   +----------------------------------+
//
// All of it stands in its place before the sheet gets WM_INITDIALOG, whose default handling only adds the tabs and
// shows the first page. So whoever subclasses the sheet may move everything first, and call the default handling last.

#include "winuser.h"

struct HPROPSHEETPAGE__;
using HPROPSHEETPAGE = HPROPSHEETPAGE__*;

struct PROPSHEETPAGEA;
/// Called with PSPCB_CREATE just before the page's window is made; 0 keeps it out.
using LPFNPSPCALLBACKA = UINT(CALLBACK*)(HWND window, UINT message, PROPSHEETPAGEA* page);
constexpr UINT PSPCB_CREATE = 2;

constexpr DWORD PSP_DEFAULT = 0x0;
constexpr DWORD PSP_DLGINDIRECT = 0x1;  // pResource instead of pszTemplate
constexpr DWORD PSP_USETITLE = 0x8;  // pszTitle, a text or a string's number, instead of the template's title
constexpr DWORD PSP_RTLREADING = 0x10;
constexpr DWORD PSP_HASHELP = 0x20;
constexpr DWORD PSP_USECALLBACK = 0x80;

/// The page's WM_INITDIALOG has the address of the sheet's own copy as lParam.
struct PROPSHEETPAGEA {
  DWORD dwSize;
  DWORD dwFlags;
  HINSTANCE hInstance;
  union {
    LPCSTR pszTemplate;
    LPCDLGTEMPLATE pResource;
  };
  union {
    HICON hIcon;
    LPCSTR pszIcon;
  };
  LPCSTR pszTitle;
  DLGPROC pfnDlgProc;
  LPARAM lParam;
  LPFNPSPCALLBACKA pfnCallback;
  UINT* pcRefParent;  // not counted
};
using PROPSHEETPAGE = PROPSHEETPAGEA;
using LPPROPSHEETPAGEA = PROPSHEETPAGEA*;
using LPCPROPSHEETPAGEA = const PROPSHEETPAGEA*;

/// Called with PSCB_PRECREATE, when lParam is the sheet's DLGTEMPLATE, whose styles may be changed: an embedded sheet
/// is WS_CHILD.
using PFNPROPSHEETCALLBACK = int(CALLBACK*)(HWND sheet, UINT message, LPARAM lParam);
constexpr UINT PSCB_PRECREATE = 2;

constexpr DWORD PSH_DEFAULT = 0x0;
constexpr DWORD PSH_PROPTITLE = 0x1;      // "Properties" stands behind the caption
constexpr DWORD PSH_PROPSHEETPAGE = 0x8;  // ppsp instead of phpage
constexpr DWORD PSH_NOAPPLYNOW = 0x80;
constexpr DWORD PSH_USECALLBACK = 0x100;
constexpr DWORD PSH_HASHELP = 0x200;
constexpr DWORD PSH_MODELESS = 0x400;
constexpr DWORD PSH_RTLREADING = 0x800;

struct PROPSHEETHEADERA {
  DWORD dwSize;
  DWORD dwFlags;
  HWND hwndParent;
  HINSTANCE hInstance;
  union {
    HICON hIcon;
    LPCSTR pszIcon;
  };
  LPCSTR pszCaption;
  UINT nPages;  // 0 is allowed
  union {
    UINT nStartPage;
    LPCSTR pStartPage;
  };
  union {
    LPCPROPSHEETPAGEA ppsp;
    HPROPSHEETPAGE* phpage;
  };
  PFNPROPSHEETCALLBACK pfnCallback;
};
using PROPSHEETHEADER = PROPSHEETHEADERA;
using LPPROPSHEETHEADERA = PROPSHEETHEADERA*;
using LPCPROPSHEETHEADERA = const PROPSHEETHEADERA*;

constexpr int ID_PSTABCONTROL = 12320;
constexpr int ID_APPLYNOW = 12321;

// To the sheet.
constexpr UINT PSM_SETCURSEL = WM_USER + 101;  // wParam: index; lParam: HPROPSHEETPAGE, if not null
constexpr UINT PSM_CHANGED = WM_USER + 104;    // wParam: the page's window; Apply becomes enabled
constexpr UINT PSM_UNCHANGED = WM_USER + 109;  // and disabled again, when no other page has changed
constexpr UINT PSM_SETTITLEA = WM_USER + 111;  // wParam: PSH_PROPTITLE or 0; lParam: text or string's number
constexpr UINT PSM_PRESSBUTTON = WM_USER + 113;  // wParam: PSBTN_
constexpr UINT PSM_GETTABCONTROL = WM_USER + 116;
constexpr UINT PSM_ISDIALOGMESSAGE = WM_USER + 117;     // lParam: MSG
constexpr UINT PSM_GETCURRENTPAGEHWND = WM_USER + 118;  // null when a modeless sheet is to be destroyed
constexpr UINT PSM_INDEXTOHWND = WM_USER + 130;         // null until the page's WM_INITDIALOG has returned
constexpr UINT PSM_SETTITLE = PSM_SETTITLEA;

constexpr WPARAM PSBTN_OK = 3;
constexpr WPARAM PSBTN_APPLYNOW = 4;
constexpr WPARAM PSBTN_CANCEL = 5;
constexpr WPARAM PSBTN_HELP = 6;

// To a page, by WM_NOTIFY; its answer stands in DWLP_MSGRESULT.
constexpr UINT PSN_FIRST = 0U - 200U;
constexpr UINT PSN_SETACTIVE = PSN_FIRST - 0;   // 0 accepts; -1 takes the next page instead
constexpr UINT PSN_KILLACTIVE = PSN_FIRST - 1;  // TRUE keeps the page
constexpr UINT PSN_APPLY = PSN_FIRST - 2;       // PSNRET_; PSHNOTIFY::lParam is TRUE for OK
constexpr UINT PSN_RESET = PSN_FIRST - 3;       // Cancel
constexpr UINT PSN_HELP = PSN_FIRST - 5;

constexpr LRESULT PSNRET_NOERROR = 0;
constexpr LRESULT PSNRET_INVALID = 1;  // the page comes to the front
constexpr LRESULT PSNRET_INVALID_NOCHANGEPAGE = 2;

struct PSHNOTIFY {
  NMHDR hdr;
  LPARAM lParam;
};
using LPPSHNOTIFY = PSHNOTIFY*;

/// Null when the record is not understood. The sheet that takes a page destroys it.
PLATFORM_API HPROPSHEETPAGE WINAPI CreatePropertySheetPageA(LPCPROPSHEETPAGEA page);
PLATFORM_API BOOL WINAPI DestroyPropertySheetPage(HPROPSHEETPAGE page);
/// Positive after OK, 0 after Cancel, -1 when it cannot be made. With PSH_MODELESS the sheet's window.
PLATFORM_API INT_PTR WINAPI PropertySheetA(LPCPROPSHEETHEADERA header);
