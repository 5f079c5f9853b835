#pragma once
// Dialogs: windows made from a template, whose keyboard the layer looks after, and message boxes.
//
// A template lies in a module's resources, or in memory, one record behind the other:
//
//   DLGTEMPLATE  menu  class  title  [size  face]                 with DS_SETFONT
//   DLGITEMTEMPLATE  class  title  length  data                   cdit times, each from a multiple of four
//
// menu, class and title are texts of 16-bit characters with a zero at the end, or 0xFFFF and a number. A control's
// class by number is one of DLGCLASS_; a dialog's missing class is "#32770". Sizes are in dialog units (MapDialogRect).

#include "../windef.h"

struct MSG;

#pragma pack(push, 2)
struct DLGTEMPLATE {
  DWORD style;
  DWORD dwExtendedStyle;
  WORD cdit;  // controls that follow
  SHORT x;
  SHORT y;
  SHORT cx;
  SHORT cy;
};
struct DLGITEMTEMPLATE {
  DWORD style;
  DWORD dwExtendedStyle;
  SHORT x;
  SHORT y;
  SHORT cx;
  SHORT cy;
  WORD id;
};
#pragma pack(pop)
static_assert(sizeof(DLGTEMPLATE) == 18 && sizeof(DLGITEMTEMPLATE) == 18);
using LPCDLGTEMPLATEA = const DLGTEMPLATE*;
using LPCDLGTEMPLATE = LPCDLGTEMPLATEA;

constexpr WORD DLGCLASS_BUTTON = 0x80;
constexpr WORD DLGCLASS_EDIT = 0x81;
constexpr WORD DLGCLASS_STATIC = 0x82;
constexpr WORD DLGCLASS_LISTBOX = 0x83;
constexpr WORD DLGCLASS_SCROLLBAR = 0x84;
constexpr WORD DLGCLASS_COMBOBOX = 0x85;

constexpr DWORD DS_ABSALIGN = 0x1;  // x and y count from the screen's corner, not the owner's
constexpr DWORD DS_SYSMODAL = 0x2;  // above all others
constexpr DWORD DS_3DLOOK = 0x4;
constexpr DWORD DS_FIXEDSYS = 0x8;
constexpr DWORD DS_NOFAILCREATE = 0x10;  // a control that cannot be made is left out
constexpr DWORD DS_SETFONT = 0x40;
constexpr DWORD DS_SHELLFONT = DS_SETFONT | DS_FIXEDSYS;
constexpr DWORD DS_MODALFRAME = 0x80;
constexpr DWORD DS_SETFOREGROUND = 0x200;
constexpr DWORD DS_CONTROL = 0x400;
constexpr DWORD DS_CENTER = 0x800;
constexpr DWORD DS_CONTEXTHELP = 0x2000;

/// TRUE: the message is dealt with, and its result stands in DWLP_MSGRESULT. Some messages answer by the result itself:
/// WM_INITDIALOG, WM_CTLCOLORDLG and its sisters, WM_COMPAREITEM, WM_VKEYTOITEM, WM_CHARTOITEM, WM_QUERYDRAGICON.
using DLGPROC = INT_PTR(CALLBACK*)(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

constexpr int DWLP_MSGRESULT = 0;
constexpr int DWLP_DLGPROC = 8;
constexpr int DWLP_USER = 16;
/// What a class of dialogs needs at least as cbWndExtra.
constexpr int DLGWINDOWEXTRA = 48;

constexpr UINT DM_GETDEFID = 0x400;  // the default button: MAKELONG(id, DC_HASDEFID), or 0
constexpr UINT DM_SETDEFID = 0x401;
constexpr WORD DC_HASDEFID = 0x534B;

// What a control answers to WM_GETDLGCODE: the keys that it wants itself, and what it is.
constexpr LRESULT DLGC_WANTARROWS = 0x1;
constexpr LRESULT DLGC_WANTTAB = 0x2;
constexpr LRESULT DLGC_WANTALLKEYS = 0x4;
constexpr LRESULT DLGC_WANTMESSAGE = 0x4;
constexpr LRESULT DLGC_HASSETSEL = 0x8;  // its text is selected when the keyboard brings the focus
constexpr LRESULT DLGC_DEFPUSHBUTTON = 0x10;
constexpr LRESULT DLGC_UNDEFPUSHBUTTON = 0x20;
constexpr LRESULT DLGC_RADIOBUTTON = 0x40;
constexpr LRESULT DLGC_WANTCHARS = 0x80;
constexpr LRESULT DLGC_STATIC = 0x100;
constexpr LRESULT DLGC_BUTTON = 0x2000;

constexpr int IDOK = 1;
constexpr int IDCANCEL = 2;
constexpr int IDYES = 6;
constexpr int IDNO = 7;
constexpr int IDHELP = 9;

/// Makes the dialog and its controls, then sends WM_INITDIALOG with the parameter: TRUE lets the first control that Tab
/// reaches have the focus. It is shown when its template says WS_VISIBLE. Null when the template is missing or a
/// control cannot be made.
PLATFORM_API HWND WINAPI CreateDialogIndirectParamA(HINSTANCE instance, LPCDLGTEMPLATEA dialog, HWND owner,
                                                    DLGPROC procedure, LPARAM parameter);
/// The same, and waits until EndDialog; the owner is disabled meanwhile. -1 when it cannot be made.
PLATFORM_API INT_PTR WINAPI DialogBoxIndirectParamA(HINSTANCE instance, LPCDLGTEMPLATEA dialog, HWND owner,
                                                    DLGPROC procedure, LPARAM parameter);
/// Enables the owner and hides the dialog, which goes when its procedure has returned. One that was made without
/// DialogBox stays, hidden, until it is destroyed.
PLATFORM_API BOOL WINAPI EndDialog(HWND dialog, INT_PTR result);
/// The window procedure of all dialogs: asks the DLGPROC first, and does what that leaves undone.
PLATFORM_API LRESULT WINAPI DefDlgProcA(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);
/// For loops that serve a dialog: TRUE when the message was for it, or for a control in it, and is dealt with: do not
/// dispatch it again. Tab, arrows, Enter, Escape and Alt with a letter belong to the outermost dialog.
PLATFORM_API BOOL WINAPI IsDialogMessageA(HWND dialog, MSG* message);

/// Dialog units to pixels: 6 x 13 pixels are 4 x 8 units, each number rounded by itself.
PLATFORM_API BOOL WINAPI MapDialogRect(HWND dialog, RECT* area);
/// The control that Tab, or Shift+Tab, reaches next; the same one when there is no other. Null begins at the start.
PLATFORM_API HWND WINAPI GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous);
/// The control that an arrow key reaches: groups begin with WS_GROUP.
PLATFORM_API HWND WINAPI GetNextDlgGroupItem(HWND dialog, HWND control, BOOL previous);

PLATFORM_API BOOL WINAPI SetDlgItemTextA(HWND dialog, int id, LPCSTR text);
PLATFORM_API UINT WINAPI GetDlgItemTextA(HWND dialog, int id, LPSTR text, int size);
PLATFORM_API BOOL WINAPI SetDlgItemInt(HWND dialog, int id, UINT value, BOOL isSigned);
PLATFORM_API BOOL WINAPI CheckDlgButton(HWND dialog, int id, UINT check);
/// Checks one of the radio buttons first to last, and no other.
PLATFORM_API BOOL WINAPI CheckRadioButton(HWND dialog, int first, int last, int checked);
PLATFORM_API LRESULT WINAPI SendDlgItemMessageA(HWND dialog, int id, UINT message, WPARAM wParam,
                                                LPARAM lParam);

constexpr UINT MB_OK = 0x0;
constexpr UINT MB_OKCANCEL = 0x1;
constexpr UINT MB_YESNO = 0x4;
constexpr UINT MB_ICONERROR = 0x10;
constexpr UINT MB_ICONHAND = MB_ICONERROR;
constexpr UINT MB_ICONSTOP = MB_ICONERROR;
constexpr UINT MB_ICONQUESTION = 0x20;
constexpr UINT MB_ICONWARNING = 0x30;
constexpr UINT MB_ICONEXCLAMATION = MB_ICONWARNING;
constexpr UINT MB_ICONINFORMATION = 0x40;
constexpr UINT MB_ICONASTERISK = MB_ICONINFORMATION;
constexpr UINT MB_ICONMASK = 0xF0;
constexpr UINT MB_DEFBUTTON1 = 0x0;
constexpr UINT MB_DEFBUTTON2 = 0x100;
constexpr UINT MB_APPLMODAL = 0x0;
constexpr UINT MB_SYSTEMMODAL = 0x1000;
constexpr UINT MB_TASKMODAL = 0x2000;
constexpr UINT MB_SETFOREGROUND = 0x10000;
constexpr UINT MB_TOPMOST = 0x40000;
constexpr UINT MB_RIGHT = 0x80000;
constexpr UINT MB_RTLREADING = 0x100000;

/// Works in every process, also in one without windows. Answers the pressed button's id; where nobody can answer, the
/// default one at once. A null caption is "Error".
PLATFORM_API int WINAPI MessageBoxA(HWND owner, LPCSTR text, LPCSTR caption, UINT type);
