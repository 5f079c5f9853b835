/*
 * Holds the numbers and records by which a program and a list window talk. The program sends LVM_
 * messages, many with an LVITEMA or LVCOLUMNA whose mask says which fields count; the list reports
 * back with an LVN_ code and a record that begins with NMHDR. Rows are addressed by number, so a
 * number kept across an insertion, deletion or sort may mean another row, while lParam stays with
 * its row.
 */
#pragma once
// A list with columns, small icons or check boxes. Rows and columns count from 0; the focused row is not always the
// selected one.

#include "common.h"
#include "imagelist.h"

#define WC_LISTVIEWA "SysListView32"

constexpr DWORD LVS_ICON = 0;
constexpr DWORD LVS_REPORT = 1;
constexpr DWORD LVS_SMALLICON = 2;
constexpr DWORD LVS_LIST = 3;
// The four views are numbers in two bits, not flags: LVS_LIST is 3, so testing it for LVS_REPORT
// by & alone would succeed. Mask first, then compare: (style & 3) == 1.
constexpr DWORD LVS_TYPEMASK = 3;
constexpr DWORD LVS_SINGLESEL = 4;
constexpr DWORD LVS_SHOWSELALWAYS = 8;
constexpr DWORD LVS_SORTASCENDING = 0x10;
constexpr DWORD LVS_SORTDESCENDING = 0x20;
constexpr DWORD LVS_SHAREIMAGELISTS = 0x40;
constexpr DWORD LVS_AUTOARRANGE = 0x100;
constexpr DWORD LVS_ALIGNLEFT = 0x800;
constexpr DWORD LVS_NOCOLUMNHEADER = 0x4000;
// Goes by LVM_SETEXTENDEDLISTVIEWSTYLE, not with the window's own style, where the same 4 means
// LVS_SINGLESEL.
constexpr DWORD LVS_EX_CHECKBOXES = 4;
constexpr DWORD LVS_EX_FULLROWSELECT = 0x20;

// What a record holds.
constexpr UINT LVIF_TEXT = 1;
constexpr UINT LVIF_IMAGE = 2;
constexpr UINT LVIF_PARAM = 4;
constexpr UINT LVIF_STATE = 8;
// These bits differ from a row's: 4 means lParam in an LVITEMA but the text in an LVCOLUMNA.
constexpr UINT LVCF_FMT = 1;
constexpr UINT LVCF_WIDTH = 2;
constexpr UINT LVCF_TEXT = 4;
constexpr UINT LVCF_SUBITEM = 8;

constexpr UINT LVIS_FOCUSED = 1;
constexpr UINT LVIS_SELECTED = 2;
/// With check boxes 0x1000 is unchecked and 0x2000 checked.
constexpr UINT LVIS_STATEIMAGEMASK = 0xF000;

constexpr int LVCFMT_LEFT = 0;
constexpr int LVCFMT_RIGHT = 1;
constexpr int LVCFMT_CENTER = 2;
constexpr int LVCFMT_JUSTIFYMASK = 3;

// stateMask names the bits of state that change: state 0x2000 with stateMask 0xF000 checks a box
// and leaves the selection alone. cchTextMax matters when text is read into pszText, not when it
// is set.
struct LVITEMA {
  UINT mask;
  int iItem;
  int iSubItem;
  UINT state;
  UINT stateMask;
  LPSTR pszText;
  int cchTextMax;
  int iImage;
  LPARAM lParam;
  int iIndent;
};
using LPLVITEMA = LVITEMA*;

struct LVCOLUMNA {
  UINT mask;
  int fmt;
  int cx;
  LPSTR pszText;
  int cchTextMax;
  int iSubItem;
  int iImage;
  int iOrder;
};
using LPLVCOLUMNA = LVCOLUMNA*;

constexpr UINT LVFI_PARAM = 1;
constexpr UINT LVFI_STRING = 2;
constexpr UINT LVFI_PARTIAL = 8;
constexpr UINT LVFI_WRAP = 0x20;
struct LVFINDINFOA {
  UINT flags;
  LPCSTR psz;
  LPARAM lParam;
  POINT pt;
  UINT vkDirection;
};
using LPFINDINFOA = LVFINDINFOA*;

constexpr UINT LVHT_NOWHERE = 1;
constexpr UINT LVHT_ONITEMICON = 2;
constexpr UINT LVHT_ONITEMLABEL = 4;
constexpr UINT LVHT_ONITEMSTATEICON = 8;
// 2 | 4 | 8, so test flags with &: a hit on the label alone gives 4, not 0xE.
constexpr UINT LVHT_ONITEM = 0xE;
struct LVHITTESTINFO {
  POINT pt;
  UINT flags;
  int iItem;
  int iSubItem;
};
using LPLVHITTESTINFO = LVHITTESTINFO*;

constexpr UINT LVM_GETBKCOLOR = 0x1000;
constexpr UINT LVM_GETIMAGELIST = 0x1002;
constexpr UINT LVM_SETIMAGELIST = 0x1003;
constexpr UINT LVM_GETITEMCOUNT = 0x1004;
constexpr UINT LVM_GETITEMA = 0x1005;
constexpr UINT LVM_SETITEMA = 0x1006;
constexpr UINT LVM_INSERTITEMA = 0x1007;
constexpr UINT LVM_DELETEITEM = 0x1008;
constexpr UINT LVM_DELETEALLITEMS = 0x1009;
// The search starts behind the row in wParam, so begin with -1 and pass each answer on until -1
// comes back: with rows 2 and 5 selected, LVNI_SELECTED gives 2, 5, -1.
constexpr UINT LVM_GETNEXTITEM = 0x100C;
/// The whole text, in any capitals.
constexpr UINT LVM_FINDITEMA = 0x100D;
constexpr UINT LVM_GETITEMRECT = 0x100E;
constexpr UINT LVM_HITTEST = 0x1012;
constexpr UINT LVM_ENSUREVISIBLE = 0x1013;
constexpr UINT LVM_REDRAWITEMS = 0x1015;
constexpr UINT LVM_ARRANGE = 0x1016;
constexpr UINT LVM_GETCOLUMNA = 0x1019;
constexpr UINT LVM_SETCOLUMNA = 0x101A;
constexpr UINT LVM_INSERTCOLUMNA = 0x101B;
constexpr UINT LVM_DELETECOLUMN = 0x101C;
constexpr UINT LVM_GETCOLUMNWIDTH = 0x101D;
constexpr UINT LVM_SETCOLUMNWIDTH = 0x101E;
constexpr UINT LVM_GETTOPINDEX = 0x1027;
constexpr UINT LVM_GETCOUNTPERPAGE = 0x1028;
constexpr UINT LVM_UPDATE = 0x102A;
constexpr UINT LVM_SETITEMSTATE = 0x102B;
constexpr UINT LVM_GETITEMSTATE = 0x102C;
constexpr UINT LVM_GETITEMTEXTA = 0x102D;
constexpr UINT LVM_SETITEMTEXTA = 0x102E;
// The comparison gets the lParams of two rows, not their numbers, so each row needs one that leads
// to its data.
constexpr UINT LVM_SORTITEMS = 0x1030;
constexpr UINT LVM_GETSELECTEDCOUNT = 0x1032;
constexpr UINT LVM_SETEXTENDEDLISTVIEWSTYLE = 0x1036;
constexpr UINT LVM_GETEXTENDEDLISTVIEWSTYLE = 0x1037;
constexpr UINT LVM_SUBITEMHITTEST = 0x1039;
constexpr UINT LVM_GETSELECTIONMARK = 0x1042;
constexpr UINT LVM_SETSELECTIONMARK = 0x1043;

constexpr WPARAM LVSIL_NORMAL = 0;
constexpr WPARAM LVSIL_SMALL = 1;
constexpr int LVSCW_AUTOSIZE = -1;
/// As wide as its texts and its header; the last column takes the rest.
constexpr int LVSCW_AUTOSIZE_USEHEADER = -2;
constexpr UINT LVNI_ALL = 0;
constexpr UINT LVNI_FOCUSED = 1;
constexpr UINT LVNI_SELECTED = 2;
constexpr UINT LVNI_ABOVE = 0x100;
constexpr UINT LVNI_BELOW = 0x200;
// Goes into the rectangle's left before LVM_GETITEMRECT, which writes its answer over it; set it
// again for each call.
constexpr LONG LVIR_BOUNDS = 0;
constexpr LONG LVIR_ICON = 1;
constexpr LONG LVIR_LABEL = 2;
using PFNLVCOMPARE = int(CALLBACK*)(LPARAM first, LPARAM second, LPARAM parameter);

// Clicks come when the selection has changed, with an NMITEMACTIVATE; keys before that, with an NMLVKEYDOWN.
constexpr UINT LVN_ITEMCHANGED = static_cast<UINT>(-101);
/// The row is there already.
constexpr UINT LVN_INSERTITEM = static_cast<UINT>(-102);
constexpr UINT LVN_DELETEITEM = static_cast<UINT>(-103);
constexpr UINT LVN_DELETEALLITEMS = static_cast<UINT>(-104);
constexpr UINT LVN_COLUMNCLICK = static_cast<UINT>(-108);
constexpr UINT LVN_KEYDOWN = static_cast<UINT>(-155);

// A row that loses the selection is reported too: one is newly selected when uNewState has
// LVIS_SELECTED and uOldState has not.
struct NMLISTVIEW {
  NMHDR hdr;
  int iItem;
  int iSubItem;
  UINT uNewState;
  UINT uOldState;
  UINT uChanged;
  POINT ptAction;
  LPARAM lParam;
};
using LPNMLISTVIEW = NMLISTVIEW*;

// Begins with the fields of NMLISTVIEW in the same order, with uKeyFlags behind them.
struct NMITEMACTIVATE {
  NMHDR hdr;
  int iItem;
  int iSubItem;
  UINT uNewState;
  UINT uOldState;
  UINT uChanged;
  POINT ptAction;
  LPARAM lParam;
  UINT uKeyFlags;
};
using LPNMITEMACTIVATE = NMITEMACTIVATE*;

struct NMLVKEYDOWN {
  NMHDR hdr;
  WORD wVKey;
  UINT flags;
};
using LPNMLVKEYDOWN = NMLVKEYDOWN*;
