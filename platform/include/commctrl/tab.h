/*
 * Lets a program fill a row of tabs and learn which one is chosen. TCM_INSERTITEMA takes a
 * TCITEMA; a person's choice brings TCN_SELCHANGING, which may refuse it, then TCN_SELCHANGE. The
 * control holds no pages: the program swaps its own, placed by TCM_ADJUSTRECT.
 */
#pragma once
#include "common.h"
#include "imagelist.h"

#define WC_TABCONTROLA "SysTabControl32"

constexpr DWORD TCS_TABS = 0;
constexpr DWORD TCS_SINGLELINE = 0;
constexpr DWORD TCS_MULTILINE = 0x200;
constexpr DWORD TCS_RAGGEDRIGHT = 0x800;
constexpr DWORD TCS_FOCUSNEVER = 0x8000;

constexpr UINT TCIF_TEXT = 1;
constexpr UINT TCIF_IMAGE = 2;
// 8 here, while lists and trees have 4 for lParam.
constexpr UINT TCIF_PARAM = 8;
struct TCITEMA {
  UINT mask;
  DWORD dwState;
  DWORD dwStateMask;
  LPSTR pszText;
  int cchTextMax;
  int iImage;
  LPARAM lParam;
};
using LPTCITEMA = TCITEMA*;

constexpr UINT TCM_GETITEMCOUNT = 0x1304;
constexpr UINT TCM_GETITEMA = 0x1305;
constexpr UINT TCM_SETITEMA = 0x1306;
constexpr UINT TCM_INSERTITEMA = 0x1307;
constexpr UINT TCM_DELETEITEM = 0x1308;
constexpr UINT TCM_DELETEALLITEMS = 0x1309;
constexpr UINT TCM_GETITEMRECT = 0x130A;
constexpr UINT TCM_GETCURSEL = 0x130B;
/// Reports nothing.
constexpr UINT TCM_SETCURSEL = 0x130C;
constexpr UINT TCM_HITTEST = 0x130D;
/// wParam TRUE: from a display area to the control around it; FALSE: the other way.
constexpr UINT TCM_ADJUSTRECT = 0x1328;
constexpr UINT TCM_GETROWCOUNT = 0x132C;
constexpr UINT TCM_GETCURFOCUS = 0x132F;
constexpr UINT TCM_SETCURFOCUS = 0x1330;

constexpr UINT TCHT_NOWHERE = 1;
// Two bits, 2 | 4: test with &, since flags may hold just one of them.
constexpr UINT TCHT_ONITEM = 6;
struct TCHITTESTINFO {
  POINT pt;
  UINT flags;
};
using LPTCHITTESTINFO = TCHITTESTINFO*;

constexpr UINT TCN_KEYDOWN = static_cast<UINT>(-550);
// Carries no tab number; TCM_GETCURSEL tells the new one by now.
constexpr UINT TCN_SELCHANGE = static_cast<UINT>(-551);
/// Any answer but 0 keeps the old tab.
constexpr UINT TCN_SELCHANGING = static_cast<UINT>(-552);
