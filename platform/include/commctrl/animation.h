#pragma once
// Shows a clip: pictures one after the other. Reports by WM_COMMAND.

#include "common.h"

#define ANIMATE_CLASSA "SysAnimate32"

constexpr DWORD ACS_CENTER = 1;
constexpr DWORD ACS_TRANSPARENT = 2;
constexpr DWORD ACS_AUTOPLAY = 4;

/// wParam the module, null for the program; lParam the clip's name or number, null to close it.
constexpr UINT ACM_OPENA = 0x464;
/// wParam how often, -1 for ever; lParam the first picture below, the last above it, -1 for the clip's last.
constexpr UINT ACM_PLAY = 0x465;
constexpr UINT ACM_STOP = 0x466;
constexpr WORD ACN_START = 1;
constexpr WORD ACN_STOP = 2;
