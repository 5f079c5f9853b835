#pragma once
// Mouse and keyboard. Keys go to the window with the focus, without one to the active window; the mouse to the window
// that has captured it, else to the one under the pointer.

#include "../winbase.h"

// ---- focus and activation -----------------------------------------------------------------------------------

// How a window becomes active: wParam of WM_ACTIVATE.
constexpr WORD WA_INACTIVE = 0;
constexpr WORD WA_ACTIVE = 1;
constexpr WORD WA_CLICKACTIVE = 2;
// What WM_MOUSEACTIVATE may answer.
constexpr LRESULT MA_ACTIVATE = 1;
constexpr LRESULT MA_ACTIVATEANDEAT = 2;
constexpr LRESULT MA_NOACTIVATE = 3;
constexpr LRESULT MA_NOACTIVATEANDEAT = 4;

/// Answers who had it. Null takes it away from all.
PLATFORM_API HWND WINAPI SetFocus(HWND window);
PLATFORM_API HWND WINAPI GetFocus();
PLATFORM_API HWND WINAPI SetActiveWindow(HWND window);
PLATFORM_API HWND WINAPI GetActiveWindow();
PLATFORM_API BOOL WINAPI SetForegroundWindow(HWND window);
PLATFORM_API HWND WINAPI GetForegroundWindow();

// ---- mouse --------------------------------------------------------------------------------------------------

// What is pressed: wParam of mouse messages.
constexpr WPARAM MK_LBUTTON = 0x1;
constexpr WPARAM MK_RBUTTON = 0x2;
constexpr WPARAM MK_SHIFT = 0x4;
constexpr WPARAM MK_CONTROL = 0x8;
constexpr WPARAM MK_MBUTTON = 0x10;
constexpr int WHEEL_DELTA = 120;

// Parts of a window: answers of WM_NCHITTEST.
constexpr int HTTRANSPARENT = -1;
constexpr int HTNOWHERE = 0;
constexpr int HTCLIENT = 1;
constexpr int HTCAPTION = 2;
constexpr int HTSYSMENU = 3;
constexpr int HTMENU = 5;
constexpr int HTMINBUTTON = 8;
constexpr int HTMAXBUTTON = 9;
constexpr int HTBORDER = 18;
constexpr int HTCLOSE = 20;
constexpr int HTHELP = 21;

constexpr DWORD TME_HOVER = 0x1;
constexpr DWORD TME_LEAVE = 0x2;
constexpr DWORD TME_CANCEL = 0x80000000;
constexpr DWORD HOVER_DEFAULT = 0xFFFFFFFF;
struct TRACKMOUSEEVENT {
  DWORD cbSize;
  DWORD dwFlags;
  HWND hwndTrack;
  DWORD dwHoverTime;
};
using LPTRACKMOUSEEVENT = TRACKMOUSEEVENT*;

PLATFORM_API HWND WINAPI SetCapture(HWND window);
PLATFORM_API BOOL WINAPI ReleaseCapture();
PLATFORM_API HWND WINAPI GetCapture();
/// One WM_MOUSELEAVE a request, at once when the pointer is outside.
PLATFORM_API BOOL WINAPI TrackMouseEvent(LPTRACKMOUSEEVENT request);
PLATFORM_API BOOL WINAPI GetCursorPos(LPPOINT screenPoint);

// The system's own, for LoadCursorA without a module.
#define IDC_ARROW MAKEINTRESOURCEA(32512)
#define IDC_IBEAM MAKEINTRESOURCEA(32513)
#define IDC_WAIT MAKEINTRESOURCEA(32514)
#define IDC_CROSS MAKEINTRESOURCEA(32515)
#define IDC_SIZENWSE MAKEINTRESOURCEA(32642)
#define IDC_SIZENESW MAKEINTRESOURCEA(32643)
#define IDC_SIZEWE MAKEINTRESOURCEA(32644)
#define IDC_SIZENS MAKEINTRESOURCEA(32645)
#define IDC_SIZEALL MAKEINTRESOURCEA(32646)
#define IDC_HAND MAKEINTRESOURCEA(32649)
#define IDC_HELP MAKEINTRESOURCEA(32651)

/// Null: none. Answers the one before.
PLATFORM_API HCURSOR WINAPI SetCursor(HCURSOR cursor);
PLATFORM_API HCURSOR WINAPI GetCursor();

// ---- keys ---------------------------------------------------------------------------------------------------
// Letters and digits have their capitals' codes.

constexpr int VK_LBUTTON = 0x1;
constexpr int VK_RBUTTON = 0x2;
constexpr int VK_MBUTTON = 0x4;
constexpr int VK_BACK = 0x8;
constexpr int VK_TAB = 0x9;
constexpr int VK_RETURN = 0xD;
constexpr int VK_SHIFT = 0x10;
constexpr int VK_CONTROL = 0x11;
constexpr int VK_MENU = 0x12;  // Alt
constexpr int VK_PAUSE = 0x13;
constexpr int VK_CAPITAL = 0x14;
constexpr int VK_ESCAPE = 0x1B;
constexpr int VK_SPACE = 0x20;
constexpr int VK_PRIOR = 0x21;
constexpr int VK_NEXT = 0x22;
constexpr int VK_END = 0x23;
constexpr int VK_HOME = 0x24;
constexpr int VK_LEFT = 0x25;
constexpr int VK_UP = 0x26;
constexpr int VK_RIGHT = 0x27;
constexpr int VK_DOWN = 0x28;
constexpr int VK_SNAPSHOT = 0x2C;
constexpr int VK_INSERT = 0x2D;
constexpr int VK_DELETE = 0x2E;
constexpr int VK_HELP = 0x2F;
constexpr int VK_APPS = 0x5D;
constexpr int VK_NUMPAD0 = 0x60;
constexpr int VK_NUMPAD9 = 0x69;
constexpr int VK_MULTIPLY = 0x6A;
constexpr int VK_ADD = 0x6B;
constexpr int VK_SUBTRACT = 0x6D;
constexpr int VK_DECIMAL = 0x6E;
constexpr int VK_DIVIDE = 0x6F;
constexpr int VK_F1 = 0x70;
constexpr int VK_F4 = 0x73;
constexpr int VK_F10 = 0x79;
constexpr int VK_F12 = 0x7B;
constexpr int VK_NUMLOCK = 0x90;
constexpr int VK_SCROLL = 0x91;
constexpr int VK_OEM_1 = 0xBA;
constexpr int VK_OEM_PLUS = 0xBB;
constexpr int VK_OEM_COMMA = 0xBC;
constexpr int VK_OEM_MINUS = 0xBD;
constexpr int VK_OEM_PERIOD = 0xBE;
constexpr int VK_OEM_2 = 0xBF;

/// Highest bit: pressed when the message came that is being handled. Lowest: switched on (Caps Lock).
PLATFORM_API SHORT WINAPI GetKeyState(int key);

// ---- help ---------------------------------------------------------------------------------------------------

constexpr int HELPINFO_WINDOW = 1;
constexpr int HELPINFO_MENUITEM = 2;
/// What WM_HELP brings.
struct HELPINFO {
  UINT cbSize;
  int iContextType;
  int iCtrlId;
  HANDLE hItemHandle;
  DWORD_PTR dwContextId;
  POINT MousePos;
};
using LPHELPINFO = HELPINFO*;

constexpr UINT HELP_CONTEXT = 1;
constexpr UINT HELP_QUIT = 2;
constexpr UINT HELP_CONTEXTMENU = 10;
constexpr UINT HELP_WM_HELP = 12;
/// Starts the help program with a topic of a file. The last two commands take a control as the window, and as data a
/// table that ends with a zero: { control, topic, control, topic, 0, 0 }. FALSE when the program does not start, or the
/// table does not have the control.
PLATFORM_API BOOL WINAPI WinHelpA(HWND window, LPCSTR file, UINT command, ULONG_PTR data);
