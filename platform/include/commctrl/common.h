#pragma once
#include "../winuser.h"

// Reported by several controls, with a plain NMHDR unless their part says otherwise.
constexpr UINT NM_CLICK = static_cast<UINT>(-2);
constexpr UINT NM_DBLCLK = static_cast<UINT>(-3);
constexpr UINT NM_RETURN = static_cast<UINT>(-4);
constexpr UINT NM_RCLICK = static_cast<UINT>(-5);
constexpr UINT NM_SETFOCUS = static_cast<UINT>(-7);
constexpr UINT NM_KILLFOCUS = static_cast<UINT>(-8);

/// In place of a text: the control asks for it each time.
#define LPSTR_TEXTCALLBACKA (reinterpret_cast<LPSTR>(static_cast<LONG_PTR>(-1)))

struct INITCOMMONCONTROLSEX {
  DWORD dwSize;
  DWORD dwICC;
};
/// Nothing needs it; it is there for programs that call it first.
PLATFORM_API void WINAPI InitCommonControls();
PLATFORM_API BOOL WINAPI InitCommonControlsEx(const INITCOMMONCONTROLSEX* which);
